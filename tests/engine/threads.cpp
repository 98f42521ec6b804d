/*
 * Exercises work that crosses threads. Callbacks posted to a main queue from several threads, or
 * set on timers, run inside Run on the thread that calls it. A worker repeats a pass on its own
 * thread, is woken early by Wake and is asked to end by Join, which reports whether it did so in
 * time.
 */
#include "engine/threads.h"

#include <atomic>
#include <future>

#include "engine/clock.h"

namespace engine {
namespace {

using std::chrono::milliseconds;

TEST(MainQueue, RunsInOrderAndLeavesWhatIsPostedMeanwhileForTheNextFrame) {
  MainQueue queue;
  std::string ran;
  queue.Post([&] {
    ran += "a";
    queue.Post([&] { ran += "c"; });
  });
  queue.Post([&] { ran += "b"; });
  queue.Run();
  EXPECT_EQ(ran, "ab");
  queue.Run();
  EXPECT_EQ(ran, "abc");
}

TEST(MainQueue, TakesWorkFromManyThreadsAtOnce) {
  MainQueue queue;
  std::vector<int> seen(4, 0);
  bool inOrder = true;
  std::vector<std::thread> threads;
  for (int t = 0; t < 4; ++t) {
    threads.emplace_back([&, t] {
      for (int i = 0; i < 500; ++i) {
        queue.Post([&, t, i] {
          // Needs no lock, since callbacks run on the thread that calls Run. Thread t posts 0, 1,
          // 2 and so on, so seen[t] must equal i each time.
          inOrder &= seen[t] == i;
          ++seen[t];
        });
      }
    });
  }
  for (int i = 0; i < 20; ++i) queue.Run();
  for (auto& thread : threads) thread.join();
  // The loop may have ended before the posting did; after the joins this Run takes the rest.
  queue.Run();
  EXPECT_TRUE(inOrder);
  EXPECT_EQ(seen, std::vector<int>(4, 500));
}

TEST(MainQueue, TimersFollowRealTimeAndCanBeCancelledToTheLast) {
  Clock clock;
  double now = 10;
  clock.realTime = [&] { return now; };
  clock.SetTimeScale(0);
  MainQueue queue;
  std::string ran;
  MainQueue::Timer last;
  queue.After(milliseconds(300), [&] { ran += "c"; });
  queue.After(milliseconds(100), [&] {
    ran += "a";
    last.Cancel();  // due in this same frame
  });
  // The first callback holds last by reference, so assigning it here is early enough.
  last = queue.After(milliseconds(200), [&] { ran += "b"; });
  queue.Run();
  EXPECT_EQ(ran, "");
  now = 10.25;
  queue.Run();
  EXPECT_EQ(ran, "a");
  now = 10.31;
  queue.Run();
  queue.Run();
  EXPECT_EQ(ran, "ac");
}

TEST(Worker, WorksWhenWokenAndFinishesWhatIsLeftBeforeItEnds) {
  std::atomic<int> left = 0, passes = 0;
  std::promise<void> started;
  Worker worker("saver", std::chrono::minutes(5), [&] {
    if (++passes == 1) started.set_value();
    if (left > 0) --left;
    return left > 0;
  });
  started.get_future().wait();
  left = 3;
  worker.Wake();
  while (left > 0) std::this_thread::yield();
  // Nobody wakes the worker for these five, so Join must bring on the passes.
  left = 5;
  EXPECT_TRUE(worker.Join(std::chrono::seconds(20)));
  EXPECT_EQ(left, 0);
  EXPECT_GE(passes, 8);  // the first pass may have taken one of the three already
}

TEST(Worker, IsLeftAloneWhenItDoesNotEndInTime) {
  struct Stuck {
    std::promise<void> gate, ended;
    std::atomic<int> passes = 0;
  };
  // The callback shares ownership, because its thread outlives the Worker object and this block.
  auto stuck = std::make_shared<Stuck>();
  {
    Worker worker("stuck", milliseconds(1), [stuck] {
      if (++stuck->passes == 1) stuck->gate.get_future().wait();
      if (stuck->passes == 2) stuck->ended.set_value();  // the last one, asked for by Join
      return false;
    });
    while (stuck->passes == 0) std::this_thread::yield();
    EXPECT_FALSE(worker.Join(milliseconds(20)));
  }
  stuck->gate.set_value();
  stuck->ended.get_future().wait();
}

}  // namespace
}  // namespace engine
