// Texts of the interface.
#pragma once

#include "engine/text/text_layout.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

// Texts travel in logical order and may hold <color=#RRGGBB[AA]>...</color>. What they would like to be is right at
// once after a change.
class Text : public Graphic, public LayoutSizes {
 public:
  const std::string& GetText() const { return text_; }
  virtual void SetText(std::string_view text);
  // The colour is the graphic's.
  const TextStyle& Style() const { return style_; }
  void SetStyle(const TextStyle& style);
  float FontSize() const { return style_.size; }
  void SetFontSize(float size);
  void SetBestFit(float min, float max);  // the largest size that fits the rectangle
  // The text that is set next, and all later ones, stand in display order already.
  void SetDisplayOrder(bool on);

  float PreferredWidth();   // on one line
  float PreferredHeight();  // at the width that it has
  // The letters as they stand in the rectangle: line starts, visible characters, places.
  const TextLayout& Letters();

  LayoutSize GetLayoutSize(int axis) override;
  void RectChanged() override;
  void FieldsChanged() override { TextChanged(); }
  void Draw(DrawList& list, DrawScope& scope) override;
  void Fields(engine::Fields& f) {
    Graphic::Fields(f),
        f("text", text_)("size", style_.size)("outline", style_.outline)("outlineColour", style_.outlineColour)(
            "alignX", style_.alignX)("alignY", style_.alignY)("wrap", style_.wrap)("labels", style_.labels)(
            "bestFitMin", style_.bestFitMin)("lineSpacing", style_.lineSpacing);
  }

 protected:
  void BuildMesh(std::vector<Vertex>& quads) override;
  std::shared_ptr<Texture> GetTexture() const override;
  Vec2 Nudge(const Mat4& world) const override;

 private:
  void TextChanged();
  std::string text_;
  TextStyle style_;
  TextLayout letters_;
  bool lettersDue_ = true;
  uint32_t generation_ = 0;  // of the fonts' atlas, when the letters were laid out
  Vec2 preferred_{-1, -1};   // below 0: not measured since the last change
  float measuredWidth_ = -1;
};

}  // namespace engine
