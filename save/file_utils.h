// Where the save files lie, and how they are read and written. Made at start-up, after engine::Files and
// engine::Settings; then usable from any thread.
//
// A save file is the JSON of one store, enciphered. What is damaged is reported, kept aside under ".broken" and replaced
// by the backup, if there is one, else by a new store: no bytes in a file may stop the game. What the disk does not let
// us read is left alone, and nothing is written over it until the next start.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "engine/json.h"
#include "engine/service.h"

class FileUtils : public engine::Service<FileUtils> {
 public:
  FileUtils();

  const std::string& LocalPath() const { return localPath_; }  // the save folder
  std::string GetFullPath(std::string_view name) const { return localPath_ + "/" + std::string(name); }

  // Only what every start needs has a backup: an old run or an old request must not come back.
  enum class Backup { No, Yes };

  // Fills `store` from its save file. What the file does not hold, and everything when there is none, stays as it is.
  template <class T>
  void GetXml(std::string_view name, T& store, Backup backup = Backup::No) const;
  // The deciphered text; empty when there is no such file or when it does not decipher.
  std::string GetXmlFileString(std::string_view name) const;
  // The old file stays whole until the new one is on disk. False, with a report, when it cannot be written.
  bool WriteXmlThread(std::string_view name, std::string_view json, Backup backup = Backup::No) const;

  // Files that may lie beside the game's own data, names and contents enciphered: folder "data/config", name
  // "game_config.json". None when there is no such file, empty when it does not decipher.
  std::optional<std::string> GetFileBytes(std::string_view folder, std::string_view name) const;
  bool CreateFileOverride(std::string_view path, std::string_view bytes) const;

  // Keeps the last error for whoever looks for it, in "ErrorLog.txt".
  void WriteError(std::string_view text) const;

 private:
  // The first password with which `take` accepts the text: a wrong one may decipher too, to nonsense.
  template <class Take>
  bool Decipher(std::string_view text, Take&& take) const;
  std::string GetEncrpytPath(std::string_view path, const std::string& password) const;
  std::optional<engine::Json> Load(std::string_view name, Backup backup) const;
  void ReportMembers(std::string_view name, const std::vector<std::string>& problems) const;

  struct State {
    bool sound = false;    // what lies there was read well, or written
    bool locked = false;   // it is there, but may not be read
    bool failing = false;  // the last write failed, and that has been told
  };
  State StateOf(std::string_view name) const;
  void SetState(std::string_view name, State state) const;

  std::string folder_, localPath_;
  std::string password_, usualPassword_;
  mutable std::mutex mutex_;
  mutable std::map<std::string, State, std::less<>> states_;  // of save files
};

template <class T>
void FileUtils::GetXml(std::string_view name, T& store, Backup backup) const {
  auto json = Load(name, backup);
  if (!json) return;
  std::vector<std::string> problems;
  if (!engine::ReadJson(*json, store, &problems)) ReportMembers(name, problems);
}
