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
//                                      line a boss
//
//   runs PACKED --skills 0,1000001-1000030 --runs 40 --chapter 2 --hero 1800,840
//                                      what a skill is worth: each is known from the start of 40 runs, 0 is none, and
//                                      all others are chosen by chance; a line a skill
//
//   runs PACKED --career 90            from a new save on through all chapters, hunting wanted bosses
//                                      and spending between runs; a line a run; with --videos it takes each offer of
//                                      the shop once between two runs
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
#include <filesystem>
#include <optional>
#include <random>
#include <sstream>

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/game_mode.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/picture.h"
#include "engine/random.h"
#include "modes/map_creator.h"
#include "player/player.h"
#include "player/spender.h"
#include "player/strength.h"
#include "save/achieve.h"
#include "save/doors.h"
#include "save/equips.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "tests/harness/drawings.h"
#include "tests/harness/fairness.h"
#include "weapons/bullets/bullet_manager.h"

namespace {

struct Line {
  int run, room, level, health, hits;
  float fight, total;
  char text[1000];
  // Of a whole run: rooms that were left and their fights, without bosses and with them.
  int rooms = 0, bosses = 0;
  float roomTime = 0, bossTime = 0;
  struct Monster {
    int id = 0;
    Fairness::Row row;
  } fair[16] = {};  // of a room
  struct Fault {
    char what[40];
    Fairness::Fault sum;
  } faults[16] = {};
};

engine::Picture Blank(int width, int height) {
  return {width, height, std::vector<uint32_t>(size_t(width) * size_t(height))};
}

// Every third frame of a fight, or fewer, side by side, once one has lasted so long.
struct Film {
  static constexpr int kPictures = 20, kAcross = 10, kWidth = 180, kHeight = 320;
  int room = -1, begin = 600, every = 3;  // frames
  engine::Picture strip{};

  void TakeRoom(Driver& play, const TestPlayer::Room& now, int frame, int run) {
    if (now.id == room) Take(play, frame, std::to_string(run) + "_" + std::to_string(room));
  }
  void Take(Driver& play, int frame, const std::string& name) {
    int index = (frame - begin) / every;
    if (frame < begin || (frame - begin) % every != 0 || index >= kPictures) return;
    if (index == 0) strip = Blank(kWidth * kAcross, kHeight * (kPictures / kAcross));
    engine::Picture picture = play.TakePicture();
    for (int y = 0; y < kHeight; ++y) {
      for (int x = 0; x < kWidth; ++x) {
        strip.At(index % kAcross * kWidth + x, index / kAcross * kHeight + y) = picture.At(x * 4 + 2, y * 4 + 2);
      }
    }
    std::string path = "film_" + name + ".png";
    if (index == kPictures - 1 && engine::WriteFile(path, engine::ToPng(strip))) std::perror(path.c_str());
  }
} film;

std::vector<int> ReadIds(const std::string& text) {  // 3001-3122,5001
  std::vector<int> ids;
  std::istringstream parts(text);
  for (std::string part; std::getline(parts, part, ',');) {
    size_t dash = part.find('-');
    int first = engine::ParseNumber(part.substr(0, dash), 0);
    int last = dash == part.npos ? first : engine::ParseNumber(part.substr(dash + 1), first);
    while (first <= last) ids.push_back(first++);
  }
  return ids;
}

// Fight instead of those who live there.
struct Guests {
  std::vector<int> ids;
  size_t next = 0, step = 1, peak = 0;
  int now = 0, since = 0;
  int lasts = 0;  // seconds in which they are healed too
  bool peaks = false;

  void Peak(Driver& play, const std::string& path) {
    size_t flying = 0;
    for (auto& bullet : GameLogic::Release()->Bullet().All()) {
      EntityBase* by = bullet && !bullet->Ended() ? bullet->GetEntity() : nullptr;
      if (!by || GameLogic::IsSameTeam(by, GameLogic::Self())) continue;
      flying +=
          (bullet->GetObject().Position() - by->position()).Length() > 2;  // what just begins still hides the others
    }
    if (flying <= peak) return;
    peak = flying;
    if (engine::WriteFile(path, engine::ToPng(play.TakePicture()))) std::perror(path.c_str());
  }
  void Come(Driver& play, const TestPlayer::Room& room, int frame) {
    auto& all = GameLogic::Release()->Entity();
    if (frame <= 1) now = 0, peak = 0;
    if (now == 0 && room.id > 1 && frame > 1 && next < ids.size() && !all.GetEntities().empty()) {
      auto natives = all.GetEntities();
      engine::Vec3 place = natives[0]->position();
      now = ids[next], next += step, since = frame, peak = 0;
      GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = now, .x = place.x, .y = place.z});
      for (auto& one : natives) all.Remove(*one);
    }
    EntityBase* hero = GameLogic::Self();
    auto heal = [](EntityBase& one) { one.m_EntityData->CurrentHP = one.m_EntityData->MaxHP; };
    if (hero && !hero->GetIsDead()) heal(*hero);
    for (auto& one : now > 0 && frame < since + lasts * 60 ? all.GetEntities() : EntityManager::List()) {
      if (one && !one->GetIsDead()) heal(*one);
    }
    if (peaks && (now > 0 || ids.empty())) {
      Peak(play, "peak_" + (now > 0 ? std::to_string(now) : "room" + std::to_string(room.id)) + ".png");
    }
    if (now > 0 && film.begin > 0) film.Take(play, frame - since, std::to_string(now));
  }
} guests;

void Send(int to, const Line& line) {
  if (write(to, &line, sizeof line) < 0) std::perror("runs");
}

std::string Learned() {
  std::string text;
  for (int skill : GameLogic::Self()->GetSkillList()) text += " " + std::to_string(skill % 1000);
  return text;
}

// One player from its first run on. Between two runs an hour goes by, and what was won is spent.
bool videos = false;  // are watched for what the shop gives

void Career(const std::string& content, TestPlayer::Hand hand, int chapters, int career, int most, int to) {
  Driver play({content, {}, false, 720, 1280});
  engine::Random::Get().Seed(uint64_t(career) * 7919 + 1);
  engine::Clock& clock = engine::Clock::Get();
  int64_t passed = 0;  // in the clock's ticks
  clock.utcTicks = [&passed, before = clock.utcTicks] { return before() + passed; };
  play.Frames(5);
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));  // from the first lesson
  TestPlayer player(play, hand, unsigned(career) + 1);
  // Whoever is left in a room for ever is to be seen.
  player.onFrame = [&](const TestPlayer::Room& room, int frame) {
    film.begin = 140 * 60;
    film.Take(play, frame, "stuck_" + std::to_string(career) + "_" + std::to_string(room.id));
  };
  for (int run = 1; run <= most; ++run) {
    int chapter = std::min(LocalSave::Stage_GetStage(), chapters);
    BattleModuleData::Get().SetLevel_CurrentStage(chapter);
    float minutes = 0;
    int64_t hp = 0, attack = 0, gold = LocalSave::GetGold();
    TestPlayer::Room last;
    Line sum{};
    std::map<int, int> hurt;  // by whom, in all rooms
    std::string learned;
    bool back = player.PlayRun([&](const TestPlayer::Room& room) {
      if (GameLogic::Self()) learned = Learned();
      for (auto& [who, hits] : room.hits) hurt[who] += hits.damage;
      if (GameLogic::Self() && room.id == 0) {
        hp = GameLogic::Self()->m_EntityData->MaxHP;
        attack = GameLogic::Self()->m_EntityData->attribute.AttackValue.Value();
      }
      minutes += room.total / 60;
      last = room;
      if (room.id == 0 || room.end == "died") return;
      room.id % 5 ? (++sum.rooms, sum.roomTime += room.fight) : (++sum.bosses, sum.bossTime += room.fight);
    });
    gold = LocalSave::GetGold() - gold;
    std::string killer;
    int most = 0;
    for (auto& [who, hits] : last.hits) {
      if (hits.damage <= most) continue;
      most = hits.damage;
      const int64_t each = 100ll * hits.damage / std::max<int64_t>(hits.count * hp, 1);
      killer = " by " + std::to_string(who) + " (" + std::to_string(hits.count) + " x " + std::to_string(each) + "%)";
    }
    play.Frames(60);
    int beaten = 0;
    while (back && player.Hunt([](auto&) {})) ++beaten;
    std::string bought = std::to_string(beaten) + " hunted, " + Spender::Spend(videos).Text();
    Line line{career, run,       last.level, chapter,      last.id,     minutes, last.end == "won" ? 1.f : 0.f,
              {},     sum.rooms, sum.bosses, sum.roomTime, sum.bossTime};
    std::string text = last.map + " " + last.end + killer + ", " + std::to_string(hp) + " hit points, attack " +
                       std::to_string(attack) + ", level " + std::to_string(LocalSave::GetLevel()) + ", won " +
                       std::to_string(gold) + " gold: " + bought + ", learned" + learned + ", hurt";
    for (auto& [who, damage] : hurt) text += " " + std::to_string(who) + "=" + std::to_string(damage);
    text += ", " + Spender::Owned();
    for (const std::string& fault : play.TakeFaults()) text += " | " + fault;
    std::snprintf(line.text, sizeof line.text, "%s", text.c_str());
    Send(to, line);
    if (!back || (chapter == chapters && last.end == "won")) return;
    passed += 3600ll * 10'000'000;
  }
}

int gold = 0;                    // that was spent before
std::optional<Strength> wanted;  // a hero's
std::vector<int> given;          // skills, one a run in turn; 0: none
bool fair = false;               // is watched
bool every = false;              // drawing in its turn
std::string map;                 // the only one
std::vector<int> hunted;         // wanted bosses, one a run in turn

// The middle of chapter 1 is between the bosses 1 and 2, that of chapter 2 between 5 and 6.
Strength BesideBoss(int boss) { return Strength::At((float(boss) - 1.5f) / 4 + 1); }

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

void Play(const std::string& content, const std::string& files, int chapter, TestPlayer::Hand hand, bool beginner,
          int run, int to) {
  std::string folder;
  if (!files.empty()) {
    folder = std::filesystem::temp_directory_path() / ("runs" + std::to_string(getpid()));
    std::filesystem::copy(files, folder, std::filesystem::copy_options::recursive);
  }
  {
    Driver play({content, folder, false, 720, 1280});
    engine::Random::Get().Seed(uint64_t(run) * 7919 + 1);
    play.Frames(5);
    LocalSave::mStage().CurrentStage = std::max(LocalSave::mStage().CurrentStage, std::min(chapter, 6));
    // Who owns next to nothing has hit points for ten: that is for the first run alone.
    if (files.empty() && !beginner) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
    // Who has grown has been there before, and meets all bosses, not the first ones alone.
    for (int room = 1; wanted && room <= 20; ++room) LocalSave::SaveExtra().AddLayerCount(chapter, room);
    if (gold > 0) {
      for (int scroll : {30101, 30102}) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(scroll, 999));
      LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020101, 1));
      LocalSave::Modify_Gold(gold);
      Spender::Spend();
    }
    Drawings drawn = every ? Drawings(chapter, run, map) : Drawings();
    TestPlayer player(play, hand, unsigned(run) + 1);
    guests.next = size_t(run);
    Fairness watch;
    bool grown = !wanted;
    player.onFrame = [&](const TestPlayer::Room& room, int frame) {
      if (fair) watch.Watch();
      if (EntityBase* hero = GameLogic::Self(); fair && hero && !hero->GetIsDead()) {
        hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP;
      }
      if (!std::exchange(grown, true)) wanted->Give();
      if (int skill = frame == 1 && room.id == 0 && !given.empty() ? given[size_t(run) % given.size()] : 0) {
        GameLogic::Self()->LearnSkill(skill);
        GameLogic::Self()->AddSkill(skill);
      }
      if (!guests.ids.empty() || guests.peaks) guests.Come(play, room, frame);
      film.TakeRoom(play, room, frame, run);
    };
    std::string learned;  // the dead have none
    auto tell = [&](const TestPlayer::Room& room) {
      if (GameLogic::Self()) learned = Learned();
      Line line{run, room.id, room.level, room.health, 0, room.fight, room.total, {}};
      std::string text = drawn.Name(room.map) + " foes " + std::to_string(room.foes);
      if (guests.now > 0) text += " guest " + std::to_string(guests.now);
      for (auto& [who, hits] : room.hits) {
        line.hits += hits.count;
        text += " " + std::to_string(who) + "x" + std::to_string(hits.count) + "=" + std::to_string(hits.damage);
      }
      if (GameLogic::Self()) {
        const EntityData& hero = *GameLogic::Self()->m_EntityData;
        text += " hero " + std::to_string(hero.MaxHP) + " hit points, attack " +
                std::to_string(hero.attribute.AttackValue.Value());
      }
      if (room.closest < 0.5f) text += " | two hits within " + std::to_string(room.closest) + " s: " + room.pair;
      if (!room.slow.empty()) text += " | slow:" + room.slow;
      if (!room.end.empty()) {
        text += " | " + room.end + ", gold " + std::to_string(int(BattleModuleData::Get().GetGold())) + ", learned" +
                learned;
      }
      if (!room.end.empty() && TableTool::LocalModelManager::Get().Achieve_Achieve().GetStage(chapter)) {
        text += " | achieved " + std::to_string(LocalSave::Achieve_Get(chapter).currentcount) + " in " +
                std::to_string(BattleModuleData::Get().GetGameTime()) + " s, hits " +
                std::to_string(BattleModuleData::Get().GetHittedCount());
      }
      for (const std::string& fault : play.TakeFaults()) text += " | " + fault;
      std::snprintf(line.text, sizeof line.text, "%s", text.c_str());
      size_t index = 0;
      for (auto& [id, row] : watch.rows) {
        if (index < std::size(line.fair)) line.fair[index++] = {id, row};
      }
      index = 0;
      for (auto& [what, fault] : watch.faults) {
        if (index == std::size(line.faults)) break;
        std::snprintf(line.faults[index].what, sizeof line.faults[index].what, "%s", what.c_str());
        line.faults[index++].sum = fault;
      }
      watch.NextRoom();
      Send(to, line);
    };
    if (hunted.empty()) {
      player.PlayRun(chapter, tell);
    } else if (player.ToMenu()) {
      const int boss = hunted[size_t(run) % hunted.size()];
      LocalSave::mWanted().Boss_Killed = (1u << boss) - 1;
      BattleHub::Get().challenge = LocalSave::mWanted().Hunt(boss) && GameLogic::PlayYarrik_Main();
      player.PlayOn(tell);
    }
  }
  if (!folder.empty()) std::filesystem::remove_all(folder);
}

int Worth(const std::vector<pid_t>& players, int from) {
  struct Sum {
    int count = 0, won = 0, rooms = 0;
    double reached = 0, squares = 0, minutes = 0, fights = 0;  // seconds in early rooms
  };
  constexpr int kEarly = 10;  // rooms that nearly everybody leaves
  std::map<int, Sum> skills;
  std::map<int, double> minutes;  // of a run
  for (Line line; read(from, &line, sizeof line) == sizeof line;) {
    minutes[line.run] += double(line.total) / 60;
    if (line.room > 0 && line.room < kEarly && line.room % 5) {
      Sum& sum = skills[given[size_t(line.run) % given.size()]];
      ++sum.rooms, sum.fights += double(line.fight);
    }
    std::string_view text = line.text;
    bool won = text.find("| won") != text.npos;
    if (!won && text.find("| died") == text.npos) continue;
    Sum& sum = skills[given[size_t(line.run) % given.size()]];
    double reached = line.room + won;
    ++sum.count, sum.won += won, sum.reached += reached, sum.squares += reached * reached;
    sum.minutes += minutes[line.run];
  }
  for (pid_t player : players) waitpid(player, nullptr, 0);
  std::printf("  skill runs reached give or take won minutes room\n");
  for (auto& [skill, sum] : skills) {
    double mean = sum.reached / sum.count, error = std::sqrt((sum.squares / sum.count - mean * mean) / sum.count);
    std::printf("%7d %4d %7.1f %12.1f %2.0f%% %7.1f %3.1fs\n", skill, sum.count, mean, error,
                100.0 * sum.won / sum.count, sum.minutes / sum.count, sum.fights / std::max(sum.rooms, 1));
  }
  return 0;
}

int Hunts(const std::vector<pid_t>& players, int from) {
  struct Sum {
    int count = 0, won = 0;
    float fights = 0, longest = 0, health = 0;  // of those that were won
    std::string text;
  };
  std::map<int, Sum> bosses;
  for (Line line; read(from, &line, sizeof line) == sizeof line;) {
    if (line.room != 1) continue;
    Sum& sum = bosses[hunted[size_t(line.run) % hunted.size()]];
    const std::string_view text = line.text;
    const bool won = text.find("| died") == text.npos;
    ++sum.count, sum.won += won;
    if (text.find(" | ") != text.npos && !won) sum.text = text.substr(0, 200);
    if (!won) continue;
    sum.fights += line.fight, sum.longest = std::max(sum.longest, line.fight), sum.health += float(line.health);
  }
  for (pid_t player : players) waitpid(player, nullptr, 0);
  std::printf("boss hunts won  time longest health left\n");
  for (auto& [boss, sum] : bosses) {
    const float won = float(std::max(sum.won, 1));
    std::printf("%4d %5d %2.0f%% %4.0fs %6.0fs %5.0f%%  %s\n", boss, sum.count, 100.0 * sum.won / sum.count,
                double(sum.fights / won), double(sum.longest), double(sum.health / won), sum.text.c_str());
  }
  return 0;
}

int Careers(const std::vector<pid_t>& players, int from) {
  struct Sum : Line {
    int count = 0, levels = 0, reached = 0;
    float minutes = 0;
    std::map<int, std::pair<int, bool>> runs;  // of each player, and whether the last one was won
  };
  std::map<int, Sum> chapters;
  std::printf("player run chapter room minutes level  end\n");
  for (Line line; read(from, &line, sizeof line) == sizeof line;) {
    std::printf("%6d %3d %7d %4d %7.1f %5d  %s\n", line.run, line.room, line.health, line.hits, double(line.fight),
                line.level, line.text);
    std::fflush(stdout);
    Sum& sum = chapters[line.health];
    ++sum.count, sum.levels += line.level, sum.reached += line.hits, sum.minutes += line.fight;
    sum.rooms += line.rooms, sum.bosses += line.bosses, sum.roomTime += line.roomTime, sum.bossTime += line.bossTime;
    ++sum.runs[line.run].first, sum.runs[line.run].second = line.total > 0;
  }
  for (pid_t player : players) waitpid(player, nullptr, 0);
  std::printf("\nchapter room boss minutes reached level  runs of each player until it was won\n");
  for (auto& [chapter, sum] : chapters) {
    double all = sum.count;
    std::printf("%7d %3.0fs %3.0fs %7.1f %7.1f %5.1f ", chapter, double(sum.roomTime) / std::max(sum.rooms, 1),
                double(sum.bossTime) / std::max(sum.bosses, 1), double(sum.minutes) / all, sum.reached / all,
                sum.levels / all);
    for (auto& [player, runs] : sum.runs) std::printf(runs.second ? " %d" : " (%d)", runs.first);
    std::printf("\n");
  }
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  std::string content, files;
  int runs = 8, cores = 4, chapter = 0, career = 0;
  TestPlayer::Hand hand = TestPlayer::Good;
  bool beginner = false;
  for (int i = 1; i < count; ++i) {
    std::string word = arguments[i];
    auto next = [&] { return i + 1 < count ? std::string(arguments[++i]) : std::string(); };
    if (word == "--runs")
      runs = engine::ParseNumber(next(), runs);
    else if (word == "--cores")
      cores = std::max(engine::ParseNumber(next(), cores), 1);
    else if (word == "--chapter")
      chapter = engine::ParseNumber(next(), chapter);
    else if (word == "--files")
      files = next();
    else if (word == "--career")
      career = engine::ParseNumber(next(), 90);
    else if (word == "--skills")
      given = ReadIds(next()), hand.knows = false;
    else if (word == "--hunt")
      hunted = ReadIds(next());
    else if (word == "--gold")
      gold = engine::ParseNumber(next(), 0);
    else if (word == "--videos")
      videos = true;
    else if (word == "--clumsy")
      hand = TestPlayer::Clumsy;
    else if (word == "--film")
      film.room = engine::ParseNumber(next(), 0);
    else if (word == "--from")
      film.begin = 60 * engine::ParseNumber(next(), 10);
    else if (word == "--every")
      film.every = std::max(engine::ParseNumber(next(), 3), 1);
    else if (word == "--hero")
      wanted = Strength::Read(next());
    else if (word == "--beginner")
      beginner = true;
    else if (word == "--guests")
      guests.ids = ReadIds(next()), film.begin = 0;
    else if (word == "--peak")
      guests.peaks = true;
    else if (word == "--drawings")
      every = true;
    else if (word == "--map")
      map = next(), every = true;
    else if (word == "--fair")
      fair = true, guests.lasts = 40;
    else
      content = word;
  }
  if (content.empty()) return std::fprintf(stderr, "usage: runs PACKED [--runs N] [--chapter N] [--clumsy] …\n"), 2;

  guests.step = size_t(runs);
  if (!given.empty()) runs *= int(given.size());
  runs *= int(std::max<size_t>(hunted.size(), 1));
  int ends[2];
  if (pipe(ends) != 0) return std::perror("runs"), 1;
  std::vector<pid_t> players;
  for (int core = 0; core < cores; ++core) {
    pid_t player = fork();
    if (player == 0) {
      close(ends[0]);
      for (int run = core; run < runs; run += cores) {
        pid_t one = fork();  // a crash ends one run
        if (one == 0) {
          if (!hunted.empty()) wanted = BesideBoss(hunted[size_t(run) % hunted.size()]);
          if (career > 0)
            Career(content, hand, chapter > 0 ? chapter : 6, run, career, ends[1]);
          else
            Play(content, files, std::max(chapter, 1), hand, beginner, run, ends[1]);
          _exit(0);
        }
        int state = 0;
        waitpid(one, &state, 0);
        if (state == 0) continue;
        Line line{run, -1, 0, 0, 0, 0, 0, {}};
        std::snprintf(line.text, sizeof line.text, "CRASHED, signal %d", WTERMSIG(state));
        Send(ends[1], line);
      }
      _exit(0);
    }
    players.push_back(player);
  }
  close(ends[1]);

  struct Sum {
    int count = 0, hits = 0, died = 0, level = 0;
    float fight = 0, health = 0;
  };
  std::map<int, Sum> rooms;
  std::map<int, Fairness::Row> monsters;
  std::map<std::string, Unfair> faults;
  if (career > 0) return Careers(players, ends[0]);
  if (!given.empty()) return Worth(players, ends[0]);
  if (!hunted.empty()) return Hunts(players, ends[0]);
  std::printf("run room fight total level health hits  map and by whom\n");
  for (Line line; read(ends[0], &line, sizeof line) == sizeof line;) {
    std::printf("%3d %4d %5.1f %5.1f %5d %5d%% %4d  %s\n", line.run, line.room, line.fight, line.total, line.level,
                line.health, line.hits, line.text);
    std::fflush(stdout);
    for (auto& one : line.fair) {
      if (one.id > 0) monsters[one.id].Add(one.row);
    }
    for (auto& [what, sum] : line.faults) {
      if (!*what) continue;
      Unfair& fault = faults[what];
      fault.sum.count += sum.count, fault.sum.worst = std::max(fault.sum.worst, sum.worst);
      std::string map = " " + std::string(line.text, std::string_view(line.text).find(' '));
      if (fault.rooms.find(map) == std::string::npos) fault.rooms += map;
    }
    Sum& sum = rooms[line.room];
    ++sum.count, sum.hits += line.hits, sum.level += line.level;
    sum.fight += line.fight, sum.health += float(line.health);
    sum.died += std::string_view(line.text).find("| died") != std::string_view::npos;
  }
  for (pid_t player : players) waitpid(player, nullptr, 0);
  std::printf("\nroom reached ended fight level health hits\n");
  for (auto& [room, sum] : rooms) {
    float all = float(sum.count);
    std::printf("%4d %7d %5d %5.1f %5.1f %5.0f%% %4.1f\n", room, sum.count, sum.died, sum.fight / all,
                float(sum.level) / all, sum.health / all, float(sum.hits) / all);
  }
  if (fair) PrintFair(monsters, faults);
  return 0;
}
