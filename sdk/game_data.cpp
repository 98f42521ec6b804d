/*
 * Keeps numbers and texts by id and tells of their changes. Setters find or create the item, write
 * it and then call Changed; getters never create one.
 */
#include "sdk/game_data.h"

#include "core/text.h"
#include "engine/log.h"

void GameDataItem::Reset() {
  // A stored number equal to FLAG reads as 0. With FLAG 300, the value 5 stands as 305, and Reset
  // puts back 300.
  iVal_ = FLAG, fVal_ = FLAG;
  sVal.clear();
  for (GameDataItem& child : list) child.Reset();
}

GameDataItem* QGameDataManager::GetData(int dataId, bool autoAdd) {
  // Id 999 goes to the map that OnStartGame clears, 1000 to the one that stays.
  auto& items = dataId < FLAG_NOT_CLEAR_GAMEING ? Items_Gaming_ : Items_Full_;
  auto found = items.find(dataId);
  if (found == items.end() && autoAdd) found = items.emplace(dataId, New()).first;
  return found == items.end() ? nullptr : &found->second;
}

// Fills the gap up to `index`: index 2 in an empty list adds three items. The reference holds only
// until the list grows again.
GameDataItem& QGameDataManager::Child(int type, size_t index) {
  auto& list = Item(type).list;
  while (list.size() <= index) list.push_back(New());
  return list[index];
}

int QGameDataManager::getVali(int key) {
  auto* item = GetData(key, false);
  return item ? item->iVal() : 0;
}
float QGameDataManager::getValf(int key) {
  auto* item = GetData(key, false);
  return item ? item->fVal() : 0;
}
std::string QGameDataManager::getValstr(int key) {
  auto* item = GetData(key, false);
  return item ? item->sVal : "";
}

void QGameDataManager::addListener(int dataId, OnEvent listener) {
  QGameEventDispatcher::Instance().addListener(QGameDataChanedEvent::kTag, std::move(listener));
  listenerDataChanged_.insert(dataId);
}
void QGameDataManager::removeListener(int dataId, const OnEvent& listener) {
  QGameEventDispatcher::Instance().removeListener(QGameDataChanedEvent::kTag, listener);
  listenerDataChanged_.erase(dataId);
}

// The event carries the id alone, so listeners fetch the new value themselves; it is already
// written by now.
void QGameDataManager::Changed(int key) const {
  if (listenerDataChanged_.contains(key)) {
    QGameEventDispatcher::Instance().dispatcherEvent(nullptr, QGameDataChanedEvent(key));
  }
  if (printWhenChanged_.contains(key)) {
    engine::Log(engine::LogKind::Info, Vyx::Util::Utils::GetString(key, " 数据发生了变化！"));
  }
}
