// Every skill that a run can offer, at work against real monsters.
#include <cstring>
#include <set>

#include "battle/doors.h"
#include "tables/characters.h"
#include "tables/general.h"
#include "tables/skills.h"
#include "core/updater.h"
#include "tests/ai/arena.h"

using namespace engine;

namespace {

struct Skills : Arena {
  Skills() { BattleModuleData::Get().SetChallenge({}); }

  int kills = 0;
  Vec3 where;
  struct Outcome {
    double dealt = 0, taken = 0;
  };
  // What enemies and hero lose in so many seconds, while the hero stands, and walks a little. The fallen are replaced.
  Outcome Fight(int seconds, size_t count, int hp) {
    std::vector<std::pair<Ref<EntityBase>, int64_t>> crowd(count);
    Outcome outcome;
    for (int frame = 0; frame < 60 * seconds; ++frame) {
      for (size_t i = 0; i < count; ++i) {
        auto& [one, before] = crowd[i];
        if (!one || one->GetIsDead()) {
          outcome.dealt += double(before);
          ++kills;
          auto& made = Monster(3001, {float(i) * 2 - 3, 0, 1.f + float(i % 2) * 2});
          made.m_EntityData->MaxHP = made.m_EntityData->CurrentHP = before = hp;
          one = &made;
        }
        int64_t now = one->m_EntityData->CurrentHP;
        outcome.dealt += double(before - now);
        before = now;
      }
      if (frame % 240 == 0) play.Slide({360, 300}, {frame % 480 == 0 ? 430.f : 290.f, 300}, 5, false);
      if (frame % 240 == 60) play.LetGo();
      play.Frames(1);
      EntityData& hero = *Hero().m_EntityData;
      outcome.taken += double(hero.MaxHP - hero.CurrentHP);
      hero.CurrentHP = hero.MaxHP;
    }
    play.LetGo();
    where = Hero().position();
    Clear();
    return outcome;
  }
};

TEST_F(Skills, Probe) {
  int hp = int(Hero().m_EntityData->GetAttack(0)) * 27 / 10;
  auto all = [&](int id) {
    Outcome crowd = Fight(60, 5, hp), one = Fight(40, 1, 50 * hp);
    static Outcome c0 = crowd, o0 = one;
    printf("%d crowd %.2f one %.2f taken %.2f\n", id, crowd.dealt / c0.dealt, one.dealt / o0.dealt, (crowd.taken+one.taken) / (c0.taken+o0.taken));
    auto& d = *Hero().m_EntityData;
    printf("   count %ld percent %ld att %ld speed %.2f crit %.2f weapon %d debuffs %zu modify %.2f kills %d pos %.1f %.1f alive %.0f\n", long(d.attribute.AttackValue.ValueCount()), long(d.attribute.AttackValue.ValuePercent()), long(d.GetAttack(0)), d.attribute.AttackSpeed.Value(), d.attribute.CritRate.Value(), Hero().m_Weapon->m_Data->WeaponID, Hero().GetDebuffList().size(), d.attribute.Attack_Value.Value(), kills, where.x, where.z, Vyx::Util::Updater::AliveTime());
    kills = 0;
    fflush(stdout);
  };
  for (int i = 0; i < 4; ++i) all(i);
  for (auto& row : TableTool::LocalModelManager::Get().Skill_skill().GetAllBeans()) {
    int id = row.SkillID;
    if (id < 1000001 || id > 1000052) continue;
    if (const char* only = std::getenv("ONLY"); only && !strstr(only, std::to_string(id % 100 + 100).c_str())) continue;
    Hero().AddSkill(id);
    all(id);
    Hero().RemoveSkill(id);
    if (std::getenv("CW") || id == 1000036 || (id >= 1000031 && id <= 1000033)) Hero().ChangeWeapon(Hero().m_Data->WeaponID);
    if (std::getenv("BASE")) all(0), all(0);
    for (auto& fault : play.TakeFaults()) printf("   fault %s\n", fault.c_str());
  }
}

}  // namespace
