// The button of every window. It sinks under a finger and clicks two frames after it was let go, also while the game is
// paused. Each finger presses for itself: two thumbs in turn are as good as one that is twice as fast. Grey ones knock,
// and say why when they know.
//
//   Button_Buy->onClick = {this, &ShopUICtrl::Buy};
//   <ButtonCtrl closes="true"/>                        closes its window, without any code
#pragma once

#include "engine/callback.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/text.h"
#include "ui/gold_text_ctrl.h"

class MediatorCtrlBase;

enum SoundButtonType {
  eNone,
  eButton_Big = 1001,
  eButton_MainPage = 1101,
  eButton_Small = 1000001,
  eButton_Refuse = 1000018
};

class ButtonCtrl : public engine::Component,
                   public engine::PointerDownHandler,
                   public engine::PointerUpHandler,
                   public engine::PointerEnterHandler,
                   public engine::PointerExitHandler {
 public:
  // How it moves: smaller, or down by so much, or both.
  enum class ButtonType { Scale, Down20, Down15, Down10, ScaleDown20, ScaleDown15, ScaleDown10, Static };
  friend constexpr const char* EnumNames(ButtonType) {
    return "Scale|Down20|Down15|Down10|ScaleDown20|ScaleDown15|ScaleDown10|Static";
  }
  ButtonType mType = ButtonType::Scale;
  int Button_ClickSound = eButton_Small;
  int Button_RefuseSound = eButton_Refuse;  // of a grey one; 0 where onDisable has its own
  bool closes = false;                      // its window, after onClick
  bool bDepondNet = false;                  // refuses without a connection
  std::string disable_tips;                 // said when it is pressed while grey

  engine::CallbackList<void()> onClick, onDown, onDisable;  // assigning replaces, adding keeps the order

  bool Enabled() const { return bEnable_; }
  virtual void SetEnable(bool value);  // takes clicks, and looks like it
  void SetGray(bool normal);           // the look alone; false is grey
  void SetDepondNet(bool value) { bDepondNet = value; }
  void SetDisableTips(std::string tips) { disable_tips = std::move(tips); }

  void Created() override;
  void Activated() override;
  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
  void OnPointerEnter(const engine::PointerEvent&) override;
  void OnPointerExit(const engine::PointerEvent&) override;
  void Fields(engine::Fields& f) {
    f(FIELDS(mType, Button_ClickSound, Button_RefuseSound, closes, bDepondNet, disable_tips));
  }

 private:
  void PlayDown();
  void PlayUp();
  void Click();
  MediatorCtrlBase* Window() const;  // that it lies in, or none
  void Play(const char* state, float part = 0);

  struct Finger {
    int pointer;
    bool over = false, down = false;  // is above it, came down on it
  };
  Finger& FingerOf(const engine::PointerEvent& event);
  void Forget(int pointer);  // once it is neither
  bool Pressed() const;      // by any

  bool bEnable_ = true, gray_ = false, clicks_ = false;
  std::vector<Finger> fingers_;
  struct Writing {
    engine::Ref<engine::Text> text;
    engine::Colour colour;
  };
  std::vector<engine::Ref<engine::Image>> mImages_;
  std::vector<Writing> mTexts_;
};

// With a price, which turns red when the player cannot pay it.
class ButtonGoldCtrl : public ButtonCtrl {
 public:
  engine::Ref<GoldTextCtrl> mGoldCtrl;

  void SetEnable(bool value) override;
  void SetCanRed(bool value) { bRed_ = value; }
  void SetGold(int gold);
  void SetCurrency(int type);
  void Fields(engine::Fields& f) { ButtonCtrl::Fields(f), f("mGoldCtrl", mGoldCtrl, engine::Need::Optional); }

 private:
  bool bRed_ = true;
};

// Says whether something is on by its picture and its text.
class ButtonSwitchCtrl : public ButtonCtrl {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Value;
  std::shared_ptr<engine::Sprite> Sprite_Open, Sprite_Close;
  std::string LanguageTID_Open, LanguageTID_Close;

  void SetSwitch(bool on);
  void Fields(engine::Fields& f) {
    ButtonCtrl::Fields(f),
        f(FIELDS(Image_Icon, Text_Value, Sprite_Open, Sprite_Close, LanguageTID_Open, LanguageTID_Close));
  }
};

// Shows by its state machine (parameter "IsOn") whether the toggle on the same object is on.
class ToggleCtrl : public engine::Component {
 public:
  bool m_UseAnimation = true;
  void OnValueChange(bool isOn);

  void Created() override;
  void Fields(engine::Fields& f) { f("useAnimation", m_UseAnimation); }
};
