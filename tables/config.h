// Single numbers that tune the game, and one name for each. Without a row a number is 0.
#pragma once

#include <memory>

#include "tables/model.h"

namespace engine {
class Json;
}

namespace TableTool {

struct Config_config : LocalBean {
  int ID = 0;
  std::string Notes;
  float Value = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Notes", Notes)("Value", Value); }
};

// What the map that is played changes for everybody on it.
class MapGoodData {
 public:
  void Init();  // for the room that the hero has just entered

  float GetHPAddPercent() const { return float(hpAdd_) / 10000; }  // more healing, as a share
  int64_t GetTrapHit() const { return trapHit_; }
  int64_t GetStandardDefence() const { return defence_; }

 private:
  int64_t hpAdd_ = 0, trapHit_ = 0, defence_ = 0;
};

class Config_configModel : public LocalModel<Config_config> {
 public:
  Config_configModel();
  ~Config_configModel();

  template <class T>
  T GetValue(int id) const;  // whole numbers are rounded, halves to the even neighbour

  // A number of the downloaded "game_config.json", if there is one.
  bool TryGet_Game(const char* name, int& value);

  int maxkeycount = -1, keyrecover = -1;  // asked for every frame
  MapGoodData MapGood;

 private:
  std::unique_ptr<engine::Json> config_game_;
};

}  // namespace TableTool

namespace GameConfig {

constexpr int HeroModeStage = 10;  // chapters above it are in hero mode
constexpr int HPItemCount = 4;

TableTool::MapGoodData& MapGood();

// Keys
int GetMaxKeyCount();
int GetMaxKeyStartCount();  // of a new player
int GetKeyRecoverTime();    // seconds for one
int GetModeLevelKey();      // what a chapter run costs
int GetKeyBuyDiamond();
int16_t GetKeyTrustCount();

// Battle
bool GetFirstDeadRecover();  // draws whether the first death is forgiven
float GetArrowEject();
float GetReboundHit();
float GetReboundSpeed();
int GetDemonMin();
int GetDemonPerHit();
int GetRebornCount();
int GetTrapHitBase();
int GetMapStyleID(int RoomID);

// What opens when
int GetEquipGuide_alllayer();
int GetEquipUnlockTalentLevel();
int GetEquipExpUnlockTalentLevel();

// Boxes and prices; a box type is its own configuration id
int GetBoxChooseGold(int type);
int64_t GetBoxChooseTime(int type);
int GetTimeBoxTime(int type);
int GetFusePrice(int quality);  // gold that pieces of that quality take to become the next one
int GetHarvestMaxDay();

}  // namespace GameConfig
