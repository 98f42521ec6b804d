// Every place of a run that offers something for a video, as a player goes: who leaves it may try again, who sees it to
// its end is paid, once.
#include "ads/ad_film.h"
#include "battle/battle_hub.h"
#include "engine/device.h"
#include "save/wanted.h"
#include "screens/battle/choose_skill.h"
#include "screens/doors.h"
#include "screens/guide/guide_manager.h"
#include "tests/harness/slow_video.h"
#include "tests/screens/run.h"

using namespace engine;

namespace {

// Takes up the offers of a run that are paid for with a video and checks that leaving the film
// gives nothing, seeing it out pays once, and the fight stands still meanwhile. Show() opens a
// window and waits until its buttons react, and Watch() takes one offer through the whole course.
// The number of skills before and after tells what was really given. Where the film must come
// late, a SlowVideo lets the test decide when it ends.
struct Videos : PlayedRun {
  static size_t Skills() { return GameLogic::Self()->GetSkillList().size(); }
  void Show(WindowID id) {
    ASSERT_TRUE(WindowUI::ShowWindow(id));
    play.Frames(200);  // those that give time to think have given it
  }
  // The first button leads to the one that plays it.
  void Watch(const char* button, const char* first = nullptr) {
    SCOPED_TRACE(button);
    // Some offers lie in windows that pause the game and some do not, so closing the film has to
    // bring back the state from before.
    bool paused = GameLogic::Paused();
    auto press = [&] {
      // The first tap may fail without harm, since its window can still be open from the last
      // press.
      if (first && play.Tap(first)) play.Frames(30);
      return play.Tap(button);
    };
    ASSERT_TRUE(press());
    ASSERT_TRUE(AdFilm::Shown());
    EXPECT_TRUE(GameLogic::Paused());
    EXPECT_FALSE(press()) << "under the film";
    EXPECT_TRUE(play.Tap(AdFilm::Shown()->Close->GetObject()));
    play.Frames(2);
    EXPECT_EQ(GameLogic::Paused(), paused);
    EXPECT_TRUE(press()) << "so soon there may be none: then it can be pressed again";
    play.Frames(180);
    // After being left, the film may come by itself once there is one, or need another press.
    // Either will do.
    ASSERT_TRUE(AdFilm::Shown() || press());
    // The phone is put away and taken up again under the film, which must neither end it nor open
    // the pause window.
    for (bool away : {true, false}) {
      Device::Get().SetPaused(away);
      play.Frames(20);
    }
    EXPECT_FALSE(Open(WindowID_Pause));
    EXPECT_TRUE(play.Until(600, [] { return !AdFilm::Shown(); }));
    play.Frames(5);
    EXPECT_FALSE(press()) << "it has been given";
    EXPECT_FALSE(AdFilm::Shown());
  }
};

TEST_F(Videos, PayOnceWhereverTheyAreOffered) {
  Watch("Button_BuffAd");
  EXPECT_FALSE(GameLogic::Paused());
  // Counted after the first offer, so that one has no part in the sums below.
  size_t before = Skills();
  Show(WindowID_EventDemon);
  Watch("EventDemonUIPanel/offset/Panel/Skill/Button");
  Show(WindowID_EventAngel);
  EXPECT_TRUE(play.Tap("EventAngelUIPanel/offset/Panel/Heal/Button"));
  Watch("EventAngelUIPanel/offset/Panel/Skill/Button");
  Show(WindowID_EventAdGetSkill);
  Watch("EventAdUIPanel/offset/Panel/Left/Button");
  // One each from the demon, the angel and the skill offer; the angel's healing gives none.
  EXPECT_EQ(Skills(), before + 3);
  Show(WindowID_EventBlackShop);
  Watch("EquipInfoUIPanel/offset/Panel/Button_Buy", "BlackItemOne/notbuyparent/Button_Buy");
  WindowUI::CloseWindow(WindowID_EventBlackShop);

  ChooseSkillProxy::Open(ChooseSkillProxy::eLevel);
  play.Frames(200);
  Watch("changeSkillsButton");
  play.Frames(200);
  EXPECT_TRUE(play.Tap("Column1"));
  ChooseSkillProxy::Open(ChooseSkillProxy::eFirst);
  play.Frames(200);
  EXPECT_TRUE(play.Tap("Column0"));
  Watch("Column1");
  // Three more: Column1 after the exchange, then Column0 as it is and Column1 for the video. The
  // exchange itself only changes what is offered.
  EXPECT_EQ(Skills(), before + 6);
  EXPECT_TRUE(play.Tap("ChooseSkillUIPanel/offset/closeButton"));

  Show(WindowID_EventAdTurnTable);
  Watch("EventAdTurnTableUIPanel/offset/Panel/Button_Start");
  EXPECT_TRUE(play.Until(900, [] { return !Open(WindowID_EventAdTurnTable); }));
  Show(WindowID_GameTurnTable);
  EXPECT_TRUE(play.Tap("GameTurnTableUIPanel/offset/Panel/Button_Start"));
  EXPECT_TRUE(play.Until(900, [] { return Scene::Get().Find("Button_TenAd")->Active(); }));
  play.Frames(60);
  Watch("Button_TenAd");
  Watch("Button_Ad");
  EXPECT_TRUE(play.Until(900, [] { return !Open(WindowID_GameTurnTable); }));
  EXPECT_FALSE(GameLogic::Paused());
}

// The fight went on while the video played, and a skill was not given when its window had been left.
TEST_F(Videos, MayTakeTheirTimeToCome) {
  SlowVideo video;
  auto seen = [&] {
    ASSERT_TRUE(video.Plays());
    video.End(true);
    play.Frames(5);
  };
  EXPECT_TRUE(play.Tap("Button_BuffAd"));
  // The second press while the video is awaited must neither start another nor let the game run
  // on.
  EXPECT_TRUE(play.Tap("Button_BuffAd"));
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_TRUE(play.Tap("Button_Pause"));
  EXPECT_FALSE(Open(WindowID_Pause)) << "the game stands still already";
  seen();
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_FALSE(play.Tap("Button_BuffAd"));
  play.Frames(200);

  ChooseSkillProxy::Open(ChooseSkillProxy::eFirst);
  play.Frames(200);
  EXPECT_TRUE(play.Tap("Column0"));
  play.Frames(200);
  EXPECT_TRUE(play.Tap("Column1"));
  // Taken after the video was asked for but before it ends, so the one skill more is the one that
  // comes when the window has already been closed.
  size_t before = Skills();
  EXPECT_TRUE(play.Tap("ChooseSkillUIPanel/offset/closeButton"));
  seen();
  EXPECT_EQ(Skills(), before + 1);
}

TEST_F(Videos, BringTheHunterOfABossBackToLife) {
  // A reference into the save, so the checks below see what the game takes off.
  int& lives = LocalSave::mWanted().challgenRebornTimes = 2;
  BattleHub::Get().challenge = true;
  // Rules out a recovery by the hero's own means, so the window for the video has to open.
  GameLogic::Self()->m_EntityData->mDeadRecover = 0;
  GameLogic::SendHit_Skill(GameLogic::Self(), -1'000'000'000);
  ASSERT_TRUE(play.Until(200, [] { return Open(WindowID_BattleReborn); }));
  play.Frames(20);
  Watch("BattleRebornUIPanel/offset/Panel/Button_Buy");
  EXPECT_FALSE(GameLogic::Self()->GetIsDead());
  // Watch() opened the film more than once, but just the one seen to its end takes a life: 2
  // becomes 1.
  EXPECT_EQ(lives, 1);

  lives = 0;
  play.Frames(600);  // nothing hurts it for a while
  GameLogic::SendHit_Skill(GameLogic::Self(), -1'000'000'000);
  ASSERT_TRUE(play.Until(200, [] { return Open(WindowID_BattleReborn); }));
  play.Frames(20);
  EXPECT_TRUE(play.Tap("BattleRebornUIPanel/offset/Panel/Button_Buy"));
  play.Frames(5);
  EXPECT_FALSE(AdFilm::Shown()) << "it is grey: no video brings anybody back now";
  EXPECT_TRUE(play.Until(900, [] { return Open(WindowID_GameOver); })) << "the seconds go on";
}

}  // namespace
