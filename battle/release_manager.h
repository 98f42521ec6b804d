// What one battle owns. Each service is made when it is first asked for and ends with the battle; this component
// itself stands in the start scene and outlives them.
#pragma once

#include <memory>

#include "core/template_pool.h"

class EntityManager;

// Where the room stands.
enum class RoomState { Invalid, Wait, Runing, Throughing, Boss, Over };

class ReleaseManager : public engine::Component {
 public:
  ReleaseManager();
  ~ReleaseManager() override;
  void Created() override;

  EntityManager& Entity();
  TemplatePool& Effect();
  TemplatePool& MapEffect();    // gone with their room
  TemplatePool& EntityCache();  // bodies of the dead

  RoomState roomState = RoomState::Invalid;

  void Release();  // the battle is over

 private:
  engine::Own<EntityManager> entity_;
  engine::Own<TemplatePool> effect_, mapEffect_, entityCache_;
};
