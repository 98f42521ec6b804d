// Lets a test player play a chapter, faster than life:
//
//   runs PACKED                        8 runs of chapter 1 by a new player with a good hand
//   runs PACKED --beginner             its very first run
//   runs PACKED --runs 40 --chapter 2 --cores 4 --clumsy --files FOLDER
//
//   runs PACKED --chapter 2101 --gold 9000   an activity, by somebody who has spent so much
//   runs PACKED --chapter 2101 --hero 1300,630      by a hero with these hit points and this attack
//
//   runs PACKED --chapter 4011              the run of an achievement, and what it has brought
//
//   runs PACKED --hunt 0-22 --runs 24 [--clumsy]
//                                      wanted bosses, each by heroes as strong as its place on the board asks for; a
//                                      line a boss; with --files by who owns that
//
//   runs PACKED --skills 0,1000001-1000030 --runs 40 --chapter 2 --hero 1800,840
//                                      what a skill is worth: each is known from the start of 40 runs, 0 is none, and
//                                      all others are chosen by chance; a line a skill
//
//   runs PACKED --career 90            from a new save on through all chapters, hunting wanted bosses
//                                      and spending between runs; a line a run; with --videos it takes each offer of
//                                      the shop once between two runs
//   runs PACKED --career 90 --files FOLDER
//                                      and keeps what each owned after each run: level5/chapter2/PLAYER_RUN is a FOLDER
//                                      for --files
//
//   runs PACKED --film 10 --from 12    and leaves film_RUN_10.png: a second of that room, from its 12th on; with
//                                      --every 60 a picture each second, for twenty of them
//   runs PACKED --guests 5001-5009     one after the other fights where a room's monsters were, against a hero who is
//                                      always healed; with --from 12 each leaves film_ID.png, with --peak the picture
//                                      peak_ID.png of the moment in which most of its shots were in the air
//   runs PACKED --peak                 and leaves such a picture of each room, peak_roomN.png
//   runs PACKED --fair                 the hero is always healed; says of each monster how long before a hit it could
//                                      be seen coming, and what else was not fair
//   runs PACKED --drawings --runs 4    luck draws no rooms: run after run it is the next drawing of each, then mirrored
//   runs PACKED --chapter 4 --map c4r13_2            all its rooms are this one
//
// A line a room, then a summary. Without --career each run begins anew, with the save of that folder if one is given.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "engine/numbers.h"
#include "engine/parts.h"
#include "player/content_check.h"
#include "tools/runs/players.h"

namespace {

using engine::ParseNumber;

std::vector<int> ReadIds(std::string_view text) {  // 3001-3122,5001
  std::vector<int> ids;
  while (!text.empty()) {
    std::string_view part = engine::TakePart(text, ',');
    int first = ParseNumber(engine::TakePart(part, '-'), 0), last = ParseNumber(part, first);
    while (first <= last) ids.push_back(first++);
  }
  return ids;
}

struct Option {
  std::string_view name;
  void (*set)(Wishes& wishes, std::string_view value);
  bool alone = false;  // no value follows
};
constexpr Option kOptions[] = {
    {"--runs", [](Wishes& all, std::string_view value) { all.runs = ParseNumber(value, all.runs); }},
    {"--cores", [](Wishes& all, std::string_view value) { all.cores = std::max(ParseNumber(value, all.cores), 1); }},
    {"--chapter", [](Wishes& all, std::string_view value) { all.chapter = ParseNumber(value, all.chapter); }},
    {"--files", [](Wishes& all, std::string_view value) { all.files = value; }},
    {"--career", [](Wishes& all, std::string_view value) { all.career = ParseNumber(value, 90); }},
    {"--skills", [](Wishes& all, std::string_view value) { all.skills = ReadIds(value), all.hand.knows = false; }},
    {"--hunt", [](Wishes& all, std::string_view value) { all.bosses = ReadIds(value); }},
    {"--gold", [](Wishes& all, std::string_view value) { all.gold = ParseNumber(value, 0); }},
    {"--hero", [](Wishes& all, std::string_view value) { all.hero = Strength::Read(std::string(value)); }},
    {"--map", [](Wishes& all, std::string_view value) { all.map = value, all.drawings = true; }},
    {"--film", [](Wishes& all, std::string_view value) { all.film.room = ParseNumber(value, 0); }},
    {"--from", [](Wishes& all, std::string_view value) { all.film.begin = 60 * ParseNumber(value, 10); }},
    {"--every", [](Wishes& all, std::string_view value) { all.film.every = std::max(ParseNumber(value, 3), 1); }},
    {"--guests", [](Wishes& all, std::string_view value) { all.guests.ids = ReadIds(value), all.film.begin = 0; }},
    {"--peak", [](Wishes& all, std::string_view) { all.guests.peaks = true; }, true},
    {"--videos", [](Wishes& all, std::string_view) { all.videos = true; }, true},
    {"--clumsy", [](Wishes& all, std::string_view) { all.hand = TestPlayer::Clumsy; }, true},
    {"--beginner", [](Wishes& all, std::string_view) { all.beginner = true; }, true},
    {"--drawings", [](Wishes& all, std::string_view) { all.drawings = true; }, true},
    {"--fair", [](Wishes& all, std::string_view) { all.fair = true, all.guests.lasts = 40; }, true},
};

std::optional<Wishes> ReadWishes(const std::vector<std::string>& words) {
  Wishes wishes;
  for (size_t i = 0; i < words.size(); ++i) {
    auto option = std::ranges::find(kOptions, words[i], &Option::name);
    if (option == std::end(kOptions)) {
      if (words[i].starts_with("--")) return std::fprintf(stderr, "there is no %s\n", words[i].c_str()), std::nullopt;
      wishes.content = words[i];
    } else if (option->alone) {
      option->set(wishes, {});
    } else {
      option->set(wishes, i + 1 < words.size() ? words[++i] : "");
    }
  }
  if (wishes.content.empty()) return std::nullopt;
  wishes.guests.step = size_t(wishes.runs);
  for (auto* inTurn : {&wishes.skills, &wishes.bosses}) wishes.runs *= int(std::max<size_t>(inTurn->size(), 1));
  return wishes;
}

// Its share of them, one after the other; a crash ends only one.
void PlayOnCore(const Wishes& wishes, int core, int to) {
  for (int run = core; run < wishes.runs; run += wishes.cores) {
    pid_t player = fork();
    if (player == 0) {
      wishes.career > 0 ? PlayCareer(wishes, run, to) : PlayRun(wishes, run, to);
      _exit(0);
    }
    int state = 0;
    waitpid(player, &state, 0);
    if (state != 0) TellCrash(wishes, run, WTERMSIG(state), to);
  }
}

}  // namespace

int main(int count, char** arguments) {
  const std::optional<Wishes> wishes = ReadWishes({arguments + 1, arguments + count});
  if (!wishes) return std::fprintf(stderr, "usage: runs PACKED [--runs N] [--chapter N] [--clumsy] …\n"), 2;
  if (!ContentFits(wishes->content)) return 1;
  int ends[2];
  if (pipe(ends) != 0) return std::perror("runs"), 1;
  for (int core = 0; core < wishes->cores; ++core) {
    if (fork() != 0) continue;
    close(ends[0]);
    PlayOnCore(*wishes, core, ends[1]);
    _exit(0);
  }
  close(ends[1]);
  if (wishes->career > 0) {
    ReportCareers(ends[0]);
  } else if (!wishes->skills.empty()) {
    ReportSkills(*wishes, ends[0]);
  } else if (!wishes->bosses.empty()) {
    ReportHunts(*wishes, ends[0]);
  } else {
    ReportRooms(*wishes, ends[0]);
  }
  while (wait(nullptr) > 0) {
  }
  return 0;
}
