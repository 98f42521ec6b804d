// The talents. A draw raises one card, by chance, for gold: a light runs over the table, slows down and lands on it.
// It is the player's from the first moment; the light only tells.
#pragma once

#include <vector>

#include "core/undo.h"
#include "screens/cards/card_cell.h"
#include "ui/gold_text_ctrl.h"
#include "ui/info_bubble.h"
#include "ui/mediator_ctrl_base.h"

class CardUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> cardparent;        // the table, between the roof and the counter
  engine::Ref<engine::Object> Shade, randomobj;  // over the other cards, and the light behind one
  engine::Ref<engine::Object> Sparks;            // over the one that it has come to
  engine::Ref<engine::Object> Title;
  engine::Ref<InfoBubble> mInfoCtrl;
  engine::Ref<Label> Text_Content, Text_UpgradeCount, Text_Notice;  // the notice stands in the button's place
  engine::Ref<ButtonCtrl> Button_Upgrade;
  engine::Ref<GoldTextCtrl> mGoldCtrl;

  void UpdateButton();
  void OnClickUpgrade();

  void OnInit() override;
  void OnOpen() override;
  void OnHandleNotification(const Notification& note) override;
  void OnClose() override { draw_.End(); }
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f);
    f(FIELDS(cardparent, Shade, randomobj, Sparks, Title, mInfoCtrl, Text_Content, Text_UpgradeCount, Text_Notice,
             Button_Upgrade, mGoldCtrl));
  }

 private:
  void InitUI();
  void OnClickCard(CardOneCtrl& card);
  CardOneCtrl* CellOf(int cardid) const;  // none: reported

  void Draw();
  void HideLight();
  void MoveLight();
  void LightUp(CardOneCtrl& card);
  void Land();
  void Blink();
  void Reveal();
  void ShowDrawn();
  void DrawIsOver();

  std::vector<engine::Ref<CardOneCtrl>> mCardList_;
  size_t shown_ = 0;
  bool bInitOver_ = false;         // every card lies in its place
  LocalSave::CardOne randomcard_;  // the drawn one, at its new level
  core::Undo draw_;                // the light runs; nobody can touch anything
};
