// Assets by path. Loads are synchronous, shared, and answer none when nothing of that kind lies at the path.
//
//   auto door = Resources::Get().Load<Template>("Game/Goods/1001");
//
// Paths have no extension, "/" between folders, and letter case does not count. A missing asset is none, silently; one
// that is there but broken is reported once and gives its kind's visible stand-in.
//
// The packed folder holds a file "index" with a line for every asset: path, extension, file, offset and length in it,
// line and file of the source it was made from; tabs between them. A file "data/{path}" in the app's files folder, put
// there by a download, beats the packed one.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/callback.h"
#include "engine/fields.h"
#include "engine/service.h"

namespace engine {

// What a loader gets: one packed file, or the piece of one that makes up this asset.
struct AssetFile {
  std::string path;  // as its author wrote it
  std::string extension;
  std::string bytes;
  std::string source;  // the file in content/ that it was made from, for messages
  int line = 1;        // where in the source the bytes begin

  std::string At(int sourceLine) const { return source + ":" + std::to_string(sourceLine) + ": "; }
  Node ReadXml() const;  // throws an AssetFault
};

// What a loader throws when it knows the line.
class AssetFault : public std::runtime_error {
 public:
  AssetFault(int line, const std::string& text) : std::runtime_error(text), line(line) {}
  int line;
};

// Reads the fields of a record from an asset's element; what is wrong is reported with file and line and left out.
class RecordReader : public FieldReader {
 public:
  explicit RecordReader(const AssetFile& file) : file_(file) {}
  void Read(void* record, const FieldList& fields);

  void Fault(const Node& at, const std::string& text) override;
  void LaterObject(const Node& at, std::function<bool(Object&)> set) override;
  std::shared_ptr<Asset> LoadAsset(const Node& at, const std::type_info& kind) override;

 protected:
  const AssetFile& file_;
};

// Text or bytes, as they are.
class TextAsset : public Asset {
 public:
  std::string text;
};

class Resources : public Service<Resources> {
 public:
  explicit Resources(std::string contentFolder);  // no name: no assets but those that are added
  ~Resources();
  // The packed content that belongs to the running program: "content" beside it or above.
  static std::string UsualFolder();

  template <class T>
  std::shared_ptr<T> Load(std::string_view path) {
    return std::static_pointer_cast<T>(LoadOf(typeid(T), path));
  }
  // The text that came with the game, even where a download has taken its place; none when missing.
  std::shared_ptr<TextAsset> BuiltInText(std::string_view path) const;
  // The answer comes in a later frame, none when missing.
  template <class T>
  void LoadAsync(std::string_view path, Callback<void(std::shared_ptr<T>)> answer) {
    LoadAsyncOf(typeid(T), path,
                [answer](std::shared_ptr<Asset> asset) { answer(std::static_pointer_cast<T>(asset)); });
  }
  // Forgets what nobody holds any more, a little each frame.
  void FreeUnused();
  // Paths of everything of one kind, sorted.
  template <class T>
  std::vector<std::string> PathsOf() const {
    return PathsOfKind(typeid(T));
  }
  // Loads all there is, so that every mistake is reported; for checks.
  void LoadEverything();
  // A file that exists only in memory; beats a packed one. For tests and what the program makes itself.
  void AddFile(AssetFile file);

  // How one kind of asset is made from files with these extensions. The loader may throw: the text is reported with
  // the source file, and `standIn` is given instead.
  using Loader = std::function<std::shared_ptr<Asset>(const AssetFile&)>;
  template <class T>
  void AddKind(std::vector<std::string> extensions, Loader load, std::shared_ptr<T> standIn = nullptr) {
    AddKindOf(typeid(T), std::move(extensions), std::move(load), std::move(standIn));
  }

  // An asset that is a record with public fields: <element name="path" field="..."/> in a file of content/.
  template <class T>
  void AddRecordKind(const std::string& element) {
    AddKind<T>({element}, [](const AssetFile& file) {
      auto made = std::make_shared<T>();
      RecordReader(file).Read(made.get(), RecordFields<T>());
      return made;
    });
  }

  std::shared_ptr<Asset> LoadOf(const std::type_info& kind, std::string_view path);
  void LoadAsyncOf(const std::type_info& kind, std::string_view path,
                   std::function<void(std::shared_ptr<Asset>)> answer);
  void AddKindOf(const std::type_info& kind, std::vector<std::string> extensions, Loader load,
                 std::shared_ptr<Asset> standIn);
  std::vector<std::string> PathsOfKind(const std::type_info& kind) const;
  void Frame();  // hands out finished loads, goes on freeing

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
