// The whole game: the engine, the services of every room, and the start scene. main.cpp runs it; tests drive it through
// tests/harness/.
#pragma once

#include <memory>

#include "engine/engine.h"
#include "engine/service.h"

namespace engine {
class Classes;
}

// Every component class that templates may name, beyond the engine's own.
void AddGameClasses(engine::Classes& classes);

class Game : public engine::Service<Game> {
 public:
  // The film and the title come first, or the main window at once.
  enum class Opening { Shown, Skipped };
  // Opens the start scene that content/project.xml names.
  explicit Game(engine::EngineOptions options, Opening opening = Opening::Shown);
  ~Game();

  void Frame() { engine_.Frame(); }
  bool Running() const { return engine_.Running(); }

  const Opening opening;

 private:
  struct Services;  // of the game's rooms
  engine::Engine engine_;
  std::unique_ptr<Services> services_;
};
