// Stands in for the publisher's account service on machines that do not have it.
#pragma once

#include "engine/bridge.h"

class LocalPublisher {
 public:
  static constexpr const char* kClass = "com.solvane.gp.sdks.account.GPSDK";
  LocalPublisher();

 private:
  engine::OutsideClass service_;
};
