// What runs once a frame: dispatcher, action queues, clocks, timers.
#include "core/action.h"
#include "core/clocks.h"
#include "core/run_doors.h"
#include "core/sequence_pool.h"
#include "core/timer.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scene.h"

namespace Vyx::Util {
namespace {

// Answers the battle's questions from two flags, so a test can pause or leave the battle between
// frames. Callbacks append to one string, which then shows both what ran and in which order.
struct Frames : testing::Test, core::Answers<core::BattleState> {
  bool InGame() const override { return inGame; }
  bool Paused() const override { return paused; }
  // Changes the answer and the engine's time scale together, since some code asks whether the
  // battle is paused and other code only sees time stand still.
  void Pause(bool pause) {
    paused = pause;
    engine::Clock::Get().SetTimeScale(pause ? 0 : 1);
  }
  void Run(float seconds) {
    // The added half rounds to the nearest whole frame at sixty a second, so 0.7 s gives 42 frames
    // even if the float product falls just short of it.
    for (int frames = int(seconds * 60 + 0.5f); frames-- > 0;) engine.Frame();
  }
  std::string Frame() {
    story.clear();
    engine.Frame();
    return story;
  }
  std::function<void()> Tell(const char* text) {
    // Keeps the pointer and not the text, so callers pass literals.
    return [this, text] { story += text; };
  }

  engine::Engine engine{{}};
  std::string story;
  bool inGame = true, paused = false;
};

TEST_F(Frames, DispatcherKeepsItsOrderAndStopsWhilePaused) {
  // Held in a variable because removal has to name the step that was added. It is added twice and
  // runs twice, and one removal takes out one of the two.
  Updater::Step once = [this](float) { story += "scaled "; };
  Updater::AddFixedUpdate([this] { story += "fixed "; });
  Updater::AddLateUpdate([this] { story += "late"; });
  Updater::AddUpdateUI([this](float) { story += "ui "; });
  Updater::AddUpdate(once);
  Updater::AddUpdate(once);
  // The true keeps this step running during a pause; it also puts it ahead of the scaled steps
  // although it is added last.
  Updater::AddUpdate([this](float) { story += "always "; }, true);
  EXPECT_EQ(Frame(), "fixed always scaled scaled ui late");
  Updater::RemoveUpdate(once);
  EXPECT_EQ(Frame(), "fixed always scaled ui late");
  Pause(true);
  EXPECT_EQ(Frame(), "always ");
  Pause(false);

  // One that pauses the game stops the later lists of the same frame.
  Updater::AddUpdate([this](float) { paused = true; }, true);
  // The new step runs after the other unscaled one and sets only the flag. Fixed and always have
  // already been told by then, while the scaled, ui and late lists find the battle paused.
  EXPECT_EQ(Frame(), "fixed always ");
}

TEST_F(Frames, TheDispatcherEndsWithEverySubscription) {
  Updater::Step step = [this](float) { story += "old "; };
  Updater::RemoveUpdate(step);
  EXPECT_FALSE(Updater::Existing()) << "removing makes no dispatcher";
  Updater::AddUpdate(step);
  // Ends the dispatcher from inside one of its own steps. Unscaled steps come first, so the scaled
  // one must not be reached any more and the frame stays silent.
  Updater::AddUpdate([](float) { Updater::UpdaterDeinit(); }, true);
  EXPECT_EQ(Frame(), "");
  Updater::AddUpdate([this](float) { story += "new "; });
  // What this frame tells is left open; only the one after it is compared.
  Frame();
  EXPECT_EQ(Frame(), "new ");
}

TEST_F(Frames, QueueRunsOneActionAFrame) {
  ActionBasic queue;
  queue.Init();
  queue.AddActionWaitDelegate(0, Tell("a"));
  queue.AddActionDelegate(Tell("b"));
  // Even a wait of 0 takes its turn: the first frame tells nothing, then each action gets a frame
  // of its own.
  for (const char* called : {"", "a", "b", ""}) EXPECT_EQ(Frame(), called);

  queue.AddActionWaitDelegate(0.5f, Tell("c"));
  story.clear();
  // Of the 0.5 s wait 0.4 s pass here; the paused second must add nothing, and the last 0.2 s
  // complete it.
  Run(0.4f);
  Pause(true);
  Run(1);
  EXPECT_EQ(story, "") << "waits stand still while paused";
  Pause(false);
  Run(0.2f);
  EXPECT_EQ(story, "c");
}

TEST_F(Frames, QueueMayEndInsideItsOwnAction) {
  auto queue = engine::MakeOwn<ActionBasic>();
  queue->Init();
  // Destroys the queue while it is still running this very callback, so the queue must not touch
  // its own members afterwards or go on to the second action.
  queue->AddActionDelegate([&] { queue.reset(); });
  queue->AddActionDelegate(Tell("never"));
  Run(0.1f);
  EXPECT_EQ(story, "");
}

TEST_F(Frames, ConditionsStopHoldAndEndActions) {
  struct Told : ActionBase {
    std::string& story;
    explicit Told(std::string& story) : story(story) {}
    void OnInit() override { story += "init "; }
    void OnUpdate() override { story += "step "; }
    void OnForceEnd() override { story += "forced "; }
    void OnEnd() override { story += "end "; }
  };
  Told refused(story);
  // A refusal does not suppress OnInit: the action is begun and ended with no step between.
  refused.ConditionBase = [] { return false; };
  refused.Init();
  refused.Update();
  EXPECT_EQ(story, "init end ");
  refused.Init();
  EXPECT_EQ(story, "init end ") << "not again in the frame in which it ended";
  // Moves on by one frame, without which the next Init would be ignored.
  EXPECT_EQ(Frame(), "");
  refused.ConditionBase = nullptr;
  bool hold = true, over = false;
  // The two conditions work in opposite ways: false from ConditionContinue skips the step but
  // keeps the action alive, while true from ConditionUpdate ends it. The closing ForceEnd adds
  // nothing, as the action is over by then.
  refused.ConditionContinue = [&] { return !hold; };
  refused.ConditionUpdate = [&] { return over; };
  refused.Init();
  refused.Update();
  EXPECT_EQ(story, "init ");
  hold = false;
  refused.Update();
  over = true;
  refused.Update();
  refused.ForceEnd();
  EXPECT_EQ(story, "init step end ");
}

TEST_F(Frames, ParallelGroupEndsWithItsLastChild) {
  auto group = std::make_shared<ActionParallel>();
  group->Add(std::make_shared<ActionWait>(0.2f));
  group->Add(std::make_shared<ActionWait>(0.7f));
  ActionBasic queue;
  queue.Init();
  for (int round = 0; round < 2; ++round) {  // a script that ran its group again once hung there
    // The waits run side by side: at 0.6 s the shorter is over and the longer still holds the
    // group, and by 0.8 s both are done. One after the other they would need 0.9 s. Queuing the
    // same group again requires its children to start afresh.
    queue.AddAction(group);
    Run(0.6f);
    EXPECT_EQ(queue.GetActionCount(), 1u) << round << ": a child counts once";
    Run(0.2f);
    EXPECT_EQ(queue.GetActionCount(), 0u) << round;
  }
}

TEST_F(Frames, EntityQueueCountsItsOwnTime) {
  float ownTime = 0;
  ActionBattle queue;
  // The queue takes its time from this function and not from the engine, so two seconds of frames
  // count for nothing until ownTime reaches 1.
  queue.Init([&] { return ownTime; });
  queue.AddActionWaitDelegate(1, Tell("awake"));
  Run(2);
  EXPECT_EQ(story, "");
  ownTime = 1;
  Run(0.1f);
  EXPECT_EQ(story, "awake");
}

TEST_F(Frames, ClocksCarryTheRemainderAndRepeatsMayBeginAtOnce) {
  int64_t clock = TimeClock::Register(0.5f, Tell("c"));
  EXPECT_EQ(clock, 1);
  int repeat = TimeRegister::Register(1, Tell("r"), true);
  int late = TimeRegister::Register(1, Tell("l"), false, 1);
  Frame();
  EXPECT_EQ(Frame(), "") << "the repeat called in the first frame";
  story.clear();
  Run(2.1f);
  // Within these 2.1 s the clock is due at about 0.5, 1, 1.5 and 2 s and the repeat at 1 and 2 s.
  // The late one first waits its extra second, which leaves room for a single call.
  EXPECT_EQ(std::count(story.begin(), story.end(), 'c'), 4);
  EXPECT_EQ(std::count(story.begin(), story.end(), 'r'), 2);
  EXPECT_EQ(std::count(story.begin(), story.end(), 'l'), 1);
  TimeClock::Clear();
  TimeRegister::UnRegister(repeat);
  TimeRegister::UnRegister(late);
  story.clear();
  Run(2);
  EXPECT_EQ(story, "");
  // The id is captured by reference because it is assigned only after Register has returned; the
  // callback reads it later, when it ends its own clock.
  clock = TimeClock::Register(0.1f, [&] {
    story += "x";
    TimeClock::Unregister(clock);
  });
  // Clear also starts the numbering again at 1.
  EXPECT_EQ(clock, 1);
  Run(1);
  EXPECT_EQ(story, "x");
}

TEST_F(Frames, SequencesEndWithTheirPool) {
  {
    SequencePool pool;
    pool.Get().Wait(0.1f).Call(Tell("a"));
    pool.Get().Wait(0.3f).Call(Tell("never"));
    Run(0.2f);
    // Cancels the 0.3 s sequence but leaves the pool usable. The sequence begun next is ended by
    // the pool's destruction at the closing brace, before its 0.1 s have passed.
    pool.Clear();
    pool.Get().Wait(0.1f).Call(Tell("never"));
  }
  Run(0.5f);
  EXPECT_EQ(story, "a");
}

TEST_F(Frames, TimersFireInOrderAndCatchUp) {
  std::vector<float> lateness;
  TimerUI::Register(
      "slow", 1, [&](float late) { lateness.push_back(late); }, 0);
  EXPECT_EQ(TimerUI::Register(0.3f, Tell("second ")), 1u);
  // Registered later but due sooner, so it must be called first: order follows the due time, not
  // the number.
  EXPECT_EQ(TimerUI::Register(0.2f, Tell("first ")), 2u);
  Run(0.5f);
  EXPECT_EQ(story, "first second ");
  // Jumps from 0.5 s to 4.5 s, which makes the calls for seconds 1 to 4 due in a single frame.
  // They come about 3.5, 2.5, 1.5 and 0.5 s late, so the first and last differ by 3.
  engine::Clock::Get().Advance(4);
  engine.Frame();
  ASSERT_EQ(lateness.size(), 4u);
  EXPECT_NEAR(lateness[0] - lateness[3], 3, 1e-4);
  EXPECT_TRUE(TimerUI::Unregister("slow"));
  EXPECT_FALSE(TimerUI::Unregister("slow"));
  EXPECT_EQ(TimerUI::GetTimers(), 0u);
}

TEST_F(Frames, TimersAreReplacedByKeyAndMayEndThemselves) {
  // The last callback is told when the timer is displaced. Registering the same key again does
  // that at once, so the old action is never reached.
  TimerUI::Register("key", 1, Tell("old "), 1, Tell("canceled "));
  TimerUI::Register("key", 0.1f, 0, Tell("new "), 3);  // no interval: it once never left its step
  engine.Frame();
  EXPECT_EQ(story, "canceled ");
  Run(0.2f);
  EXPECT_EQ(story, "canceled new new new ");
  story.clear();
  TimerUI::Register(
      "key", 0.1f,
      [&] {
        story += "once ";
        TimerUI::Unregister("key");
      },
      0);
  // Both unnamed timers fall due in the same frame, between 0.15 and 0.167 s. The first one's
  // Unregister must therefore also stop a timer whose turn comes later in the step already under
  // way.
  TimerUI::Register(0.151f, [&] { TimerUI::Unregister(); });
  TimerUI::Register(0.152f, Tell("never "));
  Run(1);
  EXPECT_EQ(story, "once ");
}

TEST_F(Frames, BattleTimersWaitForTheBattle) {
  inGame = false;
  Timer::Register(0.1f, Tell("battle "));
  // Long enough for the 0.1 s timer, yet nothing may be called while InGame answers false.
  Run(0.5f);
  EXPECT_EQ(story, "");
  inGame = true;
  Run(0.1f);
  EXPECT_EQ(story, "battle ");
}

TEST(KeyedPriorityQueue, KeepsItsOrderThroughRemovals) {
  Collections::KeyedPriorityQueue<int, int, int> queue;
  std::string heads;
  queue.onHeadChanged.Add(
      [&](const int& before, const int& now) { heads += std::to_string(before) + ">" + std::to_string(now) + " "; });
  for (int key : {5, 3, 8, 1, 9, 2, 7, 4, 6}) queue.Enqueue(key, key * 10, key);
  // Each pair is the old and new head's value, with 0 as the int default before there was a head.
  // Of the nine keys only 5, 3 and 1 came to the front.
  EXPECT_EQ(heads, "0>50 50>30 30>10 ");
  EXPECT_THROW(queue.Enqueue(5, 0, 0), std::invalid_argument);
  EXPECT_TRUE(queue.RemoveFromQueue(1));
  // Taken from behind the head, so it must restore the order without announcing a change; only the
  // removal of 1 adds 10>20.
  EXPECT_TRUE(queue.RemoveFromQueue(8));
  EXPECT_FALSE(queue.RemoveFromQueue(8));
  EXPECT_EQ(heads, "0>50 50>30 30>10 10>20 ");
  EXPECT_EQ(queue.Find(7)->value, 70);
  std::vector<int> order;
  while (queue.Count()) order.push_back(queue.Dequeue().key);
  EXPECT_EQ(order, (std::vector<int>{2, 3, 4, 5, 6, 7, 9}));
  EXPECT_THROW(queue.Dequeue(), std::logic_error);
  // Key 8 was removed earlier, so it must be accepted again and not be taken for a duplicate.
  queue.Enqueue(8, 1, 1);
  EXPECT_EQ(queue.Peek().key, 8);
}

TEST(TimeClass, CallsWhatIsDueLastAddedFirst) {
  std::string story;
  TimeClass calls;
  TimeClass::Call a = [&] { story += "a"; }, b = [&] { story += "b"; }, each = [&] { story += "."; };
  calls.StartCallBack(0, 1, a);
  calls.StartCallBack(0, b);
  calls.StartPerFrame(each);
  calls.StartPerFrame(each);
  calls.UpdateTimeClass(0.5f);
  // Only b is due at this update, while a still waits. The per-frame call was added twice but
  // tells one dot, so it is held once.
  EXPECT_EQ(story, "b.");
  EXPECT_FALSE(calls.IsCallBackOver(a));
  calls.StartCallBack(0, 0, b);
  calls.UpdateTimeClass(1);
  EXPECT_EQ(story, "b.ba.");
}

TEST(KeySpeedAnimation, RunsThroughItsPhases) {
  std::vector<float> speeds;
  KeySpeedAnimation animation({{0, 10, 1}, {10, 0, 2}}, [&](int, float speed, float) { speeds.push_back(speed); });
  // A phase is a start speed, an end speed and its seconds; its length is the mean speed times the
  // time, so 5 * 1 + 5 * 2 makes 15.
  EXPECT_EQ(animation.GetTotalLength(), 15);
  int steps = 0;
  while (!animation.Update(0.5f)) ++steps;
  EXPECT_EQ(steps, 6);
  // Six updates of 0.5 s return false but only four tell a speed: those that land on the end of a
  // phase, at 1 s and at 3 s, tell none.
  EXPECT_EQ(speeds, (std::vector<float>{5, 7.5f, 5, 2.5f}));
}

}  // namespace
}  // namespace Vyx::Util
