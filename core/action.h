// Timed action queues. Only the first action of a queue runs; when it has ended it is removed, and the next one starts
// in the frame after.
//
//   ActionBasic queue;
//   queue.Init();
//   queue.AddActionWaitDelegate(0.5f, [this] { Shoot(); });
//
// Waits, weapons and behaviour scripts are made of the same actions.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/updater.h"

// One step of work: started, stepped once a frame, ended.
class ActionBase {
 public:
  using Condition = std::function<bool()>;

  virtual ~ActionBase() = default;

  Condition ConditionBase, ConditionBase1;  // false: ends right after its start
  Condition ConditionUpdate;                // true: ends at the next step
  Condition ConditionContinue;              // false: is not stepped in this frame

  void Init();  // starts it, also again after an earlier frame; nothing while it runs
  void Update();
  void ForceEnd();
  void End();
  void Reset() { isEnd_ = isInit_ = false; }  // as if it had never run; no hook is called
  bool IsEnd() const { return isEnd_; }

 protected:
  virtual void OnInit() {}
  virtual void OnUpdate() {}
  virtual void OnForceEnd() {}  // before OnEnd, when it did not end by itself
  virtual void OnEnd() {}
  virtual void OnEnd1() {}
  bool HasEndedBefore() const { return endFrame_ >= 0; }

 private:
  int64_t endFrame_ = -1;
  bool isEnd_ = false;
  bool isInit_ = false;
};

// Waits on the given clock, at least for the rest of the frame.
class ActionWait : public ActionBase {
 public:
  using Clock = engine::Callback<float()>;
  explicit ActionWait(float seconds, Clock clock = &Vyx::Util::Updater::AliveTime)
      : waitTime_(seconds), clock_(std::move(clock)) {}

 protected:
  void OnInit() override { startTime_ = clock_(); }
  void OnUpdate() override {
    if (waitTime_ <= clock_() - startTime_) End();
  }

 private:
  float startTime_ = 0, waitTime_;
  Clock clock_;
};

class ActionDelegate : public ActionBase {
 public:
  explicit ActionDelegate(std::function<void()> action) : action_(std::move(action)) {}

 protected:
  void OnInit() override;

 private:
  std::function<void()> action_;
};

// Runs its children side by side and ends with the last of them. One that had ended before the group first started is
// not waited for and never counted, so such a group ends only by force.
class ActionParallel : public ActionBase {
 public:
  void Add(std::shared_ptr<ActionBase> action) { list_.push_back(std::move(action)); }

 protected:
  void OnInit() override;
  void OnUpdate() override;
  void OnForceEnd() override;

 private:
  std::vector<std::shared_ptr<ActionBase>> list_;
  size_t endCount_ = 0;
};

// Shows or hides the mask that blocks input; every show needs its hide.
class ActionShowMaskUI : public ActionBase {
 public:
  explicit ActionShowMaskUI(bool show) : show_(show) {}

 protected:
  void OnInit() override;

 private:
  bool show_;
};

class ActionBasic : public engine::Live {
 public:
  ~ActionBasic() override;

  // Begins to run, with `ignoreTimeScale` also while the game is paused. The end of a battle stops every queue: one
  // that is to go on is started again.
  void Init(bool ignoreTimeScale = false);
  void DeInit();       // clears it and stops
  void ActionClear();  // drops all actions without ending them

  void AddAction(std::shared_ptr<ActionBase> action) { actionList.push_back(std::move(action)); }
  void AddActionWait(float seconds) { AddAction(std::make_shared<ActionWait>(seconds, clock)); }
  void AddActionIgnoreWait(float seconds);  // in real frames, pauses included
  void AddActionDelegate(std::function<void()> action);
  void AddActionWaitDelegate(float seconds, std::function<void()> action);
  void AddActionIgnoreWaitDelegate(float seconds, std::function<void()> action);
  size_t GetActionCount() const { return actionList.size(); }

 protected:
  virtual void OnInit1() {}
  virtual void OnDeInit() {}
  virtual void OnUpdate(float delta);
  virtual void OnActionClear() {}

  std::vector<std::shared_ptr<ActionBase>> actionList;
  ActionWait::Clock clock = &Vyx::Util::Updater::AliveTime;
};

// A queue whose waits count an entity's own time, which stands still while the entity is stunned.
class ActionBattle : public ActionBasic {
 public:
  void Init(ActionWait::Clock ownTime) {
    clock = std::move(ownTime);
    ActionBasic::Init();
  }
};

// Something that ends by itself some time after it was made; its owner asks.
class ConditionBase {
 public:
  virtual ~ConditionBase() = default;
  virtual bool IsEnd() const { return true; }

 protected:
  float starttime = Vyx::Util::Updater::AliveTime();
};

class ConditionTime : public ConditionBase {
 public:
  explicit ConditionTime(float seconds) : time(seconds) {}
  bool IsEnd() const override { return time <= Vyx::Util::Updater::AliveTime() - starttime; }
  float time;
};
