// Buffs that do more than their rows can say.
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/line_ctrl.h"
#include "battle/release_manager.h"
#include "core/heading.h"
#include "media/sound_manager.h"
#include "skills/buff_ctrl.h"
#include "skills/common.h"
#include "tables/characters.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::MakeOwn;
using engine::Vec3;
using Vyx::Util::MathVyx::CeilToInt;

namespace {

void Sound(int id, const EntityBase& at) { SoundManager::Get().PlayBattleSpecial(id, at.position()); }

// Heard at each sending.
struct BuffAlone1002 : BuffAloneBase {
  void OnResetBuffTime() override { Sound(5000012, Carrier()); }
};
// As strong as its sender says.
struct BuffAlone1006 : BuffAloneBase {
  // A row value of -10 sent with 1.5 as its first number becomes -15; sent without numbers it
  // stays -10.
  float OnValue(float value) const override { return args.empty() ? value : value * args[0]; }
};
// Heard as it begins.
struct BuffAlone1008 : BuffAloneBase {
  void OnStart() override { Sound(5000011, Carrier()); }
};

// Gives another buff to all enemies within its first number.
template <int buff>
struct Spreading : BuffAloneBase {
  // The effect's own data goes unused: here the row's effect only says when to spread, and the
  // template's number says what is given.
  void ExcuteBuff(const BuffData&) override {
    if (!GameLogic::Release()) return;
    EntityManager::List around = GameLogic::Release()->Entity().GetRoundSelfEntities(Carrier(), Arg(0), false);
    // The carrier is named as the source of the new buff, not whoever sent this one.
    for (auto& one : around) GameLogic::SendBuff(one.get(), &Carrier(), buff);
  }
};

// Its carrier shoots at the nearest enemy.
struct BuffAlone1015 : BuffAloneBase {
  static constexpr int kBullet = 3002;
  void ExcuteBuff(const BuffData&) override;
};

// A line to the nearest enemy, which strengthens its carrier, or a pet's owner, as it weakens that one. The line stays
// until one of them dies, also when the buff is over.
struct BuffAlone1016 : BuffAloneBase {
  void ExcuteBuff(const BuffData&) override;
  engine::Lease<engine::Object> line;
};

// Null when there is no release manager or no enemy within the range, so both callers check the
// result before using it.
EntityBase* Nearest(const EntityBase& to, float range) {
  return GameLogic::Release() ? GameLogic::Release()->Entity().GetNearEntity(to, range, false) : nullptr;
}

void BuffAlone1015::ExcuteBuff(const BuffData&) {
  EntityBase* target = Nearest(Carrier(), Arg(0));
  if (!target) return;
  Vec3 place = Carrier().position();
  // The heading is taken between the two positions on the floor, while the bullet starts one unit
  // above the carrier.
  float heading = Vyx::Util::Utils::getAngle(target->position() - place);
  BulletBase* bullet = GameLogic::CreateBullet(&Carrier(), kBullet, place + Vec3{0, 1, 0}, heading);
  if (bullet) bullet->SetTarget(target, 1);
}

void BuffAlone1016::ExcuteBuff(const BuffData&) {
  EntityBase* target = Nearest(Carrier(), Arg(0));
  // With nobody in range the line is given back and no attribute changes. The exchange empties the
  // lease first, so the next run that finds an enemy makes a new line.
  if (!target) return GameLogic::EffectCache(std::exchange(line, nullptr).get());
  if (!line) {
    engine::Object* made = GameLogic::EffectGet("Effect/Attributes/LifeLine");
    if (made) made->SetParent(GameNode::m_PoolParent);
    line = made;
  }
  // One line serves all runs and is only pointed at whoever is nearest now. If there is no line to
  // show, the attributes below change all the same.
  if (auto* ends = line ? line->Get<LifeLineCtrl>() : nullptr) ends->UpdateEntity(Carrier(), *target);

  engine::Keep<EntityBase> carrier = &Carrier();
  // A percentage from the row, rounded up: 15 percent of 130 is 19.5 and gives 20. A number the
  // row lacks counts as 0 and gives 0.
  auto share = [this](size_t arg, int64_t whole) { return float(CeilToInt(Arg(arg) / 100 * float(whole))); };
  auto give = [&](EntityBase& whom, float value) {
    whom.m_EntityData->ExcuteBuffs(carrier.get(), BuffID(), Row().Attribute, value);
  };
  // The loss is measured by the carrier's attack, not the target's. The sign is set after
  // rounding, so a share of 19.5 takes 20, not 19.
  give(*target, -share(2, carrier->m_EntityData->attribute.AttackValue.ValueCount()));
  // A pet passes the gain to its parent, measured by the parent's base hit points. If it has no
  // parent, the target is still weakened and nobody gains.
  EntityBase* healed = carrier->Type() == EntityType::Baby ? carrier->Parent() : carrier.get();
  if (healed) give(*healed, share(1, healed->m_EntityData->attribute.GetHPBase()));
}

}  // namespace

// Built at the first call and shared from then on. BuffCtrl asks for "BuffAlone" plus the row's
// number and takes a plain BuffAloneBase if the name is not listed, so a new class does nothing
// until it has an entry here. Several numbers may share a class, as 10601 to 10610 do with 1016:
// the class reads its numbers from its own row.
const core::Factory<BuffAloneBase>& skills::Buffs() {
  using core::New;
  static const core::Factory<BuffAloneBase> kBuffs{
      {"BuffAlone1002", New<BuffAlone1002>},   {"BuffAlone1006", New<BuffAlone1006>},
      {"BuffAlone1008", New<BuffAlone1008>},   {"BuffAlone1009", New<Spreading<1010>>},
      {"BuffAlone1011", New<Spreading<1012>>}, {"BuffAlone1013", New<Spreading<1014>>},
      {"BuffAlone1015", New<BuffAlone1015>},   {"BuffAlone1016", New<BuffAlone1016>},
      {"BuffAlone1017", New<BuffAlone1008>},   {"BuffAlone1039", New<Spreading<1040>>},
      {"BuffAlone10601", New<BuffAlone1016>},  {"BuffAlone10602", New<BuffAlone1016>},
      {"BuffAlone10603", New<BuffAlone1016>},  {"BuffAlone10604", New<BuffAlone1016>},
      {"BuffAlone10605", New<BuffAlone1016>},  {"BuffAlone10606", New<BuffAlone1016>},
      {"BuffAlone10607", New<BuffAlone1016>},  {"BuffAlone10608", New<BuffAlone1016>},
      {"BuffAlone10609", New<BuffAlone1016>},  {"BuffAlone10610", New<BuffAlone1016>},
  };
  return kBuffs;
}
