/*
 * Rolls equipment by walking along rows of Drop_FakeDrop, remembering the row and the draws made
 * on it. Roll finds the row with At, moves on with Advance and rolls the drop that the found row
 * names. FakeStageDrop and BoxDropEquip tie a chain to a chapter and start it over when the
 * chapter changes.
 */
#include "save/drop_chain.h"

#include "core/report.h"
#include "core/run_doors.h"
#include "save/local_save.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

using TableTool::Drop_FakeDrop, TableTool::Drops;

constexpr int kMonsters = 1301;     // what all of them drop
constexpr int kMostRows = 100'000;  // a chain may turn in a circle, and the server's total be anything

int Draws(const Drop_FakeDrop& row) { return std::max(row.RandNum, 1); }
int FirstOf(int chapter) { return Tables().Stage_Level_stagechapter().GetEquipDropID(chapter); }
int RunChapter() { return core::Ask<core::RunState>().Level_CurrentStage(); }

}  // namespace

const Drop_FakeDrop* DropChain::At(int first) {
  if (auto* found = Tables().Drop_FakeDrop().GetBeanById(row)) return found;
  core::Reported("Drop_FakeDrop", "there is no row {0}: the chain begins again at {1}", row, first);
  count = 0;
  row = first;
  return Tables().Drop_FakeDrop().GetBeanById(row);
}

void DropChain::Advance(const Drop_FakeDrop& at) {
  Refresh();
  AddTo(count, 1);
  // A row with RandNum 3 serves counts 0, 1 and 2; the third draw makes the count 3 and jumps. A
  // RandNum below 1 serves one draw.
  if (count < Draws(at)) return;
  count = 0;
  row = at.JumpDrop;
}

Drops DropChain::Roll(int first) {
  const Drop_FakeDrop* at = At(first);
  if (!at) return {};
  Advance(*at);
  // The drop comes from the row as it was before Advance, which may have moved on already.
  return Tables().Drop_Drop().GetDropList(at->DropID, 1);
}

void DropChain::Restart(int first, int draws) {
  Refresh();
  count = 0;
  row = first;
  for (int rows = 0; draws > 0 && rows < kMostRows; ++rows) {
    const Drop_FakeDrop* at = At(first);
    if (!at) return;
    // With rows of 3 and 5 draws, a total of 7 uses up the first and leaves a count of 4 on the
    // second. A total of 3 ends at the second with a count of 0.
    if (draws < Draws(*at)) {
      count = draws;
      return;
    }
    draws -= Draws(*at);
    row = at->JumpDrop;
  }
}

void FakeStageDrop::UpdateStage(int newStage, int first) {
  if (stage == newStage) return;
  stage = newStage;
  count = 0;
  row = first;
  Refresh();
}

Drops FakeStageDrop::GetDropList() {
  int first = FirstOf(RunChapter());
  if (first == 0) return {};
  UpdateStage(RunChapter(), first);
  return Roll(first);
}

Drops FakeStageDrop::Modfy_GetDropList(int id) {
  if (id == 0) return {};
  bool wanted = id >= TableTool::kFirstBoss && GameLogic::Challenge();
  int drop = wanted ? mWanted().currentDropID() : kMonsters;
  UpdateStage(RunChapter(), FirstOf(RunChapter()));
  // Only the count goes up here; the row stays where it is.
  AddTo(count, 1);
  Refresh();
  return Tables().Drop_Drop().Modify_GetDropList(drop, id);
}

Drops BoxDropEquip::GetRandom() {
  int chapter = Stage_GetStage();
  auto* box = Tables().Box_SilverBox().GetBeanById(chapter);
  int first = box ? box->SingleDrop : 0;
  if (chapter != stage) {
    stage = chapter;
    count = 0;
    row = first;
  }
  Drops list = Roll(first);
  if (list.empty()) core::Reported("LocalSave_BoxDrop", "chapter {0} has no equipment for its boxes", chapter);
  // The min keeps an empty list empty, where a plain resize to 1 would add a blank drop.
  list.resize(std::min<size_t>(list.size(), 1));
  return list;
}

FakeStageDrop& mFakeStageDrop() { return Data().mFakeStage; }
Drops GetDropEquipRandom() { return Player::Get().boxDropEquip.GetRandom(); }

}  // namespace LocalSave
