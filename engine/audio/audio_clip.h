// A sound as an asset: an OGG file, or samples that somebody made.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/fields.h"

namespace engine {

class Resources;

class AudioClip : public Asset {
 public:
  // Reads only what the file says of itself; throws when it is no sound. Its samples are decoded when it first plays.
  static std::shared_ptr<AudioClip> FromOgg(std::string file);
  // Samples of all channels of one moment, then of the next.
  static std::shared_ptr<AudioClip> FromSamples(std::vector<int16_t> samples, int channels, int rate);

  float Length() const { return float(double(frames_) / rate_); }  // seconds

  // --- for the mixer ---
  int Channels() const { return channels_; }
  int Rate() const { return rate_; }
  int64_t Frames() const { return frames_; }
  int64_t Ready() const { return ready_.load(std::memory_order_acquire); }  // how many of them can be heard already
  const int16_t* Samples() const { return samples_.data(); }
  void Decode();  // by one thread, once

 private:
  AudioClip(int channels, int rate, int64_t frames) : channels_(channels), rate_(rate), frames_(frames) {}
  const int channels_, rate_;
  const int64_t frames_;
  std::string file_;
  std::vector<int16_t> samples_;
  std::atomic<int64_t> ready_ = 0;
};

void AddSoundKind(Resources& resources);

}  // namespace engine
