/*
 * Plays a clip in steps: idle, preparing, prepared, playing. Preparing decodes the whole sound
 * over several frames and has the first picture ready; pictures are then read as their time comes.
 * Each frame step moves the time on, led by the sound while that is heard, and the end returns the
 * player to idle.
 */
#include "engine/video/video_player.h"

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/video/film.h"

namespace engine {

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::Activated() {
  if (playAtOnce) Play();
}

void VideoPlayer::Prepare() {
  Stop();
  if (!clip || !Active()) return;
  // Holds the bytes that the films read from. Stop has closed the earlier films by now, so their
  // clip may go.
  read_ = clip;
  state_ = State::Preparing;
  time_ = 0;
  picture_ = nullptr;
  // Stays in Preparing without any films; the next frame step makes it Prepared.
  if (read_->file.empty()) return;
  try {
    pictures_ = OpenFilm(read_->file, Film::Track::Pictures);
    // Opened second, so that a film without sound keeps its pictures when this throws.
    if (Sound) sound_ = OpenFilm(read_->file, Film::Track::Sound);
  } catch (const std::exception&) {
    // Pictures were found when the clip was loaded; a film need not have a sound.
  }
}

void VideoPlayer::GoOnPreparing() {
  if (sound_) {
    constexpr double kEachFrame = 2;  // seconds of sound; some milliseconds of work
    if (sound_->ReadSound(kEachFrame, samples_)) return;
    sound_.reset();
    if (Sound) Sound->clip = AudioClip::FromSamples(std::move(samples_), 2, Film::kRate);
    samples_ = {};
  }
  std::vector<uint32_t> none;
  // No picture is due at -1, so the first is decoded and kept while `none` stays empty.
  if (pictures_) pictures_->ReadPicture(-1, none);  // the first one takes longest: it shall be waiting
  state_ = State::Prepared;
  if (playsNext_) Play();
}

void VideoPlayer::Play() {
  if (state_ != State::Prepared) {
    if (state_ != State::Preparing) Prepare();
    // Set after Prepare, whose Stop clears it. It stays false if there is no clip or the player is
    // not active.
    playsNext_ = state_ == State::Preparing;
    return;
  }
  playsNext_ = false;
  state_ = State::Playing;
  time_ = 0;
  if (Sound) Sound->Play();
  ShowPicture();
}

void VideoPlayer::Stop() {
  if (state_ == State::Playing && Sound) Sound->Stop();
  state_ = State::Idle;
  playsNext_ = false;
  pictures_.reset();
  sound_.reset();
  samples_.clear();
}

void VideoPlayer::FrameStep() {
  if (state_ == State::Preparing) return GoOnPreparing();
  if (state_ != State::Playing) return;
  time_ += Clock::Get().UnscaledDelta();
  if (Sound && Sound->IsPlaying()) time_ = Sound->Time();  // pictures follow what is heard
  if (time_ + 1e-4 < read_->length) return ShowPicture();
  time_ = read_->length;
  ShowPicture();
  // Before the listeners are told, so that one of them can start the player again without being
  // stopped here.
  Stop();
  onEnd();
}

void VideoPlayer::ShowPicture() {
  if (!pictures_) {
    if (!picture_) picture_ = BrokenTexture();
    return;
  }
  if (!picture_ || picture_->width != read_->width || picture_->height != read_->height) {
    picture_ = std::make_shared<Texture>();
    picture_->width = read_->width;
    picture_->height = read_->height;
  }
  // The pixels are replaced in the same texture, so the version is what shows that they are new.
  if (pictures_->ReadPicture(time_, picture_->pixels)) ++picture_->version;
}

void AddVideoKind(Resources& resources) {
  auto standIn = std::make_shared<VideoClip>();
  // Without a file the player shows the still picture for this one second and then tells the end
  // as usual.
  standIn->length = 1;
  resources.AddKind<VideoClip>(
      {"mp4"},
      [](const AssetFile& file) {
        // Opened once while loading, to take the size and length and to let a file without usable
        // pictures fail here.
        auto film = OpenFilm(file.bytes, Film::Track::Pictures);
        auto clip = std::make_shared<VideoClip>();
        clip->file = file.bytes;
        clip->width = film->Width();
        clip->height = film->Height();
        clip->length = float(film->Length());
        return clip;
      },
      standIn);
}

}  // namespace engine
