// From a text to letters at their places. Serves interface texts, texts in the scene and measuring; needs no window.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets.h"
#include "engine/math.h"
#include "engine/service.h"

namespace engine {

enum class AlignX { Left, Centre, Right };
enum class AlignY { Top, Middle, Bottom };
constexpr const char* EnumNames(AlignX) { return "Left|Centre|Right"; }
constexpr const char* EnumNames(AlignY) { return "Top|Middle|Bottom"; }

struct TextStyle {
  float size = 28;    // design units
  float outline = 0;  // width, 0: none
  Colour colour{1, 1, 1, 1};
  Colour outlineColour{0.227f, 0.169f, 0.247f, 1};
  AlignX alignX = AlignX::Centre;
  AlignY alignY = AlignY::Middle;
  bool wrap = true;           // at the width of the box
  bool labels = true;         // <color=#RRGGBB[AA]>...</color>, letter case ignored
  bool displayOrder = false;  // the text is in display order already: lines are drawn as they stand
  float bestFitMin = 0;       // above 0: the largest size from `size` down to this one that fits the box
  float lineSpacing = 1;
};

// One letter as a quad of the atlas, relative to the lower left corner of the box. Outlines come first in the list.
struct Glyph {
  Rect box;
  Rect uv;
  uint32_t colour;
  uint32_t textStart;  // byte in the text that it came from
};

struct TextLayout {
  std::vector<Glyph> glyphs;
  std::vector<uint32_t> lineStarts;  // bytes in the text
  Vec2 size;                         // what the text takes; a word too long for its line is broken between letters
  float fontSize = 0;                // after best fit
  uint32_t characters = 0;           // visible ones
};

class Fonts : public Service<Fonts> {
 public:
  explicit Fonts(std::string folder);  // of the packed font files; without them letters have a rough size
  ~Fonts();

  // `box`: width to wrap at and to align in; 0 in either: as large as the text. The memory of `layout` is used again.
  void LayOut(std::string_view text, const TextStyle& style, Vec2 box, TextLayout& layout);
  // Preferred size: unwrapped (maxWidth 0) or wrapped at maxWidth.
  Vec2 Measure(std::string_view text, const TextStyle& style, float maxWidth = 0);

  // All letters lie in this one texture. When it had to be rebuilt, layouts made before no longer fit it:
  // Generation() has changed.
  const std::shared_ptr<Texture>& Atlas() const;
  uint32_t Generation() const;
  // Pixels of the screen for one design unit: letters are drawn at their real size.
  void SetPixelScale(float scale);
  float PixelScale() const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
