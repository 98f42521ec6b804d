// The ladder of challenges.
#include "save/challenges.h"
#include "battle/battle_module_data.h"
#include "core/game_node.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/match/challenge_window.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

namespace {

struct Challenges : GameTest {
  // The level is set before any window opens; a test that needs another one sets it again.
  Challenges() {
    LocalSave::SetLevel(24);  // enough for each of them
    play.Frames(3);
  }
  // Shows the ladder and gives its controller for the test to look into. The 20 frames let it
  // settle, but are too few for it to have moved on to a newly reached challenge.
  ChallengeUICtrl& Open() {
    EXPECT_TRUE(WindowUI::ShowWindow(WindowID_Challenge));
    play.Frames(20);
    return *GameNode::m_Root->GetBelow<ChallengeUICtrl>();
  }
};

TEST_F(Challenges, OneThatWasJustReachedComesAfterTheOneBefore) {
  // Two successes make the third challenge the current one, which is page 2, as pages count from
  // zero. The window first shows page 1 with its reward of 60 and then rolls on to page 2 with 80.
  LocalSave::ChallengeSucceed();
  LocalSave::ChallengeSucceed();
  auto& window = Open();
  EXPECT_EQ(window.mScrollRect->GetPage(), 1);
  EXPECT_EQ(window.mInfoCtrl->Text_RewardCount->GetText(), "60");
  play.Frames(120);
  EXPECT_EQ(window.mScrollRect->GetPage(), 2);
  EXPECT_EQ(window.mInfoCtrl->Text_RewardCount->GetText(), "80");
  EXPECT_TRUE(window.mInfoCtrl->Text_RewardCount->Active());
  EXPECT_FALSE(window.mInfoCtrl->Conditions->ActiveSelf());
  // The roll is shown once: after it the save no longer says that the challenge is entered for the
  // first time.
  EXPECT_FALSE(LocalSave::Challenge_IsFirstIn());
  EXPECT_TRUE(play.Tap("Button_Close"));
  play.Frames(30);
  EXPECT_EQ(BattleModuleData::Get().GetChallenge(), nullptr) << "only looked at";
  EXPECT_EQ(BattleModuleData::Get().ActiveID(), 0);
}

TEST_F(Challenges, TheButtonBeginsIt) {
  Open();
  EXPECT_TRUE(play.Tap("Button_Challenge"));
  play.Frames(30);
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_Battle));
  // The mode of the run is the id of the challenge, and 2101 is the first of the ladder.
  EXPECT_EQ(BattleModuleData::Get().GetMode(), 2101);
  EXPECT_NE(BattleModuleData::Get().GetChallenge(), nullptr);
  WindowUI::CloseWindow(WindowID_Battle);
  play.Frames(3);
}

// Its monsters are made for that level: below it everybody died at once.
TEST_F(Challenges, NobodyBeginsOneBelowItsLevel) {
  // The level on either side of the limit. The ladder is closed and opened again for each, and the
  // words about level 10 stay on the button even when it is enabled.
  for (int level : {9, 10}) {
    LocalSave::SetLevel(level);
    ButtonCtrl& button = *Open().Button_Challenge;
    EXPECT_EQ(button.Enabled(), level == 10);
    EXPECT_EQ(button.disable_tips, "From level 10");
    WindowUI::CloseWindow(WindowID_Challenge);
  }
}

// Two fingers: one begins an activity, the other leaves the ladder before the curtain has fallen. Then the run had
// neither its challenge nor its maps.
TEST_F(Challenges, LeavingThemChangesNoRunThatBegins) {
  ASSERT_TRUE(play.Tap("Button_ModeTest"));
  // The tap was taken, but the battle is not there yet. The rest of the test has to happen in this
  // gap.
  ASSERT_FALSE(WindowUI::IsWindowOpened(WindowID_Battle));
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Challenge));
  // The handler is called directly and no frame runs since the tap, so the ladder is left while
  // the activity is still on its way.
  GameNode::m_Root->GetBelow<ChallengeUICtrl>()->Button_Close->onClick();
  ASSERT_TRUE(play.Until(60, [] { return WindowUI::IsWindowOpened(WindowID_Battle); }));
  // Closing the ladder must leave the chosen activity, 3001, and its challenge as they were.
  EXPECT_EQ(BattleModuleData::Get().ActiveID(), 3001);
  EXPECT_NE(BattleModuleData::Get().GetChallenge(), nullptr);
  WindowUI::CloseWindow(WindowID_Battle);
  play.Frames(3);
}

TEST_F(Challenges, AStepThatIsWonPaysAndLeadsToTheNext) {
  int64_t diamonds = LocalSave::GetUserInfo().Diamond;
  // Losing comes first: the ladder stays at 2101 and nothing is paid. Then the same step is won,
  // which moves it to 2102 and adds 50 diamonds. The other order would lose at 2102 and upset both
  // numbers.
  for (bool won : {false, true}) {
    Open();
    EXPECT_TRUE(play.Tap("Button_Challenge"));
    play.Frames(30);
    BattleModuleData::Get().SetWin(won);
    WindowUI::ShowWindow(WindowID_GameOver);
    EXPECT_EQ(LocalSave::Challenge_GetID(), won ? 2102 : 2101);
    EXPECT_EQ(LocalSave::GetUserInfo().Diamond, diamonds + (won ? 50 : 0));
    // The tap itself is the condition, so it is tried over and over until the button can be
    // pressed, for at most 900 frames.
    EXPECT_TRUE(play.Until(900, [&] { return play.Tap("GameOverLevel/Button_Close"); }));
    EXPECT_TRUE(play.Until(300, [] { return WindowUI::IsWindowOpened(WindowID_Main); }));
    play.Frames(10);
    // After a win the main page comes back with the ladder and the reward on top of it; after a
    // loss with neither.
    EXPECT_EQ(WindowUI::IsWindowOpened(WindowID_Challenge), won);
    EXPECT_EQ(WindowUI::IsWindowOpened(WindowID_RewardSimple), won);
  }
  // All of them: the last one can be done again, for nothing.
  while (LocalSave::Challenge_GetID() <= 2109) LocalSave::ChallengeSucceed();
  // These two are left from the win. The id has been pushed past 2109, yet the ladder opened
  // afresh still has to show its ninth card, without a reward.
  WindowUI::CloseWindow(WindowID_RewardSimple);
  WindowUI::CloseWindow(WindowID_Challenge);
  auto& card = *Open().mInfoCtrl;
  EXPECT_EQ(card.Text_Title->GetText(), "Challenge 9");
  EXPECT_FALSE(card.Text_RewardCount->Active()) << "it was promised, and not paid";
}

}  // namespace
