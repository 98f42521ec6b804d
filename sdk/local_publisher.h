// Stands in for the publisher's account service on machines that do not have it.
#pragma once

#include "engine/bridge.h"

// Gift codes stand in the file "gift_codes.json" of the folder in which the game keeps what it stores, each with what
// it brings as "type_id_count": {"WELCOME": ["1_50001_500", "1_50002_20"]} is 500 gold and 20 diamonds. Each pays once.
class LocalPublisher {
 public:
  static constexpr const char* kClass = "com.solvane.gp.sdks.account.GPSDK";
  static constexpr const char* kGiftCodes = "gift_codes.json";
  LocalPublisher();

 private:
  engine::OutsideClass service_;
};
