// Takes the pictures and the sound out of a film. The one place that knows FFmpeg.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// One of the film's tracks. The file's bytes must outlive it.
class Film {
 public:
  enum class Track { Pictures, Sound };
  Film(const std::string& file, Track track);  // throws when it has no such track, or none that is understood
  ~Film();

  // --- pictures ---
  int Width() const;
  int Height() const;
  double Length() const;  // seconds
  // Goes on to the picture of this moment, in RGBA. False when it is the one that was given last.
  bool ReadPicture(double time, std::vector<uint32_t>& pixels);

  // --- sound, in two channels at this rate ---
  static constexpr int kRate = 44100;
  // Appends about that much of it; false once all has been read.
  bool ReadSound(double seconds, std::vector<int16_t>& samples);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
