// Which file of content/ becomes what.
#include <algorithm>
#include <filesystem>
#include <map>

#include "tools/pack/packer.h"

namespace pack {
namespace {

constexpr Recipe kCollection{"collection", 1, PackCollection};
constexpr Recipe kAtlas{"atlas", 1, PackAtlas};
constexpr Recipe kPicture{"picture", 1, PackPicture};
constexpr Recipe kText{"text", 1, PackText};

struct Place {
  std::string_view folder, path;
};
constexpr Place kPlaces[] = {
    {"maps/", "Game/Map/Tiled/"}, {"art/shaders/", "Shaders/"}, {"art/textures/", "Texture/"}, {"art/", "Atlas/"}};

}  // namespace

std::string AssetPath(std::string_view source) {
  std::string path(source.substr(0, source.rfind('.')));
  for (const Place& place : kPlaces) {
    if (path.starts_with(place.folder)) return std::string(place.path) + path.substr(place.folder.size());
  }
  return path;
}

void AddAll(Packer& packer, const std::string& content) {
  namespace fs = std::filesystem;
  std::vector<std::string> files;
  for (auto& entry : fs::recursive_directory_iterator(content)) {
    if (entry.is_regular_file()) files.push_back(fs::relative(entry.path(), content).generic_string());
  }
  std::sort(files.begin(), files.end());
  std::map<std::string, std::vector<std::string>> atlases;  // by folder
  for (const std::string& file : files) {
    std::string extension = fs::path(file).extension().string();
    if (file.starts_with("tables/")) continue;  // written by their own tool
    if (file == "project.xml" || extension == ".tmx" || extension == ".tsx" || extension == ".txt" ||
        extension == ".json" || extension == ".glsl") {
      packer.Add(kText, file, {file});
    } else if (extension == ".xml") {
      packer.Add(kCollection, file, {file});
    } else if (extension == ".svg" && file.starts_with("art/textures/")) {
      packer.Add(kPicture, file, {file});
    } else if (extension == ".svg") {
      atlases[fs::path(file).parent_path().string()].push_back(file);
    }
  }
  for (auto& [folder, pictures] : atlases) packer.Add(kAtlas, folder, pictures);
}

void PackText(Job& job) {
  std::string extension = job.sources[0].substr(job.sources[0].rfind('.') + 1);
  if (extension != "txt" && extension != "json" && extension != "glsl") {
    job.ReadXml();
  }
  job.made.push_back({AssetPath(job.sources[0]), extension, job.texts[0], 1, {}});
}

void PackCollection(Job& job) {
  const std::string& text = job.texts[0];
  auto root = job.ReadXml();
  if (!root) return;
  size_t end = text.rfind("</");
  for (size_t i = root->children.size(); i-- > 0;) {
    const engine::XmlElement& one = root->children[i];
    std::string name = one.Get("name");
    if (name.empty()) {
      job.Fail(one.line, "<" + one.name + "> needs a name");
    } else {
      job.made.push_back({name, one.name, text.substr(one.offset, end - one.offset), one.line, {}});
    }
    end = one.offset;
  }
}

}  // namespace pack
