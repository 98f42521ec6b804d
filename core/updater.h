// The dispatcher: calls, once a frame and in a fixed order, whatever is not itself a scene object: action queues,
// clocks, actors' logic. While the game is paused only what ignores the time scale runs.
//
// It is made by the first subscription and ends with the battle, and with it every subscription: who must run on
// subscribes again.
#pragma once

#include "engine/callback.h"
#include "engine/object.h"

namespace Vyx::Util {

class Updater : public engine::Component {
 public:
  using Step = engine::Callback<void(float delta)>;
  using Plain = engine::Callback<void()>;

  // The clocks of the rules, in seconds. The scaled ones stand still while the game is paused.
  static float AliveTime();
  static float delta();
  static float unscaleAliveTime();
  static float deltaIgnoreTime();

  // In the order of a frame: steps that ignore the time scale, scaled steps, steps of the interface. A callback may be
  // added several times; removing takes off the last one.
  static void AddUpdate(Step callback, bool ignoreTimeScale = false);
  static void RemoveUpdate(const Step& callback);  // wherever it was added
  static void AddUpdateUI(Step callback);
  static void RemoveUpdateUI(const Step& callback);
  static void AddLateUpdate(Plain callback);  // after the steps of all
  static void RemoveLateUpdate(const Plain& callback);
  static void AddFixedUpdate(Plain callback);
  static void RemoveFixedUpdate(const Plain& callback);

  static Updater& GetUpdater();  // made when there is none
  static Updater* Existing();
  static void UpdaterDeinit();  // from here on no subscription runs

  void FrameStep() override;
  void AfterFrameStep() override;
  void FixedStep() override;

 private:
  engine::CallbackList<void(float)> onUpdateIgnoreTime_, onUpdate_, onUpdateUI_;
  engine::CallbackList<void()> onLateUpdate_, onFixedUpdate_;
};

}  // namespace Vyx::Util
