#include "weapons/bullets/classes.h"

#include "engine/class_info.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_line.h"
#include "weapons/bullets/dividing_bullets.h"
#include "weapons/bullets/path_bullets.h"
#include "weapons/bullets/steered_bullets.h"
#include "weapons/bullets/waiting_bullets.h"

void AddBulletClasses(engine::Classes& classes) {
  classes.Add<Bullet3006>();
  classes.Add<BulletBase>();
  classes.Add<BulletCallBase>();
  classes.Add<BulletCarrierBase>();
  classes.Add<BulletDivideBase>();
  classes.Add<BulletDivideRangeBase>();
  classes.Add<BulletFastSlowBase>();
  classes.Add<BulletFireLineBase>();
  classes.Add<BulletFlashBase>();
  classes.Add<BulletFlyDivideBase>();
  classes.Add<BulletFlyOffsetBase>();
  classes.Add<BulletFlySwordBase>();
  classes.Add<BulletFollowBase>();
  classes.Add<BulletHitOnceBase>();
  classes.Add<BulletLineCtrl>();
  classes.Add<BulletParabolaBase>();
  classes.Add<BulletReturnBase>();
  classes.Add<BulletSlopeBase>();
  classes.Add<BulletSlopeCreateBase>();
  classes.Add<BulletSpringBase>();
  classes.Add<BulletTurnBase>();
  classes.Add<BulletUpWaitBase>();
  classes.Add<BulletWaitBase>();
  classes.Add<BulletWaitFly2Self>();
  classes.Add<BulletWaitMove4>();
  classes.Add<BulletWaitOverBase>();
  classes.Add<BulletWeaveBase>();
}
