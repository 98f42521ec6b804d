/*
 * Checks sound at three levels. AudioSource is driven by engine frames of a sixtieth of a second;
 * Mixer is asked for blocks of stereo samples, which are then examined; clips come from made-up
 * samples, from the packed content or from a broken text. Only one test opens a device, and there
 * the device's own thread moves the sounds instead of the frames.
 */
#include "engine/audio/audio_source.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <thread>

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/scene.h"

using namespace engine;

namespace {

// One second of the loudest tone there is.
std::shared_ptr<AudioClip> Second(int rate = 8000) {
  // All samples are equal, so a voice at volume 0.5 shows as a steady 0.5 in the mix, and a jump
  // between neighbours can only come from the mixer.
  std::vector<int16_t> samples(size_t(rate), 32767);
  return AudioClip::FromSamples(samples, 1, rate);
}

class AudioTest : public ::testing::Test {
 protected:
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.Frame();
  }
  // Must stay the first member: the object and its source are made in a running engine.
  Engine engine{{PACKED_CONTENT, {}}};
  Object& object = Object::Make("Speaker");
  AudioSource& source = object.Add<AudioSource>();
};

TEST_F(AudioTest, ASoundEndsWithItsClip) {
  source.clip = Second();
  source.volume = 0;  // silent ones last as long
  source.Play();
  // 59 frames are 59/60 of a second. The 60th reaches the end of the clip, and a sound that has
  // ended gives its time as 0.
  Frames(59);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.Time(), 59 / 60.f, 1e-4f);
  Frames(1);
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_EQ(source.Time(), 0);
}

TEST_F(AudioTest, AHigherPitchIsShorter) {
  source.clip = Second();
  source.pitch = 2;
  source.Play();
  // At pitch 2 the second lasts 30 frames. 29 leave it running, and 31 are past the end even if
  // rounding delays it by a frame.
  Frames(29);
  EXPECT_TRUE(source.IsPlaying());
  Frames(2);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, PauseLoopAndHide) {
  source.clip = Second();
  source.Play();
  Frames(30);
  source.Pause();
  Frames(100);
  EXPECT_FALSE(source.IsPlaying());
  source.Resume();
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.Time(), 0.5f, 1e-4f) << "time stood still";
  source.Play();
  EXPECT_EQ(source.Time(), 0) << "from the start";

  source.loop = true;
  source.Play();
  // 150 frames are 2.5 seconds: two whole rounds and half of the third.
  Frames(150);
  EXPECT_NEAR(source.Time(), 0.5f, 1e-3f) << "third round";
  // No frame runs between hiding and showing, so the sound must end in the call itself.
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_FALSE(source.IsPlaying()) << "hiding ends a sound";
}

TEST_F(AudioTest, PackedSoundsAreDecodedAndTheSumNeverClips) {
  // Another test loads this clip as "Sound/UI/click": paths are found whatever their case.
  auto click = Resources::Get().Load<AudioClip>("sound/ui/CLICK");
  ASSERT_TRUE(click);
  EXPECT_GT(click->Length(), 0.05f);
  click->Decode();
  EXPECT_EQ(click->Ready(), click->Frames());

  Mixer mixer;
  mixer.Play(click, 1, false);
  std::vector<float> heard(2 * 2048);
  mixer.Mix(heard.data(), 2048, 44100);
  EXPECT_GT(*std::max_element(heard.begin(), heard.end()), 0.2f);

  // Each call makes a clip of its own, so these count as twenty different sounds. Simply added
  // they would come to about 20, yet the mix must stay within 1.
  for (int i = 0; i < 20; ++i) mixer.Play(Second(), 1, false);
  mixer.Mix(heard.data(), 2048, 44100);
  float loudest = *std::max_element(heard.begin(), heard.end());
  EXPECT_GT(loudest, 0.9f);
  EXPECT_LE(loudest, 1);
}

TEST_F(AudioTest, TheSameSoundManyTimesAtOnceIsNotManyTimesAsLoud) {
  Mixer mixer;
  auto clip = Second();
  // Here the voices share one clip. Plain adding would give 10 * 0.1 = 1 and a single voice 0.1;
  // the result must lie between.
  for (int i = 0; i < 10; ++i) mixer.Play(clip, 0.1f, false);
  std::vector<float> heard(2 * 64);
  mixer.Mix(heard.data(), 64, 44100);
  EXPECT_GT(heard[0], 0.2f);
  EXPECT_LT(heard[0], 0.35f);
}

TEST_F(AudioTest, WhatIsStoppedFadesWithoutAClick) {
  Mixer mixer;
  auto voice = mixer.Play(Second(), 0.5f, false);
  std::vector<float> heard(2 * 512);
  mixer.Mix(heard.data(), 512, 44100);
  // The next block has to glide from 0.5 to 0. Spread over its 512 frames that is a step of about
  // 0.001, well under the 0.01 allowed; an abrupt end would be a step of 0.5.
  mixer.SetVolume(voice, 0);
  mixer.Mix(heard.data(), 512, 44100);
  float before = 0.5f;
  for (float value : heard) {
    EXPECT_LT(std::fabs(value - before), 0.01f);
    before = value;
  }
  EXPECT_EQ(heard.back(), 0);
}

TEST_F(AudioTest, ADeviceMovesItsSoundsInItsOwnThread) {
  // SDL's dummy driver needs no sound hardware. The variable is set only while the device opens,
  // so later tests do not inherit it.
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Mixer mixer;
  ASSERT_TRUE(mixer.OpenDevice());
  unsetenv("SDL_AUDIODRIVER");
  auto click = Resources::Get().Load<AudioClip>("Sound/UI/click");
  auto voice = mixer.Play(click, 1, false);
  auto start = std::chrono::steady_clock::now();
  std::chrono::duration<float> waited{};
  // The limit of 5 seconds turns a device that never plays into a failure instead of a hang.
  while (mixer.IsPlaying(voice) && waited.count() < 5) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // Each call passes a whole second. If it counted, the click would be over after the first
    // round and the lower limit on waited would fail.
    mixer.Advance(1);  // the frame's clock has no say here
    waited = std::chrono::steady_clock::now() - start;
  }
  EXPECT_GE(waited.count(), click->Length() / 2) << "blocks are taken a little ahead";
  EXPECT_LT(waited.count(), 5);
  EXPECT_EQ(click->Ready(), click->Frames());
}

TEST_F(AudioTest, ABrokenFileIsReportedOnceAndKnocks) {
  std::vector<std::string> reports;
  int listener = AddLogListener([&](std::string_view text, std::string_view, LogKind, bool ours) {
    if (ours) reports.emplace_back(text);
  });
  Resources::Get().AddFile({"Sound/Bad", "ogg", "OggS and nothing more", "a.xml", 3});
  source.clip = Resources::Get().Load<AudioClip>("Sound/Bad");
  ASSERT_TRUE(source.clip);
  // The second load returns the same clip and adds no report. In place of the broken sound stands
  // one of more than 0.1 seconds.
  EXPECT_EQ(source.clip, Resources::Get().Load<AudioClip>("Sound/Bad"));
  EXPECT_GT(source.clip->Length(), 0.1f);
  EXPECT_THAT(reports, testing::ElementsAre("a.xml:3: not an OGG file with a sound"));
  EXPECT_FALSE(Resources::Get().Load<AudioClip>("Sound/None"));
  RemoveLogListener(listener);
}

}  // namespace
