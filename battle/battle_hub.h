// What the battle's hub holds, as long as the game lives. Everybody else reaches it through GameLogic.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/time_flow.h"
#include "core/attribute_doors.h"
#include "core/run_doors.h"
#include "core/screen_doors.h"
#include "engine/service.h"
#include "save/doors.h"
#include "tables/doors.h"

class BattleModuleData;
class ReleaseManager;
class RoomMap;
class SelfAttributeData;

// Made once the tables and the project's names are there.
class BattleHub : public engine::Service<BattleHub>,
                  core::Answers<core::BattleState>,
                  core::Answers<core::View>,
                  core::Answers<core::Attributes>,
                  core::Answers<LocalSave::Battle>,
                  core::Answers<TableTool::Bodies> {
 public:
  BattleHub();
  ~BattleHub();

  LayerManager layers;
  bool challenge = false;  // the run that is chosen or played is from the wanted board
  bool inGame = false;
  TimeFlow time;
  int BulletID = 0;
  engine::Ref<EntityBase> self;  // the hero
  engine::Ref<ReleaseManager> release;
  std::unique_ptr<SelfAttributeData> selfAttribute;
  int shownHero = 0;             // whose numbers windows show; 0: the chosen one's
  std::unique_ptr<RoomMap> map;  // of the room that is played; without cells when there is none
  std::unique_ptr<BattleModuleData> run;
  std::set<std::string, std::less<>> missingEffects;  // rows and templates; each is reported once

  void GetOnePotion(int item) override;  // the hero drinks it

 private:
  bool InGame() const override { return inGame; }
  bool Paused() const override { return time.Paused(); }
  std::shared_ptr<void> HoldTime() override { return time.Hold(); }
  bool Challenge() const override { return challenge; }
  engine::Vec3 WorldToViewport(engine::Vec3 position) const override { return GameLogic::WorldToViewport(position); }
  int Height() const override;
  std::shared_ptr<core::AttributeSet> SelfAttributeShow() const override;
  void GoOn(int mode) override;
  void BattleAdUsed() override;
  // What the hero of a kept run had.
  void BattleInInitSkill(int skill) override;
  void LearnSkill(int skill) override;
  void BattleInGetGoods(int good) override;
  void AddEquipInternal(const LocalSave::EquipOne& one) override;
  void SetCurrentExpLevel(float exp, int level) override;
  int64_t MaxHP() const override;
  void ChangeHPMust(int64_t change) override;
  void ExcuteAttributes(EntityBase& entity, std::string_view goodType, int64_t value, bool percent) override;
};
