// Faster than the entity walks: dashes, charges after a step back, and rushes that bounce off walls.
#include "ai/ai_move_base.h"
#include "ai/moves/moves.h"
#include "ai/shots.h"
#include "battle/layer_manager.h"
#include "battle/monster_parts.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "core/rebound.h"
#include "engine/collider.h"
#include "engine/physics.h"
#include "engine/template.h"

using GameLogic::Random;
using Vyx::Util::Utils::getAngle;
using Vyx::Util::Utils::GetDirection;

namespace {

// --- dashes ---

// Somewhere, as far as there is room.
class AIMove1004 : public AIMoveBase {
 public:
  AIMove1004(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  // Tries up to six directions and takes the first with at least 2 of free way. If none has that,
  // the last one tried is used, however short it is.
  void OnInitBase() override {
    constexpr int kTries = 6;
    movedis = 0;
    Send("Skill");
    for (int i = 0; i < kTries; ++i) {
      way = GetDirection(Random(0.f, 360.f));
      alldis = Free(Random(5.f, 7.f));
      if (alldis >= 2) break;
    }
    TurnTo(getAngle(way));
  }
  void OnFrame() override {
    // The last step is cut to what is left: at 4.9 of 5, a step of 0.2 becomes 0.1, and the dash
    // ends exactly at its length. A length just below zero moves it back by that little and ends
    // at once.
    float step = std::min(m_Entity.m_EntityData->GetSpeed() * Delta(), alldis - movedis);
    movedis += step;
    m_Entity.SetPositionBy(way * step);
    if (movedis >= alldis) End();
  }

 private:
  // A little slimmer than it is: a wall that it stands at would be in every way.
  float Free(float wanted) const {
    // The sweep starts 0.1 behind the entity, so that much is added to its length and taken off
    // the hit: a wall met after 3.1 leaves 3 to go. The radius is kept from falling below zero for
    // very small entities.
    constexpr float back = 0.1f, kSlimmer = 0.12f;
    float radius = std::max(m_Entity.mHitCtrl->GetCollidersSize() - kSlimmer, 0.f);
    auto hits = engine::Physics::Get().SweepSphere(At() - way * back, radius, way, wanted + back,
                                                   LayerManager::Get().MapAllInt);
    return hits.empty() ? wanted : hits.begin()->distance - back;
  }
  Vec3 way;
  float movedis = 0, alldis = 0;
};

// At the target, or anywhere.
class AIMove1008 : public AIMoveBase {
 public:
  // The first argument is the chance to go for the target, the second the time in thousandths: 0.7
  // and 1500 give seven in ten and 1.5 seconds.
  AIMove1008(AIBase& ai, const MoveArgs& a) : AIMove1008(ai, a[0], a[1] / 1000, 3100014) {}

 protected:
  AIMove1008(AIBase& ai, float chance, float time, int effectId)
      : AIMoveBase(ai), move2playertatio(chance), time(time), MoveEffectID(effectId) {}
  void OnInitBase() override {
    SuperArmor();
    // Without a target of its own it takes the hero, and this choice stays after the step.
    if (!m_Entity.GetHatredTarget()) m_Entity.SetHatredTarget(Hero());
    EntityBase* target = m_Entity.GetHatredTarget();
    Vec3 to = target ? WayTo(target->position(), false) : Vec3{};
    // Above the chance, the way to the target is replaced by a random one; with a chance of 0.7, a
    // draw of 0.8 does that.
    if (Random(0.f, 1.f) > move2playertatio) to = GetDirection(Random(0.f, 360.f));
    // The way is zero when there is no target or it stands right on it. WayTo its own place then
    // gives a random direction, so the dash has one in any case.
    way = to == Vec3{} ? WayTo(At()) : to;
    m_MoveData.action = "Continuous";
  }
  void OnFrame() override {
    constexpr float kSlides = 0.5f;
    // Starts in the first frame and not in OnInitBase. Steer comes before Walk, which passes on
    // the stick data as it is then.
    if (Due(0)) {
      Steer(way, 2.8f);
      Walk();
      effect = m_Entity.PlayEffect(MoveEffectID, {}, engine::Quat::Euler({0, getAngle(way), 0}));
      // Gives the effect back with the run, so a stun in mid-dash does not leave it behind.
      run.Add(m_Entity, [this] { GameLogic::EffectCache(effect.get()); });
    }
    // After its time the stick gets no more updates, but the step lasts another half second: with
    // 1.5 it ends at 2. The stick is let go when the run is undone.
    if (Time() < time) return GoOn();
    if (Time() >= time + kSlides) End();
  }
  void OnStop() override { Send("Idle", true); }

 private:
  float move2playertatio, time;
  int MoveEffectID;
  Vec3 way;
  engine::Lease<engine::Object> effect;
};
class AIMove1032 : public AIMove1008 {
 public:
  AIMove1032(AIBase& ai, const MoveArgs& a) : AIMove1008(ai, a[0], a[1] / 1000, 3100015) {}
};
// Shoots somewhere on the way.
class AIMove1036 : public AIMove1008 {
 public:
  using AIMove1008::AIMove1008;

 protected:
  void OnFrame() override {
    // Beats through the half second after the dash too, since the base ends the step later than
    // its time. The shot comes first, as the base's frame may end the step.
    if (Beat(0.3f)) ai::Shoot(m_Entity, 5030, ai::Above(m_Entity), float(Random(0, 360)));
    AIMove1008::OnFrame();
  }
};
// Leaves a trail, by the way that it has really gone.
class AIMove1056 : public AIMove1008 {
 public:
  // The arguments come in another order here: time, chance, and then the distance between two
  // shots.
  AIMove1056(AIBase& ai, const MoveArgs& a) : AIMove1008(ai, a[1], a[0] / 1000, 3100014), createdis(a[2]) {}

 protected:
  void OnInitBase() override {
    AIMove1008::OnInitBase();
    currentdis = 0;
    angle = Random(0.f, 360.f);
    // Listens to the moves that are reported and does not reckon with speed and time, so a dash
    // held up by a wall does not count as way. The run ends the subscription.
    run.Subscribe(m_Entity, m_Entity.Event_PositionBy, {this, &AIMove1056::OnMoveBy});
  }

 private:
  void OnMoveBy(Vec3 way) {
    currentdis += way.Length();
    if (currentdis < createdis) return;
    // Keeps what is over, so the spacing does not drift: with a distance of 2, going from 1.9 to
    // 2.2 shoots and leaves 0.2. One move gives at most one shot; what a long one has left counts
    // with the next.
    currentdis -= createdis;
    engine::Object* node = m_Entity.m_Body ? m_Entity.m_Body->EffectMask.get() : nullptr;
    ai::Shoot(m_Entity, 1058, node ? node->Position() : At(), angle);
    // About a quarter turn further for the next shot, so neighbours in the trail point different
    // ways.
    angle += Random(70.f, 110.f);
  }
  float createdis, currentdis = 0, angle = 0;
};

// At the target, with shots in all directions.
class AIMove1043 : public AIMoveBase {
 public:
  AIMove1043(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), time(a[0] / 1000) {}

 protected:
  void OnInitBase() override {
    EntityBase* target = m_Entity.GetHatredTarget();
    if (!target) return End();
    // Chosen once, so it runs past a target that steps aside. Should it stand right on the target,
    // WayTo gives a random direction.
    way = WayTo(target->position());
  }
  void OnFrame() override {
    if (Time() >= time) return End();
    if (Due(0)) Steer(way), Walk();
    // The first shot comes after 0.3 seconds, not with the start.
    if (Beat(0.3f)) ai::Shoot(m_Entity, 5046, ai::Above(m_Entity, 2), Random(0.f, 360.f));
    GoOn();
  }
  void OnStop() override { Send("Idle", true); }

 private:
  float time;
  Vec3 way;
};

// Straight on, wherever it looks.
class AIMove1048 : public AIMoveBase {
 public:
  AIMove1048(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), time(a[0] / 1000) { m_MoveData.action = "Skill"; }

 protected:
  void OnInitBase() override {
    SuperArmor();
    Sound(5100001);
    // Takes the direction that it already faces, so no target is needed and it cannot fail for
    // want of one.
    Steer(GetDirection(Facing()), 6);
    Walk();
  }
  void OnFrame() override {
    GoOn();
    if (Time() > time) End();
  }

 private:
  float time;
};

// The first step of the way to the hero, and on in that direction.
class AIMove1014 : public AIMoveBase {
 public:
  AIMove1014(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), time(a[0] / 1000) { m_MoveData.action = "Skill"; }

 protected:
  void OnInitBase() override {
    constexpr float kReached = 0.2f;
    if (!Hero()) return End();
    FindWay(Hero()->position(), path);
    auto next = path.begin();
    // The path may begin with the cell that it stands in. Within 0.2 of that cell's middle the way
    // there would be next to nothing, so the second cell is taken if there is one. With no path at
    // all it heads straight for the hero.
    if (next != path.end() && Distance(Map().GetWorldPosition(*next)) < kReached && path.size() > 1) ++next;
    SteerTo(next == path.end() ? Hero()->position() : Map().GetWorldPosition(*next), 5);
    Sound(5100001);
    Walk();
  }
  // The direction was settled at the start and is not looked up again, so it does not follow the
  // hero round corners.
  void OnFrame() override { Time() > time ? End() : GoOn(); }

 private:
  float time;
  std::vector<Cell> path;
};

// Claws at the target, with shots to both sides; over when the clip is.
class AIMove1042 : public AIMoveBase {
 public:
  AIMove1042(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    EntityBase* target = m_Entity.GetHatredTarget();
    if (!target) return End();
    bulletindex = Random(0, 2);
    // Below zero means that it has not finished turning; OnFrame sets the real time then.
    dashTime = -1;
    done = 0;
    // Holds the whole dash, 15 long, not just a direction; OnFrame hands it out in parts.
    way = WayTo(target->position()) * kWay;  // it may be in the air
    Faster("Skill", -0.35f);
    Plays("Skill", "ClawAttack");
    Send("Skill");
    TurnTo(getAngle(way));
    // The clip's end ends the step, so after the dash it merely waits for that.
    run.Subscribe(m_Entity, m_Entity.OnSkillActionEnd, {this, &AIMove1042::End});
  }
  void OnFrame() override {
    constexpr float kWaits = 0.5f, kClaws = 0.2f, kLasts = 0.5f, kPerShot = 1.5f;
    // Half a second of warning once it has turned: if the turn is over at 0.3, the dash begins at
    // 0.8.
    if (dashTime < 0 && m_Entity.m_AttackCtrl->RotateOver()) dashTime = Time() + kWaits;
    if (dashTime < 0 || Time() < dashTime || done >= 1) return;
    if (Due(dashTime + kClaws)) ai::Carry(m_Entity, 5048);
    // One shot for every 1.5 of way: 0.5 * 1.5 / 15 is 0.05 seconds, so about ten in a dash. A
    // frame longer than that gives one shot and not the ones it passed over.
    if (Beat(kLasts * kPerShot / kWay, dashTime)) {
      // The index changes sides from shot to shot; the spread of 45 keeps each on its own side.
      float side = ++bulletindex % 2 != 0 ? -90.f : 90.f;
      ai::Shoot(m_Entity, 5046, ai::Above(m_Entity), Facing() + Random(-45.f, 45.f) + side);
    }
    float part = std::min((Time() - dashTime) / kLasts, 1.f);
    // Moves by the difference to what is done, so the parts add up to the whole way at any frame
    // rate. After 0.1 seconds the part is 0.2, which is 3 of the 15.
    m_Entity.SetPositionBy(way * (part - done));
    done = part;
  }

 private:
  static constexpr float kWay = 15;
  Vec3 way;
  float dashTime = -1, done = 0;  // when the dash begins, once it has turned; how much of it is over
  int bulletindex = 0;
};

// --- back a little, and then at the target ---

class AIMove1005 : public AIMoveBase {
 public:
  AIMove1005(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    bBack = false;
    if (!m_Entity.GetHatredTarget()) End();
  }
  void OnFrame() override {
    constexpr float kBacks = 1, kOver = 2, kFactor = 2;
    EntityBase* target = m_Entity.GetHatredTarget();
    if (!target || Time() >= kOver) return End();
    // In the first second it is set up once: as soon as it walks, the later frames just go on. The
    // stick points at the target while _moveDirection points away from it, with a length of 0.3.
    if (Time() < kBacks) {
      if (Walks()) return GoOn();
      Vec3 way = WayTo(target->position(), false);
      Steer(way, kFactor);
      m_MoveData._moveDirection = way * -0.3f;
      Plays("Run", "Skill");
      Faster("Run", -0.5f);
      return Walk();
    }
    // Runs once, at the turn from backing to charging. The 0.5 makes up for the -0.5 from before,
    // so the clip is at its usual speed again.
    if (!std::exchange(bBack, true)) {
      m_MoveData._moveDirection = {};
      Plays("Run", {});
      Faster("Run", 0.5f);
      Send("Run", true);
      run.While(
          m_Entity, [this] { m_Entity.SetCollider(true); }, [this] { m_Entity.SetCollider(false); });
    }
    // Aims anew in each frame of the charge, unlike AIMove1009, which keeps its first direction.
    // The angle is left as it was, as this does not go through Steer.
    m_MoveData.direction = WayTo(target->position(), false) * kFactor;
    GoOn();
  }

 private:
  bool bBack = false;
};

class AIMove1009 : public AIMoveBase {
 public:
  AIMove1009(AIBase& ai, const MoveArgs&) : AIMove1009(ai, {14, 0.5f, 1.2f, {}, 0.5f}) {}

 protected:
  struct Kind {
    float moveRatio;                             // of its speed
    // Both count from the start of the step, so the charge itself lasts their difference: 0.5 and
    // 1.2 leave 0.7 seconds.
    float Move_BackTime, Move_NextDurationTime;  // seconds
    const char* runString;                       // the clip of the charge, or its own
    // Added on top of the -0.5 from backing: 0.5 gives the usual speed, 0.55 a little more.
    float runAniSpeed;
  };
  AIMove1009(AIBase& ai, const Kind& kind) : AIMoveBase(ai), kind(kind) {}

  void OnInitBase() override {
    bBack = false;
    EntityBase* target = m_Entity.GetHatredTarget();
    if (!target) return End();
    float x = Random(-2.f, 2.f);
    // Aims at a random spot up to 2 beside the target on both axes and keeps that way, so the
    // charge can be dodged and may miss by itself.
    way = WayTo(target->position() + Vec3{x, 0, Random(-2.f, 2.f)});
  }
  void OnFrame() override {
    if (!m_Entity.GetHatredTarget() || Time() >= kind.Move_NextDurationTime) return End();
    if (Time() < kind.Move_BackTime) {
      if (Walks()) return GoOn();
      Steer(way, 2);
      m_MoveData._moveDirection = way * -1;
      Plays("Run", "Skill");
      Faster("Run", -0.5f);
      return Walk();
    }
    if (!std::exchange(bBack, true)) {
      m_MoveData.direction = way * kind.moveRatio;
      m_MoveData._moveDirection = {};
      // Plays takes a string_view, which must not be made from a null pointer.
      Plays("Run", kind.runString ? kind.runString : "");
      Faster("Run", kind.runAniSpeed);
      Send("Run", true);
      // The spiral starts from where it faces when the charge begins.
      angle = Facing();
    }
    GoOn();
    OnSprintUpdate();
  }
  virtual void OnSprintUpdate() {}
  // While it charges, each shot a little further round.
  void Spiral(float every, float turn) {
    // Counted from the start of the charge, so nothing is shot while it backs. The angle grows
    // before the shot: with a turn of 44, the first goes 44 to the side, the next 88.
    if (Beat(every, kind.Move_BackTime)) ai::Shoot(m_Entity, 5061, ai::Muzzle(m_Entity), angle += turn);
  }

 private:
  Kind kind;
  Vec3 way;
  float angle = 0;
  bool bBack = false;
};
class AIMove1057 : public AIMove1009 {
 public:
  AIMove1057(AIBase& ai, const MoveArgs&) : AIMove1009(ai, Kind{24, 0.8f, 1.6f, "CastSpell", 0.55f}) {}

 protected:
  // The charge lasts from 0.8 to 1.6, which leaves room for about three shots.
  void OnSprintUpdate() override { Spiral(0.2f, 44); }
};
class AIMove1047 : public AIMove1057 {
 public:
  using AIMove1057::AIMove1057;

 protected:
  void OnInitBase() override {
    SuperArmor();
    AIMove1057::OnInitBase();
  }
  // Four times as often with half the turn: a dense fan of about fifteen shots in the same 0.8
  // seconds.
  void OnSprintUpdate() override { Spiral(0.05f, 22); }
};

// --- off walls ---

class Bouncing : public AIMoveBase {
 protected:
  using AIMoveBase::AIMoveBase;
  // Says by the layer of what was touched whether it is a wall for this step.
  virtual bool Bounces(int layer) const = 0;
  // Gets the new heading in degrees and must steer there, as CollisionEnter moves nothing itself.
  virtual void Bounced(float heading) = 0;

  // Hangs a feeler as wide as the entity on it, which reports what it touches. If it cannot be
  // made, the step still runs but does not bounce. The run destroys it, so it does not outlast the
  // step.
  void OnInitBase() override {
    lastwall = nullptr;
    engine::Object* feeler = engine::MakeFrom("Game/SkillPrefab/CollisionCtrl1007");
    if (!feeler) return;
    GameTools::SetParentNormal(*feeler, m_Entity.GetObject());
    if (auto* capsule = feeler->Get<engine::CapsuleCollider>()) {
      capsule->SetRadius(m_Entity.mHitCtrl->GetCollidersSize());
    }
    if (auto* tells = feeler->Get<EntityMove1007Ctrl>()) {
      tells->CollisionEnterAction = {this, &Bouncing::CollisionEnter};
    }
    run.Add(*feeler, [feeler] { engine::Destroy(feeler); });
  }

 private:
  void CollisionEnter(const engine::Contact& contact) {
    // The wall of the last bounce does not count again until another one has been hit; otherwise
    // one that it still touches could throw it to and fro.
    if (!Bounces(contact.object.Layer()) || lastwall == &contact.other) return;
    // A blow may push it into a wall that it was leaving, or past whose end it looks.
    auto leaves = [&](float heading) {
      return !contact.points.empty() && Dot(GetDirection(heading), contact.points[0] - At()) <= 0;
    };
    if (leaves(Facing())) return;
    // Noted after the check above, so a wall that it merely brushed while leaving can still throw
    // it back later.
    lastwall = &contact.other;
    float heading = Vyx::Util::Utils::ExcuteReboundWallSkill(Facing(), At(), contact.other);
    // If the new heading would still lead into the wall, it is turned about: 30 becomes 210.
    Bounced(contact.points.empty() || leaves(heading) ? heading : heading + 180);
  }
  engine::Ref<engine::Collider> lastwall;  // one object may be several walls
};

// On and on.
class AIMove1007 : public Bouncing {
 public:
  AIMove1007(AIBase& ai, const MoveArgs&) : Bouncing(ai) {}

 protected:
  void OnInitBase() override {
    Bouncing::OnInitBase();
    // Both parts are 1 or -1, so it sets off along one of the four diagonals.
    float x = Random(0, 2) != 0 ? -1.f : 1.f;
    Go({x, 0, Random(0, 2) != 0 ? -1.f : 1.f});
    Walk();
  }
  // Does not end by itself: that is left to a stun or the behaviour.
  void OnFrame() override { GoOn(); }
  bool Bounces(int layer) const override {
    const LayerManager& layers = LayerManager::Get();
    // A flying one passes over stones and water and bounces off the rest; one on the ground
    // bounces off whatever it touches.
    return !m_Entity.GetFlying() || (layer != layers.Stone && layer != layers.Waters);
  }
  void Bounced(float heading) override { Go(GetDirection(heading)); }

 private:
  void Go(Vec3 way) {
    m_MoveData.direction = way;
    m_MoveData.angle = getAngle(way);
    m_Entity.m_AttackCtrl->SetRotate(m_MoveData.angle);
  }
};

// At the target, until it has bounced three times.
class AIMove1028 : public Bouncing {
 public:
  AIMove1028(AIBase& ai, const MoveArgs&) : Bouncing(ai) {}

 protected:
  void OnInitBase() override {
    EntityBase* target = m_Entity.GetHatredTarget();
    // Ends before the base makes the feeler, so without a target there is nothing to clear away.
    if (!target) return End();
    Bouncing::OnInitBase();
    bRotateOver = false;
    reboundcount = 0;
    TurnTo(getAngle(target->position() - At()));
  }
  void OnFrame() override {
    // Whoever dashes into the wall that it stands at gets no bounce, and would run there for ever.
    constexpr float kGivesUp = 0.5f;
    // Notes the place whenever it has got more than 0.1 away from the last one; movedAt is then
    // the time since which it has been stuck.
    if (Distance(last) > 0.1f) last = At(), movedAt = Now();
    if (bRotateOver) {
      GoOn();
      if (Now() > movedAt + kGivesUp) return End();
    } else if (m_Entity.m_AttackCtrl->RotateOver()) {
      bRotateOver = true;
      // The turn before the dash was spent standing, so the time is set anew here. Else a slow
      // turn would count as being stuck.
      movedAt = Now();
      Go(Facing());
      Walk();
      Plays("Skill", "Hitted");
      Send("Skill");
    }
    // After the third bounce it runs on for one more second.
    if (reboundcount == kBounces && Now() > endTime) End();
  }
  bool Bounces(int layer) const override {
    const LayerManager& layers = LayerManager::Get();
    return layer == layers.MapOutWall || layer == layers.Stone;
  }
  void Bounced(float heading) override {
    // A fourth wall within that last second ends the step instead of throwing it back.
    if (reboundcount == kBounces) return End();
    // Counted before Go, which takes its speed from the count.
    if (++reboundcount == kBounces) endTime = Now() + 1;
    Go(heading);
  }

 private:
  static constexpr int kBounces = 3;
  void Go(float heading) {
    // Slower with each bounce: 3 at first, then 2.6, 2.2 and 1.8.
    m_MoveData.direction = GetDirection(heading) * (3 - 0.4f * float(reboundcount));
    m_MoveData.angle = heading;
    m_Entity.m_AttackCtrl->SetRotate(heading);
  }
  int reboundcount = 0;
  float endTime = 0, movedAt = 0;
  Vec3 last;  // place
  bool bRotateOver = false;
};

}  // namespace

// Several ids may share a class: 1012 runs as 1009, and 1021 as 1014.
MoveRows Charges() {
  return {{1004, NewMove<AIMove1004>}, {1005, NewMove<AIMove1005>}, {1007, NewMove<AIMove1007>},
          {1008, NewMove<AIMove1008>}, {1009, NewMove<AIMove1009>}, {1012, NewMove<AIMove1009>},
          {1014, NewMove<AIMove1014>}, {1021, NewMove<AIMove1014>}, {1028, NewMove<AIMove1028>},
          {1032, NewMove<AIMove1032>}, {1036, NewMove<AIMove1036>}, {1042, NewMove<AIMove1042>},
          {1043, NewMove<AIMove1043>}, {1047, NewMove<AIMove1047>}, {1048, NewMove<AIMove1048>},
          {1056, NewMove<AIMove1056>}, {1057, NewMove<AIMove1057>}};
}
