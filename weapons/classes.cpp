#include "weapons/classes.h"

#include "engine/class_info.h"
#include "engine/resources.h"
#include "weapons/red_lines.h"
#include "weapons/shot_pattern.h"

void AddWeaponClasses(engine::Classes& classes) {
  classes.Add<BulletRedLineCtrl>();
  AddShotPatterns(engine::Resources::Get());
}
