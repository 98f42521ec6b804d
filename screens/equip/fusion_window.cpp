/*
 * Lets the player pick equal pieces from a sorted list and fuses them for gold or a video. Choose
 * puts a piece into row_ at once and starts its flight; Land hands it to the machine and counts
 * it, and when all have landed the bar with the two buttons rises. Both buttons end in Combine,
 * which checks the row again, asks the save to fuse and opens the result. Rebuild then starts
 * afresh from what the player owns. Slots in row_, flights_ and the machine share one index.
 */
#include "screens/equip/fusion_window.h"

#include <algorithm>
#include <tuple>

#include "ads/play_ad.h"
#include "core/notify_const.h"
#include "core/text.h"
#include "media/sound_manager.h"
#include "save/growth.h"
#include "screens/equip/fusion_manager.h"
#include "screens/equip/fusion_result.h"
#include "screens/main/purse.h"
#include "sdk/pay_and_ad_utils.h"
#include "sdk/sdk_manager.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::EquipRef;
using Mark = EquipCombineOne::Mark;

namespace {

constexpr float kFlight = 0.3f, kReturn = 0.2f, kApart = 0.08f;
constexpr int kTouch = 1000006, kLands = 1000007;

void Log(const char* step, int equip, const char* result = "") {
  SdkManager::send_event_equip_combine(step, equip, result, "");
}

}  // namespace

// --- a piece of the list ---

void EquipCombineOne::Created() {
  ctrl->OnClickEvent = {this, [this](EquipOneCtrl&) { OnButtonClick(*this); }};
}

void EquipCombineOne::Init(const EquipRef& piece) {
  ctrl->Init(piece);
  ctrl->UpdateWear();
}

void EquipCombineOne::SetMark(Mark mark) {
  bool badge = mark == Mark::None && Piece()->CanCombine();
  // Set on each call, before the early return, because a reused cell can get another piece while
  // its mark stays the same.
  badge ? ctrl->SetRedNodeType(RedNodeType::eWarning) : ctrl->mRedCtrl->SetValue(0);
  if (std::exchange(mark_, mark) == mark) return;
  ctrl->Image_Mask->SetEnabled(mark == Mark::Dark);
  mChoose_First->SetActive(mark == Mark::First);
  mChoose_Second->SetActive(mark == Mark::Second);
  child_ani->Play(mark == Mark::Fits ? "Shake" : "Still");
}

// --- the list ---

void EquipCombineUICtrl::OnInit() {
  mInfinity->updatecallback = {this, &EquipCombineUICtrl::Fill};
  mCombineParent->OnCombineDown = {this, &EquipCombineUICtrl::Cancel};
  Button_QuickCombine->onClick = {this, &EquipCombineUICtrl::QuickCombine};
  Button_Combine->onClick = {this, &EquipCombineUICtrl::OnClickCombine};
  Button_AdComine->onClick = {this, &EquipCombineUICtrl::OnClickVideo};
  Button_AdComine->onDisable = [] { TipsUIManager::Get().Show(ETips::Tips_AdNotReady); };
  for (size_t i = 0; i < mCombineParent->mCombineBG.size(); ++i) {
    auto* cell = UIResourceCreator::Get<EquipOneCtrl>(UIResourceCreator::kEquip, mMaskparent.get());
    cell->GetObject().SetActive(false);
    // One flying cell for each slot of the machine, made once and reused; Choose refuses pieces
    // that need more than there are.
    flights_.push_back({cell, {}});
  }
  RectChanged();
}

void EquipCombineUICtrl::OnOpen() {
  Log("show", 0);
  // No count that is shown, so the next frame writes the allowance anew.
  left_ = -1;
}

// The machine is as large as the stage allows.
void EquipCombineUICtrl::RectChanged() {
  constexpr float kHigh = 452, kMost = 1.2f;
  if (!Stage) return;
  // A stage 400 high gives a scale of about 0.88; from about 542 upwards it stays at 1.2.
  float scale = std::min(kMost, Stage->GetRect()->Height() / kHigh);
  mCombineParent->GetObject().SetLocalScale({scale, scale, 1});
}

// What can be fused now comes first; of equal kinds the best one.
void EquipCombineUICtrl::Rebuild() {
  // A language change or the closing of the result can call this, and a closed window has nothing
  // to build.
  if (!IsOpen()) return;
  Clear();
  using Key = std::tuple<bool, int, int, int, int>;
  std::vector<std::pair<Key, EquipRef>> sorted;
  for (EquipRef& one : LocalSave::GetHaveEquips(true)) {
    if (!one->QualityCanUp()) continue;
    // Smaller keys come first and false is less than true, hence the negations: quality 4 becomes
    // -4 and stands before -3. QuickCombine relies on this order, as it takes its pieces from the
    // front.
    Key key{!one->CanCombine(), one->Position(), one->IconBase(), -one->Quality(), -one->Level};
    sorted.emplace_back(key, std::move(one));
  }
  std::ranges::stable_sort(sorted, {}, [](auto& one) -> const Key& { return one.first; });
  mList_.clear();
  for (auto& one : sorted) mList_.push_back(std::move(one.second));
  ScrollUp();
  mInfinity->Show(int(mList_.size()));
  SpringUp();
}

void EquipCombineUICtrl::Fill(int entry, EquipCombineOne& cell) {
  cell.Init(mList_[size_t(entry)]);
  // After Init, since the mark depends on the piece that the cell now holds. Scrolling brings
  // cells here again, so the mark has to come from row_ and not from the cell.
  cell.SetMark(MarkOf(cell.Piece()));
  cell.OnButtonClick = {this, [this](EquipCombineOne& one) { Choose(one.Piece()); }};
}

void EquipCombineUICtrl::SpringUp() {
  constexpr float kEach = 0.02f, kSprings = 0.18f, kSize = 1.07f;
  auto& all = Timeline();
  float at = 0;
  for (auto* cell : mInfinity->GetObject().GetAllBelow<EquipCombineOne>()) {
    if (!cell->GetObject().Active()) continue;
    Object& body = cell->ctrl->GetObject();
    body.SetLocalScale({0, 0, 1});
    // The cells start 0.02 s apart: the fifth begins at 0.08 s and has its size at 0.26 s.
    all.Insert(at, ScaleTo(body, kSize, kSprings).Ease(Ease::OutBack));
    at += kEach;
  }
}

void EquipCombineUICtrl::ScrollUp() {
  mScrollRect->velocity = {};
  mScrollRect->content->SetAnchoredPosition({});
  // Called by hand, so that whoever listens to the scrolling learns of the jump to the top.
  mScrollRect->onValueChanged(mScrollRect->NormalizedPosition());
}

// --- the row ---

Mark EquipCombineUICtrl::MarkOf(const EquipRef& piece) const {
  if (row_.empty()) return Mark::None;
  if (piece == row_[0]) return Mark::First;
  if (std::ranges::find(row_, piece) != row_.end()) return Mark::Second;
  // In a full row even an equal piece turns dark, because there is no slot left for it.
  return piece->EquipID == row_[0]->EquipID && !IsFull() ? Mark::Fits : Mark::Dark;
}

void EquipCombineUICtrl::MarkAll() {
  for (auto* cell : mInfinity->GetObject().GetAllBelow<EquipCombineOne>()) {
    if (cell->GetObject().Active()) cell->SetMark(MarkOf(cell->Piece()));
  }
  Text_Guide->Set(row_.empty() ? "combine_guide_0" : IsFull() ? "combine_guide_2" : "combine_guide_1");
}

EquipCombineOne* EquipCombineUICtrl::CellOf(const EquipRef& piece) const {
  for (auto* cell : mInfinity->GetObject().GetAllBelow<EquipCombineOne>()) {
    if (cell->GetObject().Active() && cell->Piece() == piece) return cell;
  }
  return nullptr;
}

// Adds a piece to the row, or takes the whole row back if the piece is in it and has landed. The
// first piece sets the kind and the number needed; later ones must have its EquipID. It may be
// chosen even when too few are owned: a tip says so, and the row just never gets full.
void EquipCombineUICtrl::Choose(const EquipRef& piece, float after) {
  constexpr int kLeast = 2;
  if (auto slot = std::ranges::find(row_, piece); slot != row_.end()) {
    bool flies = bool(flights_[size_t(slot - row_.begin())].way);  // a second tap means the same
    if (!flies) Cancel();
    return;
  }
  if (row_.empty()) {
    // Fewer than two is no fusion, and a need above the number of flights would index past their
    // end.
    if (piece->BreakNeed() < kLeast || piece->BreakNeed() > int(flights_.size())) return;
    if (!piece->CanCombine()) TipsUIManager::Get().Show(ETips::Tips_EquipCombineNotEnough);
    mCombineParent->Expect(piece);
  } else if (IsFull() || piece->EquipID != row_[0]->EquipID) {
    return TipsUIManager::Get().Show(
        LanguageManager::Get().GetLanguageByTID(IsFull() ? "combine_full" : "combine_equal"));
  }
  // Before Fly and MarkAll, as both read the row with the new piece in it.
  row_.push_back(piece);
  Fly(row_.size() - 1, after);
  MarkAll();
}

void EquipCombineUICtrl::Fly(size_t slot, float after) {
  SoundManager::Get().PlayUI(kTouch);
  Flight& flight = flights_[slot];
  if (flight.way) flight.way->Kill();
  Object& flying = flight.cell->GetObject();
  Object& place = mCombineParent->Slot(slot);
  EquipCombineOne* from = CellOf(row_[slot]);
  flying.SetActive(true);
  flight.cell->Init(row_[slot]);
  flight.cell->SetButtonEnable(false);
  // A piece that is scrolled out of view has no cell to start from, so it comes from the middle of
  // the layer that holds the flights.
  flying.SetPosition(from ? from->ctrl->GetObject().Position() : mMaskparent->Position());
  flying.SetLocalScale({1, 1, 1});
  // The flying cell isn't a child of the machine, so both scales are multiplied: a slot at 0.8 in
  // a machine at 1.2 needs 0.96 to match.
  float scale = place.LocalScale().x * mCombineParent->GetObject().LocalScale().x;
  auto& way = Timeline();
  way.Wait(after).Append(MoveTo(flying, place.Position(), kFlight)).Join(ScaleTo(flying, {scale, scale, 1}, kFlight));
  way.OnDone({this, [this, slot] { Land(slot); }});
  flight.way = &way;
}

void EquipCombineUICtrl::Land(size_t slot) {
  // An empty way tells Choose that this piece has landed, so that a tap on it now cancels.
  flights_[slot].way = nullptr;
  flights_[slot].cell->GetObject().SetActive(false);
  if (slot >= row_.size()) return;
  SoundManager::Get().PlayUI(kLands);
  mCombineParent->Take(slot, row_[slot]);
  ++landed_;
  // Flights may end in any order; whichever makes landed_ equal to the full row lights the machine
  // and brings the bar.
  if (!IsReady()) return;
  mCombineParent->Light();
  ShowBar(true);
}

void EquipCombineUICtrl::Cancel() {
  if (row_.empty()) return;
  Row back = std::exchange(row_, {});
  std::vector<Vec3> places;
  for (size_t i = 0; i < back.size(); ++i) {
    // Read before Clear, which stops the flights and hides their cells. A piece still under way
    // turns back from where it is, a landed one leaves from its slot.
    places.push_back((flights_[i].way ? flights_[i].cell->GetObject() : mCombineParent->Slot(i)).Position());
  }
  Clear();
  for (size_t i = 0; i < back.size(); ++i) {
    EquipCombineOne* home = CellOf(back[i]);
    // Its place in the list is out of view, so there is nowhere to fly to; it has left the row all
    // the same.
    if (!home) continue;
    Object& flying = flights_[i].cell->GetObject();
    flying.SetActive(true);
    flights_[i].cell->Init(back[i]);
    flights_[i].cell->SetButtonEnable(false);
    flying.SetPosition(places[i]);
    auto& way = Timeline();
    way.Append(MoveTo(flying, home->ctrl->GetObject().Position(), kReturn)).Join(ScaleTo(flying, 1, kReturn));
    way.OnDone([&flying] { flying.SetActive(false); });
    flights_[i].way = &way;
  }
}

void EquipCombineUICtrl::Clear() {
  for (Flight& flight : flights_) {
    // Killed, not completed: a landing now would put a piece into the machine that is being
    // emptied.
    if (flight.way) flight.way->Kill();
    flight = {flight.cell, {}};
    flight.cell->GetObject().SetActive(false);
  }
  row_.clear();
  landed_ = 0;
  mCombineParent->Clear();
  ShowBar(false);
  MarkAll();
}

void EquipCombineUICtrl::QuickCombine() {
  if (!row_.empty()) Clear();
  // Those that can be fused are sorted to the front, so the first entry answers for the whole
  // list.
  if (mList_.empty() || !mList_[0]->CanCombine()) {
    return TipsUIManager::Get().Show(ETips::Tips_EquipCombineNotEnough);
  }
  ScrollUp();
  // For three pieces the flights wait 0, 0.08 and 0.16 s, so they land one after another.
  for (int i = 0; i < mList_[0]->BreakNeed(); ++i) Choose(mList_[size_t(i)], kApart * float(i));
}

// --- gold or a video ---

void EquipCombineUICtrl::ShowBar(bool shown) {
  constexpr float kBelow = -240, kRises = 0.3f;
  if (bar_) bar_->Kill();
  Bar->SetActive(shown);
  // Has to come before the price: Clear hides the bar when row_ is already empty, and row_[0]
  // would not exist.
  if (!shown) return;
  showCombineGold->UseTextRed();
  showCombineGold->SetValue(int(LocalSave::FusePrice(*row_[0])[0].count));
  Bar->GetRect()->SetAnchoredPosition({0, kBelow});
  bar_ = &Timeline().Append(AnchoredMoveTo(*Bar, Axis::Y, 0, kRises).Ease(Ease::OutBack));
}

// While nothing is missing there is no clock.
void EquipCombineUICtrl::ShowAllowance() {
  auto* manager = EquipCombineManager::Instance();
  int left = manager ? manager->Left() : 0, wait = manager ? manager->Wait() : 0;
  // Runs every frame, so texts and button are touched only when a number has changed. A wait of
  // 125 s reads 02:05.
  if (left == left_ && wait == wait_) return;
  left_ = left, wait_ = wait;
  showAdCombineTime->SetText(Vyx::Util::Utils::FormatString("x{0}", left));
  shoAdCombineCollTime->SetText(Vyx::Util::Utils::FormatString("{0:D2}:{1:D2}", wait / 60, wait % 60));
  shoAdCombineCollTime->GetObject().Parent()->SetActive(wait > 0);
  if (Button_AdComine->Enabled() != (left > 0)) Button_AdComine->SetEnable(left > 0);
}

// Whatever answers late finds the row that it was asked for, or changes nothing.
void EquipCombineUICtrl::OnClickCombine() {
  if (!IsReady()) return;
  Afford(LocalSave::FusePrice(*row_[0]), {this, [this, row = row_] { Combine(row, false); }});
}

void EquipCombineUICtrl::OnClickVideo() {
  if (!IsReady()) return;
  // A video can outlast the window, so the answer holds a handle that is tested before use.
  playAd(-13, "playADmerger_button", [me = Self<EquipCombineUICtrl>(), row = row_] {
    if (me) me->Combine(row, true);
  });
}

void EquipCombineUICtrl::Combine(const Row& row, bool free) {
  // Row and state are compared again, because the player may have cancelled or chosen others while
  // the answer was pending. The row passed in is the caller's copy; Rebuild empties row_ itself.
  if (!IsOpen() || !IsReady() || row != row_) return;
  std::vector<std::string> ids;
  for (const EquipRef& one : row) ids.push_back(one->UniqueID);
  auto fused = LocalSave::Fuse(ids, free);
  if (!fused) return Rebuild();  // somebody else has taken a piece
  // The free try is spent only once the fusion has succeeded.
  if (free) EquipCombineManager::Instance()->Use();
  SDKTool::CountPage(SDKTool::kOutsideRun, "playerFuse_button");
  Log("click", 0);
  SdkManager::send_event_equipment("GET", fused->now.EquipID, 1, fused->now.Level, EquipSource::EEquip_Combine, 0);
  Log("end", fused->now.EquipID, "success");
  // Moves the result away, so everything that reads it stands above. The list is rebuilt right
  // away behind the result, and once more when that closes.
  WindowUI::Show<EquipCombineUpProxy>(WindowID_EquipCombineUp, {std::move(*fused)},
                                      {this, &EquipCombineUICtrl::Rebuild});
  Rebuild();
}
