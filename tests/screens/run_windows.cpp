// What a player decides in a run, with impatient fingers.
#include "battle/timed_effects.h"
#include "core/game_node.h"
#include "core/run_doors.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "save/battle_in.h"
#include "save/local_save.h"
#include "save/user_info.h"
#include "screens/battle/advice.h"
#include "screens/battle/choose_skill.h"
#include "screens/battle/free_revive_clock.h"
#include "screens/battle/reborn_window.h"
#include "skills/change_energy_manager.h"
#include "tests/screens/run.h"
#include "ui/scroll_circle.h"

namespace {

// Tries the windows that ask something of the player during a run: choosing skills, rising again,
// pausing and leaving. RunTest starts the run, and most tests open a window, wait until its
// buttons take touches, and press through Taps(), whose second tap shows whether anything happens
// twice. The outcome is read from the hero's skills, the save, the pause and the open windows. Two
// tests begin the run anew through Begin(), and the last one presses at random.
struct RunWindows : RunTest {
  static size_t Learned() { return Hero().GetSkillList().size(); }
  void Die() {
    Hero().m_EntityData->mDeadRecover = 0;
    GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
    // Dying takes a while before the question appears, and the 20 frames after it let the buttons
    // become ready for a tap.
    ASSERT_TRUE(play.Until(200, [] { return Open(WindowID_BattleReborn); }));
    play.Frames(20);
  }
};

TEST_F(RunWindows, ATappedStickShowsWhereItWasTouched) {
  int doubles = 0;
  ScrollCircle::OnDoubleClick = [&] { ++doubles; };
  for (int i = 0; i < 2; ++i) play.Slide({300, 400}, {300, 400}, 2);
  // The callback refers to a local variable, so it must be gone before the test returns.
  ScrollCircle::OnDoubleClick = nullptr;
  EXPECT_EQ(doubles, 1);
  auto* ring = GameNode::m_Joy->GetBelow<AutoDespawn>();
  ASSERT_TRUE(ring && ring->Active());
  EXPECT_NEAR(ring->GetObject().Position().x, 300, 1);
  play.Frames(30);
  EXPECT_FALSE(GameNode::m_Joy->GetBelow<AutoDespawn>());
}

TEST_F(RunWindows, ALevelUpBringsOneSkill) {
  size_t before = Learned();
  ChooseSkillProxy::Open(ChooseSkillProxy::eLevel);
  play.Frames(10);
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_FALSE(play.Tap("Column1")) << "the reels still turn";
  // The nine offered skills are kept in the save while the choice is open, which is what lets an
  // interrupted choice come back. They are cleared once one is taken.
  EXPECT_EQ(LocalSave::BattleIn_GetLevelUpSkills().size(), 9u);
  play.Frames(130);
  Taps("Column1");
  EXPECT_EQ(Learned(), before + 1);
  EXPECT_FALSE(Open(WindowID_ChooseSkill));
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_TRUE(LocalSave::BattleIn_GetLevelUpSkills().empty());
}

TEST_F(RunWindows, AtTheBeginningOneIsFreeAndTheRestCanBeLeft) {
  size_t before = Learned();
  ChooseSkillProxy::Open(ChooseSkillProxy::eFirst);
  play.Frames(140);
  // Neither paying for others nor leaving is possible before the free skill has been taken.
  EXPECT_FALSE(play.Tap("changeSkillsButton"));
  EXPECT_FALSE(play.Tap("closeButton"));
  Taps("Column0");
  EXPECT_EQ(Learned(), before + 1);
  EXPECT_TRUE(Open(WindowID_ChooseSkill));
  EXPECT_FALSE(play.Tap("Column0"));
  play.Frames(190);
  Taps("closeButton");
  EXPECT_FALSE(Open(WindowID_ChooseSkill));
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_EQ(Learned(), before + 1);
}

TEST_F(RunWindows, AChoiceThatWasInterruptedIsOfferedAgain) {
  ChooseSkillProxy::Open(ChooseSkillProxy::eFirst);
  auto offered = LocalSave::BattleIn_GetLevelUpSkills();
  // Held here because ending the run and putting its data back would lose it. It goes back into
  // the save further down, as if it had been read from the phone.
  auto record = LocalSave::Player::Get().run.record;
  record->RoomID = 1;
  // Has to be asked while the run still exists, since the mode goes with the release below.
  record->TmxID = GameLogic::Release()->Mode().RoomGenerate()->GetRoom(1)->TMXID;
  GameLogic::Release()->Release();
  BattleModuleData::Get().PutBack();
  WindowUI::ShowWindow(WindowID_Main);
  LocalSave::Player::Get().run.record = record;  // the phone had killed the game, and it starts again
  LocalSave::BattleIn_CheckInit();
  ASSERT_TRUE(LocalSave::BattleIn_GetIn());
  Begin();
  ASSERT_TRUE(Open(WindowID_ChooseSkill));
  EXPECT_EQ(LocalSave::BattleIn_GetLevelUpSkills(), offered);
  play.Frames(140);
  size_t before = Learned();
  Taps("Column2");
  EXPECT_EQ(Learned(), before + 1);
  // The last column gives the last of the nine, so each column holds three of them and the third
  // is the one that is won: 2 * 3 + 2 = 8.
  EXPECT_EQ(Hero().GetSkillList().back(), offered[8]);
  EXPECT_TRUE(Open(WindowID_ChooseSkill)) << "it is still the first one of the run";
  EXPECT_TRUE(LocalSave::BattleIn_GetLevelUpSkills().empty());
}

TEST_F(RunWindows, TheFirstLifeIsFreeLaterOnesCostMoreAndMore) {
  for (auto [revive, price] : {std::pair(0, 0), {1, 0}, {2, 5}, {3, 10}, {4, 20}}) {
    EXPECT_EQ(BattleRebornUICtrl::Price(revive), price);
  }
  LocalSave::UserInfo_SetDiamond(7);
  // The first rise is free and leaves 7 diamonds, the second costs 5 and leaves 2. The third would
  // cost 10, which is what the rest of the test is about.
  for (int left : {7, 2}) {
    Die();
    EXPECT_TRUE(GameLogic::Paused());
    Taps("Button_Buy");
    EXPECT_EQ(LocalSave::GetDiamond(), left);
    EXPECT_FALSE(Open(WindowID_BattleReborn));
    EXPECT_FALSE(Hero().GetIsDead());
    EXPECT_FALSE(GameLogic::Paused());
    play.Frames(200);  // nothing hurts it for a while
  }
  Die();
  const engine::Text& price = *engine::Scene::Get().FindComponent<BattleRebornUICtrl>()->mDiamondCtrl->text;
  EXPECT_LT(price.GetColour().g, 0.5f) << "red";
  play.Tap("CurrencyUIPanel/offset/Bar/Gold");
  EXPECT_FALSE(Open(WindowID_ShopGold)) << "time would run out behind it";
  EXPECT_TRUE(Open(WindowID_BattleReborn));
  Taps("Button_Buy");
  EXPECT_EQ(LocalSave::GetDiamond(), 2) << "not enough";
  EXPECT_TRUE(Open(WindowID_BattleReborn));
  // A refused purchase leaves the window open for another 600 frames. Within the next 80 it closes
  // by itself and the run ends.
  play.Frames(600);
  EXPECT_TRUE(Open(WindowID_BattleReborn)) << "there is time to think again";
  play.Frames(80);
  EXPECT_FALSE(Open(WindowID_BattleReborn));
  EXPECT_FALSE(GameLogic::Self()) << "the run is over";
  EXPECT_EQ(LocalSave::battleInrebornNumber(), 1);
}

// Whoever walked on while the hero fell got over the wall, and never back.
TEST_F(RunWindows, TheOtherFormFallsWhereTheHeroStood) {
  Hero().SetPosition({4, 0, 0});
  ChangeEnergyManager::Get().AddEnergy(ChangeEnergyManager::FULL);
  ChangeEnergyManager::Get().ChangeZorvik();
  // Pushes the hero 80 times by 0.08, 6.4 in all, while the form changes. In the end it must stand
  // at 4 again and not near 10.
  for (int frame = 0; frame < 80; ++frame) {
    Hero().SetPosition(Hero().position() + engine::Vec3{0.08f, 0, 0});
    play.Frames(1);
  }
  play.Frames(30);
  EXPECT_NEAR(Hero().position().x, 4, 0.1);
  EXPECT_EQ(Hero().position().y, 0);
}

TEST_F(RunWindows, WhoLeavesIsAskedFirstAndLosesTheRun) {
  auto& energy = ChangeEnergyManager::Get();
  // Some health is lost first, so that the hero's own value can be told from a full one when the
  // other form ends.
  Hero().ChangeHP(nullptr, -100);
  int64_t health = Hero().m_EntityData->CurrentHP;
  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  ASSERT_NE(Hero().m_EntityData->CurrentHP, health);
  WindowUI::ShowWindow(WindowID_Pause);
  play.Frames(30);
  EXPECT_TRUE(GameLogic::Paused());
  // Leaving takes two steps. The first time the question is refused, which leads back to the pause
  // with the hero in its own body; the second time it is confirmed.
  Taps("Button_Home");
  play.Frames(20);
  Taps("Button_Refuse");
  play.Frames(20);
  EXPECT_TRUE(Open(WindowID_Pause));
  EXPECT_EQ(Hero().m_EntityData->CurrentHP, health) << "who stays kept the other body for good";
  Taps("Button_Home");
  play.Frames(20);
  Taps("Button_Sure");
  play.Frames(20);
  EXPECT_TRUE(Open(WindowID_Main));
  EXPECT_TRUE(play.Until(30, [] { return !GameLogic::Paused(); })) << "when the curtain lifts";
  EXPECT_FALSE(BattleModuleData::Get().Win());
  EXPECT_FALSE(LocalSave::BattleIn_GetIn());
}

TEST_F(RunWindows, ANewDayBringsAFreeReviveToWhoHasNone) {
  auto& clock = engine::Clock::Get();
  constexpr int64_t kSecond = 10'000'000, kDay = 86'400 * kSecond;
  // Static, so that the clock's function can read it without capturing anything and the test can
  // move the time on.
  static int64_t now;
  // Whole days are cut off by the division, one is added and 30 seconds are taken away: at any
  // hour of day 3 this gives 23:59:30 of day 3.
  now = (clock.LocalTicks() / kDay + 1) * kDay - 30 * kSecond;  // half a minute to midnight
  clock.localOffsetTicks = [](int64_t) { return 0; };
  clock.utcTicks = [] { return now; };
  engine::Object& object = engine::Object::Make("Clock", GameNode::m_InGame);
  auto& text = object.Add<engine::Text>();
  object.Add<CurrrentTimeTest>();
  LocalSave::Modify_FreeRebornCount(-LocalSave::GetFreeRebornCount());
  play.Frames(3);
  EXPECT_EQ(LocalSave::GetFreeRebornCount(), 1) << "the first of today";
  EXPECT_EQ(text.GetText(), " ");
  // The gift of this day has been used, so none comes now and the text counts down to midnight
  // instead.
  LocalSave::Modify_FreeRebornCount(-1);
  play.Frames(2);
  EXPECT_EQ(text.GetText().substr(0, 9), "00:00:30 ");
  // One second past midnight, which is a new day and brings the next one.
  now += 31 * kSecond;
  play.Frames(2);
  EXPECT_EQ(LocalSave::GetFreeRebornCount(), 1);
}

// A curtain is shut for half a second, and each had a line of its own: nobody could read one.
TEST_F(RunWindows, AdviceStaysUntilItCanBeRead) {
  BattleModuleData::Get().EnterRoom(5);
  std::vector<std::string> lines(24);
  for (std::string& line : lines) line = Advice();
  // The first group may already have begun, so counting starts where the line changes for the
  // first time. From there every three lines must be equal and differ from the one before, which
  // exists because first is at least 1.
  size_t first = 1;
  while (lines[first] == lines[0]) ++first;
  for (auto line = lines.begin() + long(first); lines.end() - line >= 3; line += 3) {
    EXPECT_EQ(std::count(line, line + 3, *line), 3) << *line;
    EXPECT_NE(line[0], line[-1]);
  }
}

// Whatever is pressed in whatever order: sooner or later the run goes on or the menu is back, and nothing was paid
// without being owned.
TEST_F(RunWindows, WhoPressesAtRandomIsNeverLockedIn) {
  // A fixed seed, so the same presses come in each run of the test.
  engine::Generator chance(11);
  auto press = [&] {
    std::vector<ButtonCtrl*> buttons;
    for (SceneNode* layer : {&GameNode::m_InGame, &GameNode::m_Front2, &GameNode::m_Front3, &GameNode::m_FrontEvent}) {
      for (ButtonCtrl* one : (*layer)->GetAllBelow<ButtonCtrl>()) {
        if (one->Active()) buttons.push_back(one);
      }
    }
    engine::Vec2 at{chance.Float(0, 720), chance.Float(0, 1280)};
    // Seven times out of eight a visible button is hit in its centre, otherwise any point of the
    // screen. The upper bound of Int is not included, which also keeps the index inside the list.
    if (!buttons.empty() && chance.Int(0, 8) > 0) {
      at = buttons[size_t(chance.Int(0, int(buttons.size())))]->GetObject().GetRect()->WorldRect().Centre();
    }
    play.Slide(at, at, chance.Int(0, 3));
    play.Frames(chance.Int(0, 25));
  };
  auto open = [] {
    int windows = 0;
    for (WindowID id : {WindowID_ChooseSkill, WindowID_Pause, WindowID_BattleReborn, WindowID_GameOver}) {
      windows += Open(id);
    }
    return windows;
  };
  int menus = 0;
  for (int run = 0; run < 5; ++run) {
    LocalSave::UserInfo_SetDiamond(chance.Int(0, 30));
    for (int i = 0; i < 60 && !Open(WindowID_Main); ++i) {
      // With a hero and no window open, 0 and 1 open a skill choice, 2 the pause and 3 kills the
      // hero. From 4 to 7 there is nothing but the press, and 8 stands for a moment when no window
      // may be added.
      int what = GameLogic::Self() && open() == 0 ? chance.Int(0, 8) : 8;
      if (what < 2) ChooseSkillProxy::Open(ChooseSkillProxy::ChooseSkillType(what));
      if (what == 2) WindowUI::ShowWindow(WindowID_Pause);
      if (what == 3 && !Hero().GetIsDead()) GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
      if (!GameLogic::Self() && open() == 0) WindowUI::ShowWindow(WindowID_GameOver);  // as the display does
      press();
      EXPECT_GE(LocalSave::GetDiamond(), 0);
    }
    auto free = [&] { return Open(WindowID_Main) || (open() == 0 && !GameLogic::Paused()); };
    // From here on no more windows are opened by the test, so presses alone have to lead out of
    // those that are there.
    for (int i = 0; i < 400 && !free(); ++i) press();
    ASSERT_TRUE(free()) << "run " << run;
    // If the run simply went on, the next round continues in it. Only a return to the menu calls
    // for a new run.
    if (!Open(WindowID_Main)) continue;
    ++menus;
    GameLogic::Release()->Release();
    BattleModuleData::Get().PutBack();
    Begin();
  }
  EXPECT_GT(menus, 0);
}

}  // namespace
