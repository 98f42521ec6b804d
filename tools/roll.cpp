// Rolls drops and opens boxes as the game does. From the project's folder:
//   roll 1101                    one roll of that drop
//   roll 1101 1000               what a thousand rolls bring together
//   roll chest large             opens a chest of the shop: normal, large, cards, large-cards, gift
//   roll monster 5001            what a monster drops; bosses are above 5000
//   roll card 20                 the first talents of a new player
// Before all that, in any order:
//   --seed 7                     the same luck each time
//   --draws 0,5,1                the first draws themselves, each counted from its least value
//   --chapter 3                  where the player is
//   --wanted                     in a run from the wanted board, where weights count
#include <deque>
#include <map>

#include "core/run_doors.h"
#include "core/screen_doors.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "save/local_save.h"
#include "tables/general.h"
#include "tables/pack.h"
#include "tables/registry.h"

namespace {

using namespace TableTool;

struct Texts : core::Answers<core::Texts> {
  std::string GetLanguageByTID(std::string_view id, const std::vector<std::string>& arguments) const override {
    auto* row = Tables().Language_lauguage().GetBeanById(id);
    std::string text = row ? row->EN : std::string(id);
    for (size_t i = 0; i < arguments.size(); ++i) {
      const std::string place = "%s" + std::to_string(i + 1);
      if (size_t at = text.find(place); at != text.npos) text.replace(at, place.size(), arguments[i]);
    }
    return text;
  }
};

struct Run : core::Answers<core::RunState>, core::Answers<core::BattleState> {
  int chapter = 1;
  bool wanted = false;
  int Level_CurrentStage() const override { return chapter; }
  bool Challenge() const override { return wanted; }
};

std::string NameOf(const DropData& drop) {
  constexpr const char* kCurrencies[] = {"", "gold", "diamonds", "keys", "revives"};
  if (drop.type == PropType::eCard) return "card " + std::to_string(drop.id);
  if (drop.type == PropType::eCurrency)
    return drop.id == 2001              ? "gold in battle"
           : drop.id > 0 && drop.id < 5 ? kCurrencies[drop.id]
                                        : "currency " + std::to_string(drop.id);
  LocalSave::EquipOne one;
  one.EquipID = drop.id;
  return one.NameString();
}

struct Options {
  std::vector<std::string> words;
  std::deque<int64_t> draws;
  std::optional<uint64_t> seed;
};

// False when an option is not known or lacks its value.
bool Read(int count, char** arguments, Options& options, Run& run) {
  for (int i = 1; i < count; ++i) {
    std::string word = arguments[i];
    if (word == "--wanted") {
      run.wanted = true;
    } else if (!word.starts_with("--")) {
      options.words.push_back(word);
    } else if (++i == count) {
      return false;
    } else if (word == "--draws") {
      for (int draw : ReadNumbers(arguments[i])) options.draws.push_back(draw);
    } else if (word == "--seed") {
      options.seed = uint64_t(engine::ParseNumber<int64_t>(arguments[i], 0));
    } else if (word == "--chapter") {
      run.chapter = engine::ParseNumber<int>(arguments[i], 1);
    } else {
      return false;
    }
  }
  return !options.words.empty();
}

std::optional<Drops> Roll(const std::vector<std::string>& words) {
  Drop_DropModel& drops = Tables().Drop_Drop();
  std::string what = words.size() > 1 ? words[1] : "";
  int number = engine::ParseNumber<int>(what, 1);
  if (words[0] == "chest") {
    if (what == "normal") return drops.GetDiamondBoxNormal(1);
    if (what == "large") return drops.GetDiamondBoxLarge(1);
    if (what == "cards") return drops.GetFicheBoxNormal(1);
    if (what == "large-cards") return drops.GetFicheBoxLarge(1);
    if (what == "gift") return drops.GetGiftWeapon();
    return {};
  }
  if (words[0] == "monster") return LocalSave::mFakeStageDrop().Modfy_GetDropList(number);
  Drops all;
  if (words[0] == "card") {
    for (int i = 0; i < number; ++i) {
      auto drop = LocalSave::Card_GetRandomOnly();
      if (!drop) break;
      LocalSave::Card_ReceiveCard(*drop);
      LocalSave::GetCardSucceed();
      all.push_back(*drop);
    }
    return all;
  }
  auto id = engine::ParseNumber<int>(words[0]);
  if (!id || !drops.GetBeanById(*id)) return {};
  return drops.GetDropList(*id, number);
}

void Print(const Drops& list) {
  std::map<std::string, std::pair<int, int64_t>> found;
  for (const DropData& drop : list) {
    auto& [times, amount] = found[NameOf(drop)];
    ++times;
    amount += drop.count;
  }
  if (list.size() <= 20) {
    for (const DropData& drop : list) std::printf("%6d  %s\n", drop.count, NameOf(drop).c_str());
  } else {
    std::printf("%6s %8s\n", "times", "amount");
    for (auto& [name, sums] : found) std::printf("%6d %8lld  %s\n", sums.first, (long long)sums.second, name.c_str());
  }
  if (list.empty()) std::printf("nothing\n");
}

}  // namespace

int main(int count, char** arguments) {
  Run run;
  Options options;
  if (!Read(count, arguments, options, run)) {
    std::fprintf(stderr, "roll DROP [TIMES] | chest KIND | monster ID | card [TIMES]; see tools/roll.cpp\n");
    return 1;
  }
  Packed packed = PackTables("content/tables", "content/text");
  for (const std::string& mistake : packed.mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());

  // A new player on a folder that ends with this program.
  engine::Files files("");
  engine::Settings settings(files.Path("settings.xml"));
  engine::Clock clock;
  engine::MainQueue queue;
  engine::Random random;
  LocalModelManager tables(TableFiles::InMemory(packed.files));
  Texts texts;
  FileUtils utils;
  LocalSave::Player player;
  player.InitData();
  player.data.mStage.CurrentStage = run.chapter;

  if (options.seed) random.Seed(*options.seed);
  engine::Generator chance = options.seed ? engine::Generator(*options.seed) : engine::Generator::FromClock();
  if (!options.draws.empty()) {
    random.scriptedLong = [&](int64_t min, int64_t max) {
      if (options.draws.empty()) return chance.Long(min, max);
      int64_t draw = std::min(min + std::max<int64_t>(options.draws.front(), 0), max - 1);
      options.draws.pop_front();
      return draw;
    };
  }
  auto list = Roll(options.words);
  if (!list) {
    std::fprintf(stderr, "there is no such drop or chest\n");
    return 1;
  }
  Print(*list);
}
