/*
 * Plays clips on an object and blends from one to the next by weight. CrossFade chooses the
 * current state and starts the fade; MotionStep then shifts the weights, moves the times on and
 * adds each weighted state to the pose before applying it once. Prepare runs ahead of both, so
 * that the clips are loaded and a new activation has reset everything.
 */
#include "engine/clip_player.h"

#include "engine/clock.h"

namespace engine {

// Whoever was hidden begins anew.
void ClipPlayer::Prepare() {
  // The flag is only set once `clips` is there, so a set assigned later is still loaded.
  if (clips && !std::exchange(loaded_, true)) {
    for (auto& clip : clips->clips) AddClip(clip);
  }
  if (std::exchange(activation_, GetObject().Activation()) == GetObject().Activation()) return;
  Stop();
  if (!first.empty()) Play(first);
}

void ClipPlayer::AddClip(std::shared_ptr<Clip> clip) {
  if (!clip) return;
  for (ClipState& state : states_) {
    if (state.clip->Name() != clip->Name()) continue;
    // Only the clip is exchanged; time, weight and running state carry on.
    state.clip = std::move(clip);
    return;
  }
  states_.emplace_back().clip = std::move(clip);
}

ClipState* ClipPlayer::GetState(std::string_view clip) {
  Prepare();
  for (ClipState& state : states_) {
    if (state.clip->Name() == clip) return &state;
  }
  return nullptr;
}

void ClipPlayer::CrossFade(std::string_view clip, float seconds) {
  ClipState* next = GetState(clip);
  if (!next) return;
  if (!Playing() && fade_ <= 0) pose_.Rest();
  // A finished clip starts over, from its end when it runs backwards; an unfinished one goes on
  // from where it is.
  if (next->Finished()) next->time = next->speed < 0 ? next->Length() : 0;
  next->runs_ = true;
  // Asking again for the current clip does not restart its fade.
  if (next == current_) return;
  current_ = next;
  fade_ = std::max(seconds, 0.f);
  if (fade_ > 0) return;
  for (ClipState& state : states_) {
    state.weight_ = &state == current_;
    if (&state == current_) continue;
    state.runs_ = false;
    state.time = 0;
  }
}

void ClipPlayer::Stop() {
  for (ClipState& state : states_) {
    state.runs_ = false;
    state.weight_ = 0;
    state.time = 0;
  }
  current_ = nullptr;
  fade_ = 0;
}

// Figures in windows go on while the game is paused.
static float TimePassed(Object& figure) {
  const Clock& clock = Clock::Get();
  // With equal deltas the answer is the same either way, which spares the walk up the parents.
  if (clock.Delta() == clock.UnscaledDelta()) return clock.Delta();
  for (Object* above = &figure; above; above = above->Parent()) {
    if (above->GetRect()) return clock.UnscaledDelta();
  }
  return clock.Delta();
}

void ClipPlayer::MotionStep() {
  Prepare();
  if (!current_ || (!current_->runs_ && fade_ <= 0)) return;
  float delta = TimePassed(GetObject());
  if (fade_ > 0) {
    // What is left of the others shrinks so that it is gone when the time is over.
    float left = delta < fade_ ? 1 - delta / fade_ : 0;
    fade_ = std::max(fade_ - delta, 0.f);
    float others = 0;
    for (ClipState& state : states_) {
      if (&state == current_) continue;
      // The steps add up to an even fade: over 0.4 seconds in steps of 0.1 the factors 3/4, 2/3,
      // 1/2 and 0 take a weight of 1 to 0.75, 0.5, 0.25 and 0.
      others += state.weight_ *= left;
      if (state.weight_ > 0) continue;
      state.runs_ = false;
      state.time = 0;
    }
    // Keeps the sum at 1; with nothing to fade from, the clip has full weight at once.
    current_->weight_ = 1 - others;
  }
  for (ClipState& state : states_) {
    if (state.weight_ <= 0) continue;
    if (state.runs_) {
      state.time += delta * state.speed;
      float length = state.Length();
      if (state.clip->loops && length > 0) {
        // floor wraps backward play too: at length 1, a time of -0.25 becomes 0.75.
        state.time -= std::floor(state.time / length) * length;
      } else {
        if (state.Finished()) {
          // Held exactly at the end, so the last pose is still added below before the player goes
          // idle.
          state.time = state.speed < 0 ? 0 : length;
          state.runs_ = false;
        }
      }
    }
    pose_.Add(GetObject(), state.clip, state.time, state.weight_);
  }
  pose_.Apply();
}

}  // namespace engine
