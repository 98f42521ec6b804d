// Effects 1021 to 1040.
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/text.h"
#include "core/weight_random.h"
#include "save/equips.h"
#include "skills/effects.h"
#include "skills/skill_objects.h"
#include "tables/skills.h"
#include "weapons/bullets/bullet_base.h"

using engine::Object;
using engine::Vec3;

namespace skills {
namespace {

// Something of the effect's name where each enemy dies, until the room is left.
void Leave(SkillAloneBase& skill, Vec3 place, std::initializer_list<float> args) {
  Object* object = skill.Prefab();
  if (!object) return;
  object->SetPosition(place);
  SkillAloneAttrGoodBase::Add(skill.Owner(), *object, true, {args.begin(), args.size()});
}

// A kill may raise a helper. The skill's arguments say which ("CallID + 1803"), for how many milliseconds, how likely,
// and what attributes it has. This stays when the effect has ended.
using Placed = void (*)(EntityBase& owner, EntityBase& dead, EntityPartBodyBase& body);
template <Placed placed>
void Helper(SkillAloneBase& skill) {
  struct Terms {
    int partid = 0, weight = 1;
    float time = 0;
    std::vector<TableTool::Goods_goods::GoodData> mAttrs{};
  } terms;
  for (const std::string& text : skill.SkillArguments()) {
    auto term = TableTool::Goods_goods::GetGoodData(text);
    if (term.goodType == "CallID") {
      terms.partid = engine::ToInt(double(term.value));
    } else if (term.goodType == "Time") {
      terms.time = float(term.value) / 1000;
    } else if (term.goodType == "Weight") {
      terms.weight = engine::ToInt(double(term.value));
    } else {
      terms.mAttrs.push_back(term);
    }
  }
  auto raise = [terms, owner = engine::Ref<EntityBase>(&skill.Owner())](EntityBase* dead) {
    auto* body = dead && owner ? owner->CreatePartBody(terms.partid, dead->position(), terms.time) : nullptr;
    if (!body) return;
    body->SetEntityType(EntityType::PartBody);
    placed(*owner, *dead, *body);
    if (!body->m_EntityData) return;
    for (auto& change : terms.mAttrs) body->m_EntityData->ExcuteAttributes(change);
  };
  skill.Data().AddDeadCall({terms.partid, raise, terms.weight});
}

// Fires again and again while the owner walks; standing still only interrupts the time.
void WhileWalking(SkillAloneBase& skill, std::function<void()> fire) {
  float delay = skill.Float(0);
  skill.EachFrame([&skill, delay, fire, time = 0.f](float delta) mutable {
    if (!skill.Owner().m_MoveCtrl || !skill.Owner().m_MoveCtrl->GetMoving()) return;
    time += delta;
    if (time < delay) return;
    time -= delay;
    fire();
  });
}

// A pet's share of its owner's attack. Whatever else it has got stays beside it.
void ShareAttack(EntityBabyBase& pet, const std::string& share, int64_t& given) {
  ValueBase& attack = pet.m_EntityData->attribute.AttackValue;
  ValueBase before = attack;
  pet.m_EntityData->ExcuteAttributes(share);  // nothing but the share
  int64_t now = attack.ValueCount();
  attack = before;
  attack.UpdateValueCount(now - std::exchange(given, now));
}

// A pet, from a worn piece of equipment: the item may raise it further and teach it skills.
void Pet(SkillAloneBase& skill) {
  EntityBase& owner = skill.Owner();
  int id = skill.args.pet ? skill.Int(0) : 0;
  EntityBabyBase* pet = id != 0 ? skill.CreateBaby(id) : nullptr;
  if (!pet) {
    return skill.Unusable(Vyx::Util::Utils::FormatString("OnInstall SkillAlone {0} baby is null", skill.ClassID));
  }
  pet->SetParent(&owner);
  pet->Init(id);
  skill.Data().AddBaby(*pet);
  owner.AddBabySkillID(skill.m_SkillData->SkillID);
  skill.undo.Add(owner, [&skill, baby = engine::Ref<EntityBabyBase>(pet)] {
    if (!baby) return;
    skill.Owner().RemoveBabySkillID(skill.m_SkillData->SkillID);
    skill.Data().RemoveBaby(*baby);
    if (GameLogic::Release()) GameLogic::Release()->Entity().RemoveBaby(*baby);
  });

  // Its owner grows with each pet, for good.
  EntityAttributeBase& attribute = skill.Data().attribute;
  auto grow = [&](std::string_view name, const ValueFloatBase& each) {
    if (each.Value() > 0) skill.Data().ExcuteAttributes(name, each.ValueLong());
  };
  grow("Attack%", attribute.BabyCountAttack);
  grow("AttackSpeed%", attribute.BabyCountAttackSpeed);

  std::string share;  // of its owner's attack: it follows that
  int64_t given = 0;  // by it
  for (size_t i = 1; i < skill.SkillArguments().size(); ++i) {
    const std::string& modifier = skill.SkillArguments()[i];
    if (!modifier.starts_with("AttackParentAttack%")) {
      pet->m_EntityData->ExcuteAttributes(modifier);
    } else {
      ShareAttack(*pet, share = modifier, given);
    }
  }
  if (!share.empty()) {
    skill.On(attribute.OnAttackUpdate, [share, given, baby = engine::Ref<EntityBabyBase>(pet)](int64_t) mutable {
      if (baby) ShareAttack(*baby, share, given);
    });
  }
  for (auto& change : skill.args.pet->GetBabyAttributes()) pet->m_EntityData->ExcuteAttributes(change);
  for (int learned : skill.args.pet->GetBabySkills()) pet->AddSkillBaby(learned, {});
}

constexpr Effect kList[] = {
    // Its bullets pass through enemies and keep this share of their damage.
    {"SkillAlone1021",
     [](SkillAloneBase& skill) {
       float ratio = skill.args.ratio ? *skill.args.ratio : skill.SkillArguments().size() == 1 ? skill.Float(0) : 1;
       skill.undo.Add(skill.Owner(), [&skill, ratio] { skill.Data().Modify_ThroughEnemy(-1, -ratio); });
       skill.Data().Modify_ThroughEnemy(1, ratio);
     }},
    {"SkillAlone1022", Clouds},
    // Whoever it kills leaves something behind that strikes others. One after the other.
    {"SkillAlone1023",
     [](SkillAloneBase& skill) {
       float hitratio = skill.Float(0);
       skill.On(skill.Owner().OnMonsterDeadAction, [&skill, hitratio](EntityBase* dead) {
         if (!dead) return;
         skill.Queue().AddActionWaitDelegate(0.1f, [&skill, hitratio, body = engine::Keep<EntityBase>(dead)] {
           if (body->Alive()) Leave(skill, body->position(), {hitratio});
         });
       });
     }},
    {"SkillAlone1024", Weapon<8001>},
    {"SkillAlone1025", Weapon<8002>},
    {"SkillAlone1026", Weapon<8003>},
    {"SkillAlone1027", Pet},
    // Each hit makes two more bullets, which deal this share.
    {"SkillAlone1028",
     [](SkillAloneBase& skill) {
       float percent = skill.Float(0);
       skill.undo.Add(skill.Owner(), [&skill, percent] { skill.Data().Modify_HitCreate2(-1, percent); });
       skill.Data().Modify_HitCreate2(1, percent);
     }},
    // Whoever it kills bursts into eight bullets.
    {"SkillAlone1029",
     [](SkillAloneBase& skill) {
       float percent = skill.Float(0);
       skill.On(skill.Owner().OnKillAction, [&skill, percent](EntityBase* dead, Vec3 way) {
         constexpr int kBullet = 3001;
         if (!dead) return;
         float heading = Vyx::Util::Utils::getAngle(way);
         for (int i = 0; i < 8; ++i) {
           BulletBase* bullet = GameLogic::CreateBullet(
               &skill.Owner(), kBullet, With(dead->position(), engine::Axis::Y, 1), heading + 45 * float(i));
           if (!bullet) return;
           bullet->AddCantHit(*dead);
           bullet->mBulletTransmit.AddAttackRatio(percent);
         }
       });
     }},
    // What all its pets have.
    {"SkillAlone1030",
     [](SkillAloneBase& skill) {
       for (const std::string& modifier : skill.SkillArguments()) {
         skill.undo.Add(skill.Owner(), [&skill, modifier] { skill.Data().RemoveBabyAttribute(modifier); });
         skill.Data().AddBabyAttribute(modifier);
       }
     }},
    // Enemies' bullets are slower near it.
    {"SkillAlone1031",
     [](SkillAloneBase& skill) {
       float speed = skill.Float(0), range = skill.Float(1);
       skill.undo.Add(skill.Owner(), [&skill] { skill.Data().Modify_BulletSpeedRatio(1, 0); });
       skill.Data().Modify_BulletSpeedRatio(speed, range);
       if (engine::Object* edge = HangOnBody(skill)) skill.undo.Add(*edge, [edge] { Destroy(edge); });
     }},
    {"SkillAlone1032",
     [](SkillAloneBase& skill) {
       skill.On(skill.Owner().OnMonsterDeadAction, [&skill](EntityBase* dead) {
         if (dead) Leave(skill, dead->position(), {});
       });
     }},
    {"SkillAlone1033", Helper<[](EntityBase&, EntityBase&, EntityPartBodyBase&) {}>},
    // One that follows in a ring.
    {"SkillAlone1034", Helper<[](EntityBase& owner, EntityBase&, EntityPartBodyBase& body) {
       float x = GameLogic::Random(-2.f, 2.f), z = GameLogic::Random(-2.f, 2.f);
       body.SetPosition(owner.position() + Vec3{x, 0, z});
       owner.m_Orbits.AddRotateFollow(body);
     }>},
    {"SkillAlone1035",
     Helper<[](EntityBase&, EntityBase& dead, EntityPartBodyBase& body) { body.SetPosition(dead.position()); }>},
    {"SkillAlone1036",
     [](SkillAloneBase& skill) {
       WhileWalking(skill, [&skill] {
         EntityBase& owner = skill.Owner();
         if (!owner.m_AttackCtrl || !owner.m_Body) return;
         BulletBase* bullet = skill.Shoot(3003, owner.m_AttackCtrl->GetCurrentAngle());
         if (!bullet) return;
         bullet->GetObject().SetParent(&owner.m_Body->GetObject());
         bullet->GetObject().SetLocalPosition({0, 1, 1});
       });
     }},
    {"SkillAlone1037",
     [](SkillAloneBase& skill) {
       WhileWalking(skill, [&skill] {
         float heading = skill.Owner().m_AttackCtrl ? skill.Owner().m_AttackCtrl->GetCurrentAngle() : 0;
         for (float aside : {-45.f, 0.f, 45.f}) skill.Shoot(1001, heading + aside);
       });
     }},
    // Shields that are whole again in the next room.
    {"SkillAlone1038",
     [](SkillAloneBase& skill) {
       ShieldCount(skill);
       skill.OnGotoNextRoom([&skill] { skill.Data().ResetShieldCount(); });
     }},
    {"SkillAlone1039",
     [](SkillAloneBase& skill) {
       ShieldValue(skill);
       skill.OnGotoNextRoom([&skill] { skill.Data().ResetShieldHitValue(); });
     }},
    {"SkillAlone1040", Counts<&EntityData::Modify_BulletLineCount>},
};

}  // namespace
constinit const std::span<const Effect> kEffects1021 = kList;

}  // namespace skills
