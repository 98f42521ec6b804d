// Every way to play beside the chapters, from its start to won and lost.
#include "tables/activities.h"
#include "engine/numbers.h"
#include "engine/ui/text.h"
#include "maps/room_map.h"
#include "modes/challenge/bomb_run.h"
#include "save/battle_in.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/drops.h"
#include "tables/registry.h"
#include "tests/modes/runs.h"
#include "ui/scroll_circle.h"
#include "weapons/bullets/bullet_manager.h"

namespace {

struct Activities : Runs {
  // With a display that shows how the challenge stands.
  void Choose(int activity) {
    // Begin is given no mode here, so the activity has to stand in State before it is called.
    // Every Choose needs an End before the next one, since End closes the window that Over looks
    // for.
    WindowUI::GameBegin();
    State().SetActiveID(activity);
    State().Challenge_UpdateMode(activity);
    Begin();
    // Nobody dies by chance while a rule is being watched. Tests that need a wounded hero take
    // this back themselves.
    Hero().m_EntityData->Modify_Invincible(true);
    display = &engine::Object::Make("display", GameNode::m_InGame);
    for (const char* name : {"Text_Value", "Condition1", "Condition2"}) {
      engine::Object& part = engine::Object::Make(name, display.get());
      // A condition carries its text in a child, while the plain Text_Value carries it directly
      // and is the one remembered in text.
      if (name[0] == 'C') {
        engine::Object::Make("Text_Value", &part).Add<engine::Text>();
      } else {
        text = &part.Add<engine::Text>();
      }
    }
    // Without a challenge the display is still made, but nothing writes to it.
    if (battle::Challenge* challenge = State().GetChallenge()) {
      challenge->SetUIParent(*display);
      challenge->Start();
    }
  }
  bool Over() { return Open(WindowID_GameOver); }
  // Kills whoever comes until the door opens or the run is over.
  bool Clear(int seconds = 60) {
    // Three rounds of 20 frames make a second, so the default gives up after 180 rounds. Killing
    // again in every round also catches those who come in later waves. The end of the run counts
    // as success too, so callers that expect more rooms check Over themselves.
    for (int i = 0; i < seconds * 3; ++i) {
      Kill();
      play.Frames(20);
      if (Over() || Rooms().IsDoorOpen()) return true;
    }
    return false;
  }
  void End() {
    WindowUI::CloseWindow(WindowID_GameOver);
    Leave();
    if (display) Destroy(display.get());
  }
  engine::Ref<engine::Object> display;
  engine::Ref<engine::Text> text;
};

TEST_F(Activities, RoomsThatAreClearedOneAfterTheOther) {
  struct {
    // The number of rooms leaves out the entrance, which is room 0 and open from the start. One
    // more GoOn after the last room ends the run.
    int activity, rooms;
  } cases[] = {{1001, 5}, {1002, 5}, {1003, 5}, {2101, 5}, {2104, 4}, {2105, 7}, {3001, 1}};
  for (auto [activity, rooms] : cases) {
    SCOPED_TRACE(activity);
    Choose(activity);
    EXPECT_TRUE(Rooms().IsDoorOpen());
    for (int room = 1; room <= rooms; ++room) {
      GoOn();
      ASSERT_EQ(Rooms().GetCurrentRoomID(), room);
      ASSERT_FALSE(Rooms().IsDoorOpen());
      EXPECT_GT(Monsters(), 0);
      ASSERT_TRUE(Clear()) << "shut in room " << room;
      EXPECT_FALSE(Over());
    }
    GoOn();
    EXPECT_TRUE(Over());
    EXPECT_TRUE(State().Win());
    End();
  }
}

// Three waves left three totems in each other, and the first one hid them.
TEST_F(Activities, WhoStandsThereIsNotJoinedByTheNextWave) {
  constexpr int kTotem = 3016;
  Choose(1001);
  // Three rooms are cleared, and the fourth is entered but left alone.
  for (int room = 1; room <= 4; ++room) {
    GoOn();
    if (room < 4) {
      ASSERT_TRUE(Clear());
    }
  }
  // Nobody is killed for 15 seconds, so that the waves pile up.
  play.Frames(15 * 60);
  std::vector<engine::Vec3> totems;
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    if (!one || one->ClassID != kTotem || one->GetIsDead()) continue;
    // Each totem is held against those found before it, which compares every pair once.
    for (engine::Vec3 other : totems) EXPECT_GT((one->position() - other).Length(), 0.5f);
    totems.push_back(one->position());
  }
  EXPECT_FALSE(totems.empty());
  End();
}

// Others had come into the rooms, and dropped as little as those of the first difficulty.
TEST_F(Activities, EverybodyInAGoldRushIsWorthItsDifficulty) {
  for (int difficulty = 1; difficulty <= 3; ++difficulty) {
    // Difficulty 1 is activity 1001, and so on up to 1003.
    State().Challenge_UpdateMode(1000 + difficulty);
    auto* activity = Tables().Stage_Level_activity().GetBeanById(1000 + difficulty);
    // The first argument of the level is its number of waves. Text that is no number gives 0, and
    // then no gold is counted at all.
    const int waves = engine::ParseNumber<int>(State().GetActiveLevelData(1)->Args[0], 0);
    double gold = 0;
    for (const char* id : {"01", "02", "03", "04", "05"}) {
      const MapText* map = GameLogic::Release()->MapCreatorCtrl().GetTmx(id, "test");
      ASSERT_TRUE(map) << id;
      const CellGrid<int>& cells = map->layers[0].cells;
      cells.ForEach([&](Cell c) {
        // Cells that stand for nothing become 0, and whatever is not a soldier is left out of the
        // sum.
        int goods = GameLogic::Map().TileMap2Goods.Find(cells[c]).value_or(0);
        if (GetGoodType(goods) != MapGoodType::Soldier) return;
        const auto* row = Tables().Soldier_soldier().GetBeanById(goods);
        // The drop row follows from the difficulty: 11, 21 and 31.
        EXPECT_EQ(row->GoldDropGold1, 10 * difficulty + 1) << goods;
        // Each soldier on the map comes once per wave, so its gold is added as often.
        for (int wave = 0; wave < waves; ++wave) {
          for (int piece : Tables().Drop_Gold().GetDropList(row->GoldDropGold1)) gold += piece;
        }
      });
    }
    // Its button says what it brings. Some stand there before the waves, and some fall apart.
    EXPECT_GT(activity->Reward.at(2), gold);
    EXPECT_LT(activity->Reward.at(2), 1.8 * gold);
  }
  // No run was begun here, so there is no End to clean up, and State is put back by hand.
  State().PutBack();
}

TEST_F(Activities, AChestRoomOpensUnlessTheTurntableSaysBoss) {
  constexpr int kTurntable = 18;
  Choose(1102);
  for (int room = 1; room <= 3; ++room) {
    GoOn();
    ASSERT_EQ(Rooms().GetCurrentRoomID(), room);
    EXPECT_FALSE(Rooms().IsDoorOpen());
    // The middle room alone draws the boss, so both the rooms before and after it show that a
    // chest opens the door at once.
    bool boss = room == 2;
    if (boss) Rooms().SendEvent("Event_TurnTable_Boss");
    Rooms().EventClose({kTurntable, int(boss ? TurnTableType::Boss : TurnTableType::Gold)});
    EXPECT_EQ(Rooms().IsDoorOpen(), !boss);
    if (!boss) continue;
    // The boss takes its time to appear. Counting after two and a half seconds shows that exactly
    // one came.
    play.Frames(150);
    EXPECT_EQ(Monsters(), 1);
    EXPECT_TRUE(Clear());
  }
  GoOn();
  EXPECT_TRUE(Over());
  EXPECT_TRUE(State().Win());
  End();
  EXPECT_GT(GameConfig::MapGood().GetStandardDefence(), 0);
  Choose(2102);
  EXPECT_EQ(GameConfig::MapGood().GetStandardDefence(), 0) << "it was as hard as what had been played before";
  End();
}

// What ends a challenge, and when, in seconds.
TEST_F(Activities, ChallengesEndByTheirRules) {
  auto idle = [] {};
  auto kill = [this] { Kill(); };
  auto hit = [] { GameLogic::SendHit_Skill(&Hero(), -1); };
  int waited = 0;
  // The counter is not set back between cases, which is fine while a single case uses it. The
  // comparison is for equality, so the hero moves on once, in the 30th second.
  auto linger = [&] {
    if (++waited == 30) GoOn();  // it could be won in the entrance
  };
  // The bounds are whole seconds from the start of the run. The same activity may appear twice
  // with different behaviour: 2103 is lost by waiting and won by killing.
  struct {
    int activity;
    std::function<void()> eachSecond;
    int least, most;
    bool won;
  } cases[] = {{2101, idle, 240, 241, false}, {2102, idle, 90, 91, true}, {2103, idle, 66, 67, false},
               {2103, kill, 5, 65, true},     {2104, hit, 0, 2, false},   {3001, linger, 109, 112, true},
               {3002, idle, 38, 39, true},    {3003, idle, 90, 91, true}};
  for (auto& run : cases) {
    SCOPED_TRACE(run.activity);
    Choose(run.activity);
    // This one ends when the hero is hit, which an invincible hero never is.
    if (run.activity == 2104) Hero().m_EntityData->Modify_Invincible(false);
    auto stones = [] {
      auto& goods = Rooms().GetRoomCtrl()->GoodsParent().Children();
      return std::count_if(goods.begin(), goods.end(), [](auto& one) { return one->name == "Goods1001"; });
    };
    auto before = stones();
    int seconds = 0;
    // A run that ends during its 240th second leaves the loop with 240. The limit of 400 lies well
    // above the longest case, so a run that never ends fails on its upper bound instead of
    // hanging.
    for (; !Over() && seconds < 400; ++seconds) {
      run.eachSecond();
      play.Frames(60);
      bool shut = run.activity == 2102 || run.activity == 2103;
      EXPECT_FALSE(shut && Rooms().IsDoorOpen());
    }
    // The count is comparable only within the entrance, since another room has goods of its own.
    EXPECT_TRUE(stones() == before || Rooms().GetCurrentRoomID() > 0) << "waves bring no second ones";
    EXPECT_GE(seconds, run.least);
    EXPECT_LE(seconds, run.most);
    EXPECT_EQ(State().Win(), run.won);
    End();
  }
}

// What happens in the last second counts, and is not taken back.
TEST_F(Activities, TheLastMomentDecides) {
  // Both ways back to life are closed first, or the blow would not end the run.
  auto die = [] {
    State().SetRebornCount(0);
    Hero().m_EntityData->mDeadRecover = 0;
    GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
  };
  auto count = [] {
    for (int i = 0; i < 60; ++i) State().Challenge_MonsterDead();
  };
  struct {
    int activity;
    std::function<void()> atLast;
    bool won;
  } cases[] = {{2102, die, false}, {2103, count, true}, {2107, die, false}, {3003, die, false}};
  for (auto& run : cases) {
    SCOPED_TRACE(run.activity);
    Choose(run.activity);
    // Activity 2103 shows its time in the first condition, the others in the main text.
    engine::Text* clock =
        run.activity == 2103 ? display->Find("Condition1/Text_Value")->Get<engine::Text>() : text.get();
    ASSERT_TRUE(play.Until(100 * 60, [&] { return clock->GetText() == "1"; }));
    // The clock shows its last second, and three quarters of it pass, so what follows happens just
    // before time runs out.
    play.Frames(45);
    ASSERT_FALSE(Over());
    Hero().m_EntityData->Modify_Invincible(false);
    run.atLast();
    ASSERT_TRUE(play.Until(300, [&] { return Over(); }));
    EXPECT_EQ(State().Win(), run.won);
    // Two more seconds take the run past the moment when the clock would have decided, and the
    // result must still be the same.
    play.Frames(120);
    EXPECT_EQ(State().Win(), run.won);
    EXPECT_FALSE(Open(WindowID_BattleReborn));
    End();
  }
}

// Whoever has never played goes through the tutorial first.
struct Newcomers : Activities, core::Answers<battle::Guide> {
  // With this answer a plain Begin leads into the tutorial, although no activity was chosen.
  bool GetNeedGuide() const override { return true; }
};

TEST_F(Newcomers, TenRoomsAndTheLastDoorLeadsOut) {
  WindowUI::GameBegin();
  Begin();
  EXPECT_EQ(State().GetMode(), GameMode::eLevel);
  EXPECT_TRUE(Rooms().IsDoorOpen());
  for (int room = 1; room <= 10; ++room) {
    GoOn();
    ASSERT_EQ(Rooms().GetCurrentRoomID(), room);
    // Room 1 is Level_M_0_9901 and room 10 is Level_M_0_99010: the number is appended without
    // padding.
    EXPECT_EQ(Rooms().GetRoom(room)->TMXID, "Level_M_0_990" + std::to_string(room));
    ASSERT_TRUE(Clear()) << "shut in room " << room;
    EXPECT_FALSE(Over());
  }
  GoOn();
  EXPECT_TRUE(Over());
  EXPECT_TRUE(State().Win());
  EXPECT_EQ(LocalSave::BattleIn_GetRoomID(), 0) << "it is not taken up again";
  End();
}

// Bombs that are laid: by whoever stands still, one in a cell; a second later a cross burns.
TEST_F(Activities, WhoStandsStillLaysABomb) {
  Choose(3001);
  auto flying = [] { return GameLogic::Release()->Bullet().Flying(); };
  // Plays a finger on the stick: one start, a touch in each frame, and an end. Without the end the
  // hero would not count as standing still.
  auto walk = [&](int frames) {
    JoyData stick;
    stick.name = "MoveJoy";
    stick.length = 60;
    stick.action = "Run";
    stick.UpdateDirectionByAngle(180);
    ScrollCircle::On_JoyTouchStart(stick);
    for (int i = 0; i < frames; ++i) {
      ScrollCircle::On_JoyTouching(stick);
      play.Frames(1);
    }
    ScrollCircle::On_JoyTouchEnd(stick);
  };
  play.Frames(120);
  EXPECT_EQ(flying(), 0u) << "it has not moved yet";
  walk(60);
  EXPECT_EQ(flying(), 0u);
  // The bomb comes more than 20 and at most 40 frames after the hero has stopped.
  play.Frames(20);
  EXPECT_EQ(flying(), 0u);
  play.Frames(20);
  ASSERT_EQ(flying(), 1u);
  DangerGrid& grid = GameLogic::Map().BombRun();
  Cell here = GameLogic::Map().GetRoomXY(Hero().position());
  EXPECT_FALSE(grid.BombRun_is_empty(Hero().position()));
  // The arms of the cross reach at least three cells along the row, but a cell beside the arm
  // stays free.
  EXPECT_TRUE(grid.BombRun_is_danger(here + Cell{3, 0}));
  EXPECT_FALSE(grid.BombRun_is_danger(here + Cell{3, 1}));
  play.Frames(50);
  EXPECT_EQ(flying(), 1u) << "not two in one cell";

  Hero().m_EntityData->Modify_Invincible(false);
  int64_t hp = Hero().m_EntityData->CurrentHP;
  // By now more than one and a half seconds have passed since the bomb was laid, so it has burned.
  play.Frames(45);
  EXPECT_LT(Hero().m_EntityData->CurrentHP, hp) << "its own bomb";
  EXPECT_TRUE(grid.BombRun_is_empty(Hero().position()));
  End();
}

TEST_F(Activities, BombsFallMoreAndMoreAndLeaveAWayOut) {
  Choose(3003);
  auto flying = [] { return GameLogic::Release()->Bullet().Flying(); };
  play.Frames(230);
  EXPECT_EQ(flying(), 0u);
  play.Frames(20);
  size_t first = flying();
  EXPECT_TRUE(first >= 5 && first <= 9) << first;
  // This leads to about 68 seconds after the start. The four seconds watched below still end
  // before the 90 at which the challenge is over.
  play.Frames(64 * 60);
  size_t most = 0;
  for (int i = 0; i < 240; ++i) {
    play.Frames(1);
    most = std::max(most, flying());
  }
  EXPECT_GT(most, 15u);
  const CellGrid<int>& room = GameLogic::Map().GetRects();
  // Asks for 1000 bombs at once: however many are wanted, some cell has to stay out of reach of
  // them all.
  auto bombs = BombRain::Choose(room, 1000);
  EXPECT_GT(bombs.size(), 5u);
  auto seen = [&](Cell cell) {
    return std::any_of(bombs.begin(), bombs.end(), [&](Cell bomb) {
      // Fire runs along rows and columns alone. This check also guarantees that the walk below
      // arrives at the cell, since it moves along one axis.
      if (bomb.x != cell.x && bomb.y != cell.y) return false;
      Cell way{(cell.x > bomb.x) - (cell.x < bomb.x), (cell.y > bomb.y) - (cell.y < bomb.y)};
      // From a bomb at 2,5 to a cell at 6,5 the step is 1,0, and the cells 2 to 5 of that row are
      // looked at. One that is not empty stops the fire. A bomb's own cell needs no step and
      // counts as reached.
      for (Cell at = bomb; at != cell; at = at + way) {
        if (room[at]) return false;
      }
      return true;
    });
  };
  int safe = 0;
  room.ForEach([&](Cell cell) { safe += room[cell] == 0 && !seen(cell); });
  EXPECT_GT(safe, 0);
  End();
}

}  // namespace
