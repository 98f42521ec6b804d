/*
 * Keeps one stored choice between two orders and sorts the bag by it. The button flips the choice,
 * renews its own label and then tells its owner, who can ask GetList for the new order. GetList
 * reads the choice afresh on each call and needs no instance.
 */
#include "screens/equip/bag_sort.h"

#include <algorithm>
#include <tuple>

#include "core/player_prefs.h"

using LocalSave::EquipRef;

namespace {

constexpr const char* kSetting = "charui_sort_local";
constexpr const char* kNames[] = {"EquipUI_Sort_Quality", "EquipUI_Sort_Position"};

bool ByPosition() { return PlayerPrefsEncrypt::GetInt(kSetting) == 1; }

}  // namespace

void CharSortCtrl::Created() {
  UpdateText();
  Button_Sort->onClick = engine::Bound(this, [this] {
    // Flips between 0 and 1. Any stored number but 1 counts as sorting by quality.
    PlayerPrefsEncrypt::SetInt(kSetting, !ByPosition());
    UpdateText();
    OnButtonClick();
  });
}

void CharSortCtrl::UpdateText() { Text_Sort->Set(kNames[ByPosition()]); }

std::vector<EquipRef> CharSortCtrl::GetList(TableTool::EquipType type) {
  struct Entry {
    std::tuple<int, int, int, int> key;
    EquipRef one;
  };
  const bool byPosition = ByPosition();
  std::vector<Entry> entries;
  for (EquipRef& one : LocalSave::GetProps(type, false)) {
    // Compared from left to right, smallest first. Quality is negated so that 5 comes before 3.
    // Position is 0 for all when sorting by quality, so it decides nothing then.
    std::tuple key{int(one->PropType()), byPosition ? one->Position() : 0, -one->Quality(), one->EquipID};
    entries.push_back({key, std::move(one)});
  }
  // Stable, so that things with equal keys keep the order in which GetProps gave them.
  std::ranges::stable_sort(entries, {}, &Entry::key);
  std::vector<EquipRef> list;
  list.reserve(entries.size());
  for (Entry& entry : entries) list.push_back(std::move(entry.one));
  return list;
}
