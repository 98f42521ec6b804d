// The component classes of heroes, monsters and the camera.
#pragma once

namespace engine {
class Classes;
}

void AddActorClasses(engine::Classes& classes);
