// tolvane                 plays in a window
// tolvane --demo FOLDER   plays a demonstration by itself, without a display, and leaves pictures in FOLDER
#include <unistd.h>

#include <cstdio>
#include <string>

#include "app/demo.h"
#include "app/game.h"
#include "engine/files.h"
#include "engine/packed_index.h"
#include "engine/resources.h"

namespace {

int CannotStart(const std::string& why) {
  std::fprintf(stderr, "Tolvane cannot start: %s\n", why.c_str());
  return 1;
}

// Why nothing could be kept in that folder; empty when it can.
std::string FaultOf(const std::string& folder) {
  std::error_code fault = engine::MakeFolders(folder);
  if (!fault && access(folder.c_str(), R_OK | W_OK | X_OK) != 0) fault = {errno, std::generic_category()};
  return fault ? "nothing can be kept in " + folder + ": " + fault.message() : "";
}

}  // namespace

int main(int count, char** arguments) {
  const bool demo = count == 3 && std::string(arguments[1]) == "--demo";
  if (count != 1 && !demo) return std::fprintf(stderr, "usage: tolvane [--demo FOLDER]\n"), 2;
  engine::EngineOptions options;
  options.content = engine::Resources::UsualFolder();
  std::string index;
  if (std::string fault = engine::ReadPackedIndex(options.content, index); !fault.empty()) return CannotStart(fault);
  if (demo) return PlayDemo(options, arguments[2]) ? 0 : 1;
  options.files = engine::Files::UsualFolder();
  options.window = true;
  if (std::string fault = FaultOf(options.files); !fault.empty()) return CannotStart(fault);
  engine::FolderLock lock(options.files);
  if (lock.Taken()) return std::fprintf(stderr, "Tolvane is running already.\n"), 1;
  std::unique_ptr<Game> game;
  try {
    game = std::make_unique<Game>(options);
  } catch (const std::exception& fault) {
    return CannotStart(fault.what());
  }
  while (game->Running()) game->Frame();
  return 0;
}
