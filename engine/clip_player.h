// Plays the clips of a body, one at a time, each fading into the next if asked to. In scaled time.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/clip.h"
#include "engine/object.h"
#include "engine/pose.h"

namespace engine {

// How one clip of a player plays. Time and speed may be set at any moment.
struct ClipState {
  std::shared_ptr<Clip> clip;
  float time = 0;
  float speed = 1;  // below 0 backwards: begin at the clip's length then

  float Length() const { return clip->length; }
  // Sums of frame times miss the end by a hair.
  bool Finished() const { return !clip->loops && (speed < 0 ? time < 1e-4f : time > clip->length - 1e-4f); }

 private:
  friend class ClipPlayer;
  float weight_ = 0;
  bool runs_ = false;
};

class ClipPlayer : public Component {
 public:
  std::shared_ptr<ClipSet> clips;
  std::string first;  // plays whenever the object is shown

  bool Has(std::string_view clip) { return GetState(clip) != nullptr; }
  ClipState* GetState(std::string_view clip);  // none when there is no such clip
  void AddClip(std::shared_ptr<Clip> clip);    // replaces the one of the same name

  // One that runs already goes on; one that has finished starts again. Unknown names do nothing.
  void Play(std::string_view clip) { CrossFade(clip, 0); }
  void CrossFade(std::string_view clip, float seconds);
  void Stop();  // everything stays where it is
  bool Playing() const { return current_ && current_->runs_; }

  void MotionStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(clips, first)); }

 private:
  void Prepare();
  std::deque<ClipState> states_;
  ClipState* current_ = nullptr;
  Pose pose_;
  float fade_ = 0;  // seconds that are left until only the current one is seen
  uint32_t activation_ = 0;
  bool loaded_ = false;
};

}  // namespace engine
