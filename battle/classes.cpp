/*
 * Enters the battle's component classes in the register that the caller hands over, and keeps
 * nothing itself. The headers above are there because Add needs each class as a template argument.
 */
#include "battle/classes.h"

#include "battle/entity_call_base.h"
#include "battle/hold_manager.h"
#include "battle/line_ctrl.h"
#include "battle/monster_parts.h"
#include "battle/release_manager.h"
#include "battle/special_effect_element.h"
#include "battle/timed_effects.h"
#include "battle/tips_manager.h"

// The list is sorted by character code, capitals before small letters, so HPChanger stands before
// HitEdit and HpSlider after HoldManager. Keeping to that order makes a class that is entered
// twice easy to see.
void AddBattleClasses(engine::Classes& classes) {
  classes.Add<AnimationScrollTexture>();
  classes.Add<AutoDespawn>();
  classes.Add<AutoDestroy>();
  classes.Add<AutoDisable>();
  classes.Add<BodyMask>();
  classes.Add<BossJumpHit5005>();
  classes.Add<Entity3097BaseCtrl>();
  classes.Add<EntityBabyBase>();
  classes.Add<EntityMove1007Ctrl>();
  classes.Add<EntityParentBase>();
  classes.Add<EntityPartBodyBase>();
  classes.Add<EntityTouch>();
  classes.Add<EntityTowerBase>();
  classes.Add<FireLineCtrl>();
  classes.Add<HPChanger>();
  classes.Add<HitEdit>();
  classes.Add<HoldManager>();
  classes.Add<HpSlider>();
  classes.Add<LifeLineCtrl>();
  classes.Add<LightingLineCtrl>();
  classes.Add<MeshLayerHelper>();
  classes.Add<RealTimeParticle>();
  classes.Add<ReleaseManager>();
  classes.Add<SkillChanger>();
  classes.Add<SpecialEffectElement>();
  classes.Add<StrenghEffectCtrl>();
  classes.Add<ThunderLineCtrl>();
  classes.Add<TipsCtrl>();
  classes.Add<WaveControl>();
}
