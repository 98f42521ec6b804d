// What a run needs is made before it is needed.
#include <gmock/gmock.h>

#include "battle/hold_manager.h"
#include "core/ask.h"
#include "engine/scene.h"
#include "tables/general.h"
#include "tables/model.h"
#include "tests/battle/fight.h"

using testing::ElementsAre;

namespace {

// The two nested structs answer in place of the bullet pool and the guide and write down what they
// are asked, so the test can read requests as text such as "hero 1001 x4".
struct Preload : Fight {
  struct : core::Answers<battle::Bullets> {
    std::vector<std::string> made;
    void Prepare(int bullet, int count, bool hero) override {
      made.push_back((hero ? "hero " : "") + std::to_string(bullet) + " x" + std::to_string(count));
    }
  } bullets;
  struct : core::Answers<battle::Guide> {
    int forgotten = 0;
    void ForgetBossInfo() override { ++forgotten; }
  } guide;

  Preload() {
    auto& table = tables.Preload_load();
    table.Start(3);
    for (int step : {0, 5, 7}) {
      auto& row = *static_cast<TableTool::Preload_load*>(table.NextRow());
      row.RoomID = step;
      // Of these four, "1001,4" alone is whole: one has no count, one has no number before the
      // comma and one has nothing after it. The three must be skipped without stopping the rest.
      row.PlayerBulletsPath = {"1001,4", "1002", "x,2", "1003,"};
      row.BulletsPath = {std::to_string(step) + ",20"};
      row.EffectsPath = {"Effect/Heal,8"};
      row.GoodsPath = {"1001,3"};
      table.TakeRow();
    }
    table.ArrangeBeans();
    AddTemplate("Game/Food/1001", "<object name='x'/>");
  }
  HoldManager& hold = engine::Object::Make("Hold").Add<HoldManager>();
};

TEST_F(Preload, EachStepFillsThePoolsOnceInARun) {
  ASSERT_EQ(GameLogic::Hold(), &hold);
  hold.BattleDataReset();
  EXPECT_THAT(bullets.made, ElementsAre("hero 1001 x4", "0 x20")) << "what cannot be read is left out";
  EXPECT_EQ(GameLogic::Release()->Effect().Idle("Effect/Heal"), 8u);
  EXPECT_EQ(GameLogic::Release()->Effect().Idle("Game/Food/1001"), 3u);
  EXPECT_EQ(guide.forgotten, 1) << "a boss of the last run that was not shown";

  bullets.made.clear();
  // Step 7 is filled once. Step 5, which lies below it, is then passed over, as is 7 the second
  // time.
  hold.PreLoad(7);
  hold.PreLoad(5);
  hold.PreLoad(9);  // no such step
  hold.PreLoad(7);
  EXPECT_THAT(bullets.made, ElementsAre("hero 1001 x4", "7 x20"));
  bullets.made.clear();
  // The reset loads step 0 and forgets how far the run had come, so 5 is filled this time.
  hold.BattleDataReset();
  hold.PreLoad(5);
  EXPECT_THAT(bullets.made, ElementsAre("hero 1001 x4", "0 x20", "hero 1001 x4", "5 x20"));
}

struct Sticks : Fight {
  struct : core::Answers<battle::Room> {
    engine::Ref<engine::Object> joy;
    engine::Object* GetMoveJoy() const override { return joy.get(); }
  } stage;
  // Turns the calls made on the hero's control into flags: hears follows the register and remove
  // pair, and moves drops at OnMoveEnd.
  struct Control : MoveControl {
    bool hears = false, moves = true;
    void RegisterJoyEvent() override { hears = true; }
    void RemoveJoyEvent() override { hears = false; }
    void OnMoveEnd() override { moves = false; }
  };
};

TEST_F(Sticks, TheHerosStickIsTakenAwayAndGivenBack) {
  stage.joy = &engine::Object::Make("Stick");
  stage.joy->SetActive(false);
  GameManager& game = GameLogic::Release()->Game();
  game.UpdateStick();
  EXPECT_FALSE(stage.joy->Active()) << "there is no hero";

  EntityBase& hero = MakeHero();
  auto* control = new Control;
  // The hero owns the control from here; the raw pointer is good for as long as the hero keeps it.
  hero.m_MoveCtrl = engine::Own<MoveControl>(control);
  game.UpdateStick();
  EXPECT_TRUE(control->hears && control->moves && stage.joy->Active());
  // Holds are counted: letting go of one leaves the stick away, and it comes back with the last.
  auto one = game.HoldStick(), other = game.HoldStick();
  EXPECT_FALSE(control->hears || control->moves || stage.joy->Active()) << "a stick that is held is let go";
  one.reset();
  EXPECT_FALSE(control->hears);
  other.reset();
  EXPECT_TRUE(control->hears);

  GameLogic::SetGameState(GameLogic::EGameState::Over);
  engine::Scene::Get().Sweep();
  EXPECT_FALSE(stage.joy);
}

TEST_F(Fight, TheNextRoomsMonstersHangOnANewNode) {
  engine::Object& monster = engine::Object::Make("monster", GameNode::m_Monster);
  engine::Ref<engine::Object> node = monster.Parent();
  GameNode::DestroyMonsterNode();
  // The new node is in place at once, under the room, while the old one goes by the next frame.
  // What is made in between therefore has a node that lasts.
  EXPECT_NE(GameNode::m_Monster.get(), node.get());
  EXPECT_EQ(GameNode::m_Monster->Parent(), GameNode::m_Room.get());
  Frames(1);
  EXPECT_FALSE(node);
  EXPECT_TRUE(GameNode::m_Monster.get());
}

}  // namespace
