// Files. Names are UTF-8; every function may be called from any thread and answers what went wrong, empty for nothing.
#pragma once

#include <cstddef>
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

// Who plays in a folder: the first to come, until this ends. Two would write over each other's files.
class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);  // made when it is missing
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;
  bool Taken() const { return taken_; }  // by somebody else

 private:
  int handle_ = -1;
  bool taken_ = false;
};

constexpr size_t kLargestFile = 256u << 20;

// A file larger than `limit` is refused before any memory is taken.
[[nodiscard]] std::error_code ReadFile(const std::string& path, std::string& bytes, size_t limit = kLargestFile);
// For what may be lost, such as caches: a crash in the middle leaves half a file.
[[nodiscard]] std::error_code WriteFile(const std::string& path, std::string_view bytes);
[[nodiscard]] std::error_code AppendFile(const std::string& path, std::string_view bytes);
// For what must not be lost: writes beside the old file, flushes to disk and renames over it. Whatever happens in
// between, the path holds either the old bytes or the new ones. One thread at a time for one path.
[[nodiscard]] std::error_code ReplaceFile(const std::string& path, std::string_view bytes);

bool FileExists(const std::string& path);
// The same for what must not be written over: "may not look" is an error, not "not there".
[[nodiscard]] std::error_code LookForFile(const std::string& path, bool& there);
[[nodiscard]] std::error_code MakeFolders(const std::string& path);
[[nodiscard]] std::error_code DeleteFile(const std::string& path);                         // a missing file is no error
[[nodiscard]] std::error_code RenameFile(const std::string& from, const std::string& to);  // over what is there
// Gives the file a second name, over what is there, without ever taking the first one away.
[[nodiscard]] std::error_code LinkFile(const std::string& from, const std::string& to);
// Names of the files in a folder, sorted.
[[nodiscard]] std::error_code ListFiles(const std::string& folder, std::vector<std::string>& names);

}  // namespace engine
