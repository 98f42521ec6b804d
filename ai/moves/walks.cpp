// Straight ways on foot or on wings, at the entity's own pace: strolls, chases, steps to a free place.
#include "ai/ai_move_base.h"
#include "ai/moves/moves.h"
#include "ai/shots.h"
#include "core/chance.h"

using GameLogic::Random;
using Vyx::Util::Utils::getAngle;
using Vyx::Util::Utils::GetDirection;

namespace {

// --- straight on ---

// Hangs at the left wall: slower the further it is to the left.
class AIMove1001 : public AIMoveBase {
 public:
  AIMove1001(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    if (!Hero()) return End();
    startx = X();
    SteerTo(Hero()->position());
    Walk();
  }
  void OnFrame() override {
    constexpr float endx = -1;
    GoOn();
    float pace = startx == endx ? 0 : (std::max(X(), endx) - endx) / (startx - endx);
    m_MoveData.direction = m_MoveData.direction.Normalized() * pace;
  }

 private:
  float X() const { return m_Entity.GetObject().LocalPosition().x; }
  float startx = 0;
};

// A stroll somewhere; an attack interrupts it.
class AIMove1002 : public AIMoveBase {
 public:
  AIMove1002(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), min(a[0] / 1000), max(a[1] < 0 ? min : a[1] / 1000) {}

 protected:
  void OnInitBase() override {
    duration = Random(min, max);
    float x = Random(-1.f, 1.f);
    way = Vec3{x, 0, Random(-1.f, 1.f)}.Normalized();
  }
  void OnFrame() override {
    if (m_Entity.m_AttackCtrl->GetAttacking()) return;
    if (Time() >= duration) return End();
    if (Walks()) return GoOn();
    Steer(way, pace);
    Walk();
  }

  float min, max, duration = 0, pace = 1;
  Vec3 way;
};

// After the target, wherever it goes: straight on, and around what has stopped it.
class AIMove1006 : public AIMoveBase {
 public:
  AIMove1006(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), min(a[0] / 1000), max(a[1] / 1000) {}

 protected:
  void OnInitBase() override {
    EntityBase* target = m_Entity.GetHatredTarget();
    around = around && target && GameLogic::CheckLine(m_Entity, *target);  // it is still in the way
    if (!Follow()) return;
    Walk();
    duration = Random(min, max);
  }
  void OnFrame() override {
    if (Time() >= duration) return End();
    if (Follow()) GoOn();
  }

 private:
  bool Follow() {
    EntityBase* target = m_Entity.GetHatredTarget();
    if (!target) return End(), false;
    Vec3 place = target->position();
    around = around || Blocked();
    if (around) FindWay(place, path);
    Steer(WayTo(around && !path.empty() ? Map().GetWorldPosition(path[0]) : place));
    return true;
  }
  float min, max, duration = 0;
  bool around = false;
  std::vector<Cell> path;
};

// Weaves on its way to the hero: a little more to one side in each frame, then back.
class AIMove1031 : public AIMoveBase {
 public:
  AIMove1031(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), flytime(a[0]), peradd(a[1] == 0 ? 1 : a[1]) {}

 protected:
  void OnInitBase() override {
    left = Random(0, 2) != 0;
    if (!Weave()) return;
    Walk();
  }
  void OnFrame() override {
    if (!Weave()) return;
    GoOn();
    if (flytime > 0 && Time() > flytime) End();
  }

 private:
  bool Weave() {
    constexpr float maxadd = 50;
    if (!Hero()) return End(), false;
    offsetangle += left ? -peradd : peradd;
    if (std::fabs(offsetangle) >= maxadd) left = !left;
    Steer(GetDirection(getAngle(Hero()->position() - At()) + offsetangle));
    return true;
  }
  float flytime, peradd;  // seconds, or no limit; degrees
  float offsetangle = 0;  // goes on in the next run
  bool left = false;
};

// --- beside somebody ---

// In the ring around its owner, until there is an enemy.
class AIMove1003 : public AIMoveBase {
 public:
  AIMove1003(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    if (Follow()) Walk();
  }
  void OnFrame() override {
    if (m_Entity.GetHatredTarget()) return End();
    if (Follow()) GoOn();
  }

 private:
  bool Follow() {
    EntityBase* parent = m_Entity.Parent();
    if (!parent) return End(), false;
    SteerTo(parent->m_Orbits.GetRotateFollowPosition(m_Entity));
    return true;
  }
};

// A pet catches up with its owner.
class AIMove1010 : public AIMoveBase {
 public:
  AIMove1010(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), fardis(a[0]) {}

 protected:
  void OnInitBase() override {
    EntityBase* parent = m_Entity.Parent();
    if (!parent || (!parent->m_MoveCtrl->GetMoving() && Distance(parent->position()) < fardis + 2)) return End();
    float own = m_Entity.m_EntityData->GetSpeed();
    speed = own > 0 ? parent->m_EntityData->GetSpeed() / own * 1.5f : 0;
    Follow(*parent);
    Walk();
  }
  void OnFrame() override {
    EntityBase* parent = m_Entity.Parent();
    if (!parent) return End();
    Follow(*parent);
    GoOn();
    if (Distance(parent->position()) < fardis * 0.5f) End();
  }
  void OnStop() override { Send("Idle", true); }

 private:
  void Follow(EntityBase& parent) { Steer(WayTo(parent.position()), speed); }
  float fardis, speed = 1;
};

// --- to a free place ---

class WalkToPlace : public AIMoveBase {
 public:
  WalkToPlace(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), range(int(a[0])) {}

 protected:
  virtual Vec3 Choose() const = 0;
  void OnInitBase() override {
    endpos = Choose();
    endpos.y = 0;
    SteerTo(endpos);
    Walk();
  }
  void OnFrame() override {
    if (Distance(endpos) <= 0.2f || Blocked()) return End();
    SteerTo(endpos);
    GoOn();
  }
  int range;

 private:
  Vec3 endpos;
};
struct AIMove1029 : WalkToPlace {
  using WalkToPlace::WalkToPlace;
  Vec3 Choose() const override { return Map().RandomItem(At(), range); }
};
struct AIMove1030 : WalkToPlace {
  using WalkToPlace::WalkToPlace;
  Vec3 Choose() const override { return Map().RandomItemSide(At(), range); }
};
struct AIMove1052 : WalkToPlace {
  using WalkToPlace::WalkToPlace;
  Vec3 Choose() const override { return Map().RandomFly(At(), range); }
};

// Up to three cells in one of eight directions, half of the time towards the hero.
class AIMove1034 : public AIMoveBase {
 public:
  AIMove1034(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    constexpr int kToHero = 50;
    movedis = 0;
    Cell from = Map().GetRoomXY(At()), to = Map().RandomItemSide(At());
    if (Random(0, 100) < kToHero) to = TowardsHero(from);
    Cell step = to - from;
    for (int more = 0; more < 2 && Map().IsEmpty(to + step); ++more) to = to + step;
    Vec3 endpos = Map().GetWorldPosition(to);
    SteerTo(endpos);
    alldis = Distance(endpos);
    Walk();
  }
  void OnFrame() override {
    movedis += std::min(m_Entity.m_EntityData->GetSpeed() * Delta(), alldis - movedis);
    GoOn();
    if (movedis >= alldis) End();
  }

 private:
  // The free neighbour in whose eighth of the circle the hero stands.
  Cell TowardsHero(Cell from) const {
    static constexpr Cell kNeighbours[] = {{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};
    if (Hero()) {
      float heading = getAngle(Hero()->position() - At());
      for (int i = 0; i < 8; ++i) {
        float off = std::fabs(heading - float(i) * 45);
        if (std::min(off, 360 - off) <= 22.5f && Map().IsEmpty(from + kNeighbours[i])) return from + kNeighbours[i];
      }
    }
    return Map().RandomItemSide(At());
  }
  float movedis = 0, alldis = 0;
};

// --- pets ---

// Slowly about, not far from its owner.
class AIMoveBabyNormal : public AIMove1002 {
 public:
  AIMoveBabyNormal(AIBase& ai, const MoveArgs& a) : AIMove1002(ai, a), fardis(a[2]) { pace = 0.1f; }

 protected:
  void OnInitBase() override {
    EntityBase* parent = m_Entity.Parent();
    if (!parent || Distance(parent->position()) <= fardis) return AIMove1002::OnInitBase();
    duration = max;
    way = GetDirection(getAngle(parent->position() - At()) + Random(-15.f, 15.f));
  }

 private:
  float fardis;
};

// Back to a free place near its owner.
struct AIMoveBabyMoveParent : WalkToPlace {
  using WalkToPlace::WalkToPlace;
  Vec3 Choose() const override {
    return m_Entity.Parent() ? Map().RandomFly(m_Entity.Parent()->position(), range) : At();
  }
};

}  // namespace

MoveRows Walks() {
  return {{1001, NewMove<AIMove1001>},
          {1002, NewMove<AIMove1002>},
          {1003, NewMove<AIMove1003>},
          {1006, NewMove<AIMove1006>},
          {1010, NewMove<AIMove1010>},
          {1017, NewMove<AIMove1006>},
          {1029, NewMove<AIMove1029>},
          {1030, NewMove<AIMove1030>},
          {1031, NewMove<AIMove1031>},
          {1034, NewMove<AIMove1034>},
          {1052, NewMove<AIMove1052>},
          {kBabyNormal, NewMove<AIMoveBabyNormal>},
          {kBabyMoveParent, NewMove<AIMoveBabyMoveParent>}};
}
