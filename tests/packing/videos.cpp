/*
 * Small films, written as XML over SVG drawings, are packed into a folder and then played frame by
 * frame, to check the pictures, the sound, the end and the faults that packing names. A test of a
 * packed film packs it first, then starts an Engine on the packed folder, and only then loads the
 * clip. Time is counted in frames, sixty to the second, and colours are judged by the one pixel in
 * the middle.
 */
#include <gmock/gmock.h>

#include "engine/audio/audio_source.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/video/video_player.h"
#include "tools/pack/packer.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class VideoTest : public ::testing::Test {
 protected:
  // Writes the drawings and the film, packs them, and returns each fault as "line: text". An empty
  // list means that the packer found nothing wrong.
  std::vector<std::string> Pack(const std::string& film) {
    std::string content = files.Path("content"), picture =
                                                     "<svg xmlns='http://www.w3.org/2000/svg'><rect width='99' "
                                                     "height='99' fill='";
    EXPECT_FALSE(MakeFolders(content + "/video"));
    EXPECT_FALSE(WriteFile(content + "/video/red.svg", picture + "#ff0000'/></svg>"));
    EXPECT_FALSE(WriteFile(content + "/video/blue.svg", picture + "#0000ff'/></svg>"));
    // Both rectangles fill the drawing, so the colour in the middle tells which of the poses p0
    // and p1 is shown.
    EXPECT_FALSE(WriteFile(content + "/video/both.svg", picture + "#ff0000' class='p0'/><rect width='99' height='99' "
                                                                  "fill='#0000ff' class='p1'/></svg>"));
    EXPECT_FALSE(WriteFile(content + "/video/hole.svg",
                           "<svg xmlns='http://www.w3.org/2000/svg' width='64' height='32'><rect class='p0' width='64' "
                           "height='32'/><circle class='p1' r='9'/></svg>"));
    EXPECT_FALSE(WriteFile(content + "/video/test.xml", film));
    pack::Packer packer(content, files.Path("packed"));
    AddAll(packer, content);
    std::vector<std::string> faults;
    for (auto& fault : packer.Run()) faults.push_back(std::to_string(fault.line) + ": " + fault.text);
    return faults;
  }
  static VideoPlayer& Play(Engine& engine) {
    auto& player = Object::Make("Screen").Add<VideoPlayer>();
    player.clip = Resources::Get().Load<VideoClip>("Video/Test");
    player.Prepare();
    // Waits at most 60 frames, so a film that never gets ready cannot hang the test.
    for (int i = 0; i < 60 && !player.IsPrepared(); ++i) engine.Frame();
    player.Play();
    return player;
  }
  // Belongs to the fixture, so it outlives the Engine that a test makes as a local.
  Files files{""};
};

TEST_F(VideoTest, AFilmPlaysItsPicturesAndItsSoundAndEndsOnce) {
  ASSERT_THAT(Pack("<video width='64' height='32'><picture of='red.svg' for='1'/><picture of='blue.svg' for='1'/>\n"
                   "<sound><layer>synth 1 sine 400</layer></sound></video>"),
              ElementsAre());
  Engine engine{{files.Path("packed"), {}}};
  Object& screen = Object::Make("Screen");
  auto& speaker = screen.Add<AudioSource>();
  auto& player = screen.Add<VideoPlayer>();
  player.clip = Resources::Get().Load<VideoClip>("Video/Test");
  player.Sound = &speaker;
  ASSERT_TRUE(player.clip);
  EXPECT_NEAR(player.Length(), 2, 0.01f);
  int ends = 0;
  player.onEnd.Add([&] { ++ends; });

  player.Prepare();
  for (int i = 0; i < 60 && !player.IsPrepared(); ++i) engine.Frame();
  ASSERT_TRUE(player.IsPrepared());
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_FALSE(player.Picture()) << "none before the first";

  player.Play();
  // Row 16, column 32 of 64 by 32 pixels is the middle. The picture is fetched anew at each call,
  // as it changes while the film plays.
  auto colour = [&] { return player.Picture()->pixels.at(16 * 64 + 32); };
  uint32_t red = 0, blue = 0;
  std::vector<bool> heard;
  // Two seconds are 120 frames, so the film still plays at 119, the last frame looked at here.
  for (int frame = 1; frame < 120; ++frame) {
    engine.Frame();
    ASSERT_TRUE(player.IsPlaying()) << frame;
    EXPECT_NEAR(player.Time(), float(frame) / 60, 1e-3f);
    if (frame == 30) red = colour();
    // 0.95 and 1.05 seconds, just before and just after the sound ends.
    if (frame == 57 || frame == 63) heard.push_back(speaker.IsPlaying());
    if (frame == 90) blue = colour();
  }
  EXPECT_THAT(heard, ElementsAre(true, false)) << "the sound lasts one second";
  // Red is the lowest byte and blue the third; 200 instead of 255 leaves room for inexact colours.
  EXPECT_GT(red & 255, 200u);
  EXPECT_GT(blue >> 16 & 255, 200u);
  EXPECT_EQ(ends, 0);
  for (int i = 0; i < 30; ++i) engine.Frame();
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(player.IsPlaying());

  player.Play();
  for (int i = 0; i < 30; ++i) engine.Frame();
  EXPECT_TRUE(player.IsPlaying()) << "a second time";
  // Switching the object off stops the film, but that is no end: the count stays at 1.
  screen.SetActive(false);
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_EQ(ends, 1);
}

TEST_F(VideoTest, PosesTakeTurns) {
  ASSERT_THAT(Pack("<video width='64' height='32'><picture of='both.svg' for='2' poses='2' every='0.5'/></video>"),
              ElementsAre());
  Engine engine{{files.Path("packed"), {}}};
  VideoPlayer& player = Play(engine);
  std::string seen;
  for (int frame = 1; frame < 110; ++frame) {
    engine.Frame();
    // Frames 15, 45, 75 and 105 are the middles of the four half seconds, away from the changes.
    if (frame % 30 == 15) seen += (player.Picture()->pixels.at(16 * 64 + 32) & 255) > 128 ? "red " : "blue ";
  }
  EXPECT_EQ(seen, "red blue red blue ");
}

// Whose drawings were opaque now and then began the film anew with each, which never came to its second picture.
TEST_F(VideoTest, ADrawingWithAHoleDoesNotHoldTheFilmUp) {
  ASSERT_THAT(Pack("<video width='64' height='32' fade='0.2'><picture of='hole.svg' for='1' poses='2' every='0.1'/>"
                   "<picture of='red.svg' for='1'/></video>"),
              ElementsAre());
  Engine engine{{files.Path("packed"), {}}};
  VideoPlayer& player = Play(engine);
  // A second and a half, which is well into the second picture and past the fade of 0.2 seconds.
  for (int i = 0; i < 90; ++i) engine.Frame();
  EXPECT_GT(player.Picture()->pixels.at(16 * 64 + 32) & 255, 200u);
}

TEST_F(VideoTest, MistakesAreNamedWithTheirLine) {
  // The line breaks put each mistake on a line of its own. For the missing drawing only the line
  // is checked, not the words.
  EXPECT_THAT(Pack("<video width='64' height='32'>\n<picture of='red.svg'/>\n<picture of='green.svg' for='1'/>\n"
                   "<tune beat='0.2'>\n<voice sound='harp'>H4</voice></tune></video>"),
              ElementsAre("2: a picture is shown for longer than it fades", testing::HasSubstr("3: "),
                          "5: \"H4\" is no note here"));
  EXPECT_THAT(Pack("<video width='63' height='32'/>"),
              ElementsAre("1: a film is a <video> with an even width and height, 16 to 2048"));
}

TEST_F(VideoTest, ABrokenFilmIsReportedOnceAndPlaysAStandIn) {
  std::vector<std::string> reports;
  int listener = AddLogListener([&](std::string_view text, std::string_view, LogKind, bool ours) {
    if (ours) reports.emplace_back(text);
  });
  Engine engine{{}};
  // 5000 bytes that are no film; the report names the source and line given here, not the name
  // Bad.
  Resources::Get().AddFile({"Bad", "mp4", std::string(5000, 'x'), "bad.xml", 1});
  auto& player = Object::Make("Screen").Add<VideoPlayer>();
  int ends = 0;
  player.onEnd.Add([&] { ++ends; });
  player.clip = Resources::Get().Load<VideoClip>("Bad");
  ASSERT_TRUE(player.clip);
  player.Play();
  for (int i = 0; i < 90; ++i) engine.Frame();
  EXPECT_TRUE(player.Picture());
  EXPECT_EQ(ends, 1) << "whoever waits for its end goes on";
  EXPECT_THAT(reports, ElementsAre("bad.xml:1: not a film"));
  // The listener writes into a local of this test, so it is removed before that is gone.
  RemoveLogListener(listener);
}

}  // namespace
