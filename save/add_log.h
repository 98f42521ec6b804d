// What several screens and the battle share while the game runs, and which rooms the player has ever reached. One
// component of the start scene.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/single.h"
#include "engine/callback.h"

class AddLog : public core::Single<AddLog> {
 public:
  enum class RedBagType { Common, Rare, Epic, Legend };

  std::vector<int> levelCount;  // rooms of each chapter
  void Fields(engine::Fields& f) { f(FIELDS(levelCount)); }

  // Rooms reached, by "{chapter}_{room}". Kept for ever.
  bool checkValueISUse(const std::string& key) const;
  void modfyKey(const std::string& key, int value);

  // The free shop: seconds until the button for an advertisement can be used again, and whether it can.
  int AdKeytime = 0, Addaimontime = 0, Adcointime = 0;
  bool keyAdBtnColled = true, DiaonmAdBtnColled = true, CoinAdBtnColled = true;
  int FreeShopRed() const { return keyAdBtnColled + DiaonmAdBtnColled + CoinAdBtnColled; }
  // The shop and the lucky wheel were open in this sitting: their videos come back every five minutes, the numbers that
  // tell of them do not.
  bool videosSeen = false, wheelSeen = false;

  RedBagType redBagType = RedBagType::Common;  // of the red packet that is shown
  engine::Callback<void(int step)> talkAction;
  bool isFirst = false;  // the first choice of a skill in this run
  std::vector<int> GetFisetSkillIndex;
  int adGetSkillNpcID = 0;
  bool tenAd = false;   // the next win counts ten times
  bool disper = false;  // a game-over window has opened since the last start of a run
  int currentShowHeroId = 0;
  void ShowNewHero(int hero);  // announces it while it is still locked

  void FirstRun() override;
  void FrameStep() override;
  void AppPaused(bool paused) override;

 private:
  std::map<std::string, int> bestLevelDic_;
  float waited_[3] = {};
  int shownRed_ = 3;
  int64_t left_ = 0;  // the time when the player went away
};
