// A player of the phone's game services, as the second publisher's side tells it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "sdk/opt_json.h"

struct PlayGameUserInfo {
  std::string displayName, playerId, name;

  // None when it is no such record.
  static std::optional<PlayGameUserInfo> Parse(std::string_view text) {
    engine::Json json = sdk::ParseObject(text);
    if (!json.IsObject()) return {};
    return PlayGameUserInfo{sdk::optString(json, "displayName"), sdk::optString(json, "playerId"),
                            sdk::optString(json, "name")};
  }
};
