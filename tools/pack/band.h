// The instruments that tunes are played on, and the room in which they sound.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

struct Instrument;
const Instrument* FindInstrument(std::string_view name);  // none when nobody plays it
bool IsDrum(char name);  // k kick, s brush, h shaker, w wood, t tambourine, o tom, x triangle

// Sounds one tune. In a round, what still rings at the end is heard at the beginning: it can be repeated without a gap.
class Band {
 public:
  enum class Plays { Round, Once };
  Band(float seconds, Plays how);
  // Seconds, volume 0 to 1, side -1 (left) to 1 (right).
  void Play(const Instrument& how, float pitch, float from, float lasts, float volume, float side);
  void Hit(char drum, float from, float volume, float side);
  // The whole in two channels of 44100 floats a second, with its echo; `loudness` is its mean level, 0.1 is -20 dB.
  std::string Record(float loudness);

 private:
  void Add(const std::vector<float>& sound, float from, float volume, float side, float echo);
  float Noise();
  const Plays how_;
  std::vector<float> left_, right_, echo_;  // what goes out to either side, and what the room answers to
  uint32_t noise_ = 1;
};

}  // namespace pack
