/*
 * Adds the five component classes of the four included actor headers to the given registry in a
 * single call.
 */
#include "actors/classes.h"

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "actors/entity_hero_ai.h"
#include "actors/entity_monster_base.h"

void AddActorClasses(engine::Classes& classes) {
  classes.Add<CameraControlM>();
  classes.Add<EntityHero>();
  classes.Add<EntityHeroAI>();
  classes.Add<EntityMonsterBase>();
  classes.Add<SeagullFollowController>();
}
