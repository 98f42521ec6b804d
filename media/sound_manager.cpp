/*
 * Plays effects, footsteps and music. PlayRow turns a table id into a name, and PlayAtPoint picks
 * one of its recordings and plays it on a scene object taken from idle_ or newly made. When that
 * object's time is over, AutoDespawnSound hands it back through DespawnSoundCallback for the next
 * sound of the same key. PlayAudioSource uses the manager's own source instead, and music has its
 * own on GameNode::BackgroundMusic. DeInit empties the stores that these paths share.
 */
#include "media/sound_manager.h"

#include "core/error_reports.h"
#include "core/game_node.h"
#include "core/player_prefs.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "tables/characters.h"
#include "tables/registry.h"

using namespace engine;

namespace {

constexpr float kOffPitch = 0.04f;  // what comes again and again never sounds quite the same
constexpr float kStepEvery = 0.3f;  // seconds between footsteps

struct Track {
  const char* name;
  float volume;
};
// By BackgroundMusicType.
constexpr Track kTracks[] = {{"uibg", 1},        {"battlebg", 0.5f},    {"Plotbg", 0.5f},    {"Velmorbg", 0.5f},
                             {"Dravikbg", 0.5f}, {"Torvashbg", 0.5f},   {"Omberlbg", 0.5f},  {"Braskobg", 0.5f},
                             {"Fennicbg", 0.5f}, {"Torvash_Xbg", 0.5f}, {"Mirrun_Kbg", 0.5f}};

}  // namespace

SoundManager& SoundManager::Get() {
  if (!Instance()) {
    Object& object = Object::Make("SoundManager");
    // Must come before SoundManager, whose Created looks for this source on the same object.
    object.Add<AudioSource>();
    object.Add<SoundManager>();
  }
  return *Instance();
}

void SoundManager::Created() {
  Single::Created();
  own_ = Component::Get<AudioSource>();
  InitSound();
  InitMusic();
}

// --- switches ---

void SoundManager::InitSound() { bSound_ = PlayerPrefsEncrypt::GetBool("Sound", true); }
void SoundManager::InitMusic() {
  bMusic_ = PlayerPrefsEncrypt::GetBool("Music", true);
  UpdateMusicVolume();
}
void SoundManager::SetSound(bool on) {
  constexpr int kClick = 1000001;
  bool heard = std::exchange(bSound_, on);
  PlayerPrefsEncrypt::SetBool("Sound", on);
  if (on && !heard) PlayUI(kClick);  // that of the button came too early
}
void SoundManager::SetMusic(bool on) {
  PlayerPrefsEncrypt::SetBool("Music", bMusic_ = on);
  UpdateMusicVolume();
}
// Switching music off only sets the volume to 0; the track runs on unheard and needs no restart.
void SoundManager::UpdateMusicVolume() { SetBackgroundVolume(bMusic_ ? 1 : 0); }

// --- effects ---

Object* SoundManager::PlayRow(int id, Vec3 pos, Name name, float volume, float higher) {
  const TableTool::Sound_sound* row = Tables().Sound_sound().GetBeanById(id);
  if (!row) return ReportOnce("there is no sound " + ToText(id)), nullptr;
  name_ = row->Path;
  // Who loads one ahead does not know by which name it will be asked for.
  bool ahead = volume == 0 && !ResourceManager::Load<AudioClip>("Sound/" + name_);
  // With the path "hit" and the id 1200 the name becomes "hit1200".
  if (name == Name::WithId || ahead) name_ += ToText(id);
  // A negative volume asks for the one in the table row; 0 is a real value and plays unheard.
  return PlayAtPoint(name_, pos, volume < 0 ? row->Volumn : volume, higher);
}

Object* SoundManager::PlayAtPoint(std::string_view name, Vec3 pos, float volume, float higher) {
  if (!bSound_) return nullptr;
  key_.assign("Sound/").append(name);
  const Takes& takes = TakesOf(key_);
  if (takes.empty()) return nullptr;
  std::shared_ptr<AudioClip> clip = takes[size_t(random_.Int(0, int(takes.size())))];
  std::vector<SoundData>& idle = idle_[key_];
  // An object may have been destroyed while it was idle. Its entry must go before the front one is
  // used.
  std::erase_if(idle, [](const SoundData& one) { return !one.audio; });
  SoundData sound;
  if (idle.empty()) {
    sound = MakeSound(key_);
    if (!sound.audio) return nullptr;
  } else {
    sound = idle.front();
    // Taken out while it plays, so the same sound started again meanwhile gets another object.
    idle.erase(idle.begin());
  }
  sound.obj->SetActive(true);
  sound.obj->SetPosition(pos);
  // Reckons with the lowest pitch that can be drawn below, so the end is not cut off: a clip of 2
  // seconds at `higher` 1 gets 2 / 0.96, about 2.08 seconds.
  sound.obj->Get<AutoDespawnSound>()->SetDespawnTime(clip->Length() / (higher * (1 - kOffPitch)));
  sound.audio->clip = std::move(clip);
  sound.audio->volume = volume;
  sound.audio->pitch = higher * random_.Float(1 - kOffPitch, 1 + kOffPitch);
  sound.audio->Play();
  // The object is used again for the same key after it despawns, so what a caller keeps of it
  // belongs to this one playing.
  return sound.obj.get();
}

// A missing clip is not remembered, so it is looked for again at each call, though reported only
// once.
std::shared_ptr<AudioClip> SoundManager::FindClip(const std::string& key, const std::string& path) {
  auto known = clips_.find(key);
  if (known != clips_.end()) return known->second;
  auto clip = ResourceManager::Load<AudioClip>(path);
  if (clip) {
    clips_.emplace(key, clip);
  } else {
    ReportOnce("there is no " + path);
  }
  return clip;
}

const SoundManager::Takes& SoundManager::TakesOf(const std::string& key) {
  auto known = takes_.find(key);
  if (known != takes_.end()) return known->second;
  // The entry is made before loading and stays empty if there is no clip. A missing effect thus
  // costs one attempt until DeInit clears the list.
  Takes& takes = takes_[key];
  auto clip = FindClip(key, key);
  // Collects "hit", "hit_2", "hit_3" and so on up to the first gap; without "hit_2" a "hit_3" is
  // not found. The further ones bypass FindClip, since running out of them is normal and should
  // not be reported.
  for (int number = 2; clip; ++number) {
    takes.push_back(std::move(clip));
    clip = ResourceManager::Load<AudioClip>(key + "_" + ToText(number));
  }
  return takes;
}

SoundManager::SoundData SoundManager::MakeSound(const std::string& key) {
  auto made = ResourceManager::Load<Template>("Sound/AudioSource");
  if (!made) return ReportOnce("there is no template Sound/AudioSource"), SoundData{};
  Object& object = made->Instantiate(GameNode::SoundNode);
  // AutoDespawnSound::Over passes this name on as the key in idle_. If it differed from the key in
  // PlayAtPoint, the object would not be found again.
  object.name = key;
  SoundData sound{&object, &object.GetOrAdd<AudioSource>()};
  auto& despawn = object.GetOrAdd<AutoDespawnSound>();
  despawn.sounddata = sound;
  despawn.callback = {this, &SoundManager::DespawnSoundCallback};
  return sound;
}

void SoundManager::DespawnSoundCallback(const std::string& name, SoundData sound) {
  // Without its object there is nothing left to use again.
  if (!sound.obj) return;
  sound.obj->SetActive(false);
  idle_[name].push_back(std::move(sound));
}

void SoundManager::ReportOnce(const std::string& text) {
  if (reported_.insert(text).second) SdkManager::Bugly_Report("SoundManager", text);
}

// The idle entries go before their objects are destroyed. Music clips are forgotten too, so a
// track counts as new afterwards and starts at its own volume. What was already reported stays
// known.
void SoundManager::DeInit() {
  clips_.clear();
  takes_.clear();
  idle_.clear();
  DestroyChildren(*GameNode::SoundNode);
}

// --- the own source ---

void SoundManager::PlayAudioSource(std::string_view name, float volume) {
  if (!bSound_ || !own_) return;
  std::string key = "Sound/" + std::string(name);
  auto clip = FindClip(key, key);
  if (!clip) return;
  // There is just one source, so this takes the place of whatever it was playing.
  own_->clip = std::move(clip);
  own_->volume = volume;
  own_->Play();
}

void SoundManager::FrameStep() {
  float now = Vyx::Util::Updater::AliveTime();
  if (!bSound_ || !walks_ || now - stepTime_ <= kStepEvery) return;
  stepTime_ = now;
  // The "0" in the name is fixed, so only numbers of one digit fit, as in "walk/footstep03".
  PlayAudioSource("walk/footstep0" + ToText(random_.Int(1, 8)), 0.5f);
}

// --- music ---

static AudioSource* Music() {
  // None while the music node does not exist; every caller checks for it and then does nothing.
  return GameNode::BackgroundMusic ? GameNode::BackgroundMusic->Get<AudioSource>() : nullptr;
}

void SoundManager::PlayBackgroundMusic(BackgroundMusicType type) {
  AudioSource* music = Music();
  // As size_t a negative type becomes a huge number, so this one comparison rejects both ends.
  if (!music || size_t(type) >= std::size(kTracks)) return;
  const Track& track = kTracks[size_t(type)];
  // Has to be asked before FindClip, which enters the name in clips_.
  bool isNew = !clips_.contains(track.name);
  auto clip = FindClip(track.name, std::string("Sound/BG/") + track.name);
  // The track before falls silent rather than playing on in the wrong place.
  if (!clip) return music->Stop();
  music->clip = std::move(clip);
  if (isNew) music->volume = bMusic_ ? track.volume : 0;  // one that was heard before keeps the volume that is set
  music->Play();
}
void SoundManager::PauseBackgroundMusic() {
  if (AudioSource* music = Music()) music->Pause();
}
void SoundManager::ResumeBackgroundMusic() {
  if (AudioSource* music = Music()) music->Resume();
}
void SoundManager::StopBackgroundMusic() {
  if (AudioSource* music = Music()) music->Stop();
}
void SoundManager::SetBackgroundVolume(float volume) {
  if (AudioSource* music = Music()) music->volume = volume;
}
// Kept apart from `volume`, so switching music off and on does not undo it.
void SoundManager::SoftenMusic(float to) {
  if (AudioSource* music = Music()) music->softened = to;
}

// --- the way back ---

void AutoDespawnSound::Over() {
  // Objects from MakeSound have a callback and return to idle_; one without it has nowhere to go
  // and is destroyed.
  if (callback) {
    callback(GetObject().name, sounddata);
  } else {
    Destroy(&GetObject());
  }
}
