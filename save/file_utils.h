// Where the save files lie, and how they are read and written. Made at start-up, after engine::Files and
// engine::Settings; then usable from any thread.
//
// A save file is the JSON of one store, enciphered. What is damaged is reported, kept aside under ".broken" and
// replaced by the backup, if there is one, else by a new store: no bytes in a file may stop the game. What the disk
// does not let us read is left alone, and nothing is written over it until the next start. Save files belong to the
// main thread; only what Writer answers may run on another one.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

#include "engine/files.h"
#include "engine/json.h"
#include "engine/service.h"

class FileUtils : public engine::Service<FileUtils> {
 public:
  FileUtils();

  const std::string& LocalPath() const { return localPath_; }  // the save folder
  std::string GetFullPath(std::string_view name) const { return localPath_ + "/" + std::string(name); }

  // Only what every start needs has a backup: an old run or an old request must not come back.
  enum class Backup { No, Yes };

  // What the player owns. One that is missing beside the other was lost, and its backup takes its place; who removes
  // both wants to begin anew.
  static constexpr const char *kMainFile = "localsave.txt", *kEquipFile = "localequip.txt";

  // Before anybody reads: the last start may have been killed when all was written and not yet in its place.
  void FinishLastSave() const;

  // Fills `store` from its save file. What the file does not hold, and everything when there is none, stays as it is.
  template <class T>
  void GetXml(std::string_view name, T& store, Backup backup = Backup::No) const;
  // The deciphered text; empty when there is no such file or when it does not decipher.
  std::string GetXmlFileString(std::string_view name) const;

  struct NewFile {
    std::string name;
    std::function<std::string()> json;
    Backup backup = Backup::No;
  };
  // What writes these files: all of them or, with an error, none. It needs nothing of this object any more. When the
  // save folder has vanished it makes a new one and answers no_such_file_or_directory: then everything belongs there.
  std::function<std::error_code()> Writer(const std::vector<NewFile>& files) const;
  void Written(const std::vector<std::string>& names, std::error_code error);  // what that has answered
  bool WriteXmlThread(std::string_view name, std::string_view json, Backup backup = Backup::No);  // one file, now
  // False for what may not be read. Without one of the files that every start needs, nothing is written at all: what is
  // played then belongs to nobody.
  bool MayWrite(std::string_view name) const;

  // Why nothing is kept of what is played now, for the player to know.
  enum class Trouble { None, Unread, Full, Refused };
  Trouble GetTrouble() const { return closed_ ? Trouble::Unread : trouble_; }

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
  // `read` counts what it could not take over.
  void Load(std::string_view name, Backup backup, const std::function<size_t(const engine::Json&)>& read) const;

  struct State {
    bool sound = false;   // what lies there was read well, or written: it may become the backup
    bool locked = false;  // it is there, but may not be read
  };
  State StateOf(std::string_view name) const;

  std::string folder_, localPath_;
  std::string password_, usualPassword_;
  mutable std::map<std::string, State, std::less<>> states_;  // of save files
  mutable bool closed_ = false;
  Trouble trouble_ = Trouble::None;
};

template <class T>
void FileUtils::GetXml(std::string_view name, T& store, Backup backup) const {
  const T usual = store;
  size_t fewest = engine::kNonsense;
  Load(name, backup, [&](const engine::Json& json) {
    T read = usual;
    std::vector<std::string> problems;
    engine::ReadJson(json, read, &problems);
    if (problems.size() < fewest) fewest = problems.size(), store = std::move(read);
    return problems.size();
  });
}
