// What `runs` takes pictures of: a stretch of a fight, and the moment in which most shots are in the air.
#pragma once

#include <string>
#include <vector>

#include "player/player.h"
#include "tools/sheet.h"

// Every third frame of a fight, or fewer, side by side, once one has lasted so long.
struct Film {
  static constexpr int kPictures = 20, kAcross = 10, kWidth = 180, kHeight = 320;
  int room = -1, begin = 600, every = 3;  // frames
  engine::Picture strip{};

  void Take(Driver& play, int frame, const std::string& name) {
    int index = (frame - begin) / every;
    if (frame < begin || (frame - begin) % every != 0 || index >= kPictures) return;
    if (index == 0) strip = Sheet(kWidth * kAcross, kHeight * (kPictures / kAcross));
    Paste(Smaller(play.TakePicture(), kWidth), strip, index % kAcross * kWidth, index / kAcross * kHeight);
    if (index == kPictures - 1) Save("film_" + name + ".png", strip);
  }
};

// They fight where a room's monsters were, one after the other, against a hero who is always healed.
struct Guests {
  std::vector<int> ids;
  size_t next = 0, step = 1;
  int lasts = 0;       // seconds in which they are healed too
  bool peaks = false;  // a picture of the most shots, of each guest or room

  int now = 0;  // who is there
  void Come(Driver& play, const TestPlayer::Room& room, int frame, Film& film);

 private:
  void TakePeak(Driver& play, const std::string& path);
  int since_ = 0;
  size_t most_ = 0;
};
