// A talent: its picture, its name and its level; its back while nobody has drawn it.
//
//   auto* card = UIResourceCreator::Get<CardOneCtrl>(CardOneCtrl::kTemplate, parent);
//   card->InitCard(*LocalSave::GetCardByID(101));
#pragma once

#include "engine/sequence.h"
#include "engine/ui/image.h"
#include "save/cards.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"

// The harvest has none: with each level it fills faster.
bool HasNumbers(const LocalSave::CardOne& card);

class CardOneCtrl : public engine::Component {
 public:
  static constexpr const char* kTemplate = "UIPanel/CardUI/CardOne";

  engine::Ref<ButtonCtrl> button;
  engine::Ref<engine::Object> child;  // all of it: what moves
  engine::Ref<engine::Object> Lock;   // below its back
  engine::Ref<engine::Image> Image_Card, Image_Icon, Image_Quality, Image_Unknow;
  engine::Ref<Label> Text_Level, Text_Name;
  engine::Callback<void(CardOneCtrl&)> Event_Click;

  void InitCard(const LocalSave::CardOne& card);
  const LocalSave::CardOne& carddata() const { return card_; }

  void Deal(float after);                           // flies in from the lower left
  void Rise();                                      // the light has come to it
  void Shake();                                     // it stays shut
  void TurnOver(const LocalSave::CardOne& card);    // from its back to its face
  void RaiseLevel(const LocalSave::CardOne& card);  // the level on it jumps

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(button, child, Lock, Image_Card, Image_Icon, Image_Quality, Image_Unknow, Text_Level, Text_Name));
  }

 private:
  engine::Sequence& Move();  // in place of what it does now

  LocalSave::CardOne card_;
  engine::Ref<engine::Sequence> moves_;
};
