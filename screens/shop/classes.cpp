#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/shop/gold_buy.h"
#include "screens/shop/key_buy.h"
#include "screens/shop/video_offer.h"

void AddShopScreens(engine::Classes& classes) {
  classes.Add<CoinTableCtrl>();
  classes.Add<GoldBuyActiveUICtrl>();
  classes.Add<GoldBuyUICtrl>();
  classes.Add<KeyBuyUICtrl>();
  classes.Add<VideoOfferCtrl>();
}
