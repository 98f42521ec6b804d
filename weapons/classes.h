// The components of weapons that templates name, and the weapons' patterns.
#pragma once

namespace engine {
class Classes;
}

void AddWeaponClasses(engine::Classes& classes);
