// Of a hero that plays by itself: the first time that it stands and sees an enemy, it turns there and shoots. All that
// comes later is its behaviour's.
#pragma once

#include "battle/attack_control.h"

class AIHeroAttackControl : public AttackControl {
 public:
  void UpdateProgress() override;

 private:
  enum { Waits, Pressed, Done } attackState = Waits;
};
