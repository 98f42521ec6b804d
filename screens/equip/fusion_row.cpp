/*
 * Shows a fusion as a machine: slots below, pipes that fill, and the result above. The owner
 * clears it, calls Expect with the first piece, Take as each piece arrives, and Light when the
 * last one is in. Light depends on Expect, which puts the better piece above whose quality gives
 * the colour. Running animations are remembered, so that a Clear can finish them before it resets
 * what they write.
 */
#include "screens/equip/fusion_row.h"

#include "screens/equip/item_window.h"

using namespace engine;
using LocalSave::EquipRef;

namespace {

constexpr Colour kInk = Colour::Hex(0x3a2b3f), kDim = Colour::Hex(0xc9bfe0), kWhite{1, 1, 1, 1};
constexpr int kUsual = 3;        // pieces that a fusion takes
constexpr float kFills = 0.35f;  // a pipe

}  // namespace

// --- a slot ---

void EquipCombineChooseOne::Clear() {
  // Finished before the reset, so that a fill still under way can't write over the zero, and the
  // cell isn't left flat for the next Take to read as its resting size.
  if (fills_) fills_->Complete();
  flow->SetFillAmount(0);
  ctrl->GetObject().SetActive(false);
}

void EquipCombineChooseOne::Expect(const EquipRef& like) {
  Clear();
  ctrl->GetObject().SetActive(true);
  ctrl->Init(like);
  ctrl->ShowLevel(false);
  ctrl->Image_Mask->SetEnabled(true);
}

void EquipCombineChooseOne::Take(const EquipRef& piece) {
  Object& cell = ctrl->GetObject();
  cell.SetActive(true);
  ctrl->Init(piece);
  ctrl->Image_Mask->SetEnabled(false);
  flow->SetColour(StageColour(piece->Quality()));
  auto fill = [this](float part) { flow->SetFillAmount(part); };
  auto land = [&cell, rest = cell.LocalScale()](float part) {  // flat, then round again
    // The squash starts at 1.14 times the width and 0.86 times the height, and both return to rest
    // as part reaches 1.
    float flat = 0.14f * (1 - part);
    cell.SetLocalScale({rest.x * (1 + flat), rest.y * (1 - flat), 1});
  };
  auto& fills = Sequence::Make(this).Unscaled();
  fills.Append(Tween(kFills, fill).Ease(Ease::InOutQuad)).Insert(0, Tween(0.2f, land).Of(cell));
  fills_ = &fills;
}

// --- all of it ---

void EquipCombineParent::Created() {
  for (auto& slot : mCombineBG) {
    slot->ctrl->OnClickEvent = {this, [this](EquipOneCtrl&) { OnCombineDown(); }};
  }
  next->SetButtonEnable(false);
}

void EquipCombineParent::ShowPlaces(int count) {
  for (size_t i = 0; i < mCombineBG.size(); ++i) mCombineBG[i]->GetObject().SetActive(int(i) < count);
  Image_Pipes->SetSprite(count < kUsual ? twoPipes : threePipes);
}

void EquipCombineParent::Clear() {
  // First of all, since the nod ends with bright colours and visible bubbles, which the lines
  // below take back.
  if (nods_) nods_->Complete();
  for (auto& slot : mCombineBG) slot->Clear();
  ShowPlaces(kUsual);
  next->GetObject().SetActive(false);
  unknown->SetActive(true);
  bubbles->SetActive(false);
  Image_Light->SetColour(kWhite.WithAlpha(0.3f));
  Image_Halo->SetColour(kWhite.WithAlpha(0.3f));
}

void EquipCombineParent::Expect(const EquipRef& first) {
  ShowPlaces(first->BreakNeed());
  for (auto& slot : mCombineBG) slot->Expect(first);
  mCombineBG[0]->Clear();  // it comes at once
  // A copy, so that raising the quality for the preview leaves the player's own piece as it is.
  auto better = std::make_shared<LocalSave::EquipOne>(*first);
  better->QualityUp();
  unknown->SetActive(false);
  next->GetObject().SetActive(true);
  next->Init(better);
  next->ShowLevel(false);
  next->Image_Type->SetEnabled(false);
  next->Image_Icon->SetColour(kInk);
  next->Image_BG->SetColour(kDim);
}

void EquipCombineParent::Take(size_t slot, const EquipRef& piece) { mCombineBG[slot]->Take(piece); }

void EquipCombineParent::Light() {
  Object& above = next->GetObject();
  Colour colour = Lerp(StageColour(next->equipdata->Quality()), kWhite, 0.35f);
  float rest = above.LocalScale().x;
  auto& nods = Sequence::Make(this).Unscaled();
  // Timed for the pipe of the last Take: growth starts at 0.245 s and peaks at 0.365 s, just after
  // that pipe is full at 0.35 s, when the colours change.
  nods.Wait(kFills * 0.7f).Append(ScaleTo(above, {rest * 1.14f, rest * 1.14f, 1}, 0.12f));
  nods.Append(ScaleTo(above, {rest, rest, 1}, 0.25f).Ease(Ease::OutBack));
  nods.Insert(kFills, ColourTo(*next->Image_Icon, kWhite, 0.06f));
  nods.Insert(kFills, ColourTo(*next->Image_BG, kWhite, 0.06f));
  nods.Insert(kFills, ColourTo(*Image_Light, colour.WithAlpha(0.9f), 0.3f));
  nods.Insert(kFills, ColourTo(*Image_Halo, colour.WithAlpha(0.95f), 0.3f));
  nods.Insert(kFills, Callback<void()>([this] { bubbles->SetActive(true); }));
  nods_ = &nods;
}
