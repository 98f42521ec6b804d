// A talent has been drawn: it comes to the middle, and what it gives now is told line by line.
#pragma once

#include <vector>

#include "screens/cards/card_cell.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/tap_to_close.h"

struct CardLevelUpProxy {
  static constexpr const char* NAME = "CardLevelUpProxy";
  struct Transfer {
    LocalSave::CardOne card;  // at its new level
  };
};

// What one of its attributes was, and what it is.
class CardLevelUpAttCtrl : public engine::Component {
 public:
  static constexpr const char* kTemplate = "UIPanel/CardLevelUpUI/AttributeOne";
  engine::Ref<engine::Text> Text_Name, Text_Before, Text_After;
  engine::Ref<engine::Image> Image_Arrow;

  void UpdateUI(const LocalSave::CardOne& card, int index);
  engine::Tween Runs();  // the new number, from the old one
  void Fields(engine::Fields& f) { f(FIELDS(Text_Name, Text_Before, Text_After, Image_Arrow)); }

 private:
  std::string before_, after_;
};

// What an attribute of a new card is.
class CardLevelUpAtt2Ctrl : public engine::Component {
 public:
  static constexpr const char* kTemplate = "UIPanel/CardLevelUpUI/AttributeUnLock";
  engine::Ref<engine::Text> Text_Value;

  void UpdateUI(const LocalSave::CardOne& card, int index);
  void Fields(engine::Fields& f) { f(FIELDS(Text_Value)); }
};

class CardLevelUpUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_CardName;
  engine::Ref<TapToCloseCtrl> mCloseCtrl;
  engine::Ref<engine::Object> CardParent, AttributeParent;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override { ShowTexts(); }
  void OnClose() override { CallOnClose(CardLevelUpProxy::NAME); }
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Text_CardName, mCloseCtrl, CardParent, AttributeParent));
  }

 private:
  void ShowTexts();
  void UpdateAttribute(engine::Sequence& show);

  LocalSave::CardOne mData_;
  engine::Ref<CardOneCtrl> mCardCtrl_;
  std::vector<engine::Ref<CardLevelUpAttCtrl>> mAttList_;
  std::vector<engine::Ref<CardLevelUpAtt2Ctrl>> mAtt2List_;
};
