/*
 * Draws a text as textured quads in the plane of its object. Setters only mark the layout as due,
 * and the next Draw lays the letters out in design units, then scales them to the world. The
 * layout is kept between pictures until the text, the style or the generation of the fonts
 * changes.
 */
#include "engine/graphics/scene_text.h"

namespace engine {
namespace {
constexpr float kUnits = 100;  // design units in one world unit
}

void SceneText::Fields(engine::Fields& f) {
  Renderer::Fields(f), f("text", text_)("box", box_)("size", style_.size)("colour", style_.colour)(
                           "outline", style_.outline)("outlineColour", style_.outlineColour)("alignX", style_.alignX)(
                           "alignY", style_.alignY)("lineSpacing", style_.lineSpacing);
}

void SceneText::SetText(std::string_view text) {
  if (text == text_) return;
  text_ = text;
  due_ = true;
}

void SceneText::SetStyle(const TextStyle& style) {
  style_ = style;
  due_ = true;
}

// Glyphs carry their colour, so even this needs a new layout.
void SceneText::SetColour(Colour colour) {
  if (colour == style_.colour) return;
  style_.colour = colour;
  due_ = true;
}

void SceneText::Draw(DrawList& list, DrawScope& scope) {
  if (text_.empty()) return;
  Fonts& fonts = Fonts::Get();
  if (due_ || generation_ != fonts.Generation()) {
    due_ = false;
    fonts.LayOut(text_, style_, box_ * kUnits, letters_);
    generation_ = fonts.Generation();
  }
  // The object stands where the text is aligned to.
  Vec2 size{box_.x > 0 ? box_.x * kUnits : letters_.size.x, box_.y > 0 ? box_.y * kUnits : letters_.size.y};
  // An alignX of 0, 1 or 2 puts the origin at the left edge, the middle or the right edge; alignY
  // counts from the top down.
  Vec2 origin{size.x * float(style_.alignX) / 2, size.y * (1 - float(style_.alignY) / 2)};
  Mat4 world = scope.lean * GetObject().World();
  // Up to 256, not 255, so that full alpha leaves a letter unchanged after the shift by 8; at one
  // half, 200 becomes 200 * 128 / 256 = 100.
  auto alpha = uint32_t(Clamp01(scope.alpha) * 256);
  static std::vector<Vertex> corners;
  corners.clear();
  for (const Glyph& letter : letters_.glyphs) {
    uint32_t colour = (letter.colour & 0xffffff) | ((letter.colour >> 24) * alpha >> 8) << 24;
    for (int i = 0; i < 4; ++i) {
      float right = i == 1 || i == 2 ? 1.f : 0.f, top = i >= 2 ? 1.f : 0.f;
      Vec2 at{letter.box.x + letter.box.width * right - origin.x, letter.box.y + letter.box.height * top - origin.y};
      corners.push_back({world.Point({at.x / kUnits, at.y / kUnits, 0}),
                         {letter.uv.x + letter.uv.width * right, letter.uv.y + letter.uv.height * top},
                         colour});
    }
  }
  list.Quads(Key(scope), corners, fonts.Atlas(), SharedMaterial(), scope.clip);
}

}  // namespace engine
