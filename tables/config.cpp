/*
 * Answers tuning numbers by id from one table of floats and rounds them for callers that want
 * whole numbers. A few can be replaced by name from a downloaded JSON object, which is kept with
 * the table once it has been parsed. The functions at the end tie names to ids, and two of them
 * also store their result in the table object. The sums for the current map hold until Init runs
 * again.
 */
#include "tables/config.h"

#include <cmath>

#include "core/chance.h"
#include "core/const_string.h"
#include "core/run_doors.h"
#include "engine/json.h"
#include "engine/numbers.h"
#include "tables/doors.h"
#include "tables/goods.h"
#include "tables/registry.h"

namespace TableTool {

// Defined here because the header only declares engine::Json, and unique_ptr needs the whole type
// to destroy it.
Config_configModel::Config_configModel() = default;
Config_configModel::~Config_configModel() = default;

template <>
float Config_configModel::GetValue(int id) const {
  const Config_config* row = GetBeanById(id);
  return row ? row->Value : 0;
}
template <>
int64_t Config_configModel::GetValue(int id) const {
  // The number passes through a float, so whole numbers above 16777216 (2 to the 24th) may come
  // back changed.
  return engine::ToLong(std::nearbyint(GetValue<float>(id)));
}
template <>
int Config_configModel::GetValue(int id) const {
  return engine::ToInt(std::nearbyint(GetValue<float>(id)));
}

bool Config_configModel::TryGet_Game(const char* name, int& value) {
  if (!config_game_) {
    const TableFiles& files = Tables().Files();
    auto text = files.downloaded ? files.downloaded("data/config", "game_config.json") : std::nullopt;
    // Nothing is kept on this way out, so the next call asks for the download again.
    if (!text || text->empty()) return false;
    auto json = engine::ParseJson(*text);
    if (json && json->IsNull()) return false;
    if (!json || !json->IsObject()) {
      if (files.forgetDownload) files.forgetDownload("data/config/game_config.json");
      return false;
    }
    config_game_ = std::make_unique<engine::Json>(std::move(*json));
  }
  const engine::Json& number = (*config_game_)[name];
  return number.IsNumber() && engine::Json(std::nearbyint(number.Number())).To(value);
}

void MapGoodData::Init() {
  auto& run = core::Ask<core::RunState>();
  bool inRoom = run.GetCurrentRoomID() >= 1;
  int64_t trapPercent = 0;
  hpAdd_ = 0;
  for (const std::string& text : inRoom ? run.GetMapAttributes() : std::vector<std::string>()) {
    Goods_goods::GoodData data = Goods_goods::GetGoodData(text);
    if (data.goodType == ConstString::GoodsType::HPAddPercent) hpAdd_ += data.value;
    if (data.goodType == ConstString::GoodsType::Map_TrapHitPercent) trapPercent += data.value;
  }
  // Shares are in ten-thousandths: a base of 200 with attributes of 1000 and 500 gives 200 * 11500
  // / 10000 = 230. Outside a room the base stands alone.
  trapHit_ = engine::ToLong(float(GameConfig::GetTrapHitBase()) * float(10000 + trapPercent) / 10000);
  defence_ = inRoom ? run.GetMapStandardDefence() : 0;
}

}  // namespace TableTool

namespace GameConfig {
namespace {

TableTool::Config_configModel& Table() { return Tables().Config_config(); }
template <class T = int>
T Value(int id) {
  return Table().GetValue<T>(id);
}
int Override(const char* name, int value) {
  Table().TryGet_Game(name, value);
  return value;
}
int Kept(int& cache, int id, const char* name) {
  // Below 1 means not known yet, so a result of 0 is looked up again on each call, while 1 or more
  // stays even if the download arrives later.
  if (cache < 1) cache = Override(name, Value(id));
  return cache;
}

}  // namespace

TableTool::MapGoodData& MapGood() { return Table().MapGood; }

int GetMaxKeyCount() { return Kept(Table().maxkeycount, 1001, "key_max"); }
int GetMaxKeyStartCount() { return Override("key_max_start", 2 * Value(1001)); }
int GetKeyRecoverTime() { return Kept(Table().keyrecover, 1002, "key_recover_second"); }  // asked in every frame
int GetModeLevelKey() { return Value(1003); }
int GetKeyBuyDiamond() { return Value(1043); }
int16_t GetKeyTrustCount() { return int16_t(Value(150)); }

bool GetFirstDeadRecover() { return GameLogic::Random(0, 100) < Value(20); }
float GetArrowEject() { return Value<float>(30); }
float GetReboundHit() { return Value<float>(40); }
float GetReboundSpeed() { return Value<float>(41); }
int GetDemonMin() { return Value(60); }
int GetDemonPerHit() { return Value(61); }
int GetRebornCount() { return Value(91); }
int GetTrapHitBase() { return Value(2001); }
// Ten rooms share a style and four styles take turns: room 10 gives 1, room 11 gives 2, room 41
// gives 1 again.
int GetMapStyleID(int RoomID) { return (RoomID - 1) / 10 % 4 + 1; }

int GetEquipGuide_alllayer() { return Value(120); }
int GetEquipUnlockTalentLevel() { return Value(3001); }
int GetEquipExpUnlockTalentLevel() { return Value(3002); }

int GetBoxChooseGold(int type) { return Value(type); }
// Type 3 has its gold in row 3 and its time in row 13.
int64_t GetBoxChooseTime(int type) { return Value<int64_t>(type + 10); }
int GetTimeBoxTime(int type) { return Value(type + 10); }
int GetFusePrice(int quality) { return Value(1050 + quality); }
int GetHarvestMaxDay() { return Value(140); }

}  // namespace GameConfig
