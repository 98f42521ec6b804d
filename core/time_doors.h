// What the rules ask of the game server's clock. How doors work: ask.h.
#pragma once

#include <cstdint>

#include "core/ask.h"

namespace core {

// The game server's clock.
class ServerTime {
 public:
  virtual int64_t NetTime() const { return 0; }    // seconds, as the last login reply said; 0 before any
  virtual double enginetime() const { return 0; }  // real time when it arrived
  virtual void SetNetTime(int64_t /*seconds*/) {}  // a login reply says so, just now
  // Server time less the device's, in seconds, as last seen in this or an earlier start.
  virtual int64_t LastDifference() const { return 0; }
};

}  // namespace core
