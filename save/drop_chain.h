// Luck that follows a script: chains of Drop_FakeDrop rows, and where the player stands in each of them.
//
// A row serves so many draws, then the chain goes on at the row that it names.
#pragma once

#include "save/store.h"
#include "tables/drops.h"

namespace LocalSave {

struct DropChain : LocalSaveBase {
  int count = 0;  // draws made on the row
  int row = 0;

  // The row it stands on. When the table has lost it, the chain begins again at `first`; none when that is gone too.
  const TableTool::Drop_FakeDrop* At(int first);
  void Advance(const TableTool::Drop_FakeDrop& at);  // one draw was made there
  TableTool::Drops Roll(int first);                  // rolls the row and advances; empty without a row
  void Restart(int first, int draws);                // where so many draws lead
};

// Equipment that monsters of a chapter drop.
struct FakeStageDrop : DropChain {
  int stage = -1;  // the chapter that the count belongs to
  FakeStageDrop() { row = -1; }

  template <class C>
  void Columns(C& c) {
    c("stage", stage)("count", count)("fakerid", row);
  }

  TableTool::Drops GetDropList();
  TableTool::Drops Modfy_GetDropList(int id);  // of the killed monster; without a script
  void UpdateStage(int stage, int first);
};

// Equipment from single boxes. Begins anew with every start of the game.
struct BoxDropEquip : DropChain {
  int stage = -1;

  TableTool::Drops GetRandom();  // one thing, or none
};

FakeStageDrop& mFakeStageDrop();
TableTool::Drops GetDropEquipRandom();

}  // namespace LocalSave
