// Small values that outlive the program: numbers and texts under a name. Main thread only.
#pragma once

#include <chrono>
#include <string>
#include <string_view>
#include <system_error>
#include <unordered_map>
#include <variant>

#include "engine/disk_writer.h"
#include "engine/service.h"

namespace engine {

class Settings : public Service<Settings> {
 public:
  // Reads the file. For one that makes no sense its backup is taken, else every setting has its default. One that the
  // disk does not show stays as it is: then nothing is stored until the next start.
  explicit Settings(std::string path);
  ~Settings();  // flushes

  // The default when there is no such entry or when it is of another kind.
  int GetInt(std::string_view key, int fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetText(std::string_view key, std::string_view fallback = {}) const;

  // Readable at once, on disk within a second.
  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

  bool Has(std::string_view key) const { return entries_.find(key) != entries_.end(); }
  void Delete(std::string_view key);
  void DeleteAll();

  // Everything is on disk when this returns without an error. For pause, quit and what must not be lost. Whoever pauses
  // is not held for ever by a disk that does not answer.
  std::error_code Flush(std::chrono::milliseconds limit = std::chrono::seconds(2));
  // Once a frame, with the real time in seconds: writes beside the main thread what has changed.
  void Step(double realTime);

  // Takes over every entry of another such file; false when that file cannot be read.
  bool Import(const std::string& path);
  const std::string& Path() const { return path_; }

 private:
  using Value = std::variant<int, float, std::string>;
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  };
  using Entries = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

  static size_t Read(std::string& bytes, Entries& entries);  // the entries that hold no value; kNonsense
  static std::error_code Write(const std::string& path, const Entries& entries, bool backup);

  template <class T>
  const T* Find(std::string_view key) const;
  void Set(std::string_view key, Value value);
  bool StartWriting();  // false when nothing is to be written
  std::error_code Written(std::error_code error);

  std::string path_;
  Entries entries_;
  std::error_code unread_;  // the file is there and may not be written over
  bool sound_ = false;      // what lies there may become the backup
  bool changed_ = false;
  bool faultTold_ = false;
  double nextWrite_ = 0;
  DiskWriter writer_;
};

}  // namespace engine
