#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/mail/gift_reward.h"

void AddMailScreens(engine::Classes& classes) { classes.Add<GiftRewardUICtrl>(); }
