/*
 * Gathers what a shot does when it hits. The constructor copies numbers from the shooter, Excute
 * changes the copied ranges, and Damage and AddDebuffsToTarget apply the result to a hit. The
 * shooter's debuffs are not copied: they are read from the shooter at the hit.
 */
#include "weapons/bullets/bullet_transmit.h"

#include "battle/game_logic.h"
#include "core/const_string.h"
#include "core/math_vyx.h"
#include "tables/registry.h"
#include "tables/weapons.h"

namespace GoodsType = ConstString::GoodsType;
namespace MathVyx = Vyx::Util::MathVyx;

BulletTransmit::BulletTransmit(EntityBase* entity, int bulletid, bool clear) : m_Entity(entity) {
  // Without a shooter the defaults stay, with an attack of 0.
  if (!entity || !entity->m_EntityData) return;
  EntityData& data = *entity->m_EntityData;
  if (!clear) {
    const EntityAttributeBase& set = data.attribute;
    attribute = {set.ArrowEject, set.ReboundWall, set.ArrowTrack};
    trailType = data.ArrowTrailType, headType = data.ArrowHeadType;
    CritRate = set.CritRate.Value(), CritSuperRate = set.CritSuperRate.Value();
    mThroughEnemy = data.ThroughEnemy, mThroughRatio = data.ThroughRatio;
    mHitCreate2 = data.HitCreate2, mHitCreate2Percent = data.mHitCreate2Percent;
    mHitSputter = data.BulletSputter;
    shooterDebuffs_ = true;
  }
  auto* row = Tables().Weapon_weapon().GetBeanById(bulletid);
  // Worked out for either value of clear; a bullet without a row adds 0 of its own.
  attack = MathVyx::CeilToInt(float(data.GetAttack(row ? row->Attack : 0)));
}

// Shooter, attack, ratio and crit stay, so hits still do their damage.
void BulletTransmit::Clear() {
  attribute = {};
  trailType = headType = EElementType::eNone;
  mThroughEnemy = mHitCreate2 = 0;
  debuffs_.clear();
  shooterDebuffs_ = false;
}

// Changes this bullet's copy, not the shooter's own ranges.
bool BulletTransmit::Attribute::Excute(std::string_view modifier) {
  auto change = TableTool::Goods_goods::GetGoodData(modifier);
  std::string_view name = change.goodType;
  if (name == GoodsType::ArrowEjectCount) return ArrowEject.UpdateCount(change.value), true;
  if (name == GoodsType::ArrowEjectMin) return ArrowEject.UpdateMin(change.value), true;
  if (name == GoodsType::ArrowEjectMax) return ArrowEject.UpdateMax(change.value), true;
  if (name == GoodsType::ReboundWall) return ReboundWall.UpdateCount(change.value), true;
  if (name == GoodsType::ReboundWallMin) return ReboundWall.UpdateMin(change.value), true;
  if (name == GoodsType::ReboundWallMax) return ReboundWall.UpdateMax(change.value), true;
  if (name == GoodsType::ArrowTrack) return ArrowTrack.UpdateValueCount(change.value), true;
  return false;
}

// Rounds up: an attack of 101 with a ratio of 0.5 gives 51.
int64_t BulletTransmit::Damage(float scale) const { return MathVyx::CeilToInt(attackratio * scale * float(attack)); }

void BulletTransmit::AddDebuffsToTarget(EntityBase& target) const {
  // A dead shooter is not named as the source, but its debuffs are still sent.
  EntityBase* source = m_Entity && m_Entity->Alive() ? m_Entity.get() : nullptr;
  float args[] = {mThunderRatio};
  if (shooterDebuffs_) {
    // A debuff may change the list.
    for (size_t i = 0; i < m_Entity->GetDebuffList().size(); ++i) {
      GameLogic::SendBuff(&target, source, m_Entity->GetDebuffList()[i], args);
    }
  }
  for (int id : debuffs_) GameLogic::SendBuff(&target, source, id, args);
}
