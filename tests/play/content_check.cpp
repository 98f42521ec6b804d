// Content that was packed for another program is refused before anybody plays with it for hours.
#include "player/content_check.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files.h"

namespace {

// Whether the packed content still fits when one of its files says `then`, a word as long, instead of `now`.
bool FitsWith(const std::string& file, const std::string& now, const std::string& then) {
  namespace fs = std::filesystem;
  const engine::Files files("");
  for (const auto& entry : fs::recursive_directory_iterator(PACKED_CONTENT)) {
    const fs::path other = files.Folder() / fs::relative(entry, PACKED_CONTENT);
    entry.is_directory() ? void(fs::create_directory(other)) : fs::create_symlink(fs::absolute(entry), other);
  }
  std::string text;
  EXPECT_FALSE(engine::ReadFile(files.Path(file), text));
  const size_t at = text.find(now);
  EXPECT_NE(at, text.npos);
  text.replace(at, now.size(), then);
  fs::remove(files.Path(file));  // it is a link
  EXPECT_FALSE(engine::WriteFile(files.Path(file), text));
  return ContentFits(files.Folder());
}

TEST(ContentCheck, WhatThisProgramMissesIsToldAtTheStart) {
  EXPECT_TRUE(FitsWith("templates/power.xml", "Text_Change", "Text_Change"));
  EXPECT_FALSE(FitsWith("templates/power.xml", "Text_Change", "Text_Before")) << "a part that a class needs";
  EXPECT_FALSE(FitsWith("tables", "\"SpecialAttribute\"", "\"SpecialAttempted\"")) << "a column";
}

}  // namespace
