// Steps that move an entity: however one ends, the entity is as it was before.
#include "ai/moves/moves.h"
#include "ai/scripts/deeds.h"
#include "engine/collider.h"
#include "tests/ai/arena.h"
#include "ui/scroll_circle.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

#include <set>
#include <sstream>

using namespace engine;

namespace {

struct Moves : Arena {
  // All that a step may change for its time; attacks are as quick as the weapon that it leaves. Counted switches are
  // tried: one that was left on twice stays on.
  static std::string State(EntityBase& one) {
    one.ChangeWeapon(1001);  // some steps leave it with another, which has a speed of its own
    std::ostringstream out;
    AnimatorBase& body = *one.m_AniCtrl;
    for (const char* state : {"Idle", "Run", "Hitted", "Call", "Skill", "Continuous", "SkillEnd"}) {
      out << state << " plays " << body.GetString(state) << (body.GetAnimationRevert(state) ? " backwards" : "")
          << " at " << std::round(body.GetAnimationSpeed(state) * 1000) << ", ";
    }
    one.SetCollider(false);
    bool touchable = one.GetColliderEnable();
    one.SetCollider(true);
    out << (touchable ? "collider on twice, " : "") << (one.GetColliderEnable() ? "" : "no collider, ")
        << (one.GetSuperArmor() ? "armour, " : "") << (one.GetMeshShow() ? "" : "hidden, ")
        << (one.GetFlying() ? "flies, " : "") << (one.mHitCtrl->GetTrigger() ? "trigger, " : "")
        << (one.m_MoveCtrl->GetMoving() ? "walks, " : "") << "height " << one.position().y;
    return out.str();
  }
};

// With arguments as scripts give them.
const std::vector<std::pair<int, MoveArgs>> kMoves = {{1001, {}},
                                                      {1002, {600, -1}},
                                                      {1004, {}},
                                                      {1005, {}},
                                                      {1006, {800, 1000}},
                                                      {1007, {}},
                                                      {1008, {1, 1000}},
                                                      {1009, {}},
                                                      {1011, {600, 1500}},
                                                      {1012, {}},
                                                      {1013, {}},
                                                      {1014, {400}},
                                                      {1015, {}},
                                                      {1016, {}},
                                                      {1017, {600, 1000}},
                                                      {1018, {500, 1500}},
                                                      {1019, {}},
                                                      {1020, {}},
                                                      {1021, {600}},
                                                      {1022, {3.3f}},
                                                      {1023, {3}},
                                                      {1024, {4}},
                                                      {1025, {3}},
                                                      {1026, {4}},
                                                      {1027, {2}},
                                                      {1028, {}},
                                                      {1029, {3}},
                                                      {1030, {3}},
                                                      {1031, {1.5f}},
                                                      {1032, {1, 1000}},
                                                      {1033, {0, 0, 0}},
                                                      {1034, {}},
                                                      {1035, {4, 7, 0.2f}},
                                                      {1036, {1, 1000}},
                                                      {1037, {}},
                                                      {1038, {}},
                                                      {1039, {8}},
                                                      {1040, {2}},
                                                      {1041, {}},
                                                      {1042, {5}},
                                                      {1043, {700}},
                                                      {1044, {}},
                                                      {1045, {8}},
                                                      {1047, {}},
                                                      {1048, {600}},
                                                      {1049, {}},
                                                      {1050, {}},
                                                      {1051, {1, 0.4f}},
                                                      {1052, {3}},
                                                      {1053, {2, 4}},
                                                      {1054, {}},
                                                      {1055, {}},
                                                      {1056, {1000, 0, 0.86f}},
                                                      {1057, {}},
                                                      {kBombRun, {3}}};

TEST_F(Moves, HoweverTheyEndTheEntityIsAsItWas) {
  for (auto& [id, args] : kMoves) {
    ai::Script script{
        .tree = [id = id, args = args](AIBase& ai, ai::Step::List& list) { list.push_back(MakeMove(id, ai, args)); },
        .once = {ai::AtOnce}};
    for (const char* end : {"a stun", "the behaviour takes it off", "the behaviour ends"}) {
      auto& monster = Monster(id == 1026 ? 3028 : 3016);  // one with a hole to go through, and one that does nothing
      monster.GetAI()->DeInit();
      std::string before = State(monster);
      for (int after : {1, 20, 45, 70, 110, 160}) {
        auto mind = MakeOwn<AIBase>(script);
        mind->Init(monster);
        Frames(after);
        if (end[0] == 'a') {
          monster.m_EntityData->UpdateDizzy(1);
          Frames(3);
          mind->DeInit();
          monster.m_EntityData->UpdateDizzy(-1);
        } else {
          if (std::string_view(end).ends_with("off")) mind->RemoveMove();
          mind->DeInit();
        }
        EXPECT_EQ(State(monster), before) << "AIMove" << id << " ended after " << after << " frames by " << end;
        if (HasFailure() && !std::getenv("ALL")) return;
        Frames(2);
      }
      Clear();
    }
  }
}

// Both steps are over when their clip is, and these were too short: the leap never came down with its shots, the claws
// stopped half-way. The hero stands behind the boss, so that it has to turn first.
TEST_F(Moves, ClipsLastAsLongAsWhatIsDoneInThem) {
  struct {
    int boss, move, shot, count;
  } cases[] = {{5020, 1040, 5043, 8}, {5021, 1042, 5046, 10}, {5021, 1042, 5048, 1}};
  for (auto [boss, move, shot, count] : cases) {
    auto& monster = Monster(boss, {0, 0, -8});
    monster.GetAI()->DeInit();
    Hero().SetPosition({0, 0, 5});
    ai::Script script{.tree = ai::MoveStep(move, {2}), .once = {ai::AtOnce}};
    auto mind = MakeOwn<AIBase>(script);
    mind->Init(monster);
    std::set<const BulletBase*> before, now;
    int shots = 0;
    for (int i = 0; i < 130 && shots < count; ++i, before = std::exchange(now, {})) {
      Frames(1);
      for (auto& one : GameLogic::Release()->Bullet().All()) {
        if (one && one->BulletID == shot && now.insert(one.get()).second) shots += !before.count(one.get());
      }
    }
    EXPECT_EQ(shots, count) << boss << ", " << shot;
    mind->DeInit();
    Clear();
  }
}

// A hero leaps to strike. The boss that clawed at it then rose with it, came down outside of the room, and the door
// stayed shut for ever.
TEST_F(Moves, NobodyRisesToWhoLeaps) {
  auto& boss = Monster(5021, {0, 0, -8});
  boss.GetAI()->DeInit();
  Hero().SetPosition({0, 12, 5});
  ai::Script script{.tree = ai::MoveStep(1042, {2}), .once = {ai::AtOnce}};
  auto mind = MakeOwn<AIBase>(script);
  mind->Init(boss);
  Frames(130);
  EXPECT_NEAR(boss.position().y, 0, 0.1f);
  EXPECT_GT(boss.position().z, -6) << "it claws all the same";
  mind->DeInit();
}

// It slid along the first wall, into a corner, and stayed there.
TEST_F(Moves, WhatBouncesComesToEachWall) {
  auto& monster = Monster(3008);
  float left = 0, right = 0, near = 0, far = 0;
  for (int i = 0; i < 1500; ++i) {
    Frames(1);
    Vec3 at = monster.position();
    left = std::min(left, at.x), right = std::max(right, at.x), near = std::min(near, at.z), far = std::max(far, at.z);
  }
  EXPECT_TRUE(left < -4 && right > 4 && near < -7 && far > 7) << left << " " << right << " " << near << " " << far;
}

// One that a blow had pushed into the wall behind it turned round to that wall, and hung there for minutes.
TEST_F(Moves, BlowsLeaveNobodyAtAWall) {
  for (int id : {3008, 3058}) {
    auto& bat = Monster(id);
    while (!bat.m_MoveCtrl->GetMoving()) Frames(1);
    float wall = std::cos(bat.m_AttackCtrl->GetCurrentAngle() * kDegToRad) > 0 ? -9.f : 9.f;
    bat.SetPosition({0, 0, wall});
    Frames(60);
    EXPECT_GT(std::fabs(bat.position().z - wall), 1.5f) << id;
    Clear();
  }
}

// The wall was in its way wherever it turned to, and it stayed there for ever.
TEST_F(Moves, WhoStandsAtAWallDashesAwayFromIt) {
  auto& monster = Monster(3074);
  float x = 5.5f - monster.mHitCtrl->GetCollidersSize(), away = 0;
  for (float place : {-x, x}) {
    monster.SetPosition({place, 0, 0});
    Frames(1);
    away = 0;
    for (int i = 0; i < 600 && away < 2; ++i) Frames(1), away = std::max(away, std::fabs(monster.position().x - place));
    EXPECT_GT(away, 2) << "at " << place;
  }
}

// Where only one cell was free a broad boss did not get through, and stood there for the rest of the fight.
TEST_F(Moves, WhoDoesNotGetThroughShootsAllTheSame) {
  Object& wall = Object::Make("wall", GameNode::m_Room);
  wall.SetLayer(LayerManager::Get().Stone);
  wall.Add<BoxCollider>().SetSize({11, 2, 1});
  auto& monster = Monster(3030);  // comes near first
  int frame = 0;
  for (; frame < 600 && !monster.m_AniCtrl->IsCurrentState("AttackPrev"); ++frame) Frames(1);
  EXPECT_LT(frame, 600);
}

// Bodies do not stop each other: whoever has a boss on top of him in a corner walks out from under it.
TEST_F(Moves, NobodyIsHeldInACorner) {
  for (int id : {5012, 5027, 5028}) {
    auto& boss = Monster(id, {-4.5f, 0, -8});
    Hero().SetPosition({-5.1f, 0, -8.6f});
    JoyData stick;
    stick.name = "MoveJoy", stick.action = "Run", stick.length = 60;
    stick.UpdateDirectionByAngle(45);
    for (int i = 0; i < 60; ++i) ScrollCircle::On_JoyTouching(stick), Frames(1);
    ScrollCircle::On_JoyTouchEnd(stick);
    EXPECT_GT((Hero().position() - boss.position()).Length(), boss.mHitCtrl->GetCollidersSize() + 0.32f) << id;
    Clear();
  }
}

}  // namespace
