// Film strips of attacks: volley PACKED OUT.png WEAPON...
// Each weapon has a row: a monster fires it at the hero, or the hero at a monster if it is one of the hero's. From the
// packed content of a build, for example
//   volley build/check/content out.png 5018 5007 1010201
//   AT="0.5|0.8|1.2" SHOOTER=5001 volley ...     at these seconds after the press; another monster
//   SIDE=4 ELITE=1 volley ...                    four strips side by side; of elite monsters
#include <cstdio>
#include <cstdlib>

#include "engine/numbers.h"
#include "engine/parts.h"
#include "tools/range.h"
#include "tools/sheet.h"
#include "weapons/entity_attack.h"

using namespace engine;

namespace {

constexpr int kWidth = 240, kHeight = 400;  // of a picture
constexpr int kGap = 6;
constexpr float kSeen = 10;  // half of the height that it shows, in cells

std::vector<float> Times() {
  const char* text = std::getenv("AT");
  std::vector<float> times;
  std::string_view rest = text ? text : "0.35|0.55|0.8|1.1|1.5|2";
  while (!rest.empty()) times.push_back(ParseNumber(TakePart(rest, '|'), 0.f));
  return times;
}

bool IsHeros(int weapon) { return weapon >= 1'000'000 || weapon == 1000 || (weapon >= 8001 && weapon <= 8004); }

// One strip, from this corner on: what is seen at each of the times.
void Film(const std::string& content, int weapon, const std::vector<float>& times, Picture& strip, int left, int top) {
  Driver play({content, {}, false, kWidth, kHeight});
  int id = int(Setting("SHOOTER", weapon >= 5001 && weapon < 6000 ? 5001 : 3001));
  auto [hero, monster] = OpenRange(play, id, std::getenv("ELITE"), kSeen);
  if (!hero || !monster) return void(std::fprintf(stderr, "nobody to shoot\n"));
  Own<AttackControl> heros = std::move(hero->m_AttackCtrl);  // it does not shoot yet
  play.Frames(30);

  Own<EntityAttackBase> attack;
  if (IsHeros(weapon)) {
    hero->ChangeWeapon(weapon);
    hero->m_AttackCtrl = std::move(heros);
  } else {
    attack = MakeSpecialAttack(weapon);
    if (!attack) attack = MakeAttack();
    attack->Init(*monster, weapon);
  }
  float time = 0;
  for (size_t column = 0; column < times.size(); ++column) {
    for (; time < times[column]; time += 1 / 60.f) play.Frames(1);
    Paste(play.TakePicture(), strip, left + int(column) * kWidth, top);
  }
  if (attack) attack->UnInstall();
  for (const std::string& fault : play.TakeFaults()) std::printf("%d: %s\n", weapon, fault.c_str());
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return std::fprintf(stderr, "usage: volley PACKED OUT.png WEAPON...\n"), 2;
  std::vector<float> times = Times();
  int weapons = count - 3, across = std::clamp(int(Setting("SIDE", 1)), 1, weapons);
  int width = int(times.size()) * kWidth + kGap, height = kHeight + kGap;
  Picture strips = Sheet(across * width, (weapons + across - 1) / across * height);
  for (int i = 0; i < weapons; ++i) {
    Film(arguments[1], ParseNumber(arguments[i + 3], 0), times, strips, i % across * width, i / across * height);
  }
  return Save(arguments[2], strips);
}
