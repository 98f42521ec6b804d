#include "skills/change_energy_manager.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/debugger.h"
#include "media/sound_manager.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/tips_ui_manager.h"

using core::Ask;
using engine::Sequence;

namespace {

void Log(std::string_view event) { SDKTool::CountPage(SDKTool::kInRun, event); }
void Stop(engine::Ref<Sequence>& running) {
  if (running) running->Kill();
}

}  // namespace

// --- the bar ---

void ChangeEnergyManager::AddEnergy(AddEnergyType type) {
  if (IsChangeState()) return;
  int amount = type == ATTACK ? kAttackAddEnergy : type == DAMAGE ? kDamageAddEnergy : MaxEnergy;
  Energy = std::min(Energy + amount, MaxEnergy);
  action();
}

void ChangeEnergyManager::ReduceEnergy(int count) {
  constexpr int kNearlyEmpty = 5;
  if (Energy > MinEnergy && !Ask<battle::Guide>().NeedShowBossInfo()) {
    Energy -= count;
    if (Energy == kNearlyEmpty) SoundManager::Get().PlayBattleUI("EngryNotFull");
    Energy = std::max(Energy, MinEnergy);
  }
  action();
}

// --- the form ---

bool ChangeEnergyManager::CanChange() const {
  EntityBase* hero = GameLogic::Self();
  return EnergyFull() && hero && !hero->GetIsDead();
}

void ChangeEnergyManager::ChangeZorvik() {
  if (!CanChange()) return Log("ClickChangeZorvik_Failbutton");
  SoundManager::Get().PlayBattleUI("ChangeBg");
  Log("ClickChangeZorvik_Succedbutton");
  playerState = Change;
  Debugger::LogError("变身Zorvik!!!!!!!!!!!!!!!!!!");
  action1();
  EntityBase& hero = *GameLogic::Self();
  playerChangeHp_ = hero.m_EntityData->CurrentHP;
  playerChangeMaxHp_ = hero.m_EntityData->MaxHP;
  hero.BSInit(true);
  updateSuperSkillEngry(true);
  Stop(drain_);
  drain_ = &Sequence::Make(this).Call({this, [this] { ReduceEnergy(UseEnergy); }}).Wait(1).Loop();
}

void ChangeEnergyManager::ChangeHuman() {
  EntityBase* hero = GameLogic::Self();
  if (Energy != 0 || !IsChangeState() || !hero) return;
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eBattle);
  playerState = Normal;
  Stop(drain_);
  Debugger::LogError("恢复人间体!!!!!!!!!!!!!!!!!!");
  zorvikChangeMaxHp_ = hero->m_EntityData->MaxHP;
  hero->BSInit(false);
  updateSuperSkillEngry(false);
}

// --- the super skill ---

bool ChangeEnergyManager::CanUseSuperSkill() const {
  if (!IsChangeState()) {
    if (SuperEnergyFull() && TipsUIManager::Exists()) TipsUIManager::Get().Show(ETips::Tips_NotZorvikState);
    return false;
  }
  return SuperSkillCollDown() && GameLogic::Release() && GameLogic::Release()->Entity().GetActiveEntityCount() > 0;
}

void ChangeEnergyManager::CloseOnClick() {
  SuperSkillCollTime = MaxCollTime;
  Stop(cooldown_);
  cooldown_ = &Sequence::Make(this).Wait(1).Loop(int(MaxCollTime)).OnRound({this, [this] { --SuperSkillCollTime; }});
}
void ChangeEnergyManager::SetSuperSkillTime() {
  if (!IsChangeState()) Energy = std::max(0, Energy - kSuperSkillCost);
}
float ChangeEnergyManager::currrentSuperEngryFillOut() const {
  return SuperEnergyFull() || IsChangeState() ? 1 : float(Energy) / float(SuperEnergy);
}

// --- the end of a run ---

void ChangeEnergyManager::ClearEnergy() {
  playerState = Normal;
  Energy = MinEnergy;
  zorvikChangeMaxHp_ = playerChangeHp_ = playerChangeMaxHp_ = 0;
  Stop(drain_);
}
void ChangeEnergyManager::LeaveBattle() {
  Energy = 0;
  ChangeHuman();
  ClearEnergy();
}
