// Small clocks and repeats on the dispatcher. None of them calls more than once a frame; one that has fallen behind
// catches up call by call. They stand still while the game is paused and end with the battle.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/callback.h"

namespace Vyx::Util {

// Clocks that add up the length of frames.
namespace TimeClock {
int64_t Register(float period, std::function<void()> action);  // the first id is 1, again after Clear
void Unregister(int64_t id);
void Clear();
}  // namespace TimeClock

// Repeats measured on the game's time.
namespace TimeRegister {
// Begins `delaytime` seconds from now; with `firstdo` the first call comes at once then, else one period later.
int Register(float updatetime, std::function<void()> callback, bool firstdo = false, float delaytime = 0);
void UnRegister(int handle);
}  // namespace TimeRegister

}  // namespace Vyx::Util

// Calls for later, driven by their owner with a time of its own.
class TimeClass {
 public:
  using Call = engine::Callback<void()>;

  void StartCallBack(float aliveTime, float delay, Call callback) { waiting_.push_back({aliveTime, delay, callback}); }
  void StartCallBack(float aliveTime, Call callback) { StartCallBack(aliveTime, 0, std::move(callback)); }
  void RemoveCallBack(const Call& callback);
  bool IsCallBackOver(const Call& callback) const;  // it is not waiting

  void StartPerFrame(Call callback);
  void StopPerFrame(const Call& callback);

  void UpdateTimeClass(float aliveTime);  // what is due, last added first; then every call per frame
  void Reset();

 private:
  struct Waiting {
    float start, delay;
    Call callback;
  };
  std::vector<Waiting> waiting_;
  std::vector<Call> perFrame_;
};

// A speed that changes evenly from phase to phase.
class KeySpeedAnimation {
 public:
  struct KeyInfo {
    float spdFrom, spdTo, time;
  };
  using OnUpdate = std::function<void(int phase, float speed, float delta)>;

  KeySpeedAnimation(std::vector<KeyInfo> keyList, OnUpdate onUpdate)
      : keyList_(std::move(keyList)), onUpdate_(std::move(onUpdate)) {}
  bool Update(float delta);  // true when it is over
  void Reset();
  float GetTotalLength() const;  // the way that the whole of it covers

 private:
  std::vector<KeyInfo> keyList_;
  OnUpdate onUpdate_;
  size_t phaseIndex_ = 0;
  float timeCount_ = 0, speed_ = 0;
};
