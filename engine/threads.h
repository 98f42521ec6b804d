// Work from other threads, work for later, and threads that work in the background.
// Objects, components and everything that refers to them belong to the main thread: others only post.
#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "engine/callback.h"
#include "engine/service.h"

namespace engine {

// What is posted runs on the main thread in the first step of the next frame, in the order of posting. What that work
// posts itself waits for the frame after.
class MainQueue : public Service<MainQueue> {
 public:
  // Called before anything else in a frame: whatever the frames before it began is whole. Main thread only.
  CallbackList<void()> betweenFrames;

  void Post(std::function<void()> work);  // from any thread

  // Cancels what After has promised. Letting go of it cancels nothing.
  class Timer {
   public:
    void Cancel();  // from any thread; on the main thread nothing runs after it

   private:
    friend class MainQueue;
    struct Entry;
    std::shared_ptr<Entry> entry_;
  };
  // Posts once after this much real time, however the game's clocks run. From any thread.
  Timer After(std::chrono::milliseconds delay, std::function<void()> work);

  void Run();  // once a frame

 private:
  std::mutex mutex_;
  std::vector<std::function<void()>> posted_;
  std::vector<std::shared_ptr<Timer::Entry>> timers_;
};

// A thread that does its work at once, after every Wake, and after each pause.
class Worker {
 public:
  // `pass` answers whether there is more to do: it is then called again without a pause.
  Worker(std::string name, std::chrono::milliseconds pause, std::function<bool()> pass);
  ~Worker();  // as Join, without a limit

  void Wake();  // from any thread
  // Does what is left to do and ends. False when that takes longer than the limit.
  bool Finish(std::chrono::milliseconds limit);
  // The same. One that takes longer is left alone and must find what it uses until the process ends.
  bool Join(std::chrono::milliseconds limit);

 private:
  struct Shared;
  std::shared_ptr<Shared> shared_;
  std::thread thread_;
};

}  // namespace engine
