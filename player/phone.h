// A phone that kills the game: the next start finds what was on the disk in that moment, and nothing else.
//
//   TestPhone phone(content, folder, Game::Opening::Skipped);
//   phone.Kill();         // and starts anew
//   phone.play->BeginRun();
#pragma once

#include <unistd.h>

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "app/driver.h"
#include "save/save_thread.h"

class TestPhone {
 public:
  // onStart is called at each start, before the first frame.
  TestPhone(std::string content, std::string folder, Game::Opening opening, std::function<void(Driver&)> onStart = {})
      : onStart_(std::move(onStart)), content_(std::move(content)), folder_(std::move(folder)), opening_(opening) {
    std::filesystem::create_directories(folder_);
    Start();
  }

  void Kill() {
    Write();
    const std::filesystem::path kept = folder_.string() + ".kept";
    std::error_code torn = std::make_error_code(std::errc::io_error);
    while (torn) {  // the settings are written meanwhile
      std::filesystem::remove_all(kept);
      std::filesystem::copy(folder_, kept, std::filesystem::copy_options::recursive, torn);
    }
    play.reset();
    std::filesystem::remove_all(folder_);
    std::filesystem::rename(kept, folder_);
    Start();
  }
  void Restart() { play.reset(), Start(); }  // closed as it should be
  // Somebody takes another phone out of the pocket.
  void Change(const std::string& folder) {
    play.reset();
    folder_ = folder;
    std::filesystem::create_directories(folder_);
    Start();
  }

  std::unique_ptr<Driver> play;

 protected:
  // What is on its way to the disk gets there, however busy this machine is: the clock stands still meanwhile.
  static void Write() {
    while (LocalSave::SaveThread::Get().Writing()) {
      usleep(200);
      engine::MainQueue::Get().betweenFrames();
    }
  }

 private:
  void Start() {
    play = std::make_unique<Driver>(engine::EngineOptions{content_, folder_.string(), false, 720, 1280}, opening_);
    if (onStart_) onStart_(*play);
  }
  const std::function<void(Driver&)> onStart_;
  const std::string content_;
  std::filesystem::path folder_;
  const Game::Opening opening_;
};
