// The road of one hit: shields, the damage formula, knock-back, rebound, the floating number, and the change of hit
// points. The order of the steps is part of the rules.
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/updater.h"
#include "tables/characters.h"
#include "tables/weapons.h"

using engine::ToInt;
using engine::ToLong;
using Vyx::Util::Updater;

namespace {

// INT64_MAX negated and not INT64_MIN, because later steps take -real_hit, and that would overflow
// for INT64_MIN.
constexpr int64_t kOutright = -INT64_MAX;  // kills whatever it hits

bool IsOneOf(HitSourceType type, std::initializer_list<HitSourceType> types) {
  return std::find(types.begin(), types.end(), type) != types.end();
}

// Closer is stronger.
float DistanceBonus(const EntityBase& source, const EntityBase& target) {
  // The bonus falls in a straight line: with a reach of 10, a distance of 4 and a percent of 0.5
  // the factor is 1 + 0.6 * 0.5 = 1.3. At the reach or beyond it is 1, and a reach of 0 gives 1
  // without dividing.
  const EntityAttributeBase& attacker = source.m_EntityData->attribute;
  float reach = float(attacker.DistanceAttackValueDis.Value());
  float part = reach > 0 ? (source.position() - target.position()).Length() / reach : 1;
  return part < 1 ? 1 + (1 - part) * attacker.DistanceAttackValuePercent.Value() : 1;
}

bool Finishes(const EntityBase& source, const EntityBase& target) {
  const EntityAttributeBase& attacker = source.m_EntityData->attribute;
  return target.Type() != EntityType::Boss &&
         target.m_EntityData->GetHPPercent() < attacker.KillMonsterLessHP.Value() &&
         GameLogic::Random(0.f, 1.f) < attacker.KillMonsterLessHPRatio.Value();
}

}  // namespace

void EntityLifeCtrl::ExcuteCommend(EBattleAction action, const BattleData& data) {
  if (action == EBattleAction::EBattle_Action_Hitted_Once) OnEntityHittedOnce(std::get<HitStruct>(data));
  if (action == EBattleAction::EBattle_Action_Dead_Before) m_Entity->DeadBefore();
}

void EntityLifeCtrl::OnEntityHittedOnce(HitStruct hit) {
  EntityData& data = *m_Entity->m_EntityData;
  if (m_Entity->GetIsDead() || m_Entity->Type() == EntityType::Baby) return;
  if (hit.before_hit < 0 && data.GetCanShieldCount()) return;

  const TableTool::Weapon_weapon* weapon = hit.bulletdata.weapon;
  const battle::Bullet* bullet = hit.bulletdata.bullet.get();
  HittedData reaction =
      m_Entity->GetHittedData(weapon && weapon->bThroughEntity(), bullet ? bullet->GetObject().Euler().y : 0);
  if (!Resolve(hit, reaction)) return;
  if (hit.real_hit == 0) {
    if (hit.type == HitType::Miss) GameLogic::CreateHPChanger(hit.source.get(), *m_Entity, hit);
    return;
  }

  if (hit.real_hit < 0) {
    if (hit.sourcetype == HitSourceType::eBullet && weapon && bullet) {
      reaction.AddBackRatio(weapon->BackRatio);
      reaction.AddBackRatio(m_Entity->m_Data->BackRatio);
      // SetHitted takes the direction of the push from this bullet's heading, so it has to be set
      // before that call.
      reaction.bullet = hit.bulletdata.bullet;
      reaction.hittype = hit.type;
      m_Entity->SetHitted(reaction);
    }
    auto& run = BattleModuleData::Get();
    if (m_Entity->IsSelf()) run.SetHurtBy(hit.sourcetype);
    bool counts = IsOneOf(hit.sourcetype, {HitSourceType::eBullet, HitSourceType::eTrap, HitSourceType::eBody});
    if (counts && m_Entity->IsSelf() && run.Challenge_ismainchallenge()) {
      run.AddHittedCount(run.GetCurrentRoomID());
    }
    // The shield is asked with a positive number and its answer is added to the negative hit: -50
    // with 30 absorbed leaves -20. This comes before OnHitted and Rebound so that both see what is
    // left; at 0 Rebound sends nothing back.
    hit.real_hit += data.GetShieldHitValue(-hit.real_hit);
    m_Entity->OnHitted(hit.source.get(), hit.real_hit);
    Rebound(hit);
  }
  // Whoever is nearly dead is spared once, and not struck again at once: the rest of a volley would undo it.
  if (hit.real_hit < 0 && m_Entity->IsSelf() && data.mDeadRecover >= 1 && data.CurrentHP <= 10) {
    --data.mDeadRecover;
    // Restarting the hit interval makes GetCanHitted refuse the next hits for a while. The return
    // skips the number and the loss of hit points, but OnHitted and Rebound have already run.
    m_Entity->HittedLastTime = Vyx::Util::Updater::AliveTime();
    return;
  }
  // Shown before the points change, because a fatal change runs DeadCallBack, which ends the
  // entity's logic.
  ShowHit(hit);
  if (hit.buffid >= 1) {
    // ChangeHPMust does not start the hit interval, so damage from a buff gives no cover against
    // the next bullet, as damage through ChangeHP does.
    m_Entity->ChangeHPMust(hit.source.get(), hit.real_hit);
  } else {
    m_Entity->ChangeHP(hit.source.get(), hit.real_hit);
  }
}

// Works out `real_hit` and what kind of hit it has become; false when nothing happens at all.
bool EntityLifeCtrl::Resolve(HitStruct& hit, const HittedData& reaction) {
  // These take before_hit as final and come ahead of the invincibility test, so a heal reaches an
  // invincible entity and a rebound lands even within the hit interval.
  if (hit.type == HitType::Rebound || hit.before_hit >= 0) {
    hit.real_hit = hit.before_hit;
    return true;
  }
  if (!reaction.GetCanHitted()) return false;
  EntityData& data = *m_Entity->m_EntityData;
  if (hit.sourcetype == HitSourceType::eRecover) return true;  // a heal never hurts
  if (hit.sourcetype != HitSourceType::eBullet) {
    hit = data.GetHurt(hit);
    return true;
  }
  if (!hit.bulletdata) return false;
  // Both factors go in before GetHurt, so the formula works on the scaled damage: -100 with a
  // hitratio of 0.5 and a bonus of 1.5 enters it as -75.
  float damage = float(hit.before_hit) * reaction.hitratio;
  if (hit.source) damage *= DistanceBonus(*hit.source, *m_Entity);
  hit.before_hit = ToLong(damage);
  hit = data.GetHurt(hit);
  // Tested after GetHurt, because that call replaces the whole struct and would wipe out the kill.
  if (data.GetHeadShot() || (hit.source && Finishes(*hit.source, *m_Entity))) {
    hit.type = HitType::HeadShot;
    hit.real_hit = kOutright;
  }
  if (hit.source) hit.source->m_EntityData->ExcuteHitAdd();
  return true;
}

// Some of the damage goes back to who dealt it.
void EntityLifeCtrl::Rebound(const HitStruct& hit) {
  EntityBase* source = hit.source.get();
  // A rebound is not answered with another, or two entities that both rebound could go on hitting
  // each other.
  if (hit.type == HitType::Rebound || hit.real_hit >= 0 || !source) return;
  if (!IsOneOf(hit.sourcetype, {HitSourceType::eBullet, HitSourceType::eBody})) return;
  const EntityAttributeBase& attribute = m_Entity->m_EntityData->attribute;
  // The answer does not depend on how hard the hit was: a ReboundHit of 20 and a share of 0.25
  // against a source with 1000 MaxHP give 20 + 250 = 270. A boss pays only the flat part.
  int64_t back = std::max(0, ToInt(double(attribute.ReboundHit.Value())));
  float share = attribute.ReboundTargetPercent.Value();
  if (share > 0 && source->Type() != EntityType::Boss) back += ToInt(share * float(source->m_EntityData->MaxHP));
  if (back < 1) return;
  HitStruct answer = hit;
  answer.before_hit = -back;
  GameLogic::SendHit_Rebound(source, m_Entity, answer);
}

void EntityLifeCtrl::ShowHit(const HitStruct& hit) {
  if (hit.real_hit < 0 || (hit.real_hit > 0 && BattleModuleData::Get().Rules().RecoverHP)) {
    GameLogic::CreateHPChanger(hit.source.get(), *m_Entity, hit);
  }
  if (hit.type == HitType::Crit && hit.source) hit.source->OnCrit(-hit.real_hit);
  if (IsOneOf(hit.sourcetype, {HitSourceType::eBuff, HitSourceType::eRecover})) return;

  if (hit.real_hit < 0) {
    // Whole volleys would hide the body behind strokes.
    constexpr float kApart = 0.15f;
    // A critical hit gets its effect however soon it comes, and restarts the spacing too. After an
    // effect at 1.00 a usual hit at 1.10 shows none, one at 1.20 does.
    bool strokes = std::abs(Updater::AliveTime() - struck_) >= kApart || hit.type == HitType::Crit;
    if (strokes) struck_ = Updater::AliveTime(), m_Entity->PlayEffect(m_Entity->m_Data->HittedEffectID);
    const battle::Bullet* bullet = hit.bulletdata.bullet.get();
    if (hit.source && hit.source->m_EntityData->GetLight45() && bullet && !bullet->GetLight45()) {
      hit.source->OnLight45(m_Entity);  // lightning instead of the usual effect
    } else if (hit.bulletdata && strokes) {
      engine::Object* middle = m_Entity->GetKetNode(2);
      float heading = Vyx::Util::Utils::getAngle(m_Entity->GetHittedDirection());
      m_Entity->PlayEffect(hit.bulletdata.weapon->HittedEffectID, middle ? middle->Position() : m_Entity->position(),
                           engine::Quat::Euler({0, 90 - heading, 0}));
    }
  }
  m_Entity->PlaySound(hit.soundid);
}
