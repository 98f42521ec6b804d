/*
 * Takes actions through start, step and end, and runs queues of them from the frame dispatcher. In
 * each frame a queue calls Init and then Update on its first action; Init returns at once while
 * that action runs, so only the first call starts it. The end is marked by End, which ForceEnd
 * also goes through, and the queue then drops the action.
 */
#include "core/action.h"

#include "core/screen_doors.h"
#include "engine/clock.h"

using Vyx::Util::Updater;

void ActionBase::Init() {
  // Not twice in one frame: an action that ended in frame 120 ignores Init until frame 121.
  if (isInit_ || (isEnd_ && endFrame_ == engine::Clock::Get().Frame())) return;
  isEnd_ = false;
  OnInit();
  // OnInit may have called End, as ActionDelegate does; isInit_ must then stay false, or the
  // action could not be started again.
  if (isEnd_) return;
  isInit_ = true;
  if (ConditionBase && !ConditionBase()) End();
  if (ConditionBase1 && !ConditionBase1()) End();  // its hooks then run twice
}

void ActionBase::Update() {
  if (isEnd_) return;
  if (ConditionUpdate && ConditionUpdate()) return End();
  if (ConditionContinue && !ConditionContinue()) return;
  OnUpdate();
}

void ActionBase::ForceEnd() {
  if (isEnd_) return;
  OnForceEnd();
  End();
}

void ActionBase::End() {
  endFrame_ = engine::Clock::Get().Frame();
  isEnd_ = true;
  isInit_ = false;
  OnEnd();
  OnEnd1();
}

void ActionDelegate::OnInit() {
  if (action_) action_();
  End();
}

void ActionShowMaskUI::OnInit() {
  core::Ask<core::Screens>().ShowMask(show_);
  End();
}

void ActionParallel::OnInit() {
  endCount_ = 0;
  // On a later start the children still carry their end from the last run, and OnUpdate would skip
  // them all.
  if (!HasEndedBefore()) return;
  for (auto& action : list_) action->Reset();
}

void ActionParallel::OnUpdate() {
  if (list_.empty()) return End();
  for (size_t i = 0, count = list_.size(); i < count; ++i) {
    auto action = list_[i];
    if (action->IsEnd()) continue;
    action->Init();
    action->Update();
    if (action->IsEnd() && ++endCount_ == count) End();
  }
}

void ActionParallel::OnForceEnd() {
  for (auto& action : list_) action->ForceEnd();
}

ActionBasic::~ActionBasic() { Updater::RemoveUpdate({this, &ActionBasic::OnUpdate}); }

void ActionBasic::Init(bool ignoreTimeScale) {
  // A second Init replaces the registration, so the queue can change over to the other kind of
  // time.
  Updater::RemoveUpdate({this, &ActionBasic::OnUpdate});
  Updater::AddUpdate({this, &ActionBasic::OnUpdate}, ignoreTimeScale);
  OnInit1();
}

void ActionBasic::DeInit() {
  OnDeInit();
  ActionClear();
  Updater::RemoveUpdate({this, &ActionBasic::OnUpdate});
}

void ActionBasic::ActionClear() {
  actionList.clear();
  OnActionClear();
}

void ActionBasic::OnUpdate(float) {
  if (actionList.empty()) return;
  // A copy of the pointer, which keeps the action alive if it clears the queue while it runs.
  auto action = actionList.front();
  engine::Ref<ActionBasic> self = this;
  action->Init();
  action->Update();
  // The action may have ended the queue, or put another one first.
  if (self && action->IsEnd() && !actionList.empty()) actionList.erase(actionList.begin());
}

void ActionBasic::AddActionIgnoreWait(float seconds) {
  AddAction(std::make_shared<ActionWait>(seconds, &Updater::unscaleAliveTime));
}
void ActionBasic::AddActionDelegate(std::function<void()> action) {
  AddAction(std::make_shared<ActionDelegate>(std::move(action)));
}
void ActionBasic::AddActionWaitDelegate(float seconds, std::function<void()> action) {
  AddActionWait(seconds);
  AddActionDelegate(std::move(action));
}
void ActionBasic::AddActionIgnoreWaitDelegate(float seconds, std::function<void()> action) {
  AddActionIgnoreWait(seconds);
  AddActionDelegate(std::move(action));
}
