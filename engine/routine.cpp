/*
 * Runs lists of steps for components over several frames. Start enters a routine into the shared
 * list of Routines, and calls such as Call or Wait append steps to it. Routines::Run then gives
 * each one a turn, in which Rested tells whether its pause is over and Run works through the steps
 * until one leaves a pause that still lasts. Stop only empties the slot in the list; Routines::Run
 * closes the gaps.
 */
#include "engine/routine.h"

#include "engine/clock.h"
#include "engine/log.h"

namespace engine {

Routine& Routine::Start(Component& owner, std::string name) {
  auto made = MakeOwn<Routine>();
  Routine& routine = *made;
  routine.owner_ = &owner;
  routine.activation_ = owner.GetObject().Activation();
  routine.restsSince_ = Clock::Get().Frame();
  if (!owner.GetObject().Active()) {
    Report(LogKind::Error, "routine \"" + name + "\" of " + owner.Class().shortName + " cannot run: \"" +
                               std::string(owner.Name()) + "\" is switched off");
    routine.over_ = true;
  }
  routine.name_ = std::move(name);
  // Listed even when refused, so the reference stays good for the calls chained to it; the next
  // turn drops it.
  Routines::Get().all_.push_back(std::move(made));
  return routine;
}

void Routine::Stop(Component& owner, std::string_view name) {
  for (auto& one : Routines::Get().all_) {
    if (one && one->owner_ == &owner && one->name_ == name) one->Stop();
  }
}
void Routine::Stop() {
  for (auto& one : Routines::Get().all_) {
    if (one.get() == this) return one.reset();
  }
}

Routine& Routine::Add(std::function<Pause()> work, bool repeats, Pause pause) {
  steps_.push_back({std::move(work), repeats, pause});
  return *this;
}

Routine& Routine::Call(Callback<void()> call) {
  return Add([call] { return call(), Pause(); }, false);
}

Routine& Routine::Until(std::function<bool()> holds) {
  return Add([holds] { return holds() ? Pause::End() : Pause::Frame(); }, true);
}

bool Routine::Ended() const {
  return over_ || !Alive() || !owner_ || !owner_->GetObject().Active() ||
         owner_->GetObject().Activation() != activation_;
}

bool Routine::Rested(bool endOfFrame) {
  Clock& clock = Clock::Get();
  bool sameFrame = clock.Frame() == restsSince_;
  switch (pause_.kind) {
    case Pause::Kind::EndOfFrame:
      if (!endOfFrame || lastEndOfFrame_ == clock.Frame()) return false;
      lastEndOfFrame_ = clock.Frame();
      return true;
    case Pause::Kind::Frame:
      return !sameFrame && !endOfFrame;
    case Pause::Kind::Seconds:
      if (sameFrame || endOfFrame) return false;
      pause_.seconds -= clock.Delta();
      // A tiny remainder from the repeated subtraction would otherwise cost one more frame.
      return pause_.seconds < 1e-5f;
    default:
      return true;
  }
}

void Routine::Run(bool endOfFrame) {
  // A rest counts from where the work before it was done; one at the beginning from the start.
  while (!Ended() && Rested(endOfFrame)) {
    if (pause_.kind != Pause::Kind::None) restsSince_ = Clock::Get().Frame();
    pause_ = {};
    if (next_ == steps_.size()) {
      if (!loops_) return Stop();
      next_ = 0;
      // A round without any rest gets one here, or a loop of plain calls would spin forever.
      if (!std::exchange(restedInRound_, false)) pause_ = Pause::Frame();
      continue;
    }
    Step& step = steps_[next_];
    if (step.work) {
      restsSince_ = Clock::Get().Frame();
      try {
        pause_ = step.work();
      } catch (...) {
        ReportCurrentException("routine \"" + name_ + "\"");
        return Stop();
      }
    } else {
      pause_ = step.pause;
    }
    restedInRound_ |= pause_.kind != Pause::Kind::None && pause_.kind != Pause::Kind::End;
    // A repeating step stays the next one until its work answers End.
    if (!step.repeats || pause_.kind == Pause::Kind::End) ++next_;
  }
}

void Routines::Run(bool endOfFrame) {
  // Those that start meanwhile wait for their next turn.
  for (size_t i = 0, count = all_.size(); i < count; ++i) {
    Keep<Routine> routine(all_[i].get());
    if (!routine) continue;
    if (!routine->Ended()) routine->Run(endOfFrame);
    if (routine->Ended()) all_[i].reset();
  }
  std::erase_if(all_, [](auto& one) { return !one; });
}

}  // namespace engine
