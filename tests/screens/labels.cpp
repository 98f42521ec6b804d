// What is written over a fight.
#include <gmock/gmock.h>

#include "battle/battle_drop_data.h"
#include "battle/tips_manager.h"
#include "core/game_node.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "modes/equip_name.h"
#include "save/equips.h"
#include "screens/battle/achieve_panel.h"
#include "tests/screens/run.h"

namespace {

// Looks at what hangs over a fight: tips that wait in a queue, names of equipment on the floor and
// the goal of an achievement. Each test acts on the run that RunTest set up, lets frames pass and
// reads texts, rectangles or colours from the scene. Told reads the youngest child of the tips
// node and is empty when there is none.
struct Labels : RunTest {
  static std::string Told() {
    auto& children = GameNode::m_Tips->Children();
    return children.empty() ? "" : children.back()->Get<TipsCtrl>()->text1->GetText();  // who came last
  }
};

TEST_F(Labels, WhatIsLearnedIsToldOneAfterTheOther) {
  TipsManager::Show("first", "");
  TipsManager::Show("second", "");
  TipsManager::ShowSkill(1000017);
  // Those that wait are counted together with the one on show.
  EXPECT_EQ(TipsManager::TipsCount(), 3);
  play.Frames(30);
  EXPECT_EQ(Told(), "first");
  // Time stands still as long as this is held. The 300 frames that follow are longer than a tip
  // lasts, so one that ignored the pause would be gone.
  auto held = GameLogic::HoldTime();
  play.Frames(300);
  EXPECT_EQ(Told(), "first") << "it waits while the game is paused";
  held.reset();
  // With the 30 from before the pause, 200 frames have run and the first tip is over; each further
  // 192 end one more.
  play.Frames(170);
  EXPECT_EQ(TipsManager::TipsCount(), 2);
  play.Frames(192);
  EXPECT_EQ(TipsManager::TipsCount(), 1);
  EXPECT_EQ(Told(), "Ice");
  play.Frames(192);
  EXPECT_EQ(TipsManager::TipsCount(), 0);
  // The count falls to 0 before the last tip has left the scene.
  play.Frames(30);
  EXPECT_EQ(Told(), "");
}

TEST_F(Labels, EquipmentOnTheFloorSaysItsName) {
  auto drop = [](int id, int count) {
    return BattleDropData{.type = FoodType::eEquip,
                          .equip = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(id, count))};
  };
  GameLogic::Release()->Mode().CreateGoods(Hero().position() + engine::Vec3{0, 0, 3},
                                           {drop(1010101, 1), drop(30101, 3), drop(30101, 1)}, 2);
  play.Frames(80);
  // A multiset, so that a second label with the same name would be noticed.
  std::multiset<std::string> names;
  for (auto* label : engine::Scene::Get().FindComponents<EquipNameCtrl>()) {
    // The label that was merged into its neighbour still exists but is hidden. The stacks of 3 and
    // 1 share one that says x4.
    if (label->Text_Name->Active()) names.insert(label->Text_Name->GetText());
  }
  EXPECT_EQ(names, (std::multiset<std::string>{LocalSave::GetNewEquipByID(1010101, 1).NameString(),
                                               LocalSave::GetNewEquipByID(30101, 3).NameString() + " x4"}))
      << "equal ones that lie together have one";
}

// What a boss leaves lies close together: a name that made way for one lay on the next.
TEST_F(Labels, NamesOfManyThingsCanAllBeRead) {
  std::vector<BattleDropData> drops;
  // All ids differ, so nothing is merged and there must be as many names as drops.
  for (int id : {1010101, 1020101, 1050101, 1060101, 30101, 30102, 30103, 30104, 1010201, 1020201}) {
    drops.push_back(
        {.type = FoodType::eEquip, .equip = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(id, 1))});
  }
  GameLogic::Release()->Mode().CreateGoods(Hero().position() + engine::Vec3{0, 0, 3}, drops, 2);
  play.Frames(80);
  std::vector<engine::Rect> names;
  for (auto* label : engine::Scene::Get().FindComponents<EquipNameCtrl>()) {
    if (label->Image_BG->Active()) names.push_back(label->Image_BG->GetRect()->WorldRect());
  }
  EXPECT_EQ(names.size(), drops.size());
  for (size_t i = 0; i < names.size(); ++i) {
    for (size_t k = 0; k < i; ++k) {
      const engine::Vec2 apart = names[i].Centre() - names[k].Centre();
      // Two names are apart when their centres are, either sideways or in height. Widths of 100
      // and 80 need more than 89 between them, which allows an overlap of one unit; in height it
      // takes more than 31.
      EXPECT_TRUE(std::fabs(apart.x) > (names[i].width + names[k].width) / 2 - 1 || std::fabs(apart.y) > 31) << i << k;
    }
  }
}

// A run for an achievement shows how far it still counts.
TEST_F(Labels, AGoalIsGreenAsLongAsItCounts) {
  auto& panel =
      *engine::MakeFrom("UIPanel/BattleUI/BattleLevelPanel", GameNode::m_Tips)->GetBelow<BattleLevelAchieveCtrl>();
  auto& run = BattleModuleData::Get();
  auto& text = *panel.Text_Content;
  // The goal is set before Show, which writes the text for it.
  run.SetActiveID(4001);  // few hits
  panel.Show(true);
  const int most = engine::ParseNumber(AchieveCondition(4001).GetBattleMaxString(), 0);
  EXPECT_EQ(text.GetText(), "Hits taken: 0/" + std::to_string(most));
  engine::Colour good = text.GetColour();
  // Runs once more than allowed: with a limit of 3 it adds 4 hits, the first number that no longer
  // counts.
  for (int hit = 0; hit <= most; ++hit) run.AddHittedCount(1);
  play.Frames(2);
  EXPECT_THAT(text.GetText(), ::testing::StartsWith("Hits taken: " + std::to_string(most + 1)));
  EXPECT_NE(text.GetColour(), good);
  // The same panel, whose colour has just changed, must return to the good one for a new goal.
  run.SetActiveID(4011);  // not long
  panel.Show(true);
  EXPECT_THAT(text.GetText(), ::testing::EndsWith("/" + AchieveCondition(4011).GetBattleMaxString()));
  EXPECT_EQ(text.GetColour(), good);
  // The run's data is shared, so the goal is taken back.
  run.SetActiveID(0);
}

}  // namespace
