/*
 * Turns ids into behaviours and movement steps. Both lookups gather their lists into a map on the
 * first call and read that map from then on. Minds::Make wraps the script that it finds in an
 * AIBase, while MakeHeroMind brings a script of its own and needs no id.
 */
#include "ai/classes.h"

#include "ai/ai_base.h"
#include "ai/moves/moves.h"
#include "ai/scripts/scripts.h"
#include "core/report.h"

namespace ai {

const Script* FindScript(int id) {
  static const std::map<int, Script> scripts = [] {
    std::map<int, Script> all;
    for (auto list : {MonsterScripts, BossScripts, HelperScripts}) {
      // emplace keeps the first entry of an id, so a later one with the same id is dropped
      // silently.
      for (Script& one : list()) all.emplace(one.id, std::move(one));
    }
    return all;
  }();
  auto found = scripts.find(id);
  return found == scripts.end() ? nullptr : &found->second;
}

}  // namespace ai

// The caller must be ready for null: an unknown id is reported and makes no step.
std::shared_ptr<ActionBase> MakeMove(int id, AIBase& ai, const MoveArgs& args) {
  static const std::map<int, MoveRow> moves = [] {
    std::map<int, MoveRow> all;
    for (auto list : {Walks, Charges, Jumps, Hidings, Volleys, PathWalks}) {
      for (const MoveRow& one : list()) all.emplace(one.id, one);
    }
    return all;
  }();
  auto found = moves.find(id);
  if (found != moves.end()) return found->second.make(ai, args);
  core::Reported("AIBase", "there is no AIMove{0}", id);
  return nullptr;
}

engine::Own<battle::Mind> Minds::Make(int id) const {
  const ai::Script* script = ai::FindScript(id);
  return script ? engine::Own<battle::Mind>(engine::MakeOwn<AIBase>(*script)) : nullptr;
}
// It strolls, and now and then it shoots.
engine::Own<battle::Mind> MakeHeroMind() {
  using namespace ai;
  static const Script hero{.tree = Rand({{20, Seq(Move<1002>(Any(50, 150), -1))}, {10, Attack(1001)}}).If(GetIsAlive)};
  return engine::MakeOwn<AIBase>(hero);
}
