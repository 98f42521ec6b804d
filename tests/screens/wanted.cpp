// The wanted board and the lucky wheel, as a player uses them.
#include "save/wanted.h"
#include "ads/ad_film.h"
#include "battle/battle_hub.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/notify_const.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "modes/release_mode_manager.h"
#include "player/player.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/activities/explore.h"
#include "screens/doors.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/main_window.h"
#include "screens/wanted/wanted_window.h"
#include "screens/wanted/wheel_window.h"
#include "tests/harness/game.h"
#include "tests/harness/phone.h"
#include "tests/harness/slow_video.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::mTreasure, LocalSave::mWanted, LocalSave::WantedData;

namespace {

// Drives the wanted board, its hunts and the lucky wheel by taps and compares the windows with the
// counters in the save. The fixture opens the page and switches the battle tutorial off; Tap() and
// Watch() leave time for a window or a film to finish before the next check. A SlowVideo holds a
// film back while the player goes elsewhere. The last test uses a Phone instead, which kills the
// game shortly after a press to see that payment and gain are saved together.
struct WantedTest : GameTest {
  WantedTest() {
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));  // its page is open
    play.Frames(30);
    GuideManager::Get().bBattleNeedGuide = false;
  }
  static int Tries() { return mWanted().ChallengesMake.Left(WantedData::kTries); }
  void Show(WindowID id) {
    ASSERT_TRUE(WindowUI::ShowWindow(id));
    play.Frames(60);
  }
  void Tap(const char* name) {
    EXPECT_TRUE(play.Tap(name)) << name;
    play.Frames(60);
  }
  void Watch(const char* name, bool toTheEnd = true) {
    EXPECT_TRUE(play.Tap(name)) << name;
    play.Frames(5);
    ASSERT_TRUE(AdFilm::Shown()) << name;
    // A film that is closed early must give nothing, which callers check themselves afterwards.
    if (!toTheEnd) play.Tap(AdFilm::Shown()->Close->GetObject());
    EXPECT_TRUE(play.Until(900, [] { return !AdFilm::Shown(); }));
    play.Frames(200);
  }
};

TEST_F(WantedTest, AHuntBeginsWhereverTheHeroIsChosen) {
  std::vector<std::string> counted;
  OutsideClass analytics("com.solvane.gp.sdks.analysis.Analystics",
                         {{"sendStreamEvent", [&](BridgeArguments given) {
                             auto text = ArgumentAt<std::string>(given, 0);
                             // Other events go through the same call, so those without a boss in
                             // their text are left out of the comparison at the end.
                             if (text.find("BOSS") != text.npos || text.find("Boss") != text.npos)
                               counted.push_back(text);
                             return BridgeValue();
                           }}});
  LocalSave::UserInfo_SetKey(20);
  Show(WindowID_Wanted);
  Tap("WantedUIPanel/offset/Panel/gochallgen_Button");
  EXPECT_FALSE(Open(WindowID_Wanted));
  ASSERT_TRUE(Open(WindowID_Hero));
  WindowUI::CloseWindow(WindowID_Hero);
  Show(WindowID_Wanted);  // another one is only looked at
  // Turning to the next poster changes currentBossID, but that boss is still locked, so the press
  // that follows must not leave the board.
  Tap("rightSelect_Button");
  EXPECT_EQ(mWanted().currentBossID, 1);
  Tap("WantedUIPanel/offset/Panel/gochallgen_Button");
  EXPECT_TRUE(Open(WindowID_Wanted)) << "its lock rattles";
  WindowUI::CloseWindow(WindowID_Wanted);
  // The second way in: from the menu page to the choice of hero, where the first boss has to be
  // named although another was looked at last.
  WindowUI::SendNotification(NotifyConst::MainUI::UpdatePage);
  MainModuleCtrl::GotoMainPage(1);
  play.Frames(60);
  Tap("Button_ChangeHero");
  EXPECT_EQ(Scene::Get().Find("Button_Go/Boss/Text_Boss")->Get<Text>()->GetText(), "Morvane");
  EXPECT_EQ(Tries(), 3) << "nothing has begun";
  GuideManager::Get().bBattleNeedGuide = true;  // who died in the first run had its rooms here, and no boss

  EXPECT_TRUE(play.Tap("Button_Go"));
  // A quick second press must not cost another try; 3 goes to 2 and not to 1.
  play.Tap("Button_Go");
  EXPECT_EQ(Tries(), 2);
  const int best = LocalSave::mStage().MaxLevel;
  TestPlayer player(play, TestPlayer::Good);
  int died = 0;
  std::vector<std::string> maps;
  player.onFrame = [&](const TestPlayer::Room& room, int frame) {
    // Comes before the other steps, as the hero may be dead here and has to be brought back before
    // the fight can go on.
    if (Open(WindowID_BattleReborn)) {
      play.Frames(20);
      return Watch("BattleRebornUIPanel/offset/Panel/Button_Buy");
    }
    if (room.id != 1 || frame < 60 || !GameLogic::Self()) return;
    // The hero dies once, on purpose, in the boss's room. After frame 120 everything in the list
    // of entities is struck down, so the hunt is won with one rebirth used.
    if (died == 0) {
      ++died;
      GameLogic::Self()->m_EntityData->mDeadRecover = 0;
      GameLogic::SendHit_Skill(GameLogic::Self(), -1'000'000'000);
    } else if (frame > 120) {
      for (auto& one : GameLogic::Release()->Entity().GetEntities())
        GameLogic::SendHit_Skill(one.get(), -1'000'000'000);
    }
  };
  EXPECT_TRUE(player.PlayOn([&](const TestPlayer::Room& room) { maps.push_back(room.map); }));
  EXPECT_EQ(maps.back(), "boss01B");
  EXPECT_EQ(maps.size(), 2u) << "the entrance and its boss";
  EXPECT_EQ(mWanted().challgenRebornTimes, 2);
  // One entry each for the start, the video and the win, in this order. The double press at the
  // start must not show up twice.
  EXPECT_EQ(counted, (std::vector<std::string>{"游戏内_playChallenge_BOSS1_button", "游戏内_playADBOSS_button",
                                               "游戏内_playerWinBoss1"}));
  EXPECT_TRUE(mWanted().IsOpen(1));
  // A hunt leaves the progress of the chapters as it was.
  EXPECT_EQ(LocalSave::mStage().MaxLevel, best);
  EXPECT_EQ(LocalSave::SaveExtra().GetLayerCount(1, 1), 0) << "no room of the chapter was visited";
  EXPECT_TRUE(play.Until(600, [] { return Open(WindowID_Wanted); })) << "the board shows it";
  play.Frames(300);
  auto* posters = Scene::Get().FindComponent<WantedPosters>();
  EXPECT_EQ(posters->Current(), 0) << "its prize waits: the board had turned away from it";
  EXPECT_TRUE(play.Tap("getReward_Button"));
  play.Frames(200);
  EXPECT_EQ(posters->Current(), 0) << "what it was is still shown";
  WindowUI::CloseWindow(WindowID_RewardSimple);
  play.Frames(200);
  EXPECT_EQ(posters->Current(), 0) << "the same once more can be had for a video";
  Watch("adGetReward_Button");
  WindowUI::CloseWindow(WindowID_RewardSimple);
  play.Frames(200);
  EXPECT_EQ(mWanted().currentBossID, 1);
  // Once both prizes of the first boss are taken, the board moves on to the next.
  EXPECT_EQ(posters->Current(), 1);
  WindowUI::CloseWindow(WindowID_Wanted);

  maps.clear();
  GuideManager::Get().bBattleNeedGuide = false;
  EXPECT_TRUE(player.ToMenu());
  player.onFrame = {};
  // Stops in the room after the first, which is enough to tell an ordinary run from a hunt: its
  // map is one of the chapter, and no try is taken.
  player.stop = [&] { return maps.size() >= 1 && GameLogic::Self(); };
  EXPECT_TRUE(player.PlayRun([&](const TestPlayer::Room& room) { maps.push_back(room.map); }));
  EXPECT_FALSE(GameLogic::Challenge());
  EXPECT_EQ(GameLogic::Release()->Mode().RoomGenerate()->GetRoom(1)->TMXID.substr(0, 5), "c1r01");
  EXPECT_EQ(Tries(), 2);
}

TEST_F(WantedTest, PrizesGoToTheBossOfThePress) {
  mWanted().Boss_Killed = 7;
  mWanted().currentBossID = 1;
  Show(WindowID_Wanted);
  const int64_t before = LocalSave::GetDiamond();
  // The diamonds are the last entry of a boss's prize.
  auto prize = [](int boss) { return int64_t(mWanted().Prize(boss).back().count); };
  EXPECT_TRUE(play.Tap("getReward_Button"));
  // The second press falls into the first one's showing and must not pay again.
  play.Tap("getReward_Button");
  play.Frames(200);
  EXPECT_EQ(LocalSave::GetDiamond(), before + prize(1));
  WindowUI::CloseWindow(WindowID_RewardSimple);  // the openings of boxes
  play.Frames(60);
  Watch("adGetReward_Button", false);
  EXPECT_FALSE(mWanted().IsTaken(1, true)) << "it was left";
  SlowVideo video;
  EXPECT_TRUE(play.Tap("adGetReward_Button"));
  play.Frames(30);
  ASSERT_TRUE(video.Plays());
  // The board is turned to another boss and then closed while the video is awaited. The prize
  // still has to go to boss 1, for whom the button was pressed.
  Scene::Get().FindComponent<WantedPosters>()->GotoInt(2, false);
  WindowUI::CloseWindow(WindowID_Wanted);
  video.End(true);
  play.Frames(200);
  EXPECT_TRUE(mWanted().IsTaken(1, true));
  EXPECT_FALSE(mWanted().IsTaken(2, true));
  // Once for the plain prize and once for the video; the film that was left added nothing.
  EXPECT_EQ(LocalSave::GetDiamond(), before + 2 * prize(1));
}

TEST_F(WantedTest, WhoHasNoTryIsShownWhereOneIs) {
  // Without a try the press starts no hunt but points to the video, and one video makes 0 into 1.
  mWanted().ChallengesMake.left = 0;
  Show(WindowID_Wanted);
  Tap("WantedUIPanel/offset/Panel/gochallgen_Button");
  EXPECT_TRUE(Open(WindowID_Wanted));
  EXPECT_TRUE(Scene::Get().Find("wantedGuide")->Active());
  EXPECT_FALSE(GameLogic::Challenge());
  Watch("adColl_Button");
  EXPECT_EQ(Tries(), 1);
  EXPECT_FALSE(Scene::Get().Find("wantedGuide")->Active());
}

// --- the wheel ---

TEST_F(WantedTest, TheWheelPaysAtThePress) {
  // Five draws cost 270 and one costs 60. After the five, 119 are left, enough for one more, so
  // the refusal below comes from the turning wheel and not from the price.
  LocalSave::UserInfo_SetDiamond(270 + 60 + 59);
  Show(WindowID_Treasure);
  for (auto& prize : Scene::Get().FindComponent<TreasureUICtrl>()->items->Cells()) {
    EXPECT_TRUE(play.Tap(prize->mButton->GetObject()));
    EXPECT_TRUE(Open(WindowID_EquipInfo)) << prize->equipdata->EquipID;
    play.Frames(30);
    WindowUI::CloseWindow(WindowID_EquipInfo);
    play.Frames(30);
  }
  // Luck grows by one for each draw at the press itself, so the difference tells how many were
  // paid for before the wheel has stopped. The second tap is there to be ignored.
  auto took = [&](const char* button) {
    int luck = mTreasure().LuckyValue;
    EXPECT_TRUE(play.Tap(button)) << button;
    play.Tap(button);
    return mTreasure().LuckyValue - luck;
  };
  EXPECT_EQ(took("daimoGetFive_Button"), 5) << "once";
  play.Frames(60);
  EXPECT_FALSE(play.Tap("daimoGetOne_Button")) << "it turns";
  EXPECT_TRUE(play.Until(3000, [] { return Open(WindowID_TreasureReward); }));
  play.Frames(60);
  EXPECT_EQ(Scene::Get().FindComponent<TreasureRewardUICtrl>()->items->Cells().size(), 5u);
  Tap("TreasureRewardUIPanel/offset/Button_Sure");
  play.Frames(120);

  LocalSave::UserInfo_SetDiamond(60);
  EXPECT_EQ(took("daimoGetOne_Button"), 1);
  play.Frames(60);
  // The draw is already paid, so closing the window must not lose it: the result opens without the
  // wheel, and just once.
  Tap("TreasureUIPanel/offset/Panel/Button_Close");  // in the middle of it
  EXPECT_FALSE(Open(WindowID_Treasure));
  EXPECT_TRUE(play.Until(300, [] { return Open(WindowID_TreasureReward); })) << "what it has brought is shown";
  play.Frames(60);
  Tap("TreasureRewardUIPanel/offset/Button_Sure");
  play.Frames(900);
  EXPECT_FALSE(Open(WindowID_TreasureReward)) << "once";
  // One diamond short of a draw, and no window in the way that could be the reason instead.
  LocalSave::UserInfo_SetDiamond(59);
  Show(WindowID_Treasure);
  EXPECT_EQ(took("daimoGetOne_Button"), 0) << "nothing lies over it, but a diamond is missing";

  // With the turning skipped, the result has to be there as soon as the film has ended.
  Tap("jumpAnimToggle");
  Watch("adGet_Button", false);
  EXPECT_TRUE(mTreasure().HasFreeDraw());
  const int luck = mTreasure().LuckyValue;
  Watch("adGet_Button");
  EXPECT_EQ(mTreasure().LuckyValue, luck + 1);
  ASSERT_TRUE(Open(WindowID_TreasureReward)) << "at once";
  Tap("Button_Again");
  EXPECT_FALSE(AdFilm::Shown()) << "there is no other free one yet";
  // Puts a free draw back by hand instead of waiting for it, so the button that just refused has
  // to offer a film now.
  mTreasure().adtime.Add(LocalSave::TreasureData::kDraws, 1);
  play.Frames(5);
  Watch("TreasureRewardUIPanel/offset/Button_Again");
  EXPECT_EQ(mTreasure().LuckyValue, luck + 2);
  EXPECT_TRUE(Open(WindowID_TreasureReward)) << "with what came now";
}

// Each turn had left a loop of blinking lamps behind, and they flickered.
TEST_F(WantedTest, ItsLampsBlinkInOneBeatHoweverOftenItWasTurned) {
  LocalSave::UserInfo_SetDiamond(3 * 60);
  Show(WindowID_Treasure);
  auto& lamps = Scene::Get().FindComponent<TreasureUICtrl>()->copylamp->Parent()->Children();
  // Counts how often the last lamp goes on or off in 300 frames. About 10 changes mean one in 30
  // frames; further loops would add their own.
  auto changes = [&] {
    int count = 0;
    for (int frame = 0; frame < 300; ++frame) {
      const bool lit = lamps.back()->ActiveSelf();
      play.Frames(1);
      count += lamps.back()->ActiveSelf() != lit;
    }
    return count;
  };
  const int once = changes();
  EXPECT_NEAR(once, 10, 1);
  for (int turn = 0; turn < 3; ++turn) {
    Tap("daimoGetOne_Button");
    ASSERT_TRUE(play.Until(3000, [] { return Open(WindowID_TreasureReward); }));
    play.Frames(60);
    Tap("TreasureRewardUIPanel/offset/Button_Sure");
    // Waits 120, 127 and 134 frames, so the turns begin at different points of the beat and loops
    // left behind could not hide by running in step.
    play.Frames(120 + 7 * turn);
  }
  EXPECT_NEAR(changes(), once, 1);
}

// Its draws come back every five minutes, and the number on the tab never went.
TEST_F(WantedTest, TheMenuTellsOfTheWheelsVideosOnceASitting) {
  const int waits = ExploreWaits();
  Show(WindowID_Treasure);
  WindowUI::CloseWindow(WindowID_Treasure);
  EXPECT_TRUE(mTreasure().HasFreeDraw());
  // Having opened the wheel is enough to take it off the count, although the free draw is still
  // there.
  EXPECT_EQ(ExploreWaits(), waits - 1);
}

// The phone kills the game so many frames after a press.
TEST(WantedPhone, PaidAndMarkedOrNeither) {
  Phone phone;
  auto show = [&](WindowID id) {
    phone.Pass(30);
    EXPECT_TRUE(WindowUI::ShowWindow(id));
    phone.Pass(60);
  };
  for (int frames : {0, 1, 3, 40}) {
    SCOPED_TRACE(frames);
    // The save outlives each kill, so each round sets its own start for diamonds, luck, bosses and
    // tries.
    LocalSave::UserInfo_SetDiamond(270);
    mTreasure().LuckyValue = 0;
    mWanted().Boss_Killed = 1, mWanted().Boss_getAward = 0;
    mWanted().ChallengesMake.left = 3;
    mWanted().Refresh();
    show(WindowID_Treasure);
    EXPECT_TRUE(phone.play->Tap("daimoGetFive_Button"));
    phone.Pass(frames);
    phone.Kill();
    // Which of the two happened may differ with the number of frames. What must not be is five
    // draws without payment or payment without draws.
    EXPECT_EQ(mTreasure().LuckyValue == 5, LocalSave::GetDiamond() != 270);

    // Read after the restart, as the kill may have kept or undone the payment for the wheel.
    const int64_t before = LocalSave::GetDiamond();
    show(WindowID_Wanted);
    EXPECT_EQ(Scene::Get().FindComponent<WantedPosters>()->Current(), 1) << "whoever is next";
    // The board opens at the next boss, so the one whose prize waits is a step to the left.
    EXPECT_TRUE(phone.play->Tap("leftSelect_Button"));
    phone.Pass(30);
    EXPECT_TRUE(phone.play->Tap("getReward_Button"));
    phone.Pass(frames);
    phone.Kill();
    EXPECT_EQ(mWanted().IsTaken(0, false), LocalSave::GetDiamond() > before);

    show(WindowID_Wanted);
    EXPECT_TRUE(phone.play->Tap("WantedUIPanel/offset/Panel/gochallgen_Button"));
    phone.Pass(60);
    EXPECT_TRUE(phone.play->Tap("Button_Go"));
    // 0, 10, 30 or 400 frames, so the kill comes anywhere from the press to well after it.
    phone.Pass(10 * frames);
    phone.Kill();
    phone.Pass(120);
    EXPECT_FALSE(GameLogic::Challenge());
    EXPECT_FALSE(Open(WindowID_Battle)) << "a hunt is not taken up again";
    EXPECT_TRUE(Open(WindowID_Main));
  }
}

}  // namespace
