/*
 * Writes an amount beside its currency icon, centres the pair and colours the letters by whether
 * the player can pay. The setters and SetTextRed pass through Init first, so the normal colours
 * are stored before red is applied. An int price is kept in gold_, and after UseTextRed the frame
 * step compares it with the purse again.
 */
#include "ui/gold_text_ctrl.h"

#include "core/report.h"
#include "core/text.h"
#include "engine/ui/rect_transform.h"
#include "media/sprite_manager.h"
#include "save/purse.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {
constexpr Colour redColor{1, 77 / 255.f, 77 / 255.f, 1};
constexpr Colour kCream{1, 0.95f, 0.86f, 1};
}  // namespace

void GoldTextCtrl::Init() {
  // Works once only: a later pass could take red for the normal colour.
  if (std::exchange(bInit_, true)) return;
  textColor_ = text->GetColour();
  outline_ = text->Style().outlineColour;
  paint_ = text->Get<TextColorVyx>();
  if (paint_) topColor_ = paint_->topColor, bottomColor_ = paint_->bottomColor;
}

void GoldTextCtrl::SetCurrencyType(TableTool::CurrencyType type) {
  Init();
  type_ = type;
  const char* name = type == TableTool::Gold      ? "Currency_Gold"
                     : type == TableTool::Diamond ? "Currency_Diamond"
                     : type == TableTool::Key     ? "Currency_Key"
                                                  : "";
  // Another type is reported and leaves the icon without a sprite.
  if (!*name) core::Reported("GoldTextCtrl", "CurrencyType[{0}] is dont achieve!!!", int(type));
  image->SetSprite(*name ? SpriteManager::GetUICommon(name) : nullptr);
}

void GoldTextCtrl::SetValue(int value) {
  gold_ = value;
  Show("x", ToText(value));
  UpdateTextRed();
}
void GoldTextCtrl::SetValue(float value) { SetValue(std::string_view(FormatString("{0}", value))); }
// A gain or a loss is no price: gold_ and the colour stay as they were.
void GoldTextCtrl::SetAdd(int value) { Show("+", ToText(value)); }
void GoldTextCtrl::SetReduce(int value) { Show("-", ToText(value)); }

// Both hang on the middle by their left edges.
void GoldTextCtrl::Show(const char* sign, std::string_view value) {
  Init();
  text->SetText(FormatString("{0}{1}", sign, value));
  RectTransform &icon = image->GetRect(), &amount = text->GetRect();
  float letters = text->PreferredWidth();
  allwidth_ = icon.Width() + letters + Interval;
  auto place = [](RectTransform& part, float x) { part.SetAnchoredPosition({x, part.AnchoredPosition().y}); };
  // With an icon of 40, letters of 60 and an Interval of 10 the whole is 110 wide: the icon starts
  // at -55 and the amount at -5. With the icon behind, the amount starts at -55 and the icon at
  // 15.
  place(icon, -allwidth_ / 2 + (bIconFront ? 0 : letters + Interval));
  place(amount, -allwidth_ / 2 + (bIconFront ? icon.Width() + Interval : 0));
  GetObject().GetRect()->SetSize({allwidth_, icon.Height()});
}

bool GoldTextCtrl::TooDear() const { return !LocalSave::Missing({LocalSave::Currency(type_, gold_)}).empty(); }
void GoldTextCtrl::UpdateTextRed() {
  // dear_ keeps the last verdict, so that FrameStep repaints only when it turns.
  if (useTextRed_) SetTextRed(dear_ = TooDear());
}
// What a run costs is paid as the curtain begins to fall: that was not too dear.
void GoldTextCtrl::FrameStep() {
  if (useTextRed_ && !WindowUI::IsWindowOpened(WindowID_BattleLoad) && TooDear() != dear_) UpdateTextRed();
}
// A disabled button shows the normal colours even if the price is too high; dear_ is not touched.
void GoldTextCtrl::SetButtonEnable(bool value) { SetTextRed(value && TooDear()); }
void GoldTextCtrl::SetTextRed(bool red) {
  Init();
  text->SetColour(red ? redColor : textColor_);
  if (paint_) {
    paint_->topColor = red ? redColor : topColor_;
    paint_->bottomColor = red ? redColor : bottomColor_;
    paint_->GraphicChanged();
  }
  TextStyle style = text->Style();  // red letters are not read within dark lines
  style.outlineColour = red ? kCream : outline_;
  text->SetStyle(style);
}
