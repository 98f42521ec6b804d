// The components of the publishers' services, by the names that templates use.
#pragma once

namespace engine {
class Classes;
}

void AddSdkClasses(engine::Classes& classes);
