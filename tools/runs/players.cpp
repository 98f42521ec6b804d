/*
 * Plays single runs and whole careers with a test player and writes what happened as records of
 * fixed size into a pipe. A Run prepares the save, hooks into each frame for healing, skills,
 * guests and films, and sends a RoomLine per room. PlayCareer keeps one driver and one save
 * through many runs, gathers the rooms of each in a Diary, then hunts, spends and sends a RunLine.
 * Random numbers are seeded from the number of the run or player before anything is played.
 */
#include "tools/runs/players.h"

#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "player/drawings.h"
#include "player/spender.h"
#include "save/achieve.h"
#include "save/equips.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "tools/files_folder.h"

namespace {

// Highest chapter that is written into a save, and where a career ends if none is asked for.
// Activities and achievements have far larger numbers: 4011 still leaves the save at 6.
constexpr int kLastChapter = 6;

// Sends the whole record in one write, as the processes of all cores share the pipe. The reader
// takes back the same type, so its size must not vary: longer text is cut to 999 characters.
template <class Line>
void Send(int to, Line& line, const std::string& text) {
  std::snprintf(line.text, sizeof line.text, "%s", text.c_str());
  if (write(to, &line, sizeof line) < 0) std::perror("runs");
}

std::string Text(int64_t number) { return std::to_string(number); }

// The same game for the same number.
void Begin(Driver& play, int number) {
  // Neighbouring numbers get seeds far apart: 0 gives 1, 1 gives 7920. It comes before the first
  // frames, so that they draw from this seed too.
  engine::Random::Get().Seed(uint64_t(number) * 7919 + 1);
  play.Frames(5);
}
void GiveBow() { LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1)); }  // from the first lesson

// Needs a hero, so callers ask for Self first. Ids are shortened to their last three digits:
// 1000012 is told as 12.
std::string Learned() {
  std::string text = ", learned";
  for (int skill : GameLogic::Self()->GetSkillList()) text += " " + Text(skill % 1000);
  return text;
}

// One run of one number, from an equipped save to the last room. It keeps a reference to the
// wishes, which must outlive it, but copies of film and guests, as these change while it plays.
class Run {
 public:
  // A hunter without files or a given hero gets a strength from the boss's place: boss 6 gives (6
  // - 2.5) / 4 + 1 = 1.875.
  Run(const Wishes& wishes, int number, int to)
      : wishes_(wishes),
        number_(number),
        to_(to),
        chapter_(std::max(wishes.chapter, 1)),
        hero_(wishes.hero),
        film_(wishes.film),
        guests_(wishes.guests),
        files_(wishes.files),
        play_({wishes.content, files_.folder, false, 720, 1280}),
        player_(play_, wishes.hand, unsigned(number) + 1) {
    // Careers try each boss as soon as it is free: some way before the middle of its chapter.
    if (Hunts() && wishes.files.empty() && !hero_)
      hero_ = Strength::At((float(InTurn(wishes.bosses, number)) - 2.5f) / 4 + 1);
    // Runs share the guests between them: with 8 runs a guest's step is 8, so run 3 takes the ones
    // at 3, 11, 19 and so on.
    guests_.next = size_t(number);
  }

  // The save is equipped and the callbacks are set before the player starts. A hunt goes by way of
  // the menu and the wanted board, other runs start straight with their chapter.
  void Play() {
    Begin(play_, number_);
    Equip();
    if (wishes_.drawings) drawn_ = Drawings(chapter_, number_, wishes_.map);
    player_.onFrame = [this](const TestPlayer::Room& room, int frame) { Frame(room, frame); };
    auto tell = [this](const TestPlayer::Room& room) { Tell(room); };
    if (!Hunts()) return void(player_.PlayRun(chapter_, tell));
    if (!player_.ToMenu()) return;
    const int boss = InTurn(wishes_.bosses, number_);
    // One bit for each boss before this one: for boss 3 it is 7, so 0, 1 and 2 count as beaten and
    // 3 is next.
    LocalSave::mWanted().Boss_Killed = (1u << boss) - 1;
    LocalSave::mWanted().ChallengesMake.Add(LocalSave::WantedData::kTries, 1);
    // The fight is started only if the board grants the hunt; challenge keeps whether both went
    // well.
    BattleHub::Get().challenge = LocalSave::mWanted().Hunt(boss) && GameLogic::PlayYarrik_Main();
    player_.PlayOn(tell);
  }

 private:
  bool Hunts() const { return !wishes_.bosses.empty(); }

  void Equip() const {
    // A reference into the save: the next line raises the chapter reached there, but never lowers
    // it.
    int& reached = LocalSave::mStage().CurrentStage;
    reached = std::max(reached, std::min(chapter_, kLastChapter));
    // Who owns next to nothing has hit points for ten: that is for the first run alone.
    if (wishes_.files.empty() && !wishes_.beginner) GiveBow();
    // Who has grown has been there before, and meets all bosses, not the first ones alone.
    for (int room = 1; hero_ && room <= 20; ++room) LocalSave::SaveExtra().AddLayerCount(chapter_, room);
    if (wishes_.gold <= 0) return;
    // Scrolls, a second piece of equipment and the gold must all be in the save before Spend,
    // which works with what it finds there.
    for (int scroll : {30101, 30102}) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(scroll, 999));
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020101, 1));
    LocalSave::Modify_Gold(wishes_.gold);
    Spender::Spend();
  }

  // Runs on each frame of each room. Strength and skill are given here and not in Equip, because
  // they need a fight that has begun.
  void Frame(const TestPlayer::Room& room, int frame) {
    if (wishes_.fair) {
      watch_.Watch();
      EntityBase* hero = GameLogic::Self();
      if (hero && !hero->GetIsDead()) hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP;
    }
    // exchange makes this happen on the first frame alone; given again, it would go on changing
    // the hero.
    if (hero_ && !std::exchange(grown_, true)) hero_->Give();
    // Once a run, on the first frame of room 0. The skills take turns by run: with 0,1000001 run 5
    // has place 5 % 2 = 1 and learns 1000001, while run 4 learns none.
    int skill = frame == 1 && room.id == 0 && !wishes_.skills.empty() ? InTurn(wishes_.skills, number_) : 0;
    if (skill) GameLogic::Self()->LearnSkill(skill), GameLogic::Self()->AddSkill(skill);
    if (!guests_.ids.empty() || guests_.peaks) guests_.Come(play_, room, frame, film_);
    if (room.id == film_.room) film_.Take(play_, frame, Text(number_) + "_" + Text(room.id));
  }

  void Tell(const TestPlayer::Room& room) {
    // Keeps the list of the last room in which there was a hero, for the text at the end of the
    // run.
    if (GameLogic::Self()) learned_ = Learned();  // the dead have none
    RoomLine line{number_, room.id, room.level, room.health, 0, room.fight, room.total, {}};
    for (auto& [who, hits] : room.hits) line.hits += hits.count;
    AddFairness(line);
    std::string text = Describe(room);
    for (const std::string& fault : play_.TakeFaults()) text += " | " + fault;
    Send(to_, line, text);
  }

  // The reports read this text again: its first word must be the map's name, followed by a space,
  // and the end must stand as "| won" or "| died". Change either here and there together.
  std::string Describe(const TestPlayer::Room& room) const {
    std::string text = drawn_.Name(room.map) + " foes " + Text(room.foes);
    if (guests_.now > 0) text += " guest " + Text(guests_.now);
    for (auto& [who, hits] : room.hits) text += " " + Text(who) + "x" + Text(hits.count) + "=" + Text(hits.damage);
    if (GameLogic::Self()) {
      const EntityData& hero = *GameLogic::Self()->m_EntityData;
      text += " hero " + Text(hero.MaxHP) + " hit points, attack " + Text(hero.attribute.AttackValue.Value());
    }
    if (room.closest < 0.5f) text += " | two hits within " + std::to_string(room.closest) + " s: " + room.pair;
    if (!room.slow.empty()) text += " | slow:" + room.slow;
    // What follows is about the whole run and is added to the last room alone, the one that has an
    // end.
    if (room.end.empty()) return text;
    const BattleModuleData& run = BattleModuleData::Get();
    text += " | " + room.end + ", gold " + Text(int(run.GetGold())) + learned_;
    if (Tables().Achieve_Achieve().GetStage(chapter_)) {
      text += " | achieved " + Text(LocalSave::Achieve_Get(chapter_).currentcount) + " in " + Text(run.GetGameTime()) +
              " s, hits " + Text(run.GetHittedCount());
    }
    return text;
  }

  // Copies up to 16 monsters and 16 faults into the record; more are left out. Unused places keep
  // id 0 or an empty name, by which the reader knows them. NextRoom comes last, after both have
  // been copied.
  void AddFairness(RoomLine& line) {
    size_t index = 0;
    for (auto& [id, row] : watch_.rows) {
      if (index < std::size(line.fair)) line.fair[index++] = {id, row};
    }
    index = 0;
    for (auto& [what, fault] : watch_.faults) {
      if (index == std::size(line.faults)) break;
      std::snprintf(line.faults[index].what, sizeof line.faults[index].what, "%s", what.c_str());
      line.faults[index++].sum = fault;
    }
    watch_.NextRoom();
  }

  const Wishes& wishes_;
  int number_, to_, chapter_;
  std::optional<Strength> hero_;
  bool grown_ = false;
  Film film_;
  Guests guests_;
  FilesCopy files_;
  // Members are made in the order they stand in: the driver needs the folder of files_, and the
  // player needs the driver. Moving one of them would hand over something not yet made.
  Driver play_;
  TestPlayer player_;
  Drawings drawn_;
  Fairness watch_;
  std::string learned_;
};

// The one that has hurt it most in the last room: " by 3001 (4 x 12%)".
std::string KillerIn(const TestPlayer::Room& room, int64_t hitPoints) {
  // A later one has to do more damage to replace the first. Each hit is a share of the hit points:
  // 480 damage in 4 hits on 1000 gives 100 * 480 / 4000 = 12%. The least divisor of 1 covers a run
  // whose hit points were never noted.
  std::string killer;
  int64_t most = 0;
  for (auto& [who, hits] : room.hits) {
    if (hits.damage <= most) continue;
    most = hits.damage;
    const int64_t each = 100 * hits.damage / std::max<int64_t>(hits.count * hitPoints, 1);
    killer = " by " + Text(who) + " (" + Text(hits.count) + " x " + Text(each) + "%)";
  }
  return killer;
}

// What a career's run was like, room by room.
struct Diary {
  RunLine line{};
  int64_t hitPoints = 0, attack = 0;  // as it began
  TestPlayer::Room last;
  std::map<int, int64_t> hurt;  // by whom, in all rooms
  std::string learned;

  void Add(const TestPlayer::Room& room) {
    if (GameLogic::Self()) learned = Learned();
    for (auto& [who, hits] : room.hits) hurt[who] += hits.damage;
    // Taken in room 0 alone, so they show what the hero brought along and not what it gained on
    // the way.
    if (GameLogic::Self() && room.id == 0) {
      hitPoints = GameLogic::Self()->m_EntityData->MaxHP;
      attack = GameLogic::Self()->m_EntityData->attribute.AttackValue.Value();
    }
    line.minutes += room.total / 60;
    line.room = room.id, line.level = room.level, line.won = room.end == "won";
    last = room;
    // Room 0 has no fight to measure, and a room in which the hero died was not left; neither
    // counts for the averages.
    if (room.id == 0 || room.end == "died") return;
    // Rooms 5, 10, 15 and so on are the bosses', and their times are summed apart from the
    // ordinary ones.
    room.id % 5 ? (++line.rooms, line.roomTime += room.fight) : (++line.bosses, line.bossTime += room.fight);
  }
};

}  // namespace

void PlayRun(const Wishes& wishes, int run, int to) { Run(wishes, run, to).Play(); }

// From a new save on. Between two runs an hour goes by, and what was won is spent.
void PlayCareer(const Wishes& wishes, int player, int to) {
  const int chapters = wishes.chapter > 0 ? wishes.chapter : kLastChapter;
  const std::filesystem::path kept = wishes.files;
  const std::string files = kept.empty() ? "" : kept / ("player" + Text(player));
  Driver play({wishes.content, files, false, 720, 1280});
  engine::Clock& clock = engine::Clock::Get();
  int64_t passed = 0;  // in the clock's ticks
  // Wraps the clock that was there. passed is held by reference, so each hour added after a run
  // shows at once wherever the game asks for the time.
  clock.utcTicks = [&passed, before = clock.utcTicks] { return before() + passed; };
  Begin(play, player);
  GiveBow();
  TestPlayer hand(play, wishes.hand, unsigned(player) + 1);
  // Begins at frame 8400, after 140 seconds in one room. With a picture every third frame the
  // strip is full and saved at frame 8457.
  Film stuck{.begin = 140 * 60};  // whoever is left in a room for ever is to be seen
  hand.onFrame = [&](const TestPlayer::Room& room, int frame) {
    stuck.Take(play, frame, "stuck_" + Text(player) + "_" + Text(room.id));
  };
  std::map<int, int64_t> paid;  // the last run of each chapter
  bool tried = false;           // the newest chapter, just now
  for (int run = 1; run <= wishes.career; ++run, passed += 3600ll * 10'000'000) {
    const int newest = std::min(LocalSave::Stage_GetStage(), chapters);
    // Whom a new chapter throws out early earns more in the one before: there and back until that changes.
    const bool earns = std::exchange(tried, false) && paid[newest] < paid[newest - 1];
    // If chapter 3 has just paid 200 and chapter 2 paid 500, the next run is in 2. tried is then
    // false, so the one after it is in 3 again, whatever 2 has paid.
    const int chapter = newest - earns;
    tried = !earns;
    BattleModuleData::Get().SetLevel_CurrentStage(chapter);
    int64_t gold = LocalSave::GetGold();
    Diary diary;
    const bool back = hand.PlayRun([&](const TestPlayer::Room& room) { diary.Add(room); });
    // Measured before the hunts and the spending below, so it is what the run alone has brought.
    gold = LocalSave::GetGold() - gold;
    paid[chapter] = gold;
    play.Frames(60);
    // Hunts go on until one is not begun or not won, and they need the player back from the run.
    int beaten = 0;
    while (back && hand.Hunt([](auto&) {})) ++beaten;
    // Spending comes after the hunts and before the text, so the level and the belongings told are
    // those after shopping.
    const std::string bought = Text(beaten) + " hunted, " + Spender::Spend(wishes.videos).Text();
    std::string text = diary.last.map + " " + diary.last.end + KillerIn(diary.last, diary.hitPoints) + ", " +
                       Text(diary.hitPoints) + " hit points, attack " + Text(diary.attack) + ", level " +
                       Text(LocalSave::GetLevel()) + ", won " + Text(gold) + " gold: " + bought + diary.learned +
                       ", hurt";
    for (auto& [who, damage] : diary.hurt) text += " " + Text(who) + "=" + Text(damage);
    text += ", " + Spender::Owned();
    for (const std::string& fault : play.TakeFaults()) text += " | " + fault;
    diary.line.player = player, diary.line.run = run, diary.line.chapter = chapter, diary.line.newest = newest;
    Send(to, diary.line, text);
    if (!files.empty()) {
      (void)LocalSave::Player::Get().thread.Flush();  // else files change while they are copied
      (void)engine::Settings::Get().Flush();
      // Level after spending and newest chapter before the run, so player 3's twelfth run may land
      // in level5/chapter2/3_12.
      const auto owned = kept / ("level" + Text(LocalSave::GetLevel())) / ("chapter" + Text(newest)) /
                         (Text(player) + "_" + Text(run));
      std::filesystem::create_directories(owned);
      std::filesystem::copy(files, owned, std::filesystem::copy_options::recursive);
    }
    // A career ends early when the player did not get back, or when it has won the last chapter it
    // was to play.
    if (!back || (chapter == chapters && diary.line.won)) return;
  }
}

// Called by the process that waited for the player, as the dead one cannot tell. The -1 stands
// where no real run or room can be, and the text has no "| won" or "| died", so the skills' report
// does not count the run as ended.
void TellCrash(const Wishes& wishes, int run, int signal, int to) {
  const std::string text = "CRASHED, signal " + Text(signal);
  if (wishes.career > 0) {
    RunLine line{};
    line.player = run, line.run = -1;
    Send(to, line, text);
  } else {
    RoomLine line{run, -1, 0, 0, 0, 0, 0, {}};
    Send(to, line, text);
  }
}
