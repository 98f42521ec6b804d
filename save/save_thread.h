// Writes the player's stores to their files without holding the main thread.
//
// A change marks its file. When the first mark is due, all marked stores are copied between two frames; beside the main
// thread the copies are turned into text, enciphered and written, and the next start finds all of them or none. So what
// is paid and what it was paid for stay together when both change in the same frame.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/disk_writer.h"
#include "engine/json.h"
#include "engine/service.h"
#include "engine/threads.h"
#include "save/file_utils.h"

namespace LocalSave {

enum class EThreadWriteType { eBattle, eEquip, eNet, eLocal, eLeft };

class SaveThread : public engine::Service<SaveThread> {
 public:
  using Text = std::function<std::string()>;  // the JSON of a copied store; runs beside the main thread
  struct File {
    std::function<std::string()> name;  // asked at each write: some names carry the account's id
    std::function<Text()> copy;         // on the main thread; none: there is nothing to keep
    FileUtils::Backup backup = FileUtils::Backup::No;
    std::function<void(bool good)> written = {};  // on the main thread; what could not be written is tried again
  };

  SaveThread();
  ~SaveThread();  // writes what is left, as Flush does

  void SetFile(EThreadWriteType kind, File file);
  // Marks a file; costs no more than that. The run is due 0.1 s after its last change, the others within 2 s.
  void DoThreadSave(EThreadWriteType kind);
  // What is marked now and in the next frames is on its way to the disk within 0.05 s: for whatever is paid or given.
  // Costs nothing, however often it is called.
  void Soon();
  // Waits until everything marked is on disk: for pause and quit. False when something could not be written in time.
  bool Flush(std::chrono::milliseconds limit = std::chrono::seconds(3));
  bool Writing() const { return writer_.Busy(); }  // something is on its way to the disk

 private:
  static constexpr int kKinds = 5;
  static constexpr double kNever = 1e300;

  void Step();                                   // between two frames
  bool Start();                                  // copies all that is marked; false when there is nothing to write
  bool Finish(std::chrono::milliseconds limit);  // takes the result; false while there is none
  bool Marked() const;

  File files_[kKinds];
  bool marked_[kKinds] = {}, writing_[kKinds] = {};
  std::vector<std::string> names_;         // of the files that are being written
  double runDue_ = kNever, due_ = kNever;  // in real time
  int failures_ = 0;                       // one after the other
  engine::DiskWriter writer_;
};

// For File::copy: a copy of the whole store.
template <class T>
SaveThread::Text CopyOf(const T& store) {
  return [copy = std::make_shared<const T>(store)] { return engine::WriteJson(engine::JsonFrom(*copy)); };
}

}  // namespace LocalSave
