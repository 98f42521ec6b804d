// What it costs that forty monsters think, with ways around walls: frames with their behaviours, less frames without.
#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "figures/figures.h"
#include "player/empty_room.h"
#include "props/allocations.h"

using namespace engine;

// Lets forty monsters run for 600 frames with their AI, ends each AI with DeInit, runs the same
// scene again and prints the difference of the two medians. What both passes share, such as
// drawing nothing or moving the hero, cancels out, so the monsters must stay in place between
// them. Prints nothing if the run cannot begin.
void MindFigures() {
  constexpr int kFrames = 600, kMonsters = 40;
  constexpr int kKinds[] = {3002, 3008, 3011, 3014, 3018, 3020, 3075, 3086};  // shots have figures of their own
  EngineOptions options;
  options.content = Resources::UsualFolder();
  Driver play(options);
  play.Frames(2);
  if (!BeginRun(play)) return;
  EnterEmptyRoom(play);
  auto peace = MakeOwn<battle::Challenge>();
  peace->rules.AttackEnable = false;
  BattleModuleData::Get().SetChallenge(std::move(peace));
  std::vector<EntityCallBase*> monsters;
  for (int i = 0; i < kMonsters; ++i) {
    int id = kKinds[size_t(i) % std::size(kKinds)];
    auto node = Resources::Get().Load<Template>("Game/Soldier/SoldierNode" + std::to_string(id));
    monsters.push_back(node->Instantiate(GameNode::m_Monster).Get<EntityCallBase>());
    // Five rows of eight: x runs from -3.5 to 3.5, z from 4 to 8.
    monsters.back()->SetPosition({float(i % 8) - 3.5f, 0, 4 + float(i / 8)});
    monsters.back()->Init(id);
  }
  std::vector<size_t> taken;
  std::vector<double> times;
  auto middle = [](auto& list) {
    // Reorders the list only as far as needed to put entry 300 of 600 in its sorted place, so the
    // list must hold kFrames entries.
    std::nth_element(list.begin(), list.begin() + kFrames / 2, list.end());
    return list[kFrames / 2];
  };
  auto measure = [&] {  // what else the machine does shows in single frames
    taken.clear(), times.clear();
    for (int i = 0; i < kFrames; ++i) {
      // Health is refilled before each frame, so that damage does not add up over the pass.
      GameLogic::Self()->m_EntityData->CurrentHP = GameLogic::Self()->m_EntityData->MaxHP;
      size_t before = Allocations();
      times.push_back(BestMs(1, [&] { play.Frames(1); }));
      taken.push_back(Allocations() - before);
    }
    return middle(times);
  };
  play.Frames(120);
  double with = measure();
  // Must be read before the second pass, which clears and refills the same list.
  size_t allocations = middle(taken);
  for (EntityCallBase* one : monsters) {
    if (one->GetAI()) one->GetAI()->DeInit();
  }
  play.Frames(120);
  Print("minds_frame_ms", with - measure(), "ms");
  // By now the list holds the second pass, since measure() ran in the line above. The counts are
  // unsigned: min turns 50 against 60 into 0 instead of a huge number.
  Print("minds_allocations", double(allocations - std::min(allocations, middle(taken))), "a frame");
}
