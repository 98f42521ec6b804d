// Super skills: unlocked, chosen, and used in the next run.
#include "save/super_skills.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/scene.h"
#include "modes/release_mode_manager.h"
#include "save/purse.h"
#include "screens/guide/guide_manager.h"
#include "skills/change_energy_manager.h"
#include "tests/harness/game.h"
#include "ui/scroll_circle.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Goes through the life of a super skill: bought in its window, chosen there, then carried into a
// run and fired. Unlocking and choosing are separate steps, and the tests check that the first
// does not bring the second. Skills() hands out the saved data itself, so a test can change a
// price's currency or choose a skill without the window, and the game sees it. The run at the end
// is repeated for each skill and once for no choice.
LocalSave::SuperSkillData& Skills() { return LocalSave::mSuperSkillData(); }

struct SuperSkills : GameTest {
  SuperSkills() { play.Frames(30); }
  void Show() {
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_SuperSkill));
    play.Frames(60);
  }
  // The 40 frames let the window take in the press. Where a test needs the state right after a
  // tap, it taps by itself.
  void Press(int id) {
    EXPECT_TRUE(play.Tap("Skill" + std::to_string(id) + "/ButtonCtrl_Click"));
    play.Frames(40);
  }
  static std::string Says(int id) {
    Object* button = Scene::Get().Find("Skill" + std::to_string(id) + "/ButtonCtrl_Click/Text_Button");
    return button->Get<engine::Text>()->GetText();
  }
};

TEST_F(SuperSkills, OneIsUnlockedOnceAndThenChosen) {
  // One short of the price of 300, so the first press must change nothing.
  LocalSave::UserInfo_SetDiamond(299);
  Show();
  EXPECT_EQ(Says(1004), "In use") << "runs take it before anybody has chosen";
  Press(1002);
  EXPECT_FALSE(Skills().SuperSkillOneIsUnlock(1002));
  EXPECT_EQ(LocalSave::GetDiamond(), 299);
  LocalSave::UserInfo_SetDiamond(600);
  ASSERT_TRUE(play.Tap("Skill1002/ButtonCtrl_Click"));
  // Nothing has been chosen yet, and 0 stands for that. The window showed 1004 as in use only
  // because runs fall back on it.
  EXPECT_EQ(Skills().currentSuperSkillID, 0);
  play.Frames(40);
  EXPECT_EQ(LocalSave::GetDiamond(), 300);
  EXPECT_EQ(Says(1002), "Use") << "unlocked is not chosen";
  Press(1002);
  EXPECT_EQ(Says(1002), "In use");
  Press(1004);
  EXPECT_EQ(Says(1002), "Use");
  EXPECT_EQ(Says(1004), "In use");
  // Pressing the chosen skill again must neither drop it nor cost anything.
  Press(1004);
  EXPECT_EQ(Skills().currentSuperSkillID, 1004);
  EXPECT_EQ(LocalSave::GetDiamond(), 300);
}

TEST_F(SuperSkills, WhoLacksGoldIsOfferedIt) {
  // Turns the same price of 300 into gold, so 299 opens the offer and 300 leaves exactly nothing.
  Skills().GetSuperSkillOne(1003)->unlockType = "Currency_Gold";
  LocalSave::UserInfo_SetGold(299);
  Show();
  Press(1003);
  EXPECT_TRUE(Open(WindowID_GoldBuy));
  EXPECT_FALSE(Skills().SuperSkillOneIsUnlock(1003));
  WindowUI::CloseWindow(WindowID_GoldBuy);
  play.Frames(30);
  LocalSave::UserInfo_SetGold(300);
  Press(1003);
  EXPECT_TRUE(Skills().SuperSkillOneIsUnlock(1003));
  EXPECT_EQ(LocalSave::GetGold(), 0);
}

// Whatever somebody had paid for and chosen, every run took the same one.
struct ChosenSuperSkill : GameTest, testing::WithParamInterface<int> {};

TEST_P(ChosenSuperSkill, GoesAlongOnARun) {
  play.Frames(5);
  // Without this a new player's run would be the tutorial.
  GuideManager::Get().bBattleNeedGuide = false;
  Skills().UnlockuperSkillOne(GetParam());
  Skills().SetSelectSuperSkill(GetParam());
  ASSERT_TRUE(play.BeginRun());
  // The game must exist, the loading window be gone and the pause be over before the run can be
  // played.
  auto begun = [] { return GameLogic::Self() && !Open(WindowID_BattleLoad) && !GameLogic::Paused(); };
  ASSERT_TRUE(play.Until(900, begun));
  // The parameter 0 means that nobody has chosen, and the run must then take 1004.
  EXPECT_EQ(ScrollCircle::SuperSkillBase->SkillID(), GetParam() ? GetParam() : 1004);
  GameLogic::Release()->Mode().RoomGenerate()->EnterDoor();  // nobody lives in the first room
  ASSERT_TRUE(play.Until(600, [] { return GameLogic::Release()->Entity().GetActiveEntityCount() > 0; }));
  // The change button is pressed next and needs full energy.
  ChangeEnergyManager::Get().AddEnergy(ChangeEnergyManager::FULL);
  play.Frames(10);
  ASSERT_TRUE(play.Tap("BattleLevelPanel/Button_Change"));
  auto used = [] { return ScrollCircle::SuperSkillBase->RemainTime() < 2; };
  // A press may come too early, so it is repeated every 10 frames, at most 30 times, until the
  // remaining time has fallen below 2.
  for (int i = 0; i < 30 && !used(); ++i) play.Frames(10), play.Tap("Button_SuperSkill");
  EXPECT_TRUE(used());
  // Lets the skill play out, so that a fault in its later frames shows up as well.
  play.Frames(120);
}
INSTANTIATE_TEST_SUITE_P(, ChosenSuperSkill, testing::Values(0, 1001, 1002, 1003, 1004, 1005, 1006, 1007, 1008, 1009));

}  // namespace
