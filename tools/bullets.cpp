// Bullets in flight, as the game shows them: bullets PACKED OUT.png ID...
// Up to 24 stand in rows of four, fired upwards: by an enemy, or with HERO=1 by the hero. AT=0.4 shows them so many
// seconds later.
#include <cstdio>
#include <cstdlib>

#include "actors/camera_control.h"
#include "engine/graphics/graphics.h"
#include "tools/range.h"
#include "tools/sheet.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using namespace engine;

int main(int count, char** arguments) {
  if (count < 4) return std::fprintf(stderr, "usage: bullets PACKED OUT.png ID...\n"), 2;
  EngineOptions options;
  options.content = arguments[1];
  Driver play(options);
  auto [hero, monster] = OpenRange(play, 3001, false, 9);
  if (!hero || !monster) return std::fprintf(stderr, "nobody is there to fire\n"), 1;
  hero->m_AttackCtrl.reset();  // only those that are asked for
  hero->SetPosition({0, 0, -40});
  monster->SetPosition({0, 0, 40});
  constexpr float kLong = 1000;
  if (CameraControlM* camera = CameraControlM::Instance()) camera->Visit({}, kLong);  // it would follow the hero
  EntityBase* shooter = std::getenv("HERO") ? static_cast<EntityBase*>(hero) : monster;
  for (int i = 3; i < count; ++i) {
    int place = i - 3;
    Vec3 at{float(place % 4) * 2.4f - 3.6f, 0.5f, 6 - float(place / 4) * 2.4f};
    BulletBase* bullet = GameLogic::CreateBullet(shooter, std::atoi(arguments[i]), at, 0);
    if (bullet) bullet->SetTarget(nullptr);
  }
  play.Frames(int(Setting("AT", 0.1f) * 60));
  for (const std::string& fault : play.TakeFaults()) std::printf("%s\n", fault.c_str());
  Picture picture = play.TakePicture();
  std::printf("%d draw calls\n", Graphics::Get().LastPicture().drawCalls);
  return Save(arguments[2], picture);
}
