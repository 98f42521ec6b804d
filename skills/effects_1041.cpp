// Effects 1041 to 1060.
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/line_ctrl.h"
#include "battle/timed_effects.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "skills/effects.h"
#include "weapons/bullets/bullet_base.h"

using engine::Object;
using engine::Vec3;
using Vyx::Util::MathVyx::CeilToInt;

namespace skills {
namespace {

// Registers what each of these skills does for its owner. An entry runs once for a skill and hooks
// the work on: some effects are called each frame or at an interval, some answer the owner's
// events, and some change a value in the entity data and register the opposite change in
// skill.undo. The callbacks hold the skill by reference, so it must outlive them. Lightning and
// the fire line aim through MiddleOf, which prefers the body's EffectMask node and falls back to
// the entity's position.
Vec3 MiddleOf(const EntityBase& entity) {
  return entity.m_Body && entity.m_Body->EffectMask ? entity.m_Body->EffectMask->Position() : entity.position();
}

// A burning line to the nearest enemy. Whoever it finds anew is set on fire.
struct FireLine {
  static constexpr float kRange = 10, kLook = 0.5f;
  SkillAloneBase& skill;
  float delay, hitratio;
  engine::Lease<Object> line;
  // Starts as true so that a first Update without a target gets past the early return in Show and
  // really switches the line off.
  bool shown = true;
  engine::Ref<EntityBase> target{};
  // 10 is twenty times kLook and each search takes off one kLook, so at least the first twenty
  // frames search. After that it is one search every half second.
  float attackTime = 0, findTime = 10;  // looks in every frame at first

  void Update(float delta) {
    findTime += delta;
    if (findTime >= kLook) {
      findTime -= kLook;
      target = skill.Nearest(kRange);
    }
    attackTime += delta;
    if (attackTime >= delay) {
      // Subtracting keeps the remainder: with a delay of 1, a count of 1.02 leaves 0.02 for the
      // next hit, so the rhythm does not drift with the frame rate.
      attackTime -= delay;
      GameLogic::SendHit_Skill(target.get(), -engine::ToInt(hitratio * float(skill.Data().GetAttack(0))));
    }
    // Checked every frame, not just after a search, so the line goes out as soon as its target is
    // dead.
    Show(target && !target->GetIsDead());
    auto* beam = shown && line ? line->Get<FireLineCtrl>() : nullptr;
    if (beam && target) beam->UpdateLine(MiddleOf(skill.Owner()), MiddleOf(*target));
  }
  // Acts on a change only, so the buff isn't sent every frame. Pass true only with a target set,
  // because it is dereferenced here without a test.
  void Show(bool show) {
    if (shown == show) return;
    shown = show;
    if (line) line->SetActive(show);
    if (show) skill.SendBuff(*target, 1023);
  }
};

// One shot of a volley, after its own wait.
struct LaterShot : ActionWait {
  LaterShot(float seconds, std::function<void()> fire) : ActionWait(seconds), fire(std::move(fire)) {}
  void OnEnd() override { fire(); }
  std::function<void()> fire;
};

// Built at compile time, so the outer lambdas capture nothing. What an effect has to remember
// lives in the callbacks it registers.
constexpr Effect kList[] = {
    {"SkillAlone1041", Counts<&EntityData::Modify_ButtetSputter>},
    // Lightning strikes the nearest enemy again and again.
    {"SkillAlone1042",
     [](SkillAloneBase& skill) {
       float delay = skill.Float(0), hitratio = skill.Float(1), range = skill.Float(2);
       skill.Every(delay, [&skill, hitratio, range] {
         EntityBase* target = skill.Nearest(range);
         if (!target) return;
         Object* strike = GameLogic::Release()->MapEffect().Get("Game/SkillPrefab/SkillAlone1042_One");
         if (strike) strike->SetPosition(MiddleOf(*target));
         // Damage is sent as a negative number and rounded up in size: a ratio of 0.3 with a base
         // attack of 55 gives 16.5, so -17. It is dealt even if the strike's picture could not be
         // had.
         GameLogic::SendHit_Skill(target, -CeilToInt(hitratio * float(skill.Data().GetAttackBase())));
       });
     }},
    {"SkillAlone1043",
     [](SkillAloneBase& skill) {
       float delay = skill.Float(0), hitratio = skill.Float(1);
       // Shared, because the frame callback and the undo must work on the same line and timers.
       auto fire = std::make_shared<FireLine>(FireLine{skill, delay, hitratio, skill.Prefab("1043_One")});
       skill.undo.Add([fire] { GameLogic::EffectCache(fire->line.get()); });
       skill.EachFrame([fire](float delta) { fire->Update(delta); });
     }},
    // A turret above its head.
    {"SkillAlone1044",
     [](SkillAloneBase& skill) {
       float delay = skill.Float(0);
       Object* turret = HangOnBody(skill);
       if (!turret) return;
       skill.undo.Add(*turret, [turret] { Destroy(turret); });
       // Holds a Ref instead of the bare pointer, so each shot can test whether the turret still
       // exists.
       skill.Every(delay, [&skill, turret = engine::Ref<Object>(turret)] {
         constexpr float kRange = 100;
         EntityBase* target = turret ? skill.Nearest(kRange) : nullptr;
         if (!target) return;
         Object* child = turret->FindDeep("child");
         // Shots start at the node "child" if the turret has one, otherwise at the turret itself.
         // The heading is measured from that same point.
         Vec3 from = (child ? *child : *turret).Position(), to = target->position();
         float heading = Vyx::Util::Utils::getAngle(to - from);
         if (child) child->SetEuler({0, heading, 0});
         BulletBase* bullet = GameLogic::CreateBullet(&skill.Owner(), 3004, from, heading);
         // The heading only turns the bullet about the vertical axis; LookAt also tilts it towards
         // the target's height.
         if (bullet) bullet->GetObject().LookAt(to);
       });
     }},
    {"SkillAlone1045", Trail},
    // With each attack one more bullet on either side.
    {"SkillAlone1046",
     [](SkillAloneBase& skill) {
       skill.On(skill.Owner().Event_OnAttack, [&skill] {
         EntityBase& owner = skill.Owner();
         // 90 degrees from the facing gives the sideways direction. Sides -1 and 1 put the bullets
         // on opposite flanks, and both fly parallel to the facing.
         Vec3 right = Vyx::Util::Utils::GetDirection(owner.eulerAngles.y + 90);
         for (float side : {-1.f, 1.f}) {
           GameLogic::CreateBullet(&owner, 3014, owner.position() + right * side, owner.eulerAngles.y);
         }
       });
     }},
    {"SkillAlone1047", Trail},
    {"SkillAlone1048", Trail},
    {"SkillAlone1049", nullptr},
    // Shields that are whole again after the angel, and before a boss.
    {"SkillAlone1050",
     [](SkillAloneBase& skill) {
       ShieldValue(skill);
       skill.On(skill.Owner().OnMissAngel, [&skill] { skill.Data().ResetShieldHitValue(); });
     }},
    {"SkillAlone1051",
     [](SkillAloneBase& skill) {
       ShieldCount(skill);
       skill.On(skill.Owner().OnInBossRoom, [&skill] { skill.Data().ResetShieldCount(); });
     }},
    // Each hit that it takes is answered with eight bullets all around. Volleys wait for each other.
    {"SkillAlone1052",
     [](SkillAloneBase& skill) {
       ActionBasic& queue = skill.Queue();
       skill.On(skill.Owner().OnHitted, [&skill, &queue](EntityBase*, int64_t) {
         auto volley = std::make_shared<ActionParallel>();
         for (int i = 0; i < 8; ++i) {
           // The eight waits of up to half a second run side by side, as the volley is one
           // parallel action. The queue sees a single entry.
           volley->Add(std::make_shared<LaterShot>(GameLogic::Random(0.f, 0.5f), [&skill, i] {
             // Each shot strays up to 30 degrees from its own eighth: shot 2 flies between 60 and
             // 120, shot 1 between 15 and 75, so neighbours may overlap.
             skill.Shoot(3009, 45 * float(i) + GameLogic::Random(-30.f, 30.f));
           }));
         }
         queue.AddAction(volley);
       });
     }},
    // It is safe for longer after a hit, and one sees how long.
    {"SkillAlone1053",
     [](SkillAloneBase& skill) {
       float time = skill.Float(0);
       skill.On(skill.Owner().OnHitted, [&skill](EntityBase*, int64_t) {
         Object* guard = HangOnBody(skill);
         if (!guard) return;
         // Reads the interval at the moment of the hit, so the guard also covers time that was
         // added or removed after this effect began.
         guard->GetOrAdd<AutoDespawn>().SetDespawnTime(skill.Data().HittedInterval);
       });
       skill.undo.Add(skill.Owner(), [&skill, time] { skill.Data().Modify_HittedInterval(-time); });
       skill.Data().Modify_HittedInterval(time);
     }},
    {"SkillAlone1054", Counts<&EntityData::Modify_TurnTableCount>},
    {"SkillAlone1055", Trail},
    {"SkillAlone1056", Trail},
    // Whoever hits it is stunned.
    {"SkillAlone1057",
     [](SkillAloneBase& skill) {
       skill.On(skill.Owner().OnHitted, [&skill](EntityBase* source, int64_t) {
         if (source && !source->GetIsDead()) skill.SendBuff(*source, 1022);
       });
     }},
    {"SkillAlone1058", Counts<&EntityData::Modify_BulletScale>},
    // Bullets change their speed for a time after a hit.
    {"SkillAlone1059",
     [](SkillAloneBase& skill) {
       float speed = skill.OwnFloat(0), time = skill.OwnFloat(1);
       // Takes back exactly what is added below, count, speed and time alike, so the same numbers
       // must go into both calls.
       skill.undo.Add(skill.Owner(),
                      [&skill, speed, time] { skill.Data().Modify_BulletSpeedHitted(-1, -speed, -time); });
       skill.Data().Modify_BulletSpeedHitted(1, speed, time);
     }},
    // One more of each of its pets.
    {"SkillAlone1060", [](SkillAloneBase& skill) { skill.Owner().BabiesClone(); }},
};

}  // namespace
constinit const std::span<const Effect> kEffects1041 = kList;

}  // namespace skills
