// An icon and an amount side by side, always in the middle: a price, or what the player has. Children "Image" and
// "Text".
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tables/reward.h"
#include "ui/text_effects.h"

class GoldTextCtrl : public engine::Component {
 public:
  bool bIconFront = true;
  float Interval = 0;  // between the two
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Text> text;

  void SetCurrencyType(TableTool::CurrencyType type);
  void SetValue(int value);  // "x5"; the price that the rules below compare
  void SetValue(std::string_view value) { Show("", value), UpdateTextRed(); }
  void SetValue(float value);
  void SetAdd(int value);     // "+5"
  void SetReduce(int value);  // "-5"

  // Red while the player has less of it, whatever is won or spent meanwhile.
  void UseTextRed() { useTextRed_ = true, UpdateTextRed(); }
  void SetButtonEnable(bool value);  // of a button that shows this price
  void SetTextRed(bool red);
  float GetWidth() const { return allwidth_; }  // of both

  void Created() override { Init(); }
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(bIconFront, Interval))("Image", image)("Text", text); }

 private:
  void Init();
  void Show(const char* sign, std::string_view value);
  bool TooDear() const;
  void UpdateTextRed();

  engine::Colour textColor_, outline_, topColor_, bottomColor_;
  engine::Ref<TextColorVyx> paint_;  // there may be none
  int gold_ = 0;
  float allwidth_ = 0;
  TableTool::CurrencyType type_ = TableTool::Gold;
  bool useTextRed_ = false, dear_ = false, bInit_ = false;
};
