// What the transformed hero does at a double tap, each at most once in the time that its row says.
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "skills/classes.h"
#include "tables/registry.h"
#include "tables/skills.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Vec3;
using Vyx::Util::Updater;

namespace {

constexpr int kSafe = 1003;  // buff: nothing hurts it for a moment
constexpr Vec3 kMiddle{0, 1, 0};

void Buff(EntityBase& hero, int id) { GameLogic::SendBuff(&hero, &hero, id); }

// On the floor, though the hero may still come down from its change.
Vec3 Stands(const EntityBase& hero) { return With(hero.position(), engine::Axis::Y, 0); }

// A bullet ahead, from so far off the hero, while the hero is safe.
template <int bullet>
void Fire(EntityBase& hero, Vec3 from) {
  Buff(hero, kSafe);
  GameLogic::CreateBullet(&hero, bullet, Stands(hero) + from, hero.eulerAngles.y);
}
template <int effect, int buff>
void Strengthen(EntityBase& hero) {
  if (effect != 0) hero.PlayEffect(effect);
  GameLogic::SendBuff(&hero, nullptr, buff);
}

// Four that bounce off walls and stun.
void Bouncing(EntityBase& hero) {
  constexpr int kStuns[] = {1029};
  for (int i = 0; i < 4; ++i) {
    BulletBase* bullet = GameLogic::CreateBullet(&hero, 8902, Stands(hero) + kMiddle, 45 + 90 * float(i));
    if (!bullet) continue;
    bullet->mBulletTransmit.attribute.ReboundWall = {1, 6, 6};
    bullet->mBulletTransmit.AddDebuffs(kStuns);
    bullet->UpdateBulletAttribute();
  }
}

struct Row {
  int id;
  void (*use)(EntityBase& hero);
  bool later = false;  // in the next frame
};
constexpr Row kSkills[] = {
    {1001,
     [](EntityBase& hero) {
       Buff(hero, kSafe);
       GameLogic::CreateBullet(&hero, 1116, {0, 1, -15}, 0);
     }},
    {1002, [](EntityBase& hero) { Fire<1112>(hero, kMiddle); }},
    {1003, [](EntityBase& hero) { Fire<1113>(hero, {}); }},
    {1004, [](EntityBase& hero) { Fire<1116>(hero, kMiddle); }, true},
    {1005, [](EntityBase& hero) { Fire<1114>(hero, {}); }},
    {1006, Strengthen<4000016, 1025>},
    {1007, Strengthen<4000019, 1026>},
    {1008, Strengthen<0, 1027>},
    {1009, Bouncing},
    {1010, Strengthen<4000018, 1028>},
};

class SuperSkillBase : public battle::SuperSkill {
 public:
  explicit SuperSkillBase(const Row& row) : row_(row) {}
  void Init(EntityBase& hero) override {
    m_Entity = &hero;
    m_Data = Tables().Skill_super().GetBeanById(row_.id);
    action_.Init();
  }
  void DeInit() override { action_.DeInit(); }
  void UseSkill() override {
    if (!m_Entity || RemainTime() < CD()) return;
    mLastUseTime = Updater::AliveTime();
    GameLogic::CreateSkillChanger(*m_Entity, row_.id);
    if (!row_.later) return row_.use(*m_Entity);
    action_.AddActionDelegate([this] { row_.use(*m_Entity); });
  }

  int SkillID() const override { return row_.id; }
  float RemainTime() const override { return Updater::AliveTime() - mLastUseTime; }
  float CD() const override { return m_Data ? m_Data->CD : 0; }

 private:
  const Row& row_;
  const TableTool::Skill_super* m_Data = nullptr;
  engine::Ref<EntityBase> m_Entity;
  float mLastUseTime = -10000;
  ActionBasic action_;
};

}  // namespace

engine::Own<battle::SuperSkill> MakeSuperSkill(int id) {
  auto row = std::find_if(std::begin(kSkills), std::end(kSkills), [id](const Row& one) { return one.id == id; });
  if (row == std::end(kSkills)) return {};
  return engine::MakeOwn<SuperSkillBase>(*row);
}
