// What one battle owns. Each service is made when it is first asked for and ends with the battle; this component
// itself stands in the start scene and outlives them.
#pragma once

#include <memory>

#include "battle/game_manager.h"
#include "core/template_pool.h"

class BulletManager;
class EntityManager;
class GameFormManager;
class MapCreator;
class ReleaseModeManager;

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

  // Of the rooms that stand on this one. Each room defines its own, with Made().
  BulletManager& Bullet();        // weapons/: of monsters, and whatever is created by hand
  BulletManager& PlayerBullet();  // of the hero's weapon
  GameFormManager& Form();        // modes/
  ReleaseModeManager& Mode();
  MapCreator& MapCreatorCtrl();

  void Release();  // the battle is over
  // While it ends nothing new may begin: no bullet out of a bullet that is taken back.
  bool Releasing() const { return releasing_; }

 private:
  using Service = engine::Own<engine::Live>;
  template <class T, class Held, class... Args>
  static T& Made(engine::Own<Held>& service, Args&&... args) {
    if (!service) service = engine::MakeOwn<T>(std::forward<Args>(args)...);
    return static_cast<T&>(*service);
  }

  engine::Own<GameManager> game_;
  engine::Own<EntityManager> entity_;
  engine::Own<TemplatePool> effect_, mapEffect_, entityCache_;
  Service bullet_, playerBullet_, form_, mode_, mapCreator_;
  bool releasing_ = false;
};
