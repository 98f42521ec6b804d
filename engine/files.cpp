/*
 * Reads, writes and replaces files through POSIX calls and hands failures on as error codes. What
 * must survive a crash goes first to a name ending in ".new", is flushed, and gets its real name
 * by a rename. For sets of files a list named "ready" comes on top: ReplaceFiles writes it once
 * the new files are on disk, and FinishReplacing moves what it names and then deletes it.
 * FinishReplacing therefore has to run before ReadKept or anybody else reads such a folder.
 * ReadKept falls back on the ".backup" files that ReplaceFiles keeps.
 */
#include "engine/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/log.h"

namespace engine {
namespace {

// Has to be called right after the call that failed, since a later one may change errno. The
// generic category lets callers compare the answer with std::errc values.
std::error_code LastError() { return {errno, std::generic_category()}; }

// Owns one descriptor and closes it on whichever way a function is left. O_CLOEXEC keeps it from
// programs that this process starts; the mode 0644 matters only when O_CREAT makes a file.
class OpenFile {
 public:
  OpenFile(const std::string& path, int flags) : handle_(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
  ~OpenFile() {
    if (handle_ >= 0) close(handle_);
  }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  explicit operator bool() const { return handle_ >= 0; }
  int Handle() const { return handle_; }

  std::error_code Write(std::string_view bytes) const {
    // write may take fewer bytes than offered: if 4 of 10 go through, the next round offers the
    // other 6. A call that a signal interrupted is repeated.
    while (!bytes.empty()) {
      ssize_t count = write(handle_, bytes.data(), bytes.size());
      if (count >= 0) {
        bytes.remove_prefix(size_t(count));
      } else if (errno != EINTR) {
        return LastError();
      }
    }
    return {};
  }
  std::error_code Sync() const { return fsync(handle_) == 0 ? std::error_code() : LastError(); }
  // Some file systems tell only here that a write has failed.
  std::error_code Close() { return close(std::exchange(handle_, -1)) == 0 ? std::error_code() : LastError(); }

 private:
  int handle_;
};

// Cuts the file to nothing before the first byte is written, so a failure leaves it incomplete.
// Callers with something to lose therefore hand in a ".new" name and not the real one.
std::error_code WriteWith(const std::string& path, std::string_view bytes, bool sync) {
  OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
  if (!file) return LastError();
  if (auto error = file.Write(bytes)) return error;
  if (sync) {
    if (auto error = file.Sync()) return error;
  }
  // The earlier returns leave closing to the destructor, which drops the answer; here it still
  // decides whether the write counts.
  return file.Close();
}

// New names reach the disk with their folder. Where folders cannot be flushed they still hold for whoever is killed.
void SyncFolder(const std::string& folder) {
  // A bare name such as "scores" has an empty parent path, and its folder is the current one.
  OpenFile open(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY);
  if (open) (void)open.Sync();
}

// Of the files that are replaced together.
std::string ListIn(const std::string& folder) { return folder + "/ready"; }
std::string Beside(const std::string& folder, std::string_view name) {
  return folder + "/" + std::string(name) + ".new";
}

}  // namespace

Files::Files(std::string folder) : folder_(std::move(folder)), fresh_(folder_.empty()) {
  std::error_code error;
  if (fresh_) {
    folder_ = (std::filesystem::temp_directory_path(error) / "tolvane-XXXXXX").string();
    // mkdtemp overwrites the six X in place, which is how folder_ gets its final name.
    if (!mkdtemp(folder_.data())) error = LastError();
  } else {
    error = MakeFolders(folder_);
  }
  if (error) Report(LogKind::Error, "the folder for stored files cannot be made: " + folder_ + ": " + error.message());
}

// Only a folder that the constructor named itself is removed, with all that is in it; one that was
// handed in stays.
Files::~Files() {
  std::error_code ignored;
  if (fresh_) std::filesystem::remove_all(folder_, ignored);
}

std::string Files::UsualFolder() {
  // A variable that is set but empty counts as unset, so the search goes on to the next one.
  auto set = [](const char* name) {
    const char* value = std::getenv(name);
    return std::string(value ? value : "");
  };
  if (auto data = set("XDG_DATA_HOME"); !data.empty()) return data + "/tolvane";
  if (auto home = set("HOME"); !home.empty()) return home + "/.local/share/tolvane";
  return "tolvane-files";
}

// Whoever was killed a moment ago may still be on the way out.
FolderLock::FolderLock(const std::string& folder) {
  constexpr std::chrono::milliseconds kPatience(1000), kPause(20);
  if (MakeFolders(folder)) return;  // told by whoever wants to write there
  if (auto error = MakeOwnFolder(folder)) {
    Report(LogKind::Warning, "others may look into " + folder + ": " + error.message());
  }
  handle_ = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
  // Only a lock held elsewhere counts as taken; without a handle, or after another fault of flock,
  // the folder passes as free. LOCK_NB makes flock answer at once, so the waiting is limited by
  // kPatience: about 50 tries, 20 ms apart.
  auto taken = [this] { return handle_ >= 0 && flock(handle_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; };
  const auto end = std::chrono::steady_clock::now() + kPatience;
  while ((taken_ = taken()) && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(kPause);
}
// Closing gives the lock back, and the system does the same for a process that dies. The file
// itself stays: were it deleted, one process could hold the old file while another locks a new one
// of the same name.
FolderLock::~FolderLock() {
  if (handle_ >= 0) close(handle_);
}

std::error_code ReadFile(const std::string& path, std::string& bytes, size_t limit) {
  bytes.clear();
  OpenFile file(path, O_RDONLY);
  if (!file) return LastError();
  struct stat info;
  // Asks the open file, not the path, so that the size belongs to the very file that is read, even
  // if another is renamed over it.
  if (fstat(file.Handle(), &info) != 0) return LastError();
  if (S_ISDIR(info.st_mode)) return std::make_error_code(std::errc::is_a_directory);
  if (size_t(info.st_size) > limit) return std::make_error_code(std::errc::file_too_large);
  bytes.resize(size_t(info.st_size));
  size_t done = 0;
  while (done < bytes.size()) {
    ssize_t count = read(file.Handle(), bytes.data() + done, bytes.size() - done);
    if (count == 0) break;  // cut short meanwhile
    if (count > 0) {
      done += size_t(count);
    } else if (errno != EINTR) {
      auto error = LastError();
      bytes.clear();
      return error;
    }
  }
  // If 100 bytes were announced and 60 came, 60 remain. Bytes added after the size was taken are
  // not read.
  bytes.resize(done);
  return {};
}

std::error_code WriteFile(const std::string& path, std::string_view bytes) { return WriteWith(path, bytes, false); }

std::error_code ReplaceFile(const std::string& path, std::string_view bytes) {
  std::string beside = path + ".new";
  // The flush comes before the rename: otherwise the new name could reach the disk ahead of the
  // bytes, and a power cut would leave an empty or partial file.
  if (auto error = WriteWith(beside, bytes, true)) {
    unlink(beside.c_str());
    return error;
  }
  if (auto error = RenameFile(beside, path)) {
    unlink(beside.c_str());
    return error;
  }
  SyncFolder(std::filesystem::path(path).parent_path().string());
  return {};
}

// Only when nothing more has to be written: on a full disk the last backup stays what it is.
static std::error_code KeepOld(const std::string& folder, const std::vector<NewFile>& files) {
  for (const NewFile& file : files) {
    const std::string path = folder + "/" + file.name;
    if (!file.backup || !FileExists(path)) continue;
    // A second name, not a copy, where the file system allows it: once the new file is renamed
    // over the path, the old bytes live on under ".backup".
    if (auto error = LinkFile(path, path + ".backup")) return error;
  }
  return {};
}

// The new files are written beside the old ones. Then a list of their names appears, which makes them count: from there
// on they are put into place, by the next start if need be. The list goes when all stand there.
std::error_code ReplaceFiles(const std::string& folder, const std::vector<NewFile>& files) {
  // A list left from an earlier run has to go before anything is written below. It would otherwise
  // vouch for ".new" files that are only half written.
  if (FinishReplacing(folder)) {  // one of the last ones has no place, which must not hold up the others for ever
    if (auto error = DeleteFile(ListIn(folder))) return error;
    SyncFolder(folder);
  }
  std::string names;
  std::error_code error;
  for (const NewFile& file : files) {
    if (!error) error = WriteWith(Beside(folder, file.name), file.bytes, true);
    // FinishReplacing splits the list at line breaks, so a name may not contain one.
    names += file.name + "\n";
  }
  // One file needs no list, as a single rename is already all or nothing.
  if (!error && files.size() > 1) error = ReplaceFile(ListIn(folder), names);
  // Backups are made while the old files still stand under their names. If that fails, the list is
  // withdrawn before the ".new" files are deleted.
  if (!error && (error = KeepOld(folder, files))) (void)DeleteFile(ListIn(folder));
  // From here on a failure does not clean up the ".new" files: the list still names them, and a
  // later FinishReplacing tries again.
  if (!error && files.size() > 1) return FinishReplacing(folder);
  if (!error && files.size() == 1) error = RenameFile(Beside(folder, files[0].name), folder + "/" + files[0].name);
  if (!error) return SyncFolder(folder), error;
  for (const NewFile& file : files) (void)DeleteFile(Beside(folder, file.name));
  return error;
}

std::error_code FinishReplacing(const std::string& folder) {
  std::string names;
  std::error_code error = ReadFile(ListIn(folder), names);
  if (error) return error == std::errc::no_such_file_or_directory ? std::error_code() : error;
  for (size_t begin = 0, end; (end = names.find('\n', begin)) != names.npos; begin = end + 1) {
    std::string name = names.substr(begin, end - begin);
    std::error_code fault = RenameFile(Beside(folder, name), folder + "/" + name);
    // A missing ".new" file means that an interrupted run has already moved it, so this function
    // can be repeated.
    if (fault && fault != std::errc::no_such_file_or_directory) error = fault;  // the others stand in place already
  }
  // The renames must be on disk before the list goes. In the other order a power cut could leave
  // some files new, some old and nothing to tell which.
  SyncFolder(folder);
  if (!error) error = DeleteFile(ListIn(folder));
  if (!error) SyncFolder(folder);  // a list that came back would make half of the next files count
  return error;
}

Reading ReadKept(const std::string& path, size_t limit, Spare use, const std::function<size_t(std::string&)>& read) {
  Reading found;
  std::string spare = path + ".backup", broken = path + ".broken", bytes;
  if ((found.unread = LookForFile(path, found.there))) return found;
  if (!found.there && (use != Spare::ForMissing || !FileExists(spare))) return found;
  if (found.there) found.unread = ReadFile(path, bytes, limit);
  // The size is noted before `read` gets the bytes, which it may change. kNonsense is the largest
  // size_t, so a file that is missing or too large loses to a backup with any lower count.
  size_t size = bytes.size(), faults = kNonsense;
  if (!found.there) {
    found.fault = "it is missing";
  } else if (!found.unread) {
    faults = read(bytes);
    if ((found.sound = faults == 0)) return found;
    found.fault = faults == kNonsense ? std::to_string(size) + " bytes that make no sense"
                                      : std::to_string(faults) + " members that cannot be read";
  } else if (found.unread == std::errc::file_too_large) {
    // Too large counts as damage, not as unreadable: `unread` is cleared, so the path may be
    // written over again.
    found.fault = std::exchange(found.unread, {}).message();
  } else {
    return found;
  }
  // Names are changed, nothing is copied: that works on a full disk too.
  bool better = use != Spare::None && FileExists(spare) && !ReadFile(spare, bytes, limit) && read(bytes) < faults;
  std::error_code error;
  // A link keeps the path filled while its content is still of use or a backup is about to be
  // renamed over it. Only a file that is nonsense throughout, with no better backup, leaves its
  // path empty.
  if (found.there) error = better || faults != kNonsense ? LinkFile(path, broken) : RenameFile(path, broken);
  if (error) found.fault += "; it cannot be kept aside: " + error.message();
  if (better) {
    found.fault += "; the backup takes its place";
    // This uses up the backup: its name is gone until another one is made.
    error = RenameFile(spare, path);
    if (error) found.fault += ", but only in memory: " + error.message();
    found.sound = !error;
  }
  return found;
}

bool FileExists(const std::string& path) {
  std::error_code ignored;
  return std::filesystem::is_regular_file(path, ignored);
}

std::error_code LookForFile(const std::string& path, bool& there) {
  std::error_code error;
  auto status = std::filesystem::status(path, error);
  // status reports a missing file as an error too, which is dropped here. Where looking is
  // forbidden the type is not not_found, so `there` becomes true and the error goes out with it.
  there = status.type() != std::filesystem::file_type::not_found;
  return there ? error : std::error_code();
}

std::error_code MakeFolders(const std::string& path) {
  std::error_code error;
  std::filesystem::create_directories(path, error);
  return error;
}

std::error_code MakeOwnFolder(const std::string& path) {
  if (auto error = MakeFolders(path)) return error;
  // Set on every call, since the folder may have existed before; its parents keep the rights they
  // have.
  return chmod(path.c_str(), 0700) == 0 ? std::error_code() : LastError();
}

std::error_code DeleteFile(const std::string& path) {
  return unlink(path.c_str()) == 0 || errno == ENOENT ? std::error_code() : LastError();
}

std::error_code RenameFile(const std::string& from, const std::string& to) {
  return rename(from.c_str(), to.c_str()) == 0 ? std::error_code() : LastError();
}

std::error_code LinkFile(const std::string& from, const std::string& to) {
  std::string beside = to + ".new";
  if (auto error = DeleteFile(beside)) return error;
  // link refuses a name that is taken, so the second name is made beside the target and then
  // renamed over it. Until then the old target stays.
  if (link(from.c_str(), beside.c_str()) != 0) {
    // A source that is missing cannot be copied either.
    if (errno == ENOENT) return LastError();
    // No second names on this file system: a copy does as well.
    std::string bytes;
    if (auto error = ReadFile(from, bytes)) return error;
    return ReplaceFile(to, bytes);
  }
  auto error = RenameFile(beside, to);
  (void)DeleteFile(beside);  // renaming a name over its own twin leaves both
  return error;
}

std::error_code ListFiles(const std::string& folder, std::vector<std::string>& names) {
  names.clear();
  std::error_code error;
  for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    std::error_code ignored;
    if (entry->is_regular_file(ignored)) names.push_back(entry->path().filename().string());
  }
  // Directories are listed in no particular order. After an error the names found so far are still
  // handed out.
  std::sort(names.begin(), names.end());
  return error;
}

}  // namespace engine
