/*
 * Turns stores into enciphered files and back, and remembers in states_ how each save file fared.
 * Load records whether a file was sound or could not be read; MayWrite and Writer go by that, and
 * Written brings it up to date after a write. So FinishLastSave comes before the reading, Load
 * before the writing, and Written after whatever Writer answered has run. Once closed_ is set it
 * stays set, and MayWrite then refuses all save files. The files beside the game's data take a
 * path of their own, with enciphered names.
 */
#include "save/file_utils.h"

#include "core/cipher.h"
#include "core/error_reports.h"
#include "core/password.h"
#include "engine/files.h"
#include "engine/log.h"

namespace {

// 64 * 1,048,576 = 67,108,864 bytes, the limit handed to each read here.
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
  // From here on both passwords are equal, so Decipher makes one attempt instead of two.
  if (!core::PasswordKey(password_)) {
    Report("EncryptKey", "the save password is too short: the usual one holds");
    password_ = usualPassword_;
  }
  if (auto error = engine::MakeOwnFolder(localPath_)) Report("LocalPath", localPath_ + ": " + error.message());
}

template <class Take>
bool FileUtils::Decipher(std::string_view text, Take&& take) const {
  // The player's current password goes first, then the usual one, so files written under either
  // can be read. `take` may run twice and must cope with a first text that it turned down.
  for (const std::string* password : {&password_, &usualPassword_}) {
    auto plain = core::DecipherText(text, *password);
    if (plain && take(*plain)) return true;
    if (password_ == usualPassword_) break;
  }
  return false;
}

FileUtils::State FileUtils::StateOf(std::string_view name) const {
  // A name that was not read yet is neither sound nor locked: it may be written, but what lies
  // there does not become a backup.
  auto found = states_.find(name);
  return found == states_.end() ? State() : found->second;
}

bool FileUtils::MayWrite(std::string_view name) const { return !closed_ && !StateOf(name).locked; }

void FileUtils::FinishLastSave() const {
  // A failure other than is_a_directory closes all saving for this run; that one is reported and
  // leaves saving open.
  std::error_code error = engine::FinishReplacing(localPath_);
  if (!error) return;
  Report("FinishLastSave", localPath_ + ": " + error.message());
  // Old files lie among new ones. The next start may bring them together, if nobody builds on them now.
  closed_ = closed_ || error != std::errc::is_a_directory;
}

std::string FileUtils::GetXmlFileString(std::string_view name) const {
  std::string path = GetFullPath(name), text, plain;
  if (!engine::FileExists(path)) return {};
  if (auto error = engine::ReadFile(path, text, kLargestSave)) {
    Report("GetXmlFileString", path + ": " + error.message());
    return {};
  }
  bool last = false;  // of two passwords, the one that gives JSON; if none does, what came out is told all the same
  // The text is kept before it is tested, so when no password gives JSON the last deciphered text
  // is still answered. `last` tells that case from one where nothing deciphered, and only the
  // latter is reported as failed.
  auto isJson = [&](std::string& result) { return plain = std::move(result), last = true, !!engine::ParseJson(plain); };
  if (!Decipher(text, isJson) && !last) {
    Report("GetXmlFileString", "GetXmlFileString failed!!!!!!!!!!!!!!!!!!!!!! path:" + path);
  }
  return plain;
}

void FileUtils::Load(std::string_view name, Backup backup,
                     const std::function<size_t(const engine::Json&)>& read) const {
  std::string path = GetFullPath(name);
  const char* other = name == kMainFile ? kEquipFile : name == kEquipFile ? kMainFile : nullptr;
  const bool lost = other && engine::FileExists(GetFullPath(other));  // if it is not there
  using engine::Spare;
  // With localsave.txt gone but localequip.txt there, the backup may stand in for the missing
  // file. With both gone a missing file counts as a new beginning, and the backup serves only for
  // damage.
  const Spare spare = backup == Backup::No ? Spare::None : lost ? Spare::ForMissing : Spare::ForDamaged;
  engine::Reading found = engine::ReadKept(path, kLargestSave, spare, [&](std::string& text) {
    std::optional<engine::Json> json;
    // Being JSON is not enough: a bare number or a list is turned down, since a store is an
    // object. The parsed document stays in `json` for `read` below.
    auto isStore = [&](const std::string& plain) { return (json = engine::ParseJson(plain)) && json->IsObject(); };
    if (!Decipher(text, isStore) && !isStore(text)) return engine::kNonsense;  // a plain document is read as well
    return read(*json);
  });
  states_[std::string(name)] = {.sound = found.sound, .locked = bool(found.unread)};
  if (found.unread) {
    // A file without a backup locks only itself; one that every start needs stops all writing.
    closed_ = closed_ || backup == Backup::Yes;
    Report("ReadXmlFile", path + ": " + found.unread.message());
    engine::Tell("The save file " + path + " cannot be read (" + found.unread.message() +
                 "). It stays as it is, and what is played now is not kept.");
  } else if (!found.fault.empty()) {
    Report("ReadXmlFile", path + ": " + found.fault);
    engine::Tell("A save file was damaged. " + path + ": " + found.fault);
  }
}

std::function<std::error_code()> FileUtils::Writer(const std::vector<NewFile>& files) const {
  struct One {
    NewFile file;
    bool backup;
  };
  std::vector<One> all;
  // What has not been read well never takes the place of a backup that may be sound.
  for (auto& file : files) all.push_back({file, file.backup == Backup::Yes && StateOf(file.name).sound});
  // Folder, password and the choice of backups are copied here, on the caller's thread, so the
  // function can run elsewhere without touching states_. The json functions are called only when
  // it runs, so whatever they refer to must live until then.
  return [folder = localPath_, password = password_, all = std::move(all)]() -> std::error_code {
    bool there = false;
    if (auto error = engine::LookForFile(folder, there)) return error;
    if (!there) {
      auto error = engine::MakeOwnFolder(folder);
      return error ? error : std::make_error_code(std::errc::no_such_file_or_directory);
    }
    std::vector<engine::NewFile> enciphered;
    // All texts are enciphered before the first file is touched, so one that is too large leaves
    // the whole set on disk as it was.
    for (auto& [file, backup] : all) {
      auto text = core::EncipherText(file.json(), password);
      if (!text) return std::make_error_code(std::errc::value_too_large);
      enciphered.push_back({file.name, std::move(*text), backup});
    }
    return engine::ReplaceFiles(folder, enciphered);
  };
}

void FileUtils::Written(const std::vector<std::string>& names, std::error_code error) {
  if (!error) {
    for (auto& name : names) states_[name].sound = true;
    trouble_ = Trouble::None;
    return;
  }
  // Three failures in a row give one message; a success sets trouble_ back to None, and the next
  // failure is told again. The kind of trouble is still updated each time.
  bool known = trouble_ != Trouble::None;  // told once, not at every try
  bool full = error == std::errc::no_space_on_device || error == std::errc::file_too_large || error.value() == EDQUOT;
  trouble_ = full ? Trouble::Full : Trouble::Refused;
  if (known) return;
  Report("WriteXmlThread", localPath_ + ": " + error.message());
  engine::Tell("Saving fails: " + localPath_ + ": " + error.message());
}

bool FileUtils::WriteXmlThread(std::string_view name, std::string_view json, Backup backup) {
  if (!MayWrite(name)) return false;
  auto write = Writer({{std::string(name), [&] { return std::string(json); }, backup}});
  std::error_code error = write();
  // The first try has made the vanished folder and written nothing, so the same writer can simply
  // run again.
  if (error == std::errc::no_such_file_or_directory) error = write();
  Written({std::string(name)}, error);
  return !error;
}

std::string FileUtils::GetEncrpytPath(std::string_view path, const std::string& password) const {
  std::string result = folder_;
  // Each part is enciphered by itself and the slashes stay: "data/config/a.json" becomes two
  // folders and a file. A name must encipher the same way each time, or GetFileBytes would not
  // find what CreateFileOverride wrote.
  while (true) {
    size_t end = path.find('/');
    result += "/" + core::EncipherText(path.substr(0, end), password).value_or("");
    if (end == path.npos) return result;
    path.remove_prefix(end + 1);
  }
}

std::optional<std::string> FileUtils::GetFileBytes(std::string_view folder, std::string_view name) const {
  std::string inner = std::string(folder) + "/" + std::string(name);
  // The password shapes the path too, so the file is looked for under both. The first path that
  // exists decides, even if its contents cannot be read or deciphered.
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
  // The reverse of GetFileBytes: the bytes become Base64, that is enciphered, and the cipher's
  // Base64 is turned back into raw bytes for the disk.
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
