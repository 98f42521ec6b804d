// Bodies that stand somewhere to be looked at.
#pragma once

#include <string_view>

namespace engine {
class Object;
}

namespace Vyx::Util::ModelUtils {

// A body with a weapon in its left hand, by the paths of their templates; none without the body. A body that has no
// hand holds nothing, and neither does one without a weapon's path.
engine::Object* GenerateModel(std::string_view bodyPath, std::string_view weaponPath = {});

}  // namespace Vyx::Util::ModelUtils
