/*
 * Hands bullet classes to the engine's class registry in a single pass. AddBulletClasses calls Add
 * once for each type, giving the type itself as template argument, which is why the headers that
 * define these classes are included here. Nothing is created or kept in this function; the
 * registry it is given receives the whole result.
 */
#include "weapons/bullets/classes.h"

#include "engine/class_info.h"
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_line.h"
#include "weapons/bullets/dividing_bullets.h"
#include "weapons/bullets/path_bullets.h"
#include "weapons/bullets/special_bullets.h"
#include "weapons/bullets/steered_bullets.h"
#include "weapons/bullets/waiting_bullets.h"

// Base and derived classes are entered separately: Bullet8003 builds on Bullet8002, yet both have
// a line. Bullet1021_01Ctrl and Bullet1083Ctrl are components, not bullets, and stand here too.
// Plain helpers such as BulletRing and BlastMark do not. The list is alphabetical, so a double
// entry is easy to spot.
void AddBulletClasses(engine::Classes& classes) {
  classes.Add<BeamLineCtrl>();
  classes.Add<Bullet1001>();
  classes.Add<Bullet1021_01Ctrl>();
  classes.Add<Bullet1083Ctrl>();
  classes.Add<Bullet3006>();
  classes.Add<Bullet8002>();
  classes.Add<Bullet8003>();
  classes.Add<BulletBarBase>();
  classes.Add<BulletBase>();
  classes.Add<BulletBeamBase>();
  classes.Add<BulletBombDodge>();
  classes.Add<BulletBombRun>();
  classes.Add<BulletCallBase>();
  classes.Add<BulletCarrierBase>();
  classes.Add<BulletCrossBase>();
  classes.Add<BulletDiveBase>();
  classes.Add<BulletDivideBase>();
  classes.Add<BulletDivideRangeBase>();
  classes.Add<BulletFadeBase>();
  classes.Add<BulletFallBase>();
  classes.Add<BulletFastSlowBase>();
  classes.Add<BulletFireLineBase>();
  classes.Add<BulletFlashBase>();
  classes.Add<BulletFlingBase>();
  classes.Add<BulletFlyDivideBase>();
  classes.Add<BulletFlyOffsetBase>();
  classes.Add<BulletFlySwordBase>();
  classes.Add<BulletFollowBase>();
  classes.Add<BulletGrowBase>();
  classes.Add<BulletHitOnceBase>();
  classes.Add<BulletLateBase>();
  classes.Add<BulletLineCtrl>();
  classes.Add<BulletParabolaBase>();
  classes.Add<BulletPatchBase>();
  classes.Add<BulletReturnBase>();
  classes.Add<BulletSlopeBase>();
  classes.Add<BulletSlopeCreateBase>();
  classes.Add<BulletSpringBase>();
  classes.Add<BulletSweepBase>();
  classes.Add<BulletTurnBase>();
  classes.Add<BulletUpWaitBase>();
  classes.Add<BulletWaitBase>();
  classes.Add<BulletWaitFly2Self>();
  classes.Add<BulletWaitMove4>();
  classes.Add<BulletWaitOverBase>();
  classes.Add<BulletWeaveBase>();
}
