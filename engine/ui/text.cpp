#include "engine/ui/text.h"

namespace engine {
namespace {

// What a text takes when every letter is half as wide as high: stands in for the fonts, which come with the packed
// content.
Vec2 RoughSize(std::string_view text, const TextStyle& style, float maxWidth) {
  float widest = 0, line = 0, lines = 1;
  for (char letter : text) {
    if ((letter & 0xc0) == 0x80) continue;  // the rest of a longer character
    bool full = style.wrap && maxWidth > 0 && line > 0 && line + style.size / 2 > maxWidth;
    if (letter == '\n' || full) {
      line = 0;
      ++lines;
    }
    if (letter != '\n') line += style.size / 2;
    widest = std::max(widest, line);
  }
  return {widest, text.empty() ? 0 : lines * style.size * 1.25f * style.lineSpacing};
}

}  // namespace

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
  if (preferred_.x < 0) preferred_.x = RoughSize(text_, style_, 0).x;
  return preferred_.x;
}

float Text::PreferredHeight() {
  float width = style_.wrap ? GetRect().Width() : 0;
  if (preferred_.y < 0 || measuredWidth_ != width) {
    measuredWidth_ = width;
    preferred_.y = RoughSize(text_, style_, width).y;
  }
  return preferred_.y;
}

const TextLayout& Text::Letters() {
  if (lettersDue_) {
    lettersDue_ = false;
    letters_ = {};
    letters_.size = RoughSize(text_, style_, GetRect().Width());
    letters_.fontSize = style_.size;
  }
  return letters_;
}

LayoutSize Text::GetLayoutSize(int axis) { return {0, axis ? PreferredHeight() : PreferredWidth(), -1}; }

void Text::RectChanged() {
  lettersDue_ = true;
  MeshChanged();
}

void Text::Draw(DrawList& list, DrawScope& scope) { Graphic::Draw(list, scope); }

std::shared_ptr<Texture> Text::GetTexture() const { return nullptr; }

void Text::BuildMesh(std::vector<Vertex>& quads) {
  Rect box = GetRect().LocalRect();
  for (const Glyph& letter : Letters().glyphs) {
    AddQuad(quads, {box.x + letter.box.x, box.y + letter.box.y, letter.box.width, letter.box.height}, letter.uv,
            letter.colour);
  }
}

}  // namespace engine
