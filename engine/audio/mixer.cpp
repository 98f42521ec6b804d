#include "engine/audio/mixer.h"

#include <SDL.h>

#include <cmath>
#include <mutex>
#include <optional>
#include <vector>

#include "engine/log.h"
#include "engine/threads.h"

namespace engine {
namespace {

constexpr int kRate = 44100;
constexpr float kFade = 1 / 256.f;  // volume a sample: what stops or changes does not click

struct Playing {
  Mixer::Voice id = 0;
  std::shared_ptr<AudioClip> clip;
  double at = 0;  // in the clip's own frames
  float volume = 0, wanted = 0;
  float pitch = 1;
  float share = 1;  // of its volume, when the same is heard more than once at a time
  bool loop = false, paused = false, stopped = false, ended = false;

  void MoveOn(double frames) {
    at += frames * pitch;
    double length = double(clip->Frames());
    if (at < length - 0.5) return;
    if (loop) {
      at = std::max(0.0, std::fmod(at, length));
    } else {
      ended = true;
    }
  }
};

}  // namespace

struct Mixer::Parts {
  mutable std::mutex mutex;
  std::vector<Playing> voices;  // ended ones are taken out by the main thread, which may free their clips
  Voice last = 0;
  bool paused = false;
  float loudness = 1;  // what the limiter leaves of the sum

  std::vector<std::shared_ptr<AudioClip>> undecoded;
  std::optional<Worker> decoder;  // only with a device
  SDL_AudioDeviceID device = 0;

  bool DecodeOne();
  template <class F>
  void With(Voice id, F&& change) {
    std::lock_guard lock(mutex);
    for (Playing& voice : voices) {
      if (voice.id == id && !voice.ended && !voice.stopped) return change(voice);
    }
  }
};

Mixer::Mixer() : parts_(std::make_unique<Parts>()) { parts_->voices.reserve(64); }

Mixer::~Mixer() {
  if (!parts_->device) return;
  SDL_CloseAudioDevice(parts_->device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool Mixer::OpenDevice() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return false;
  SDL_AudioSpec wanted{}, given{};
  wanted.freq = kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 512;
  wanted.userdata = this;
  wanted.callback = [](void* self, Uint8* to, int bytes) {
    static_cast<Mixer*>(self)->Mix(reinterpret_cast<float*>(to), bytes / int(2 * sizeof(float)), kRate);
  };
  parts_->device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);
  if (!parts_->device) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }
  parts_->decoder.emplace("sound", std::chrono::hours(1), [parts = parts_.get()] { return parts->DecodeOne(); });
  SDL_PauseAudioDevice(parts_->device, 0);
  return true;
}

bool Mixer::Parts::DecodeOne() {
  std::shared_ptr<AudioClip> clip;
  {
    std::lock_guard lock(mutex);
    if (undecoded.empty()) return false;
    clip = std::move(undecoded.back());  // what was asked for last is waited for most
    undecoded.pop_back();
  }
  if (clip->Ready() == 0) clip->Decode();
  return true;
}

void Mixer::SetPaused(bool paused) {
  std::lock_guard lock(parts_->mutex);
  parts_->paused = paused;
}

Mixer::Voice Mixer::Play(std::shared_ptr<AudioClip> clip, float volume, bool loop, float pitch) {
  if (!clip) return 0;
  bool decode = parts_->decoder && clip->Ready() == 0;
  Voice id;
  {
    std::lock_guard lock(parts_->mutex);
    id = ++parts_->last;
    if (decode) parts_->undecoded.push_back(clip);
    // Ten monsters hit at once sound like many, not ten times as loud as one; what is heard again and again is softer,
    // and a little so is everything in a crowd, by how much each of that is heard: a volley does not drown a blow.
    constexpr double kTogether = 0.03, kSoon = 0.3;  // seconds
    constexpr float kSoftens = 0.5f, kCrowd = 0.06f;
    float same = 0;
    for (const Playing& other : parts_->voices) {
      if (other.loop || other.ended || other.at >= kSoon * other.clip->Rate()) continue;
      same += other.clip != clip ? kCrowd * other.share : other.at < kTogether * clip->Rate() ? 1 : kSoftens;
    }
    float share = 1 / (1 + same);
    parts_->voices.push_back({.id = id,
                              .clip = std::move(clip),
                              .volume = volume * share,
                              .wanted = volume * share,
                              .pitch = pitch,
                              .share = share,
                              .loop = loop});
  }
  if (decode) parts_->decoder->Wake();
  return id;
}

void Mixer::Stop(Voice id) {
  parts_->With(id, [this](Playing& voice) {
    voice.stopped = true;
    voice.wanted = 0;
    if (!parts_->device || voice.paused || !voice.clip->Ready()) voice.ended = true;  // nothing of it is heard
  });
}
void Mixer::SetPaused(Voice id, bool paused) {
  parts_->With(id, [=](Playing& voice) { voice.paused = paused; });
}
void Mixer::SetVolume(Voice id, float volume) {
  parts_->With(id, [=](Playing& voice) { voice.wanted = volume * voice.share; });
}
bool Mixer::IsPlaying(Voice id) const {
  bool playing = false;
  parts_->With(id, [&](Playing&) { playing = true; });
  return playing;
}
double Mixer::Time(Voice id) const {
  double time = 0;
  parts_->With(id, [&](Playing& voice) { time = voice.at / voice.clip->Rate(); });
  return time;
}

void Mixer::Advance(double seconds) {
  std::lock_guard lock(parts_->mutex);
  if (!parts_->device && !parts_->paused) {
    for (Playing& voice : parts_->voices) {
      if (!voice.paused && !voice.ended) voice.MoveOn(seconds * voice.clip->Rate());
    }
  }
  std::erase_if(parts_->voices, [](const Playing& voice) { return voice.ended; });
}

void Mixer::Mix(float* to, int frames, int rate) {
  std::fill(to, to + 2 * frames, 0.f);
  std::lock_guard lock(parts_->mutex);
  if (parts_->paused) return;
  for (Playing& voice : parts_->voices) {
    const AudioClip& clip = *voice.clip;
    int64_t ready = clip.Ready();
    if (!ready) continue;  // its samples are not there yet
    const int16_t* samples = clip.Samples();
    int channels = clip.Channels();
    double step = double(clip.Rate()) / rate;
    for (int i = 0; i < frames && !voice.paused && !voice.ended; ++i) {
      int64_t first = int64_t(voice.at);
      if (first >= ready) break;  // still being decoded
      int64_t second = first + 1 < ready ? first + 1 : voice.loop ? 0 : first;
      float part = float(voice.at - double(first));
      voice.volume += std::clamp(voice.wanted - voice.volume, -kFade, kFade);
      for (int side = 0; side < 2; ++side) {
        int channel = side % channels;
        float a = samples[first * channels + channel], b = samples[second * channels + channel];
        to[2 * i + side] += (a + (b - a) * part) / 32768 * voice.volume;
      }
      voice.MoveOn(step);
      if (voice.stopped && voice.volume <= 0) voice.ended = true;
    }
  }
  // Many hits at once are turned down together instead of crackling, and come back within a fifth of a second.
  float peak = 0;
  for (int i = 0; i < 2 * frames; ++i) peak = std::max(peak, std::fabs(to[i]));
  float before = parts_->loudness, after = std::min(1.f, before + 5 * float(frames) / float(rate));
  if (peak * after > 0.98f) after = 0.98f / peak;
  for (int i = 0; i < 2 * frames; ++i) {
    float loudness = before > after ? after : before + (after - before) * float(i) / float(2 * frames);
    to[i] *= loudness;
  }
  parts_->loudness = after;
}

}  // namespace engine
