// What the rules ask of the hero's attributes. How doors work: ask.h.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "core/ask.h"

namespace core {

// The attributes of one hero, by the names of the attribute model ("AttackValue", "CritRate").
class AttributeSet {
 public:
  virtual ~AttributeSet() = default;
  // The bonus of an equipment position as a fraction: 0 hero, 1 weapon, 2 armour, 5 ornament, 6 pet.
  virtual float GetUpPercent(int /*position*/) const { return 0; }
  virtual int64_t Value(std::string_view) const { return 0; }
  virtual int64_t ValueCount(std::string_view) const { return 0; }
  virtual int64_t ValuePercent(std::string_view) const { return 0; }  // in hundredths of a percent
  // Applies one modifier; false when the set has no attribute of that name.
  virtual bool Excute(std::string_view /*goodType*/, int64_t /*value*/, bool /*percent*/) { return false; }
};

class Attributes {
 public:
  // A fresh set of what the menu shows: hero, cards, equipment, global bonuses. Never none.
  virtual std::shared_ptr<AttributeSet> SelfAttributeShow() const { return std::make_shared<AttributeSet>(); }
};

}  // namespace core
