// The pools of bullets, and how everybody fires them.
//
//   if (BulletBase* bullet = GameLogic::CreateBullet(owner, 3006, from, yaw)) bullet->SetTarget(target);
//
// A bullet is the template "Game/Bullet/Bullet" + id with its row in Weapon_weapon. Without either there is a report
// and no bullet, outside of a battle there is none either: callers test for it.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "battle/doors.h"
#include "core/ask.h"
#include "core/game_node.h"
#include "engine/curve.h"

namespace engine {
class Template;
}
class BulletBase;

// The battle has two (ReleaseManager::Bullet and PlayerBullet); they end with it.
class BulletManager : public engine::Live {
 public:
  enum Type { General, Player };  // everybody's; those of the hero's weapon, which fly on through a door
  explicit BulletManager(Type type);
  ~BulletManager() override;

  // Active, at the pool's own root: the caller places it, then calls Init and SetBulletAttribute.
  BulletBase* Get(int bulletID);
  // Neither lets bullets leave others behind.
  void CacheAll();  // all that fly go back, with the last steps of each
  void Disarm();    // those that would hurt the hero turn to golden sparks
  size_t Idle(int bulletID) const;
  size_t Flying() const { return flying_.size(); }
  const std::vector<engine::Ref<BulletBase>>& All() const { return flying_; }  // that fly

  // How thrown bullets fly, and those that fly level and then fall. All bullets share the general pool's: see
  // BulletBase::SetTarget.
  engine::Curve& Parabola() { return Made(parabola_, 100002); }
  engine::Curve& Horizontal() { return Made(horizontal_, 100003); }

 private:
  friend class BulletBase;
  friend class BattleBullets;
  static engine::Curve& Made(engine::Curve& curve, int row);
  static void Return(BulletBase& bullet, bool hero);
  void Cache(BulletBase& bullet);

  struct Kind {
    std::shared_ptr<engine::Template> original;  // none: there is no such bullet
    std::vector<engine::Ref<BulletBase>> idle;
    float lastUse = 0;
  };
  Kind& Find(int bulletID);
  void OnUpdate();

  SceneNode& parent_;
  size_t stCount_;  // how many of a kind stay when it has not been asked for lately
  std::map<int, Kind> kinds_;
  std::vector<engine::Ref<BulletBase>> flying_;
  engine::Curve parabola_, horizontal_;
  float checkTime_ = 0;
  bool clears_ = false;
};

// What the battle's rules fire by themselves.
class BattleBullets : core::Answers<battle::Bullets> {
  void Prepare(int bullet, int count, bool hero) override;
  void CreateSlopeBullet(EntityBase& owner, int bullet, engine::Vec3 from, engine::Vec3 to, int64_t attack) override;
};

namespace GameLogic {

// All that is made here belongs to the general pool, whoever fires it. `entity` may be none.
BulletBase* BulletGet(int bulletID);
// Placed, with the shooter's attack but nothing of what its skills add; clear = false: with all of it.
BulletBase* CreateBullet(EntityBase* entity, int bulletID, engine::Vec3 position, float rota, bool clear = true);
// Initialised only: the caller places it and gives it a BulletTransmit.
BulletBase* CreateBullet(EntityBase* entity, int bulletID);
// One that falls to `endpos`. Another kind of bullet is reported, and flies as it does.
BulletBase* CreateSlopeBullet(EntityBase* entity, int bulletID, engine::Vec3 startpos, engine::Vec3 endpos);

}  // namespace GameLogic
