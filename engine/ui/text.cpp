/*
 * Keeps a text with its style and works out sizes, letters and mesh when they are asked for.
 * Changes of text or style drop the measured sizes and the letters, then tell the layouts; a new
 * rectangle drops the letters alone. Building the mesh fetches the letters, which are laid out
 * again first if they are due.
 */
#include "engine/ui/text.h"

namespace engine {

void Text::TextChanged() {
  lettersDue_ = true;
  preferred_ = {-1, -1};
  MeshChanged();
  if (GetObject().GetRect()) GetRect().LayoutChanged();
}

void Text::SetText(std::string_view text) {
  if (text == text_) return;
  text_ = text;
  TextChanged();
}

void Text::SetStyle(const TextStyle& style) {
  style_ = style;
  TextChanged();
}

void Text::SetFontSize(float size) {
  if (size == style_.size) return;
  style_.size = size;
  TextChanged();
}

// The upper end is the ordinary font size, so SetFontSize moves it as well.
void Text::SetBestFit(float min, float max) {
  if (min == style_.bestFitMin && max == style_.size) return;
  style_.bestFitMin = min;
  style_.size = max;
  TextChanged();
}

void Text::SetDisplayOrder(bool on) {
  if (on == style_.displayOrder) return;
  style_.displayOrder = on;
  TextChanged();
}

float Text::PreferredWidth() {
  if (preferred_.x < 0) preferred_.x = Fonts::Get().Measure(text_, style_).x;
  return preferred_.x;
}

float Text::PreferredHeight() {
  float width = style_.wrap ? GetRect().Width() : 0;
  // A wrapped text is measured again when its width goes from 200 to 150; without wrapping the
  // width counts as 0 and the height stays valid.
  if (preferred_.y < 0 || measuredWidth_ != width) {
    measuredWidth_ = width;
    preferred_.y = Fonts::Get().Measure(text_, style_, width).y;
  }
  return preferred_.y;
}

const TextLayout& Text::Letters() {
  Fonts& fonts = Fonts::Get();
  Colour colour = GetColour().WithAlpha(1);  // fading needs no new layout
  if (lettersDue_ || generation_ != fonts.Generation() || colour != style_.colour) {
    lettersDue_ = false;
    style_.colour = colour;
    Rect box = GetRect().LocalRect();
    fonts.LayOut(text_, style_, {box.width, box.height}, letters_);
    generation_ = fonts.Generation();
  }
  return letters_;
}

LayoutSize Text::GetLayoutSize(int axis) { return {0, axis ? PreferredHeight() : PreferredWidth(), -1}; }

// The preferred sizes may stay: the width does not depend on the rectangle, and PreferredHeight
// compares widths itself.
void Text::RectChanged() {
  lettersDue_ = true;
  MeshChanged();
}

void Text::Draw(DrawList& list, DrawScope& scope) {
  // The mesh holds places in the fonts' atlas, so it has to be marked before it is drawn.
  if (generation_ != Fonts::Get().Generation()) MeshChanged();
  Graphic::Draw(list, scope);
}

std::shared_ptr<Texture> Text::GetTexture() const { return Fonts::Get().Atlas(); }

// Letters are as sharp as they were drawn while they stand pixel on pixel.
Vec2 Text::Nudge(const Mat4& world) const {
  if (world.right != Vec3{1, 0, 0} || world.up != Vec3{0, 1, 0}) return {};
  float scale = Fonts::Get().PixelScale();
  Rect box = GetRect().LocalRect();
  Vec3 corner = world.Point({box.x, box.y, 0});
  // At 2 pixels a unit a corner at 10.3 lies on pixel 20.6; it goes to 21, a shift of 0.2.
  return {std::round(corner.x * scale) / scale - corner.x, std::round(corner.y * scale) / scale - corner.y};
}

void Text::BuildMesh(std::vector<Vertex>& quads) {
  Rect box = GetRect().LocalRect();
  // Up to 256, not 255, so that the shift by 8 keeps a full alpha: 255 * 256 >> 8 is 255. Half
  // gives 127.
  auto alpha = uint32_t(Clamp01(GetColour().a) * 256);
  for (const Glyph& letter : Letters().glyphs) {
    uint32_t colour = (letter.colour & 0xffffff) | ((letter.colour >> 24) * alpha >> 8) << 24;
    AddQuad(quads, {box.x + letter.box.x, box.y + letter.box.y, letter.box.width, letter.box.height}, letter.uv,
            colour);
  }
}

}  // namespace engine
