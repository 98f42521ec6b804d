/*
 * Runs the bar of page buttons: it fits the bar to the screen, locks the buttons and sets their
 * badges. UpdateLock works out a lock from whether the page is built and whether its tour has
 * opened it, stores it in the vector shared with the scroll view, and makes the button match.
 * SetRedCount reads the stored lock, so a lock has to be brought up to date before its count.
 */
#include "screens/main/main_down.h"

#include "core/layout_size.h"
#include "core/platform_helper.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "save/guide.h"

using namespace engine;

namespace {

// What a tour leads to waits for it.
bool Locked(int index) {
  using LocalSave::Tours, LocalSave::mGuideData;
  return (index == MainDownCtrl::kEquip && !mGuideData().IsOpen(Tours::Equipment)) ||
         (index == MainDownCtrl::kExplore && !mGuideData().IsOpen(Tours::Card));
}

}  // namespace

Object* MainDownCtrl::Part(int index, const char* name) const {
  return GetObject().Find("Button_" + ToText(index) + "/child/child/Button" + name);
}
ButtonCtrl& MainDownCtrl::Button(int index) { return *Part(index, "")->Get<ButtonCtrl>(); }

// As the pages do, the bar becomes smaller on a screen that is squarer than the design; its ground stays as wide.
void MainDownCtrl::Fit() {
  float scale = std::min(1.f, GameLogic::HeightScale()), inset = PlatformHelper::GetBottomHeight();
  GetObject().SetLocalScale({scale, scale, 1});
  GetObject().GetRect()->SetAnchoredPosition({0, inset});
  // The offset is in the bar's scaled space, hence the division: with an inset of 40 and a scale
  // of 0.8, -50 here is -40 outside, which cancels the lift.
  if (Bottom) Bottom->GetRect()->SetAnchoredPosition({0, -inset / scale});
}
void MainDownCtrl::Created() {
  Fit();
  Screen::Get().onResize.Add({this, &MainDownCtrl::Fit});
  SetRedNodeType(0, RedNodeType::eRedCount);
}

void MainDownCtrl::UpdateUI() {
  for (int i = 0; i < kPages; ++i) UpdateLock(i);
  mScrollRect->DragDisableForce = false;
}

void MainDownCtrl::UpdateLock(int index) {
  if (index == kBattle) {
    (*locks_)[kBattle] = false;
  } else {
    bool missing = !built[size_t(index)], lock = missing || Locked(index);
    (*locks_)[size_t(index)] = lock;
    Part(index, "/fg/Lock")->SetActive(lock);
    Button(index).SetEnable(!lock);
    // A page that isn't built says so, even if its tour is still shut as well.
    Button(index).SetDisableTips(LanguageManager::Get().GetLanguageByTID(missing ? "Main_CommingSoon" : "Main_Locked"));
  }
  mScrollRect->SetLocks(locks_);
}

void MainDownCtrl::SetRedNodeType(int index, RedNodeType type) {
  if (Object* node = Part(index, "/fg/RedNode")) node->Get<RedNodeCtrl>()->SetType(type);
}
void MainDownCtrl::SetRedCount(int index, int count) {
  if (Object* node = Part(index, "/fg/RedNode")) node->Get<RedNodeCtrl>()->SetValue(GetLock(index) ? 0 : count);
}
