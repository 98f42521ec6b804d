// The shop and its packs of gold.
#include "tables/shop.h"
#include "save/cards.h"
#include "save/exchange.h"
#include "save/user_info.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr const char* kSure = "BuyGoldSureUIPanel/offset/Panel/Button_Sure";

struct Shop : GameTest {
  Shop() {
    play.Frames(30);
    LocalSave::UserInfo_SetGold(0);
    LocalSave::UserInfo_SetDiamond(100);
  }
  static bool Open(WindowID id) { return WindowUI::IsWindowOpened(id); }
};

TEST_F(Shop, SellsGoldFromTheBarOnceForTwoPresses) {
  ASSERT_TRUE(play.Tap("Bar/Gold"));
  play.Frames(60);
  ASSERT_TRUE(Open(WindowID_ShopGold));
  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/mPage/Pack1/Button_Get"));
  play.Frames(30);
  EXPECT_TRUE(play.Tap("BuyGoldSureUIPanel/offset/Panel/Button_Refuse"));
  play.Frames(30);
  EXPECT_EQ(LocalSave::GetDiamond(), 100);

  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/mPage/Pack1/Button_Get"));
  play.Frames(30);
  EXPECT_TRUE(play.Tap(kSure));
  play.Tap(kSure);
  EXPECT_EQ(LocalSave::GetDiamond(), 20);
  EXPECT_EQ(LocalSave::GetGold(), LocalSave::PackOfGold(1).gold) << "before a coin has landed";
  play.Frames(200);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, LocalSave::GetGold());

  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/mPage/Pack0/Button_Get"));
  play.Frames(30);
  EXPECT_TRUE(play.Tap(kSure));
  EXPECT_EQ(LocalSave::GetDiamond(), 20) << "too few";
  play.Frames(60);
  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/Button_Close"));
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_ShopGold));
  EXPECT_TRUE(play.Tap("Bar/Gold")) << "the bar is the menu's again";
}

// Whoever has grown never pays more for the same gold.
TEST_F(Shop, AsksLessOfWhoHarvestsMore) {
  for (int64_t gold : {100, 700, 7400, 30000, 500000}) {
    int64_t last = gold / TableTool::LocalModelManager::Get().Shop_Gold().GetGold(1);
    auto& card = *LocalSave::GetCardByID(108);
    for (card.level = 0; card.level <= 60; ++card.level) {
      const int64_t price = LocalSave::PriceOfGold(gold)[0].count;
      EXPECT_LE(price, last + (card.level == 0)) << gold << " gold at level " << card.level;
      last = price;
    }
  }
}

}  // namespace
