/*
 * Runs the page where pieces move between the slots and the bag. UpdateEquipsList draws both, with
 * Fill supplying the bag's cells. The state goes from eNormal to eWear, where the player still
 * picks a slot, and on to eWearing, where a piece is under way; with the slot known beforehand, or
 * when taking off, eWear is skipped. The change to the save waits in landing_ until Land runs it,
 * at the end of the flight or on closing, and Settle restores eNormal.
 */
#include "screens/equip/wear_page.h"

#include "engine/tween.h"
#include "media/sound_manager.h"
#include "save/gifts.h"
#include "save/power.h"
#include "screens/equip/equip_row.h"
#include "screens/guide/guide_manager.h"
#include "screens/mail/gift_reward.h"
#include "ui/scroll_rect_base.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::EquipRef;

namespace {

constexpr float kFlight = 0.3f;
constexpr float kLowered = -1200;

// In an arc, growing to the size that things have in their slots.
Tween ArcTo(Object& object, Vec3 to, float seconds) {
  constexpr float kHigh = 90, kScale = 1.1f;
  Vec3 from = object.Position();
  return Tween(seconds,
               [&object, from, to](float part) {
                 Vec3 at = from + (to - from) * part;
                 // A parabola: 4 * part * (1 - part) is 0 at both ends and 1 in the middle, so
                 // halfway the object passes 90 above the straight line.
                 at.y += kHigh * 4 * part * (1 - part);
                 object.SetPosition(at);
                 float scale = 1 + (kScale - 1) * part;
                 object.SetLocalScale({scale, scale, 1});
               })
      .Of(object);
}

}  // namespace

void WearUICtrl::OnInit() {
  bool page = mWindowID == WindowID_Invaild;
  Ground->SetActive(!page);
  Button_Close->SetActive(!page);
  for (EquipBGCtrl* slot : Slots->GetAllBelow<EquipBGCtrl>()) {
    // The index is taken before push_back, so the first slot gets 0; it is the same number as
    // WearIndex.
    slot->ctrl->OnClickEvent = {this, [this, i = int(slots_.size())](EquipOneCtrl&) { ClickSlot(i); }};
    slots_.push_back(slot);
  }
  mInfinity->updatecallback = {this, &WearUICtrl::Fill};
  mSortCtrl->OnButtonClick = {this, [this] { UpdateEquipsList(kind_.type, Cells::Spring); }};
  Button_Light->onClick = {this, &WearUICtrl::Return};
  mWearCtrl->SetButtonEnable(false);
  LocalSave::Equip_AddUpdateAction(Bound(this, [this] {
    if (IsOpen()) LocalSave::UpdateAttribute();
  }));
}

void WearUICtrl::OnSetArgs(const std::any& pages) {
  if (auto* outer = std::any_cast<Ref<ScrollRectBase>>(&pages)) mScroll->outer = outer->get();
}

void WearUICtrl::OnOpen() {
  LocalSave::UpdateAttribute();
  ScrollUp();
  opens_ = true;
}

// Follows each opening.
void WearUICtrl::OnLanguageChange() {
  if (IsOpen()) UpdateEquipsList(kind_.type, std::exchange(opens_, false) ? Cells::Spring : Cells::Stay);
}

// Whatever was on its way has arrived. What lay too far below to be seen is no news any more either.
void WearUICtrl::OnClose() {
  // At most one of the two acts: Land finishes a flight and leaves eNormal behind, while Return
  // answers only to eWear.
  if (landing_) Land();
  Return();
  chosen_ = nullptr;
  LocalSave::Equip_SetSeen(kind_.type);
}

// Something else has changed what is owned: a login, a gift, a fusion.
void WearUICtrl::FrameStep() {
  // During a flight nothing is redrawn from here; Land does that at its end.
  if (IsOpen() && state_ == UIState::eNormal && LocalSave::Equip_GetRefresh()) UpdateEquipsList(shown_, Cells::Stay);
}

// --- slots and bag ---

void WearUICtrl::UpdateEquipsList(EquipType type, Cells cells) {
  // The slots go by kind_.type, the bag by type, which can differ after a raise or an opening;
  // shown_ keeps it for later redraws.
  shown_ = type;
  std::vector<EquipRef> worn(slots_.size());
  for (EquipRef& one : LocalSave::GetProps(kind_.type, true)) {
    // A negative WearIndex turns into a huge size_t and fails the test, like one that is too high.
    if (one->IsWear() && size_t(one->WearIndex) < worn.size()) worn[size_t(one->WearIndex)] = one;
  }
  for (size_t i = 0; i < slots_.size(); ++i) slots_[i]->Init(worn[i]);
  bag_ = type == kind_.type ? CharSortCtrl::GetList(type) : LocalSave::GetHaveEquipsByType(type);
  mInfinity->Show(int(bag_.size()));
  if (cells == Cells::Spring) SpringUp();
  Updated();
  LocalSave::Equip_SetRefresh();
}

void WearUICtrl::Fill(int entry, EquipOneCtrl& cell) {
  // Read first, since filling the cell can set the mark. It is cleared below only if it wasn't set
  // before, so a real change still reaches FrameStep.
  bool changed = LocalSave::Equip_GetRefresh();
  // Cells are reused: SpringUp may have left this one at scale 0, and Press at alpha 0.
  cell.mButton->GetObject().SetLocalScale({1, 1, 1});
  cell.mCanvasGroup->alpha = 1;
  cell.Init(bag_[size_t(entry)]);
  cell.UpdateRedShow();
  cell.OnClickEvent = {this, &WearUICtrl::UpdateChooseEquip};
  if (entry == 0) first_ = &cell;
  if (!changed) LocalSave::Equip_SetRefresh();  // that it has been looked at changes nothing here
}

// While it is in view.
EquipOneCtrl* WearUICtrl::First() const {
  bool there = first_ && first_->Active() && !bag_.empty() && first_->equipdata == bag_[0];
  return there ? first_.get() : nullptr;
}

// Those in view come one after the other, all others are there.
void WearUICtrl::SpringUp() {
  constexpr float kApart = 0.02f, kSprings = 0.18f;
  Sequence* all = nullptr;
  float foot = Bag->GetRect()->WorldRect().y, at = 0;
  for (auto& child : mInfinity->infinity->GetObject().Children()) {
    // Skips cells whose top lies below the bag's lower edge; the others start 0.02 s apart, the
    // tenth at 0.18 s.
    if (!child->Active() || child->GetRect()->WorldRect().Top() < foot) continue;
    if (!all) all = &Timeline();
    Object& cell = child->Get<EquipOneCtrl>()->mButton->GetObject();
    cell.SetLocalScale({0, 0, 1});
    all->Insert(at, ScaleTo(cell, 1, kSprings).Ease(Ease::OutBack));
    at += kApart;
  }
}

void WearUICtrl::ScrollUp() {
  mScroll->velocity = {};
  mScroll->content->SetAnchoredPosition({});
  mScroll->onValueChanged(mScroll->NormalizedPosition());
}

// --- choosing ---

void WearUICtrl::UpdateChooseEquip(EquipOneCtrl& cell) {
  if (state_ != UIState::eNormal || mScroll->velocity != Vec2{}) return;
  GuideManager::Get().mEquip.CurrentOver(1);
  chosen_ = cell.equipdata;
  clicked_ = &cell;
  using Info = EquipInfoModuleProxy;
  auto type = LocalSave::CanOpen(chosen_->EquipID) ? Info::InfoType::eOpen : Info::InfoType::eNormal;
  WindowUI::Show<Info>(
      WindowID_EquipInfo,
      {chosen_, type, {this, &WearUICtrl::Raised}, {this, &WearUICtrl::Press}, {this, &WearUICtrl::Open}});
}

void WearUICtrl::ClickSlot(int slot) {
  EquipBGCtrl& place = *slots_[size_t(slot)];
  // In eWear a slot that doesn't fit sends the piece back; in eWearing a tap on a slot does
  // nothing.
  if (state_ == UIState::eNormal) return UpdateChooseEquip(*place.ctrl);
  if (state_ == UIState::eWear) place.Fits() ? PutOn(slot) : Return();
}

void WearUICtrl::Raised() { UpdateEquipsList(kind_.afterRaise, Cells::Stay); }

void WearUICtrl::Open() {
  if (!chosen_) return;
  std::vector<LocalSave::EquipOne> inside = LocalSave::OpenThing(chosen_->EquipID);
  WindowID shows = LocalSave::HoldsHero(chosen_->EquipID) ? WindowID_AwardsShow : WindowID_GiftReward;
  if (!inside.empty()) WindowUI::Show<GiftRewardProxy>(shows, {std::move(inside)});
  UpdateEquipsList(TableTool::eConsumables, Cells::Stay);
}

// --- wearing ---

void WearUICtrl::Press() {
  if (state_ != UIState::eNormal || !chosen_) return;
  if (chosen_->IsWear()) {
    if (chosen_->WearIndex != kind_.keeps) TakeOff(chosen_->WearIndex);
    return;
  }
  Object& flying = mWearCtrl->GetObject();
  flying.SetActive(true);
  mWearCtrl->Init(chosen_);
  mWearCtrl->SetButtonEnable(false);
  flying.SetLocalScale({1, 1, 1});
  // Taken before ScrollUp, which moves the cells. The cell is then made invisible, so that the
  // piece isn't seen twice.
  flying.SetPosition(clicked_ ? clicked_->GetObject().Position() : wearctrlpos->Position());
  if (clicked_) clicked_->mCanvasGroup->alpha = 0;
  ScrollUp();
  std::optional<int> slot = kind_.slotFor(*chosen_);
  slot ? PutOn(*slot) : Wait();
}

void WearUICtrl::Wait() {
  state_ = UIState::eWear;
  std::vector<int> fitting = kind_.fitting(chosen_->Position());
  for (int i = 0; i < int(slots_.size()); ++i) {
    bool fits = std::ranges::find(fitting, i) != fitting.end();
    slots_[size_t(i)]->SetLook(fits ? EquipBGCtrl::Look::Fits : EquipBGCtrl::Look::Dark);
  }
  Lower(true);
  flight_ = &Sequence::Make(this)
                 .Unscaled()
                 .Append(MoveTo(mWearCtrl->GetObject(), wearctrlpos->Position(), 0.5f))
                 .Call({this, &WearUICtrl::Float});
}

void WearUICtrl::Float() {
  constexpr float kHigh = 6;
  Object& flying = mWearCtrl->GetObject();
  Vec3 up = flying.Position() + Vec3{0, kHigh, 0};
  // Hovers without end until Fly or Settle kills it through flight_.
  flight_ = &Sequence::Make(this).Unscaled();
  flight_->Append(MoveTo(flying, up, 0.8f).Ease(Ease::InOutSine)).Loop(Sequence::kForever, Rounds::BackAndForth);
}

// It stays in the bag.
void WearUICtrl::Return() {
  if (state_ != UIState::eWear) return;
  Settle();
  UpdateEquipsList(shown_, Cells::Stay);
}

void WearUICtrl::PutOn(int slot) {
  EquipBGCtrl& place = *slots_[size_t(slot)];
  place.Unwear(wearctrlpos->Position());
  // The landing holds its own reference to the piece, as chosen_ may change on the way. If the
  // save no longer has the piece by then, nothing is put on, but the slot still lands.
  Fly([this, slot, one = chosen_] {
    if (LocalSave::GetEquipByUniqueID(one->UniqueID)) kind_.wear(*one, slot);
    slots_[size_t(slot)]->Land();
  });
  // Has to follow Fly, which kills the old flight_ and makes the one appended to here.
  flight_->Append(ArcTo(mWearCtrl->GetObject(), place.GetObject().Position(), kFlight));
  flight_->Call({this, &WearUICtrl::Land});
}

void WearUICtrl::TakeOff(int slot) {
  slots_[size_t(slot)]->Unwear(wearctrlpos->Position());
  Fly([this, one = chosen_] { kind_.takeOff(one->UniqueID); });
  flight_->Wait(kFlight).Call({this, &WearUICtrl::Land});
}

void WearUICtrl::Fly(std::function<void()> landing) {
  constexpr int kWears = 1000007;
  SoundManager::Get().PlayUI(kWears);
  if (flight_) flight_->Kill();
  state_ = UIState::eWearing;
  landing_ = std::move(landing);
  flight_ = &Sequence::Make(this).Unscaled();
}

void WearUICtrl::Land() {
  // Emptied before it runs, so it can't run twice. It must be filled on entry: calling an empty
  // std::function throws.
  std::exchange(landing_, {})();
  Settle();
  UpdateEquipsList(kind_.type, Cells::Stay);
  Worn();
}

void WearUICtrl::Settle() {
  state_ = UIState::eNormal;
  // On closing in mid-flight this also stops the sequence that would call Land again.
  if (flight_) flight_->Kill();
  mWearCtrl->GetObject().SetActive(false);
  for (auto& slot : slots_) slot->SetLook(EquipBGCtrl::Look::Usual);
  Lower(false);
}

void WearUICtrl::Lower(bool away) {
  constexpr float kSinks = 0.2f;
  Button_Light->GetObject().SetActive(away);
  wearctrlpos->SetActive(away);
  // The earlier slide ends first, or two would pull at the bag's height.
  if (sinking_) sinking_->Kill();
  sinking_ = &Play(AnchoredMoveTo(*Bag, Axis::Y, away ? kLowered : 0, kSinks)).Unscaled();
}
