// The components of the screens, by the names that templates use.
#pragma once

namespace engine {
class Classes;
}

void AddScreenClasses(engine::Classes& classes);
