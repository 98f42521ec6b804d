// Achievements, from their pages into their runs and back, by touches.
#include <gmock/gmock.h>

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "modes/challenge/achieve_condition.h"
#include "player/player.h"
#include "save/achieve.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/achieve/battle_achieve_window.h"
#include "screens/battle/achieve_panel.h"
#include "screens/battle/battle_pieces.h"
#include "screens/battle/game_over.h"
#include "tables/activities.h"
#include "tables/config.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "tests/harness/battle.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// These are the CondType values of the achievement table, counted on from 1001, so a name inserted
// in the middle would shift the later ones onto other rows.
enum Kind { Hits = 1001, Time, Enemies, Bosses, OneBoss, OneEnemy };

// The lookups go by kind and ask the tables, the save and the scene anew, because rows change
// places once a prize is taken. A failed lookup throws and ends the test, whereas an ASSERT in
// ShowPage, Begin, ToFight or BackToPage leaves just that helper.
struct Achievements : GameTest {
  Achievements() { play.Frames(30); }

  // Of the first chapter.
  static const TableTool::Achieve_Achieve& Row(int kind) {
    auto& table = Tables().Achieve_Achieve();
    for (int id : table.GetStageList(1, true)) {
      if (table.GetBeanById(id)->CondType == kind) return *table.GetBeanById(id);
    }
    throw std::logic_error("chapter 1 has none of this kind");
  }
  // Index 0 is how much the saved count must reach, as Finish uses it. What follows depends on the
  // kind: for Hits a room and a number of hits, for Time a limit, for OneBoss and OneEnemy an id.
  static int Argument(int kind, size_t index) { return ParseNumber(Row(kind).CondTypeArgs[index], 0); }
  static int Count(int kind) { return LocalSave::Achieve_Get(Row(kind).ID).currentcount; }
  // Writes the goal straight into the save, so a prize waits without a run having been played.
  static void Finish(int kind) { LocalSave::Achieve_Get(Row(kind).ID).currentcount = Argument(kind, 0); }
  static int Price() { return GameConfig::GetModeLevelKey(); }

  void ShowPage() {
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_DailyTask));
    play.Frames(60);
    ASSERT_TRUE(play.Tap("Button_Achieve"));
    play.Frames(60);
    ASSERT_TRUE(Open(WindowID_Achieve));
  }
  static Object& Shown(const char* name) { return *Scene::Get().Find(name); }
  // That of the first chapter, and its list.
  static AchieveItemCtrl& Page() {
    for (auto* page : Shown("AchieveUIPanel").GetAllBelow<AchieveItemCtrl>()) {
      if (page->GetObject().Active() && page->Stage() == 1) return *page;
    }
    throw std::logic_error("its page is not there");
  }
  static std::vector<AchieveOneCtrl*> Rows() {
    auto rows = Page().GetObject().GetAllBelow<AchieveOneCtrl>();
    // Hidden rows go first, then the rest is sorted by falling height, so Rows().at(0) is the
    // topmost on the screen whatever order the objects have.
    std::erase_if(rows, [](auto* row) { return !row->GetObject().Active(); });
    std::ranges::sort(rows, std::greater(), [](auto* row) { return row->GetObject().Position().y; });
    return rows;
  }
  static AchieveOneCtrl& RowOf(int kind) {
    for (auto* row : Rows()) {
      if (row->ID() == Row(kind).ID) return *row;
    }
    throw std::logic_error("it is not in the list");
  }
  static BattleAchieveOneCtrl& ButtonOf(int kind) {
    const std::string asked = AchieveCondition(Row(kind).ID).GetConditionString();
    for (auto* one : Shown("BattleAchieveUIPanel").GetAllBelow<BattleAchieveOneCtrl>()) {
      if (one->GetObject().Active() && one->Text_Content->GetText().ends_with(asked)) return *one;
    }
    throw std::logic_error("it has no button");
  }
  // Over both windows, as a player goes.
  void Begin(int kind) {
    ShowPage();
    ASSERT_TRUE(play.Tap("Button_Runs"));
    play.Frames(40);
    // The first tap has to land. The second follows at once and its result is left open, since the
    // button may be covered by then; a second charge would show in the key counts.
    ASSERT_TRUE(play.Tap(ButtonOf(kind).mButton->GetObject()));
    play.Tap(ButtonOf(kind).mButton->GetObject());
  }
  void ToFight() {
    // Self() is asked first, so Release() is not touched before there is a hero. The room also has
    // to be running, or what a test does next would come too early.
    ASSERT_TRUE(play.Until(600, [] {
      return GameLogic::Self() && !Open(WindowID_BattleLoad) &&
             GameLogic::Release()->Game().roomState == RoomState::Runing;
    }));
  }
  void BackToPage() {
    // The close button is tried again and again until a tap lands, as the result window takes a
    // while to offer it. The page counts as reached once the curtain has gone too.
    ASSERT_TRUE(play.Until(900, [&] { return play.Tap("GameOverLevel/Button_Close"); }));
    ASSERT_TRUE(play.Until(600, [] { return Open(WindowID_Achieve) && !Open(WindowID_BattleLoad); }));
    play.Frames(60);
  }
};

// The rooms that count are those up to the goal's; what the display shows is the whole run.
TEST_F(Achievements, EachKindMeasuresItsRuns) {
  const int room = Argument(Hits, 1), hits = Argument(Hits, 2), boss = Argument(OneBoss, 1),
            foe = Argument(OneEnemy, 1);
  struct Case {
    const char* what;
    int kind;
    std::function<void()> happens;
    int brings;
    bool holds;  // as the display says
  };
  auto hit = [](int in, int times) {
    for (int i = 0; i < times; ++i) State().AddHittedCount(in);
  };
  // Say the Hits row asks for room 5 with at most 3 hits. Three in room 1 bring 1; a fourth in
  // room 5 brings nothing. The same fourth hit in room 6 comes after the goal, so the run still
  // brings 1 while the display already says no. Room 4 without a hit brings nothing, though the
  // display is content. For Time, a limit of 30 means (30 + 2) * 60 = 1920 frames, two units too
  // late. Enemies counts both kills, OneEnemy just the one with its id.
  const Case cases[] = {
      {"just few enough", Hits, [&] { State().EnterRoom(room), hit(1, hits); }, 1, true},
      {"one too many", Hits, [&] { State().EnterRoom(room), hit(1, hits), hit(room, 1); }, 0, false},
      {"the last one later", Hits, [&] { State().EnterRoom(room + 1), hit(1, hits), hit(room + 1, 1); }, 1, false},
      {"not far enough", Hits, [&] { State().EnterRoom(room - 1); }, 0, true},
      {"quickly won", Time, [] { State().SetWin(true); }, 1, true},
      {"quickly lost", Time, [] { State().SetWin(false); }, 0, true},
      {"won too late", Time, [&] { play.Frames((Argument(Time, 1) + 2) * 60); }, 0, false},
      {"enemies", Enemies, [&] { State().AddKillMonsters(foe), State().AddKillMonsters(foe + 1); }, 2, false},
      {"bosses", Bosses, [&] { State().AddKillBoss(boss), State().AddKillMonsters(foe); }, 1, false},
      {"another boss", OneBoss, [&] { State().AddKillBoss(boss + 1); }, 0, false},
      {"the boss", OneBoss, [&] { State().AddKillBoss(boss); }, 1, false},
      {"others", OneEnemy, [&] { State().AddKillMonsters(foe), State().AddKillMonsters(foe + 1); }, 1, false},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    // Several cases share a kind and its saved count is not set back between them, so the growth
    // is compared and not the total.
    const int before = Count(one.kind);
    // The cases share one State(), so each chooses its run and resets before its events, and
    // PutBack ends it before the next one begins.
    State().Challenge_MainUpdateMode(Row(one.kind).ID);
    State().Reset();
    one.happens();
    EXPECT_EQ(AchieveCondition(Row(one.kind).ID).IsFinish(), one.holds);
    LocalSave::Achieve_ExcuteCurrentStage();
    EXPECT_EQ(Count(one.kind) - before, one.brings);
    State().PutBack();
  }
}

TEST_F(Achievements, ARunIsPaidForPlayedWonAndClaimedOnce) {
  LocalSave::UserInfo_SetKey(Price());
  Begin(OneBoss);
  EXPECT_EQ(LocalSave::GetKey(), 0) << "two taps, one run";
  play.Frames(2);
  EXPECT_TRUE(ButtonOf(OneBoss).mKeyCtrl->text->GetColour() == Colour::White()) << "it was not too dear";
  ToFight();
  auto& goal = *Shown("BattleUI").GetBelow<BattleLevelAchieveCtrl>();
  EXPECT_TRUE(goal.child->Active());
  EXPECT_EQ(goal.Text_Content->GetText(), "0/1");

  bool back = false;
  std::string says;
  // Keeps what is gone later: back stays true once the page was seen without the curtain, and says
  // holds the last text of the result window.
  play.onFrame = [&] {
    back |= Open(WindowID_Achieve) && !Open(WindowID_BattleLoad);
    if (Open(WindowID_GameOver)) says = Shown("GameOverLevel").GetBelow<GameOverLevelCtrl>()->Text_Layer->GetText();
  };
  TestPlayer player(play, TestPlayer::Good);
  player.onFrame = [](const TestPlayer::Room&, int) {  // a strong one
    EntityBase* hero = GameLogic::Self();
    if (hero && !hero->GetIsDead()) hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP;
  };
  std::string end;
  EXPECT_TRUE(player.PlayOn([&](const TestPlayer::Room& room) { end = room.end; }));
  play.Until(300, [&] { return back; });  // once its gold has landed
  play.Frames(60);
  // The hook refers to locals of this test while play belongs to the fixture and outlives them, so
  // it is taken off before they go.
  play.onFrame = {};
  EXPECT_EQ(end, "won");
  EXPECT_EQ(says, "Done!");
  EXPECT_TRUE(back) << "where it came from";
  EXPECT_EQ(Count(OneBoss), 1);

  if (!Open(WindowID_Achieve)) ShowPage();
  // Taken after the run, whose own gold would otherwise be counted into the prize.
  const int64_t gold = LocalSave::GetGold(), diamonds = LocalSave::GetDiamond();
  EXPECT_EQ(Rows().at(0)->ID(), Row(OneBoss).ID) << "what can be taken lies on top";
  Object& take = RowOf(OneBoss).Button_Get->GetObject();
  // The place is kept, since the row moves to the end once its prize is taken; the later touches
  // go on hitting the same spot.
  const Vec3 at = take.Position();
  for (int round = 0; round < 3; ++round) {  // two fingers, again and again
    for (int finger : {0, 1}) Input::Get().TouchDown(finger, {at.x, at.y});
    play.Frames(2);
    for (int finger : {0, 1}) Input::Get().TouchUp(finger, {at.x, at.y});
    play.Frames(3);
  }
  auto prize = Row(OneBoss).GetRewards();
  EXPECT_EQ(LocalSave::GetDiamond() - diamonds, prize[0].count);
  EXPECT_EQ(LocalSave::GetGold() - gold, prize[1].count);
  EXPECT_TRUE(LocalSave::Achieve_Isgot(Row(OneBoss).ID));
  play.Frames(120);
  EXPECT_NE(Rows().at(0)->ID(), Row(OneBoss).ID) << "and at the end once it is taken";
}

TEST_F(Achievements, WhoFailsOrLeavesComesBackToThem) {
  // The first pass dies in the run, the second walks out through the pause window. Both must end
  // in the same state, checked below the branch: nothing counted, one price paid, the page open.
  for (bool leaves : {false, true}) {
    LocalSave::UserInfo_SetKey(20);
    Begin(Time);
    ToFight();
    play.Frames(2);
    EXPECT_TRUE(Shown("BattleUI").GetBelow<BattleExpCtrl>()->Text_ReachLevel->GetText().starts_with("0 / "));
    if (leaves) {
      ASSERT_TRUE(play.Tap("Button_Pause"));
      play.Frames(30);
      ASSERT_TRUE(play.Tap("Button_Home"));
      play.Frames(30);
      ASSERT_TRUE(play.Tap("Button_Sure"));
      ASSERT_TRUE(play.Until(600, [] { return Open(WindowID_Achieve) && !Open(WindowID_BattleLoad); }));
      play.Frames(60);
    } else {
      State().SetLayer(2);
      GameLogic::Self()->ChangeHP(nullptr, -GameLogic::Self()->m_EntityData->MaxHP);
      ASSERT_TRUE(play.Until(600, [] { return Open(WindowID_GameOver); }));
      auto& result = *Shown("GameOverLevel").GetBelow<GameOverLevelCtrl>();
      EXPECT_EQ(result.Text_Challenge->GetText(), "Not this time");
      play.Frames(300);
      EXPECT_FALSE(result.Text_Beat->GetObject().Active()) << "nobody got further by it";
      BackToPage();
    }
    EXPECT_EQ(Count(Time), 0);
    EXPECT_EQ(LocalSave::GetKey(), 20 - Price());
    EXPECT_TRUE(RowOf(Time).mProgressCtrl->GetObject().Active());
    EXPECT_FALSE(State().Challenge_ismainchallenge());
    ASSERT_TRUE(play.Tap("AchieveUIPanel/offset/Panel/Button_Close"));
    play.Frames(40);
  }
}

TEST_F(Achievements, NobodyBeginsWithoutKeys) {
  LocalSave::UserInfo_SetKey(Price() - 1);
  Begin(Time);
  play.Frames(60);
  EXPECT_TRUE(Open(WindowID_KeyBuy)) << "they are offered";
  EXPECT_FALSE(Open(WindowID_Battle));
  EXPECT_EQ(LocalSave::GetKey(), Price() - 1);
  ASSERT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/Button_Close"));
  play.Frames(40);
  EXPECT_TRUE(Open(WindowID_BattleAchieve));
  ASSERT_TRUE(play.Tap("BattleAchieveUIPanel/offset/Panel/Button_Close"));
  play.Frames(40);
  EXPECT_FALSE(GameLogic::Paused());
}

// The chosen chapter's page is the first; prizes that wait elsewhere are counted at the arrows.
TEST_F(Achievements, PagesTurnByArrowsAndFingers) {
  LocalSave::mStage().CurrentStage = 3;
  // Pages count from 0, so the chosen chapter 2 is page 1. Both finished rows belong to chapter 1,
  // one page to the left, hence the 2 at that arrow.
  State().SetLevel_CurrentStage(2);
  Finish(Hits), Finish(Time);
  ShowPage();
  auto& window = *Shown("AchieveUIPanel").GetBelow<AchieveUICtrl>();
  EXPECT_EQ(window.mScrollInt->Current(), 1);
  EXPECT_EQ(window.RedLeft->Value(), 2);
  EXPECT_TRUE(window.Button_Runs->GetObject().Active());
  ASSERT_TRUE(play.Tap("Button_Left"));
  play.Frames(60);
  EXPECT_EQ(window.mScrollInt->Current(), 0);
  EXPECT_FALSE(window.Button_Left->Enabled());
  EXPECT_FALSE(window.Button_Runs->GetObject().Active()) << "runs are made in the chosen chapter";
  EXPECT_EQ(Rows().at(0)->ID(), Row(Hits).ID);
  AchieveItemCtrl& page = Page();
  auto seen = [&] {
    // The row counts as seen when its centre lies within the list's rectangle, so a partly cut row
    // still passes.
    Rect row = RowOf(Enemies).GetObject().GetRect()->WorldRect();
    return page.mInfinity->GetObject().GetRect()->WorldRect().Contains(row.Centre());
  };
  EXPECT_FALSE(seen());
  ASSERT_TRUE(play.Tap(*page.copycup->Parent()->GetAllBelow<AchieveCupCtrl>().back()->Body));
  play.Frames(30);
  EXPECT_TRUE(seen()) << "its cup shows where it stands";
  play.Slide({560, 800}, {120, 800}, 8);  // over the list
  play.Frames(90);
  EXPECT_EQ(window.mScrollInt->Current(), 1);
  ASSERT_TRUE(play.Tap("Button_Left"));
  play.Frames(60);
  ASSERT_TRUE(play.Tap(*Page().copycup->Parent()->GetAllBelow<AchieveCupCtrl>().at(1)->Body));
  EXPECT_TRUE(LocalSave::Achieve_Isgot(Row(Hits).ID)) << "a cup gives what waits";
}

// Bosses and monsters move when chapters are drawn anew: then nobody could finish what asks for them, or only after a
// dozen runs.
TEST_F(Achievements, WhomTheyAskForLivesInTheirRooms) {
  LocalSave::mStage().CurrentStage = 6;
  TestPlayer player(play, TestPlayer::Good);
  player.onFrame = [](const TestPlayer::Room&, int frame) {
    EntityBase* hero = GameLogic::Self();
    if (!hero || hero->GetIsDead()) return;
    hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP = 1'000'000'000;
    // Strikes at frames 59, 119 and so on, and not while paused. Null entries in the list are
    // passed over.
    if (frame % 60 != 59 || GameLogic::Paused()) return;
    auto all = GameLogic::Release()->Entity().GetEntities();
    for (auto& one : all) {
      if (one) GameLogic::SendHit_Body(one.get(), hero, -1'000'000'000);
    }
  };
  auto& tables = Tables();
  for (auto& row : tables.Achieve_Achieve().GetAllBeans()) {
    SCOPED_TRACE(row.ID);
    const auto* run = tables.Stage_Level_activity().GetBeanById(row.ID);
    ASSERT_TRUE(run && run->GetMode() == GameMode::eChallenge104);
    EXPECT_FALSE(AchieveCondition(row.ID).GetConditionString().empty());
    // A Hits run must reach at least the room that its goal names, or nobody could fulfil it; for
    // the other kinds one room will do.
    EXPECT_GE(run->MaxLayer, row.CondType == Hits ? ParseNumber(row.CondTypeArgs[1], 0) : 1);
    if (row.CondType != OneBoss && row.CondType != OneEnemy) continue;
    EXPECT_TRUE(tables.Language_lauguage().GetBeanById("monstername" + row.CondTypeArgs[1])) << "nobody knows whom";
    std::string end;
    player.PlayRun(row.ID, [&](const TestPlayer::Room& room) { end = room.end; });
    EXPECT_EQ(end, "won");
    // One run must bring at least a fifth of the goal: for a goal of 10, a count of 2 passes with
    // 10 >= 10 and 1 fails with 5.
    EXPECT_GE(LocalSave::Achieve_Get(row.ID).currentcount * 5, LocalSave::Achieve_Get(row.ID).maxcount());
  }
}

}  // namespace
