// What programs that look into a player's files have in common.
#pragma once

#include <unistd.h>

#include <filesystem>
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

// A copy of saved files, for as long as one plays with them. None of no folder.
struct FilesCopy {
  std::string folder;
  explicit FilesCopy(const std::string& files) {
    if (files.empty()) return;
    folder = std::filesystem::temp_directory_path() / ("files" + std::to_string(getpid()));
    std::filesystem::copy(files, folder, std::filesystem::copy_options::recursive);
  }
  ~FilesCopy() {
    if (!folder.empty()) std::filesystem::remove_all(folder);
  }
  FilesCopy(const FilesCopy&) = delete;
};
