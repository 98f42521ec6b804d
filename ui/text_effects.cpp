#include "ui/text_effects.h"

#include <algorithm>

#include "core/layout_size.h"
#include "core/updater.h"
#include "engine/screen.h"
#include "engine/ui/canvas.h"

using namespace engine;

namespace {

constexpr uint32_t kPaint = 0xffffff;  // without the alpha

// Channel by channel, cut down: white times a colour is a hair darker than it.
uint32_t Multiply(uint32_t a, uint32_t b) {
  uint32_t product = 0;
  for (int shift = 0; shift < 32; shift += 8) product |= ((a >> shift & 255) * (b >> shift & 255) >> 8) << shift;
  return product;
}
uint32_t Mix(uint32_t a, uint32_t b, float part) {
  uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    mixed |= uint32_t(Lerp(float(a >> shift & 255), float(b >> shift & 255), part)) << shift;
  }
  return mixed;
}

// Corners that belong to the outline of the letters.
class Outlines {
 public:
  explicit Outlines(const MeshHook& hook) {
    const Text* text = hook.GetObject().Get<Text>();
    if (text && text->Style().outline > 0) paint_ = PackColour(text->Style().outlineColour) & kPaint;
  }
  bool Has(const Vertex& corner) const { return (corner.colour & kPaint) == paint_; }

 private:
  uint32_t paint_ = ~0u;  // none
};

}  // namespace

void GradientColor::ModifyMesh(std::vector<Vertex>& triangles) {
  const Outlines outlines(*this);
  const uint32_t top = PackColour(colorTop), centre = PackColour(colorCenter), bottom = PackColour(colorBottom);
  auto paint = [&](uint32_t own, uint32_t with) { return MultiplyTextColor ? Multiply(own, with) : with; };
  std::vector<Vertex> made;
  made.reserve(triangles.size() * 2);
  for (size_t k = 0; k + 5 < triangles.size(); k += 6) {
    if (outlines.Has(triangles[k])) {
      made.insert(made.end(), &triangles[k], &triangles[k] + 6);
      continue;
    }
    Vertex tl = triangles[k], tr = triangles[k + 1], br = triangles[k + 3], bl = triangles[k + 4];
    auto between = [&](const Vertex& upper, const Vertex& lower) {
      Vertex middle = upper;
      middle.position = Lerp(upper.position, lower.position, 0.5f);
      middle.uv = Lerp(upper.uv, lower.uv, 0.5f);
      middle.colour = paint(Mix(upper.colour, lower.colour, 0.5f), centre);
      return middle;
    };
    const Vertex lc = between(tl, bl), rc = between(tr, br);
    for (Vertex* corner : {&tl, &tr}) corner->colour = paint(corner->colour, top);
    for (Vertex* corner : {&bl, &br}) corner->colour = paint(corner->colour, bottom);
    for (const Vertex& corner : {tl, tr, rc, rc, lc, tl, lc, rc, br, br, bl, lc}) made.push_back(corner);
  }
  triangles = std::move(made);
}

void TextColorVyx::ModifyMesh(std::vector<Vertex>& triangles) {
  const Outlines outlines(*this);
  float minY = INFINITY, maxY = -INFINITY;
  for (const Vertex& corner : triangles) {
    minY = std::min(minY, corner.position.y);
    maxY = std::max(maxY, corner.position.y);
  }
  const uint32_t top = PackColour(topColor), bottom = PackColour(bottomColor);
  for (Vertex& corner : triangles) {
    if (outlines.Has(corner)) continue;
    corner.colour = Mix(bottom, top, maxY > minY ? (corner.position.y - minY) / (maxY - minY) : 1);
  }
}

// The unshifted letters are always the last block, and so lie on top.
void OutLineVyx::ModifyMesh(std::vector<Vertex>& triangles) {
  const Text* text = Get<Text>();
  const size_t count = triangles.size();
  const float size = text ? text->FontSize() * 0.02f : 0;
  auto add = [&](Vec2 by) { AddShadow(triangles, triangles.size() - count, triangles.size(), by); };
  for (Vec2 place : shadowPosList) {
    Vec2 at = place * size;
    if (!(place == Vec2{})) add(at);
    for (Vec2 side : {Vec2{1, 1}, Vec2{1, -1}, Vec2{-1, 1}, Vec2{-1, -1}}) {
      add({at.x + side.x * distance.x, at.y + side.y * distance.y});
    }
  }
}

// --- a title ---

void TextColorCtrl::Created() {
  if (auto* paint = Text_Top->Get<TextColorVyx>()) {
    paint->topColor = topColor1, paint->bottomColor = topColor2;
    paint->GraphicChanged();
  }
  auto outline = [](Text& text, Colour colour) {
    if (auto* line = text.Get<OutLineVyx>()) line->colour = colour, line->GraphicChanged();
  };
  outline(*Text_Top, topoutlineColor);
  outline(*Text_Middle, middleoutlineColor);
  Text_Shadow->SetColour(shadowColor);
  SetFontSize(FontSize());
}
void TextColorCtrl::SetText(std::string_view text) {
  for (auto& one : {Text_Top, Text_Middle, Text_Shadow}) one->SetText(text);
}
void TextColorCtrl::SetFontSize(float size) {
  for (auto& one : {Text_Top, Text_Middle, Text_Shadow}) one->SetFontSize(size);
  Text_Middle->GetObject().SetLocalPosition({0, -size / 10, 0});
  Text_Shadow->GetObject().SetLocalPosition({0, -size / 5, 0});
}

// --- pictures ---

void TiledImage::RectChanged() {
  RawImage::RectChanged();
  const auto& picture = Picture();
  if (!picture || !picture->width || !picture->height) return;
  Canvas* canvas = Canvas::Above(GetObject());
  float scale = canvas ? canvas->ScaleFactor() : 1;
  SetTextureRect(
      {0, 0, GetRect().Width() / float(picture->width) * scale, GetRect().Height() / float(picture->height) * scale});
}

void GrayColor::Activated() {
  auto* graphic = Get<Graphic>();
  if (!graphic || !hueMaterial) return;
  hueMaterial->SetColour("_Color", graphic->GetColour());
  graphic->SetMaterial(hueMaterial);
}
void GrayColor::Deactivated() {
  if (auto* graphic = Get<Graphic>()) graphic->SetMaterial(nullptr);
}

void UIBlur::Activated() {
  startTime_ = Vyx::Util::Updater::AliveTime();
  bStartUpdate_ = true;
}
void UIBlur::FrameStep() {
  auto* graphic = Get<Graphic>();
  if (!bStartUpdate_ || !graphic || !graphic->GetMaterial()) return;
  float part = blurTime > 0 ? (Vyx::Util::Updater::AliveTime() - startTime_) / blurTime : 1;
  bStartUpdate_ = part < 1;
  graphic->GetMaterial()->SetFloat("_Size", Lerp(startBlur, endBlur, std::min(part, 1.f)));
}

void UIWidthScaler::Created() {
  Fit();
  Screen::Get().onResize.Add({this, &UIWidthScaler::Fit});
}
void UIWidthScaler::Fit() {
  float scale = GameLogic::WidthScaleAll();
  GetObject().SetLocalScale({scale, scale, scale});
}
