// Music is written in notes:
//
//   <tune name="Sound/BG/battlebg" beat="0.22" bar="8" chords="Am F C G">
//     <voice sound="flute" volume="0.5">A4 C5 E5:2 - G#4 ...</voice>
//     <voice sound="bass" octave="2">1:3 1 5:4</voice>
//     <voice sound="strings" near="A4" volume="0.2">1+3+5:8</voice>
//     <voice sound="drums">k h s h</voice>
//   </tune>
//
// A note lasts one beat, or as many as stand behind its colon; "-" is a rest, "+" joins what sounds together, "|" only
// helps the eye. Notes have names, or are steps of the chord of their bar: 1 its root, 3 and 5 above it, 8 and 10 an
// octave higher, from the voice's octave on or each as near as can be to one note. Several voices sound together, each
// again and again until the longest, or the last chord, has ended. band.cpp lists what can play.
//
// rounds="3" goes through the chords three times before the tune begins anew; a voice with in="23" is heard in the
// second and third. of="1" plays the notes of the first voice.
//
// With rings="0.5" it is no round but a sound that is heard once: it rings on for so many seconds, and its volume is
// that of its loudest moment, as with other sounds.
#include <cmath>

#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/parts.h"
#include "tools/pack/band.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

// Semitones above C0, or none. "C4", "F#5", "Eb3"; without an octave, as in chords, that of 0.
std::optional<int> ReadPitch(std::string_view name, std::string_view* rest = nullptr) {
  constexpr std::string_view kSteps = "C D EF G A B";
  if (name.empty() || name[0] == ' ') return std::nullopt;
  size_t step = kSteps.find(name[0]), at = 1;
  if (step == kSteps.npos) return std::nullopt;
  int semitone = int(step);
  if (at < name.size() && (name[at] == '#' || name[at] == 'b')) semitone += name[at++] == '#' ? 1 : -1;
  if (rest) return *rest = name.substr(at), semitone;
  if (at + 1 != name.size() || name[at] < '0' || name[at] > '8') return std::nullopt;
  return semitone + 12 * (name[at] - '0');
}

struct Chord {
  int root = 0;
  int steps[7] = {0, 2, 4, 5, 7, 9, 11};  // semitones from the root to its second, third ...
};

// "C", "F#m", "G7", "Dm7", "Fmaj7", "Asus", "Bdim".
std::optional<Chord> ReadChord(std::string_view name) {
  std::string_view kind;
  auto root = ReadPitch(name, &kind);
  if (!root) return std::nullopt;
  Chord chord;
  chord.root = *root;
  if (kind == "maj7") return chord;
  if (kind == "m" || kind == "m7" || kind == "dim") {
    chord.steps[2] = 3;
    chord.steps[6] = 10;
    if (kind == "dim") chord.steps[4] = 6, chord.steps[6] = 9;
  } else if (kind == "7") {
    chord.steps[6] = 10;
  } else if (kind == "sus") {
    chord.steps[2] = 5;
  } else if (!kind.empty()) {
    return std::nullopt;
  }
  return chord;
}

struct Note {
  float from, beats;
  std::string_view name;
  int line;
};

struct Voice {
  std::vector<Note> notes;
  float beats = 0, volume = 1, side = 0;
  const Instrument* how = nullptr;  // none: drums
  int octave = 4;
  std::optional<int> near;
  std::string in;  // rounds, as digits; none: all

  bool HeardIn(int round) const { return in.empty() || in.find(char('1' + round)) != in.npos; }
};

std::vector<std::string_view> Words(std::string_view text, char between = ' ') {
  std::vector<std::string_view> words;
  while (!text.empty()) {
    std::string_view word = engine::TakePart(text, between);
    if (!word.empty() && word != "|") words.push_back(word);
  }
  return words;
}

Voice ReadVoice(Job& job, const engine::XmlElement& from, const engine::XmlElement& notes) {
  Voice voice;
  voice.volume = engine::ParseNumber(from.Get("volume"), 1.f);
  voice.side = engine::ParseNumber(from.Get("side"), 0.f);
  voice.octave = engine::ParseNumber(from.Get("octave"), 4);
  voice.near = ReadPitch(from.Get("near"));
  voice.in = from.Get("in");
  std::string sound = from.Get("sound");
  voice.how = FindInstrument(sound);
  if (!voice.how && sound != "drums") job.Fail(from.line, "nobody plays the \"" + sound + "\"");
  int line = notes.line;
  for (std::string_view rest = notes.text; !rest.empty(); ++line) {
    for (std::string_view word : Words(engine::TakePart(rest, '\n'))) {
      size_t colon = std::min(word.find(':'), word.size());
      float lasts = colon < word.size() ? engine::ParseNumber(word.substr(colon + 1), 0.f) : 1;
      if (lasts <= 0) job.Fail(line, "\"" + std::string(word) + "\" has no length");
      voice.notes.push_back({voice.beats, lasts, word.substr(0, colon), line});
      voice.beats += lasts;
    }
  }
  return voice;
}

struct Tune {
  float beat = 0, swing = 0;  // swing: how much later every second beat comes, in beats
  int bar = 8;
  std::vector<Chord> chords;
};

// Hz; none when it is no note.
std::optional<float> PitchOf(std::string_view name, const Voice& voice, const Tune& tune, float beat) {
  auto pitch = ReadPitch(name);
  auto step = engine::ParseNumber<int>(name);
  if (!pitch && step && *step > 0 && !tune.chords.empty()) {
    const Chord& chord = tune.chords[size_t(beat / float(tune.bar)) % tune.chords.size()];
    pitch = chord.root + chord.steps[(*step - 1) % 7] + 12 * ((*step - 1) / 7 + voice.octave);
    while (voice.near && *pitch > *voice.near + 6) *pitch -= 12;
    while (voice.near && *pitch <= *voice.near - 6) *pitch += 12;
  }
  if (!pitch) return std::nullopt;
  return 440 * std::pow(2.f, float(*pitch - 57) / 12);
}

}  // namespace

void PackTune(Job& job) {
  auto source = job.ReadXml();
  if (!source) return;
  Tune tune;
  tune.beat = engine::ParseNumber(source->Get("beat"), 0.f);
  tune.swing = engine::ParseNumber(source->Get("swing"), 0.f);
  tune.bar = std::max(engine::ParseNumber(source->Get("bar"), 8), 1);
  if (tune.beat <= 0 || source->Get("name").empty()) return job.Fail(1, "a tune needs a name and a beat in seconds");
  std::string chords = source->Get("chords");
  for (std::string_view name : Words(chords)) {
    auto chord = ReadChord(name);
    if (!chord) job.Fail(source->line, "\"" + std::string(name) + "\" is no chord");
    tune.chords.push_back(chord.value_or(Chord{}));
  }
  float longest = float(tune.chords.size()) * float(tune.bar);
  std::vector<Voice> voices;
  for (const engine::XmlElement& voice : source->children) {
    size_t of = engine::ParseNumber<size_t>(voice.Get("of"), 0);
    if (of > source->children.size()) return job.Fail(voice.line, "there is no such voice");
    voices.push_back(ReadVoice(job, voice, of > 0 ? source->children[of - 1] : voice));
    longest = std::max(longest, voices.back().beats);
  }
  float round = longest;  // in beats
  longest *= float(std::max(engine::ParseNumber(source->Get("rounds"), 1), 1));
  if (longest <= 0 || longest * tune.beat > 300) return job.Fail(1, "a tune lasts up to five minutes, and not 0");

  float rings = engine::ParseNumber(source->Get("rings"), 0.f),
        volume = engine::ParseNumber(source->Get("volume"), 1.f);
  bool once = rings > 0;
  Band band(longest * tune.beat + rings, once ? Band::Plays::Once : Band::Plays::Round);
  float before = once ? 0 : 0.02f;  // seconds: no note of a round begins where it is joined
  uint32_t chance = 1;
  // Nobody plays like a clock: up to one way or the other.
  auto about = [&](float most) {
    chance = chance * 1664525 + 1013904223;
    return most * float(int32_t(chance)) / 2147483648.f;
  };
  for (const Voice& voice : voices) {
    for (const Note& note : voice.notes) {
      for (std::string_view name : Words(note.name, '+')) {
        if (name == "-") continue;
        if (voice.how ? !PitchOf(name, voice, tune, 0) : name.size() != 1 || !IsDrum(name[0])) {
          job.Fail(note.line, "\"" + std::string(name) + "\" is no note here");
        }
        if (!job.faults.empty()) continue;
        for (float start = 0; start + note.from < longest; start += once ? longest : voice.beats) {
          if (!voice.HeardIn(int((start + note.from) / round))) continue;
          float beat = start + note.from, inBar = std::fmod(beat, float(tune.bar));
          float accent = inBar == 0                     ? 1
                         : inBar * 2 == float(tune.bar) ? 0.92f
                         : std::fmod(inBar, 2.f) == 0   ? 0.86f
                                                        : 0.78f;
          float loud = voice.volume * accent * (1 + about(0.06f));
          float from = (beat + (int(beat) % 2 ? tune.swing : 0)) * tune.beat + about(0.004f) + before;
          if (voice.how) {
            band.Play(*voice.how, *PitchOf(name, voice, tune, beat), from, note.beats * tune.beat, loud, voice.side);
          } else {
            band.Hit(name[0], from, loud, voice.side);
          }
        }
      }
    }
  }
  if (!job.faults.empty()) return;
  std::string raw = job.scratch + ".raw";
  constexpr float kLoudness = 0.1f;  // -20 dB: room for what happens on top
  if (engine::WriteFile(raw, band.Record(kLoudness * (once ? 1 : volume)))) {
    throw std::runtime_error("cannot write " + raw);
  }
  MakeOgg(job, source->Get("name"), "-t raw -r 44100 -e floating-point -b 32 -c 2 " + Quoted(raw),
          once ? " norm -1 vol " + engine::ToText(volume) : "");
  (void)engine::DeleteFile(raw);
}

}  // namespace pack
