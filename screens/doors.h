// What the windows ask of rooms that are built on top of them, or are not there yet. How doors work: core/ask.h.
#pragma once

namespace screens {

class AppStart {
 public:
  virtual bool check_app_start() { return false; }  // offers what the last time left behind
};

class StorePage {
 public:
  virtual void OpenAppUrl() {}  // the game's page in the store
};

// The board of wanted bosses, while a run for one of them is played.
class WantedBoard {
 public:
  virtual int challgenRebornTimes() { return 0; }  // lives that videos may still buy
  virtual void UseChallgenReborn() {}
  virtual int BossIcon() { return 0; }    // of the boss, among the pictures of skills
  virtual void Finished(bool /*won*/) {}  // the next boss may be free now
  virtual void ShowAgain() {}             // the menu is back: opens itself where it was left
};

}  // namespace screens
