#include "tables/files.h"

#include "engine/files.h"

namespace TableTool {

TableFiles TableFiles::InFolder(std::string folder) {
  TableFiles files;
  files.builtIn = [folder](const std::string& path) -> std::optional<std::string> {
    std::string bytes;
    for (const char* extension : {".bytes", ".json"})
      if (!engine::ReadFile(folder + "/" + path + extension, bytes)) return bytes;
    return std::nullopt;
  };
  return files;
}

TableFiles TableFiles::InMemory(std::map<std::string, std::string> all) {
  TableFiles files;
  files.builtIn = [all = std::move(all)](const std::string& path) {
    auto found = all.find(path);
    return found == all.end() ? std::nullopt : std::optional(found->second);
  };
  return files;
}

}  // namespace TableTool
