// Shows what was in a box of the shop: it lands, shakes and bursts open, and each thing jumps out as a shadow before it
// gets its picture and name. All of it is the player's already. A touch skips to the end.
//
// One window for a single thing, one for many, of chests and of card boxes: the panels differ, not the class.
#pragma once

#include <vector>

#include "engine/state_machine.h"
#include "engine/ui/canvas.h"
#include "save/equip_one.h"
#include "screens/boxes/box_offer.h"
#include "screens/boxes/box_opening.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

// The box itself: content/motion/boxes.xml moves it.
class BoxOpenBoxAniCtrl : public engine::Component {
 public:
  enum class BoxState { BoxOpenOpen = 101, BoxOpenShow = 103 };
  engine::Ref<engine::StateMachine> Ani_Box;
  engine::Ref<engine::Image> Image_Down, Image_Lid, Image_Open;
  engine::Ref<engine::Object> effect_open, effect_rare;

  void Play(BoxState state, const BoxKind& kind, float part = 0);
  void Comes(bool again);  // it falls in, or jumps where it stands
  void ShowOpenEffect(bool show, bool rare = false) { effect_open->SetActive(show), effect_rare->SetActive(rare); }
  void Fields(engine::Fields& f) { f(FIELDS(Ani_Box, Image_Down, Image_Lid, Image_Open, effect_open, effect_rare)); }
};

// One thing that was in it.
class BoxResultOne : public engine::Component {
 public:
  engine::Ref<Label> Text_Quality, Text_Name, Text_Info;
  engine::Ref<engine::Image> Image_BG, Image_Icon, Image_Light, Image_Rays;
  engine::Ref<engine::Object> effect_light, equipparent, nameparent;
  bool large = false;  // lies on a tile that takes any colour: the frames of cells are drawn for small ones

  void Init(const LocalSave::EquipOne& one, bool card);  // hidden
  void ShowTexts();
  int Quality() const { return one_.Quality(); }
  engine::Sequence& Reveal(engine::Vec2 from);  // out of the box, to where it lies
  void Leave();                                 // the piece alone stays

  void Fields(engine::Fields& f) {
    constexpr auto kMaybe = engine::Need::Optional;
    f(FIELDS(Text_Quality, Text_Name))("Text_Info", Text_Info, kMaybe)("Image_Rays", Image_Rays, kMaybe)(
        FIELDS(Image_BG, Image_Icon, Image_Light, effect_light, equipparent, nameparent, large));
  }

 private:
  LocalSave::EquipOne one_;
};

class BoxResultUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<BoxOpenBoxAniCtrl> mBoxCtrl;
  engine::Ref<ButtonCtrl> Button_Close, Button_Skip;
  engine::Ref<BoxOfferCtrl> mRetryCtrl;
  engine::Ref<engine::Object> Buttons, equipmentItem, equipmentItemPool, Image_Flash, Shaken;
  int columns = 1;                               // of what was in it
  engine::Vec2 step;                             // from one to the next
  float first = 2.4f, each = 0.3f, buttons = 4;  // seconds from the opening

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(mBoxCtrl, Button_Close, Button_Skip, mRetryCtrl, Buttons, equipmentItem,
                                          equipmentItemPool, Image_Flash, Shaken, columns, step, first, each, buttons));
  }

 private:
  void PutThings();
  void Play();
  void Opens();
  void ShowButtons();
  void ShowOffer();
  void Again();
  void Take();

  BoxOpeningRef opening_;
  std::vector<engine::Ref<BoxResultOne>> things_;  // made so far; those that are shown come first
  size_t count_ = 0;
  LocalSave::BoxOffer offer_;
  bool taken_ = false;
  engine::Ref<engine::Sequence> show_;
};
