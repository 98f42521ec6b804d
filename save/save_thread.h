// Writes the player's stores to their files without holding the main thread.
//
// A change marks its file. Within two seconds one marked store after the other is copied on the main thread, and the
// save thread turns the copy into text, enciphers and writes it. What is marked meanwhile is written once more.
#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "engine/json.h"
#include "engine/service.h"
#include "engine/threads.h"
#include "save/file_utils.h"

namespace LocalSave {

// Of several marked files the run goes first, then equipment, then the main file, then the requests.
enum class EThreadWriteType { eBattle, eEquip, eNet, eLocal };

class SaveThread : public engine::Service<SaveThread> {
 public:
  using Text = std::function<std::string()>;  // the JSON of a copied store; runs on the save thread
  struct File {
    std::function<std::string()> name;  // asked at each write: some names carry the account's id
    std::function<Text()> copy;         // on the main thread
    FileUtils::Backup backup = FileUtils::Backup::No;
    std::function<void(bool good)> written = {};  // on the main thread; what could not be written is tried again
  };

  SaveThread();
  ~SaveThread();  // writes what is left, as Flush does

  void SetFile(EThreadWriteType kind, File file);
  // Marks a file; costs no more than that. The run is written 0.1 s after its last change, the others within 2 s.
  void DoThreadSave(EThreadWriteType kind);
  // What is marked is written now, beside the main thread: for what the player could not get again.
  void Soon();
  // Waits until everything marked is on disk: for pause and quit. False when something could not be written in time.
  bool Flush(std::chrono::milliseconds limit = std::chrono::seconds(3));
  bool Writing() const { return writing_.has_value(); }  // a file is on its way to the disk

 private:
  static constexpr int kKinds = 4;
  struct Job {
    EThreadWriteType kind{};
    std::string name;
    Text text;
    FileUtils::Backup backup{};
  };
  // Outlives this object when the disk hangs and the thread has to be left alone.
  struct Shared {
    std::mutex mutex;
    std::condition_variable changed;
    std::optional<Job> job;
    std::optional<bool> result;
    bool left = false;  // nobody waits for results any more
  };
  static void Work(Shared& shared);

  void Look();                  // two seconds after the first change
  void Continue();              // takes the last result and starts the next write
  bool Start(bool everything);  // false when nothing is due
  void TakeResult(bool result);

  File files_[kKinds];
  bool marked_[kKinds] = {};
  bool failed_[kKinds] = {};  // to be tried again after a pause
  bool runDue_ = false, restDue_ = false, lookPlanned_ = false;
  std::optional<EThreadWriteType> writing_;
  engine::MainQueue::Timer runTimer_;
  std::shared_ptr<Shared> shared_;
  engine::Worker worker_;
};

// For File::copy: a copy of the whole store.
template <class T>
SaveThread::Text CopyOf(const T& store) {
  return [copy = std::make_shared<const T>(store)] { return engine::WriteJson(engine::JsonFrom(*copy)); };
}

}  // namespace LocalSave
