/*
 * Turns pointer events into presses and clicks, with one record for each finger. A finger that
 * presses sinks the button, or is refused when it is disabled; the button rises once no finger
 * presses it any more. A release above an enabled button starts a routine that calls Click two
 * frames later, and clicks_ keeps a second one from waiting beside it. Created collects the images
 * and texts below, which SetGray recolours. The price, switch and toggle variants at the end add
 * displays of their own.
 */
#include "ui/button_ctrl.h"

#include <algorithm>

#include "engine/device.h"
#include "engine/routine.h"
#include "engine/state_machine.h"
#include "engine/ui/controls.h"
#include "engine/ui/event_system.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr const char *kDown = "ButtonCtrl_Down", *kUp = "ButtonCtrl_Up", *kDisable = "ButtonCtrl_Disable";

std::shared_ptr<Controller> Moves(ButtonCtrl::ButtonType type) {
  // Indexed by ButtonType, so the order must follow the enum. Static, its last value, has no entry
  // here, and Created does not ask for it.
  static const char* const kNames[] = {"Scale",       "Down20",      "Down15",     "Down10",
                                       "ScaleDown20", "ScaleDown15", "ScaleDown10"};
  return ResourceManager::Load<Controller>(std::string("Game/UI/Button/ButtonCtrl_") + kNames[int(type)]);
}

}  // namespace

void ButtonCtrl::Created() {
  if (mType != ButtonType::Static) {
    auto& ani = GetObject().GetOrAdd<StateMachine>();
    ani.SetController(Moves(mType));
    ani.unscaled = true;
  }
  for (Image* image : GetObject().GetAllBelow<Image>()) mImages_.push_back(image);
  // Colours are noted before the graying below: SetGray paints grey texts white and needs the
  // original to go back.
  for (Text* text : GetObject().GetAllBelow<Text>()) mTexts_.push_back({text, text->GetColour()});
  if (gray_) SetGray(false);  // refused before it was first shown
}
void ButtonCtrl::Activated() {
  fingers_.clear();
  // Left set, the flag would make OnPointerUp turn down every later click.
  clicks_ = false;
  if (bEnable_) Play(kUp, 1);  // it never reappears half pressed
}

void ButtonCtrl::Play(const char* state, float part) {
  if (auto* ani = Get<StateMachine>()) ani->Play(state, part);
}

// --- its look ---

void ButtonCtrl::SetEnable(bool value) {
  // exchange returns the old value, so the look changes only when the state does; a look set by
  // SetGray alone survives a repeated SetEnable.
  if (std::exchange(bEnable_, value) != value) SetGray(value);
}
void ButtonCtrl::SetGray(bool normal) {
  gray_ = !normal;
  auto material = normal ? nullptr : ResourceManager::Load<Material>("UIMaterial/GrayMaterial");
  for (auto& image : mImages_) {
    if (image) image->SetMaterial(material);
  }
  for (Writing& one : mTexts_) {
    if (one.text) one.text->SetColour(normal ? one.colour : Colour{1, 1, 1, 1});
  }
}

// --- fingers ---

ButtonCtrl::Finger& ButtonCtrl::FingerOf(const PointerEvent& event) {
  auto known = std::ranges::find(fingers_, event.pointer, &Finger::pointer);
  return known != fingers_.end() ? *known : fingers_.emplace_back(Finger{event.pointer});
}
void ButtonCtrl::Forget(int pointer) {
  // A finger that slid off while down stays known, so that sliding back presses again; it is
  // dropped once it is lifted outside.
  std::erase_if(fingers_, [&](const Finger& one) { return one.pointer == pointer && !one.over && !one.down; });
}
bool ButtonCtrl::Pressed() const {
  return std::ranges::any_of(fingers_, [](const Finger& one) { return one.over && one.down; });
}

void ButtonCtrl::OnPointerDown(const PointerEvent& event) {
  FingerOf(event).down = true;
  onDown();
  PlayDown();
}
void ButtonCtrl::OnPointerEnter(const PointerEvent& event) {
  Finger& finger = FingerOf(event);
  finger.over = true;
  if (finger.down) PlayDown();
}
void ButtonCtrl::OnPointerExit(const PointerEvent& event) {
  Finger& finger = FingerOf(event);
  const bool pressed = std::exchange(finger.over, false) && finger.down;
  Forget(event.pointer);
  if (pressed) PlayUp();
}

void ButtonCtrl::PlayDown() {
  // Static buttons leave here even when disabled, without sound, tip or onDisable.
  if (mType == ButtonType::Static) return;
  if (bEnable_) return Play(kDown);
  if (Button_RefuseSound != eNone) SoundManager::Get().PlayUI(Button_RefuseSound);
  if (!disable_tips.empty()) TipsUIManager::Get().Show(disable_tips);
  Play(kDisable);
  onDisable();
}
void ButtonCtrl::PlayUp() {
  // With two fingers pressing, lifting one leaves the button down.
  if (bEnable_ && !Pressed()) Play(kUp);
}

void ButtonCtrl::OnPointerUp(const PointerEvent& event) {
  Finger& finger = FingerOf(event);
  // Worked out before Forget, which may erase the record that finger refers to.
  const bool inside = std::exchange(finger.down, false) && finger.over;
  Forget(event.pointer);
  if (!inside) return;
  PlayUp();
  if (!bEnable_ || event.dragging) return;
  if (Button_ClickSound != eNone) SoundManager::Get().PlayUI(Button_ClickSound);
  // With nothing to do the flag stays untouched; otherwise a second release before Click has run
  // is swallowed.
  if ((onClick.Empty() && !closes) || std::exchange(clicks_, true)) return;
  Routine::Start(*this).NextFrame().NextFrame().Call({this, &ButtonCtrl::Click});
}

// Nothing when another finger has opened or closed a window meanwhile. In the menu the second half of a double tap
// reaches nobody: what lies behind a window may cost something.
void ButtonCtrl::Click() {
  clicks_ = false;
  if (EventSystem::Get().Resting()) return;
  Ref<MediatorCtrlBase> window = Window();
  if (window && window->mWindowID && !window->IsOpen()) return;
  if (bDepondNet && !engine::Device::Get().Online()) {
    return TipsUIManager::Get().Show(ETips::Tips_NetError);
  }
  // Taken before onClick, whose handlers may change the field or do away with the window; hence
  // the second test of window.
  bool thenCloses = closes;
  onClick();
  if (thenCloses && window) window->CloseWindow();
  if (!GetObject().Active() && !WindowUI::Gaming()) EventSystem::Get().Uncovered();
}
MediatorCtrlBase* ButtonCtrl::Window() const {
  for (Object* above = &GetObject(); above; above = above->Parent()) {
    if (auto* window = above->Get<MediatorCtrlBase>()) return window;
  }
  return nullptr;
}

// --- the others ---

void ButtonGoldCtrl::SetEnable(bool value) {
  ButtonCtrl::SetEnable(value);
  if (mGoldCtrl && bRed_) mGoldCtrl->SetButtonEnable(value);
}
void ButtonGoldCtrl::SetGold(int gold) {
  if (!mGoldCtrl) return;
  mGoldCtrl->SetValue(gold);
  // The price is told the button's state again after each new value, unless red is switched off.
  if (bRed_) mGoldCtrl->SetButtonEnable(Enabled());
}
void ButtonGoldCtrl::SetCurrency(int type) {
  if (mGoldCtrl) mGoldCtrl->SetCurrencyType(TableTool::CurrencyType(type));
}

void ButtonSwitchCtrl::SetSwitch(bool on) {
  Image_Icon->SetSprite(on ? Sprite_Open : Sprite_Close);
  Text_Value->SetText(LanguageManager::Get().GetLanguageByTID(on ? LanguageTID_Open : LanguageTID_Close));
}

void ToggleCtrl::Created() {
  if (auto* toggle = Get<Toggle>()) toggle->onValueChanged.Add({this, &ToggleCtrl::OnValueChange});
}
void ToggleCtrl::OnValueChange(bool isOn) {
  if (auto* ani = Get<StateMachine>(); ani && m_UseAnimation) ani->SetBool("IsOn", isOn);
}
