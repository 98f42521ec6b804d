/*
 * Turns the records that players write into a pipe into tables. Each report reads until the pipe
 * ends, adds the records up in maps by room, skill, boss or chapter, and prints the averages after
 * that. Rooms and careers are also printed line by line as they come, so a long session can be
 * followed. How a run ended is not a field of a room's record but is searched for in its text.
 */
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <map>
#include <string_view>

#include "tools/runs/players.h"

namespace {

// False as soon as no whole record comes. That happens once all writers have closed their end, so
// the process that reads must have closed its own copy of it first.
template <class Line>
bool Read(int from, Line& line) {
  return read(from, &line, sizeof line) == sizeof line;
}

bool Says(const RoomLine& line, std::string_view what) {
  return std::string_view(line.text).find(what) != std::string_view::npos;
}

// One kind of fault over all runs: the sum, and the maps where it was seen, each with a space
// before it.
struct Unfair {
  Fairness::Fault sum;
  std::string rooms;
};

void PrintFair(const std::map<int, Fairness::Row>& all, const std::map<std::string, Unfair>& faults) {
  std::printf("\nmonster shots wound six hits after touches after way out   least seconds; 9: none such\n");
  for (auto& [id, row] : all) {
    std::printf("%7d %5d %5.2f %4.2f %4d %5.2f %7d %5.2f %7.2f\n", id, row.shots, double(row.wound), double(row.six),
                row.hits, double(row.hit), row.touches, double(row.touch), double(row.late));
  }
  for (auto& [what, fault] : faults) {
    std::printf("%s: %d times, %.2f at worst, in%s\n", what.c_str(), fault.sum.count, double(fault.sum.worst),
                fault.rooms.c_str());
  }
}

}  // namespace

void ReportRooms(const Wishes& wishes, int from) {
  struct Sum {
    int count = 0, hits = 0, died = 0, level = 0;
    float fight = 0, health = 0;
  };
  std::map<int, Sum> rooms;
  std::map<int, Fairness::Row> monsters;
  std::map<std::string, Unfair> faults;
  std::printf("run room fight total level health hits  map and by whom\n");
  for (RoomLine line; Read(from, line);) {
    std::printf("%3d %4d %5.1f %5.1f %5d %5d%% %4d  %s\n", line.run, line.room, double(line.fight), double(line.total),
                line.level, line.health, line.hits, line.text);
    std::fflush(stdout);
    for (auto& one : line.fair) {
      // Id 0 marks a place in the record that was not filled.
      if (one.id > 0) monsters[one.id].Add(one.row);
    }
    for (auto& [what, sum] : line.faults) {
      if (!*what) continue;
      Unfair& fault = faults[what];
      // Counts add up, but of the worst values the largest stays.
      fault.sum.count += sum.count, fault.sum.worst = std::max(fault.sum.worst, sum.worst);
      // The map's name is the text up to its first space. It is listed once for a fault, however
      // often that came up there.
      std::string map = " " + std::string(line.text, std::string_view(line.text).find(' '));
      if (fault.rooms.find(map) == std::string::npos) fault.rooms += map;
    }
    Sum& sum = rooms[line.room];
    ++sum.count, sum.hits += line.hits, sum.level += line.level;
    sum.fight += line.fight, sum.health += float(line.health);
    sum.died += Says(line, "| died");
  }
  std::printf("\nroom reached ended fight level health hits\n");
  for (auto& [room, sum] : rooms) {
    // A double, so that the sums of whole numbers below are not cut when divided: 7 levels in 2
    // rooms are 3.5.
    double all = sum.count;
    std::printf("%4d %7d %5d %5.1f %5.1f %5.0f%% %4.1f\n", room, sum.count, sum.died, double(sum.fight) / all,
                sum.level / all, double(sum.health) / all, sum.hits / all);
  }
  if (wishes.fair) PrintFair(monsters, faults);
}

void ReportSkills(const Wishes& wishes, int from) {
  struct Sum {
    int count = 0, won = 0, rooms = 0;
    double reached = 0, squares = 0, minutes = 0, fights = 0;  // seconds in early rooms
  };
  constexpr int kEarly = 10;  // rooms that nearly everybody leaves
  std::map<int, Sum> skills;
  // Lines of several runs come mixed from the cores, so time is gathered by run until the line
  // that ends it.
  std::map<int, double> minutes;  // of a run
  for (RoomLine line; Read(from, line);) {
    Sum& sum = skills[InTurn(wishes.skills, line.run)];
    minutes[line.run] += double(line.total) / 60;
    // Rooms 1 to 4 and 6 to 9: early ones without a boss, whose time can be compared since few
    // runs are missing.
    if (line.room > 0 && line.room < kEarly && line.room % 5) ++sum.rooms, sum.fights += double(line.fight);
    const bool won = Says(line, "| won");
    // Other lines are not the end of a run. Runs that crashed have none and so do not enter the
    // averages.
    if (!won && !Says(line, "| died")) continue;
    // A win counts as one room more: dying in room 20 gives 20, winning there gives 21.
    double reached = line.room + won;
    ++sum.count, sum.won += won, sum.reached += reached, sum.squares += reached * reached;
    sum.minutes += minutes[line.run];
  }
  std::printf("  skill runs reached give or take won minutes room\n");
  for (auto& [skill, sum] : skills) {
    // The standard error of the mean, from the sum and the sum of squares. Runs that reached 10
    // and 14 have mean 12 and variance 148 - 144 = 4, so the error is the root of 4 / 2, about
    // 1.4.
    double mean = sum.reached / sum.count, error = std::sqrt((sum.squares / sum.count - mean * mean) / sum.count);
    std::printf("%7d %4d %7.1f %12.1f %2.0f%% %7.1f %3.1fs\n", skill, sum.count, mean, error,
                100.0 * sum.won / sum.count, sum.minutes / sum.count, sum.fights / std::max(sum.rooms, 1));
  }
}

void ReportHunts(const Wishes& wishes, int from) {
  struct Sum {
    int count = 0, won = 0;
    float fights = 0, longest = 0, health = 0;  // of those that were won
    std::string text;
  };
  std::map<int, Sum> bosses;
  for (RoomLine line; Read(from, line);) {
    // The hunt is fought in room 1; the room before it and the -1 of a crash say nothing about the
    // boss.
    if (line.room != 1) continue;
    Sum& sum = bosses[InTurn(wishes.bosses, line.run)];
    const bool won = !Says(line, "| died");
    ++sum.count, sum.won += won;
    if (!won) {
      // Of several defeats the last one's text stays, cut to 200 characters to fit behind the
      // table's line.
      sum.text = std::string_view(line.text).substr(0, 200);
      continue;
    }
    sum.fights += line.fight, sum.longest = std::max(sum.longest, line.fight), sum.health += float(line.health);
  }
  std::printf("boss hunts won  time longest health left\n");
  for (auto& [boss, sum] : bosses) {
    // At least 1, so a boss that nobody beat shows zeros instead of a division by zero.
    const float won = float(std::max(sum.won, 1));
    std::printf("%4d %5d %2.0f%% %4.0fs %6.0fs %5.0f%%  %s\n", boss, sum.count, 100.0 * sum.won / sum.count,
                double(sum.fights / won), double(sum.longest), double(sum.health / won), sum.text.c_str());
  }
}

void ReportCareers(int from) {
  struct Sum {
    int count = 0, levels = 0, reached = 0, rooms = 0, bosses = 0;
    float minutes = 0, roomTime = 0, bossTime = 0;
    std::map<int, std::pair<int, bool>> runs;  // of each player, and whether the last one was won
  };
  std::map<int, Sum> chapters;
  std::printf("player run chapter room minutes level  end\n");
  for (RunLine line; Read(from, line);) {
    std::printf("%6d %3d %7d %4d %7.1f %5d  %s\n", line.player, line.run, line.chapter, line.room, double(line.minutes),
                line.level, line.text);
    std::fflush(stdout);
    // Times and levels belong to the chapter that was played, but the run is counted below for the
    // newest one. A player at chapter 3 who goes back to 2 for gold adds to the averages of 2 and
    // to the runs of 3.
    Sum& sum = chapters[line.chapter];
    ++sum.count, sum.levels += line.level, sum.reached += line.room, sum.minutes += line.minutes;
    sum.rooms += line.rooms, sum.bosses += line.bosses, sum.roomTime += line.roomTime, sum.bossTime += line.bossTime;
    auto& [runs, won] = chapters[line.newest].runs[line.player];
    // Overwritten by each line; a player's lines come in order, so the last one decides.
    ++runs, won = line.won && line.chapter == line.newest;
  }
  std::printf("\nchapter room boss minutes reached level  runs of each player until it was won\n");
  for (auto& [chapter, sum] : chapters) {
    double all = sum.count;
    std::printf("%7d %3.0fs %3.0fs %7.1f %7.1f %5.1f ", chapter, double(sum.roomTime) / std::max(sum.rooms, 1),
                double(sum.bossTime) / std::max(sum.bosses, 1), double(sum.minutes) / all, sum.reached / all,
                sum.levels / all);
    // Brackets mean not won yet: 7 is a win at the seventh run, (7) is seven runs without one.
    for (auto& [player, runs] : sum.runs) std::printf(runs.second ? " %d" : " (%d)", runs.first);
    std::printf("\n");
  }
}
