// Which systems of the game are open, as the server keeps them too, how far the hints for the first boxes are, and what
// the tours through the menu have opened.
#pragma once

#include <cstdint>

#include "save/doors.h"
#include "save/store.h"

namespace engine {
class Object;
}

namespace LocalSave {

constexpr int GAME_SYSTEM_DIAMONDBOX = 1;

struct GuideData : LocalSaveBase {
  int mDiamondBox = 0;          // hints shown
  int64_t mGameSystemMask = 0;  // bit n: system n is open
  int mTours = 0;               // bit n: what tour n leads to is open

  template <class C>
  void Columns(C& c) {
    c("mDiamondBox", mDiamondBox)("mGameSystemMask", mGameSystemMask)("mTours", mTours);
  }

  void SetGameSystemMask(int64_t mask);
  bool is_system_open(int index) const;  // 0 to 63
  void system_open(int index);

  // What a tour leads to opens when the tour is due, and never shuts again: tours begin anew with each start.
  bool IsOpen(Tours::Tour tour);

  // The player has won the first free box, or ended a run: from now on boxes are free after a while.
  void check_diamondbox_first_open();
  // Shows a hint on the button when it is the next one of the tour and there is a free box to open.
  bool CheckDiamondBox(engine::Object& target, int index);
  void SetIndex(int index);  // a button of the tour was pressed
};

GuideData& mGuideData();

}  // namespace LocalSave
