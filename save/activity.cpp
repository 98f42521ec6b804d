/*
 * Decides which campaign rewards a player can have and hands them out: login gifts, the download
 * gift, rewards for rooms reached, and exchanges. Campaigns supplies what the designers offer,
 * while ActivityData records what was used up. Each draw checks its conditions, records the
 * result, calls Refresh and gives the prize last, so a repeated call meets the updated record.
 * IsOver and Waits put the same checks into one answer for each kind of campaign.
 */
#include "save/activity.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/parts.h"
#include "engine/resources.h"
#include "engine/settings.h"
#include "save/local_save.h"

using TableTool::Drops;

// --- what the designers write ---

Drops ActivityItemData::Cost() const {
  // As a cost, Key means keys; as a prize the same type means the DiamondBoxLarge currency. A Role
  // costs nothing.
  if (Type == ActivityItemType::Key) return {LocalSave::Keys(Count)};
  return Type == ActivityItemType::Role ? Drops() : Prize();
}

Drops ActivityItemData::Prize() const {
  if (Id == -1) return {};
  switch (Type) {
    case ActivityItemType::Coin:
      return {LocalSave::Coins(Count)};
    case ActivityItemType::Gem:
      return {LocalSave::Diamonds(Count)};
    case ActivityItemType::Role:
      return {{TableTool::PropType::eHero, Id, 1}};
    case ActivityItemType::Key:
      return {LocalSave::Currency(TableTool::DiamondBoxLarge, Count)};
    case ActivityItemType::Equip:
      return {LocalSave::Thing(Id, Count)};
    default:
      return {};
  }
}

ActivityItemData::Room ActivityItemData::GetRoom() const {
  std::string_view text = Params;
  // Parsed in a statement of its own because it shortens text, and the level is read from what is
  // left: "3,15" gives chapter 3, level 15.
  const int chapter = engine::ParseNumber(engine::TakePart(text, ','), 0);
  return {chapter, engine::ParseNumber(text, 0)};
}

namespace LocalSave {
namespace {

int64_t Now() { return engine::Clock::Get().LocalTicks(); }
// Division drops the time of day: 863'999'999'999 ticks is still day 0, one more is day 1.
int64_t DayOf(int64_t ticks) { return ticks / 864'000'000'000; }

}  // namespace

const ActivityRewardConfig& Campaigns() {
  static const ActivityRewardConfig none;
  // Held while the game runs, so that nobody's reference ends with it.
  auto& held = Player::Get().campaigns;
  // A null result isn't kept, so the next call tries again; until then callers get the default
  // configuration.
  if (!held && engine::Resources::Exists()) held = engine::Resources::Get().Load<ActivityRewardConfig>("Campaigns");
  return held ? *held : none;
}

ActivityData& mActivity() { return Data().mActivity; }

namespace {

// A visitor of columns: what stands under their names among the settings.
struct FromSettings {
  template <class T>
  FromSettings& operator()(std::string_view name, T& value) {
    auto& settings = engine::Settings::Get();
    if (!settings.Has(name)) return *this;
    const std::string text = settings.GetText(name);
    // An empty text is taken to mean that the setting holds a number. What doesn't parse leaves
    // the value as it was.
    auto json = engine::ParseJson(text.empty() ? engine::ToText(settings.GetInt(name)) : text);
    if (json) engine::ReadJson(*json, value);
    return *this;
  }
};

}  // namespace

// Older saves keep it there, apart from what was given for it.
void ActivityData::Init() {
  if (std::exchange(bInit, true)) return;
  FromSettings old;
  Columns(old);
  Refresh();
}

// --- a gift a day ---

void ActivityData::LoginActivityPowerConsum(int64_t keys) {
  power = std::max(power, 0);
  // Clamped before the cast, so a huge amount can't wrap around and a negative one adds nothing.
  AddTo(power, int(std::clamp<int64_t>(keys, 0, INT32_MAX)));
  Refresh();
}

// Negative keys count as 0, so this never raises power, and the result stops at 0.
void ActivityData::PowerBack(int keys) {
  power = std::max(power - std::max(keys, 0), 0);
  Refresh();
}

// A gift that was taken tomorrow was taken now: a clock that was wrong locks nobody out for longer than a day.
bool ActivityData::IsBeforeDay() {
  const int64_t now = Now();
  // A corrected time counts as today, so the next free gift comes tomorrow. This makes even
  // CanDrawLogin write to the save.
  if (lastDrawTime > now) lastDrawTime = now, Refresh();
  return DayOf(lastDrawTime) < DayOf(now);
}

bool ActivityData::CanDrawLogin() {
  return size_t(std::max(loginCount, 0)) < Campaigns().LoginRewards.size() && (IsBeforeDay() || power >= kPower);
}

std::optional<Got> ActivityData::DrawLogin() {
  if (!CanDrawLogin()) return {};
  // Must come before lastDrawTime is set, which IsBeforeDay reads. The first gift of a day resets
  // power; a further one on the same day costs kPower and keeps the rest.
  power = IsBeforeDay() ? 0 : power - kPower;
  lastDrawTime = Now();
  loginCount = std::max(loginCount, 0) + 1;
  Refresh();
  // loginCount was just raised, hence the - 1: with 2 gifts taken, this gives entry 2, the third.
  return Give(Campaigns().LoginRewards[size_t(loginCount - 1)].Prize());
}

// --- the download ---

bool ActivityData::CanDrawDownload() const { return hasDrawDiamond != 1 && Campaigns().DownloadRewards.size() > 1; }

std::optional<Got> ActivityData::DrawDownload() {
  if (!CanDrawDownload()) return {};
  hasDrawDiamond = 1;
  Refresh();
  // CanDrawDownload asked for more than one entry, so index 1 exists.
  return Give(Campaigns().DownloadRewards[1].Prize());
}

// --- rooms ---

bool ActivityData::HasDrawChapterLv(int chapter, int level) const {
  auto taken = chapters.find(engine::ToText(chapter));
  // Levels are stored like ",3,12". With a comma added at the end, the search for ",12," succeeds
  // while ",1," isn't found inside 12.
  return taken != chapters.end() && (taken->second + ",").find("," + engine::ToText(level) + ",") != std::string::npos;
}

ActivityRewardDrawState ActivityData::ChapterCanDraw(int chapter, int level) const {
  if (HasDrawChapterLv(chapter, level)) return ActivityRewardDrawState::HasDraw;
  const Stage::Place best = Stage::GetStageLayer(mStage().MaxLevel);
  // Earlier chapters count as a whole. With chapter 3, layer 10 as the best place, (2, 50) and (3,
  // 10) are reached, (3, 11) is not.
  bool reached = chapter < best.stage || (chapter == best.stage && best.layer >= level);
  return reached ? ActivityRewardDrawState::CanDraw : ActivityRewardDrawState::CanNotDraw;
}

std::optional<Got> ActivityData::DrawChapter(size_t index) {
  const auto& rewards = Campaigns().ChanllengeRewards;
  if (index >= rewards.size()) return {};
  const auto [chapter, level] = rewards[index].GetRoom();
  if (ChapterCanDraw(chapter, level) != ActivityRewardDrawState::CanDraw) return {};
  chapters[engine::ToText(chapter)] += "," + engine::ToText(level);
  Refresh();
  return Give(rewards[index].Prize());
}

// --- exchanges ---

int ActivityData::GetSurplus(size_t index) const {
  if (index >= Campaigns().ExchangeItems.size()) return 0;
  // surplus may be shorter than the list of offers; those beyond its end still have their full
  // configured count. An index past the offers gives 0, so a positive result also proves the index
  // valid.
  return index < surplus.size() ? std::max(surplus[index], 0) : Campaigns().ExchangeItems[index].ExchangeCount;
}

namespace {

Drops CostOf(const ActivityExchangeData& offer) {
  // Both items go into one list, so that they are checked and paid together.
  Drops cost = offer.item1.Cost(), second = offer.item2.Cost();
  cost.insert(cost.end(), second.begin(), second.end());
  return cost;
}

}  // namespace

bool ActivityData::CanExchange(size_t index) const {
  return GetSurplus(index) > 0 && Missing(CostOf(Campaigns().ExchangeItems[index])).empty();
}

std::optional<Got> ActivityData::Exchange(size_t index) {
  // The order matters: Pay takes the cost, so it may run only when the offer exists and isn't used
  // up.
  if (GetSurplus(index) < 1 || !Pay(CostOf(Campaigns().ExchangeItems[index]))) return {};
  // Fills the gap with configured counts: with 1 entry and index 3, entries 1 to 3 are added
  // before the last is lowered.
  for (size_t i = surplus.size(); i <= index; ++i) surplus.push_back(GetSurplus(i));
  surplus[index] = GetSurplus(index) - 1;
  Refresh();
  return Give(Campaigns().ExchangeItems[index].item3.Prize());
}

// --- all of them ---

bool ActivityData::IsOver(ActivityType type) const {
  const ActivityRewardConfig& all = Campaigns();
  if (type == ActivityType::Login) return size_t(std::max(loginCount, 0)) >= all.LoginRewards.size();
  if (type == ActivityType::Download) return !CanDrawDownload();
  if (type == ActivityType::Exchange) {
    for (size_t i = 0; i < all.ExchangeItems.size(); ++i) {
      if (GetSurplus(i) > 0) return false;
    }
    return true;
  }
  // What remains are the rooms: over once every reward is taken, however far the player has come,
  // and also when there are none.
  return std::ranges::all_of(all.ChanllengeRewards, [&](const ActivityItemData& prize) {
    auto [chapter, level] = prize.GetRoom();
    return HasDrawChapterLv(chapter, level);
  });
}

int ActivityData::Waits(ActivityType type) {
  if (type == ActivityType::Login) return CanDrawLogin();
  if (type == ActivityType::Download) return CanDrawDownload();
  // Exchanges never count as waiting, even if the player could pay for one.
  if (type == ActivityType::Exchange) return 0;
  return int(std::ranges::count_if(Campaigns().ChanllengeRewards, [&](const ActivityItemData& prize) {
    auto [chapter, level] = prize.GetRoom();
    return ChapterCanDraw(chapter, level) == ActivityRewardDrawState::CanDraw;
  }));
}

}  // namespace LocalSave
