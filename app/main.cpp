// tolvane                 plays in a window
// tolvane --demo FOLDER   plays a demonstration by itself, without a display, and leaves pictures in FOLDER
#include <cstdio>
#include <string>

#include "app/demo.h"
#include "app/game.h"
#include "engine/files.h"
#include "engine/resources.h"

int main(int count, char** arguments) {
  engine::EngineOptions options;
  options.content = engine::Resources::UsualFolder();
  if (count == 3 && std::string(arguments[1]) == "--demo") return PlayDemo(options, arguments[2]) ? 0 : 1;
  if (count != 1) return std::fprintf(stderr, "usage: tolvane [--demo FOLDER]\n"), 2;
  options.files = engine::Files::UsualFolder();
  options.window = true;
  engine::FolderLock lock(options.files);
  if (lock.Taken()) return std::fprintf(stderr, "Tolvane is running already.\n"), 1;
  Game game(options);
  while (game.Running()) game.Frame();
  return 0;
}
