// The component classes of what every entity has.
#pragma once

namespace engine {
class Classes;
}

void AddBattleClasses(engine::Classes& classes);
