/*
 * Plays sounds and music through the sound manager and looks at the audio sources that result. The
 * fixture builds an engine, the tables, a catcher for error reports, a camera and a music source
 * below it, and takes the manager last. The tests then call the manager, let time pass frame by
 * frame, and compare clips, volumes and playing states. One test measures the clips themselves: it
 * decodes their samples and weighs effects against the battle tune as a phone's speaker would give
 * them.
 */
#include <gmock/gmock.h>

#include "core/error_reports.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/ui/rect_transform.h"
#include "media/classes.h"
#include "media/shown_sound.h"
#include "media/sound_manager.h"
#include "tables/characters.h"
#include "tables/registry.h"

using namespace engine;
using Music = SoundManager::BackgroundMusicType;

namespace {

class SoundsTest : public ::testing::Test {
 protected:
  // The members below are built in their declared order before this body runs, so the camera has
  // to stay above the music source that hangs on it, and the engine above them all.
  SoundsTest() {
    AddMediaClasses(Classes::Get());
    musicSource.loop = true;
  }
  // A frame is a sixtieth of a second: 30 of them move the music on by 0.5 in a test further down.
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.Frame();
  }
  static float VolumeOf(Object* sound) { return sound->Get<AudioSource>()->volume; }

  Engine engine{{PACKED_CONTENT, {}}};
  TableTool::LocalModelManager tables{TableTool::TableFiles::Packed()};
  core::CaughtReports reports;
  Object& camera = Object::Make("CameraControlM");
  AudioSource& musicSource = Object::Make("backgroundmusic", &camera).Add<AudioSource>();
  SoundManager& sounds = SoundManager::Get();
};

TEST_F(SoundsTest, RowsNameTheClipAndItsVolume) {
  // The calls in this list run from top to bottom before the loop looks at any of them, and no
  // frame passes, so all five are still playing. A third argument of 0 comes out as the volume,
  // and the sound plays all the same.
  struct {
    Object* played;
    const char* name;
    float volume;
  } cases[] = {
      {sounds.PlayHitted(4100001, {1, 0, 2}), "Sound/hit/body", 0.8f},
      {sounds.PlayHitted(4100002, {}, 0), "Sound/hit/stone", 0},
      {sounds.PlayHitted(3100001, {}, 0), "Sound/bullet/arrow3100001", 0},  // was sought without its number
      {sounds.PlayEntityDead(4200001, {}), "Sound/dead/soft4200001", 0.7f},
      {sounds.PlayBattleSpecial(5000006, {}), "Sound/battlespecial/rescue", 0.9f},
  };
  for (auto& one : cases) {
    ASSERT_TRUE(one.played) << one.name;
    EXPECT_EQ(one.played->name, one.name);
    EXPECT_EQ(VolumeOf(one.played), one.volume) << one.name;
    EXPECT_TRUE(one.played->Get<AudioSource>()->IsPlaying()) << one.name;
  }
  EXPECT_EQ(cases[0].played->Position(), (Vec3{1, 0, 2}));
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(SoundsTest, SoundObjectsGoBackWhenTheirSoundEnds) {
  Object* first = sounds.PlayHitted(4100001, {});
  Frames(1);
  Object* second = sounds.PlayHitted(4100001, {});
  EXPECT_NE(first, second) << "they overlap";
  // With game time stopped, two seconds' worth of frames still bring the object back, so its life
  // cannot be counted in scaled time.
  Clock::Get().SetTimeScale(0);
  Frames(120);
  EXPECT_FALSE(first->Active()) << "also while the game is paused";
  EXPECT_EQ(sounds.PlayHitted(4100001, {}), first);
  EXPECT_TRUE(first->Active());
  Frames(120);
  EXPECT_FALSE(first->Active()) << "its time runs anew";

  // Both objects are idle by now, and one is destroyed from outside. Reuse has to skip it instead
  // of handing out a dead object.
  DestroyNow(second);
  EXPECT_EQ(sounds.PlayHitted(4100001, {}), first) << "a lost one is passed over";
  sounds.DeInit();
  Frames(1);
  EXPECT_TRUE(Scene::Get().Find("SoundNode")->Children().empty());
  EXPECT_TRUE(sounds.PlayHitted(4100001, {}));
}

TEST_F(SoundsTest, WhatIsMissingIsReportedOnce) {
  // Three rounds ask for an unknown row and an unknown attack clip. Every call gives null, but
  // each missing thing is reported once, so 2 reports and not 6.
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(sounds.PlayHitted(77, {}));
    EXPECT_FALSE(sounds.PlayAudioAttack("trombone", {}, 1));
  }
  EXPECT_EQ(reports.Take().size(), 2u);
}

TEST_F(SoundsTest, EveryRowAndEveryTrackCanBeHeard) {
  for (const TableTool::Sound_sound& row : tables.Sound_sound().GetAllBeans()) {
    std::string path = "Sound/" + row.Path;
    for (const char* kind : {"attack/", "bullet/", "dead/", "pick/"}) {  // asked for with the row's number
      if (row.Path.starts_with(kind)) path += std::to_string(row.ID);
    }
    EXPECT_TRUE(Resources::Get().Load<AudioClip>(path)) << row.ID << " " << path;
  }
  for (int track = 0; track < int(Music::eChange); ++track) {
    // Emptied before each track, or the clip of the one before would pass for a track that loads
    // nothing.
    musicSource.clip = nullptr;
    sounds.PlayBackgroundMusic(Music(track));
    ASSERT_TRUE(musicSource.clip) << track;
    EXPECT_GE(musicSource.clip->Length(), 16) << track;
  }
}

// Level in dB, of all of it or of what a phone's speaker gives; of the whole clip or of its loudest moment.
float Level(const AudioClip& clip, bool phone, bool loudest = false) {
  // Coefficients of a second-order high-pass at 500 Hz, with the frequency taken relative to the
  // clip's own rate. Run twice in a row, it removes the bass that a small speaker cannot give.
  const float w = 2 * 3.14159265f * 500 / float(clip.Rate()), c = std::cos(w), alpha = std::sin(w) / 1.41421356f;
  const float a0 = 1 + alpha, b = (1 + c) / 2 / a0, a1 = -2 * c / a0, a2 = (1 - alpha) / a0;
  struct {
    float x1 = 0, x2 = 0, y1 = 0, y2 = 0;
  } steps[2];  // each takes off 12 dB an octave
  // The loudest moment is sought in blocks of a twentieth of a second, otherwise the whole clip is
  // one block. The lower bound of 1 keeps an empty clip from dividing by zero.
  const int64_t part = loudest ? clip.Rate() / 20 : std::max<int64_t>(clip.Frames(), 1);
  double sum = 0, most = 0;
  for (int64_t i = 0; i < clip.Frames(); ++i) {
    if (i % part == 0) sum = 0;
    float v = float(clip.Samples()[i * clip.Channels()]) / 32768;
    for (auto& step : steps) {
      if (!phone) break;
      float y = b * (v - 2 * step.x1 + step.x2) - a1 * step.y1 - a2 * step.y2;
      // The right side is read in full before it is assigned, so the old x1 and y1 move on to x2
      // and y2.
      step = {v, step.x1, y, step.y1};
      v = y;
    }
    sum += double(v) * double(v);
    most = std::max(most, sum);
  }
  // The tiny addend keeps silence from giving the logarithm of zero: it reads as -120 dB.
  return float(10 * std::log10(most / double(part) + 1e-12));
}

// One heard the hero shoot and never hit, and no boss announce itself.
TEST_F(SoundsTest, BlowsAndWarningsAreHeardOnAPhone) {
  auto warns = [](std::string_view path) {
    return path.starts_with("hit/") || path.starts_with("touch/") || path.starts_with("monster/");
  };
  int heard = 0;
  for (const std::string& path : Resources::Get().PathsOf<AudioClip>()) {
    // The prefix is checked first, so cutting off its six letters cannot run past the end of a
    // shorter path.
    if (!path.starts_with("Sound/") || !warns(path.substr(6))) continue;
    auto clip = Resources::Get().Load<AudioClip>(path);
    clip->Decode();
    EXPECT_LT(Level(*clip, false) - Level(*clip, true), 6) << path;
    ++heard;
  }
  EXPECT_GT(heard, 20);

  sounds.PlayBackgroundMusic(Music::eBattle);
  musicSource.clip->Decode();
  // A volume of 1 adds nothing, and 0.5 takes off about 6 dB.
  auto decibels = [](float volume) { return 20 * std::log10(volume); };
  const float tune = Level(*musicSource.clip, true) + decibels(musicSource.volume);
  for (const TableTool::Sound_sound& row : tables.Sound_sound().GetAllBeans()) {
    if (!warns(row.Path)) continue;
    auto clip = Resources::Get().Load<AudioClip>("Sound/" + row.Path);
    clip->Decode();
    // The effect counts with its loudest twentieth of a second, the tune with its average, each at
    // the volume it is played with.
    EXPECT_GT(Level(*clip, true, true) + decibels(row.Volumn) - tune, 6) << row.Path << " above the tune";
  }
}

TEST_F(SoundsTest, SwitchesAreKept) {
  sounds.PlayBackgroundMusic(Music::eBattle);
  EXPECT_FALSE(sounds.ChangeSound());
  EXPECT_FALSE(sounds.PlayHitted(4100001, {}));
  EXPECT_TRUE(musicSource.IsPlaying());
  EXPECT_EQ(musicSource.volume, 0.5f);
  EXPECT_FALSE(sounds.ChangeMusic());
  EXPECT_TRUE(musicSource.IsPlaying()) << "silently";
  EXPECT_EQ(musicSource.volume, 0);

  // The switches must outlive the manager that set them. The old reference is dead from here on,
  // so the rest goes through the new one.
  DestroyNow(&sounds.GetObject());
  SoundManager& next = SoundManager::Get();
  EXPECT_FALSE(next.GetSound());
  EXPECT_FALSE(next.GetMusic());
  next.SetMusic(true);
  EXPECT_EQ(musicSource.volume, 1);
}

TEST_F(SoundsTest, AnObjectThatSoundsDoesSoWheneverItIsShown) {
  Object& effect = Object::Make("Quake");
  effect.SetActive(false);
  auto& shown = effect.Add<ShownSound>();
  shown.sound = "monster/quake", shown.volume = 0.5f;
  auto show = [&] {
    effect.SetActive(false);
    effect.SetActive(true);
    std::vector<AudioSource*> playing = Scene::Get().FindComponents<AudioSource>();
    // Other sources, such as the one for music, are in the scene too, so sound objects are picked
    // out by their clip's name.
    std::erase_if(playing, [](AudioSource* one) { return one->GetObject().name != "Sound/monster/quake"; });
    return playing;
  };
  sounds.SetSound(false);
  EXPECT_TRUE(show().empty()) << "nobody wants to hear it";
  sounds.SetSound(true);
  Object& menu = Object::Make("Menu");
  menu.Add<RectTransform>();
  effect.SetParent(&menu);
  EXPECT_TRUE(show().empty()) << "in the menu";
  effect.SetParent(nullptr);
  std::vector<AudioSource*> playing = show();
  ASSERT_EQ(playing.size(), 1u);
  EXPECT_TRUE(playing[0]->IsPlaying());
  EXPECT_EQ(playing[0]->volume, 0.5f);
  effect.SetActive(false);
  EXPECT_TRUE(playing[0]->IsPlaying()) << "it rings out";

  shown.whileShown = true, shown.lasts = 2;
  playing = show();
  // The first sound still rings, so the new one is the second in the list.
  ASSERT_EQ(playing.size(), 2u);
  EXPECT_LT(playing[1]->pitch, 0.5f) << "stretched";
  shown.Stop();
  EXPECT_FALSE(playing[1]->IsPlaying()) << "in full view";
  // After Stop the source may serve another sound. Hiding the effect must not silence it, so the
  // effect has to let go of it in Stop.
  playing[1]->Play();  // somebody else has it now
  effect.SetActive(false);
  EXPECT_TRUE(playing[1]->IsPlaying());
}

TEST_F(SoundsTest, MusicKeepsTheVolumeThatIsSetForATrackHeardBefore) {
  sounds.PlayBackgroundMusic(Music::eMain);
  EXPECT_EQ(musicSource.volume, 1);
  auto menu = musicSource.clip;
  sounds.PlayBackgroundMusic(Music::eBattle);
  EXPECT_EQ(musicSource.volume, 0.5f);
  sounds.PlayBackgroundMusic(Music::eMain);
  EXPECT_EQ(musicSource.clip, menu);
  // Coming back to a known track changes the clip but leaves the volume of the track before.
  // DeInit forgets which tracks were heard, and then the main one starts at 1 again.
  EXPECT_EQ(musicSource.volume, 0.5f);
  sounds.PlayBackgroundMusic(Music::eChange);
  EXPECT_TRUE(musicSource.IsPlaying());
  sounds.DeInit();
  sounds.PlayBackgroundMusic(Music::eMain);
  EXPECT_EQ(musicSource.volume, 1);

  Frames(30);
  sounds.PauseBackgroundMusic();
  // These frames fall into the pause and must not count, so the time stays at 0.5.
  Frames(30);
  sounds.ResumeBackgroundMusic();
  EXPECT_NEAR(musicSource.Time(), 0.5f, 1e-3f);
  sounds.StopBackgroundMusic();
  EXPECT_FALSE(musicSource.IsPlaying());
}

TEST_F(SoundsTest, FootstepsFollowGameTime) {
  AudioSource& feet = *sounds.GetObject().Get<AudioSource>();
  std::set<std::string> heard;
  int steps = 0;
  auto walk = [&](int frames) {
    steps = 0;
    for (int i = 0; i < frames; ++i) {
      // The clip is taken away before every frame: if one is there afterwards, a step was made in
      // that frame. Otherwise the old clip is put back.
      auto before = std::exchange(feet.clip, nullptr);
      engine.Frame();
      if (feet.clip) ++steps, heard.insert(feet.clip->path);
      if (!feet.clip) feet.clip = before;
    }
  };
  sounds.PlayWalk();
  walk(60 * 60);
  // 3600 frames are 60 seconds, and a step every 0.3 seconds makes 200, give or take 12.
  EXPECT_NEAR(steps, 60 / 0.3f, 12);
  EXPECT_EQ(heard.size(), 7u) << "and no eighth, which would have been reported";
  Clock::Get().SetTimeScale(0);
  walk(60);
  EXPECT_LE(steps, 1);
  // Time runs again before the walk is stopped, so that the silence that follows comes from
  // StopWalk and not from the clock.
  Clock::Get().SetTimeScale(1);
  sounds.StopWalk();
  walk(60);
  EXPECT_EQ(steps, 0);
  EXPECT_TRUE(reports.Take().empty());
}

}  // namespace
