// The first publisher's own small item store: what gift codes of its services fill. The game keeps its items elsewhere.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons.h"
#include "sdk/sdk_types.h"

// The publisher's numbers of the two currencies.
namespace Constants {
inline constexpr int COIN = 2, DIAMOND = 1;
}

struct QItem {
  static constexpr std::string_view KEY_COUNT = "itemNum", KEY_LEVEL = "itemLevel";

  int itemId = 0;
  std::string name, description, spriteName;
  std::string tag;                 // its group
  std::string CountStr, LevelStr;  // scrambled, as they are stored

  int Count() const;
  int Level() const;
  void SetCount(int count);
  void SetLevel(int level);

  void Init();  // takes over what is stored
  void Save() const;

  template <class C>
  void Columns(C& c) {
    c("id", itemId)("name", name)("description", description)("spriteName", spriteName)("tag", tag);
  }
};

class QItemManager : public CInstance<QItemManager> {
 public:
  void LoadConfig();

  QItem* GetItem(int itemId);
  std::vector<QItem*> getItemsByTag(std::string_view tag);
  const std::map<int, QItem>& getItems() const { return itemMaps_; }
  // Another one of the kind; a negative count or level is that of the item. None for an unknown id.
  std::optional<QItem> CloneItem(int itemId, int count, int level);

  // These are stored and tell the listeners (sdk/event_dispatcher.h). False when there is no such item, or too few of
  // it.
  bool DealChangeItem(int itemId, int nums, const LogData* logData = nullptr);
  bool AddItem(int itemId, int num) { return DealChangeItem(itemId, num); }
  bool UseItem(int itemId, int num, const LogData* logData = nullptr);
  void UpgradeItem(int itemId, int upgradeLevel);
  void UpgradeItemTo(int itemId, int levelTo);
  void SynchronizeItem(int itemId, int count, int level);  // tells nobody

  std::string GetItemDataString() const;  // "1_20_1,7_1_3,": id, count and level of all that the player has

  // Whatever else is to be kept of an item.
  void SaveItemJsonData(int itemId, std::string_view json);
  std::string GetItemJsonData(int itemId, std::string_view fallback = {}) const;

 private:
  std::map<int, QItem> itemMaps_;
};
