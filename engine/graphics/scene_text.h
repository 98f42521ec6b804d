// A text in the world, in the x and y axes of its object: room labels, texts on the floor, bubbles.
#pragma once

#include "engine/graphics/renderer.h"
#include "engine/text/text_layout.h"

namespace engine {

class SceneText : public Renderer {
 public:
  const std::string& GetText() const { return text_; }
  void SetText(std::string_view text);
  const TextStyle& Style() const { return style_; }
  void SetStyle(const TextStyle& style);
  void SetColour(Colour colour);

  void FieldsChanged() override { due_ = true; }
  void Draw(DrawList& list, DrawScope& scope) override;

  void Fields(engine::Fields& f);

 protected:
  float Radius() const override { return 2; }

 private:
  std::string text_;
  TextStyle style_;  // sizes in design units, 100 a world unit
  Vec2 box_;         // world units to wrap and align in; 0: as large as the text
  TextLayout letters_;
  uint32_t generation_ = 0;
  bool due_ = true;
};

}  // namespace engine
