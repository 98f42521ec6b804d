// What the rules ask of the screens, and tell them. How doors work: ask.h.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/ask.h"
#include "engine/math.h"

namespace core {

// Language texts by id.
class Texts {
 public:
  // The text in the current language, its placeholders %s1, %s2 … filled. Without a language table: the id and what
  // would have been filled in.
  virtual std::string GetLanguageByTID(std::string_view id, const std::vector<std::string>& arguments = {}) const;
  virtual std::string GetLanguageString() const { return "EN"; }  // the language's column: "CN_s", "CN_t", "EN", "FR" …
};

// The battle camera and the size of the screen in interface units.
class View {
 public:
  virtual engine::Vec3 WorldToViewport(engine::Vec3) const { return {}; }  // 0 to 1 from the lower left corner
  virtual int Width() const { return 720; }
  virtual int Height() const { return 1280; }
};

// What the screens are told.
class Screens {
 public:
  virtual void SendNotification(std::string_view) {}  // "MainUI_LayerUpdate"
  virtual void ShowMask(bool) {}                      // blocks input; counts, so every true needs its false
  virtual void ReOpenMain() {}
  virtual void ShowPowerUpdate(int /*before*/, int /*after*/) {}
};

}  // namespace core
