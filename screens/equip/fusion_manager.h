// Fusions that a video pays for. Stands in the start scene with its numbers; each start of the game begins with them.
#pragma once

#include "core/single.h"
#include "save/refill.h"

class EquipCombineManager : public core::Single<EquipCombineManager> {
 public:
  int adCombineMax = 3, currentAdCombine = 1;
  int AdCombineCollTime = 300;  // seconds until the first one comes back

  int Left() { return allowance_.Left(Rule()); }
  int Wait() { return allowance_.Wait(Rule()); }
  void Use() { allowance_.Use(Rule()); }

  void Created() override { Single::Created(), allowance_.left = currentAdCombine; }
  void Fields(engine::Fields& f) { f(FIELDS(adCombineMax, currentAdCombine, AdCombineCollTime)); }

 private:
  LocalSave::Refill::Rule Rule() const { return {.most = adCombineMax, .seconds = 300, .first = AdCombineCollTime}; }
  LocalSave::Refill allowance_;
};
