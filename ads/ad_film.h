// The one advertisement that the game brings itself: a short film over everything but tips.
#pragma once

#include <functional>

#include "engine/ui/controls.h"
#include "engine/video/video_player.h"

// Tells once whether the film was seen to its end.
using AdEnded = std::function<void(bool seen)>;
using ShowFilm = std::function<void(AdEnded ended)>;

// Shows "Ads/Film". Its cross ends it early; then, or when there is no film or one is on already, it was not seen.
void ShowAdFilm(AdEnded ended);

class AdFilm : public engine::Component {
 public:
  engine::Ref<engine::VideoPlayer> Film;
  engine::Ref<engine::RawImage> Picture;  // as large as fits
  engine::Ref<engine::Button> Close;
  engine::Ref<engine::Text> Left;  // seconds

  AdEnded ended;

  static AdFilm* Shown();  // the one on the screen, or none

  void Created() override;
  void FrameStep() override;
  void RectChanged() override;
  void Fields(engine::Fields& f) { f(FIELDS(Film, Picture, Close, Left)); }

 private:
  void End(bool seen);
};
