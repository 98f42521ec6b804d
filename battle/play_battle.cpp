#include "battle/play_battle.h"

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/ask.h"
#include "media/sound_manager.h"
#include "save/battle_in.h"
#include "save/daily_tasks.h"
#include "save/extra.h"
#include "save/paid_run.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "tables/config.h"
#include "ui/window_ui.h"

using core::Ask;
using LocalSave::DailyTasks;

namespace {

constexpr int kStartSound = 1000003;

// The first drop of a run is not to wait for its template.
void LoadDrops() {
  for (const char* path : {"Game/Food/1010101", "Game/UI/EquipName"}) {
    if (engine::Object* object = GameLogic::EffectGet(path)) object->SetActive(false);
  }
}

std::optional<LocalSave::PaidRun::Price> PayKeys(int keys) {
  if (keys == 0) return LocalSave::PaidRun::Price{};
  if (!LocalSave::Pay({LocalSave::Keys(keys)})) return {};
  return LocalSave::PaidRun::Price{.keys = keys,
                                   .counted = DailyTasks::UpdateTaskProgress(DailyTasks::KeysSpent, keys)};
}

// What is chosen now. A second finger may still open or leave another choice while the curtain falls.
void Open() {
  BattleModuleData& run = BattleModuleData::Get();
  auto begin = [&run, id = run.ActiveID(), mode = run.GetMode(), source = run.GetSource()] {
    run.SetActiveID(id);
    run.SetMode(mode, source);
    WindowUI::ShowWindow(WindowID_Battle);
  };
  Ask<battle::Stage>().ShowLoading(
      begin, [] {}, [] {});
}
void OpenChapter() {
  BattleModuleData::Get().SetMode(GameMode::eLevel, BattleSource::eWorld);
  Open();
}

}  // namespace

bool GameLogic::CanPlayBattle() { return !WindowUI::IsWindowOpened(WindowID_BattleLoad); }

int GameLogic::KeysForRun() { return Ask<battle::Guide>().GetNeedGuide() ? 0 : GameConfig::GetModeLevelKey(); }

void GameLogic::PlayBattle_Main() {
  if (!CanPlayBattle()) return;
  BattleHub::Get().challenge = false;
  BattleModuleData::Get().SetMode(GameMode::eLevel, BattleSource::eWorld);
  if (!PayKeys(KeysForRun())) return;
  LocalSave::BattleIn_Begin();  // with its price: whoever leaves the game while the curtain falls has lost neither
  if (Ask<battle::Guide>().GetNeedGuide()) LocalSave::BattleIn_DeInit();  // the tutorial begins anew
  LoadDrops();
  SoundManager::Get().PlayUI(kStartSound);
  OpenChapter();
  LocalSave::SaveExtra().GetTransID();
}

void GameLogic::PlayBattle_Achieve(int achieveid) {
  const auto paid = CanPlayBattle() ? PayKeys(GameConfig::GetModeLevelKey()) : std::nullopt;
  if (!paid) return;
  LocalSave::mPaidRun().Begin(*paid);
  LocalSave::BattleIn_DeInit();
  LoadDrops();
  PlayBattle_Chosen([achieveid](BattleModuleData& run) { run.Challenge_MainUpdateMode(achieveid); });
}

// Who asks for it stands behind the curtain already: another one would not fall.
void BattleHub::GoOn(int mode) {
  BattleModuleData::Get().SetMode(mode, BattleSource::eWorld);
  LoadDrops();
  WindowUI::ShowWindow(WindowID_Battle);
}

void GameLogic::PlayBattle_Chosen(const std::function<void(BattleModuleData&)>& choose) {
  if (!CanPlayBattle()) return;
  choose(BattleModuleData::Get());
  SoundManager::Get().PlayUI(kStartSound);
  Open();
}

bool GameLogic::PlayYarrik_Main() {
  if (!CanPlayBattle() || !LocalSave::mWanted().Begin()) return false;
  LocalSave::BattleIn_DeInit();
  SoundManager::Get().PlayUI(kStartSound);
  LoadDrops();
  OpenChapter();
  return true;
}
