// What a publisher's build of the game brings of its own: an object that the start scene may have.
#pragma once

#include <string>

#include "engine/object.h"

class QSDKManager : public engine::Component {
 public:
  static QSDKManager* Instance() { return instance_.get(); }

  std::string scriptDefineSymbol;  // how it was built
  bool lowDevice = false;

  void Initialize();
  void ExitGame();  // the publisher's way out

  void Created() override { instance_ = this; }
  void Fields(engine::Fields& f) { f("scriptDefineSymbol", scriptDefineSymbol)("lowDevice", lowDevice); }

 private:
  static inline engine::Ref<QSDKManager> instance_;
};
