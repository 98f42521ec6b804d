// Music is written in notes:
//
//   <tune name="Sound/BG/battlebg" beat="0.22" volume="0.6">
//     <voice sound="pluck" volume="0.5">A4 C5 E5:2 - G#4 | ...</voice>
//     <voice sound="drum">k h s h</voice>
//   </tune>
//
// A note lasts one beat, or as many as stand behind its colon; "-" is a rest, "|" only helps the eye. Several voices
// sound together, each again and again until the longest has ended; what still rings then is heard at the beginning, so
// a tune can be repeated without a gap.
#include <cmath>

#include "engine/files.h"
#include "engine/math.h"
#include "engine/numbers.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

constexpr int kRate = 44100;

struct Instrument {
  std::string_view name;
  float attack, decay;  // seconds; decay: until a third is left
  float held;           // the share that lasts as long as the note
  float overtones[4];   // loudness of the second to the fifth; they fade faster
  float stretch;        // overtones lie further apart than on a string: metal
};
constexpr Instrument kInstruments[] = {
    {"pluck", 0.003f, 0.22f, 0, {0.55f, 0.3f, 0.16f, 0.08f}, 1},
    {"bell", 0.002f, 0.5f, 0, {0.35f, 0.22f, 0.1f, 0}, 1.38f},
    {"bass", 0.008f, 0.3f, 0.25f, {0.5f, 0.18f, 0.05f, 0}, 1},
    {"flute", 0.05f, 0.3f, 0.8f, {0.18f, 0.1f, 0.02f, 0}, 1},
    {"pad", 0.25f, 0.6f, 0.7f, {0.3f, 0.2f, 0.08f, 0.04f}, 1},
};

struct Note {
  float from, beats;
  std::string_view name;
};

// Semitones above A4 to Hz; less than 0 when the name is none. "C4", "F#5", "Eb3".
float Pitch(std::string_view name) {
  if (name.size() < 2) return -1;
  constexpr std::string_view kSteps = "C D EF G A B";
  size_t step = kSteps.find(name[0]);
  if (step == kSteps.npos || name[0] == ' ') return -1;
  int semitone = int(step);
  if (name[1] == '#') ++semitone;
  if (name[1] == 'b') --semitone;
  char octave = name.back();
  if (octave < '0' || octave > '8' || name.size() > 3) return -1;
  return 440 * std::pow(2.f, float(semitone - 9 + (octave - '4') * 12) / 12);
}

class Mixer {
 public:
  explicit Mixer(float seconds) : samples_(size_t(seconds * kRate) + 1) {}

  void Play(const Instrument& how, float pitch, float from, float lasts, float volume) {
    float rings = lasts * (how.held > 0 ? 1.f : 0.f) + how.decay * 4;
    for (int i = 0; i < int(rings * kRate); ++i) {
      float t = float(i) / kRate, sum = 0;
      float after = std::max(t - lasts, 0.f);
      float level = how.held * std::exp(-after / 0.08f) + (1 - how.held) * std::exp(-t / how.decay);
      for (int k = 0; k < 5; ++k) {
        float loud = k ? how.overtones[k - 1] * std::exp(-t * float(k) / how.decay) : 1;
        float times = k ? 1 + float(k) * how.stretch : 1;
        if (pitch * times < 9000) sum += loud * std::sin(2 * engine::kPi * pitch * times * t);
      }
      Add(from, i, sum * level * std::min(t / how.attack, 1.f) * volume);
    }
  }

  // k: kick, s: snare, h: hat.
  void Hit(char drum, float from, float volume) {
    float decay = drum == 'k' ? 0.09f : drum == 's' ? 0.07f : 0.022f;
    float phase = 0, before = 0;
    for (int i = 0; i < int(decay * 6 * kRate); ++i) {
      float t = float(i) / kRate;
      noise_ = noise_ * 1664525 + 1013904223;
      float noise = float(int32_t(noise_)) / 2147483648.f, hiss = noise - before;
      before = noise;
      phase += (45 + 110 * std::exp(-t / 0.03f)) / kRate;
      float body = std::sin(2 * engine::kPi * phase);
      float sound = drum == 'k' ? body * 1.3f : drum == 's' ? body * 0.4f + noise * 0.5f : hiss * 0.3f;
      Add(from, i, sound * std::exp(-t / decay) * volume);
    }
  }

  std::string Bytes() const {
    return {reinterpret_cast<const char*>(samples_.data()), samples_.size() * sizeof(float)};
  }

 private:
  void Add(float from, int i, float value) { samples_[(size_t(from * kRate) + size_t(i)) % samples_.size()] += value; }
  std::vector<float> samples_;
  uint32_t noise_ = 1;
};

std::vector<Note> ReadNotes(Job& job, const engine::XmlElement& voice, float& beats) {
  std::vector<Note> notes;
  int line = voice.line;
  std::string_view text = voice.text;
  for (size_t at = 0; at < text.size();) {
    size_t end = std::min(text.find_first_of(" \t\n", at), text.size());
    std::string_view word = text.substr(at, end - at);
    if (!word.empty() && word != "|") {
      size_t colon = std::min(word.find(':'), word.size());
      float lasts = colon < word.size() ? engine::ParseNumber(word.substr(colon + 1), 0.f) : 1;
      if (lasts <= 0) job.Fail(line, "\"" + std::string(word) + "\" has no length");
      notes.push_back({beats, lasts, word.substr(0, colon)});
      beats += lasts;
    }
    if (end < text.size() && text[end] == '\n') ++line;
    at = end + 1;
  }
  return notes;
}

}  // namespace

void PackTune(Job& job) {
  auto tune = job.ReadXml();
  if (!tune) return;
  float beat = engine::ParseNumber(tune->Get("beat"), 0.f), longest = 0;
  if (beat <= 0 || tune->Get("name").empty()) return job.Fail(1, "a tune needs a name and a beat in seconds");
  std::vector<std::pair<std::vector<Note>, float>> voices;
  for (const engine::XmlElement& voice : tune->children) {
    float beats = 0;
    auto notes = ReadNotes(job, voice, beats);
    voices.emplace_back(std::move(notes), beats);
    longest = std::max(longest, beats);
  }
  if (longest <= 0 || longest * beat > 300) return job.Fail(1, "a tune lasts up to five minutes, and not 0");

  Mixer mixer(longest * beat);
  for (size_t i = 0; i < voices.size(); ++i) {
    const engine::XmlElement& voice = tune->children[i];
    float volume = engine::ParseNumber(voice.Get("volume"), 1.f);
    std::string sound = voice.Get("sound");
    const Instrument* how = nullptr;
    for (const Instrument& one : kInstruments) {
      if (one.name == sound) how = &one;
    }
    if (!how && sound != "drum") job.Fail(voice.line, "no instrument is called \"" + sound + "\"");
    auto& [notes, beats] = voices[i];
    for (const Note& note : notes) {
      if (note.name == "-") continue;
      float pitch = Pitch(note.name);
      bool hit = note.name.size() == 1 && std::string_view("ksh").find(note.name[0]) != std::string_view::npos;
      if (how ? pitch < 0 : !hit) {
        job.Fail(voice.line, "\"" + std::string(note.name) + "\" is no note for a " + sound);
        continue;
      }
      for (float round = 0; round + note.from < longest; round += beats) {
        float from = (round + note.from) * beat;
        if (how) {
          mixer.Play(*how, pitch, from, note.beats * beat, volume);
        } else {
          mixer.Hit(note.name[0], from, volume);
        }
      }
    }
  }
  if (!job.faults.empty()) return;
  std::string raw = job.scratch + ".raw";
  if (engine::WriteFile(raw, mixer.Bytes())) throw std::runtime_error("cannot write " + raw);
  MakeOgg(job, tune->Get("name"), "-t raw -r 44100 -e floating-point -b 32 -c 1 " + Quoted(raw),
          engine::ParseNumber(tune->Get("volume"), 1.f));
  (void)engine::DeleteFile(raw);
}

}  // namespace pack
