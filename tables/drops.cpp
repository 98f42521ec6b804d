/*
 * Draws random rewards from table rows and works on the lists that result. The texts of a row are
 * parsed once into weighted groups or fixed entries and kept; a draw then tests each group's
 * chance, picks an entry and draws its count. Boxes wrap such draws in a rule for the first time,
 * which is remembered in the stored preferences for each user. Runs of the wanted board change how
 * entries are picked and what bosses give. Two smaller models at the end handle the boxes reached
 * by level and the piles of gold.
 */
#include "tables/drops.h"

#include "core/chance.h"
#include "core/game_tools.h"
#include "core/player_prefs.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "engine/numbers.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/doors.h"
#include "tables/equipment.h"
#include "tables/registry.h"

namespace TableTool {
namespace {

using core::Ask, core::Reported;

constexpr int kGroups = 1, kFixed = 2;             // DropType
constexpr int kBattleGold = 2001;                  // as a currency of drop entries
constexpr int kWeaponsFrom = 32, kWeaponsTo = 36;  // the places of weapons in a box
constexpr int kMostRolls = 100;                    // for a first box; data may have nothing but weapons

// "2500" is one time in four. "50%" keeps the unit: 50 in ten thousand.
int Chance(std::string_view text) {
  if (auto number = engine::ParseNumber<int>(text)) return *number;
  if (text.find('%') == text.npos) return 0;
  return engine::ParseNumber<int>(text.substr(0, text.size() - 1), 0);
}

// The list must not be empty. Only its first drop counts, and the id is looked up whatever type
// the drop has.
bool BeginsWithWeapon(const Drops& list) {
  const Equip_equip* row = Tables().Equip_equip().GetBeanById(list[0].id);
  return row && row->Position == 1;
}

// The row of the player's chapter.
template <class Box>
Drops RollBox(LocalModel<Box>& boxes, const std::function<Drops(int drop)>& roll) {
  int chapter = Ask<Player>().Stage_GetStage();
  const Box* row = boxes.GetBeanById(chapter);
  // The roll is not reached from here, so a missing row does not use up the player's first time.
  if (!row) return Reported("Drop_DropModel_Extra", "there is no box for chapter {0}", chapter);
  return roll(row->SingleDrop);
}

}  // namespace

// --- entries ---

DropSaveOneData Drop_DropModel::GetDropOne(std::string_view text) {
  std::vector<int> numbers = ReadNumbers(text);
  // Three numbers mean a fixed count: the third serves as both ends of the range, and the weight
  // is 0. Five numbers give both ends and the weight themselves.
  if (numbers.size() == 3) return {numbers[0], numbers[1], numbers[2], numbers[2], 0};
  if (numbers.size() == 5) return {numbers[0], numbers[1], numbers[2], numbers[3], numbers[4]};
  return {};
}

int DropSaveOneData::RandomCount() const {
  if (PropType(type) != PropType::eCurrency || id != kBattleGold) return RandomUpTo(min, max);
  float factor = Tables().Drop_Drop().GetGoldDropPercent();
  // Both ends are scaled before the draw: 10 to 20 with a factor of 1.5 draws from 15 to 30.
  return RandomUpTo(engine::ToInt(factor * float(min)), engine::ToInt(factor * float(max)));
}

DropData Drop_DropModel::GetDropData(std::string_view text) {
  std::vector<int> numbers = ReadNumbers(text);
  // Numbers after the third are ignored here, while GetDropOne takes exactly three or five.
  if (numbers.size() < 3) return Reported("Drop_DropModel_Extra", "\"{0}\" is not: type, id, count", text);
  return {PropType(numbers[0]), numbers[1], numbers[2]};
}

Drops Drop_DropModel::GetDropDatas(const std::vector<std::string>& texts) {
  Drops list;
  for (const std::string& text : texts) list.push_back(GetDropData(text));
  return list;
}

// --- rolls ---

void Drop_DropModel::Group::Add(const std::vector<std::string>& texts) {
  // Keeps the group's weight equal to the sum over its entries, which GetRandomDrop uses as the
  // upper end of its draw.
  for (const std::string& text : texts) weight += entries.emplace_back(GetDropOne(text)).weight;
}

const Drop_DropModel::Row& Drop_DropModel::Parsed(int dropid) {
  auto [found, isNew] = parsed_.try_emplace(dropid);
  Row& parsed = found->second;
  // The table is read only when the id is new. An unknown id leaves its empty entry behind, so it
  // is not looked up again either.
  const Drop_Drop* row = isNew ? GetBeanById(dropid) : nullptr;
  if (!row) return parsed;
  parsed.type = row->DropType;
  if (parsed.type == kGroups) {
    const std::vector<std::string>* lists[] = {&row->Rand1, &row->Rand2, &row->Rand3, &row->Rand4, &row->Rand5};
    // Prob decides how many groups there are, five at most; a list of entries without a chance is
    // left out.
    for (size_t i = 0; i < row->Prob.size() && i < std::size(lists); ++i) {
      Group& group = parsed.groups.emplace_back();
      group.percent = Chance(row->Prob[i]);
      group.Add(*lists[i]);
    }
  } else if (parsed.type == kFixed) {
    parsed.fixed.Add(row->Fixed);
  }
  return parsed;
}

// Outside the wanted board's runs all entries are equally likely, but the draw for the weights is made all the same.
std::optional<DropData> Drop_DropModel::Group::GetRandomDrop() const {
  // Chances are in ten-thousandths: 2500 lets the draws 0 to 2499 through, and 0 lets none
  // through.
  if (GameLogic::Random(0, 10000) >= percent) return {};
  int64_t at = GameLogic::Random(int64_t(0), weight);
  const DropSaveOneData* picked = nullptr;
  if (GameLogic::Challenge()) {
    for (const DropSaveOneData& entry : entries) {
      // With weights 30 and 70, a draw of 45 passes the first entry, becomes 15 and falls into the
      // second. An entry of weight 0 is never picked here.
      if (at < entry.weight) {
        picked = &entry;
        break;
      }
      at -= entry.weight;
    }
  } else if (!entries.empty()) {
    picked = &entries[size_t(GameLogic::Random(0, int(entries.size())))];
  }
  if (!picked) return {};
  return DropData(PropType(picked->type), picked->id, picked->RandomCount());
}

Drops Drop_DropModel::FixedList(const Row& row) const {
  if (row.type != kFixed)
    return Reported("Drop_DropModel_Extra", "DropOneIDData.GetRandomDrop DropType:{0} is invalid!", row.type);
  Drops list;
  for (const DropSaveOneData& entry : row.fixed.entries)
    list.emplace_back(PropType(entry.type), entry.id, entry.RandomCount());
  return list;
}

Drops Drop_DropModel::GetDropList(int dropid, int time) {
  const Row& row = Parsed(dropid);
  // Fixed entries are given once, whatever time says; it only repeats the groups, each time with a
  // new draw for the chance.
  if (row.type != kGroups) return FixedList(row);
  Drops list;
  for (const Group& group : row.groups)
    for (int i = 0; i < time; ++i)
      if (auto drop = group.GetRandomDrop()) list.push_back(*drop);
  return list;
}

Drops Drop_DropModel::Modify_GetDropList(int dropid, int id) {
  const Row& row = Parsed(dropid);
  if (row.type != kGroups) return FixedList(row);
  bool boss = id >= kFirstBoss, wanted = boss && GameLogic::Challenge();
  Drops list;
  for (const Group& group : row.groups) {
    // Outside the wanted board a boss rolls each group twice. On the board it rolls once, and a
    // gift is drawn for each group as well.
    for (int i = 0; i < (boss && !wanted ? 2 : 1); ++i) {
      auto drop = group.GetRandomDrop();
      std::vector<core::GiftLists::Gift> gifts;
      if (wanted) gifts = Ask<core::GiftLists>().giftX();
      if (!gifts.empty()) {
        // Only the first four gifts can come up. One is given even when the group itself drops
        // nothing.
        const auto& gift = gifts[size_t(GameLogic::Random(0, std::min(4, int(gifts.size()))))];
        list.emplace_back(PropType::eEquip, gift.EquipID, gift.Count);
      }
      if (drop) list.push_back(*drop);
    }
  }
  return list;
}

Drops Drop_DropModel::GetGiftWeaponList(int dropid) {
  Drops list;
  for (const Group& group : Parsed(dropid).groups) {
    if (GameLogic::Random(0, 10000) >= group.percent || group.entries.empty()) continue;
    int size = int(group.entries.size());
    // Of 40 entries the places 32 to 35 can be drawn, of 34 only 32 and 33, and of 20 all from 0
    // to 19. Weights play no part.
    int from = size > kWeaponsFrom ? kWeaponsFrom : 0;  // a shorter group has no such places
    const DropSaveOneData& entry = group.entries[size_t(GameLogic::Random(from, std::min(size, kWeaponsTo)))];
    list.emplace_back(PropType(entry.type), entry.id, entry.RandomCount());
  }
  return list;
}

std::pair<int, int> Drop_DropModel::GetQualities(int dropid) {
  int lowest = 0, highest = 0;
  for (const Group& group : Parsed(dropid).groups) {
    for (const DropSaveOneData& entry : group.entries) {
      const Equip_equip* thing = Tables().Equip_equip().GetBeanById(entry.id);
      if (entry.type != int(PropType::eEquip) || !thing) continue;
      // 0 stands for nothing found yet, so the answer is {0, 0} when the groups hold no known
      // equipment. Fixed entries are not looked at.
      lowest = lowest ? std::min(lowest, thing->Quality) : thing->Quality;
      highest = std::max(highest, thing->Quality);
    }
  }
  return {lowest, highest};
}

float Drop_DropModel::GetGoldDropPercent() {
  auto& run = Ask<core::RunState>();
  if (!run.HasRooms()) return golddroppercent_ = 1;
  int room = run.GetCurrentRoomID();
  if (golddroproom_ < room) {
    golddroproom_ = room;
    golddroppercent_ = Tables().Stage_Level_stagechapter().GetGoldDropPercent(room);
  }
  return golddroppercent_;
}

// --- boxes ---

Drops Drop_DropModel::FirstBox(std::string_view name, const std::function<Drops()>& roll) {
  Drops list = roll();
  std::string key = Vyx::Util::Utils::FormatString("{0}_FirstGet_{1}", name, Ask<Player>().GetServerUserID());
  // An empty roll returns before the mark is set, so the first time is still open for a later box.
  if (list.empty() || PlayerPrefsEncrypt::HasKey(key)) return list;
  // Only the presence of the key matters, not its value.
  PlayerPrefsEncrypt::SetInt(key, 0);
  // Up to 99 further rolls replace the list while it begins with a weapon. The last one stands
  // even if it still does, and an empty roll replaces nothing.
  for (int rolls = 1; rolls < kMostRolls && BeginsWithWeapon(list); ++rolls)
    if (Drops next = roll(); !next.empty()) list = std::move(next);
  return list;
}

// The diamond boxes and the gift weapon share one first time, the card boxes another.
constexpr const char *kDiamondBox = "GetDiamondBox1", *kFicheBox = "GetFicheBox1";

Drops Drop_DropModel::GetDiamondBoxNormal(int time) {
  // Both lambdas refer to locals and parameters, which works because RollBox and FirstBox call
  // them before they return.
  return RollBox(Tables().Box_SilverNormalBox(),
                 [&](int drop) { return FirstBox(kDiamondBox, [&] { return GetDropList(drop, time); }); });
}
Drops Drop_DropModel::GetDiamondBoxLarge(int time) {
  return RollBox(Tables().Box_SilverBox(),
                 [&](int drop) { return FirstBox(kDiamondBox, [&] { return GetDropList(drop, time); }); });
}
Drops Drop_DropModel::GetGiftWeapon() {
  return RollBox(Tables().Box_SilverBox(),
                 [&](int drop) { return FirstBox(kDiamondBox, [&] { return GetGiftWeaponList(drop); }); });
}
Drops Drop_DropModel::GetFicheBoxNormal(int time) {
  return FirstBox(kFicheBox, [&] { return GetDropList(kFicheNormal, time); });
}
Drops Drop_DropModel::GetFicheBoxLarge(int time) {
  return FirstBox(kFicheBox, [&] { return GetDropList(kFicheLarge, time); });
}

// --- lists ---

int Drop_DropModel::Sum(const Drops& list, int currency) {
  // Adds in 64 bits, so that many large counts do not overflow before the conversion at the end.
  int64_t sum = 0;
  for (const DropData& drop : list)
    if (drop.type == PropType::eCurrency && drop.id == currency) sum += drop.count;
  return engine::ToInt(double(sum));
}

Drops Drop_DropModel::GetDropEquips(const Drops& list) {
  Drops equips;
  std::copy_if(list.begin(), list.end(), std::back_inserter(equips),
               [](const DropData& drop) { return drop.type == PropType::eEquip; });
  return equips;
}

void Drop_DropModel::GetDiamondBox_ExcuteOne(Drops& list, int singleid, int giftid) {
  // Single drops are appended as they come, even beside the same thing; only the gifts are merged.
  for (DropData& drop : GetDropList(singleid, 1)) list.push_back(std::move(drop));
  GetDiamondBox_ExcuteHave(list, GetDropList(giftid, 1));
}

void Drop_DropModel::GetDiamondBox_ExcuteHave(Drops& list, const Drops& gifts) {
  for (const DropData& gift : gifts) {
    // A gift of 3 raises an entry of 5 to 8. A thing that is new to the list is appended, so a
    // later gift of the same thing adds to it.
    auto same = std::find_if(list.begin(), list.end(), [&](const DropData& drop) { return drop.SameThing(gift); });
    if (same == list.end()) {
      list.push_back(gift);
    } else {
      same->count += gift.count;
    }
  }
}

void Drop_DropModel::RandomList(Drops& list) {
  Drops others;
  // Goes backwards so that erasing does not move the places still to be visited. Only equipment is
  // shuffled, and the rest follows in reverse order: gold, E1, gem, E2 becomes E1 and E2 in random
  // order, then gem, gold.
  for (size_t i = list.size(); i-- > 0;) {
    if (list[i].type == PropType::eEquip) continue;
    others.push_back(std::move(list[i]));
    list.erase(list.begin() + long(i));
  }
  GameTools::RandomSort(list);
  std::move(others.begin(), others.end(), std::back_inserter(list));
}

// --- the boxes along the road ---

void Box_ChapterBoxModel::Init() {
  while (GetBeanById(maxID_ + 1)) ++maxID_;
}

Drops Box_ChapterBoxModel::GetDrops(int id) const {
  const Box_ChapterBox* row = GetBeanById(id);
  if (!row) return Reported("Box_ChapterBoxModel_Extra", "GetDrops id[{0}] is invalid.", id);
  return Drop_DropModel::GetDropDatas(row->Reward);
}

int Box_ChapterBoxModel::GetNextLevel(int id) const {
  const Box_ChapterBox* row = GetBeanById(id);
  // For a missing row the largest int stands for a level that is not reached in play.
  return row ? row->Chapter : INT32_MAX;
}

// With boxes at levels 5, 10 and 15, layer 12 has reached two, and one already opened leaves 1.
// The walk stops at the first level not reached, so the levels must rise with the ids.
int Box_ChapterBoxModel::GetOpenCount(int currentlayer, int openedcount) const {
  if (!maxID_ || currentlayer < GetNextLevel(1)) return 0;
  int reached = 1;
  while (reached < maxID_ && currentlayer >= GetNextLevel(reached + 1)) ++reached;
  return reached - openedcount;
}

std::vector<const Box_ChapterBox*> Box_ChapterBoxModel::GetCurrentList() const {
  std::vector<const Box_ChapterBox*> list;
  // Begins at 0, below the first id that GetOpenCount looks at, so a row 0 is listed if the table
  // has one.
  for (int id = 0; id <= maxID_; ++id)
    if (const Box_ChapterBox* row = GetBeanById(id)) list.push_back(row);
  return list;
}

// --- gold ---

std::vector<int> Drop_GoldModel::GetDropList(int dropid) {
  auto found = piles_.find(dropid);
  // An unknown id is kept as empty piles, so the table is asked once while each call still reports
  // it.
  if (found == piles_.end()) {
    const Drop_Gold* row = GetBeanById(dropid);
    found = piles_.emplace(dropid, row ? Piles(row->GoldDropLevel) : Piles()).first;
  }
  if (found->second.IsEmpty()) return Reported("Drop_GoldModel_Extra", "there is no gold drop {0}", dropid);
  return found->second.Draw();
}

}  // namespace TableTool
