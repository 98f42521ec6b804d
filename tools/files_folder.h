// The option that programs which look into a player's files have in common.
#pragma once

#include <string>
#include <vector>

#include "engine/files.h"

// The folder after a leading "--files", which is taken off; else this user's own.
inline std::string TakeFilesFolder(std::vector<std::string>& words) {
  if (words.size() < 2 || words[0] != "--files") return engine::Files::UsualFolder();
  std::string folder = words[1];
  words.erase(words.begin(), words.begin() + 2);
  return folder;
}
