// What one battle owns. Each service is made when it is first asked for and ends with the battle; this component
// itself stands in the start scene and outlives them.
#pragma once

#include <memory>

#include "battle/game_manager.h"
#include "core/template_pool.h"

class EntityManager;

class ReleaseManager : public engine::Component {
 public:
  ReleaseManager();
  ~ReleaseManager() override;
  void Created() override;

  GameManager& Game();
  EntityManager& Entity();
  TemplatePool& Effect();
  TemplatePool& MapEffect();    // gone with their room
  TemplatePool& EntityCache();  // bodies of the dead

  void Release();  // the battle is over

 private:
  engine::Own<GameManager> game_;
  engine::Own<EntityManager> entity_;
  engine::Own<TemplatePool> effect_, mapEffect_, entityCache_;
};
