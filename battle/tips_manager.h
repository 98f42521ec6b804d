// Banners of two lines over the fight: what the hero has just learned or won. They come one after the other, and wait
// while the game is paused.
//
//   TipsManager::ShowSkill(skill);
#pragma once

#include <string_view>

#include "engine/clip_player.h"
#include "engine/ui/text.h"

namespace TipsManager {

void Show(std::string_view value1, std::string_view value2);
void ShowSkill(int skillId);
int TipsCount();  // the one that is seen and those that wait
void Clear();     // with the battle

}  // namespace TipsManager

class TipsCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> text1, text2;
  engine::Ref<engine::ClipPlayer> ani;

  void Init(std::string_view value1, std::string_view value2);
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(text1, text2, ani)); }

 private:
  float time_ = 0;  // seconds that it has been seen
  bool bPlayMiss_ = false, bCanShowNext_ = false;
};
