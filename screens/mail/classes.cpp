#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/mail/gift_reward.h"
#include "screens/mail/red_bag.h"

void AddMailScreens(engine::Classes& classes) {
  classes.Add<GiftRewardUICtrl>();
  classes.Add<RedBagUICtrl>();
}
