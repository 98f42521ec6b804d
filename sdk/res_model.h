// Which versions of its resources the first publisher offers.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/opt_json.h"

struct QResModelItem {
  std::string name, version, url;
};

struct QResModel {
  int status = 0;
  std::string jsonData;  // as it was sent
  std::vector<QResModelItem> models;

  // None when it is no such answer.
  static std::optional<QResModel> parse(std::string_view s) {
    engine::Json json = sdk::ParseObject(s);
    if (!json.IsObject()) return {};
    QResModel read{sdk::optInt(json, "status"), std::string(s), {}};
    for (const engine::Json& item : json["data"].Items()) {
      read.models.push_back(
          {sdk::optString(item, "name"), sdk::optString(item, "version"), sdk::optString(item, "url")});
    }
    return read;
  }
};
