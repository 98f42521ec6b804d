// What the start of the game and its life ask of rooms that are not there yet. How doors work: core/ask.h.
#pragma once

namespace app {

class Windows {
 public:
  enum ID { Main = 1, Pause = 24, Login = 38, AdHarvest = 42, CheckBattleIn = 56, VideoPlay = 67 };
  virtual void Init() {}
  virtual bool ShowWindow(ID) { return false; }  // false: nobody can
  virtual bool IsWindowOpened(ID) const { return false; }
  virtual void TryLogin() {}  // signs in once more
};

class Guide {
 public:
  enum Tour { Card, Equipment, Challenge, HeroChange };
  virtual bool CheckGuide(Tour) { return false; }  // begins it when it is due
};

}  // namespace app
