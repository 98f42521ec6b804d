/*
 * Finds a configuration by name and parses it. loadConfig first follows a replacement, then tries
 * the downloaded copy unless the default is asked for, and at last the one built into the game.
 * Both sources go through TextOfConfig, so either may be plain or scrambled.
 */
#include "sdk/config_file.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "sdk/scramble.h"

using namespace engine;

namespace QFileUtil {
namespace {

constexpr size_t kNumbers = 12, kLargest = 4 << 20;
constexpr std::string_view kScrambled{"\5\0\0\0", 4};

// The text at this place, behind its length: seven bits a byte, the lowest first.
std::string_view TextAt(std::string_view bytes) {
  uint64_t length = 0;
  for (size_t i = 0; i < bytes.size() && i < 5; ++i) {
    length |= uint64_t(bytes[i] & 0x7f) << (7 * i);
    // A set high bit means that another byte follows. Bytes AC 02 give 44 + (2 << 7) = 300. A
    // length beyond the remaining bytes yields an empty text.
    if (!(bytes[i] & 0x80)) return length <= bytes.size() - i - 1 ? bytes.substr(i + 1, length) : "";
  }
  return {};
}

Json Downloaded(std::string_view name) {
  std::string path = PathOf(name), bytes;
  if (!FileExists(path)) return {};
  auto error = ReadFile(path, bytes, kLargest);
  auto json = error ? std::nullopt : ParseJson(TextOfConfig(name, bytes));
  if (json) return std::move(*json);
  Log(LogKind::Error, std::string(name) + " 更新配置文件损坏");
  // Deleted, so that the next load does not stumble over it again; this one falls back to the
  // built-in copy.
  if (auto kept = DeleteFile(path)) Log(LogKind::Error, path + ": " + kept.message());
  return {};
}

}  // namespace

std::string PathOf(std::string_view name) { return Files::Get().Path("publisher/" + std::string(name)); }

std::string TextOfConfig(std::string_view name, std::string_view bytes) {
  bool scrambled = bytes.size() > kNumbers && bytes.starts_with(kScrambled);
  Log(LogKind::Warning, std::string(name) + (scrambled ? " 文件启用加密" : " 文件没有加密"));
  std::string text = scrambled ? sdk::Decode(TextAt(bytes.substr(kNumbers))) : "";
  // If decoding yields nothing, the bytes are returned as they came, and the parser decides.
  return text.empty() ? std::string(bytes) : text;
}

Json loadConfig(std::string_view name, bool isDefault, const std::vector<QReplaceCfgItem>& replaced) {
  for (const QReplaceCfgItem& item : replaced) {
    // The list is not passed on, so only one replacement is followed: A for B and B for A cannot
    // go round forever.
    if (item.enable && item.oriFileName == name) return loadConfig(item.replacedFileName, isDefault);
  }
  if (!isDefault) {
    if (Json json = Downloaded(name); !json.IsNull()) return json;
  }
  auto packed = Resources::Get().BuiltInText("data/" + std::string(name));
  if (!packed) return {};
  std::string fault;
  auto json = ParseJson(TextOfConfig(name, packed->text), &fault);
  if (!json) Log(LogKind::Error, std::string(name) + " 解析出错 : " + fault);
  return json.value_or(Json());
}

}  // namespace QFileUtil
