// The components of the advertisements, by the names that templates use.
#pragma once

namespace engine {
class Classes;
}

void AddAdClasses(engine::Classes& classes);
