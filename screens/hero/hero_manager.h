// What the hero windows tell each other: who is looked at, and what has changed with it.
#pragma once

#include <optional>

#include "core/ask.h"
#include "core/single.h"
#include "engine/callback.h"
#include "save/doors.h"

// Stands in the start scene. It also answers the store that has unlocked a hero: the player sees who has come.
class HeroIntensifyManger : public core::Single<HeroIntensifyManger> {
 public:
  int currentIntensifyId() const;  // whose numbers windows show
  void SetCurrent(int hero);
  int CurrentUnlockSikill = 0;                      // that a level has brought
  engine::Callback<void()> updateHeroAttr;          // the hero has another level
  engine::Callback<void(bool)> updateHeroModelPos;  // its figure steps back into the middle, or aside
  engine::Callback<void()> updateHeroModel;         // another one may have been chosen

  void Created() override;

 private:
  struct NewHero : core::Answers<LocalSave::NewHeroWindow> {
    void Open() override;
  };
  std::optional<NewHero> announces_;
};
