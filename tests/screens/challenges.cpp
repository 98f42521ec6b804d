// The ladder of challenges.
#include "battle/battle_module_data.h"
#include "core/game_node.h"
#include "save/challenges.h"
#include "screens/match/challenge_window.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

namespace {

struct Challenges : GameTest {
  Challenges() { play.Frames(3); }
  ChallengeUICtrl& Open() {
    EXPECT_TRUE(WindowUI::ShowWindow(WindowID_Challenge));
    play.Frames(20);
    return *GameNode::m_Root->GetBelow<ChallengeUICtrl>();
  }
};

TEST_F(Challenges, OneThatWasJustReachedComesAfterTheOneBefore) {
  LocalSave::ChallengeSucceed();
  LocalSave::ChallengeSucceed();
  auto& window = Open();
  EXPECT_EQ(window.mScrollRect->GetPage(), 1);
  EXPECT_EQ(window.mInfoCtrl->Text_RewardCount->GetText(), "60");
  play.Frames(120);
  EXPECT_EQ(window.mScrollRect->GetPage(), 2);
  EXPECT_EQ(window.mInfoCtrl->Text_RewardCount->GetText(), "80");
  EXPECT_FALSE(window.mInfoCtrl->Conditions->ActiveSelf());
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
  EXPECT_EQ(BattleModuleData::Get().GetMode(), 2101);
  EXPECT_NE(BattleModuleData::Get().GetChallenge(), nullptr);
  WindowUI::CloseWindow(WindowID_Battle);
  play.Frames(3);
}

}  // namespace
