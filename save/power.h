// The one number that sums up the hero.
#pragma once

#include <cstdint>

namespace core {
class AttributeSet;
}

namespace LocalSave {

int64_t UpdatePower(const core::AttributeSet& hero);
void InitPower();        // start-up
void UpdateAttribute();  // the hero has changed: shows the power when that has, too

}  // namespace LocalSave
