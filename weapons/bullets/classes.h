// The bullet classes that templates name.
#pragma once

namespace engine {
class Classes;
}

void AddBulletClasses(engine::Classes& classes);
