// Who may include whom: a room may use those before it.
#include <filesystem>
#include <fstream>
#include <regex>

namespace {

// Rooms on one line may include each other.
const std::vector<std::vector<std::string>> kRooms = {
    {"engine"}, {"core"},  {"tables"},     {"maps"},   {"net"},    {"save"},
    {"media"},  {"ui"},    {"ads", "sdk"}, {"server"}, {"battle"}, {"weapons", "skills", "ai"},
    {"actors"}, {"modes"}, {"screens"},    {"app"},    {"player"}, {"props"}};

int Place(const std::string& room) {
  for (size_t i = 0; i < kRooms.size(); ++i) {
    if (std::count(kRooms[i].begin(), kRooms[i].end(), room)) return int(i);
  }
  return -1;
}

// Calls `look` with each line of the rooms' sources: the place of its room, where it stands, and its text.
void EachLine(const std::function<void(int place, const std::string& where, const std::string& line)>& look) {
  for (size_t place = 0; place < kRooms.size(); ++place) {
    for (const std::string& room : kRooms[place]) {
      for (auto& entry : std::filesystem::recursive_directory_iterator(room)) {
        if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
        std::ifstream file(entry.path());
        std::string line;
        for (int number = 1; std::getline(file, line); ++number) {
          look(int(place), entry.path().string() + ":" + std::to_string(number), line);
        }
      }
    }
  }
}

TEST(Rooms, IncludeOnlyWhatStandsBeforeThem) {
  const std::regex include("#include \"([a-z]+)/[^\"]+\"");
  int includes = 0;
  EachLine([&](int place, const std::string& where, const std::string& line) {
    std::smatch found;
    if (!std::regex_search(line, found, include)) return;
    ++includes;
    EXPECT_LE(Place(found[1]), place) << where << ": " << line;
  });
  EXPECT_GT(includes, 1000);
}

// The doors that stand in a line behind this word: the last part of their names.
std::vector<std::string> Doors(const std::string& word, const std::string& line) {
  static const std::regex name("^(?:\\w+::)*(\\w+)>");
  std::vector<std::string> doors;
  std::smatch found;
  for (size_t at = 0; (at = line.find(word, at)) != line.npos;) {
    at += word.size();
    if (std::regex_search(line.begin() + long(at), line.end(), found, name)) doors.push_back(found[1]);
  }
  return doors;
}

// A door is for whoever may not include the room behind it.
TEST(Rooms, AskNoDoorWhereTheyCanCall) {
  std::map<std::string, int> answered;  // by the last of these rooms
  EachLine([&](int place, const std::string& where, const std::string& line) {
    if (where.starts_with("core/ask.h")) return;
    for (const std::string& door : Doors("Answers<", line)) answered[door] = std::max(answered[door], place);
  });
  EXPECT_GT(answered.size(), 20u);
  EachLine([&](int place, const std::string& where, const std::string& line) {
    if (where.starts_with("core/")) return;  // the errors that it reports come back to it in tests
    for (const std::string& door : Doors("Ask<", line)) {
      auto found = answered.find(door);
      EXPECT_TRUE(found == answered.end() || found->second > place) << where << ": " << line;
    }
  });
}

}  // namespace
