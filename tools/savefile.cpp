// Shows a save file deciphered, for whoever wants to know what a player owns:
//
//   savefile                      lists the save files of this machine
//   savefile localsave.txt        shows one
//   savefile --files FOLDER ...   the same for the files folder of another game
#include <cstdio>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "save/file_utils.h"
#include "tools/files_folder.h"

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  std::string folder = TakeFilesFolder(words);
  std::vector<std::string> names;
  if (auto error = engine::ListFiles(folder + "/Save", names)) {
    std::fprintf(stderr, "no save files in %s: %s\n", folder.c_str(), error.message().c_str());
    return 1;
  }
  if (words.empty()) {
    for (auto& name : names) std::printf("%s\n", name.c_str());
    return 0;
  }

  engine::SetLogOutput(true);
  engine::Files files(folder);
  engine::Settings settings(files.Path("settings.xml"));  // may hold another password
  std::string text = FileUtils().GetXmlFileString(words[0]), fault;
  auto json = engine::ParseJson(text, &fault);
  if (!json) {
    std::fprintf(stderr, "%s holds no save: %s\n", words[0].c_str(), fault.c_str());
    return 1;
  }
  std::printf("%s\n", engine::WriteJson(*json, engine::JsonStyle::Indented).c_str());
}
