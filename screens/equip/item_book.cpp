/*
 * Shows the book page of a piece: its sheet as the book tells it, and below that a row for each
 * way of getting it. Without a piece nothing is sized or written.
 */
#include "screens/equip/item_book.h"

#include "engine/numbers.h"
#include "media/language_manager.h"
#include "screens/equip/ways.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "ui/rows.h"

void EquipBookInfoUICtrl::OnOpen() {
  constexpr float kHeight = 1010, kWays = 304;
  const auto* given = Arguments<EquipInfoModuleProxy>();
  Take(given ? given->one : nullptr);
  if (equip_) SetHeight(kHeight, kWays);
}

void EquipBookInfoUICtrl::OnLanguageChange() {
  if (!equip_) return;
  ShowItem(ItemView::Book);
  int quality = equip_->Quality();
  // Qualities up to 6 look up their own row; a higher one, such as 7, uses row 0. If the table has
  // no such row, the list of ways is empty.
  const auto* row = Tables().Equip_AcquireIntro().GetBeanById(quality <= 6 ? quality : 0);
  const std::vector<int> ways = row ? row->Way : std::vector<int>();
  FillRows<BookAcquireButton>(*equipGetPrefab, ways.size(), [&](size_t i, BookAcquireButton& way) {
    way.Init(i, LanguageManager::Get().GetLanguageByTID("Text_GetEquipWay" + engine::ToText(ways[i])),
             EquipWay(ways[i]));
  });
}
