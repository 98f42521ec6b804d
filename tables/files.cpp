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

}  // namespace TableTool
