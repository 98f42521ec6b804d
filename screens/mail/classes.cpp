/*
 * Adds the component classes of the letter, gift and red bag screens to the given engine::Classes;
 * each class needs its own line.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/mail/gift_reward.h"
#include "screens/mail/letter.h"
#include "screens/mail/mail_list.h"
#include "screens/mail/red_bag.h"

void AddMailScreens(engine::Classes& classes) {
  classes.Add<GiftRewardUICtrl>();
  classes.Add<MailInfinity>();
  classes.Add<MailInfoUICtrl>();
  classes.Add<MailOneCtrl>();
  classes.Add<MailUICtrl>();
  classes.Add<RedBagUICtrl>();
}
