/*
 * Takes payments from the player and hands out prizes, with lists of drops as the common form.
 * Both directions first join the list, so that equal things are one entry; Pay then checks the
 * whole price against what is owned before Take removes it, and Give hands each entry to GiveOne.
 * Experience leads back there: GiveExp raises the level, and Reach gives that level's rewards
 * through GiveOne again. The balances live in UserInfo beside the shown amounts, which can lag
 * behind while something flies. Keys also grow with time, so GetKey refills them before it
 * answers.
 */
#include "save/purse.h"

#include <algorithm>

#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/player_prefs.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "engine/settings.h"
#include "engine/threads.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/skills.h"

namespace LocalSave {
namespace {

using core::Ask, core::Reported;
using engine::Settings;
using TableTool::DropData, TableTool::PropType;

constexpr const char* kTag = "LocalSave_Purse";
constexpr const char* kKeyTime = "Currency_Key_Time";
constexpr const char* kFreeReborn = "Currency_reeReborn_Cout";

void Tell(const char* name) { Ask<core::Screens>().SendNotification(name); }
void TellCurrency() { Tell(NotifyConst::PUB_UI_UPDATE_CURRENCY); }
void Changed() {
  GetUserInfo().Refresh();
  TellCurrency();
}
int Fit(int64_t value) { return int(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX)); }

// --- lists ---

void Join(Drops& list, const DropData& drop) {
  auto same = std::ranges::find_if(list, [&](const DropData& one) { return one.SameThing(drop); });
  if (same == list.end()) {
    list.push_back(drop);
  } else {
    AddTo(same->count, drop.count);
  }
}

// The items that stand for something that is only counted.
DropData Meant(const DropData& drop) {
  constexpr std::pair<int, TableTool::CurrencyType> kStandFor[] = {{10000, TableTool::Diamond},
                                                                   {10001, TableTool::Gold},
                                                                   {10002, TableTool::Key},
                                                                   {10003, TableTool::DiamondBoxLarge},
                                                                   {10004, TableTool::DiamondBoxNormal},
                                                                   {10010, TableTool::FicheBoxLarge},
                                                                   {10011, TableTool::FicheBoxNormal}};
  if (drop.type != PropType::eEquip) return drop;
  for (auto [thing, currency] : kStandFor) {
    if (thing == drop.id) return Currency(currency, drop.count);
  }
  return drop;
}

// Items that mean a currency are translated before joining, so 50 of item 10001 and 30 gold make
// one entry of 80 gold. Counts of zero or less are dropped, which keeps a negative price from
// turning into a gift. The joining matters to Missing: with 100 gold owned, two entries of 60
// would each pass alone, but together they lack 20.
Drops Joined(const Drops& list) {
  Drops joined;
  for (const DropData& drop : list) {
    if (drop.count > 0) Join(joined, Meant(drop));
  }
  return joined;
}

std::optional<TimeBoxType> BoxOf(const DropData& drop) {
  if (drop.type != PropType::eCurrency) return {};
  switch (drop.id) {
    case TableTool::DiamondBoxNormal:
      return BoxChoose_DiamondNormal;
    case TableTool::DiamondBoxLarge:
      return BoxChoose_DiamondLarge;
    case TableTool::FicheBoxNormal:
      return BoxChoose_FicheNormal;
    case TableTool::FicheBoxLarge:
      return BoxChoose_FicheLarge;
    default:
      return {};
  }
}

// --- paying ---

std::vector<EquipRef> Spare(int id) {
  std::vector<EquipRef> pieces = GetProps(TableTool::eAll, true);
  std::erase_if(pieces, [&](const EquipRef& one) { return one->EquipID != id || one->IsWear(); });
  std::ranges::stable_sort(pieces, {}, [](const EquipRef& one) { return one->Level; });
  return pieces;
}

// Expects that Missing found nothing lacking: the first spare piece is read without a look at the
// size. Stacks lose a number, single pieces are removed one by one by their unique id.
void Take(const DropData& price) {
  if (auto box = BoxOf(price)) return Modify_DiamondExtraCount(*box, -price.count);
  if (price.type == PropType::eEquip) {
    std::vector<EquipRef> pieces = Spare(price.id);
    if (pieces[0]->Overlying()) return UpdatePropByIDNumber(price.id, -price.count);
    for (int i = 0; i < price.count; ++i) Equip_Remove(pieces[size_t(i)]->UniqueID);
    return;
  }
  if (price.id == TableTool::Gold) Modify_Gold(-price.count);
  if (price.id == TableTool::Diamond) Modify_Diamond(-price.count);
  if (price.id == TableTool::Key) Modify_Key(-price.count, true);
  if (price.id == TableTool::Reborn) Modify_RebornCount(-price.count);
}

// --- being given something ---

// Counts down to what has been given.
bool GiveThing(DropData& drop, Got& got) {
  constexpr int kMostPieces = 100;  // of one kind at once: more is a mistake in a table
  EquipOne one;
  one.EquipID = drop.id;
  one.Count = drop.count;
  if (!one.data()) return Reported(kTag, "Give : the item {0} is not in the table.", drop.id);
  if (!one.Overlying()) {
    if (drop.count > kMostPieces) Reported(kTag, "Give : {0} pieces of {1} at once.", drop.count, drop.id);
    // The count belongs to the caller's entry, so Give lists the 100 that were given and not, say,
    // the 250 that were asked for.
    drop.count = std::min(drop.count, kMostPieces);
    one.Count = 1;
  }
  // Three of a stacking item make one record with count 3, three single pieces make three records
  // with count 1. Each record gets its own unique id, kept in `got` as well, and the daily task
  // counts records.
  for (int i = 0, records = one.Overlying() ? 1 : drop.count; i < records; ++i) {
    one.UniqueID = Vyx::Util::Utils::GenerateUUID();
    got.things.push_back(one);
    AddEquipInternal(one);
    DailyTasks::UpdateTaskProgress(DailyTasks::EquipGained, 1);
  }
  return true;
}

// Declared ahead because the calls form a ring: GiveOne, GiveExp, ReachUpTo, Reach, and GiveOne
// again for the rewards.
bool GiveOne(DropData& drop, Got& got);

void Reach(int level, Got& got) {
  constexpr int kGoldLevel = 3, kGold = 2000;
  NewLevel reached{level, {}};
  if (auto* row = Tables().Character_Level().GetBeanById(level)) {
    for (const std::string& text : row->Rewards) {
      auto entry = TableTool::Drop_DropModel::GetDropOne(text);
      Join(reached.rewards, {PropType(entry.type), entry.id, entry.count()});
    }
  }
  if (level == kGoldLevel) Join(reached.rewards, Coins(kGold));
  Got unseen;  // they are shown with their level
  for (DropData& reward : reached.rewards) GiveOne(reward, unseen);
  got.things.insert(got.things.end(), unseen.things.begin(), unseen.things.end());
  got.levels.push_back(std::move(reached));
  DailyTasks::UpdateTaskProgress(DailyTasks::LevelUps, 1);
  Ask<Analytics>().doSendPageLog(false, "游戏内", Vyx::Util::Utils::FormatString("player_level_{0}", level), "1");
  if (level == 2) Ask<Guides>().FirstRunLearned();
}

// Sets level and experience without giving rewards; GiveExp and GiveLevels call ReachUpTo
// afterwards for those. The shown experience follows at once.
void SetProgress(int level, int64_t exp) {
  UserInfo& user = GetUserInfo();
  user.Level = level;
  user.Exp = user.Show_Exp = exp;
  user.Refresh();
  Tell(NotifyConst::MainUI::UpdateExp);
}

// What new levels bring, once the player has them; and full of strength again.
void ReachUpTo(int before, Got& got) {
  // Needs the new level to be stored already. From 4 to 6 it gives the rewards of 5 and then of 6.
  // The missing keys are counted after that, so keys among the rewards are not filled up a second
  // time, and keys above the maximum stay.
  int now = GetLevel();
  for (int level = before + 1; level <= now; ++level) Reach(level, got);
  int keys = GameConfig::GetMaxKeyCount() - GetKey();
  if (now <= before || keys <= 0) return;
  Modify_Key(keys, false);
  got.keys += keys;
}

void GiveExp(int64_t amount, Got& got) {
  const auto& table = Tables().Character_Level();
  const int before = std::max(GetLevel(), 1), highest = table.GetMaxLevel();
  if (before >= highest) return;
  int level = before;
  int64_t exp = GetExp();
  AddTo(exp, amount);
  // Each level takes its cost and the rest is carried on: if two levels cost 100 and 150, 80 old
  // and 200 new experience rise by two and leave 30. At the highest level it ends, and what is
  // left over is kept.
  for (; level < highest && exp >= table.GetExp(level); ++level) exp -= table.GetExp(level);
  got.addedExp += amount;
  SetProgress(level, exp);
  ReachUpTo(before, got);
}

bool GiveOne(DropData& drop, Got& got) {
  auto unknown = [&] {
    return Reported(kTag, "Give : nothing is known of type {0}, id {1}.", int(drop.type), drop.id);
  };
  if (drop.type == PropType::eEquip) return GiveThing(drop, got);
  if (drop.type == PropType::eHero) {
    if (!mHeroData().GetHero(drop.id)) return unknown();
    return mHeroData().UnlockHero(drop.id), true;
  }
  if (drop.type == PropType::eCard) {
    if (!Tables().Skill_slotout().GetBeanById(drop.id)) return unknown();
    // The condition does the giving: each test hands over one card, and the loop ends early when
    // the card comes back at its highest level.
    for (int i = 0; i < drop.count && !Card_ReceiveCard(drop).IsMaxLevel();) ++i;
    return true;
  }
  // Comes before the switch on currencies, which has no case for boxes and would report them as
  // unknown.
  if (auto box = BoxOf(drop)) return Modify_DiamondExtraCount(*box, drop.count), true;
  if (drop.type != PropType::eCurrency) return unknown();
  switch (drop.id) {
    case TableTool::Gold:
      Modify_Gold(drop.count);
      return true;
    case TableTool::Diamond:
      Modify_Diamond(drop.count);
      return true;
    case TableTool::Key:
      Modify_Key(drop.count, true);
      return true;
    case TableTool::Reborn:
      Modify_RebornCount(drop.count);
      return true;
    case TableTool::LevelExp:
      GiveExp(drop.count, got);
      return true;
    default:
      return unknown();
  }
}

Got Before() {
  Got got;
  got.level = GetLevel();
  got.exp = GetExp();
  return got;
}

}  // namespace

// --- paying ---

int64_t Owned(const DropData& what) {
  const DropData meant = Meant(what);
  if (auto box = BoxOf(meant)) return GetDiamondExtraCount(*box);
  if (meant.type == PropType::eEquip) {
    int64_t count = 0;
    for (const EquipRef& one : Spare(meant.id)) count += one->Overlying() ? one->Count : 1;
    return count;
  }
  // Heroes, cards and, further down, experience count as 0, so a price that asks for one of them
  // is refused.
  if (meant.type != PropType::eCurrency) return 0;
  switch (meant.id) {
    case TableTool::Gold:
      return GetGold();
    case TableTool::Diamond:
      return GetDiamond();
    case TableTool::Key:
      return GetKey();
    case TableTool::Reborn:
      return GetRebornCount();
    default:
      return 0;
  }
}

Drops Missing(const Drops& price) {
  Drops missing;
  for (DropData& one : Joined(price)) {
    int64_t lacking = one.count - std::max<int64_t>(Owned(one), 0);
    if (lacking > 0) missing.emplace_back(one.type, one.id, int(lacking));
  }
  return missing;
}

bool Pay(const Drops& price) {
  // Everything is checked before the first thing is taken, so a price with one lacking part leaves
  // the rest untouched. An empty price passes.
  if (!Missing(price).empty()) return false;
  for (const DropData& one : Joined(price)) Take(one);
  Player::Get().thread.Soon();
  return true;
}

// --- being given something ---

Got Give(const Drops& list) {
  Got got = Before();
  for (DropData& drop : Joined(list)) {
    if (GiveOne(drop, got)) got.list.push_back(drop);
  }
  Player::Get().thread.Soon();
  return got;
}

Got GiveLevels(int count) {
  Got got = Before();
  const auto& table = Tables().Character_Level();
  // Added in 64 bits and held to the highest level, so a huge count cannot wrap; a count of zero
  // or less ends at the next line.
  int level = std::max(got.level, 1), reached = Fit(std::min<int64_t>(int64_t(level) + count, table.GetMaxLevel()));
  if (reached <= level) return got;
  int64_t exp = got.exp;
  // Old experience pays for the levels as far as it goes: 130 at costs of 100 and 150 becomes 30
  // and then 0, never negative.
  for (; level < reached; ++level) exp = std::max<int64_t>(exp - table.GetExp(level), 0);
  SetProgress(reached, exp);
  ReachUpTo(std::max(got.level, 1), got);
  Player::Get().thread.Soon();
  return got;
}

// --- gold, diamonds, experience ---

void CheckCardGuide() {
  auto* row = Tables().Skill_slotoutcost().GetBeanById(1);
  Tours& guides = Ask<Tours>();
  bool due = guides.Process(Tours::Card) == Tours::Idle && guides.Process(Tours::Equipment) != Tours::Idle;
  if (!due || GetUserInfo().Gold < (row ? row->CoinCost : 200)) return;
  engine::MainQueue::Get().After(std::chrono::milliseconds(500), [] { Ask<Tours>().StartGuide(Tours::Card); });
}

engine::CallbackList<void(int64_t, int64_t)>& GoldUpdateEvent() { return Player::Get().goldUpdateEvent; }

void Modify_Gold(int64_t amount) {
  UserInfo& user = GetUserInfo();
  DailyTasks::UpdateTaskProgress(DailyTasks::GoldGained, amount);
  // The sign is turned for the gold spent, so paying 120 counts as 120. The lower bound is there
  // because the smallest 64-bit number has no positive counterpart.
  DailyTasks::UpdateTaskProgress(DailyTasks::GoldSpent, -std::max(amount, -INT64_MAX));
  AddTo(user.Gold, amount);
  AddTo(user.Show_Gold, amount);
  CheckCardGuide();
  Changed();
  GoldUpdateEvent()(user.Gold, amount);
}

void Modify_Diamond(int64_t amount) {
  AddTo(GetUserInfo().Diamond, amount);
  AddTo(GetUserInfo().Show_Diamond, amount);
  Changed();
}

void Modify_Resource(int64_t amount) {
  AddTo(GetUserInfo().Resource, amount);
  Changed();
}

// Changes only what the bar shows. Of 100 owned, -30 shows 70 while the coins fly and +30 brings
// it back to 100; had ShowOwned already set 100, the cap keeps it from reading 130.
void Modify_Show(TableTool::CurrencyType type, int64_t amount) {
  UserInfo& user = GetUserInfo();
  // What lands may have been shown meanwhile, by a flight that ended while it was still held back.
  auto change = [amount](int64_t& shown, int64_t owned) {
    AddTo(shown, amount);
    if (amount > 0) shown = std::min(shown, owned);
  };
  if (type == TableTool::Gold) change(user.Show_Gold, user.Gold);
  if (type == TableTool::Diamond) change(user.Show_Diamond, user.Diamond);
  if (type == TableTool::Key) change(user.Show_Key, user.Key);
  TellCurrency();
}

void ShowOwned() {
  UserInfo& user = GetUserInfo();
  user.Show_Gold = user.Gold;
  user.Show_Diamond = user.Diamond;
  user.Show_Key = user.Key;
  TellCurrency();
}

void UserInfo_SetGold(int64_t value) {
  GetUserInfo().Gold = GetUserInfo().Show_Gold = value;
  Modify_Gold(0);
}
void UserInfo_SetDiamond(int64_t value) {
  GetUserInfo().Diamond = GetUserInfo().Show_Diamond = value;
  Changed();
}

int64_t GetGold() { return GetUserInfo().Gold; }
int64_t GetDiamond() { return GetUserInfo().Diamond; }
int64_t GetResource() { return GetUserInfo().Resource; }

// --- level ---

int GetLevel() { return GetUserInfo().Level; }
int64_t GetExp() { return GetUserInfo().Exp; }
int GetExpByLevel(int level) { return Tables().Character_Level().GetExp(level); }
void SetLevel(int level) { SetProgress(level, GetExp()); }
void SetExp(int64_t exp) { SetProgress(GetLevel(), exp); }

// --- keys ---

int GetKey() {
  // RefillKeys reads the field itself, since asking GetKey there would call back without end.
  RefillKeys();
  return GetUserInfo().Key;
}
void UserInfo_SetKey(int value) {
  GetUserInfo().Key = GetUserInfo().Show_Key = value;
  Changed();
}
bool IsKeyMax() { return GetKey() >= GameConfig::GetMaxKeyCount(); }

void Modify_Key(int64_t amount, bool over) {
  UserInfo& user = GetUserInfo();
  // GetKey credits the keys that time has brought before the sum is made. The amount is clamped
  // first, so that the 64-bit addition cannot overflow.
  const int before = GetKey(), most = GameConfig::GetMaxKeyCount(),
            sum = Fit(int64_t(before) + std::clamp<int64_t>(amount, INT32_MIN, INT32_MAX));
  if (amount < 0) {
    mActivity().LoginActivityPowerConsum(-amount);
    int64_t now = Vyx::Util::Utils::GetTimeStamp();
    // With enough keys the key time stands still and may be long past. Falling below the maximum
    // starts the wait now, or the next look could return the spent keys at once. Below the maximum
    // already, the wait that runs is kept.
    if (before >= most && sum < most && GetKeyTime() < now) UserInfo_SetKeyTime(now);
    user.Key = sum;
  } else {
    // With 18 keys and a maximum of 20, a grant of 5 ends at 20, or at 23 with `over`; 25 keys
    // stay 25 without it.
    user.Key = std::max(before, over ? sum : std::min(sum, most));
  }
  AddTo(user.Show_Key, user.Key - before);
  Changed();
}

int RefillKeys() {
  UserInfo& user = GetUserInfo();
  const int most = GameConfig::GetMaxKeyCount(), each = GameConfig::GetKeyRecoverTime();
  if (user.Key >= most || each <= 0) return 0;
  // With 300 seconds for a key and 750 passed, two periods are due: the key time moves on by 600,
  // and 150 seconds are left to wait. Only as many keys come as are missing. A key time slightly
  // ahead of the clock gives no period and a longer wait.
  const int64_t now = Vyx::Util::Utils::GetTimeStamp(), began = GetKeyTime(), periods = (now - began) / each;
  if (periods < 1) return Fit(each - (now - began));
  SetKeyTime(began + periods * each);  // whole periods, even when the most keys were reached before
  const int come = Fit(std::min<int64_t>(periods, most - user.Key));
  user.Key += come;
  AddTo(user.Show_Key, come);
  Changed();
  return user.Key >= most ? 0 : Fit(began + (periods + 1) * each - now);
}

int64_t GetKeyTime() {
  int64_t now = Vyx::Util::Utils::GetTimeStamp(), time = GetUserInfo().CurrencyKeyTime;
  if (time <= now + GameConfig::GetKeyRecoverTime()) return time;
  UserInfo_SetKeyTime(now);  // it is from when a clock was wrong: no key would come until then
  return now;
}
void SetKeyTime(int64_t time) {
  if (time > GetKeyTime()) UserInfo_SetKeyTime(time);
}
void UserInfo_SetKeyTime(int64_t time) {
  GetUserInfo().CurrencyKeyTime = time;
  GetUserInfo().Refresh();
}
void InitKeyTime() {
  if (GetUserInfo().CurrencyKeyTime) return;
  int64_t time = PlayerPrefsEncrypt::GetLong(kKeyTime);  // where older saves keep it, apart from the keys
  // Without a stored time the count starts now; from zero, a great many periods would be due at
  // once.
  UserInfo_SetKeyTime(time ? time : Vyx::Util::Utils::GetTimeStamp());
}

void TrustCount_Refresh() {
  GetUserInfo().KeyTrustCount = GameConfig::GetKeyTrustCount();
  GetUserInfo().Refresh();
}
bool TrustCount_Use(int count) {
  int16_t& trust = GetUserInfo().KeyTrustCount;
  if (trust < count) return false;
  trust = int16_t(trust - count);
  GetUserInfo().Refresh();
  return true;
}

// --- revives ---

int GetRebornCount() { return GetUserInfo().reborncount; }
void Modify_RebornCount(int amount) {
  int count = GetRebornCount();
  AddTo(count, amount);
  UserInfo_SetRebornCount(count);
}
void UserInfo_SetRebornCount(int value) {
  GetUserInfo().reborncount = value;
  GetUserInfo().Refresh();
}

void InitFreeRebornCount() {
  // Asks whether the entry exists, not whether it is zero, so a free revive that was used does not
  // come back at the next start.
  if (!Settings::Get().Has(kFreeReborn)) Settings::Get().SetInt(kFreeReborn, 1);
}
int GetFreeRebornCount() { return Settings::Get().GetInt(kFreeReborn); }
void Modify_FreeRebornCount(int amount) { Settings::Get().SetInt(kFreeReborn, GetFreeRebornCount() + amount); }

}  // namespace LocalSave
