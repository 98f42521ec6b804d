// Plays one clip at a time. It falls silent when its object is hidden; distance does not matter.
#pragma once

#include "engine/audio/mixer.h"
#include "engine/object.h"

namespace engine {

class AudioSource : public Component {
 public:
  std::shared_ptr<AudioClip> clip;
  float volume = 1;    // 0 plays on silently
  float softened = 1;  // this part of it is left for a while, so that something else is heard
  float pitch = 1;     // of what is played next; 2: an octave higher
  bool loop = false;
  bool playAtOnce = false;  // whenever it is shown

  void Play();  // from the start
  void Pause();
  void Resume();  // where it was paused
  void Stop();
  bool IsPlaying() const;                        // not while paused
  float Time() const;                            // seconds from the clip's start; 0 when nothing plays
  Mixer::Voice Voice() const { return voice_; }  // what was played last; a source that is used again has another

  void Activated() override;
  void Deactivated() override { Stop(); }
  void Destroyed() override { Stop(); }
  void AfterFrameStep() override;  // passes the volume on
  void Fields(engine::Fields& f) { f(FIELDS(clip, volume, pitch, loop, playAtOnce)); }

 private:
  Mixer::Voice voice_ = 0;
  bool paused_ = false;
  float told_ = 1;  // the volume that the mixer knows
};

}  // namespace engine
