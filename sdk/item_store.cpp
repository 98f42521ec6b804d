/*
 * Keeps the publisher's items in a map by id, built from the "items" config and overlaid with the
 * counts and levels that QPlayerUtils has stored. LoadConfig has to run first, since the other
 * methods find nothing in an empty map. A change decodes the number, encodes the new one into the
 * item and calls Save; the changing and upgrading methods then send an event.
 */
#include "sdk/item_store.h"

#include "core/text.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "sdk/config_file.h"
#include "sdk/event_dispatcher.h"
#include "sdk/player_utils.h"
#include "sdk/scramble.h"

using engine::Log, engine::LogKind;
using Vyx::Util::Utils::GetString;

// Adds as doubles, which hold the sum of two ints exactly, so the addition itself cannot overflow.
static int Sum(int a, int b) { return engine::ToInt(double(a) + b); }
static int NumberIn(const std::string& scrambled) { return engine::ParseNumber(sdk::Decode(scrambled), 0); }

// --- an item ---

int QItem::Count() const {
  // An item that went through neither Init nor SetCount is logged here, and the read still goes
  // on.
  if (CountStr.empty()) Log(LogKind::Error, GetString("item of : ", name, "_and id is_", itemId, " cout str is null"));
  return NumberIn(CountStr);
}
int QItem::Level() const { return NumberIn(LevelStr); }
void QItem::SetCount(int count) { CountStr = sdk::Encode(engine::ToText(count)); }
void QItem::SetLevel(int level) { LevelStr = sdk::Encode(engine::ToText(level)); }

// The fallbacks are encoded because both fields hold scrambled text: an item with nothing stored
// starts with count 0 and level 1.
void QItem::Init() {
  CountStr = QPlayerUtils::GetString(GetString(KEY_COUNT, itemId), sdk::Encode("0"));
  LevelStr = QPlayerUtils::GetString(GetString(KEY_LEVEL, itemId), sdk::Encode("1"));
}
// QPlayerUtils scrambles these texts once more and its GetString takes off just that layer, so
// Init gets them back still scrambled once.
void QItem::Save() const {
  QPlayerUtils::Save(GetString(KEY_COUNT, itemId), CountStr);
  QPlayerUtils::Save(GetString(KEY_LEVEL, itemId), LevelStr);
}

// --- all of them ---

void QItemManager::LoadConfig() {
  std::vector<QItem> items;
  std::vector<std::string> problems;
  ReadJson(QFileUtil::loadConfig("items"), items, &problems);
  for (const std::string& problem : problems) Log(LogKind::Error, "items 解析出错 : " + problem);
  for (QItem& item : items) {
    item.Init();
    int id = item.itemId;
    // A repeated id is only a warning: the later entry replaces the earlier one.
    if (itemMaps_.contains(id)) Log(LogKind::Warning, GetString("存在相同的物品信息 :", id));
    itemMaps_.insert_or_assign(id, std::move(item));
  }
}

// Points into the map, whose nodes stay put when others are added. Changes made through the
// pointer last only after Save.
QItem* QItemManager::GetItem(int itemId) {
  auto found = itemMaps_.find(itemId);
  return found == itemMaps_.end() ? nullptr : &found->second;
}

std::vector<QItem*> QItemManager::getItemsByTag(std::string_view tag) {
  std::vector<QItem*> found;
  for (auto& [id, item] : itemMaps_) {
    if (item.tag == tag) found.push_back(&item);
  }
  return found;
}

// The copy is not in the map but keeps the itemId, so calling Save on it would overwrite the
// stored numbers of the real item.
std::optional<QItem> QItemManager::CloneItem(int itemId, int count, int level) {
  QItem* item = GetItem(itemId);
  if (!item) return {};
  QItem clone = *item;
  if (count >= 0) clone.SetCount(count);
  if (level >= 0) clone.SetLevel(level);
  return clone;
}

bool QItemManager::DealChangeItem(int itemId, int nums, const LogData* logData) {
  QItem* item = GetItem(itemId);
  if (!item) return Log(LogKind::Error, GetString("没有找到 ", itemId, " 的物品信息")), false;
  int count = item->Count();
  // Summed in 64 bits: a count of 5 with nums -7 gives -2 and is refused before anything changes.
  if (nums < 0 && int64_t(count) + nums < 0) return false;
  item->SetCount(Sum(count, nums));
  item->Save();
  // Sent after Save, so that listeners who read the item find the new count; the event carries the
  // change, not the total.
  QGameEventDispatcher::Instance().dispatcherEvent(nullptr, QItemCountChangeEvent(itemId, nums, logData));
  return true;
}

bool QItemManager::UseItem(int itemId, int num, const LogData* logData) {
  if ((itemId == Constants::COIN || itemId == Constants::DIAMOND) && !logData) {
    Log(LogKind::Error, "金币/钻石的消耗需要附加物品消耗原因");
  }
  // A missing reason above is only logged. A num of 3 becomes a change of -3, negated as a double
  // because the lowest int has no positive counterpart.
  return DealChangeItem(itemId, engine::ToInt(-double(num)), logData);
}

void QItemManager::UpgradeItem(int itemId, int upgradeLevel) {
  QItem* item = GetItem(itemId);
  if (!item) return;
  item->SetLevel(Sum(item->Level(), upgradeLevel));
  item->Save();
  QGameEventDispatcher::Instance().dispatcherEvent(nullptr, QItemUpgradeEvent(itemId));
}
void QItemManager::UpgradeItemTo(int itemId, int levelTo) {
  // Passes on the difference, so that storing and the event stay in UpgradeItem: from level 3 to 7
  // it adds 4.
  if (QItem* item = GetItem(itemId)) UpgradeItem(itemId, engine::ToInt(double(levelTo) - item->Level()));
}

void QItemManager::SynchronizeItem(int itemId, int count, int level) {
  QItem* item = GetItem(itemId);
  if (!item) return;
  item->SetCount(count);
  item->SetLevel(level);
  item->Save();
}

std::string QItemManager::GetItemDataString() const {
  std::string all;
  for (auto& [id, item] : itemMaps_) {
    if (int count = item.Count(); count > 0) all += GetString(id, "_", count, "_", item.Level(), ",");
  }
  return all;
}

static std::string JsonKey(int itemId) { return GetString("item_json_", itemId); }
void QItemManager::SaveItemJsonData(int itemId, std::string_view json) { QPlayerUtils::Save(JsonKey(itemId), json); }
std::string QItemManager::GetItemJsonData(int itemId, std::string_view fallback) const {
  return QPlayerUtils::GetString(JsonKey(itemId), fallback);
}
