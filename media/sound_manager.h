// All sounds and the music of the game.
//
//   SoundManager::Get().PlayHitted(4100001, monster.Position());
//
// Effects are named by a row of the sound table: its path, with the id behind it where the row is a family's, and its
// volume. Every play has a sound object of its own, which goes back to its pool when it has ended.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/countdown.h"
#include "core/single.h"
#include "engine/audio/audio_source.h"
#include "engine/callback.h"
#include "engine/random.h"

// Sounds of the interface that code names.
enum class SoundUIType { ePopUI = 1000013, eRebornSecond = 1000014 };

class SoundManager : public core::Single<SoundManager> {
 public:
  enum class BackgroundMusicType {
    eMain,
    eBattle,
    ePlot,
    // The heroes 1001 to 1008 in turn.
    eVelmor,
    eDravik,
    eTorvash,
    eOmberl,
    eBrasko,
    eFennic,
    eTorvash_X,
    eMirrun_K,
    eChange,  // plays nothing
  };
  struct SoundData {
    engine::Ref<engine::Object> obj;
    engine::Ref<engine::AudioSource> audio;
  };

  static SoundManager& Get();  // the start scene's; one on an object of its own where the scene brings none

  // --- the player's two switches, kept in the settings ---
  bool GetSound() const { return bSound_; }
  bool GetMusic() const { return bMusic_; }
  void SetSound(bool on);
  void SetMusic(bool on);
  bool ChangeSound() { return SetSound(!bSound_), bSound_; }
  bool ChangeMusic() { return SetMusic(!bMusic_), bMusic_; }
  void InitSound();  // reads the switch anew
  void InitMusic();
  void UpdateMusicVolume();  // full, or silent when music is off

  // --- effects at a place. The object that sounds, none when nothing does ---
  engine::Object* PlayEntityDead(int id, engine::Vec3 pos, float higher = 1) {  // 2: an octave
    return PlayRow(id, pos, Name::WithId, -1, higher);
  }
  engine::Object* PlayBodyHit(int id, engine::Vec3 pos) { return PlayRow(id, pos, Name::WithId); }
  engine::Object* PlayGetGoods(int id, engine::Vec3 pos) { return PlayRow(id, pos, Name::WithId); }
  engine::Object* PlayBulletCreate(int id, engine::Vec3 pos) { return PlayRow(id, pos, Name::WithId); }
  engine::Object* PlayBulletDead(int id, engine::Vec3 pos) { return PlayRow(id, pos, Name::WithId); }
  engine::Object* PlayBulletHitWall(int id, engine::Vec3 pos) { return PlayRow(id, pos, Name::WithId); }
  engine::Object* PlayBattleSpecial(int id, engine::Vec3 pos) { return PlayRow(id, pos, Name::Path); }
  engine::Object* PlayMonsterSkill(int id, engine::Vec3 pos) { return PlayRow(id, pos, Name::Path); }
  // Below 0: as loud as the row says. At 0 the sound is loaded but not heard.
  engine::Object* PlayHitted(int id, engine::Vec3 pos, float volume = -1) {
    return PlayRow(id, pos, Name::Path, volume);
  }
  void PlayUI(int id, float higher = 1) { PlayRow(id, {}, Name::Path, -1, higher); }
  void PlayUI(SoundUIType type) { PlayUI(int(type)); }
  // By the clip's path below "Sound/".
  engine::Object* PlayAtPoint(std::string_view name, engine::Vec3 pos, float volume, float higher = 1);
  engine::Object* PlayAudioAttack(std::string_view path, engine::Vec3 pos, float volume) {
    return PlayAtPoint("attack/" + std::string(path), pos, volume);
  }
  void PlayBattleUI(std::string_view name) { PlayAtPoint("battlespecial/" + std::string(name), {}, 1); }

  // --- the manager's own source: one sound at a time ---
  void PlayAudioSource(std::string_view name, float volume);
  void PlayWalk() { walks_ = true; }  // footsteps until StopWalk, in game time
  void StopWalk() { walks_ = false; }

  // --- music ---
  void PlayBackgroundMusic(BackgroundMusicType type);
  void PauseBackgroundMusic();
  void ResumeBackgroundMusic();  // where it was paused
  void StopBackgroundMusic();
  void SetBackgroundVolume(float volume);
  void SoftenMusic(float to);  // to this part of its volume, until it is 1 again

  void DeInit();  // forgets clips and sound objects: the battle is over

  void Created() override;
  void FrameStep() override;

 private:
  enum class Name { Path, WithId };
  engine::Object* PlayRow(int id, engine::Vec3 pos, Name name, float volume = -1, float higher = 1);
  std::shared_ptr<engine::AudioClip> FindClip(const std::string& key, const std::string& path);
  // What comes often was recorded several times: flesh, flesh_2, flesh_3.
  using Takes = std::vector<std::shared_ptr<engine::AudioClip>>;
  const Takes& TakesOf(const std::string& key);
  SoundData MakeSound(const std::string& key);
  void DespawnSoundCallback(const std::string& name, SoundData sound);
  void ReportOnce(const std::string& text);

  std::unordered_map<std::string, std::shared_ptr<engine::AudioClip>> clips_;
  std::unordered_map<std::string, Takes> takes_;
  std::unordered_map<std::string, std::vector<SoundData>> idle_;  // those that wait longest first
  std::string name_, key_;  // of the sound that is being played; kept so that a fight takes no memory for them
  std::set<std::string> reported_;
  engine::Ref<engine::AudioSource> own_;
  engine::Generator random_ = engine::Generator::FromClock();  // not the rules' own: they must not hear of it
  bool bSound_ = true, bMusic_ = true, walks_ = false;
  float stepTime_ = 0;  // game time of the last footstep
};

// Sends a sound object back after a time, whether the game is paused or not.
class AutoDespawnSound : public Countdown {
 public:
  AutoDespawnSound() : Countdown(1, Real) {}
  using Back = engine::Callback<void(const std::string& name, SoundManager::SoundData sound)>;
  SoundManager::SoundData sounddata;
  Back callback;  // none: the object is destroyed

  void SetDespawnTime(float time) { SetSeconds(time), Start(); }
  void Fields(engine::Fields& f) { f("DespawnTime", seconds); }

 protected:
  void Over() override;
};
