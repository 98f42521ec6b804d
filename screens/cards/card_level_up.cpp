/*
 * Shows a drawn card and then its attributes one after the other. OnOpen draws the card one level
 * lower, lets it rise into view, raises it to its real level and appends a step for each
 * attribute; the way to close comes last. Cards at level 1 use the lines in mAtt2List_, the others
 * those in mAttList_. Both lists are kept between openings and grow when a card needs more lines.
 */
#include "screens/cards/card_level_up.h"

#include <cmath>

#include "core/text.h"
#include "engine/numbers.h"
#include "engine/ui/canvas.h"
#include "media/sound_manager.h"
#include "tables/goods.h"
#include "tables/skills.h"
#include "ui/ui_resource_creator.h"

using namespace engine;
using LocalSave::CardOne;
using Vyx::Util::Utils::FormatString;

namespace {

// A card without a row has no lines, so the loops over this count do not reach code that reads
// data().
size_t CountOf(const CardOne& card) { return card.data() ? card.data()->BaseAttributes.size() : 0; }

// As many as are wanted.
template <class T>
T& Row(std::vector<Ref<T>>& rows, size_t index, Object& parent) {
  while (rows.size() <= index) rows.push_back(UIResourceCreator::Get<T>(T::kTemplate, &parent));
  return *rows[index];
}

}  // namespace

// --- its lines ---

void CardLevelUpAttCtrl::UpdateUI(const CardOne& card, int index) {
  bool numbers = HasNumbers(card);
  before_ = card.GetCurrentAttribute(index), after_ = card.GetNextAttribute(index);
  Text_Name->SetText(card.GetTypeName(index));
  Image_Arrow->GetObject().SetActive(numbers);
  // Both texts begin with the old value; Runs then takes Text_After up to the new one. Without
  // numbers the name stands alone.
  for (Text* text : {Text_Before.get(), Text_After.get()}) text->SetText(numbers ? "+" + before_ : "");
}

Tween CardLevelUpAttCtrl::Runs() {
  constexpr float kSeconds = 0.4f;
  std::string unit = after_.ends_with('%') ? "%" : "";
  // The unit is cut from both values by the length found in after_, so the two must be written
  // with the same unit.
  auto number = [&](const std::string& text) { return ParseNumber(text.substr(0, text.size() - unit.size()), 0.f); };
  return Tween(kSeconds,
               [this, unit, from = number(before_), to = number(after_)](float part) {
                 // Kept to one decimal: from 10% to 12.5%, halfway is 11.25 and reads +11.3%.
                 float now = std::round((from + (to - from) * part) * 10) / 10;
                 // The last step shows after_ as it was given, not a number that was parsed and
                 // rounded.
                 Text_After->SetText("+" + (part < 1 ? ToText(now) + unit : after_));
               })
      .Of(*this);
}

void CardLevelUpAtt2Ctrl::UpdateUI(const CardOne& card, int index) {
  std::string name = card.GetTypeName(index);
  // data() is not tested here: index has to lie below CountOf(card), which is 0 without a row.
  auto good = TableTool::Goods_goods::GetGoodData(card.data()->BaseAttributes[size_t(index)]);
  const char* sign = good.value > 0 ? "+" : "-";
  Text_Value->SetText(HasNumbers(card) ? FormatString("{0} {1}{2}", name, sign, card.GetCurrentAttribute(index))
                                       : name);
}

// --- the window ---

void CardLevelUpUICtrl::OnInit() {
  mCloseCtrl->OnClose = {this, [this] { CloseWindow(); }};
  mCardCtrl_ = UIResourceCreator::Get<CardOneCtrl>(CardOneCtrl::kTemplate, CardParent.get());
  // The card is only looked at here, so it takes no touches. The same CanvasGroup is what OnOpen
  // fades in.
  mCardCtrl_->GetObject().GetOrAdd<CanvasGroup>().touches = false;
  mCardCtrl_->Image_Icon->GetRect().SetAnchoredPosition({0, 4});  // its name stands above it
  mCardCtrl_->Image_Icon->GetRect().SetSize({150, 150});
}

void CardLevelUpUICtrl::OnOpen() {
  constexpr float kRises = 0.3f, kTo = 100;
  const auto* given = Arguments<CardLevelUpProxy>();
  // With a card the window can't be closed until the show's last step turns this on; without one
  // it can be closed at once.
  mCloseCtrl->Show(!given);
  if (!given) return;
  mData_ = given->card;
  Text_CardName->Set(FormatString("宝物名称{0}", mData_.CardID));
  CardOne before = mData_;
  // A card at level 5 is first drawn at 4. A new one stays at 1, as there is no level below that.
  before.level = std::max(before.level - 1, 1);
  mCardCtrl_->InitCard(before);
  // InitCard switches the name on for an open card, but here Text_CardName tells it. It is
  // therefore hidden again after RaiseLevel too.
  mCardCtrl_->Text_Name->GetObject().SetActive(false);
  auto& fade = *mCardCtrl_->Get<CanvasGroup>();
  fade.alpha = 0;
  for (Object* part : {&Text_CardName->GetObject(), &mCardCtrl_->GetObject()}) part->SetLocalPosition({});
  // Lines of an earlier card may be more in number or of the other kind, so all are hidden and
  // UpdateAttribute shows those it needs.
  for (auto& row : mAttList_) row->GetObject().SetActive(false);
  for (auto& row : mAtt2List_) row->GetObject().SetActive(false);

  Sequence& show = Timeline();
  show.Append(LocalMoveTo(Text_CardName->GetObject(), Axis::Y, kTo, kRises).Ease(Ease::OutBack));
  show.Append(AlphaTo(fade, 1, kRises))
      .Join(LocalMoveTo(mCardCtrl_->GetObject(), Axis::Y, kTo, kRises).Ease(Ease::OutBack));
  show.Call([this] {
    SoundManager::Get().PlayUI(1000010);
    mCardCtrl_->RaiseLevel(mData_);
    mCardCtrl_->Text_Name->GetObject().SetActive(false);
  });
  UpdateAttribute(show);
  show.Call([this] { mCloseCtrl->Show(true); });
}

void CardLevelUpUICtrl::ShowTexts() {
  for (size_t i = 0; i < CountOf(mData_); ++i) {
    if (mData_.level == 1) {
      Row(mAtt2List_, i, *AttributeParent).UpdateUI(mData_, int(i));
    } else {
      Row(mAttList_, i, *AttributeParent).UpdateUI(mData_, int(i));
    }
  }
}

void CardLevelUpUICtrl::UpdateAttribute(Sequence& show) {
  constexpr float kApart = 150;
  // This has to come first: it makes the lines that the loop takes by index.
  ShowTexts();
  for (size_t i = 0; i < CountOf(mData_); ++i) {
    const bool first = mData_.level == 1;
    Object& row = first ? mAtt2List_[i]->GetObject() : mAttList_[i]->GetObject();
    row.SetLocalPosition({0, -kApart * float(i), 0});
    row.SetLocalScale({0, 0, 1});
    row.SetActive(true);
    // Everything is appended, so a line waits for the one above it. A line pops in 0.3 seconds and
    // its number runs for 0.4, so two lines with numbers take 1.4.
    show.Append(ScaleTo(row, 1.3f, 0.2f)).Append(ScaleTo(row, 1, 0.1f));
    if (!first && HasNumbers(mData_)) show.Append(mAttList_[i]->Runs());
  }
}
