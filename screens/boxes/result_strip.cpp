/*
 * Rolls a row of 25 cells to the left and brings a chosen thing to a stop in it. Init shuffles the
 * ids and starts the rolling; FrameStep moves the cells, and each that leaves on the left returns
 * on the right with the next id. ReceiveData, which needs Init before it, sets the place in the
 * list and the distance left to roll. After that distance DealSlow hands the cells to a tween, and
 * OnScrollEnd is called when it is done.
 */
#include "screens/boxes/result_strip.h"

#include <algorithm>

#include "core/game_tools.h"
#include "core/report.h"
#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "engine/ui/rect_transform.h"
#include "media/sprite_manager.h"
#include "tables/equipment.h"
#include "tables/registry.h"

using namespace engine;

namespace {
constexpr int kSlowCells = 15;  // that still pass while it slows down
}

void BoxOpenOneCtrl::Init(int equipid) {
  equip = equipid;
  const auto* row = Tables().Equip_equip().GetBeanById(equipid);
  // An id without a row keeps the picture that the cell had before; its number is still shown.
  if (row) Image_Icon->SetSprite(SpriteManager::GetEquip(row->EquipIcon));
  Text_Value->SetText(ToText(equipid));
}

void BoxOpenScrollCtrl::Created() {
  mPool_ = &LocalSceneObjctPool::Create(GetObject());
  mPool_->CreateCache<BoxOpenOneCtrl>(*itemone);
  perwidth_ = itemone->GetRect()->Width();
}

void BoxOpenScrollCtrl::Init() {
  mEquips_.clear();
  for (const auto& row : Tables().Equip_equip().GetAllBeans()) mEquips_.push_back(row.Id);
  // The old cells go back to the pool before new ones are taken, so Init can be called again for
  // another roll.
  mPool_->Collect<BoxOpenOneCtrl>();
  mList_.clear();
  for (int i = 0; i < kCells; ++i) {
    mList_.push_back(mPool_->DeQueue<BoxOpenOneCtrl>(ToText(i)));
    GameTools::SetParentNormal(mList_.back()->GetObject(), *scrollparent);
  }
  StartScroll();
}

void BoxOpenScrollCtrl::StartScroll() {
  GameTools::RandomSort(mEquips_);
  gocount_ = currentindex_ = 0;
  moved_ = 0;
  state_ = State::Rolling;
  for (int i = 0; i < kCells; ++i) {
    mList_[size_t(i)]->GetObject().SetLocalPosition({perwidth_ * float(i), 0, 0});
    ShowNext(*mList_[size_t(i)]);
  }
}

void BoxOpenScrollCtrl::ShowNext(BoxOpenOneCtrl& cell) {
  cell.Init(mEquips_[size_t(currentindex_)]);
  currentindex_ = (currentindex_ + 1) % int(mEquips_.size());
}

void BoxOpenScrollCtrl::FrameStep() {
  if (state_ != State::Rolling && state_ != State::Landing) return;
  const float way = Clock::Get().Delta() * maxspeed;
  if (state_ == State::Rolling || moved_ + way <= maxlength_) return Move(way);
  state_ = State::Slowing;
  // Only the rest of the way is gone, so that the cells lie on whole widths when the slow part
  // begins, however long the frame was.
  Move(maxlength_ - moved_);
  DealSlow();
}

// A cell that has gone out on the left comes back on the right with the next thing.
void BoxOpenScrollCtrl::Move(float way) {
  moved_ += way;
  for (size_t i = mList_.size(); i-- > 0;) {
    Object& cell = mList_[i]->GetObject();
    Vec3 place = cell.LocalPosition();
    place.x -= way;
    if (place.x <= -2 * perwidth_) {
      // The width of the whole row is added instead of a fixed place being set, which keeps the
      // overshoot and so the gaps. With cells 100 wide, -203 becomes 2297.
      place.x += perwidth_ * kCells;
      ShowNext(*mList_[i]);
      if (state_ == State::Rolling) ++gocount_;
    }
    cell.SetLocalPosition(place);
  }
}

void BoxOpenScrollCtrl::ReceiveData(const TableTool::DropData& result) {
  constexpr int kSoon = 20, kLands = 23;
  const int all = int(mEquips_.size());
  auto find = [&] { return int(std::ranges::find(mEquips_, result.id) - mEquips_.begin()); };
  int at = find();
  if (at == all) {
    core::Reported("BoxOpenScrollCtrl", "GetResultIndex[{0}] is error.", result.id);
    at = -1;
  }
  // What would pass by just now is put further back.
  if (currentindex_ < at && at < currentindex_ + kSoon) {
    // The list jumps to 15 before the result, which for a near one would bring back things that
    // have just passed. With 100 things, the next at 30 and the result at 35, the result moves to
    // 50 and the list goes on at 35.
    mEquips_.erase(mEquips_.begin() + at);
    at = (currentindex_ + kSoon) % all;
    mEquips_.insert(mEquips_.begin() + at, result.id);
  }
  currentindex_ = at - kSlowCells;
  if (currentindex_ < 0) currentindex_ += all;
  state_ = State::Landing;
  // The result is on the 16th cell to come round from now on. At this distance that cell stands at
  // 17 widths, and the slow part carries it 15 further, so it stops at 2 widths. kLands,
  // kSlowCells and the turning point in Move hang together.
  maxlength_ = perwidth_ * float(gocount_ + kLands);
}

void BoxOpenScrollCtrl::DealSlow() {
  constexpr float kSeconds = 4;
  Sequence& slow = Sequence::Make(this);
  for (auto& cell : mList_) {
    const float to = cell->GetObject().LocalPosition().x - float(kSlowCells) * perwidth_;
    // OutCubic starts at three times its mean speed: 15 widths in 4 seconds begin at 11.25 widths
    // a second. That meets a maxspeed of 1500 when a cell is about 133 wide.
    slow.Insert(0, LocalMoveTo(cell->GetObject(), Axis::X, to, kSeconds).Ease(Ease::OutCubic));
  }
  slow.OnDone([this] {
    // Idle is set before the callback, so that a new Init from there is not stopped again.
    state_ = State::Idle;
    OnScrollEnd();
  });
}
