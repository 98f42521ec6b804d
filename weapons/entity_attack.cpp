/*
 * Arms a monster with a weapon and presses its attack stick, either at once or after a time of
 * aiming with red lines. Init stores the entity and hands over to OnInit, where the two kinds
 * differ. The plain kind presses right there. The other registers all it has begun in one Undo, so
 * that the shot and an early UnInstall clean up the same way.
 */
#include "weapons/entity_attack.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/undo.h"
#include "weapons/red_lines.h"

namespace Utils = Vyx::Util::Utils;

void EntityAttackBase::Init(EntityBase& entity, int id) {
  m_Entity = &entity;
  AttackID = id;
  m_AttackData.name = "AttackJoy";
  OnInit();
}

void EntityAttackBase::UpdateAttackAngle() {
  EntityBase* target = m_Entity ? m_Entity->GetHatredTarget() : nullptr;
  // Without a target the direction stays as it was, so a shot still goes where the last aim
  // pointed.
  if (target) m_AttackData.UpdateDirectionByAngle(Utils::getAngle(target->position() - m_Entity->position()));
}

void EntityAttackBase::Press() {
  if (m_Entity->m_AttackCtrl) m_Entity->m_AttackCtrl->OnMoveStart(m_AttackData);
  if (m_Entity->m_Weapon) m_Entity->m_Weapon->SetTarget(m_Entity->GetHatredTarget());
}

namespace {

// Shoots at once; without a target not at all.
class EntityAttack : public EntityAttackBase {
  void OnInit() override {
    if (!m_Entity->GetHatredTarget()) return;
    m_Entity->ChangeWeapon(AttackID);
    m_AttackData.UpdateDirectionByAngle(m_Entity->eulerAngles.y);
    if (bRotate) UpdateAttackAngle();
    Press();
  }
};

// How the attacks with warning lines differ.
struct LineAttack {
  int id;
  float linetimemin, linetimemax;  // seconds until the shot
  int count = 1;                   // of lines, and the degrees between two
  float perangle = 0;
  int ReboundCount = 0;  // that they show
};
constexpr LineAttack kLineAttacks[] = {
    {.id = 1007, .linetimemin = 1, .linetimemax = 1},
    {.id = 1013, .linetimemin = 1, .linetimemax = 1, .ReboundCount = 2},
    {.id = 1078, .linetimemin = 0.8f, .linetimemax = 0.8f, .count = 3, .perangle = 60},
    {.id = 5012, .linetimemin = 0.2f, .linetimemax = 0.5f, .ReboundCount = 2},
    {.id = 5013, .linetimemin = 0.2f, .linetimemax = 0.5f, .count = 3, .perangle = 45, .ReboundCount = 1},
    {.id = 5014, .linetimemin = 0.2f, .linetimemax = 0.5f, .ReboundCount = 2},
};
constexpr int kPlainAttacks[] = {1023, 1040, 5038};  // asked for as special ones

// Lines follow the target, while the monster holds a pose; then the shot goes where they pointed last.
class EntityAttack1007 : public EntityAttackBase {
 public:
  explicit EntityAttack1007(const LineAttack& row) : row_(row) {}
  void UnInstall() override { begun_.End(); }

 private:
  void OnInit() override {
    EntityBase& entity = *m_Entity;
    entity.ChangeWeapon(AttackID);
    // It starts out true, so an attack that shoots at once counts as ended from the beginning;
    // this one is over only when Shoot runs.
    bEnd = false;
    lines_.Init(entity, false, row_.ReboundCount, row_.count, row_.perangle);
    begun_.Add(*this, [this] { lines_.DeInit(); });
    begun_.EachFrame({this, &EntityAttack1007::UpdateProcess});
    UpdateAttackAngle();

    if (AnimatorBase* body = entity.m_AniCtrl.get()) {
      // The clip name is read before it is replaced below, and put back when the attack ends,
      // whether by the shot or by UnInstall.
      begun_.Add(*body, [body, before = body->GetString("Skill")] {
        body->SetString("Skill", before);
        body->SendEvent("Idle", body->IsCurrentState("Skill"));  // the pose is over, however long its clip is
      });
      body->SetString("Skill", "AttackPrevReady");
      body->SendEvent("Skill");
    }
    // The delay counts in the entity's AliveTime. Ending begun_ also shuts this queue down, which
    // is why no shot follows an early UnInstall.
    action_.Init({&entity, [&entity] { return entity.AliveTime; }});
    begun_.Add(*this, [this] { action_.DeInit(); });
    action_.AddActionWaitDelegate(GameLogic::Random(row_.linetimemin, row_.linetimemax), [this] { Shoot(); });
  }

  void UpdateProcess(float delta) {
    // Aiming stops after 0.65 s even if the shot comes later. Attack 1007 shoots after 1 s, so for
    // the last 0.35 s the lines are gone and the angle is fixed. Attack 5012 waits 0.2 to 0.5 s,
    // so there the shot comes first and removes the lines.
    follows_ -= delta;
    if (follows_ <= 0) return lines_.DeInit();
    UpdateAttackAngle();
    if (m_Entity->m_AttackCtrl) m_Entity->m_AttackCtrl->LookAlong(m_AttackData.angle);
    lines_.Update();
  }

  void Shoot() {
    bEnd = true;
    // Lines and pose are cleared before the stick is pressed.
    UnInstall();
    if (m_Entity) Press();
  }

  // Refers into kLineAttacks, which lives as long as the program; a temporary row would not do.
  const LineAttack& row_;
  float follows_ = 0.65f;
  RedLinesCtrl lines_;
  ActionBattle action_;
  core::Undo begun_;
};

}  // namespace

engine::Own<EntityAttackBase> MakeAttack() { return engine::MakeOwn<EntityAttack>(); }

// Numbers in the table get lines, those in kPlainAttacks shoot at once, and for others the caller
// gets null and must check for it.
engine::Own<EntityAttackBase> MakeSpecialAttack(int AttackID) {
  for (const LineAttack& row : kLineAttacks) {
    if (row.id == AttackID) return engine::MakeOwn<EntityAttack1007>(row);
  }
  bool plain = std::find(std::begin(kPlainAttacks), std::end(kPlainAttacks), AttackID) != std::end(kPlainAttacks);
  return plain ? MakeAttack() : nullptr;
}
