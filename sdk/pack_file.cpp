/*
 * Joins files into one pack, takes packs apart, and runs whole files through LZMA. When unpacking,
 * ReadList checks the complete list before the first file is written; the bytes are then cut off
 * in the order of the list. File errors go through Good, which logs them and lets the caller stop.
 */
#include "sdk/pack_file.h"

#include <algorithm>

#include "core/lzma.h"
#include "core/text.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "sdk/opt_json.h"

using namespace engine;
using sdk::Trimmed;
using Vyx::Util::Utils::GetString;

namespace {

// The closing line counts towards the offset, but ReadList stops after the announced number of
// files and does not look at it.
constexpr std::string_view kBetween = "|||", kListEnds = "0123456789876543210\n";
constexpr int kFewest = 2, kMost = 1000;  // the archive itself and what belongs to it

// Tells what went wrong.
bool Good(std::error_code error, const std::string& path) {
  if (error) Log(LogKind::Error, path + ": " + error.message());
  return !error;
}

// Keeps the slash: "a/b.bin" gives "a/". Without a slash, npos + 1 wraps to 0 and the folder is
// empty.
std::string FolderOf(const std::string& path) { return path.substr(0, path.find_last_of('/') + 1); }

// A name that stays in its folder.
bool IsPlain(std::string_view name) {
  // The length 3 is spelled out because the set contains a zero byte, at which a plain literal
  // would end.
  return !name.empty() && name != "." && name != ".." && name.find_first_of(std::string_view("/\\\0", 3)) == name.npos;
}

class Lines {
 public:
  explicit Lines(std::string_view text) : rest_(text) {}
  std::optional<std::string_view> Next() {
    size_t end = rest_.find('\n');
    // A last line without its line break counts as none, so a list cut off in the middle is
    // refused.
    if (end == rest_.npos) return {};
    auto line = rest_.substr(0, end);
    rest_.remove_prefix(end + 1);
    return line;
  }

 private:
  std::string_view rest_;
};

struct Pack {
  std::vector<FileItem> items;
  size_t offset = 0;
};
std::optional<Pack> ReadList(std::string_view bytes) {
  Lines lines(bytes);
  auto offset = lines.Next(), count = lines.Next();
  if (!offset || !count) return {};
  Pack pack;
  // The dashes around the number are padding: "57------" is 57. Text that is no number becomes 0
  // and is refused below.
  int begins = ParseNumber(Trimmed(*offset, "- \r"), 0), files = ParseNumber(Trimmed(*count), 0);
  if (begins <= 0 || size_t(begins) > bytes.size() || files < kFewest || files > kMost) return {};
  pack.offset = size_t(begins);
  for (int i = 0; i < files; ++i) {
    auto line = lines.Next();
    size_t between = line ? line->find(kBetween) : std::string_view::npos;
    if (between == std::string_view::npos) return {};
    std::string_view name = line->substr(between + kBetween.size());
    // Whatever follows a second separator is ignored: "12|||hero.bin|||x" names hero.bin.
    name = Trimmed(name.substr(0, name.find(kBetween)));
    auto size = ParseNumber<int64_t>(Trimmed(line->substr(0, between)), 0);
    if (!IsPlain(name) || size < 0) return {};
    pack.items.push_back({std::string(name), {}, size, i == 0});
  }
  return pack;
}

}  // namespace

bool QUtil::zipFile(const std::string& archivePath, std::vector<std::string> paths, const std::string& outPath) {
  if (paths.empty()) return false;
  if (FileExists(archivePath)) paths.insert(paths.begin(), archivePath);
  // The dashes hold the place of the offset, which is known only when the list is complete.
  std::string list = GetString("----------------\n", paths.size(), "\n"), data, bytes;
  for (const std::string& path : paths) {
    if (!Good(ReadFile(path, bytes), path)) return false;
    list += GetString(bytes.size(), kBetween, path.substr(FolderOf(path).size()), "\n");
    data += bytes;
  }
  list += kListEnds;
  std::string offset = ToText(list.size());
  // Overwrites as many dashes as the number has digits, so the list keeps its length and the
  // offset stays true.
  list.replace(0, offset.size(), offset);
  return Good(MakeFolders(FolderOf(outPath)), outPath) && Good(ReplaceFile(outPath, list + data), outPath);
}

std::optional<std::vector<FileItem>> QUtil::unZipFile(const std::string& path, bool& validate) {
  validate = false;
  std::string bytes;
  if (path.empty() || !FileExists(path) || !Good(ReadFile(path, bytes), path)) return {};
  auto pack = ReadList(bytes);
  if (!pack) return {};
  validate = true;
  // ReadList has made sure that the offset is not beyond the end; otherwise substr would throw.
  std::string_view data = std::string_view(bytes).substr(pack->offset);
  for (FileItem& item : pack->items) {
    item.path = FolderOf(path) + item.fileName;
    auto own = data.substr(0, size_t(item.size));  // fewer at the end of a pack that was cut off
    // Files written before a failure stay on the disk.
    if (!Good(ReplaceFile(item.path, own), item.path)) return {};
    // Goes by what was really taken, not by item.size: with 5 bytes left for a size of 12,
    // removing 12 would be undefined.
    data.remove_prefix(own.size());
  }
  return std::move(pack->items);
}

// `convert` gives the new bytes or none; with none, the output file is not touched.
static bool Convert(const std::string& inFile, const std::string& outFile, auto&& convert) {
  std::string bytes;
  if (!Good(ReadFile(inFile, bytes), inFile)) return false;
  std::optional<std::string> converted = convert(bytes);
  if (!converted) Log(LogKind::Error, inFile + " is damaged");
  return converted && Good(ReplaceFile(outFile, *converted), outFile);
}
bool CompressFileUtil::CompressFileLZMA(const std::string& inFile, const std::string& outFile) {
  return Convert(inFile, outFile, [](const std::string& bytes) { return core::PackLzma(bytes); });
}
bool CompressFileUtil::DecompressFileLZMA(const std::string& inFile, const std::string& outFile) {
  return Convert(inFile, outFile, [](const std::string& bytes) { return core::UnpackLzma(bytes); });
}
