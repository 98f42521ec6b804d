/*
 * Holds the player's cards, the draws that raise their levels and the price that follows the
 * number of draws. A draw goes in steps: Card_GetRandomOnly picks a card, Card_ReceiveCard counts
 * the draw and raises the card, and GetCardSucceed moves the drop chain on and updates the
 * attributes. Card_GetRandom joins the first two only, so the chain stays on its row until
 * GetCardSucceed is called. Cards, price and chain all live in Data().
 */
#include "save/cards.h"

#include "core/chance.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "engine/numbers.h"
#include "net/equipment_item.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/registry.h"
#include "tables/skills.h"

namespace LocalSave {
namespace {

using core::Ask, core::Reported;
using TableTool::DropData;
using Vyx::Util::Utils::FormatString;

constexpr int kFirstCard = 101;  // rows below are no cards
constexpr int kMostRolls = 100;

CardData& Cards() { return Data().mCardData; }
FakeCardCost& Cost() { return Data().mFakeCardCost; }

// The pointers lead into the map itself, so they hold only until Card_Set clears it.
template <class F>
std::vector<CardOne*> Where(F&& fits) {
  std::vector<CardOne*> found;
  for (auto& [id, card] : GetCards())
    if (fits(card)) found.push_back(&card);
  return found;
}

// Who draws on past the last price pays that one.
const TableTool::Skill_slotoutcost& Price() {
  auto& rows = Tables().Skill_slotoutcost();
  if (auto* row = rows.GetBeanById(Cost().fakerid)) return *row;
  // Static, because a reference to it is returned when the table has no rows.
  static const TableTool::Skill_slotoutcost none;
  return rows.GetAllBeans().empty() ? none : rows.GetAllBeans().back();
}

// Of two lists that belong together one may be too short.
template <class T>
T At(const std::vector<T>* list, int index) {
  return list && index >= 0 && size_t(index) < list->size() ? (*list)[size_t(index)] : T();
}

}  // namespace

// --- a card ---

const TableTool::Skill_slotout* CardOne::data() const { return Tables().Skill_slotout().GetBeanById(CardID); }
bool CardOne::IsMaxLevel() const {
  auto* row = data();
  // A card without a table row counts as full, which keeps it out of the draws.
  return !row || level >= row->LevelLimit;
}

std::string CardOne::GetTypeName(int index) const {
  auto* row = data();
  auto good = TableTool::Goods_goods::GetGoodData(At(row ? &row->BaseAttributes : nullptr, index));
  return Ask<core::Texts>().GetLanguageByTID("Up_" + good.goodType);
}

std::string CardOne::GetAttribute(int index, int addlevel) const {
  auto* row = data();
  auto good = TableTool::Goods_goods::GetGoodData(At(row ? &row->BaseAttributes : nullptr, index));
  float growth = At(row ? &row->AddAttributes : nullptr, index);
  int64_t value = good.value;
  // Level 1 shows the base value alone; each level above it adds one growth, made whole before it
  // is multiplied. Percentages are counted in hundredths: a base of 500 with a growth of 1.5 gives
  // 500 + 150 * 2 = 800 at level 3, shown as 8 percent.
  if (addlevel > 0) value += engine::ToLong(good.percent ? growth * 100 : growth) * (addlevel - 1);
  return good.percent ? FormatString("{0}%", float(value) / 100) : std::to_string(value);
}

// A number that ends in "f" is given in thousandths: "1500f" becomes 1.5. Other text comes back as
// it is.
std::string CardOne::GetValue(const std::string& text) {
  if (!text.ends_with('f')) return text;
  int thousandths = engine::ParseNumber<int>(std::string_view(text).substr(0, text.size() - 1), 0);
  return FormatString("{0}", float(thousandths) / 1000);
}

std::string CardOne::ToString() const { return FormatString("ID:{0}", CardID); }

// --- all of them ---

void CardData::Init() {
  // A filled map is left alone, so a second call costs no levels.
  if (!mList.empty()) return;
  for (auto& row : Tables().Skill_slotout().GetAllBeans())
    if (row.GroupID >= kFirstCard) mList[row.GroupID].CardID = row.GroupID;
  Refresh();
}

int CardData::GetIndex(const CardOne& card) const {
  auto found = mList.find(card.CardID);
  if (found == mList.end()) return Reported("LocalSave_Card", "CardData.GetIndex {0} is dont have!", card.CardID);
  return int(std::distance(mList.begin(), found));
}

std::map<int, CardOne>& GetCards() { return Cards().mList; }
std::vector<CardOne*> GetCardsList() {
  return Where([](auto&) { return true; });
}
std::vector<CardOne*> GetWearCards() {
  return Where([](auto& card) { return card.Unlock(); });
}
CardOne* GetCardByID(int id) {
  auto found = GetCards().find(id);
  return found == GetCards().end() ? nullptr : &found->second;
}
int GetCardsCount() { return int(GetCards().size()); }
bool Card_Have(int id) {
  CardOne* card = GetCardByID(id);
  return card && card->Unlock();
}
bool GetNoCard() { return GetWearCards().empty(); }
bool GetCardMaxLevel(int id) {
  CardOne* card = GetCardByID(id);
  return !card || card->IsMaxLevel();
}
bool Card_GetAllMax() {
  return Where([](auto& card) { return !card.IsMaxLevel(); }).empty();
}

CardOne& AddCard(int id, int count) {
  // An entry that exists keeps its count; one made here starts at level 0, and the next line
  // brings it to 1. The level limit is not checked here but when the card is picked.
  auto [found, isNew] = GetCards().try_emplace(id, CardOne{id, 0, count});
  AddTo(found->second.level, 1);
  // Equal to 1, not at least 1: the harvest is unlocked on the first copy and not again on later
  // ones.
  if (id == Card_GetHarvestID() && found->second.level == 1) mHarvest().Unlock();
  Cards().Refresh();
  CardUpdateEvent()();
  return found->second;
}
engine::CallbackList<void()>& CardUpdateEvent() { return Player::Get().cardUpdateEvent; }

// --- draws ---

void FakeCardCost::InitCount(int draws) {
  count = draws;
  // The price row is one ahead of the draws made: after 0 draws it is row 1.
  fakerid = draws;
  AddTo(fakerid, 1);
  Refresh();
  Ask<core::Screens>().SendNotification(NotifyConst::MainUI::CardRedCountUpdate);
}
void FakeCardCost::AddCount() {
  AddTo(count, 1);
  Ask<Analytics>().doSendPageLog(0, "游戏外", "playerTalent_button", "1");
  // The new count is compared with the row still in force. With a LowerLimit of 3, the first and
  // second draw leave the price row as it is and the third moves it on.
  if (count >= Price().LowerLimit) AddTo(fakerid, 1);
  Refresh();
}

int Card_GetRandomGold() { return Price().CoinCost; }
int Card_GetNeedLevel() { return Price().NeedLevel; }
int Card_GetRandomCount() { return Cost().count; }

// The chain may stand on a row whose cards are all at their highest level: then any other card comes.
std::optional<DropData> Card_GetRandomOnly() {
  DropCard& chain = Data().mDropCard;
  auto* row = chain.At(DropCard::kFirst);
  for (int rolls = 0; row && rolls < kMostRolls; ++rolls) {
    TableTool::Drops list = Tables().Drop_Drop().GetDropList(row->DropID, 1);
    if (list.empty()) {
      Reported("LocalSave_BoxDrop", "Drop_Drop[{0}] get null.", row->DropID);
      break;
    }
    // Full cards are rolled again, and so are ids that are not in the map, since GetCardMaxLevel
    // answers true for them. The limit on rolls ends the loop when the row has nothing else to
    // offer.
    if (!GetCardMaxLevel(list[0].id)) return list[0];
  }
  auto open = Where([](auto& card) { return !card.IsMaxLevel(); });
  // Every card is full: the caller gets nothing and must not count a draw.
  if (open.empty()) return {};
  return DropData(TableTool::PropType::eCard, open[size_t(GameLogic::Random(0, int(open.size())))]->CardID, 1);
}

CardOne& Card_ReceiveCard(const DropData& drop) {
  Cost().AddCount();
  return AddCard(drop.id, drop.count);
}
CardOne* Card_GetRandom() {
  auto drop = Card_GetRandomOnly();
  return drop ? &Card_ReceiveCard(*drop) : nullptr;
}

void GetCardSucceed() {
  DropCard& chain = Data().mDropCard;
  if (auto* row = chain.At(DropCard::kFirst)) chain.Advance(*row);
  UpdateAttribute();
}

// --- the game server ---

void Card_Set(std::span<const GameProtocol::CEquipmentItem> items) {
  // Init does nothing on a filled map, so it has to be emptied first. Cards that the server does
  // not name are then back at their starting state.
  GetCards().clear();
  Cards().Init();
  for (auto& item : items)
    if (CardOne* card = GetCardByID(int(item.m_nEquipID))) card->level = engine::ToInt(item.m_nLevel);
}
void DropCard_Init(int draws) { Data().mDropCard.Restart(DropCard::kFirst, draws); }

// --- the harvest ---

int Card_GetHarvestLevel() {
  CardOne* card = GetCardByID(Card_GetHarvestID());
  return card ? card->level : 0;
}
bool Card_GetHarvestAvailable() { return Card_Have(Card_GetHarvestID()); }
int Card_GetHarvestGold() {
  // The table is keyed by the card's level; a level without a row, or a missing card whose level
  // has none, brings 0 gold.
  auto* row = Tables().Drop_harvest().GetBeanById(Card_GetHarvestLevel());
  return row ? row->GoldDrop : 0;
}

}  // namespace LocalSave
