// Work of a component that stretches over frames:
//
//   Routine::Start(*this, "greeting").NextFrame().Call({this, &Npc::Turn}).Wait(0.5f).Call({this, &Npc::Speak});
//   Routine::Start(*this).Repeat([this] { return ++count < 3 ? Pause::Seconds(300) : Pause::End(); });
//
// It ends silently when its component is destroyed or its object is switched off.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/callback.h"
#include "engine/object.h"
#include "engine/resources.h"
#include "engine/service.h"

namespace engine {

// Until when a routine rests.
class Pause {
 public:
  static Pause Frame() { return {Kind::Frame}; }            // the next one
  static Pause EndOfFrame() { return {Kind::EndOfFrame}; }  // of this one: what happens there shows in its picture
  static Pause Seconds(float seconds) { return {Kind::Seconds, seconds}; }
  static Pause End() { return {Kind::End}; }  // what repeats ends here

 private:
  friend class Routine;
  enum class Kind { None, Frame, EndOfFrame, Seconds, End };
  Pause() = default;
  Pause(Kind kind, float seconds = 0) : kind(kind), seconds(seconds) {}
  Kind kind = Kind::None;
  float seconds = 0;
};

class Routine : public Live {
 public:
  // On an inactive object this is an error: it is logged and nothing runs.
  static Routine& Start(Component& owner, std::string name = {});
  static void Stop(Component& owner, std::string_view name);  // all of this name
  void Stop();

  Routine& Call(Callback<void()> call);
  Routine& NextFrame() { return Rest(Pause::Frame()); }
  Routine& EndOfFrame() { return Rest(Pause::EndOfFrame()); }
  Routine& Wait(float seconds) { return Rest(Pause::Seconds(seconds)); }
  Routine& Until(std::function<bool()> holds);  // asked once a frame
  template <class T>
  Routine& Load(std::string path, Callback<void(std::shared_ptr<T>)> answer);  // none when it is missing
  // Called again after each pause that it answers.
  Routine& Repeat(std::function<Pause()> work) { return Add(std::move(work), true); }
  Routine& Loop() { return loops_ = true, *this; }  // all from the start, at most once a frame

 private:
  friend class Routines;
  struct Step {
    std::function<Pause()> work;  // none: only the pause
    bool repeats;
    Pause pause;
  };
  Routine& Add(std::function<Pause()> work, bool repeats, Pause pause = {});
  Routine& Rest(Pause pause) { return Add({}, false, pause); }
  bool Ended() const;
  bool Rested(bool endOfFrame);
  void Run(bool endOfFrame);

  std::string name_;
  Ref<Component> owner_;
  uint32_t activation_ = 0;
  std::deque<Step> steps_;  // may grow while one of them runs
  size_t next_ = 0;
  Pause pause_;
  int64_t restsSince_ = 0, lastEndOfFrame_ = 0;  // frames
  bool restedInRound_ = false, loops_ = false;
  bool over_ = false;  // never began
};

// All that run; the frame loop steps them.
class Routines : public Service<Routines> {
 public:
  void Step() { Run(false); }
  void EndFrame() { Run(true); }  // those that wait for it

 private:
  friend class Routine;
  void Run(bool endOfFrame);
  std::vector<Own<Routine>> all_;
};

template <class T>
Routine& Routine::Load(std::string path, Callback<void(std::shared_ptr<T>)> answer) {
  auto arrived = std::make_shared<std::optional<std::shared_ptr<T>>>();
  Add(
      [arrived, path] {
        arrived->reset();
        Resources::Get().LoadAsync<T>(path, [arrived](std::shared_ptr<T> asset) { *arrived = asset; });
        return Pause();
      },
      false);
  Until([arrived] { return arrived->has_value(); });
  return Call([arrived, answer] { answer(**arrived); });
}

}  // namespace engine
