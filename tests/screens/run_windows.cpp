// What a player decides in a run, with impatient fingers.
#include "engine/settings.h"
#include "save/battle_in.h"
#include "save/user_info.h"
#include "screens/battle/choose_skill.h"
#include "screens/battle/reborn_window.h"
#include "tests/screens/run.h"

namespace {

struct RunWindows : RunTest {
  static size_t Learned() { return Hero().GetSkillList().size(); }
  void Die() {
    Hero().m_EntityData->mDeadRecover = 0;
    GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
    ASSERT_TRUE(play.Until(200, [] { return WindowUI::IsWindowOpened(WindowID_BattleReborn); }));
    play.Frames(20);
  }
};

TEST_F(RunWindows, ALevelUpBringsOneSkill) {
  size_t before = Learned();
  ChooseSkillProxy::Open(ChooseSkillProxy::eLevel);
  play.Frames(10);
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_FALSE(play.Tap("Column1")) << "the reels still turn";
  EXPECT_EQ(LocalSave::BattleIn_GetLevelUpSkills().size(), 9u);
  play.Frames(130);
  Taps("Column1");
  EXPECT_EQ(Learned(), before + 1);
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_ChooseSkill));
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_TRUE(LocalSave::BattleIn_GetLevelUpSkills().empty());
}

TEST_F(RunWindows, AtTheBeginningOneIsFreeAndTheRestCanBeLeft) {
  size_t before = Learned();
  ChooseSkillProxy::Open(ChooseSkillProxy::eFirst);
  play.Frames(140);
  EXPECT_FALSE(play.Tap("changeSkillsButton"));
  EXPECT_FALSE(play.Tap("closeButton"));
  Taps("Column0");
  EXPECT_EQ(Learned(), before + 1);
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_ChooseSkill));
  EXPECT_FALSE(play.Tap("Column0"));
  play.Frames(190);
  Taps("closeButton");
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_ChooseSkill));
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_EQ(Learned(), before + 1);
}

TEST_F(RunWindows, TheFirstLifeIsFreeLaterOnesCostMoreAndMore) {
  for (auto [revive, price] : {std::pair(0, 0), {1, 0}, {2, 5}, {3, 10}, {4, 20}}) {
    EXPECT_EQ(BattleRebornUICtrl::Price(revive), price);
  }
  LocalSave::UserInfo_SetDiamond(7);
  for (int left : {7, 2}) {
    Die();
    EXPECT_TRUE(GameLogic::Paused());
    Taps("Button_Buy");
    EXPECT_EQ(LocalSave::GetDiamond(), left);
    EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_BattleReborn));
    EXPECT_FALSE(Hero().GetIsDead());
    EXPECT_FALSE(GameLogic::Paused());
    play.Frames(200);  // nothing hurts it for a while
  }
  Die();
  Taps("Button_Buy");
  EXPECT_EQ(LocalSave::GetDiamond(), 2) << "not enough";
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_BattleReborn));
  play.Frames(600);
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_BattleReborn)) << "there is time to think again";
  play.Frames(80);
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_BattleReborn));
  EXPECT_FALSE(GameLogic::Self()) << "the run is over";
  EXPECT_EQ(engine::Settings::Get().GetInt("BattleRebornNumber"), 1);
}

TEST_F(RunWindows, WhoLeavesIsAskedFirstAndLosesTheRun) {
  WindowUI::ShowWindow(WindowID_Pause);
  play.Frames(30);
  EXPECT_TRUE(GameLogic::Paused());
  Taps("Button_Home");
  play.Frames(20);
  Taps("Button_Refuse");
  play.Frames(20);
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_Pause));
  Taps("Button_Home");
  play.Frames(20);
  Taps("Button_Sure");
  play.Frames(20);
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_Main));
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_FALSE(BattleModuleData::Get().Win());
  EXPECT_FALSE(LocalSave::BattleIn_GetIn());
}

}  // namespace
