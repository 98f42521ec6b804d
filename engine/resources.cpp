/*
 * Finds assets by lower-cased path, turns their bytes into objects through the loader of the
 * wanted kind, and shares the results. The packed index and AddFile fill `entries`, the kinds say
 * which extensions they read, and LoadOf brings the two together, trying a downloaded copy before
 * the entry. Frame has to be called regularly: it answers the asynchronous loads and carries on
 * the freeing that FreeUnused begins.
 */
#include "engine/resources.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <stdexcept>
#include <typeindex>

#include "engine/class_info.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/packed_index.h"
#include "engine/parts.h"

namespace engine {
namespace {

constexpr size_t kLargestDownload = 16 << 20;
// Counts the assets looked at in a frame, not those freed: a pass over 200 takes four frames, with
// 64, 64, 64 and 8.
constexpr size_t kFreedAFrame = 64;

std::string Lower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) {
    if (c >= 'A' && c <= 'Z') c = char(c + 'a' - 'A');
  }
  return lower;
}

// Downloads are outside input: a path may only name something below their folder.
bool IsPlainPath(std::string_view path) {
  if (path.empty() || path.size() > 500) return false;
  for (std::string_view rest = path; !rest.empty();) {
    std::string_view part = TakePart(rest, '/');
    if (part.empty() || part == "." || part == "..") return false;
  }
  return path.back() != '/' && path.find('\\') == path.npos && path.find('\0') == path.npos;
}

std::string DownloadedCopy(std::string_view path) {
  std::string bytes;
  if (Files::Exists() && IsPlainPath(path)) {
    std::string file = Files::Get().Path("data/" + std::string(path));
    if (FileExists(file) && ReadFile(file, bytes, kLargestDownload)) {
      Report(LogKind::Warning, "the downloaded copy of " + std::string(path) + " cannot be read");
      bytes.clear();
    }
  }
  return bytes;
}

}  // namespace

std::string ReadPackedIndex(const std::string& folder, std::string& index) {
  if (folder.empty()) return "there is no packed content beside the program";
  if (auto error = ReadFile(folder + "/index", index)) return "no packed content in " + folder + ": " + error.message();
  // The mark must start a line at the very end; the line break put in front lets it match even
  // when the index holds nothing else.
  if (!("\n" + index).ends_with("\n" + std::string(kIndexEnd))) return folder + "/index is cut short";
  index.resize(index.size() - kIndexEnd.size());
  return {};
}

struct Resources::Parts {
  struct Entry {
    AssetFile file;  // without its bytes, unless it exists only in memory
    std::string packed;
    size_t offset = 0, length = 0;

    // A file without a packed name has its bytes in memory already. Otherwise exactly `length`
    // bytes are read from `offset`; fewer make the stream fail, and LoadOf turns the throw into a
    // report.
    std::string Read(const std::string& folder) const {
      if (packed.empty()) return file.bytes;
      std::ifstream stream(folder + "/" + packed, std::ios::binary);
      std::string bytes(length, '\0');
      stream.seekg(std::streamoff(offset)).read(bytes.data(), std::streamsize(length));
      if (!stream) throw std::runtime_error("the packed file " + packed + " cannot be read");
      return bytes;
    }
  };
  struct Kind {
    const std::type_info* type;
    std::vector<std::string> extensions;
    Loader load;
    std::shared_ptr<Asset> standIn;
    std::map<std::string, std::shared_ptr<Asset>, std::less<>> loaded;  // by path in lower case
    std::vector<std::string> loading;                                   // to notice what needs itself

    bool Reads(const Entry& entry) const {
      return std::find(extensions.begin(), extensions.end(), entry.file.extension) != extensions.end();
    }
  };
  struct Waiting {
    const std::type_info* kind;
    std::string path;
    std::function<void(std::shared_ptr<Asset>)> answer;
  };

  void ReadIndex();
  // Drops the entry with the same extension and puts the new one in front. LoadOf takes the first
  // that its kind reads, so an added file wins over packed ones even when the extensions differ.
  void Add(Entry entry) {
    auto& same = entries[Lower(entry.file.path)];
    std::erase_if(same, [&](Entry& old) { return old.file.extension == entry.file.extension; });
    same.insert(same.begin(), std::move(entry));
  }

  std::string folder;
  std::map<std::string, std::vector<Entry>, std::less<>> entries;  // by path in lower case
  std::map<std::type_index, Kind> kinds;
  std::vector<Waiting> waiting;
  std::vector<std::pair<std::type_index, std::string>> toFree;  // still to be looked at
  bool freedSome = false;
};

void Resources::Parts::ReadIndex() {
  std::string index;
  if (folder.empty()) return;
  if (std::string fault = ReadPackedIndex(folder, index); !fault.empty()) return Report(LogKind::Warning, fault);
  std::string_view rest = index;
  while (!rest.empty()) {
    std::string_view line = TakePart(rest, '\n'), parts[7];
    for (std::string_view& part : parts) part = TakePart(line, '\t');
    Entry entry;
    entry.file = {std::string(parts[0]), std::string(parts[1]), {}, std::string(parts[6]), ParseNumber(parts[5], 1)};
    entry.packed = parts[2];
    entry.offset = ParseNumber<uint64_t>(parts[3], 0);
    entry.length = std::min<uint64_t>(ParseNumber<uint64_t>(parts[4], 0), kLargestFile);
    entries[Lower(parts[0])].push_back(std::move(entry));
  }
}

Node AssetFile::ReadXml() const {
  std::string fault;
  Node root = ParseNode(bytes, &fault, line);
  if (root.name.empty()) throw AssetFault(root.line, fault);
  return root;
}

void RecordReader::Read(void* record, const FieldList& fields) {
  Node root = file_.ReadXml();
  // The attribute `name` carries the asset's path, so it is dropped before the fields are read,
  // unless the record has a field of that name.
  if (!fields.Find("name")) std::erase_if(root.members, [](const Node& member) { return member.name == "name"; });
  ReadFields(record, fields, root, *this);
}

void RecordReader::Fault(const Node& at, const std::string& text) { Report(LogKind::Error, file_.At(at.line) + text); }

void RecordReader::LaterObject(const Node& at, std::function<bool(Object&)>) {
  Fault(at, "only objects can refer to objects");
}

std::shared_ptr<Asset> RecordReader::LoadAsset(const Node& at, const std::type_info& kind) {
  if (at.text.empty()) return nullptr;
  std::shared_ptr<Asset> asset = Resources::Get().LoadOf(kind, at.text);
  if (!asset) Fault(at, "no " + ReadableName(kind) + " \"" + at.text + "\"");
  return asset;
}

Resources::Resources(std::string contentFolder) : parts_(std::make_unique<Parts>()) {
  parts_->folder = std::move(contentFolder);
  parts_->ReadIndex();
  AddKind<TextAsset>({"txt", "tmx", "tsx", "csv", "json", "bytes", "glsl", "xml"}, [](const AssetFile& file) {
    auto asset = std::make_shared<TextAsset>();
    asset->text = file.bytes;
    return asset;
  });
}

Resources::~Resources() = default;

std::string Resources::UsualFolder() {
  std::error_code fault;
  auto folder = std::filesystem::read_symlink("/proc/self/exe", fault).parent_path();
  // Looks beside the program, then one and two folders up: for /a/b/c/game these are /a/b/c, /a/b
  // and /a. The error_code keeps a failed lookup from throwing.
  for (int i = 0; i < 3; ++i, folder = folder.parent_path()) {
    if (std::filesystem::exists(folder / "content/index", fault)) return (folder / "content").string();
  }
  return {};
}

void Resources::AddKindOf(const std::type_info& kind, std::vector<std::string> extensions, Loader load,
                          std::shared_ptr<Asset> standIn) {
  parts_->kinds[kind] = {&kind, std::move(extensions), std::move(load), std::move(standIn), {}, {}};
}

void Resources::AddFile(AssetFile file) {
  std::string path = Lower(file.path);
  if (file.source.empty()) file.source = file.path;
  // Forgets what each kind made from the old file, so the next load reads the new one; whoever
  // holds the old asset keeps it.
  for (auto& [type, kind] : parts_->kinds) kind.loaded.erase(path);
  parts_->Add({std::move(file), {}, 0, 0});
}

std::shared_ptr<Asset> Resources::LoadOf(const std::type_info& wanted, std::string_view asked) {
  auto foundKind = parts_->kinds.find(wanted);
  if (foundKind == parts_->kinds.end()) return nullptr;
  Parts::Kind& kind = foundKind->second;
  std::string path = Lower(asked);
  if (auto found = kind.loaded.find(path); found != kind.loaded.end()) return found->second;

  const Parts::Entry* entry = nullptr;
  if (auto same = parts_->entries.find(path); same != parts_->entries.end()) {
    for (const Parts::Entry& one : same->second) {
      if (!entry && kind.Reads(one)) entry = &one;
    }
  }
  std::string downloaded = DownloadedCopy(asked);
  // A download may bring new texts, but no new kinds of other things.
  if (!entry && (downloaded.empty() || wanted != typeid(TextAsset))) return nullptr;
  if (std::find(kind.loading.begin(), kind.loading.end(), path) != kind.loading.end()) {
    Report(LogKind::Error, (entry ? entry->file.At(entry->file.line) : "") + std::string(asked) + " needs itself");
    return kind.standIn;
  }

  std::shared_ptr<Asset> asset;
  kind.loading.push_back(path);
  auto load = [&](const AssetFile& file, auto&& bytes) {
    try {
      AssetFile full = file;
      full.bytes = bytes();
      asset = kind.load(full);
      if (asset) asset->path = file.path;
    } catch (const AssetFault& fault) {
      Report(LogKind::Error, file.At(fault.line) + fault.what());
    } catch (const std::exception& error) {
      Report(LogKind::Error, file.At(file.line) + error.what());
    }
  };
  if (!downloaded.empty()) {
    AssetFile file{std::string(asked), entry ? entry->file.extension : "txt", {}, "data/" + std::string(asked), 1};
    load(file, [&] { return downloaded; });
  }
  if (!asset && entry) load(entry->file, [&] { return entry->Read(parts_->folder); });
  kind.loading.pop_back();
  return kind.loaded[path] = asset ? asset : kind.standIn;
}

// Goes past `loaded` and the downloads and makes a new asset at each call, so changing it does not
// touch what LoadOf shares.
std::shared_ptr<TextAsset> Resources::BuiltInText(std::string_view path) const {
  auto same = parts_->entries.find(Lower(path));
  if (same == parts_->entries.end()) return nullptr;
  const Parts::Kind& texts = parts_->kinds.at(typeid(TextAsset));
  for (const Parts::Entry& entry : same->second) {
    if (!texts.Reads(entry)) continue;
    auto asset = std::make_shared<TextAsset>();
    asset->path = entry.file.path;
    Guarded(entry.file.At(entry.file.line), [&] { asset->text = entry.Read(parts_->folder); });
    return asset;
  }
  return nullptr;
}

void Resources::LoadAsyncOf(const std::type_info& kind, std::string_view path,
                            std::function<void(std::shared_ptr<Asset>)> answer) {
  // Nothing is read yet; Frame does the loading. The path is copied because the view may not live
  // that long.
  parts_->waiting.push_back({&kind, std::string(path), std::move(answer)});
}

std::vector<std::string> Resources::PathsOfKind(const std::type_info& wanted) const {
  std::vector<std::string> paths;
  auto kind = parts_->kinds.find(wanted);
  if (kind == parts_->kinds.end()) return paths;
  // The map sorts by lower-case path, while the answer has the author's spelling. A path appears
  // twice when the kind reads two of its extensions.
  for (auto& [path, same] : parts_->entries) {
    for (const Parts::Entry& entry : same) {
      if (kind->second.Reads(entry)) paths.push_back(entry.file.path);
    }
  }
  return paths;
}

void Resources::LoadEverything() {
  std::vector<std::pair<const std::type_info*, std::string>> all;  // loading may add kinds and files
  for (auto& [path, same] : parts_->entries) {
    for (const Parts::Entry& entry : same) {
      for (auto& [type, kind] : parts_->kinds) {
        if (kind.Reads(entry)) all.emplace_back(kind.type, path);
      }
    }
  }
  for (auto& [type, path] : all) LoadOf(*type, path);
}

// Lists paths instead of assets, as a shared_ptr here would raise the use_count that Frame checks.
// A call during a pass begins it anew.
void Resources::FreeUnused() {
  parts_->toFree.clear();
  for (auto& [type, kind] : parts_->kinds) {
    for (auto& [path, asset] : kind.loaded) parts_->toFree.emplace_back(type, path);
  }
  parts_->freedSome = false;
}

void Resources::Frame() {
  // Taken out first: an answer that asks for another load fills the new list, which waits for the
  // next frame.
  for (Parts::Waiting& one : std::exchange(parts_->waiting, {})) {
    Guarded("an answer to loading " + one.path, [&] { one.answer(LoadOf(*one.kind, one.path)); });
  }
  auto& toFree = parts_->toFree;
  if (toFree.empty()) return;
  for (size_t i = 0; i < kFreedAFrame && !toFree.empty(); ++i) {
    auto [type, path] = std::move(toFree.back());
    toFree.pop_back();
    auto& loaded = parts_->kinds[type].loaded;
    auto found = loaded.find(path);
    if (found == loaded.end() || found->second.use_count() != 1) continue;  // none stays: it was reported once
    loaded.erase(found);
    parts_->freedSome = true;
  }
  // Pass follows pass until one frees nothing: if A holds B, the first may free only A and the
  // next one B.
  if (toFree.empty() && parts_->freedSome) FreeUnused();  // what the freed ones held may be free now
}

}  // namespace engine
