/*
 * Holds one mixer voice at a time: Play stops the old one and, if the source is active, asks for a
 * new one; each frame step passes on a changed volume.
 */
#include "engine/audio/audio_source.h"

namespace engine {

void AudioSource::Play() {
  Stop();
  if (!Active()) return;
  told_ = volume * softened;
  voice_ = Mixer::Get().Play(clip, told_, loop, pitch);
}

void AudioSource::Pause() {
  paused_ = true;
  Mixer::Get().SetPaused(voice_, true);
}
void AudioSource::Resume() {
  paused_ = false;
  Mixer::Get().SetPaused(voice_, false);
}

void AudioSource::Stop() {
  // Destroyed also comes here, perhaps when the mixer is already gone, so its existence is asked
  // first.
  if (voice_ && Mixer::Exists()) Mixer::Get().Stop(voice_);
  voice_ = 0;
  paused_ = false;
}

bool AudioSource::IsPlaying() const { return voice_ && !paused_ && Mixer::Get().IsPlaying(voice_); }
float AudioSource::Time() const { return voice_ ? float(Mixer::Get().Time(voice_)) : 0; }

void AudioSource::Activated() {
  if (playAtOnce) Play();
}

void AudioSource::AfterFrameStep() {
  if (float heard = volume * softened; voice_ && told_ != heard) Mixer::Get().SetVolume(voice_, told_ = heard);
}

}  // namespace engine
