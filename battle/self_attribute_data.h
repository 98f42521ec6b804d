// The hero's numbers that come from outside a run: its character, a fixed start, talents, worn equipment, pets.
//
// One of them lives as long as the game (GameLogic::SelfAttribute) and is rebuilt for every battle; the hero's own set
// is copied from it. Screens make one for themselves.
#pragma once

#include <string>
#include <vector>

#include "battle/entity_attribute_base.h"
#include "core/attribute_doors.h"

class EntityData;

class SelfAttributeData : public core::AttributeSet {
 public:
  // Builds everything anew: for a run of the chosen hero, or as windows show one (0: the chosen). Bonuses of the run
  // add up until ClearBattle.
  void Init();
  void InitShown(int hero);
  void ClearBattle();

  // A bonus of the run ("Global_InGameGold%"); false for other names.
  bool Excute(std::string_view name, int64_t value);
  void Attribute2LevelUp(EntityData& hero) const;  // gives it what cards promise for each level
  void InitBabies();                               // gives the hero of a battle its worn pets

  EntityAttributeBase attribute;
  std::vector<std::string> levelups;  // modifiers of cards that the hero gets with its levels
  ValueFloatBase InGameGold, InGameExp;
  ValueFloatBase Up_Weapon, Up_Hero, Up_Armor, Up_Pet, Up_Ornament;  // more from what is worn there

  // What equipment and screens ask.
  float GetUpPercent(int position) const override;
  int64_t Value(std::string_view name) const override { return Numbers(name).value; }
  int64_t ValueCount(std::string_view name) const override { return Numbers(name).count; }
  int64_t ValuePercent(std::string_view name) const override { return Numbers(name).percent; }
  bool Excute(std::string_view goodType, int64_t value, bool) override { return attribute.Excute(goodType, value); }

 private:
  void Build(int hero, int moreHealth);
  EntityAttributeBase::Numbers Numbers(std::string_view name) const;
  void InitCards();
};
