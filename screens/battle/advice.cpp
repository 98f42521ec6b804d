/*
 * Picks the id of a piece of advice. The choice and its count are static, so all callers share
 * them.
 */
#include "screens/battle/advice.h"

#include <vector>

#include "battle/battle_module_data.h"
#include "battle/hits.h"
#include "engine/numbers.h"
#include "engine/random.h"

namespace {

constexpr const char* kAlways[] = {"stand", "first", "small", "heart", "boss", "self", "skills", "corner"};
constexpr struct {
  HitSourceType by;
  const char* text;
} kHurt[] = {{HitSourceType::eBullet, "stone"}, {HitSourceType::eBullet, "volley"}, {HitSourceType::eBody, "touch"},
             {HitSourceType::eBody, "charge"},  {HitSourceType::eTrap, "trap"},     {HitSourceType::eTrap, "floor"},
             {HitSourceType::eBuff, "burn"}};

}  // namespace

std::string Advice() {
  constexpr int kFits = 60;     // percent
  constexpr int kCurtains = 3;  // each is shut for half a second: too short to read a line to its end
  static engine::Generator lots = engine::Generator::FromClock();
  static std::string last;
  // Beginning at kCurtains makes the first call choose. That sets it to 1, calls two and three
  // repeat the line, and the fourth chooses anew. Outside a room above 0 each call chooses.
  static int told = kCurtains;
  const BattleModuleData& run = BattleModuleData::Get();
  if (told++ < kCurtains && run.GetCurrentRoomID() > 0) return "advice_" + last;
  told = 1;
  std::vector<std::string> fitting, always(std::begin(kAlways), std::end(kAlways));
  if (run.GetCurrentRoomID() > 0) fitting.push_back("chapter" + engine::ToText(run.Level_CurrentStage()));
  for (const auto& one : kHurt) {
    if (run.HurtBy() == one.by) fitting.push_back(one.text);
  }
  // The last line is taken from both lists so that it doesn't come twice running. At least seven
  // of the eight in always remain, so the draw below has something to take.
  std::erase(fitting, last), std::erase(always, last);
  const std::vector<std::string>& from = !fitting.empty() && lots.Int(0, 100) < kFits ? fitting : always;
  last = from[size_t(lots.Int(0, int(from.size())))];
  return "advice_" + last;
}
