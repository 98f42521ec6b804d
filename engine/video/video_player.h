// Plays a film: its pictures into a texture, its sound through an audio source.
#pragma once

#include "engine/audio/audio_source.h"
#include "engine/callback.h"
#include "engine/video/video_clip.h"

namespace engine {

class Film;

class VideoPlayer : public Component {
 public:
  std::shared_ptr<VideoClip> clip;
  Ref<AudioSource> Sound;   // none: the film is silent
  bool playAtOnce = false;  // whenever it is shown
  CallbackList<void()> onEnd;

  VideoPlayer();
  ~VideoPlayer() override;

  void Prepare();  // reads ahead over some frames, so that Play starts at once
  bool IsPrepared() const { return state_ >= State::Prepared; }
  void Play();  // from the start, as soon as it is prepared
  void Stop();  // no end is told
  bool IsPlaying() const { return state_ == State::Playing; }
  float Time() const { return float(time_); }
  float Length() const { return clip ? clip->length : 0; }
  const std::shared_ptr<Texture>& Picture() const { return picture_; }  // none before the first one

  void Activated() override;
  void Deactivated() override { Stop(); }
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(clip))("Sound", Sound, Need::Optional)(FIELDS(playAtOnce)); }

 private:
  enum class State { Idle, Preparing, Prepared, Playing };
  void GoOnPreparing();
  void ShowPicture();

  State state_ = State::Idle;
  bool playsNext_ = false;  // once it is prepared
  double time_ = 0;
  std::shared_ptr<VideoClip> read_;  // what the films read from
  std::unique_ptr<Film> pictures_, sound_;
  std::vector<int16_t> samples_;
  std::shared_ptr<Texture> picture_;
};

}  // namespace engine
