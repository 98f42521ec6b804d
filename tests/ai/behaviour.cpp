// How lists run: in what frame what begins, what a stun does, how a list is made anew.
#include "ai/scripts/deeds.h"
#include "tests/ai/arena.h"

using namespace ai;

namespace {

// Plays small scripts on a live monster and checks in which frame each step acts, or who is in the
// room afterwards. Run gives the script to an AIBase of its own, plays the game frame by frame and
// returns the log, to which Say steps add their word and the current frame. The first Run of a
// test makes the monster and later ones keep it, so what a test changes on it stays, while mind
// and log begin afresh. The splitting test needs no script and kills monsters directly.
struct Behaviour : Arena {
  // What a script did, with the frame in which it did it.
  std::string log;
  // Read when a step runs, not when it is built. Run raises it before it plays a frame, so the
  // first one logs as 1.
  int frame = 0;
  Step Say(std::string word) {
    return Do([this, word](AIBase&) { log += word + std::to_string(frame) + " "; });
  }
  EntityCallBase* monster = nullptr;
  engine::Own<AIBase> mind;
  std::string Run(const Script& script, int frames, std::function<void(int)> each = {}) {
    if (!monster) monster = &Monster(3016);
    mind = engine::MakeOwn<AIBase>(script);
    log.clear();
    frame = 0;
    mind->Init(*monster);
    for (frame = 1; frame <= frames; ++frame) {
      Frames(1);
      // Called after the frame was played: what it changes in call 20 is first felt in frame 21.
      if (each) each(frame);
    }
    mind->DeInit();
    return log;
  }
};

// A sequence takes a frame to close, so c3 is followed by d5; a list made anew takes one to be
// made, so b3 is followed by a5. GetCanCall(1) serves as a condition that does not hold.
TEST_F(Behaviour, EachStepBeginsInTheFrameAfterTheLast) {
  struct {
    const char* what;
    Step tree;
    const char* log;
  } cases[] = {
      {"a list of one begins again in the next frame", Say("a"), "a1 a2 a3 a4 a5 a6 a7 a8 "},
      {"a sequence ends in the frame after its last step",
       {Seq(Say("a"), Say("b"), Say("c")), Say("d")},
       "a1 b2 c3 d5 a6 b7 c8 "},
      {"a choice ends with its branch", {Choose(GetIsAlive, Say("a"), Say("b")), Say("c")}, "a1 c2 a3 c4 a5 c6 a7 c8 "},
      {"one without that branch ends at once", {Choose(GetCanCall(1), Say("a")), Say("c")}, "c2 c4 c6 c8 "},
      {"the first whose condition holds", First({Say("a").If(GetCanCall(1)), Seq(Say("b"), Say("c")), Say("d")}),
       "b1 c2 b4 c5 b7 c8 "},
      {"a deed is done before its condition is asked",
       {Say("a").If(GetCanCall(1)), Say("b")},
       "a1 b2 a3 b4 a5 b6 a7 b8 "},
      {"a sequence whose condition does not hold does nothing",
       {Seq(Say("a")).If(GetCanCall(1)), Say("b")},
       "b2 b4 b6 b8 "},
      {"side by side", Par({Seq(Say("a"), Say("b")), Say("c")}), "a1 c1 b2 a4 c4 b5 a7 c7 b8 "},
      {"so often", {Times(2, {Say("a"), Say("b")})}, "a1 b2 a3 b4 a5 b6 a7 b8 "},
      {"made anew, it begins with its first step", Anew({FirstTime(Say("x")), Say("a"), Say("b")}),
       "x1 a2 b3 a5 b6 a8 "},
      {"a list that is empty for now is asked for in each frame",
       Anew(When([this](AIBase&) { return frame > 4; }, Say("a"))), "a6 a8 "},
  };
  for (auto& one : cases) EXPECT_EQ(Run({.tree = one.tree, .once = {AtOnce}}, 8), one.log) << one.what;
}

TEST_F(Behaviour, DrawsDecideOnlyWhenTheyAreMade) {
  std::deque<int64_t> draws{0, 9, 10, 19};
  // The upper bound is ignored, so the numbers must fit the weights: with 10 and 10, draws of 0
  // and 9 fall to a, 10 and 19 to b.
  engine::Random::Get().scriptedLong = [&](int64_t min, int64_t) {  // these, again and again
    int64_t drawn = min + draws.front();
    draws.push_back(draws.front());
    return draws.pop_front(), drawn;
  };
  EXPECT_EQ(Run({.tree = Rand({{10, Say("a")}, {10, Say("b")}}), .once = {AtOnce}}, 4), "a1 a2 b3 b4 ");
  draws = {0, 0, 1};
  EXPECT_EQ(Run({.tree = Anew(Draw(1, {{1, 0, Say("a")}, {1, 0, Say("b")}})), .once = {AtOnce}}, 6), "a1 b3 a5 ")
      << "none comes twice in a row";
  // It holds draws by reference and must be gone before draws is.
  engine::Random::Get().scriptedLong = nullptr;
}

TEST_F(Behaviour, WaitsBeforeItBeginsAndStandsStillWhileStunned) {
  EXPECT_TRUE(Run({.tree = Say("a")}, 29).empty()) << "half a second at least";
  EXPECT_TRUE(Run({.tree = Say("a")}, 45).starts_with("a")) << "0.7 at most";
  // Stays set for the Runs below, whose scripts begin with AtOnce or expect the shorter wait. At
  // 60 frames a second 0.3 seconds are 18 frames.
  monster->bCall = true;
  std::string summoned = Run({.tree = Say("a")}, 30);
  EXPECT_TRUE(summoned.starts_with("a18 ") || summoned.starts_with("a19 ")) << "0.3 seconds: " << summoned;
  auto stun = [&](int begins, int ends) {
    return [=, this](int now) {
      if (now == begins) monster->m_EntityData->UpdateDizzy(1);
      if (now == ends) monster->m_EntityData->UpdateDizzy(-1);
    };
  };
  // 500 ms are 30 frames, so the wait runs out during the stun, which covers frames 21 to 50. It
  // ends in 51, and a follows in 52.
  EXPECT_EQ(Run({.tree = {Wait(500), Say("a")}, .once = {AtOnce}}, 60, stun(20, 50)), "a52 ")
      << "a wait that is over meanwhile ends in the first frame after it";
  // 2000 ms would outlast all 40 frames, so a can come in 31 only because the stun ended the move.
  EXPECT_EQ(Run({.tree = {Move<1002>(2000, -1), Say("a")}, .once = {AtOnce}}, 40, stun(20, 30)), "a31 ")
      << "a step that moves it is over";
}

TEST_F(Behaviour, SummonsStayWithinTheirLimits) {
  auto count = [](int id) {
    int found = 0;
    for (auto& one : All().GetEntities()) found += one && one->ClassID == id;
    return found;
  };
  // The condition sits on a sequence because that one is asked before anything in it is done.
  Script script{.tree = Seq(Call(3002)).If(GetCanCall(3002)), .once = {AtOnce, Limits(3002, 3, 2, 2, 3)}};
  Run(script, 300, [&](int frame) {
    EXPECT_TRUE(frame != 60 || count(3002) == 2) << "two at once";
    EXPECT_TRUE(frame != 140 || count(3002) == 3) << "but no more than three";
    if (frame != 150) return;
    for (auto& one : All().GetEntities()) {
      if (!one || one->ClassID != 3002) continue;
      one->ChangeHP(nullptr, -1'000'000);
      // Leaves the loop after one death, and tells mind of it so that another may be called.
      return mind->RemoveCall(3002, {});
    }
  });
  EXPECT_EQ(count(3002), 3) << "another one for the one that died";
}

TEST_F(Behaviour, WhatSplitsLeavesPartsBehind) {
  auto kill = [&](int id) {
    // A copy, so that deaths and the parts they leave cannot disturb the loop.
    auto all = All().GetEntities();
    for (auto& one : all) {
      if (one && one->ClassID == id) one->ChangeHP(nullptr, -1'000'000);
    }
    Frames(2);
    std::map<int, int> left;
    for (auto& one : All().GetEntities()) {
      if (one && !one->GetIsDead()) ++left[one->ClassID];
    }
    return left;
  };
  using Left = std::map<int, int>;
  Monster(3008);
  EXPECT_EQ(kill(3008), (Left{{3009, 2}}));
  EXPECT_EQ(kill(3009), (Left{{3010, 4}}));
  EXPECT_EQ(kill(3010), Left());
}

}  // namespace
