/*
 * Computes the samples of notes and drum hits and mixes them into one tune. Play and Hit each
 * build a sound in a vector of their own; Add brings it to a common loudness and spreads it over
 * the left, right and echo tracks. Record then sends the echo track through the hall once for each
 * ear, and sets the level of the whole. It changes the tracks as it goes, so it belongs after the
 * last note and is meant to run once. All noise comes from one number in the band, so the same
 * calls in the same order give the same samples.
 */
#include "tools/pack/band.h"

#include <array>
#include <cmath>

#include "engine/math.h"

namespace pack {

namespace {
constexpr int kRate = 44100;
constexpr float kTurn = 2 * engine::kPi;

struct Partial {
  float ratio = 0, loud = 0, decay = 0;  // of the pitch; seconds until a third is left, at A4
};
}  // namespace

// Many rows of the table below are filled by position, so moving a field or putting one in between
// changes what their numbers mean.
struct Instrument {
  std::string_view name;
  enum { Struck, Plucked, Blown } kind = Struck;
  float attack = 0.002f, release = 0.1f;  // seconds
  float echo = 0.3f;
  std::array<Partial, 6> partials{};  // struck: each fades by itself; blown: harmonics, their decay says nothing
  float vibrato = 0;                  // blown: share of the pitch
  float chorus = 0;                   // blown: how far a second and a third player are out of tune
  float bright = 0.5f, rings = 2;     // plucked: 0 soft to 1 sharp; seconds
};

namespace {

constexpr auto Struck = Instrument::Struck;
constexpr auto Plucked = Instrument::Plucked;
constexpr auto Blown = Instrument::Blown;
// Partials left out stay zero and add nothing. Those of a blown instrument must have whole ratios
// in rising order, because Play climbs from harmonic to harmonic and cannot go back.
constexpr Instrument kInstruments[] = {
    {"musicbox",
     Struck,
     0.002f,
     0.5f,
     0.5f,
     {{{1, 1, 0.8f}, {2, 0.2f, 0.45f}, {3, 0.05f, 0.2f}, {5.4f, 0.13f, 0.07f}, {8.9f, 0.04f, 0.03f}}}},
    {"bell", Struck, 0.002f, 0.8f, 0.6f, {{{1, 1, 1}, {2, 0.3f, 0.7f}, {2.76f, 0.2f, 0.4f}, {5.4f, 0.12f, 0.15f}}}},
    {"marimba", Struck, 0.002f, 0.2f, 0.3f, {{{1, 1, 0.3f}, {3.93f, 0.25f, 0.08f}, {9.6f, 0.08f, 0.02f}}}},
    {"piano",
     Struck,
     0.003f,
     0.12f,
     0.35f,
     {{{1, 1, 0.9f}, {2, 0.5f, 0.6f}, {3.004f, 0.28f, 0.4f}, {4.01f, 0.14f, 0.25f}, {5.02f, 0.08f, 0.15f}}}},
    // Round below, with enough above it for the loudspeaker of a phone.
    {"bass",
     Struck,
     0.006f,
     0.07f,
     0.05f,
     {{{1, 1, 0.6f}, {2, 0.6f, 0.45f}, {3, 0.36f, 0.3f}, {4, 0.22f, 0.2f}, {5, 0.14f, 0.12f}, {7, 0.06f, 0.05f}}}},
    {.name = "harp", .kind = Plucked, .release = 0.4f, .echo = 0.5f, .bright = 0.5f, .rings = 2.2f},
    {.name = "guitar", .kind = Plucked, .release = 0.15f, .echo = 0.3f, .bright = 0.7f, .rings = 1.8f},
    {.name = "pizzicato", .kind = Plucked, .release = 0.12f, .echo = 0.5f, .bright = 0.35f, .rings = 0.5f},
    {"flute", Blown, 0.05f, 0.09f, 0.5f, {{{1, 1}, {2, 0.22f}, {3, 0.12f}, {4, 0.03f}}}, 0.004f},
    {"whistle", Blown, 0.04f, 0.07f, 0.6f, {{{1, 1}, {2, 0.06f}}}, 0.007f},
    {"clarinet", Blown, 0.04f, 0.07f, 0.4f, {{{1, 1}, {2, 0.04f}, {3, 0.42f}, {5, 0.2f}, {7, 0.08f}}}, 0.002f},
    {"accordion",
     Blown,
     0.05f,
     0.08f,
     0.3f,
     {{{1, 1}, {2, 0.6f}, {3, 0.42f}, {4, 0.26f}, {5, 0.16f}, {6, 0.1f}}},
     0,
     0.004f},
    {"horn", Blown, 0.07f, 0.12f, 0.6f, {{{1, 1}, {2, 0.6f}, {3, 0.32f}, {4, 0.15f}, {5, 0.06f}}}, 0.002f, 0.001f},
    {"strings",
     Blown,
     0.22f,
     0.35f,
     0.6f,
     {{{1, 1}, {2, 0.5f}, {3, 0.3f}, {4, 0.2f}, {5, 0.12f}, {6, 0.07f}}},
     0.003f,
     0.0035f},
};

// Adds a sine that fades, by turning a point around: much faster than asking for each sine.
void AddTone(std::vector<float>& to, float pitch, float loud, float decay, float phase = 0) {
  // Samples at this rate can hold pitches up to 22050 Hz, and higher ones would come back as false
  // low tones. The limit here is 17640 Hz.
  if (pitch > 0.4f * kRate || loud == 0) return;
  // The fade is part of the turn: the point moves a little towards the centre with each sample,
  // until 1/e, about 0.37, is left after decay seconds. A decay of 0 means no fading.
  float fade = decay > 0 ? std::exp(-1 / (decay * kRate)) : 1;
  float c = std::cos(kTurn * pitch / kRate) * fade, s = std::sin(kTurn * pitch / kRate) * fade;
  float x = loud * std::cos(phase), y = loud * std::sin(phase);
  for (float& sample : to) {
    sample += y;
    float turned = x * c - y * s;
    y = x * s + y * c;
    x = turned;
  }
}

// A string is a loop of noise that loses its sharpness at every round.
template <class Noise>
void Pluck(std::vector<float>& to, const Instrument& how, float pitch, Noise noise) {
  // Averaging two neighbours below delays the sound by half a sample, which is taken off here. At
  // 440 Hz the period is 100.23, less 0.5 makes 99.73; the loop gets 99 cells, and the filter that
  // computes out supplies the other 0.73.
  float period = kRate / pitch - 0.5f;
  int length = int(period - 0.1f);
  float rest = period - float(length), tune = (1 - rest) / (1 + rest);
  std::vector<float> loop(size_t(length), 0.f);
  float smooth = 0, mean = 0;
  for (int pass = 0; pass < 2; ++pass) {  // the second begins where the first has settled
    for (float& one : loop) one = smooth += (noise() - smooth) * how.bright;
  }
  // Averaging neighbours does not weaken a constant offset, so it would outlast the sharper parts
  // of the tone; it is taken out first.
  for (float one : loop) mean += one / float(length);
  float loudest = 1e-6f;
  for (float& one : loop) loudest = std::max(loudest, std::fabs(one -= mean));
  for (float& one : loop) one /= loudest;
  // The loss of one round, such that a thousandth is left after rings seconds: with rings at 2 and
  // 440 Hz, some 884 rounds that keep 0.992 each.
  float keeps = std::pow(0.001f, period / (how.rings * kRate)), last = 0, before = 0, out = 0;
  size_t at = 0;
  for (float& sample : to) {
    float heard = loop[at];
    sample += heard;
    float soft = keeps * 0.5f * (heard + last);
    last = heard;
    out = tune * soft + before - tune * out;  // the part of a sample that the loop is too short
    before = soft;
    loop[at] = out;
    at = (at + 1) % loop.size();
  }
}

}  // namespace

const Instrument* FindInstrument(std::string_view name) {
  for (const Instrument& one : kInstruments) {
    if (one.name == name) return &one;
  }
  return nullptr;
}
// The letters are the cases of Hit. One that is added here needs a case there, or it stays silent.
bool IsDrum(char name) { return std::string_view("kshwtox").find(name) != std::string_view::npos; }

Band::Band(float seconds, Plays how) : how_(how) {
  for (auto* track : {&left_, &right_, &echo_}) track->resize(size_t(seconds * kRate));
}

float Band::Noise() {
  // The product wraps at 32 bits; read as signed and divided by 2^31 it lies between -1 and 1.
  // From 1 the first step gives 1015568748, which is 0.47.
  noise_ = noise_ * 1664525 + 1013904223;
  return float(int32_t(noise_)) / 2147483648.f;
}

// The same loudness for everything at its loudest moment, so that volumes compare.
static float Loudness(const std::vector<float>& sound) {
  constexpr size_t kMoment = kRate / 20;
  // The tiny start keeps Add from dividing by zero when a sound is silent. The sum slides over
  // 2205 samples, and as doubles its many additions and subtractions pile up little rounding.
  double loudest = 1e-9, power = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    power += double(sound[i]) * sound[i];
    if (i >= kMoment) power -= double(sound[i - kMoment]) * sound[i - kMoment];
    loudest = std::max(loudest, power);
  }
  return float(std::sqrt(loudest / kMoment));
}

void Band::Add(const std::vector<float>& sound, float from, float volume, float side, float echo) {
  volume *= 0.5f / Loudness(sound);
  // The squares of l and r have the same sum at each side, so a sound does not get louder in the
  // middle: -1 is left only, 0 gives 0.71 of the volume to both, 1 is right only.
  float turn = (side + 1) * engine::kPi / 4, l = volume * std::cos(turn), r = volume * std::sin(turn);
  size_t at = size_t(std::max(from, 0.f) * kRate);
  for (size_t i = 0; i < sound.size(); ++i) {
    if (how_ == Plays::Once && at + i >= left_.size()) break;
    // In a round of 10 seconds, a sound of one second that starts at 9.5 has its second half at
    // the very beginning.
    size_t to = (at + i) % left_.size();
    left_[to] += sound[i] * l;
    right_[to] += sound[i] * r;
    echo_[to] += sound[i] * volume * echo;
  }
}

void Band::Play(const Instrument& how, float pitch, float from, float lasts, float volume, float side) {
  float high = std::sqrt(440 / pitch);  // low notes ring longer
  // A struck note ends after four decays of its first partial, when 2% of that is left, or three
  // releases after its length, whichever is sooner. A marimba at A4 held for 1 s gets 1.2 s, not
  // 1.6.
  float rings = how.kind == Instrument::Struck ? std::min(how.partials[0].decay * high * 4, lasts + how.release * 3)
                                               : lasts + how.release * 3;
  std::vector<float> sound(size_t(rings * kRate), 0.f);
  if (how.kind == Instrument::Plucked) {
    Pluck(sound, how, pitch, [this] { return Noise(); });
  } else if (how.kind == Instrument::Struck) {
    for (const Partial& one : how.partials) AddTone(sound, pitch * one.ratio, one.loud, one.decay * high);
  } else {
    // One player, or three slightly apart. The vibrato comes once the note stands.
    int players = how.chorus > 0 ? 3 : 1;
    float total = 0;
    for (const Partial& one : how.partials) total += one.loud;
    for (int player = 0; player < players; ++player) {
      // Three players get -1, 0 and 1 times the chorus, a single one gets 0. Each starts at a
      // random point of the wave, so that they do not begin in step.
      float own = pitch * (1 + how.chorus * float(player - players / 2)), phase = std::fabs(Noise());
      for (size_t i = 0; i < sound.size(); ++i) {
        float t = float(i) / kRate, shake = how.vibrato * std::clamp((t - 0.15f) * 3, 0.f, 1.f);
        // The phase counts turns and is summed up, so a changing pitch bends the wave without a
        // jump. Whole turns are dropped to keep the float precise.
        phase += own * (1 + shake * std::sin(kTurn * 5.2f * t)) / kRate;
        phase -= std::floor(phase);
        // Harmonics from one sine and cosine: sin(nx) = 2 cos(x) sin((n-1)x) - sin((n-2)x).
        float twice = 2 * std::cos(kTurn * phase), one = std::sin(kTurn * phase), before = 0, sum = 0;
        int harmonic = 1;
        for (const Partial& partial : how.partials) {
          // Climbs to the harmonic of this partial: from 3 to 5 takes two steps. Empty partials
          // have ratio 0, so they take no step and add nothing.
          for (; harmonic < int(partial.ratio); ++harmonic) before = std::exchange(one, twice * one - before);
          if (partial.ratio * own < 0.4f * kRate) sum += partial.loud * one;
        }
        sound[i] += sum / total / float(players) * 1.6f;
      }
    }
  }
  for (size_t i = 0; i < sound.size(); ++i) {
    float t = float(i) / kRate, level = std::min(t / std::max(how.attack, 0.001f), 1.f);
    if (t > lasts) level *= std::exp(-(t - lasts) / how.release);
    // Three releases still leave 5%, which would click if it were cut off; the last 400 samples, 9
    // ms, bring it down.
    sound[i] *= level * std::min(1.f, float(sound.size() - i) / 400);
  }
  Add(sound, from, volume, side, how.echo);
}

void Band::Hit(char drum, float from, float volume, float side) {
  std::vector<float> sound(size_t(0.6f * kRate), 0.f);
  // Noise between two pitches, which swells and fades.
  auto hiss = [&](float low, float high, float loud, float swell, float decay) {
    // Two smoothing filters in a row: soft follows the noise up to about high, deep follows soft
    // up to about low. Their difference is what lies between.
    float a = 1 - std::exp(-kTurn * low / kRate), b = 1 - std::exp(-kTurn * high / kRate), deep = 0, soft = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
      float t = float(i) / kRate;
      soft += (Noise() - soft) * b;
      deep += (soft - deep) * a;
      sound[i] += (soft - deep) * loud * std::min(t / swell, 1.f) * std::exp(-t / decay);
    }
  };
  // A skin: its pitch falls.
  auto skin = [&](float low, float fall, float decay, float loud) {
    float phase = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
      float t = float(i) / kRate;
      // The kick starts at 52 + 90 = 142 Hz and sinks towards 52, with about a third of the way
      // left after 25 ms.
      phase += (low + fall * std::exp(-t / 0.025f)) / kRate;
      sound[i] += std::sin(kTurn * phase) * loud * std::min(t / 0.002f, 1.f) * std::exp(-t / decay);
    }
  };
  // Add brings each sound to the same loudness, so the numbers inside a case only balance the
  // parts of one drum. This one is applied to the volume, where it lasts.
  float loud = 1;  // beside the others of the kit
  switch (drum) {
    case 'k':
      skin(52, 90, 0.12f, 1);
      break;
    case 'o':
      loud = 0.8f, skin(95, 50, 0.16f, 0.8f), hiss(200, 900, 0.3f, 0.002f, 0.03f);
      break;
    case 's':
      loud = 0.4f, skin(185, 40, 0.05f, 0.25f), hiss(1200, 7000, 0.6f, 0.006f, 0.08f);
      break;
    case 'h':
      loud = 0.3f, hiss(5000, 14000, 0.5f, 0.012f, 0.025f);
      break;
    case 't':
      loud = 0.35f, hiss(6000, 15000, 0.5f, 0.004f, 0.07f), AddTone(sound, 7350, 0.05f, 0.06f),
      AddTone(sound, 9120, 0.04f, 0.05f);
      break;
    case 'w':
      loud = 0.45f, AddTone(sound, 870, 0.6f, 0.022f), AddTone(sound, 1410, 0.35f, 0.014f),
      AddTone(sound, 2350, 0.1f, 0.008f);
      break;
    case 'x':
      loud = 0.3f, AddTone(sound, 3960, 0.3f, 0.22f), AddTone(sound, 6470, 0.2f, 0.15f),
      AddTone(sound, 9010, 0.1f, 0.08f);
      break;
  }
  for (size_t i = 0; i < 400; ++i) sound[sound.size() - 1 - i] *= float(i) / 400;
  Add(sound, from, volume * loud, side, drum == 'k' ? 0.05f : 0.3f);
}

namespace {

// A small wooden hall: loops of different length that answer each other, once for each ear.
void AddEcho(const std::vector<float>& from, std::vector<float>& to, int apart, bool again) {
  struct Loop {
    std::vector<float> line;
    size_t at = 0;
    float soft = 0;
  };
  std::vector<Loop> loops, halls;
  for (int length : {1309, 1637, 1811, 1927, 2053, 2213})
    loops.push_back({std::vector<float>(size_t(length + apart), 0.f)});
  for (int length : {225, 341, 441}) halls.push_back({std::vector<float>(size_t(length + apart), 0.f)});
  // In a round the first time fills the hall, so that the beginning hears the end.
  for (int time = again ? 0 : 1; time < 2; ++time) {
    for (size_t i = 0; i < from.size(); ++i) {
      float sum = 0;
      for (Loop& loop : loops) {
        float& cell = loop.line[loop.at];
        sum += cell;
        // Each round loses some of its height here, as with wooden walls, and the 0.78 below has
        // to stay under 1 or the echo would never die away.
        loop.soft += (cell - loop.soft) * 0.55f;
        cell = from[i] + loop.soft * 0.78f;
        loop.at = (loop.at + 1) % loop.line.size();
      }
      sum /= float(loops.size());
      for (Loop& hall : halls) {
        float& cell = hall.line[hall.at];
        float out = cell - 0.5f * sum;
        cell = sum + 0.5f * out;
        sum = out;
        hall.at = (hall.at + 1) % hall.line.size();
      }
      if (time) to[i] += sum * 0.7f;
    }
  }
}

}  // namespace

std::string Band::Record(float loudness) {
  // The echo is added before the fade and the measuring, so that both take it in.
  AddEcho(echo_, left_, 0, how_ == Plays::Round);
  AddEcho(echo_, right_, 23, how_ == Plays::Round);
  size_t fades = how_ == Plays::Once ? left_.size() / 4 : 0;
  for (size_t i = 0; i < fades; ++i) {
    float level = float(i) / float(fades);
    left_[left_.size() - 1 - i] *= level;
    right_[right_.size() - 1 - i] *= level;
  }
  double power = 1e-9;
  for (size_t i = 0; i < left_.size(); ++i) power += double(left_[i]) * left_[i] + double(right_[i]) * right_[i];
  float gain = loudness / float(std::sqrt(power / double(2 * left_.size())));
  // What would be too loud is bent, not cut.
  auto bend = [](float x) {
    // Up to 0.55 nothing changes; above, the curve goes on at the same slope and flattens towards
    // 0.95, so it has no corner. 0.95 becomes 0.55 + 0.4 * tanh(1), about 0.85.
    constexpr float kStraight = 0.55f, kRoom = 0.4f;
    float over = std::fabs(x) - kStraight;
    return over <= 0 ? x : std::copysign(kStraight + kRoom * std::tanh(over / kRoom), x);
  };
  std::vector<float> both;
  both.reserve(2 * left_.size());
  for (size_t i = 0; i < left_.size(); ++i) {
    both.push_back(bend(left_[i] * gain));
    both.push_back(bend(right_[i] * gain));
  }
  return {reinterpret_cast<const char*>(both.data()), both.size() * sizeof(float)};
}

}  // namespace pack
