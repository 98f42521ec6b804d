// Who may include whom: a room may use those before it.
#include <filesystem>
#include <fstream>
#include <regex>

namespace {

// Rooms on one line may include each other.
const std::vector<std::vector<std::string>> kRooms = {
    {"engine"}, {"core"},  {"tables"},     {"maps"},   {"net"},    {"save"},
    {"media"},  {"ui"},    {"ads", "sdk"}, {"server"}, {"battle"}, {"weapons", "skills", "ai"},
    {"actors"}, {"modes"}, {"screens"},    {"app"}};

int Place(const std::string& room) {
  for (size_t i = 0; i < kRooms.size(); ++i) {
    if (std::count(kRooms[i].begin(), kRooms[i].end(), room)) return int(i);
  }
  return -1;
}

TEST(Rooms, IncludeOnlyWhatStandsBeforeThem) {
  const std::regex include("#include \"([a-z]+)/[^\"]+\"");
  int files = 0;
  for (auto& rooms : kRooms) {
    for (const std::string& room : rooms) {
      if (!std::filesystem::exists(room)) continue;
      for (auto& entry : std::filesystem::recursive_directory_iterator(room)) {
        if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
        ++files;
        std::ifstream file(entry.path());
        std::string line;
        for (int number = 1; std::getline(file, line); ++number) {
          std::smatch found;
          if (!std::regex_search(line, found, include)) continue;
          EXPECT_LE(Place(found[1]), Place(room)) << entry.path().string() << ":" << number << ": " << line;
        }
      }
    }
  }
  EXPECT_GT(files, 300);
}

}  // namespace
