// What runs bring, and that it is given once.
#include <gmock/gmock.h>

#include <numeric>

#include "core/game_mode.h"
#include "core/game_node.h"
#include "core/run_doors.h"
#include "modes/run_prize.h"
#include "player/worn.h"
#include "save/equips.h"
#include "save/growth.h"
#include "save/guide.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/battle/choose_skill.h"
#include "screens/battle/game_over.h"
#include "screens/main/currency_fly.h"
#include "screens/main/level_bar.h"
#include "screens/main/level_up_window.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tests/screens/run.h"
#include "ui/ui_resource_creator.h"

using testing::ElementsAre;

namespace {

// Checks what a finished run pays, in the windows and in the numbers beneath them. RunTest has
// already brought a hero into a room when a test body starts. The test then fills State() with
// rooms, gold and equipment, and either opens the result window through End() or takes the prize
// straight from PayRun(). What came of it is read from the save, the prize or the scene. The
// flying coins are tried without any prize, and the last test goes from the menu through a run and
// back.
struct Results : RunTest {
  static int Owned(int item) {
    int count = 0;
    for (auto& one : LocalSave::GetProps(TableTool::EquipType::eAll, true)) {
      // What overlies adds its Count, anything else adds one for each entry: a single stack of six
      // and six separate pieces both give 6.
      if (one->EquipID == item) count += one->Overlying() ? one->Count : 1;
    }
    return count;
  }
  // The 420 frames let the result window play on, so the tests can read the save and the scene
  // right afterwards.
  void End() {
    WindowUI::ShowWindow(WindowID_GameOver);
    play.Frames(420);
  }
};

TEST_F(Results, ARunIsPaidOnce) {
  LocalSave::SetLevel(1);
  int64_t gold = LocalSave::GetGold();
  int stacked = Owned(30101), pieces = Owned(1010101);
  State().SetLayer(7);
  State().AddGold(120);
  State().AddEquip(LocalSave::GetNewEquipByID(30101, 2));
  State().AddEquip(LocalSave::GetNewEquipByID(1010101, 1));
  // Three times everything: 2 of 30101 become 6, the one 1010101 becomes 3 and 120 gold become
  // 360, which are the numbers checked below.
  State().SetRewardType(TurnTableType::Reward_All3);
  End();
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_EQ(Owned(30101), stacked + 6);
  EXPECT_EQ(Owned(1010101), pieces + 3);
  EXPECT_EQ(LocalSave::mStage().MaxLevel, 7);
  int levels = 0;
  // Level-up windows come one after another, one for each level gained. The limit of 9 ends the
  // loop if one of them refuses to close.
  for (; Open(WindowID_LevelUp) && levels < 9; ++levels) {
    // The second of the two taps falls where the window has just been, and it must not close the
    // result that lies beneath.
    Taps("mCloseCtrl/child/Button_Close");
    EXPECT_TRUE(GameLogic::Paused()) << "the result is still there";
    play.Frames(300);
  }
  EXPECT_EQ(LocalSave::GetLevel(), 1 + levels);
  EXPECT_GT(levels, 0);
  // It was lost when the game ended before the player had left.
  EXPECT_GE(LocalSave::GetGold(), gold + 360);
  // Read again after the payment, so that the double tap on the button and the way back to the
  // menu are shown to add nothing more.
  gold = LocalSave::GetGold();
  Taps("GameOverLevel/Button_Close");
  play.Frames(60);
  EXPECT_TRUE(Open(WindowID_Main));
  EXPECT_EQ(LocalSave::GetGold(), gold);
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_TRUE(LocalSave::IsKeyMax());
}

TEST_F(Results, APrizeMultipliesOnlyWhatItNames) {
  struct {
    TurnTableType type;
    int gold, items;
  } const prizes[] = {{TurnTableType::Reward_Gold2, 200, 2}, {TurnTableType::Reward_Gold3, 300, 2},
                      {TurnTableType::Reward_Item2, 100, 4}, {TurnTableType::Reward_Item3, 100, 6},
                      {TurnTableType::Reward_All2, 200, 4},  {TurnTableType::Reward_All3, 300, 6}};
  for (auto& [type, gold, items] : prizes) {
    // Without this the gold and the equipment of the round before would still be there, and the
    // second prize would be reckoned from 200 gold instead of 100.
    State().PutBack();
    State().AddGold(100);
    State().AddEquip(LocalSave::GetNewEquipByID(30101, 2));
    State().SetRewardType(type);
    const auto prize = PayRun();
    EXPECT_EQ(prize->gold, gold) << int(type);
    ASSERT_EQ(prize->finds.size(), 1u);
    EXPECT_EQ(prize->finds[0].Count, items) << int(type);
  }
}

// The next one opens with it, and pays more.
TEST_F(Results, TheLastRoomOfAChapterIsPaidAsItsOwn) {
  const auto& chapters = Tables().Stage_Level_stagechapter();
  const auto *own = chapters.GetBeanByChapter(1), *next = chapters.GetBeanByChapter(2);
  const int rooms = chapters.GetCurrentMaxLevel(1);
  // If both chapters paid the same for this many rooms, the last check could not tell which of
  // them was used.
  ASSERT_NE(own->ExpBase + rooms * own->ExpAdd, next->ExpBase + rooms * next->ExpAdd);
  State().SetLayer(rooms);
  const auto prize = PayRun();
  // Paying has already moved the player to chapter 2, yet the experience has to follow the row of
  // chapter 1.
  EXPECT_EQ(LocalSave::Stage_GetStage(), 2);
  EXPECT_EQ(prize->got.addedExp, own->ExpBase + rooms * own->ExpAdd);
}

// Over "16 / 20" the result said 15.
TEST_F(Results, TheRoomIsTheOneThatTheBattleHasCounted) {
  State().SetLayer(15);
  State().EnterRoom(16);
  End();
  EXPECT_EQ(engine::Scene::Get().FindComponent<GameOverLevelCtrl>()->Text_Layer->GetText(), "16");
}

TEST_F(Results, TheLastVictoryTellsWhatIsLeft) {
  auto& chapters = Tables().Stage_Level_stagechapter();
  const int last = chapters.GetMaxChapter();
  // The save looks as if the player had come through all rooms up to the last chapter, so winning
  // the one before it opens nothing new.
  LocalSave::mStage().MaxLevel = chapters.GetAllMaxLevel(last);
  LocalSave::mStage().CurrentStage = last;
  LocalSave::SetLevel(60);  // no new one comes between
  // The same window is tried for both cases: the last chapter but one shows Text_Beat, the last
  // one Text_Challenge, and never both.
  for (int chapter : {last - 1, last}) {
    State().PutBack();
    State().SetLevel_CurrentStage(chapter);
    State().SetLayer(chapters.GetCurrentMaxLevel(chapter));
    End();
    auto* result = engine::Scene::Get().FindComponent<GameOverLevelCtrl>();
    EXPECT_EQ(result->Text_Challenge->Active(), chapter == last);
    EXPECT_EQ(result->Text_Beat->Active(), chapter != last);
    WindowUI::CloseWindow(WindowID_GameOver);
  }
}

// Very many became less than none.
TEST_F(Results, AStackThatIsMultipliedStopsAtTheMost) {
  // Twice 1.5 billion is 3 billion, more than the 2,147,483,647 that an int32 holds. The stack
  // stops there, and has to stop there again when the prize triples it.
  for (int i = 0; i < 2; ++i) State().AddEquip(LocalSave::GetNewEquipByID(30101, 1'500'000'000));
  EXPECT_EQ(State().GetEquips()[0].Count, INT32_MAX);
  State().SetRewardType(TurnTableType::Reward_Item3);
  End();
  EXPECT_EQ(Owned(30101), INT32_MAX);
}

// The button lay on what could be raised as soon as the prizes filled a second row.
TEST_F(Results, HoweverMuchWasWonNothingLiesUnderTheButton) {
  LocalSave::mGuideData().mTours = 1 << LocalSave::Tours::Equipment;
  Wear(1010101, 1);
  State().AddGold(90'000);
  for (int item : {30101, 30102, 30103, 30104, 1010101, 1010201, 1020101, 1020201, 1050101, 1050201, 1060101}) {
    State().AddEquip(LocalSave::GetNewEquipByID(item, 1));
  }
  End();
  auto* next = engine::Scene::Get().FindComponent<NextSteps>();
  ASSERT_TRUE(next && next->Active());
  const engine::Rect button = engine::Scene::Get().Find("GameOverLevel/Button_Close")->GetRect()->WorldRect();
  // Here y grows upwards, so y + height is the upper edge of the button, and the lower edge of the
  // list may touch it but not go below.
  EXPECT_GE(next->GetObject().GetRect()->WorldRect().y, button.y + button.height);
}

// Who has lost sees why to try again: what the prize can raise, once it is the player's.
TEST_F(Results, ItTellsWhatTheHeroCouldRaiseNow) {
  // Gives one entry for each visible step, true where its Raises mark is switched on. With no
  // list, or a hidden one, the result is empty.
  auto shown = [] {
    auto* next = engine::Scene::Get().FindComponent<NextSteps>();
    std::vector<bool> raises;
    for (auto* step : next && next->Active() ? next->GetObject().GetAllBelow<NextStep>() : std::vector<NextStep*>()) {
      if (step->Active()) raises.push_back(step->Raises->ActiveSelf());
    }
    return raises;
  };
  LocalSave::mGuideData().mTours = 1 << LocalSave::Tours::Equipment;
  Wear(1010101, 1);
  // With no gold left nothing can be raised, which the next line makes sure of. Whatever is
  // raisable later was therefore made so by the prize.
  LocalSave::Modify_Gold(-LocalSave::GetGold());
  ASSERT_TRUE(LocalSave::Raisable().empty());
  State().AddGold(90'000);
  State().AddEquip(LocalSave::GetNewEquipByID(30101, 90));
  End();
  ASSERT_EQ(LocalSave::Raisable().size(), 1u);
  EXPECT_THAT(shown(), testing::Contains(true));
}

TEST_F(Results, OnlyChaptersOpenChapters) {
  // An activity counts layers too, but its 20 must not reach the chapter progress, where the 7
  // layers of a chapter run are kept as MaxLevel.
  State().SetMode(GameMode::eBombDodge, BattleSource::eActivity);
  State().SetLayer(20);
  End();
  EXPECT_EQ(LocalSave::Stage_GetStage(), 1);
  EXPECT_EQ(LocalSave::mStage().MaxLevel, 0);
}

TEST_F(Results, WhatIsSpentFliesOutOfTheBarOnceAtATime) {
  CurrencyFlyCtrl bar;
  int arrived = 0;
  for (int i = 0; i < 2; ++i) {
    // The second call comes while the first five are still on their way. It adds no pictures, so
    // there are 5 and not 10, and just one of the two callbacks is called.
    bar.UseAction(TableTool::Key, *GameNode::m_Front3, {}, {300, 300, 0}, 5, [&] { ++arrived; });
  }
  EXPECT_EQ(GameNode::m_Front3->Children().size(), 5u);
  play.Frames(130);
  EXPECT_EQ(arrived, 1);
  EXPECT_TRUE(GameNode::m_Front3->Children().empty());
}

TEST_F(Results, CoinsBringExactlyTheAmount) {
  std::vector<int64_t> shares;
  int finished = 0;
  // Starts one flight, sees that the mask covers the screen while it lasts and is gone after 120
  // frames, and gives back the sum of all shares. The shares stay in the outer vector for closer
  // checks.
  auto fly = [&](TableTool::CurrencyType type, int64_t amount) {
    shares.clear();
    CurrencyFlyCtrl::PlayGet(
        type, amount, {}, {100, 100, 0}, [&](int64_t share) { shares.push_back(share); }, [&] { ++finished; });
    EXPECT_EQ(Open(WindowID_Mask), amount > 0);
    play.Frames(120);
    EXPECT_FALSE(Open(WindowID_Mask));
    return std::accumulate(shares.begin(), shares.end(), int64_t(0));
  };
  int64_t shown = LocalSave::GetUserInfo().Show_Gold;
  LocalSave::Modify_Gold(333);
  EXPECT_EQ(fly(TableTool::Gold, 333), 333);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, shown + 333);
  // 333 over 20 coins is 16.65 each. Twenty times 16 would bring 320 and twenty times 17 would
  // bring 340, so the shares have to differ to meet the amount exactly.
  EXPECT_EQ(shares.size(), 20u);
  EXPECT_EQ(shares[0], 16);
  EXPECT_EQ(shares[1], 17);
  EXPECT_EQ(fly(TableTool::Diamond, 3), 3);
  EXPECT_THAT(shares, ElementsAre(1, 1, 1));
  // Too large for 32 bits, and odd at the end, so a share that was cut short or rounded would show
  // in the sum.
  EXPECT_EQ(fly(TableTool::Diamond, 5'000'000'001), 5'000'000'001);
  int keys = LocalSave::GetKey();
  const auto held = GameLogic::HoldTime();
  EXPECT_EQ(fly(TableTool::Key, 5), 5);
  EXPECT_EQ(LocalSave::GetKey(), keys) << "they were given before";
  EXPECT_EQ(finished, 4);
  // Nothing to bring means no mask, no shares and no final call: finished stays at the 4 of the
  // flights before.
  EXPECT_EQ(fly(TableTool::Gold, 0), 0);
  EXPECT_EQ(finished, 4);
}

// Built on GameTest and not on RunTest, because here the run has to be begun by the button in the
// menu.
struct WholeRun : GameTest {};

TEST_F(WholeRun, FromPlayToThePrize) {
  LocalSave::UserInfo_SetKey(20);
  play.Frames(5);
  ASSERT_TRUE(play.BeginRun());
  ASSERT_TRUE(play.Until(900, [&] {
    return GameLogic::Self() && !Open(WindowID_BattleLoad) &&
           GameLogic::Release()->Game().roomState == RoomState::Runing;
  }));
  int64_t gold = LocalSave::GetGold();
  size_t learned = Hero().GetSkillList().size();
  Hero().m_EntityData->AddExp(1000);
  int choices = 0;
  // Goes on until 300 frames pass without another choice. The 140 frames in each round let the
  // reels come to rest, since a column takes no tap before that.
  for (; play.Until(300, [&] { return Open(WindowID_ChooseSkill); }); ++choices) {
    play.Frames(140);
    if (choices < 2) {  // both were for the higher level
      // The first title has to name level 2 and the second level 3, although all the experience
      // came at once.
      const std::string title = engine::Scene::Get().FindComponent<ChooseSkillUICtrl>()->Text_Level->GetText();
      EXPECT_NE(title.find(engine::ToText(2 + choices)), title.npos) << title;
    }
    ASSERT_TRUE(play.Tap("Column1"));
  }
  EXPECT_GT(choices, 1);
  EXPECT_EQ(Hero().GetSkillList().size(), learned + size_t(choices));
  BattleModuleData::Get().AddGold(70);
  // The hero falls twice: the first time the answer is to rise, the second time to give up, which
  // leads to the result.
  for (const char* answer : {"Panel/Button_Buy", "Panel/Button_Close"}) {
    ASSERT_TRUE(&Hero());
    Hero().m_EntityData->mDeadRecover = 0;
    play.Until(600, [&] {
      // Struck again on every frame until the window opens, because a hero who has just risen
      // cannot be hurt for a while.
      if (&Hero() && !Hero().GetIsDead()) GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
      return Open(WindowID_BattleReborn);
    });
    play.Frames(20);
    ASSERT_TRUE(play.Tap(std::string("BattleRebornUIPanel/offset/") + answer)) << answer;
  }
  ASSERT_TRUE(play.Until(60, [&] { return Open(WindowID_GameOver); }));
  // Level-up windows may lie over the result, so they are closed as they appear. The wait ends on
  // the first frame on which the button of the result takes a tap.
  ASSERT_TRUE(play.Until(3000, [&] {
    if (Open(WindowID_LevelUp)) play.Tap("mCloseCtrl/child/Button_Close");
    return play.Tap("GameOverLevel/Button_Close");
  }));
  ASSERT_TRUE(play.Until(600, [&] { return Open(WindowID_Main) && !Open(WindowID_BattleLoad); }));
  play.Frames(200);
  EXPECT_GE(LocalSave::GetGold(), gold + 70);
  // The amount on display has to have caught up with the saved one once the coins have landed.
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, LocalSave::GetGold());
  EXPECT_FALSE(GameLogic::Self());
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_FALSE(Open(WindowID_Mask));
}

}  // namespace
