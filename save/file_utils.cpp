#include "save/file_utils.h"

#include "core/cipher.h"
#include "core/doors.h"
#include "core/password.h"
#include "engine/files.h"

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

std::optional<std::string> FileUtils::Decipher(std::string_view text) const {
  auto plain = core::DecipherText(text, password_);
  return plain || password_ == usualPassword_ ? plain : core::DecipherText(text, usualPassword_);
}

std::string FileUtils::GetXmlFileString(std::string_view name) const {
  std::string path = GetFullPath(name), text;
  if (!engine::FileExists(path)) return {};
  if (auto error = engine::ReadFile(path, text, kLargestSave)) {
    Report("GetXmlFileString", path + ": " + error.message());
    return {};
  }
  auto plain = Decipher(text);
  if (!plain) Report("GetXmlFileString", "GetXmlFileString failed!!!!!!!!!!!!!!!!!!!!!! path:" + path);
  return plain.value_or("");
}

std::optional<engine::Json> FileUtils::Load(std::string_view name, Backup backup) const {
  std::string path = GetFullPath(name), spare = path + ".backup";
  if (!engine::FileExists(path)) return {};

  std::string text, fault;
  auto read = [&](const std::string& from) -> std::optional<engine::Json> {
    if (auto error = engine::ReadFile(from, text, kLargestSave)) {
      fault = error.message();
      return {};
    }
    auto plain = Decipher(text);
    auto json = engine::ParseJson(plain ? *plain : text);  // a plain document is read as well
    if (json && json->IsObject()) return json;
    fault = std::to_string(text.size()) + " bytes that are no save";
    return {};
  };

  if (auto json = read(path)) return json;
  std::string what = path + ": " + fault;
  if (auto error = engine::LinkFile(path, path + ".broken")) what += "; it cannot be kept aside: " + error.message();
  std::optional<engine::Json> json;
  if (backup == Backup::Yes && engine::FileExists(spare)) json = read(spare);
  // Whatever was chosen here is what the next start finds too, even when nothing is saved until then.
  if (json) {
    what += "; the backup takes its place";
    if (auto error = engine::ReplaceFile(path, text)) what += ", but cannot be written: " + error.message();
  } else if (auto error = engine::DeleteFile(path)) {
    what += "; it cannot be removed: " + error.message();
  }
  Report("ReadXmlFile", what);
  return json;
}

void FileUtils::ReportMembers(std::string_view name, const std::vector<std::string>& problems) {
  Report("DeserializeObject", std::string(name) + ": members that cannot be read: " + std::to_string(problems.size()));
}

bool FileUtils::WriteXmlThread(std::string_view name, std::string_view json, Backup backup) const {
  std::string path = GetFullPath(name);
  auto text = core::EncipherText(json, password_);
  std::error_code error = text ? engine::MakeFolders(localPath_) : std::make_error_code(std::errc::value_too_large);
  if (!error && backup == Backup::Yes && engine::FileExists(path)) error = engine::LinkFile(path, path + ".backup");
  if (!error) error = engine::ReplaceFile(path, *text);
  if (error) Report("WriteXmlThread", path + ": " + error.message());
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
    auto text = Decipher(core::ToBase64(bytes));
    return text ? core::FromBase64(*text).value_or("") : "";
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
