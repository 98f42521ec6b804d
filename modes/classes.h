// The component classes of rooms and what lies in them.
#pragma once

namespace engine {
class Classes;
}

void AddModeClasses(engine::Classes& classes);
