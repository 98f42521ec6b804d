#include "battle/classes.h"

#include "battle/entity_base.h"
#include "battle/hold_manager.h"
#include "battle/release_manager.h"

void AddBattleClasses(engine::Classes& classes) {
  classes.Add<BodyMask>();
  classes.Add<HitEdit>();
  classes.Add<HoldManager>();
  classes.Add<ReleaseManager>();
}
