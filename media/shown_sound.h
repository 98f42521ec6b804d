// Sounds whenever its object is shown, if the player wants to hear sounds: for effects that clips switch on. A figure
// that stands in a window is silent.
#pragma once

#include <string>

#include "media/sound_manager.h"

class ShownSound : public engine::Component {
 public:
  std::string sound;  // below "Sound/"
  float volume = 1;

  void Activated() override {
    for (engine::Object* above = &GetObject(); above; above = above->Parent()) {
      if (above->GetRect()) return;
    }
    SoundManager::Get().PlayAtPoint(sound, GetObject().Position(), volume);
  }
  void Fields(engine::Fields& f) { f("sound", sound)("volume", volume); }
};
