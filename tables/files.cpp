/*
 * Builds the two ready sources of table text, one over the engine's resources and one over a map
 * in memory.
 */
#include "tables/files.h"

#include "engine/resources.h"

namespace TableTool {

TableFiles TableFiles::Packed() {
  TableFiles files;
  auto text = [](const std::shared_ptr<engine::TextAsset>& asset) {
    return asset ? std::optional(asset->text) : std::nullopt;
  };
  files.builtIn = [text](const std::string& path) { return text(engine::Resources::Get().BuiltInText(path)); };
  files.current = [text](const std::string& path) {
    return text(engine::Resources::Get().Load<engine::TextAsset>(path));
  };
  return files;
}

TableFiles TableFiles::InMemory(std::map<std::string, std::string> all) {
  TableFiles files;
  // The function owns the map, so the caller need not keep it alive. A path that is not in it
  // gives nullopt.
  files.builtIn = [all = std::move(all)](const std::string& path) {
    auto found = all.find(path);
    return found == all.end() ? std::nullopt : std::optional(found->second);
  };
  return files;
}

}  // namespace TableTool
