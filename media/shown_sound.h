// Sounds whenever its object is shown, if the player wants to hear sounds: for effects that clips switch on. A figure
// that stands in a window is silent.
#pragma once

#include <string>

#include "media/resource_manager.h"
#include "media/sound_manager.h"

class ShownSound : public engine::Component {
 public:
  std::string sound;  // below "Sound/"
  float volume = 1;
  float higher = 1;         // 2: an octave
  bool whileShown = false;  // stops with it; others ring out
  float lasts = 0;          // what is shown next is stretched to so many seconds; 0: as it was recorded

  // Also when the object is still seen.
  void Stop() {
    if (voice_ && engine::Mixer::Exists()) engine::Mixer::Get().Stop(voice_);
    voice_ = 0;
    lasts = 0;
  }

  void Activated() override {
    for (engine::Object* above = &GetObject(); above; above = above->Parent()) {
      if (above->GetRect()) return;
    }
    auto clip = lasts > 0 ? ResourceManager::Load<engine::AudioClip>("Sound/" + sound) : nullptr;
    float pitch = clip ? clip->Length() / lasts : higher;
    engine::Object* played = SoundManager::Get().PlayAtPoint(sound, GetObject().Position(), volume, pitch);
    voice_ = played && whileShown ? played->Get<engine::AudioSource>()->Voice() : 0;
  }
  void Deactivated() override { Stop(); }
  void Fields(engine::Fields& f) { f(FIELDS(sound, volume, higher, whileShown)); }

 private:
  engine::Mixer::Voice voice_ = 0;
};
