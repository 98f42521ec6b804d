// Packets that heroes send after a run.
#include "ads/ad_film.h"
#include "battle/battle_module_data.h"
#include "engine/scene.h"
#include "save/add_log.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/currency_fly.h"
#include "screens/main/menu_queue.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

using Type = AddLog::RedBagType;

struct RedBags : GameTest {
  RedBags() {
    play.Frames(30);
    // Both start at 0, so the tests can read a balance directly as what a packet has paid.
    LocalSave::UserInfo_SetGold(0);
    LocalSave::UserInfo_SetDiamond(0);
  }
  void Show(Type type) {
    // The window is opened by its id alone, so the kind of packet has to be set on the shared
    // AddLog before.
    AddLog::Instance()->redBagType = type;
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_RedBag));
    play.Frames(90);
  }
  // From the press to the end of the film; a film just left may need some time to come back.
  void Watch() {
    // Presses on every frame until a film is there, and not again after that. The comma makes a
    // press count as not yet done, whatever it returns.
    ASSERT_TRUE(play.Until(600, [&] { return AdFilm::Shown() || (play.Tap("ButtonCtrl_Open"), false); }));
    EXPECT_TRUE(play.Until(900, [] { return !AdFilm::Shown(); }));
    play.Frames(5);
  }
};

TEST_F(RedBags, PayWhoSeesTheVideoAndTellTheBarAtTheEnd) {
  auto& user = LocalSave::GetUserInfo();
  for (Type type : {Type::Common, Type::Rare, Type::Epic, Type::Legend}) {
    SCOPED_TRACE(int(type));
    // Only the common packet pays gold; the other three pay diamonds, which is why the limits
    // below differ so much.
    const bool gold = type == Type::Common;
    const int64_t before = gold ? user.Gold : user.Diamond;
    Show(type);
    EXPECT_TRUE(play.Tap("ButtonCtrl_Open"));
    ASSERT_TRUE(AdFilm::Shown());
    // A film left early pays nothing, but the packet stays closed and can be tried again, as Watch
    // does next.
    EXPECT_TRUE(play.Tap(AdFilm::Shown()->Close->GetObject()));
    play.Frames(60);
    EXPECT_EQ(gold ? user.Gold : user.Diamond, before) << "left too early";
    Watch();
    const int64_t won = (gold ? user.Gold : user.Diamond) - before;
    EXPECT_GE(won, gold ? 1000 : 30);
    EXPECT_LE(won, gold ? 9999 : 128);
    play.Frames(120);
    EXPECT_FALSE(play.Tap("ButtonCtrl_Open"));
    // The balance has grown already, while the amount on display waits for the flight that Button
    // Take starts. With 1500 won from 0, Gold is 1500 and Show_Gold still 0; after the flight both
    // are 1500.
    EXPECT_EQ(gold ? user.Show_Gold : user.Show_Diamond, before) << "nothing has flown yet";
    EXPECT_TRUE(play.Tap("ButtonCtrl_Take"));
    play.Frames(200);
    EXPECT_FALSE(Open(WindowID_RedBag));
    EXPECT_EQ(gold ? user.Show_Gold : user.Show_Diamond, before + won);
    EXPECT_EQ(gold ? user.Gold : user.Diamond, before + won);
  }
}

TEST_F(RedBags, GiveNothingClosedAndLoseNothingWhenARunBegins) {
  auto& user = LocalSave::GetUserInfo();
  Show(Type::Common);
  EXPECT_TRUE(play.Tap("ButtonCtrl_Close"));
  play.Frames(60);
  EXPECT_EQ(user.Gold, 0);

  Show(Type::Common);
  Watch();
  EXPECT_GT(user.Gold, 0);
  // Nobody has pressed to take the gold, so closing the window must bring the display up to the
  // balance by itself.
  WindowUI::CloseWindow(WindowID_RedBag);  // in the middle of its opening
  play.Frames(60);
  EXPECT_EQ(user.Show_Gold, user.Gold);
}

// What flew last settled the bar, and the packet was counted a second time.
TEST_F(RedBags, AreShownOnceWhateverElseLandsMeanwhile) {
  auto& user = LocalSave::GetUserInfo();
  // These 50 are in the balance at once but not yet on display; their flight is started below,
  // while the packet's own gold is still waiting.
  LocalSave::Modify_Gold(50);
  Show(Type::Common);
  Watch();
  // When this lands it may add only its own 50. If it brought the display up to the whole balance,
  // the packet would be added on top when it closes.
  CurrencyFlyCtrl::PlayGet(TableTool::Gold, 50);
  play.Frames(200);
  WindowUI::CloseWindow(WindowID_RedBag);
  EXPECT_GT(user.Gold, 1000);
  EXPECT_EQ(user.Show_Gold, user.Gold);
}

// All of it came at once, one over the other.
TEST_F(RedBags, ComeAfterWhatElseTheMenuShows) {
  WindowUI::ShowWindow(WindowID_StageList);
  WhenMenuIsFree([] { WindowUI::ShowWindow(WindowID_Language); });
  WhenMenuIsFree([] { WindowUI::ShowWindow(WindowID_RedBag); });
  // The stage list was opened directly and the other two wait in line, so each step must find
  // exactly one of the three open, in the order they were asked for.
  for (WindowID shown : {WindowID_StageList, WindowID_Language, WindowID_RedBag}) {
    play.Frames(60);
    for (WindowID one : {WindowID_StageList, WindowID_Language, WindowID_RedBag}) {
      EXPECT_EQ(Open(one), one == shown) << one << ", " << shown;
    }
    WindowUI::CloseWindow(shown);
  }
  // What still waits when a run begins must be dropped, not kept until the menu is back.
  WhenMenuIsFree([] { ADD_FAILURE() << "a run has begun"; });
  WindowUI::GameBegin();
  play.Frames(60);
  WindowUI::GameOver();
  WindowUI::ShowWindow(WindowID_Main);
  play.Frames(60);
}

// Half of the runs bring one.
TEST_F(RedBags, ComeAfterTheNewChapterThatARunHasOpened) {
  LocalSave::SetLevel(5);
  int packets = 0;
  // With an even chance for each run, eight without a packet or eight with one come up once in 128
  // times together.
  for (int run = 0; run < 8; ++run) {
    LocalSave::mStage().FirstIn = true;
    GuideManager::Get().bBattleNeedGuide = false;
    BattleModuleData::Get().SetWin(true);
    WindowUI::GameBegin();
    WindowUI::ShowWindow(WindowID_GameOver);
    ASSERT_TRUE(play.Until(900, [&] { return play.Tap("GameOverLevel/Button_Close"); }));
    ASSERT_TRUE(play.Until(300, [] { return Open(WindowID_UnlockStage); }));
    play.Frames(120);
    // The packet may have been won, but it has to wait until the window of the new chapter is
    // closed.
    EXPECT_FALSE(Open(WindowID_RedBag));
    WindowUI::CloseWindow(WindowID_UnlockStage);
    play.Frames(60);
    // Adds 1 if the packet is open and 0 if not.
    packets += Open(WindowID_RedBag);
    WindowUI::CloseWindow(WindowID_RedBag);
  }
  EXPECT_GT(packets, 0);
  EXPECT_LT(packets, 8);
}

}  // namespace
