/*
 * Fills a section with scroll rewards and counts down the time beside them. OnInit numbers the
 * items below the section, and that number picks both the hours in an item's title and its diamond
 * price.
 */
#include "screens/shop/equip_exp.h"

#include <algorithm>
#include <utility>

#include "core/chance.h"
#include "core/game_time.h"
#include "engine/clock.h"
#include "tables/registry.h"
#include "tables/shop.h"
#include "ui/ui_resource_creator.h"

void ShopItemEquipExp::Init(int index) {
  // The index must stay within 0 to 2, and the section counts up without a limit.
  constexpr int kHours[] = {4, 8, 16};
  auto& tables = Tables();
  if (!mEquipItem_) mEquipItem_ = UIResourceCreator::Get<EquipOneCtrl>(UIResourceCreator::kEquip, itemparent.get());
  const int scroll = tables.Equip_equip().RandomEquipExp();
  mEquipItem_->Init(
      std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(scroll, GameLogic::Random(5, 15))));
  Text_Title->Set("shopui_equipexp_reward", kHours[index]);
  mGoldCtrl->SetCurrencyType(TableTool::Diamond);
  mGoldCtrl->SetValue(float(tables.Shop_Shop().get_buy_gold_diamond(index)));
}

void ShopOneEquipExp::OnInit() {
  m_flasttime_ = float(GameLogic::Random(500, 5000));
  int index = 0;
  for (auto* item : GetObject().GetAllBelow<ShopItemEquipExp>()) item->Init(index++);
}
void ShopOneEquipExp::FrameStep() {
  m_flasttime_ = std::max(m_flasttime_ - engine::Clock::Get().Delta(), 0.f);
  const int left = int(m_flasttime_);
  // Writes the label when the whole second changes: 61.9 and 61.2 both count as 61. The -1 at the
  // start forces the first write.
  if (std::exchange(shown_, left) != left) {
    Text_Content->Set("shopui_equipexp_buy_once", Vyx::Util::Utils::GetSecond3String(left));
  }
}
