/*
 * Weighs the hero's attributes into one number and remembers the last one with the player, so that
 * a change can be shown from old to new.
 */
#include "save/power.h"

#include "core/attribute_doors.h"
#include "core/screen_doors.h"
#include "save/local_save.h"

namespace LocalSave {

using core::Ask;

static int64_t CurrentPower() { return UpdatePower(*Ask<core::Attributes>().SelfAttributeShow()); }

int64_t UpdatePower(const core::AttributeSet& hero) {
  // Attack 150 and 600 HP come to 4 * 150 + 600 - 1200 = 0; the other attributes count on top of
  // that.
  int64_t power = 4 * hero.Value("AttackValue") + hero.Value("HPValue") - 1200;
  for (const char* name : {"MoveSpeed", "Att_Fire_Add", "Att_Poison_Add", "BodyHittedCount", "TrapDefCount"})
    power += 2 * hero.Value(name);
  for (const char* name : {"AttackSpeed", "CritRate", "CritValue", "Attack_Value", "Damage_Resistance",
                           "Att_Fire_AddPercent", "Att_Poison_AddPercent", "BodyHitted", "TrapDef", "BulletDef"})
    power += 10 * (hero.ValuePercent(name) / 100);
  for (const char* name : {"HitVampirePercent", "KillVampirePercent"}) power += 10 * (hero.ValueCount(name) / 100);
  return power;
}

void InitPower() { Player::Get().originalPower = int(CurrentPower()); }

void UpdateAttribute() {
  // A reference, so the last line stores the new power. InitPower has to run earlier, to give a
  // start to compare with.
  int& before = Player::Get().originalPower;
  int power = int(CurrentPower());
  if (power != before) Ask<core::Screens>().ShowPowerUpdate(before, power);
  before = power;
}

}  // namespace LocalSave
