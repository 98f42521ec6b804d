// A phone whose game can be killed, with a folder of its own that goes when it does.
//
//   Phone phone;
//   phone.Pass(30);       // frames, as fast as the disk keeps up with them
//   phone.Kill();         // and starts anew
//   phone.play->BeginRun();
#pragma once

#include "player/phone.h"

class Phone : public TestPhone {
 public:
  Phone() : TestPhone(PACKED_CONTENT, NewFolder(), Game::Opening::Skipped) { play->Frames(5); }
  ~Phone() {
    play.reset();
    std::filesystem::remove_all(Folder());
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
    TestPhone::Kill();
    play->Frames(5);
  }

 private:
  static std::filesystem::path Folder() {
    return std::filesystem::temp_directory_path() / ("tolvane_phone" + std::to_string(getpid()));
  }
  static std::string NewFolder() { return std::filesystem::remove_all(Folder()), Folder(); }
};
