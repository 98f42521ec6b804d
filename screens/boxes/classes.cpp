/*
 * Adds the component classes of these screens to the given list, one Add for each, sorted by name.
 * Add takes the type itself, so its header has to be included above. Proxies are no components and
 * have no entry here.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/boxes/box_choose.h"
#include "screens/boxes/box_offer.h"
#include "screens/boxes/box_result.h"
#include "screens/boxes/chest_button.h"
#include "screens/boxes/chest_list.h"
#include "screens/boxes/one_reward.h"

void AddBoxesScreens(engine::Classes& classes) {
  classes.Add<BoxChooseButtonCtrl>();
  classes.Add<BoxChooseUICtrl>();
  classes.Add<BoxOfferCtrl>();
  classes.Add<BoxOpenBoxAniCtrl>();
  classes.Add<BoxOpenBoxCtrl>();
  classes.Add<BoxOpenOneCtrl>();
  classes.Add<BoxOpenOneCurrencyCtrl>();
  classes.Add<BoxOpenOneEquipCtrl>();
  classes.Add<BoxOpenOneUICtrl>();
  classes.Add<BoxOpenScrollCtrl>();
  classes.Add<BoxOpenUICtrl>();
  classes.Add<BoxRedAniCtrl>();
  classes.Add<BoxResultOne>();
  classes.Add<BoxResultUICtrl>();
}
