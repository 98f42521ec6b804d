/*
 * Opens the purchase window for rows of the mystic shop and checks that its callback fires once
 * for a purchase and not at all otherwise. One cell is filled with each row in turn and handed to
 * the window together with the callback. Rows with an odd ID are bought, the others are closed.
 */
#include "screens/events/equip_buy_info.h"

#include "engine/random.h"
#include "tables/registry.h"
#include "tests/screens/run.h"
#include "ui/ui_resource_creator.h"

using namespace engine;

namespace {

struct EquipBuyTest : RunTest {};

TEST_F(EquipBuyTest, APieceIsBoughtOnceAndOnlyFromItsWindow) {
  auto* cell = UIResourceCreator::Get<BlackItemOnectrl>(UIResourceCreator::kBlackShopOne);
  int bought = 0;
  for (const auto& row : Tables().Shop_MysticShop().GetAllBeans()) {
    ASSERT_TRUE(cell->Init(0, row));
    WindowUI::Show<EquipBuyInfoProxy>(WindowID_EquipBuyInfo,
                                      {cell, [&](BlackItemOnectrl& one) { bought += &one == cell; }});
    play.Frames(20);
    auto* window = Scene::Get().FindComponent<EquipBuyInfoUICtrl>();
    EXPECT_FALSE(window->Text_Title->GetText().empty()) << row.ID;
    EXPECT_TRUE(play.Tap(row.ID % 2 ? "Panel/Button_Buy" : "EquipBuyInfoUIPanel/offset/Panel/Button_Close"));
    // A second touch in the same frame, after the window was bought from or closed, must add
    // nothing.
    play.Tap("Panel/Button_Buy");
    EXPECT_FALSE(Open(WindowID_EquipBuyInfo));
    // Taking the count also sets it back to zero for the next row: an odd ID must have left 1, an
    // even one 0.
    EXPECT_EQ(std::exchange(bought, 0), row.ID % 2);
    play.Frames(12);
    if (row.ID > 4) break;
  }
}

}  // namespace
