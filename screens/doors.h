// What the windows ask of the room above. How doors work: core/ask.h.
#pragma once

namespace screens {

class AppStart {
 public:
  virtual bool check_app_start() { return false; }  // offers what the last time left behind
  virtual void GiveBack() {}                        // the price of a run that was cut off; part of that
};

}  // namespace screens
