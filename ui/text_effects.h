// What changes how texts and pictures of a panel are drawn. Put beside the text or picture:
//
//   <Label tid="Main_StartGame" size="52"/><TextColorVyx topColor="#ffffff" bottomColor="#ffd98a"/>
//
// Outlines that the letters bring along keep their colour.
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

// Every letter in two bands: from the top colour to the one in the middle, from there to the one at the bottom.
class GradientColor : public engine::MeshHook {
 public:
  engine::Colour colorTop{1, 0, 0, 1}, colorCenter{0, 0, 1, 1}, colorBottom{0, 1, 0, 1};
  bool MultiplyTextColor = false;  // else they replace the text's

  void ModifyMesh(std::vector<engine::Vertex>& triangles) override;
  void Fields(engine::Fields& f) { f(FIELDS(colorTop, colorCenter, colorBottom, MultiplyTextColor)); }
};

// From top to bottom over the whole text.
class TextColorVyx : public engine::MeshHook {
 public:
  engine::Colour topColor{0, 0, 0, 0}, bottomColor{0, 0, 0, 0};
  void ModifyMesh(std::vector<engine::Vertex>& triangles) override;
  void Fields(engine::Fields& f) { f(FIELDS(topColor, bottomColor)); }
};

// A thick outline, and a block of it below the letters.
class OutLineVyx : public engine::Shadow {
 public:
  static constexpr float DOWNWIDTH = 6;
  std::vector<engine::Vec2> shadowPosList{{0, 0}, {0, -DOWNWIDTH}};  // in hundredths of twice the size of the letters
  void ModifyMesh(std::vector<engine::Vertex>& triangles) override;
};

// A title of three texts, one behind the other: "Text_Top", "Text_Middle", "Text_Shadow".
class TextColorCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Top, Text_Middle, Text_Shadow;
  engine::Colour topColor1 = Bytes(242, 252, 227), topColor2 = Bytes(163, 225, 103), topoutlineColor{0, 0, 0, 1},
                 middleColor = Bytes(86, 115, 59), middleoutlineColor{0, 0, 0, 1}, shadowColor = Bytes(111, 111, 111);

  const std::string& GetText() const { return Text_Top->GetText(); }
  void SetText(std::string_view text);
  float FontSize() const { return Text_Top->FontSize(); }
  void SetFontSize(float size);

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(Text_Top, Text_Middle, Text_Shadow, topColor1, topColor2, topoutlineColor, middleColor, middleoutlineColor,
             shadowColor));
  }

 private:
  static constexpr engine::Colour Bytes(int r, int g, int b) {
    return {float(r) / 255, float(g) / 255, float(b) / 255, 1};
  }
};

// A picture that repeats at its own size, however large the rectangle is.
class TiledImage : public engine::RawImage {
 public:
  void RectChanged() override;
  void Created() override { RawImage::Created(), RectChanged(); }
};

// While it is enabled, what lies on the same object is drawn with this material, in its own colour.
class GrayColor : public engine::Component {
 public:
  std::shared_ptr<engine::Material> hueMaterial;
  void Activated() override;
  void Deactivated() override;
  void Fields(engine::Fields& f) { f(FIELDS(hueMaterial)); }
};

// What lies behind the picture becomes unclear, each time it is shown.
class UIBlur : public engine::Component {
 public:
  float startBlur = 0, endBlur = 4, blurTime = 0.12f;  // seconds
  void Activated() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(startBlur, endBlur, blurTime)); }

 private:
  bool bStartUpdate_ = false;
  float startTime_ = 0;
};

// Smaller where the screen is narrower than the design, for its height.
class UIWidthScaler : public engine::Component {
 public:
  void Created() override;

 private:
  void Fit();
};
