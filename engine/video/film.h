// Takes the pictures and the sound out of a film.
//
// What reads films stands on some eighty libraries, which took half of a start's first 50 ms: it is a module of its own
// (film_module.cpp), loaded with the first film.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// One of the film's tracks.
class Film {
 public:
  enum class Track { Pictures, Sound };
  virtual ~Film() = default;

  // --- pictures ---
  virtual int Width() const = 0;
  virtual int Height() const = 0;
  virtual double Length() const = 0;  // seconds
  // Goes on to the picture of this moment, in RGBA. False when it is the one that was given last.
  virtual bool ReadPicture(double time, std::vector<uint32_t>& pixels) = 0;

  // --- sound, in two channels at this rate ---
  static constexpr int kRate = 44100;
  // Appends about that much of it; false once all has been read.
  virtual bool ReadSound(double seconds, std::vector<int16_t>& samples) = 0;
};

// Throws when the file has no such track, or none that is understood. Its bytes must outlive the film.
std::unique_ptr<Film> OpenFilm(const std::string& file, Film::Track track);

}  // namespace engine
