#include "screens/guide/tour.h"

#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "engine/clock.h"
#include "engine/numbers.h"
#include "save/cards.h"
#include "save/equips.h"
#include "save/growth.h"
#include "screens/guide/guide_manager.h"
#include "screens/guide/pointer.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::Tours;

namespace {

bool Always() { return true; }
bool Never() { return false; }
bool HasCard() { return !LocalSave::GetNoCard(); }
bool CanDrawFirstCard() { return !HasCard() && LocalSave::CanDrawCard() == LocalSave::Refusal::None; }
bool HasFoundGear() { return LocalSave::GetHaveEquips(true).size() > 1; }
bool HasGearInBag() { return !LocalSave::GetHaveEquips(false).empty(); }

constexpr GuideUIBase::Row kRows[] = {
    {3, CanDrawFirstCard, HasCard, "GuideCardInfo", {0, 4, 5}},
    {3, HasGearInBag, HasFoundGear, "GuideEquipInfo", {3, 1, 2}},
    {3, Always, HasFoundGear, "GuideChallengeInfo", {}},
    {2, Always, HasFoundGear, "GuideSuperSkillInfo", {}},
    {2, Always, Never, "", {}},
};

}  // namespace

GuideUIBase::GuideUIBase(Tours::Tour tour) : row_(kRows[tour]) {}

RectTransform* GuideUIBase::PointsAt() const { return mGuideOneCtrl_ ? mGuideOneCtrl_->Target() : nullptr; }

// --- how far it is ---

void GuideUIBase::Init() {
  if (process_ != State::Over) Leave(row_.isOver() ? State::Over : State::Idle);
}

// Closing the mask tells that the main window stands alone, if it does. What the tour leads to opens in any case.
void GuideUIBase::StartGuide() {
  if (process_ != State::Idle) return;
  process_ = State::Due;
  WindowUI::ShowMask(true);
  WindowUI::ShowMask(false);
  WindowUI::SendNotification(NotifyConst::MainUI::UpdatePage);
}

bool GuideUIBase::CheckGuide() {
  if (process_ != State::Due && !Lost()) return false;
  if (!row_.mayBegin()) return Leave(State::Due), false;
  if (!Offered() || !BeginAgain()) return false;
  process_ = State::Guiding;
  if (!mGuideOneCtrl_) {
    mGuideOneCtrl_ = UIResourceCreator::Get<GuideOneCtrl>(GuideOneCtrl::kTemplate, GameNode::m_FrontMask.get());
    mGuideOneCtrl_->watch = [this] { return Watch(), IsGuiding(); };
  }
  mGuideOneCtrl_->GetObject().SetActive(true);
  WindowUI::ShowWindow(WindowID_Guide);
  return true;
}

// Who turns away for the third time does not want to know.
bool GuideUIBase::BeginAgain() {
  constexpr int kTimes = 3;
  if (IsGuiding() && next_ > 0 && ++left_ >= kTimes) return Leave(State::Over), false;
  next_ = 0;
  return true;
}

void GuideUIBase::Leave(State next, bool pressed) {
  if (std::exchange(process_, next) != State::Guiding) return;
  if (mGuideOneCtrl_) mGuideOneCtrl_->Hide(pressed);
  WindowUI::CloseWindow(WindowID_Guide);
}

void GuideUIBase::DeInit() {
  if (!mGuideOneCtrl_) return;
  mGuideOneCtrl_->Hide(false);
  mGuideOneCtrl_->watch = {};  // its last steps are still to come
  Destroy(&mGuideOneCtrl_->GetObject());
  mGuideOneCtrl_ = nullptr;
}

// --- its steps ---

bool GuideUIBase::Offered() const {
  return std::ranges::any_of(mGuideList_, [](auto& step) { return step.second && step.second->Active(); });
}

void GuideUIBase::GoNext(int index, RectTransform& target) {
  mGuideList_[index] = &target;
  if (index == 0) BeginAgain();
  next_ = std::min(next_, index);
}

// Who does the last step without having been led there has learned it as well.
void GuideUIBase::CurrentOver(int index) {
  if (index + 1 == row_.steps) {
    if (IsGuiding()) GuideManager::Get().learned = Clock::Get().RealTime();
    return Leave(State::Over, true);
  }
  next_ = index + 1;
  mGuideList_.erase(mGuideList_.upper_bound(index), mGuideList_.end());  // what follows is offered anew
  if (mGuideOneCtrl_) mGuideOneCtrl_->Hide(true);
}

// The furthest step that can be pressed is shown.
void GuideUIBase::Watch() {
  constexpr double kLight = 1.5;  // from the end of another tour to the next dark
  if (!IsGuiding()) return;
  if (WindowUI::Gaming() || !row_.mayBegin()) return Leave(State::Due);
  if (Clock::Get().RealTime() < GuideManager::Get().learned + kLight) return;
  if (WindowUI::IsWindowOpened(WindowID_Mask)) return;  // for a moment nobody can press anything
  auto step = std::find_if(mGuideList_.rbegin(), mGuideList_.rend(), [this](auto& one) {
    return one.first >= next_ && one.second && mGuideOneCtrl_->CanBePressed(*one.second);
  });
  if (step == mGuideList_.rend()) return mGuideOneCtrl_->Hide(false);
  if (PointsAt() == step->second.get()) return;
  mGuideOneCtrl_->Init(*step->second, row_.info + ToText(step->first), step->first, row_.lights[size_t(step->first)]);
}
