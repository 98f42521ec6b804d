// Ways around obstacles, from cell to cell.
#include "ai/ai_move_base.h"
#include "ai/moves/moves.h"
#include "ai/shots.h"
#include "core/chance.h"

using GameLogic::Random;

namespace {

// Holds a list of cells and the index of the one it heads for. A move fills the list with Find or
// Take in OnInitBase and then starts to walk. Follow, called in later frames, turns it from cell
// to cell until Over() is true. Head and Reached are the hooks: Head decides how it steers,
// Reached what happens at a cell. Most of this only sets a direction; the moves call GoOn
// themselves, after steering.
class PathWalk : public AIMoveBase {
 protected:
  using AIMoveBase::AIMoveBase;
  virtual void Head(Vec3 place) { SteerTo(place); }
  virtual void Reached(Vec3 /*cell*/) {}

  void Find(Vec3 goal) {
    FindWay(goal, findpath);
    Begin();
  }
  void Take(std::vector<Cell> path) {
    findpath = std::move(path);
    Begin();
  }
  // Steers at once, so that the direction is set before the move calls Walk. An empty way leaves
  // the old direction as it is, and Over() is true from the start.
  void Begin() {
    at = 0;
    if (!findpath.empty()) Head(Next());
  }
  bool Over() const { return at >= findpath.size(); }
  // This and Next() read the list without a check, so ask Over() first.
  Cell NextCell() const { return findpath[at]; }
  Vec3 Next() const { return Map().GetWorldPosition(findpath[at]); }
  // Passes one cell at most in a call. Reached runs before the index moves on, so the last cell
  // gets its call too. After that cell nothing new is steered: with three cells the index becomes
  // 3 and Over() is true.
  void Follow(float reach) {
    if (Over()) return;
    Head(Next());
    if (Distance(Next()) >= reach) return;
    Reached(Next());
    if (++at < findpath.size()) Head(Next());
  }
  // Straight on once it stands where the hero does.
  void FollowToHero() { Over() && Hero() ? Head(Hero()->position()) : Follow(0.2f); }

 private:
  std::vector<Cell> findpath;
  size_t at = 0;
};

// After the hero; it looks for another way now and then.
class Chase : public PathWalk {
 protected:
  using PathWalk::PathWalk;
  void BeginSearch() {
    // Drawn once in a run, so chasers that start together do not keep searching in the same
    // frames.
    findDelay = Random(0.5f, 0.7f);
    Search();
  }
  void SearchAgain() {
    if (Now() - findTime > findDelay) Search();
  }

 private:
  // The time is noted even when there is no hero; the old way is then kept until the next search.
  void Search() {
    findTime = Now();
    if (Hero()) Find(Hero()->position());
  }
  float findTime = 0, findDelay = 0;
};

class AIMove1011 : public Chase {
 public:
  // The limit is the same in each run.
  AIMove1011(AIBase& ai, const MoveArgs& a) : Chase(ai) {
    // The script gives milliseconds: 2000 and 4000 set a limit between 2 and 4 seconds. A second
    // value of 0 takes the first for both bounds, and a first value of 0 leaves no limit.
    if (a[0] > 0) limit = float(Random(int(a[0]), a[1] == 0 ? int(a[0]) : int(a[1]))) / 1000;
  }

 protected:
  void OnInitBase() override {
    BeginSearch();
    FollowToHero();
    Walk();
  }
  void OnFrame() override {
    if (limit > 0 && Time() >= limit) return End();
    SearchAgain();
    FollowToHero();
    GoOn();
  }

 private:
  float limit = 0;
};

// After the hero, but it looks up only now and then.
class AIMove1018 : public PathWalk {
 public:
  // max falls back on min, which works because min is declared, and so set, before it.
  AIMove1018(AIBase& ai, const MoveArgs& a) : PathWalk(ai), min(a[0] / 1000), max(a[1] == 0 ? min : a[1] / 1000) {}

 protected:
  void OnInitBase() override {
    if (Hero()) Find(Hero()->position());
    FollowToHero();
    Walk();
    duration = Random(min, max);
  }
  void OnFrame() override {
    if (Time() >= duration) return End();
    // Between two beats it keeps its direction. Find steers to the first cell of the new way, and
    // as Follow is not called here, only another search turns it further.
    if (Beat(0.4f) && Hero()) Find(Hero()->position());
    GoOn();
  }

 private:
  float min, max, duration = 0;
};

// To the quarter of the room opposite to the hero, and from there towards it.
class AIMove1016 : public PathWalk {
 public:
  AIMove1016(AIBase& ai, const MoveArgs&) : PathWalk(ai) {}

 protected:
  void OnInitBase() override {
    if (!Hero()) return End();
    int w = Map().Width(), h = Map().Height();
    Cell hero = Map().GetRoomXY(Hero()->position());
    bool right = float(hero.x) <= float(w) / 2, low = float(hero.y) <= float(h) / 2;
    std::vector<Cell> free;
    const auto& rects = Map().GetFindPathRect();
    // The middle is left out. In a room 11 wide, a hero at x = 3 gives the columns 6 to 10, and
    // one at x = 8 gives 0 to 4.
    rects.ForEach({right ? w / 2 + 1 : 0, low ? h / 2 + 1 : 0}, {right ? w - 1 : w / 2 - 1, low ? h - 1 : h / 2 - 1},
                  [&](Cell c) {
                    if (rects[c] == 0) free.push_back(c);
                  });
    // The draw below needs at least one cell to pick from.
    if (free.empty()) return End();
    Find(Map().GetWorldPosition(free[size_t(Random(0, int(free.size())))]));
    Walk();
  }
  void OnFrame() override {
    FollowToHero();
    GoOn();
  }
};

// Faster and faster, until the hero is near and nothing lies between; or until it is stuck, as the broadest are where
// only one cell is free.
class AIMove1022 : public Chase {
 public:
  AIMove1022(AIBase& ai, const MoveArgs& a) : Chase(ai), NearPos(a[0]) {}

 protected:
  // Keeps a copy of the direction in _moveDirection, which OnFrame then stretches as the speed
  // grows.
  void Head(Vec3 place) override {
    SteerTo(place);
    m_MoveData._moveDirection = m_MoveData.direction;
  }
  void OnInitBase() override {
    movetime = 0;
    nearTime = -1;
    BeginSearch();
    Step();
    Walk();
  }
  void OnFrame() override {
    // Below zero it still runs; from zero up it stands and counts down its last moments.
    if (nearTime >= 0) {
      if ((nearTime -= Delta()) <= 0) End();
      return;
    }
    if (IsNear() || Blocked()) {
      Stand();
      nearTime = 0.2f;
      return;
    }
    constexpr float addspeed = 0.3f, maxspeed = 2;
    movetime += Delta();
    SearchAgain();
    Step();
    // Normalized first, so the factor does not pile up from frame to frame. It is 1.3 after one
    // second and stays at 2 from about 3.3 seconds on.
    m_MoveData._moveDirection = m_MoveData._moveDirection.Normalized() * std::min(1 + addspeed * movetime, maxspeed);
    GoOn();
  }

 private:
  void Step() { Over() && Hero() ? Head(Hero()->position()) : Follow(0.5f); }
  bool IsNear() const {
    // With a NearPos of 0 this is never true, and only being blocked brings it to a stand.
    return Hero() && Distance(Hero()->position()) < NearPos && !GameLogic::CheckLine(m_Entity, *Hero());
  }
  float NearPos, movetime = 0, nearTime = -1;
};

// To a free cell nearby.
class AIMove1023 : public PathWalk {
 public:
  AIMove1023(AIBase& ai, const MoveArgs& a) : PathWalk(ai), range(int(a[0])) {}

 protected:
  virtual Vec3 Choose() const { return Map().RandomItem(At(), range); }
  void OnInitBase() override {
    if (!Hero()) return End();
    Find(Choose());
    Walk();
  }
  void OnFrame() override {
    // Asked before the step, so the move ends in the frame after the last cell, or in the first
    // one if no way was found.
    if (Over() || !Hero() || Blocked()) return End();
    Follow(0.5f);
    GoOn();
  }
  int range;
};
// Leaves a shot behind in each cell.
class AIMove1025 : public AIMove1023 {
 public:
  using AIMove1023::AIMove1023;

 protected:
  Vec3 Choose() const override { return Map().RandomItemSide(At(), range); }
  void Reached(Vec3 cell) override {
    // The shot starts at the cell, not at the entity, which may still be up to 0.5 away.
    if (Hero()) ai::ShootAt(m_Entity, 5015, cell + Vec3{0, 0.4f, 0}, *Hero());
  }
};
class AIMove1039 : public AIMove1023 {
 public:
  using AIMove1023::AIMove1023;

 protected:
  Vec3 Choose() const override { return Map().RandomItemSide(At(), range); }
};

// Strolls from place to place; when the hero stands in its row or column it runs there.
class AIMove1044 : public PathWalk {
 public:
  AIMove1044(AIBase& ai, const MoveArgs&) : PathWalk(ai) {}

 protected:
  void OnInitBase() override {
    sprint = {};
    Find(Map().RandomPosition());
    Follow(0.2f);
    Walk();
  }
  void OnFrame() override {
    constexpr float kSprint = 1;
    // An empty sprint means that it strolls. Once a direction is found it stays for the whole run,
    // even if the hero steps out of the line.
    if (sprint == Cell{}) {
      if (!Hero()) return End();
      sprint = Map().ExcuteRelativeDirection(Map().GetRoomXY(At()), Map().GetRoomXY(Hero()->position()),
                                             m_Entity.GetFlying());
      if (sprint == Cell{}) return Stroll(), GoOn();
      sprintTime = Now();
      Send("Continuous");
      return Steer(Vec3{float(sprint.x), 0, float(sprint.y)}, 3);
    }
    if (Now() - sprintTime >= kSprint) return End();
    GoOn();
    // Rows of cells count against z, hence the minus: a sprint of (0, 1) looks at the cell whose y
    // is one less.
    Cell ahead = Map().GetRoomXY(At()) + Cell{sprint.x, -sprint.y};
    // On wings the next cell only has to lie in the room; on foot it must be empty as well.
    if (!(m_Entity.GetFlying() ? Map().IsValid(ahead) : Map().IsEmpty(ahead))) End();
  }
  void OnStop() override { Send("Idle", true); }

 private:
  void Stroll() { Over() || Blocked() ? Find(Map().RandomPosition()) : Follow(0.2f); }
  Cell sprint;  // in x and z
  float sprintTime = 0;
};

// Away from bombs, and around what they reach.
class AIMoveBombRun : public PathWalk {
 public:
  AIMoveBombRun(AIBase& ai, const MoveArgs& a) : PathWalk(ai), range(int(a[0])) {}

 protected:
  void OnInitBase() override {
    // Drops the way of an earlier run. Without a hero Search returns early, and Step then finds
    // nothing to follow and ends the move.
    Take({});
    Search();
    if (Step()) Walk();
  }
  void OnFrame() override {
    if (Step()) GoOn();
  }

 private:
  void Search() {
    if (!Hero()) return;
    DangerGrid& bombs = Map().BombRun();
    Find(Map().GetWorldPosition(bombs.BombRun_get_safe_near(At())));
    // No way to the safe cell: it takes one to a random place instead, found by the bomb grid.
    if (Over()) Take(bombs.BombRun_find_path(At(), Map().RandomItemSide(At(), range)));
    if (!Over()) begun = NextCell();
  }
  bool Step() {
    // The first cell of a new way is exempt. Otherwise a dangerous one there could set off a new
    // search in each frame.
    if (!Over() && NextCell() != begun && Map().BombRun().BombRun_is_danger(NextCell())) Search();
    if (Over() || Blocked()) return End(), false;
    Follow(0.1f);
    return true;
  }
  int range;
  Cell begun;  // the way that leads there was just found safe
};

// A pet that walks goes to its place beside its owner.
class AIMoveBabyGround : public PathWalk {
 public:
  AIMoveBabyGround(AIBase& ai, const MoveArgs& a)
      : PathWalk(ai), groundindex(int(a[0])), movespeed(a[1]), range(a[2]) {}

 protected:
  void Head(Vec3 place) override { SteerTo(place, movespeed); }
  void OnInitBase() override {
    EntityBase* parent = m_Entity.Parent();
    // Drawn anew in each run: a range of 5 lets it stop somewhere between 4 and 5 from its owner.
    near = Random(0.8f * range, range);
    if (!parent || Distance(parent->position()) < near) return End();
    // The goal is fixed here. If the owner walks on, the way is not renewed, but OnFrame measures
    // the distance to where the owner is now.
    Find(parent->position() + EntityBase::GetBabyGroundPos(groundindex));
    Walk();
  }
  void OnFrame() override {
    EntityBase* parent = m_Entity.Parent();
    if (!parent || Over()) return End();
    Follow(0.2f);
    GoOn();
    if (Distance(parent->position()) < near) End();
  }

 private:
  int groundindex;
  float movespeed, range, near = 0;
};

}  // namespace

// The classes above are hidden in this file, so a new one can be reached only through a row here.
MoveRows PathWalks() {
  return {{1011, NewMove<AIMove1011>},        {1016, NewMove<AIMove1016>},
          {1018, NewMove<AIMove1018>},        {1022, NewMove<AIMove1022>},
          {1023, NewMove<AIMove1023>},        {1025, NewMove<AIMove1025>},
          {1039, NewMove<AIMove1039>},        {1044, NewMove<AIMove1044>},
          {kBombRun, NewMove<AIMoveBombRun>}, {kBabyGround, NewMove<AIMoveBabyGround>}};
}
