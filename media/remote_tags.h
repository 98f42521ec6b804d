// What is known of the data files that can be downloaded: a tag for each, empty when there is no valid copy here.
// Nothing downloads them yet.
#pragma once

#include <string>
#include <string_view>

#include "engine/object.h"

class IAMazonS3Manager : public engine::Component {
 public:
  // Files are named with their folder: "data/config/game_config.json".
  static std::string GetTagName(std::string_view filename) { return std::string(filename) + "1"; }  // of the setting
  static std::string GetLocalTag(std::string_view filename);
  static void SetLocalTag(std::string_view filename, std::string_view tag);
  static void ClearFileName(std::string_view filename) { SetLocalTag(filename, {}); }  // its copy cannot be read
};
