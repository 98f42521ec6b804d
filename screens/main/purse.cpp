#include "screens/main/purse.h"

#include <algorithm>

#include "core/layout_size.h"
#include "screens/main/currency_fly.h"
#include "screens/main/level_up_window.h"
#include "screens/shop/key_buy.h"
#include "ui/window_ui.h"

using engine::Vec3;
using TableTool::DropData, TableTool::Drops, TableTool::PropType;

namespace {

bool Is(const DropData& one, TableTool::CurrencyType type) { return one.type == PropType::eCurrency && one.id == type; }

ETips TipFor(const DropData& missing) {
  if (Is(missing, TableTool::Gold)) return ETips::Tips_GoldNotEnough;
  if (Is(missing, TableTool::Diamond)) return ETips::Tips_DiamondNotEnough;
  if (Is(missing, TableTool::Key)) return ETips::Tips_KeyNotEnough;
  return ETips::Tips_EquipMaterialNotEnough;
}

// Their windows come one after the other.
void ShowLevels(std::vector<LocalSave::NewLevel> levels) {
  if (levels.empty()) return;
  LocalSave::NewLevel next = levels.front();
  levels.erase(levels.begin());
  auto rest = [levels = std::move(levels)] { ShowLevels(levels); };
  if (!WindowUI::Show<LevelUpProxy>(WindowID_LevelUp, {std::move(next), rest})) rest();
}

}  // namespace

void Afford(const Drops& price, engine::Callback<void()> then) {
  const Drops missing = LocalSave::Missing(price);
  if (missing.empty()) return then();
  // What can't be had here decides: nobody buys gold for something that stays out of reach.
  auto lacking = [&](auto what) { return std::ranges::find_if(missing, what); };
  auto isKey = [](auto& one) { return Is(one, TableTool::Key); };
  auto never = lacking([&](auto& one) { return !Is(one, TableTool::Gold) && !isKey(one); });
  if (never != missing.end()) return TipsUIManager::Get().Show(TipFor(*never));
  auto again = [price, then] { Afford(price, then); };
  if (auto keys = lacking(isKey); keys != missing.end()) {
    if (KeyBuyUICtrl::Open(keys->count + LocalSave::GetKey(), again)) return;
    return TipsUIManager::Get().Show(ETips::Tips_KeyNotEnough);
  }
  if (!WindowUI::CanShow(WindowID_GoldBuy)) return TipsUIManager::Get().Show(ETips::Tips_GoldNotEnough);
  WindowUI::ShowGoldBuy(missing[0].count, [again](int) { again(); });
}

void Buy(const Drops& price, engine::Callback<void()> then) {
  Afford(price, [price, then] {
    if (then && LocalSave::Pay(price)) then();  // nothing is paid for who has gone meanwhile
  });
}

void ShowGot(const LocalSave::Got& got, Vec3 from) {
  Drops shown;
  bool things = false;
  for (const DropData& one : got.list) {
    if (Is(one, TableTool::LevelExp)) continue;
    if (one.can_fly()) CurrencyFlyCtrl::PlayGet(TableTool::CurrencyType(one.id), one.count, from);
    things |= !one.can_fly();
    shown.push_back(one);
  }
  if (got.keys > 0) CurrencyFlyCtrl::PlayGet(TableTool::Key, got.keys, from);
  ShowLevels(got.levels);
  // It covers what flies, and so it names that as well. A video may end after its player has begun a run: nothing is to
  // cover that.
  if (things && !WindowUI::Gaming()) WindowUI::ShowRewardSimple(std::move(shown));
}
void ShowGot(const LocalSave::Got& got) {
  ShowGot(got, Vec3{float(GameLogic::Width) / 2, float(GameLogic::Height()) / 2, 0});
}
