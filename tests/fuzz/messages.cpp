// Whatever publishers and advertising networks may send: the game hears it and goes on. The first byte of the input
// chooses who hears it.
#include "ads/ads_request_helper.h"
#include "ads/local_ads.h"
#include "ads/mediation.h"
#include "ads/module/ad_pools.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "sdk/config_file.h"
#include "sdk/local_publisher.h"
#include "sdk/pack_file.h"
#include "sdk/push.h"
#include "sdk/qtessmar.h"
#include "sdk/rank.h"
#include "sdk/res_model.h"
#include "sdk/scramble.h"
#include "sdk/zyqsdk_link.h"

namespace {

struct Method {
  const char *object, *name;
};
constexpr Method kMethods[] = {
    {"JavaCallback11", "onGotCDKey"},
    {"JavaCallback11", "reduceUserItems"},
    {"JavaCallback11", "onGotPackListData"},
    {"JavaCallback11", "onMailCountChanged"},
    {"JavaCallback11", "commonMethod"},
    {"__dynamic_event__", "onLoadSuccess"},
    {"__dynamic_event__", "onLoadFail"},
    {"__dynamic_event__", "onStartShow"},
    {"__dynamic_event__", "onPlaySuccess"},
    {"__dynamic_event__", "onPlayFail"},
    {"__dynamic_event__", "onClose"},
    {"Services", "giveUserReward"},
    {"Services", "reduceUserItems"},
    {"Services", "onGotPackageListData"},
    {"Services", "OnUIDChanged"},
    {"Services", "CertificatioinCallback"},
};
constexpr size_t kReaders = 9;  // the rest

struct Game : QSDKInf {
  void ShowAlertTip(std::string_view) override {}
  std::string getPackageData() override { return ""; }
  bool ChangeItemCount(int, int, bool) override { return true; }
  void UpgradeItem(int, int, bool) override {}
  int GetGameLevel(bool) override { return 3; }
  void OpenLevel(int, QOpenLevelType) override {}
  void OnGotServerItemReward(std::string_view) override {}
};

struct World {
  World() {
    auto& publisher = engine::Object::Make("Services").Add<QTessmar>();
    publisher.RegisterSDKInf(std::make_unique<Game>());
    engine.Frame();
    AdsRequestHelper::Init();
    for (int i = 0; i < 5; ++i) engine.Frame();
  }
  engine::Engine engine{{PACKED_CONTENT, {}}};
  LocalAds ads{[](AdEnded ended) { ended(true); }};
  LocalMediation mediation{[](AdEnded ended) { ended(true); }};
};

// Each of its advertisements comes and goes.
void ReadConfig(std::string_view text) {
  QAdModule::AdPools pools;
  (void)ReadAdConfig(engine::ParseJson(text).value_or(engine::Json()), pools);
  pools.Start();
  for (auto& [type, pool] : pools.pools) {
    for (auto& unit : pool.units) {
      auto event = QAdModule::EventData::Parse(WriteJson(unit->Description()));
      for (bool good : {false, true}) pools.Loaded(good, event), pools.Played(good, 1, event), pools.Closed(event);
    }
    pools.CanPlayToday(1, type);
  }
}

// Answers at once whoever waits under the name that stands at that place of the call.
auto AnswerWith(std::string_view text, size_t place) {
  return [text = std::string(text), place](engine::BridgeArguments given) {
    auto* waits = engine::Scene::Get().Find(engine::ArgumentAt<std::string>(given, place));
    waits->Get<OnStringResult>()->OnResult(text);
    return engine::BridgeValue();
  };
}

void Read(size_t reader, std::string_view text) {
  if (reader == 0) {
    ReadConfig(text);
  } else if (reader == 1) {
    ZYQSDKPUSH::Parse(text);
  } else if (reader == 2) {
    auto& videos = AdsRequestHelper::getRewardedAdapter();
    videos.UpdateConfig(text);
    videos.Show();
  } else if (reader == 3) {
    std::string path = engine::Files::Get().Path("packed/pack");
    bool validate;
    if (!engine::MakeFolders(engine::Files::Get().Path("packed")) && !engine::WriteFile(path, text)) {
      QUtil::unZipFile(path, validate);
    }
  } else if (reader == 4) {
    QFileUtil::TextOfConfig("items", text);
  } else if (reader == 5) {
    QRank::Parse(text);
    (void)QResModel::parse(text);
  } else if (reader == 6) {  // the answer to a gift code: one, whatever it is
    engine::OutsideClass account(LocalPublisher::kClass, {{"getCDKeyWithCallback", AnswerWith(text, 1)}});
    engine::Device::Get().reachability = [] { return engine::Reachability::Local; };
    int answers = 0;
    QTessmar::Instance()->GetCDKeyDataAndDealByGame("", [&](bool, const auto&) { ++answers; });
    if (answers != 1) std::abort();
  } else if (reader == 7) {
    sdk::inEditor = true;
    engine::OutsideClass editor("QSDK_Account", {{"doGameLogin", AnswerWith(text, 0)}});
    QSDK::Account::AccountAPI::doGameLogin([](int, const std::string&, const auto&) {});
    sdk::inEditor = false;
  } else if (sdk::Decode(sdk::Encode(text)) != text) {
    std::abort();
  }
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
  engine::SetLogOutput(false);
  if (*count != 3 || std::string((*arguments)[1]) != "--seeds") return 0;
  const char* seeds[] = {
      R"({"status":1,"data":["1_50001_500","3_-1_0"],"param":{"a":1,"b":{"c":"2"}},"method":"m"})",
      "5002_30",
      R"({"status":1001,"msg":"no: 42","data":{"map":{"a":1},"servers":[{"id":3}],"last_login_server":{"id":1}}})",
      R"({"old":{"uid":"1","changed":1,"archive":{}},"new":{"uid":2}})",
      R"({"revert":{"channel":"Local","unit":"film","type":1,"pool":1},"code":3,"msg":"no fill"})",
      R"([{"id":12,"title":"Game","screen":1}])",
      "M20,M",
      R"({"status":1,"data":{"time":90061,"myrank":{"score":5,"rank":1},"rank":[{"uid":1,"rank":"2"}]}})",
      "51--------------\n2\n1|||a\n2|||b\n0123456789876543210\nabc",
      R"({"status":1,"coverParam":[{"position":1,"rate":100,"limit":2}],"data":[{"pool_type":1,"retryTimes":3,"batchSize":3,"ad_detail":["Local|a|none|film|1|999|1"]}]})"};
  int number = 0;
  for (const char* seed : seeds) {
    for (size_t reader = 0; reader < std::size(kMethods) + kReaders; ++reader) {
      (void)engine::WriteFile(std::string((*arguments)[2]) + "/" + std::to_string(number++),
                              char(reader) + std::string(seed));
    }
  }
  std::exit(0);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static World world;
  if (!size) return 0;
  std::string text(reinterpret_cast<const char*>(data) + 1, size - 1);
  size_t reader = data[0] % (std::size(kMethods) + kReaders);
  if (reader < std::size(kMethods)) {
    engine::Bridge::Send(kMethods[reader].object, kMethods[reader].name, std::move(text));
  } else {
    Read(reader - std::size(kMethods), text);
  }
  for (int i = 0; i < 6; ++i) world.engine.Frame();  // what a show leads to comes one a frame
  return 0;
}
