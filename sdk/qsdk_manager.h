// What a publisher's build of the game brings of its own: an object that the start scene may have.
#pragma once

#include <string>

#include "core/single.h"

class QSDKManager : public core::Single<QSDKManager> {
 public:
  std::string scriptDefineSymbol;  // how it was built
  bool lowDevice = false;

  void Initialize();
  void ExitGame();  // the publisher's way out

  void Fields(engine::Fields& f) { f(FIELDS(scriptDefineSymbol, lowDevice)); }
};
