// The component classes of the run.
#pragma once

namespace engine {
class Classes;
}

void AddBattleClasses(engine::Classes& classes);
