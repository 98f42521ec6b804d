// Named configurations of the first publisher's services: a downloaded copy, or the one that came with the game. Either
// is JSON, plain or scrambled.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"

// Another configuration in place of one.
struct QReplaceCfgItem {
  std::string oriFileName, replacedFileName;
  bool enable = true;
};

namespace QFileUtil {

// Where a download is kept.
std::string PathOf(std::string_view name);

// Null when there is none that can be read. `isDefault`: only the one that came with the game counts.
engine::Json loadConfig(std::string_view name, bool isDefault = false,
                        const std::vector<QReplaceCfgItem>& replaced = {});

// Its text. The scrambled form: three whole numbers, of which the first is 5, and a text behind its length.
std::string TextOfConfig(std::string_view name, std::string_view bytes);

}  // namespace QFileUtil
