// A phone that kills the game: the next start finds what was on the disk in that moment, and nothing else.
//
//   Phone phone;
//   phone.Pass(30);       // frames, as fast as the disk keeps up with them
//   phone.Kill();         // and starts anew
//   phone.play->BeginRun();
#pragma once

#include <unistd.h>

#include <filesystem>
#include <memory>
#include <string>

#include "app/driver.h"
#include "save/save_thread.h"

class Phone {
 public:
  Phone() : folder_(std::filesystem::temp_directory_path() / ("tolvane_phone" + std::to_string(getpid()))) {
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_);
    Start();
  }
  ~Phone() {
    play.reset();
    std::filesystem::remove_all(folder_);
  }

  void Pass(int frames) {
    for (int i = 0; i < frames; ++i) {
      play->Frames(1);
      Write();
    }
  }
  bool Until(int frames, const std::function<bool()>& holds) {
    for (int i = 0; i < frames && !holds(); ++i) Pass(1);
    return holds();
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

  std::unique_ptr<Driver> play;

 private:
  // What is on its way to the disk gets there, however busy this machine is: the clock stands still meanwhile.
  static void Write() {
    while (LocalSave::SaveThread::Get().Writing()) {
      usleep(200);
      engine::MainQueue::Get().betweenFrames();
    }
  }
  void Start() {
    play = std::make_unique<Driver>(engine::EngineOptions{PACKED_CONTENT, folder_.string(), false, 720, 1280},
                                    Game::Opening::Skipped);
    play->Frames(5);
  }
  std::filesystem::path folder_;
};
