// Everything that sounds, mixed together.
//
// With a sound device the device's thread moves the sounds on. Without one (tests, a machine that is mute) the frame
// loop's clock does: they end when they would have ended.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/audio/audio_clip.h"
#include "engine/service.h"

namespace engine {

class Mixer : public Service<Mixer> {
 public:
  using Voice = uint64_t;  // one sound that plays; never used again. 0 is none

  Mixer();
  ~Mixer();
  bool OpenDevice();            // false: none here
  void SetPaused(bool paused);  // all at once: the app was put away

  Voice Play(std::shared_ptr<AudioClip> clip, float volume, bool loop, float pitch = 1);  // 2: an octave higher
  // Voices that have ended are ignored.
  void Stop(Voice voice);
  void SetPaused(Voice voice, bool paused);
  void SetVolume(Voice voice, float volume);
  bool IsPlaying(Voice voice) const;  // or paused
  double Time(Voice voice) const;     // seconds from the clip's start; 0 when it has ended

  void Advance(double seconds);  // once a frame
  // Two channels at the given rate, added up and kept below full loudness. The device's thread calls it.
  void Mix(float* to, int frames, int rate);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
