#include "battle/release_manager.h"

#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "core/clocks.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "maps/room_map.h"

namespace {

template <class T, class... Args>
T& Made(engine::Own<T>& service, Args&&... args) {
  if (!service) service = engine::MakeOwn<T>(std::forward<Args>(args)...);
  return *service;
}

}  // namespace

ReleaseManager::ReleaseManager() = default;
ReleaseManager::~ReleaseManager() = default;

void ReleaseManager::Created() {
  if (BattleHub::Exists()) BattleHub::Get().release = this;
}

GameManager& ReleaseManager::Game() { return Made(game_); }
EntityManager& ReleaseManager::Entity() { return Made(entity_); }

TemplatePool& ReleaseManager::Effect() {
  bool fresh = !effect_;
  TemplatePool& pool = Made(effect_, TemplatePool::Policy{.parking = GameNode::m_PoolParent, .trims = true});
  if (fresh) pool.Keep("Game/Food/3001", 20);
  return pool;
}
TemplatePool& ReleaseManager::MapEffect() {
  return Made(
      mapEffect_,
      TemplatePool::Policy{.parking = GameNode::m_PoolMapParent, .limit = 15, .movesAway = false, .remembers = true});
}
TemplatePool& ReleaseManager::EntityCache() {
  return Made(entityCache_, TemplatePool::Policy{.parking = GameNode::m_PoolParent});
}

void ReleaseManager::Release() {
  engine::Clock::Get().SetTimeScale(1);
  effect_.reset();
  entityCache_.reset();
  if (entity_) entity_->DeInit();
  mapEffect_.reset();
  Vyx::Util::Updater::UpdaterDeinit();
  engine::Destroy(GameNode::m_Battle.Existing());
  for (SceneNode* node : {&GameNode::MapCacheNode, &GameNode::m_HP}) {
    if (node->Existing()) DestroyChildren(**node);
  }
  entity_.reset();
  Vyx::Util::TimeClock::Clear();
  game_.reset();
  GameLogic::Map().Clear();
}
