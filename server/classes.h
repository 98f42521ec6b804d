#pragma once

namespace engine {
class Classes;
}

// What templates may name of this room.
void AddServerClasses(engine::Classes& classes);
