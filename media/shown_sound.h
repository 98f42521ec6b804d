// Sounds whenever its object is shown, if the player wants to hear sounds: for effects that clips switch on.
#pragma once

#include <string>

#include "media/sound_manager.h"

class ShownSound : public engine::Component {
 public:
  std::string sound;  // below "Sound/"
  float volume = 1;

  void Activated() override { SoundManager::Get().PlayAtPoint(sound, GetObject().Position(), volume); }
  void Fields(engine::Fields& f) { f("sound", sound)("volume", volume); }
};
