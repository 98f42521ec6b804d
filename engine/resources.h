// Assets by path. Loads are synchronous, shared, and answer none when nothing of that kind lies at the path.
//
//   auto door = Resources::Get().Load<Template>("Game/Goods/1001");
//
// Paths have no extension, "/" between folders, and letter case does not count. A missing asset is none, silently; one
// that is there but broken is reported once and gives its kind's visible stand-in.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/callback.h"
#include "engine/fields.h"
#include "engine/service.h"

namespace engine {

// What a loader gets: one packed file.
struct AssetFile {
  std::string path;  // as asked for
  std::string extension;
  std::string bytes;
  std::string source;  // the text file in content/ that it was made from, for messages
};

// Text or bytes, as they are.
class TextAsset : public Asset {
 public:
  std::string text;
};

class Resources : public Service<Resources> {
 public:
  explicit Resources(std::string contentFolder);
  ~Resources();

  template <class T>
  std::shared_ptr<T> Load(std::string_view path) {
    return std::static_pointer_cast<T>(LoadOf(typeid(T), path));
  }
  // The answer comes in a later frame, none when missing.
  template <class T>
  void LoadAsync(std::string_view path, Callback<void(std::shared_ptr<T>)> answer) {
    LoadAsyncOf(typeid(T), path,
                [answer](std::shared_ptr<Asset> asset) { answer(std::static_pointer_cast<T>(asset)); });
  }
  // Forgets what nobody holds any more, a little each frame.
  void FreeUnused();

  // How one kind of asset is made from files with these extensions. The loader may throw: the text is reported with
  // the source file, and `standIn` is given instead.
  using Loader = std::function<std::shared_ptr<Asset>(const AssetFile&)>;
  template <class T>
  void AddKind(std::vector<std::string> extensions, Loader load, std::shared_ptr<T> standIn = nullptr) {
    AddKindOf(typeid(T), std::move(extensions), std::move(load), std::move(standIn));
  }

  std::shared_ptr<Asset> LoadOf(const std::type_info& kind, std::string_view path);
  void LoadAsyncOf(const std::type_info& kind, std::string_view path,
                   std::function<void(std::shared_ptr<Asset>)> answer);
  void AddKindOf(const std::type_info& kind, std::vector<std::string> extensions, Loader load,
                 std::shared_ptr<Asset> standIn);
  void Frame();  // hands out finished loads

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
