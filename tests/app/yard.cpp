// The sample scene, played by fingers.
#include "tests/harness/yard.h"
#include "engine/audio/audio_source.h"
#include "engine/graphics/graphics.h"
#include "engine/scene.h"
#include "engine/ui/text.h"
#include "tests/harness/game.h"

using namespace engine;

namespace {

struct YardTest : GameTest {
  YardTest() {
    play.Frames(2);
    OpenYard();
    play.Frames(2);
  }
};

}  // namespace

TEST_F(YardTest, TheHeroWalksUnderTheStickAndWallsStopHim) {
  Object* hero = Scene::Get().FindComponent<YardEye>()->Hero.get();  // the menu has one too
  ASSERT_TRUE(hero);
  struct Way {
    Vec2 pull;
    Vec3 mostlyTo;
  };
  // Screen y and world z go the same way: a pull of 90 along y walks him towards +z.
  for (Way way :
       {Way{{90, 0}, {1, 0, 0}}, Way{{0, -90}, {0, 0, -1}}, Way{{-90, 0}, {-1, 0, 0}}, Way{{0, 90}, {0, 0, 1}}}) {
    Vec3 start = hero->Position();
    // The finger stays down until LetGo, so the stick pulls through all the frames below.
    play.Slide({360, 300}, Vec2{360, 300} + way.pull, 5, false);
    play.Frames(15);
    EXPECT_GT(Dot(hero->Position() - start, way.mostlyTo), 0.3f) << way.pull.x << " " << way.pull.y;
    // Four seconds bring him to something solid. In the half second after that he may move by less
    // than 0.01 although the stick still pulls.
    play.Frames(240);
    Vec3 stopped = hero->Position();
    play.Frames(30);
    EXPECT_LT((hero->Position() - stopped).Length(), 0.01f) << "a wall, a stone or the pool holds him";
    EXPECT_LT(std::abs(stopped.x), 3);
    EXPECT_LT(std::abs(stopped.z), 6.2f);
    play.LetGo();
  }
}

TEST_F(YardTest, ThePanelScrollsPressesAndTurnsPages) {
  play.Frames(2);
  ASSERT_TRUE(play.Tap("Open"));
  play.Frames(30);
  for (int i = 0; i < 6; ++i) play.Tap("Count");
  EXPECT_EQ(Scene::Get().Find("Counted")->Get<Text>()->GetText(), "Pressed 5 times") << "then it is locked";

  Object* row = Scene::Get().Find("Row0");
  float before = row->Position().y;
  play.Slide({360, 700}, {360, 950}, 10);
  EXPECT_GT(row->Position().y, before + 100);

  Object* page = Scene::Get().Find("Page1");
  // 250 to the left turns one page. After a second to settle, the centre of Page1 is at 360, the
  // middle of a width of 720.
  play.Slide({500, 540}, {250, 540}, 6);
  play.Frames(60);
  EXPECT_NEAR(page->GetRect()->WorldRect().Centre().x, 360, 2);
}

TEST_F(YardTest, TheJukeboxPlaysWhatThereIs) {
  auto tip = [] {
    // Tips pile up under FrontTips, so the newest is at the back; GetBelow may find no text in it.
    auto* text = Scene::Get().Find("FrontTips")->Children().back()->GetBelow<Text>();  // the last one
    return text ? text->GetText() : "";
  };
  play.Tap("NextTune");
  EXPECT_EQ(tip(), "Sound/BG/Plotbg");
  play.Tap("NextSound");
  EXPECT_EQ(tip(), "1001  UI/go");
  EXPECT_TRUE(Scene::Get().Find("backgroundmusic")->Get<AudioSource>()->IsPlaying());
}

TEST_F(YardTest, TheYardLooksAsBefore) {
  play.Frames(40);
  EXPECT_TRUE(LooksAsBefore(Graphics::Get().TakePicture(360, 640), "yard"));
}
