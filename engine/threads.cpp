/*
 * Brings work to the main thread and keeps background threads going. Posted functions and timers
 * gather in two lists under one mutex; Run takes out what is ready under that lock and calls it
 * once the lock is released. A worker and its thread share one block of state, whose flags decide
 * under its own mutex when to pass, wait and end.
 */
#include "engine/threads.h"

#include <pthread.h>
#include <signal.h>

#include <algorithm>
#include <atomic>

#include "engine/clock.h"
#include "engine/log.h"

namespace engine {

struct MainQueue::Timer::Entry {
  double due = 0;  // in real time
  std::function<void()> work;
  std::atomic<bool> cancelled = false;
};

void MainQueue::Timer::Cancel() {
  if (entry_) entry_->cancelled = true;
}

void MainQueue::Post(std::function<void()> work) {
  std::lock_guard lock(mutex_);
  posted_.push_back(std::move(work));
}

MainQueue::Timer MainQueue::After(std::chrono::milliseconds delay, std::function<void()> work) {
  Timer timer;
  timer.entry_ = std::make_shared<Timer::Entry>();
  // In seconds: a delay of 250 ms adds 0.25.
  timer.entry_->due = Clock::Get().RealTime() + std::chrono::duration<double>(delay).count();
  timer.entry_->work = std::move(work);
  std::lock_guard lock(mutex_);
  timers_.push_back(timer.entry_);
  return timer;
}

void MainQueue::Run() {
  betweenFrames();
  std::vector<std::function<void()>> work;
  std::vector<std::shared_ptr<Timer::Entry>> due;
  {
    std::lock_guard lock(mutex_);
    // The swap leaves posted_ empty, and the calls come after the lock is released: work may
    // itself call Post or After without a deadlock.
    work.swap(posted_);
    auto over = [](auto& timer) { return timer->cancelled || timer->due <= Clock::Get().RealTime(); };
    // Parting the list takes memory: not in every frame.
    if (std::any_of(timers_.begin(), timers_.end(), over)) {
      auto rest = std::stable_partition(timers_.begin(), timers_.end(), over);
      due.assign(timers_.begin(), rest);
      timers_.erase(timers_.begin(), rest);
    }
  }
  for (auto& one : work) Guarded("posted work", one);
  std::stable_sort(due.begin(), due.end(), [](auto& a, auto& b) { return a->due < b->due; });
  for (auto& timer : due) {
    // Asked again, since posted work or an earlier timer of this same Run may have cancelled it.
    if (!timer->cancelled) Guarded("timer", timer->work);
  }
}

// Outlives the Worker when its thread has to be left alone.
struct Worker::Shared {
  std::mutex mutex;
  std::condition_variable changed;
  bool awake = true, ending = false, ended = false;
  std::chrono::milliseconds pause;
  std::function<bool()> pass;

  void Run() {
    // A peer that hangs up in the middle of a write is an error to handle, not the end of the program.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    std::unique_lock lock(mutex);
    while (awake || !ending) {
      if (!awake) changed.wait_for(lock, pause, [&] { return awake; });
      // Cleared before the pass, so a Wake that comes during it sets the flag again and brings
      // another pass.
      awake = false;
      lock.unlock();
      bool more = false;
      Guarded("worker", [&] { more = pass(); });
      lock.lock();
      // A plain assignment would lose a Wake that came during the pass.
      awake |= more;
    }
    ended = true;
    changed.notify_all();
  }
};

Worker::Worker(std::string name, std::chrono::milliseconds pause, std::function<bool()> pass)
    : shared_(std::make_shared<Shared>()) {
  shared_->pause = pause;
  shared_->pass = std::move(pass);
  thread_ = std::thread([shared = shared_] { shared->Run(); });
  // Linux takes 15 characters and the closing zero; a longer name would be refused whole.
  pthread_setname_np(thread_.native_handle(), name.substr(0, 15).c_str());  // as debuggers show it
}

Worker::~Worker() { Join(std::chrono::hours(24)); }

void Worker::Wake() {
  std::lock_guard lock(shared_->mutex);
  shared_->awake = true;
  shared_->changed.notify_all();
}

bool Worker::Finish(std::chrono::milliseconds limit) {
  std::unique_lock lock(shared_->mutex);
  // awake ends the wait and forces one last pass; ending lets the loop stop once a pass has
  // nothing more to do.
  shared_->awake = shared_->ending = true;
  shared_->changed.notify_all();
  return shared_->changed.wait_for(lock, limit, [&] { return shared_->ended; });
}

bool Worker::Join(std::chrono::milliseconds limit) {
  if (!thread_.joinable()) return true;
  bool ended = Finish(limit);
  if (ended) {
    thread_.join();
  } else {
    thread_.detach();
  }
  return ended;
}

}  // namespace engine
