// The players of `runs`. Each run is a process of its own, which tells through a pipe how it goes: a line for each
// room, or for each run of a career.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/fairness.h"
#include "player/player.h"
#include "player/strength.h"
#include "tools/runs/film.h"

struct Wishes {
  std::string content, files;  // packed; a folder of saved files, or none
  int runs = 8, cores = 4;
  int chapter = 0;  // or an activity, or an achievement; 0: the first, and in careers up to the last
  int career = 0;   // at most so many runs by each player
  TestPlayer::Hand hand = TestPlayer::Good;
  bool beginner = false;         // owns nothing yet
  bool videos = false;           // are watched for what the shop gives
  int gold = 0;                  // that was spent before
  std::optional<Strength> hero;  // as strong as this
  std::vector<int> skills;       // known from the start, one a run in turn; 0: none
  std::vector<int> bosses;       // of the wanted board, one a run in turn
  bool drawings = false;         // each room's in their turn
  std::string map;               // the only one
  bool fair = false;             // is watched
  Film film;
  Guests guests;
};

inline int InTurn(const std::vector<int>& list, int run) { return list[size_t(run) % list.size()]; }

struct RoomLine {
  int run, room, level, health, hits;  // health in percent
  float fight, total;                  // seconds
  char text[1000];                     // ends with how the run did, if it did
  struct Monster {
    int id = 0;
    Fairness::Row row;
  } fair[16] = {};
  struct Fault {
    char what[40];
    Fairness::Fault sum;
  } faults[16] = {};
};

struct RunLine {
  int player, run, chapter, newest, room, level;  // that it has reached
  float minutes;
  bool won;
  int rooms, bosses;         // that were left: ordinary ones, and those with a boss
  float roomTime, bossTime;  // seconds of their fights
  char text[1000];
};

void PlayRun(const Wishes& wishes, int run, int to);
void PlayCareer(const Wishes& wishes, int player, int to);
void TellCrash(const Wishes& wishes, int run, int signal, int to);

// --- what the lines add up to, as soon as all have come (reports.cpp) ---
void ReportRooms(const Wishes& wishes, int from);
void ReportSkills(const Wishes& wishes, int from);
void ReportHunts(const Wishes& wishes, int from);
void ReportCareers(int from);
