/*
 * Holds a sound first as compressed bytes and later as samples. FromOgg checks what the file says
 * of itself and keeps it; Decode, run once on one thread, fills samples_ and raises ready_ as it
 * goes, so that playback can begin before it ends. Readers may touch only the frames below
 * Ready(), whose acquire pairs with the release here. FromSamples makes clips that are ready at
 * once and have nothing to decode.
 */
#include "engine/audio/audio_clip.h"

#include <vorbis/vorbisfile.h>

#include <cmath>
#include <stdexcept>

#include "engine/log.h"
#include "engine/math.h"
#include "engine/memory_file.h"
#include "engine/resources.h"

namespace engine {
namespace {

constexpr int kMostRate = 48000, kMostSeconds = 300;  // a minute takes 5 to 12 MB

// An open OGG file.
class Ogg {
 public:
  explicit Ogg(const std::string& bytes) : bytes_{bytes} {
    // No close callback: the bytes are in memory, so there is nothing to close.
    ov_callbacks calls{Read, Seek, nullptr, Tell};
    if (ov_open_callbacks(&bytes_, &file_, nullptr, 0, calls)) throw std::runtime_error("not an OGG file with a sound");
  }
  ~Ogg() { ov_clear(&file_); }
  // file_ holds the address of bytes_, so a copy would read through the other object.
  Ogg(const Ogg&) = delete;
  Ogg& operator=(const Ogg&) = delete;
  OggVorbis_File* operator&() { return &file_; }

 private:
  static size_t Read(void* to, size_t size, size_t count, void* bytes) {
    return static_cast<MemoryFile*>(bytes)->Read(to, size * count) / size;
  }
  static int Seek(void* bytes, ogg_int64_t offset, int from) {
    return static_cast<MemoryFile*>(bytes)->Seek(offset, from) ? 0 : -1;
  }
  static long Tell(void* bytes) { return long(static_cast<MemoryFile*>(bytes)->at); }

  MemoryFile bytes_;
  OggVorbis_File file_{};
};

// What is heard in place of a broken sound: two low knocks.
std::shared_ptr<AudioClip> Knocks() {
  constexpr int kRate = 22050;
  std::vector<int16_t> samples(kRate / 3);
  for (size_t i = 0; i < samples.size(); ++i) {
    float t = std::fmod(float(i) / kRate, 1 / 6.f);
    samples[i] = int16_t(9000 * std::exp(-t * 30) * std::sin(2 * kPi * 190 * t));
  }
  return AudioClip::FromSamples(std::move(samples), 1, kRate);
}

}  // namespace

std::shared_ptr<AudioClip> AudioClip::FromOgg(std::string file) {
  Ogg ogg(file);
  const vorbis_info* info = ov_info(&ogg, -1);
  int64_t frames = ov_pcm_total(&ogg, -1);
  // A failed ov_pcm_total is negative and ends here too.
  if (!info || info->rate < 4000 || frames <= 0) throw std::runtime_error("an empty sound");
  if (info->rate > kMostRate) throw std::runtime_error("a sound with more than 48000 samples a second");
  if (info->channels > 2) throw std::runtime_error("a sound has one channel or two");
  if (frames > int64_t(info->rate) * kMostSeconds) throw std::runtime_error("a sound longer than five minutes");
  std::shared_ptr<AudioClip> clip(new AudioClip(info->channels, int(info->rate), frames));
  clip->file_ = std::move(file);
  return clip;
}

std::shared_ptr<AudioClip> AudioClip::FromSamples(std::vector<int16_t> samples, int channels, int rate) {
  int64_t frames = int64_t(samples.size()) / channels;
  std::shared_ptr<AudioClip> clip(new AudioClip(channels, rate, frames));
  clip->samples_ = std::move(samples);
  clip->ready_ = frames;
  return clip;
}

void AudioClip::Decode() {
  if (file_.empty()) return;
  // The full size at once: samples_ must not move while the mixer reads it, and its zeros are the
  // silence after a broken part.
  samples_.resize(size_t(frames_ * channels_));
  {
    Ogg ogg(file_);
    auto* to = reinterpret_cast<char*>(samples_.data());
    size_t left = samples_.size() * sizeof(int16_t);
    int part = 0;
    while (left > 0) {
      long got = ov_read(&ogg, to, int(std::min<size_t>(left, 16384)), 0, sizeof(int16_t), 1, &part);
      // A gap in the data is negative as well, but decoding can go on behind it.
      if (got == OV_HOLE) continue;
      if (got <= 0) {
        if (got < 0) Report(LogKind::Warning, path + ": broken after " + std::to_string(Ready() / rate_) + " s");
        break;  // the rest is silence
      }
      to += got;
      left -= size_t(got);
      // Bytes left become frames left: of 1000 stereo frames, 3000 bytes are 750 frames, so 250
      // are ready.
      ready_.store(frames_ - int64_t(left / sizeof(int16_t)) / channels_, std::memory_order_release);
    }
  }
  // Needed after a break too: the mixer waits at the first frame that is not ready, and DecodeOne
  // takes 0 for not yet decoded.
  ready_.store(frames_, std::memory_order_release);
  file_ = std::string();  // an empty list in braces would keep its memory
}

void AddSoundKind(Resources& resources) {
  resources.AddKind<AudioClip>(
      {"ogg"}, [](const AssetFile& file) { return AudioClip::FromOgg(file.bytes); }, Knocks());
}

}  // namespace engine
