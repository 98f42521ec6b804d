/*
 * Chooses the hero's target every update and attacks it while the hero stands. UpdateProgress
 * leads to AutoAttackUpdate, which searches, presses the stick, turns the hero and then brings the
 * marks in line with the entity's hatred target. That target is the shared state; m_LastTarget
 * only remembers the one before, to tell whether the marks have moved to somebody else.
 */
#include "weapons/hero_attack_control.h"

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "engine/clip_player.h"
#include "engine/resources.h"
#include "engine/template.h"

using engine::Object;

namespace {

void Mark(engine::Ref<Object>& mark, const char* path, Object* where) {
  if (!where) return;
  if (!mark) mark = engine::MakeFrom(path, where);  // the first time, or it went with the last target
  if (!mark) return;
  if (mark->Parent() != where) GameTools::SetParentNormal(*mark, *where);
  mark->SetActive(true);
}

}  // namespace

void HeroAttackControl::Start() {
  AttackControl::Start();
  GameManager& game = GameLogic::Release()->Game();
  started_.Subscribe(game, game.OnGotoNextRoom, {this, [this] { m_Entity->SetHatredTarget(nullptr); }});
  // The marks hang under the target's objects, not under the hero, so they have to be destroyed
  // here when DeInit ends started_.
  started_.Add(*this, [this] {
    Destroy(targetImage_.get());
    Destroy(targetRed_.get());
  });
}
void HeroAttackControl::DeInit() {
  AttackControl::DeInit();
  started_.End();
}

void HeroAttackControl::MoveEndCallBack() {
  // Clearing the target forces FindTarget to search again. Remembering it first keeps the mark's
  // clip from playing again if the search returns the same enemy.
  m_LastTarget = m_Entity->GetHatredTarget();
  m_Entity->SetHatredTarget(nullptr);
}

void HeroAttackControl::UpdateProgress() {
  AttackControl::UpdateProgress();
  AutoAttackUpdate();
}

void HeroAttackControl::AutoAttackUpdate() {
  if (!BattleModuleData::Get().Rules().AttackEnable || m_Entity->GetIsDead()) return;
  if (core::Ask<battle::Guide>().NeedShowBossInfo()) return;
  // While walking, the target is searched anew on each update and no attack is started.
  if (m_Entity->m_MoveCtrl->GetMoving()) {
    MissTargetImage();
    ReSearchTarget();
    return SetCurrentTarget();
  }
  // A new target is sought only between attacks, so one that is under way keeps its aim.
  if (!GetAttacking()) {
    FindTarget();
    m_Entity->GetHatredTarget() ? OnMoveStart(m_JoyData) : MissTargetImage();
  }
  if (m_Entity->GetHatredTarget()) RotateOver();
  SetCurrentTarget();
  RotateUpdate(m_Entity->GetHatredTarget());
}

bool HeroAttackControl::GetCanHit(EntityBase* target) const {
  return target && GameLogic::GetCanHit(*m_Entity, target);
}

// Keeps the present target as long as it is in view, alive, can collide and can be hit; if one of
// these fails, it searches again.
void HeroAttackControl::FindTarget() {
  EntityBase* target = m_Entity->GetHatredTarget();
  bool good = target && target->GetIsInCamera() && !target->GetIsDead() && target->GetColliderEnable();
  if (!good || !GetCanHit(target)) ReSearchTarget();
}
void HeroAttackControl::ReSearchTarget() {
  if (EntityBase* before = m_Entity->GetHatredTarget()) m_LastTarget = before;
  m_Entity->SetHatredTarget(GameLogic::Release()->Entity().FindTargetInCamera());
}

// --- the marks ---

void HeroAttackControl::SetCurrentTarget() {
  EntityBase* target = m_Entity->GetHatredTarget();
  GetCanHit(target) ? CreateTarget(*target) : MissTargetImage();
}

void HeroAttackControl::CreateTarget(EntityBase& target) {
  // Compared before m_LastTarget is overwritten below. The marks are placed on every call, but the
  // clip plays only when the target has changed.
  bool another = m_LastTarget != &target;
  Mark(targetImage_, "Effect/Target", target.m_Body ? &target.m_Body->GetObject() : nullptr);
  if (targetImage_ && target.m_Body) targetImage_->SetLocalPosition(target.m_Body->ZeroMask->LocalPosition());
  Mark(targetRed_, "Game/UI/Target_Red", target.m_HPSlider ? &target.m_HPSlider->GetObject() : nullptr);
  if (!another) return;
  m_LastTarget = &target;
  auto* clips = targetImage_ ? targetImage_->Get<engine::ClipPlayer>() : nullptr;
  if (clips) clips->Play("TargetShow");
}

// One that lives keeps them: a wall may only be in the way for a moment.
void HeroAttackControl::MissTargetImage() {
  EntityBase* target = m_Entity->GetHatredTarget();
  if (target && !target->GetIsDead() && target->GetObject().Active()) return;
  if (targetImage_) targetImage_->SetActive(false);
  if (targetRed_) targetRed_->SetActive(false);
}
