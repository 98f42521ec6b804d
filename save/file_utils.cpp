#include "save/file_utils.h"

#include "core/cipher.h"
#include "core/error_reports.h"
#include "core/password.h"
#include "engine/files.h"
#include "engine/log.h"

namespace {

constexpr size_t kLargestSave = 64u << 20;

void Report(std::string_view operation, std::string text) {
  SdkManager::Bugly_Report("FileUtils." + std::string(operation), text);
}

}  // namespace

FileUtils::FileUtils()
    : folder_(engine::Files::Get().Folder()),
      localPath_(folder_ + "/Save"),
      password_(core::kSavePassword.Current()),
      usualPassword_(core::kSavePassword.usual) {
  if (!core::PasswordKey(password_)) {
    Report("EncryptKey", "the save password is too short: the usual one holds");
    password_ = usualPassword_;
  }
  if (auto error = engine::MakeFolders(localPath_)) Report("LocalPath", localPath_ + ": " + error.message());
}

template <class Take>
bool FileUtils::Decipher(std::string_view text, Take&& take) const {
  for (const std::string* password : {&password_, &usualPassword_}) {
    auto plain = core::DecipherText(text, *password);
    if (plain && take(*plain)) return true;
    if (password_ == usualPassword_) break;
  }
  return false;
}

FileUtils::State FileUtils::StateOf(std::string_view name) const {
  std::lock_guard lock(mutex_);
  auto found = states_.find(name);
  return found == states_.end() ? State() : found->second;
}

void FileUtils::SetState(std::string_view name, State state) const {
  std::lock_guard lock(mutex_);
  states_[std::string(name)] = state;
}

std::string FileUtils::GetXmlFileString(std::string_view name) const {
  std::string path = GetFullPath(name), text, plain;
  if (!engine::FileExists(path)) return {};
  if (auto error = engine::ReadFile(path, text, kLargestSave)) {
    Report("GetXmlFileString", path + ": " + error.message());
    return {};
  }
  bool last = false;  // of two passwords, the one that gives JSON; if none does, what came out is told all the same
  auto isJson = [&](std::string& result) { return plain = std::move(result), last = true, !!engine::ParseJson(plain); };
  if (!Decipher(text, isJson) && !last) {
    Report("GetXmlFileString", "GetXmlFileString failed!!!!!!!!!!!!!!!!!!!!!! path:" + path);
  }
  return plain;
}

std::optional<engine::Json> FileUtils::Load(std::string_view name, Backup backup) const {
  std::string path = GetFullPath(name), spare = path + ".backup", broken = path + ".broken", fault;
  std::error_code unread;  // the disk's own word, which says nothing about the bytes
  auto read = [&](const std::string& from) -> std::optional<engine::Json> {
    std::string text;
    unread = engine::ReadFile(from, text, kLargestSave);
    if (unread) return {};
    std::optional<engine::Json> json;
    auto isStore = [&](const std::string& plain) { return (json = engine::ParseJson(plain)) && json->IsObject(); };
    if (Decipher(text, isStore) || isStore(text)) return json;  // a plain document is read as well
    fault = std::to_string(text.size()) + " bytes that are no save";
    return {};
  };

  bool there = false;
  if (!(unread = engine::LookForFile(path, there))) {
    if (!there) return {};
    if (auto json = read(path)) return SetState(name, {.sound = true}), json;
  }
  if (unread && unread != std::errc::file_too_large) {
    SetState(name, {.locked = true});
    Report("ReadXmlFile", path + ": " + unread.message());
    engine::Tell("The save file " + path + " cannot be read (" + unread.message() +
                 "). It stays as it is, and what is played now is not kept.");
    return {};
  }
  std::string what = path + ": " + (unread ? unread.message() : fault);
  // Names are changed, nothing is copied: that works on a full disk too.
  std::optional<engine::Json> json;
  if (backup == Backup::Yes && engine::FileExists(spare)) json = read(spare);
  std::error_code error = json ? engine::LinkFile(path, broken) : engine::RenameFile(path, broken);
  if (error) what += "; it cannot be kept aside: " + error.message();
  if (json) {
    what += "; the backup takes its place";
    error = engine::RenameFile(spare, path);
    if (error) what += ", but only in memory: " + error.message();
    SetState(name, {.sound = !error});
  }
  Report("ReadXmlFile", what);
  engine::Tell("A save file was damaged. " + what);
  return json;
}

void FileUtils::ReportMembers(std::string_view name, const std::vector<std::string>& problems) const {
  std::string path = GetFullPath(name), what = std::to_string(problems.size()) + " members that cannot be read";
  if (auto error = engine::LinkFile(path, path + ".broken")) what += "; it cannot be kept aside: " + error.message();
  Report("DeserializeObject", std::string(name) + ": " + what);
  engine::Tell("A save file was damaged. " + path + ": " + what);
}

bool FileUtils::WriteXmlThread(std::string_view name, std::string_view json, Backup backup) const {
  std::string path = GetFullPath(name);
  State state = StateOf(name);
  if (state.locked) return false;
  auto text = core::EncipherText(json, password_);
  std::error_code error = text ? engine::MakeFolders(localPath_) : std::make_error_code(std::errc::value_too_large);
  // What has not been read well never takes the place of a backup that may be sound.
  if (!error && backup == Backup::Yes && state.sound && engine::FileExists(path)) {
    error = engine::LinkFile(path, path + ".backup");
  }
  if (!error) error = engine::ReplaceFile(path, *text);
  if (error && !state.failing) {  // told once, not at every try
    Report("WriteXmlThread", path + ": " + error.message());
    engine::Tell("Saving fails: " + path + ": " + error.message());
  }
  SetState(name, {.sound = state.sound || !error, .failing = bool(error)});
  return !error;
}

std::string FileUtils::GetEncrpytPath(std::string_view path, const std::string& password) const {
  std::string result = folder_;
  while (true) {
    size_t end = path.find('/');
    result += "/" + core::EncipherText(path.substr(0, end), password).value_or("");
    if (end == path.npos) return result;
    path.remove_prefix(end + 1);
  }
}

std::optional<std::string> FileUtils::GetFileBytes(std::string_view folder, std::string_view name) const {
  std::string inner = std::string(folder) + "/" + std::string(name);
  for (const std::string& password : {password_, usualPassword_}) {
    std::string path = GetEncrpytPath(inner, password), bytes;
    if (!engine::FileExists(path)) continue;
    if (auto error = engine::ReadFile(path, bytes, kLargestSave)) {
      Report("GetFileBytes", path + ": " + error.message());
      return {};
    }
    // The disk holds the cipher's own bytes, and they hide a Base64 text.
    std::optional<std::string> plain;
    Decipher(core::ToBase64(bytes), [&](const std::string& text) { return !!(plain = core::FromBase64(text)); });
    return plain.value_or("");
  }
  return {};
}

bool FileUtils::CreateFileOverride(std::string_view name, std::string_view bytes) const {
  std::string path = GetEncrpytPath(name, password_);
  auto text = core::EncipherText(core::ToBase64(bytes), password_);
  std::error_code error =
      text ? engine::MakeFolders(path.substr(0, path.rfind('/'))) : std::make_error_code(std::errc::value_too_large);
  if (!error) error = engine::ReplaceFile(path, *core::FromBase64(*text));
  if (error) Report("CreateFileOverride", path + ": " + error.message());
  return !error;
}

void FileUtils::WriteError(std::string_view text) const {
  auto error = engine::WriteFile(folder_ + "/ErrorLog.txt", std::string(text) + "\r\n");
  if (error) Report("WriteError", error.message());
}
