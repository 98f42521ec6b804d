/*
 * Makes the services of one battle when they are first asked for and takes them down together in
 * Release. There the order counts: the slow moment and the bullets go first, then the modes, the
 * map and the pools, then what still stands in the scene, and the entity and game managers near
 * the end. Since Release empties the holders, the next request makes a new service, and one
 * component can serve battle after battle.
 */
#include "battle/release_manager.h"

#include "battle/battle_hub.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/tips_manager.h"
#include "core/clocks.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "maps/room_map.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "tables/drops.h"
#include "tables/registry.h"

ReleaseManager::ReleaseManager() = default;
ReleaseManager::~ReleaseManager() = default;

void ReleaseManager::Created() {
  if (BattleHub::Exists()) BattleHub::Get().release = this;
}

GameManager& ReleaseManager::Game() { return Made<GameManager>(game_); }
EntityManager& ReleaseManager::Entity() { return Made<EntityManager>(entity_); }

TemplatePool& ReleaseManager::Effect() {
  // Has to be read before Made fills effect_. So Keep runs once for each new pool, not at every
  // call.
  bool fresh = !effect_;
  TemplatePool& pool =
      Made<TemplatePool>(effect_, TemplatePool::Policy{.parking = GameNode::m_PoolParent, .trims = true});
  if (fresh) pool.Keep("Game/Food/3001", 20);
  return pool;
}
TemplatePool& ReleaseManager::MapEffect() {
  return Made<TemplatePool>(
      mapEffect_,
      TemplatePool::Policy{.parking = GameNode::m_PoolMapParent, .limit = 15, .movesAway = false, .remembers = true});
}
TemplatePool& ReleaseManager::EntityCache() {
  return Made<TemplatePool>(entityCache_, TemplatePool::Policy{.parking = GameNode::m_PoolParent});
}

// Bullets first, which know their shooters; the pools last, to which all others give back what they borrowed.
void ReleaseManager::Release() {
  // Raised before the first bullet goes and lowered after the last step, so whoever asks
  // Releasing() during the teardown hears true.
  releasing_ = true;
  BattleHub::Get().time.End();
  bullet_.reset();
  playerBullet_.reset();
  // Tests the holder itself, because Entity() would make a manager just to end it. DeInit runs
  // while the pools still exist; the object stays until the scene's nodes are cleared.
  if (entity_) entity_->DeInit();
  mode_.reset();
  form_.reset();
  mapCreator_.reset();
  effect_.reset();
  mapEffect_.reset();
  entityCache_.reset();
  Tables().Drop_Drop().ClearGoldDrop();
  TipsManager::Clear();
  Vyx::Util::Updater::UpdaterDeinit();
  engine::Destroy(GameNode::m_Battle.Existing());
  for (SceneNode* node : {&GameNode::MapCacheNode, &GameNode::m_HP}) {
    if (node->Existing()) DestroyChildren(**node);
  }
  SoundManager::Get().DeInit();
  entity_.reset();
  Vyx::Util::TimeClock::Clear();
  game_.reset();
  GameLogic::Map().Clear();
  ResourceManager::UnloadUnused();  // each chapter brings its own place and monsters: some 25 MB
  releasing_ = false;
}
