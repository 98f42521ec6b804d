// Makes what a run needs before it is needed: bullets, effects, goods and sounds, by the steps of a table.
#pragma once

#include "core/single.h"

class HoldManager : public core::Single<HoldManager> {
 public:
  void BattleDataReset();  // a new run: its first step
  // Step 0 at the start, then the id of each room. One that is not beyond the last does nothing.
  void PreLoad(int id);

 private:
  int mPreLoadCount_ = -1;  // the last step
};

namespace GameLogic {
HoldManager* Hold();  // the start scene's, or none
}
