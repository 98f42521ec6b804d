// The configuration that the publisher sends: which networks' advertisements there are, and where they may be shown.
//
//   {"status": 1, "coverParam": [{"site": 5, "rate": 50, "limit": 3}],
//    "data": [{"pool_type": 1, "retryTimes": 3, "batchSize": 3, "pos_control": "all",
//              "ad_detail": ["network|app id|app key|unit id|kind|plays a day|revenue"]}]}
#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "ads/module/ad_pools.h"
#include "engine/numbers.h"
#include "engine/settings.h"
#include "sdk/opt_json.h"

using namespace engine;
using namespace sdk;

namespace QAdModule {
namespace {

using LogHelper::logI;

// One of its lines cannot be read at all: the rest is not trusted either.
struct Fault : std::runtime_error {
  using runtime_error::runtime_error;
};

// The first seven parts; none when there are fewer.
std::optional<std::array<std::string_view, 7>> SevenParts(std::string_view text) {
  std::array<std::string_view, 7> parts;
  for (size_t i = 0; i < parts.size(); ++i) {
    size_t end = text.find('|');
    if (end == text.npos && i + 1 < parts.size()) return {};
    parts[i] = Trimmed(text.substr(0, end));
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
  }
  return parts;
}

// None when this advertisement cannot be shown here, or not any more today.
std::unique_ptr<AdDetail> ReadUnit(const Json& line, AdType pool) {
  if (line.IsNull()) throw Fault("an advertisement is null");
  std::string text = TextOf(line);
  auto parts = SevenParts(text);
  if (!parts) return logI("广告详情格式不正确: 分割长度小于[7]"), nullptr;
  auto [network, app, key, id, kind, limit, revenue] = *parts;
  logI("解析: {0}|{1}|***|{2}|{3}|{4}|{5}", network, app, id, kind, limit, revenue);
  if (network.empty()) return logI("平台名称不能为空字符"), nullptr;
  auto type = ParseNumber<int>(kind);
  if (!type) throw Fault("the kind of an advertisement is no number");
  if (*type == int(AdType::Null)) return logI("指定广告类型不正确： {0}", kind), nullptr;
  if (!platform.Ask<bool>("hasAdType", {std::string(network), *type})) {
    return logI("没有实现的广告： [{0}, {1}]", network, NameOf(AdType(*type))), nullptr;
  }
  auto unit = std::make_unique<AdDetail>();
  unit->mAdPlat = network, unit->mAdAppID = app, unit->mAdAppKey = key, unit->mAdUnitID = id;
  unit->mAdUnitType = AdType(*type);
  unit->mAdUnitLimit = ParseNumber(limit, 0);
  if (float worth = ParseNumber(revenue, 0.f); std::isfinite(worth)) unit->mAdUnitECPM = worth;
  unit->pool = pool;
  if (HasPlaysLeft(*unit)) return unit;
  return logI("{0}   ==>已经没有播放的次数了, 不添加到缓存池", unit->Text()), nullptr;
}

void ReadPool(const Json& from, AdPools& pools) {
  auto type = AdType(optInt(from, "pool_type", -1));
  if (type == AdType::Null) return logI("广告类型下发错误[-1]");
  const Json& lines = from["ad_detail"];
  if (!lines.IsList()) return logI("广告详情下发为空");
  for (const char* name : {"retryTimes", "batchSize"}) {
    Settings::Get().SetInt(std::string(name) + "_" + ToText(int(type)), optInt(from, name, 3));
  }
  // Taken over only when all of it could be read.
  std::vector<std::unique_ptr<AdDetail>> units;
  for (const Json& line : lines.Items()) {
    if (auto unit = ReadUnit(line, type)) units.push_back(std::move(unit));
  }
  AdPool& pool = pools.pools[type];
  std::ranges::move(units, std::back_inserter(pool.units));
  pool.control = Trimmed(optString(from, "pos_control"));
}

}  // namespace

std::string ReadAdConfig(const Json& config, AdPools& pools) {
  for (const Json& rule : config["coverParam"].Items()) {
    if (auto position = ParseNumber<int>(optString(rule, "site"))) {
      pools.rules[*position] = {optInt(rule, "rate"), optInt(rule, "limit")};
    }
  }
  try {
    for (const Json& pool : config["data"].Items()) ReadPool(pool, pools);
  } catch (const Fault& fault) {
    return fault.what();
  }
  return "";
}

}  // namespace QAdModule
