// The widgets' components, by the names that templates use.
#pragma once

namespace engine {
class Classes;
}

void AddWidgetClasses(engine::Classes& classes);
