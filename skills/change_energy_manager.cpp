/*
 * Fills the energy bar, switches the hero between its two forms and times the super skill. Energy
 * is gained only as a human; ChangeZorvik notes the human's hit points, swaps the body and starts
 * a sequence that drains the bar. The drain never turns the hero back itself: it calls action, and
 * the listener there must call ChangeHuman once Energy is 0.
 */
#include "skills/change_energy_manager.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/debugger.h"
#include "core/updater.h"
#include "media/sound_manager.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/scroll_circle.h"
#include "ui/tips_ui_manager.h"

using core::Ask;
using engine::Sequence;
using Vyx::Util::Updater;

namespace {

void Log(std::string_view event) { SDKTool::CountPage(SDKTool::kInRun, event); }
void Stop(engine::Ref<Sequence>& running) {
  if (running) running->Kill();
}

}  // namespace

// --- the bar ---

void ChangeEnergyManager::AddEnergy(AddEnergyType type) {
  if (IsChangeState()) return;
  // Any type other than ATTACK and DAMAGE fills the whole bar. The sum is capped: 118 and a blow
  // taken make 122, which becomes 120.
  int amount = type == ATTACK ? kAttackAddEnergy : type == DAMAGE ? kDamageAddEnergy : MaxEnergy;
  Energy = std::min(Energy + amount, MaxEnergy);
  action();
}

// A dead hero keeps its form until it rises: the way back would make it whole.
void ChangeEnergyManager::ReduceEnergy(int count) {
  constexpr int kNearlyEmpty = 5;
  EntityBase* hero = GameLogic::Self();
  if (IsChangeState() && hero && hero->GetIsDead()) return;
  if (Energy > MinEnergy && !Ask<battle::Guide>().NeedShowBossInfo()) {
    Energy -= count;
    if (Energy == kNearlyEmpty) SoundManager::Get().PlayBattleUI("EngryNotFull");
    // A step larger than what is left must still end at the minimum, as ChangeHuman accepts
    // exactly 0 and nothing else.
    Energy = std::max(Energy, MinEnergy);
  }
  // Called even if nothing was taken. A hero that died with an empty bar is turned back this way:
  // the first round after it rises calls the listener again.
  action();
}

// --- the form ---

bool ChangeEnergyManager::CanChange() const {
  EntityBase* hero = GameLogic::Self();
  return EnergyFull() && !IsChangeState() && hero && !hero->GetIsDead();
}

void ChangeEnergyManager::ChangeZorvik() {
  if (!CanChange()) return Log("ClickChangeZorvik_Failbutton");
  SoundManager::Get().PlayBattleUI("ChangeBg");
  Log("ClickChangeZorvik_Succedbutton");
  // Set before the callback and the new body, so whoever asks IsChangeState during either already
  // gets the new form.
  playerState = Change;
  Debugger::LogError("变身Zorvik!!!!!!!!!!!!!!!!!!");
  action1();
  EntityBase& hero = *GameLogic::Self();
  // Must be read before BSInit, while the hero still has the human's numbers.
  playerChangeHp_ = hero.m_EntityData->CurrentHP;
  playerChangeMaxHp_ = hero.m_EntityData->MaxHP;
  hero.BSInit(true);
  updateSuperSkillEngry(true);
  Stop(drain_);
  // Each round takes energy first and then waits: 120 at 4 a round is gone with the 30th call,
  // after 29 seconds if nothing holds it up.
  drain_ = &Sequence::Make(this).Call({this, [this] { ReduceEnergy(UseEnergy); }}).Wait(1).Loop();
}

void ChangeEnergyManager::ChangeHuman() {
  EntityBase* hero = GameLogic::Self();
  if (Energy != 0 || !IsChangeState() || !hero) return;
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eBattle);
  playerState = Normal;
  Stop(drain_);
  Debugger::LogError("恢复人间体!!!!!!!!!!!!!!!!!!");
  // Also read before the body changes. Once it is not 0, isfirstChange answers no for the rest of
  // the run.
  zorvikChangeMaxHp_ = hero->m_EntityData->MaxHP;
  hero->BSInit(false);
  updateSuperSkillEngry(false);
}

// --- the super skill ---

bool ChangeEnergyManager::CanUseSuperSkill() const {
  if (!IsChangeState()) {
    // Asking is not silent: a human with enough energy is shown a tip, and the answer is still no.
    if (SuperEnergyFull() && TipsUIManager::Exists()) TipsUIManager::Get().Show(ETips::Tips_NotZorvikState);
    return false;
  }
  return SuperSkillCollDown() && GameLogic::Release() && GameLogic::Release()->Entity().GetActiveEntityCount() > 0;
}

void ChangeEnergyManager::CloseOnClick() { superSkillUsed_ = Updater::AliveTime(); }
float ChangeEnergyManager::SuperSkillCollTime() const {
  float left = MaxCollTime - (Updater::AliveTime() - superSkillUsed_);
  // The longer wait counts: used 2 seconds ago leaves 3, a skill with CD 8 and RemainTime 2 leaves
  // 6, so the result is 6.
  const ui::ShownSuperSkill* skill = ScrollCircle::SuperSkillBase.get();
  return std::max({left, skill ? skill->CD() - skill->RemainTime() : 0, 0.f});
}
float ChangeEnergyManager::currrentTimeFillOut() const {
  const ui::ShownSuperSkill* skill = ScrollCircle::SuperSkillBase.get();
  // In that case 6 of 8, or 0.75. The divisor is at least MaxCollTime, so it cannot be 0.
  return SuperSkillCollTime() / std::max(MaxCollTime, skill ? skill->CD() : 0);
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
  EntityBase* hero = GameLogic::Self();
  if (hero && hero->GetIsDead()) return;  // it may still rise as it was; the next run begins with nothing all the same
  // The order matters: ChangeHuman refuses unless Energy is 0 and the hero is still marked as
  // transformed. ClearEnergy comes last, since it drops that mark and also wipes the hit points
  // ChangeHuman has just noted.
  Energy = 0;
  ChangeHuman();
  ClearEnergy();
}
