// A demonstration that plays by itself: scripted fingers, a line for each scene on the standard output, pictures.
#pragma once

#include <string>

#include "engine/engine.h"

// False when something did not go as it should; it has been printed then.
bool PlayDemo(engine::EngineOptions options, const std::string& folder);
