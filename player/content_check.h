// Whether packed content and this program belong together. A program that plays for hours would find out in the middle,
// by a crash.
#pragma once

#include <string>
#include <vector>

struct ContentFaults {
  int mistakes = 0;                    // each is in the log, with its place
  std::vector<std::string> unwritten;  // classes that templates name and nobody has written
};
// Loads everything once, as the game would. Without tables: for content whose tables have mistakes, which are told.
ContentFaults CheckContent(const std::string& packed, bool tables = true);

// For a tool that is given the folder: false when it should not begin. Then the reason has been told.
bool ContentFits(const std::string& packed);
