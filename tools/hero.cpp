// Prints a hero's numbers as a battle would begin with them. From the project's folder:
//   hero                        the player of this machine
//   hero --files FOLDER         of another game's files folder
//   hero HPValue CritRate       only these
#include <cstdio>
#include <filesystem>

#include "battle/self_attribute_data.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "save/local_save.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tools/files_folder.h"

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  std::string folder = TakeFilesFolder(words);
  // On a copy: whoever looks shall not change the save, as the game does at every start.
  engine::Files files("");
  std::error_code error;
  std::filesystem::copy(folder, files.Folder(), std::filesystem::copy_options::recursive, error);
  if (error)
    std::fprintf(stderr, "%s: %s; these are a new player's numbers\n", folder.c_str(), error.message().c_str());
  engine::Settings settings(files.Path("settings.xml"));
  engine::Clock clock;
  engine::MainQueue queue;
  engine::Device device;
  engine::Random random;
  TableTool::Packed packed = TableTool::PackTables("content/tables", "content/text");
  TableTool::LocalModelManager tables(TableTool::TableFiles::InMemory(packed.files));
  FileUtils utils;
  LocalSave::Player player;
  player.InitData();

  SelfAttributeData hero;
  hero.Init();
  for (auto& entry : EntityAttributeBase::Entries()) {
    if (!words.empty() && std::find(words.begin(), words.end(), entry.name) == words.end()) continue;
    auto numbers = entry.read(hero.attribute);
    std::printf("%-30s %10lld   count %lld, percent %lld\n", std::string(entry.name).c_str(), (long long)numbers.value,
                (long long)numbers.count, (long long)numbers.percent);
  }
}
