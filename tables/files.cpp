#include "tables/files.h"

#include "engine/resources.h"

namespace TableTool {

TableFiles TableFiles::Packed() {
  TableFiles files;
  files.builtIn = [](const std::string& path) -> std::optional<std::string> {
    auto asset = engine::Resources::Get().Load<engine::TextAsset>(path);
    return asset ? std::optional(asset->text) : std::nullopt;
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
