// The component classes of this room.
#pragma once

namespace engine {
class Classes;
}

void AddMediaClasses(engine::Classes& classes);
