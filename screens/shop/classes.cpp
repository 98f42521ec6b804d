/*
 * Hands the shop's component classes to the engine's Classes, one Add per type: windows, page
 * sections and the small parts they hold. A class is named here by its type alone, so its header
 * must be included above for the call to compile.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/shop/box_item.h"
#include "screens/shop/equip_exp.h"
#include "screens/shop/gold_buy.h"
#include "screens/shop/gold_packs.h"
#include "screens/shop/key_buy.h"
#include "screens/shop/shop_one.h"
#include "screens/shop/shop_page.h"
#include "screens/shop/video_offer.h"

void AddShopScreens(engine::Classes& classes) {
  classes.Add<BuyGoldSureUICtrl>();
  classes.Add<CoinTableCtrl>();
  classes.Add<GoldBuyActiveUICtrl>();
  classes.Add<GoldBuyUICtrl>();
  classes.Add<KeyBuyUICtrl>();
  classes.Add<ShopAdFree>();
  classes.Add<ShopGoldUICtrl>();
  classes.Add<ShopItemBoxCtrl>();
  classes.Add<ShopItemEquipExp>();
  classes.Add<ShopItemGold>();
  classes.Add<ShopOneBoxes>();
  classes.Add<ShopOneEquipExp>();
  classes.Add<ShopOneGold>();
  classes.Add<ShopUICtrl>();
  classes.Add<ShopUI_Discount_StarCtrl>();
  classes.Add<VideoOfferCtrl>();
}
