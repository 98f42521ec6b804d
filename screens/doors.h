// What the windows ask of rooms that are built on top of them, or are not there yet. How doors work: core/ask.h.
#pragma once

namespace screens {

class AppStart {
 public:
  virtual bool check_app_start() { return false; }  // offers what the last time left behind
};

}  // namespace screens
