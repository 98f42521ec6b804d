// Files. Names are UTF-8; every function may be called from any thread and answers what went wrong, empty for nothing.
#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "engine/service.h"

namespace engine {

// The folder in which the app keeps what it stores. Fixed from the start, so that any thread may ask for it.
class Files : public Service<Files> {
 public:
  explicit Files(std::string folder);  // made when it is missing; no name: a fresh one that ends with this object
  ~Files();
  const std::string& Folder() const { return folder_; }
  std::string Path(std::string_view name) const { return folder_ + "/" + std::string(name); }

  static std::string UsualFolder();  // of this user on this machine

 private:
  std::string folder_;
  bool fresh_;
};

// Who plays in a folder: the first to come, until this ends. Two would write over each other's files. What lies there
// is nobody else's business: from now on only this user may look into it.
class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);  // made when it is missing
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;
  bool Taken() const { return taken_; }  // by somebody else, and still so after a second

 private:
  int handle_ = -1;
  bool taken_ = false;
};

constexpr size_t kLargestFile = 256u << 20;

// A file larger than `limit` is refused before any memory is taken.
[[nodiscard]] std::error_code ReadFile(const std::string& path, std::string& bytes, size_t limit = kLargestFile);
// For what may be lost, such as caches: a crash in the middle leaves half a file.
[[nodiscard]] std::error_code WriteFile(const std::string& path, std::string_view bytes);
// For what must not be lost: writes beside the old file, flushes to disk and renames over it. Whatever happens in
// between, the path holds either the old bytes or the new ones. One thread at a time for one path.
[[nodiscard]] std::error_code ReplaceFile(const std::string& path, std::string_view bytes);

// The same for files of one folder that belong together: whenever the program ends, FinishReplacing leaves all of them
// new or all of them old. One thread at a time for one folder.
struct NewFile {
  std::string name, bytes;
  bool backup = false;  // the file whose place it takes stays under its name and ".backup"
};
[[nodiscard]] std::error_code ReplaceFiles(const std::string& folder, const std::vector<NewFile>& files);
// At the start, before anybody reads there.
[[nodiscard]] std::error_code FinishReplacing(const std::string& folder);

// Reads a file that must not be lost. `read` counts the faults in its bytes; when there are some it is called again
// with those of the backup, if that may stand in, and keeps what it has read with fewer. What had faults stays aside as
// "NAME.broken", and a better backup ("NAME.backup") takes its place. What the disk does not show is left alone.
struct Reading {
  bool there = false;
  bool sound = false;      // without a fault: it may become the next backup
  std::error_code unread;  // it is there, but may not be read: nobody may write over it
  std::string fault;       // what was wrong and what was done, for a report
};
constexpr size_t kNonsense = size_t(-1);            // faults all over
enum class Spare { None, ForDamaged, ForMissing };  // the last one stands in for a damaged file as well
Reading ReadKept(const std::string& path, size_t limit, Spare use, const std::function<size_t(std::string&)>& read);

bool FileExists(const std::string& path);
// The same for what must not be written over: "may not look" is an error, not "not there".
[[nodiscard]] std::error_code LookForFile(const std::string& path, bool& there);
[[nodiscard]] std::error_code MakeFolders(const std::string& path);
[[nodiscard]] std::error_code MakeOwnFolder(const std::string& path);  // nobody else may look into it
[[nodiscard]] std::error_code DeleteFile(const std::string& path);     // a missing file is no error
[[nodiscard]] std::error_code RenameFile(const std::string& from, const std::string& to);  // over what is there
// Gives the file a second name, over what is there, without ever taking the first one away.
[[nodiscard]] std::error_code LinkFile(const std::string& from, const std::string& to);
// Names of the files in a folder, sorted.
[[nodiscard]] std::error_code ListFiles(const std::string& folder, std::vector<std::string>& names);

}  // namespace engine
