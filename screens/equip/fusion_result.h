// What a fusion has brought: the pieces shake, melt together and burst into the better one; then line by line what has
// grown, and what the levels of the others had cost. All of it is the player's already. A touch skips to the end.
#pragma once

#include "engine/curve.h"
#include "save/growth.h"
#include "screens/equip/equip_cell.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/tap_to_close.h"

struct EquipCombineUpProxy {
  static constexpr const char* NAME = "EquipCombineUpProxy";
  struct Transfer {
    LocalSave::Fused fused;
  };
};

// A line of what has grown, or a property that is new.
class EquipCombineAttCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> baseatt, skills;
  engine::Ref<Label> Text_Name;
  engine::Ref<engine::Text> Text_Before, Text_After, Text_Down;

  void UpdateMaxLevel(const LocalSave::Fused& fused);
  void UpdateUI(const LocalSave::Fused& fused, int index);  // the one after the last attribute: the new property
  float GetHeight() const { return skills->ActiveSelf() ? 80 : 100; }
  engine::Tween RunUp();  // the number, from what it was
  void Fields(engine::Fields& f) { f(FIELDS(baseatt, skills, Text_Name, Text_Before, Text_After, Text_Down)); }

 private:
  void ShowValues(std::string_view name, const std::string& before, const std::string& after);
};

class EquipCombineUpUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_Name, Text_Quality;
  engine::Ref<engine::Object> Shaken, iconparent, successparent, attributeparent, attparent, copyatt;
  engine::Ref<engine::Object> effect_thunder, effect_rotate, effect_bomb;
  engine::Ref<engine::Image> Melts, Blob;
  engine::Ref<EquipOneCtrl> Left, Right, Third, Result, mEquipBefore, mEquipAfter;
  engine::Ref<ButtonCtrl> Button_Skip;
  engine::Ref<TapToCloseCtrl> mCloseCtrl;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override { ShowTexts(); }
  void OnClose() override { CallOnClose(EquipCombineUpProxy::NAME); }
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(Text_Name, Text_Quality, Shaken, iconparent, successparent, attributeparent, attparent, copyatt,
                 effect_thunder, effect_rotate, effect_bomb, Melts, Blob, Left, Right, Third, Result, mEquipBefore,
                 mEquipAfter, Button_Skip, mCloseCtrl));
  }

 private:
  void ShowTexts();
  void PutRows();
  void Play();
  void Burst();
  void ShowEnd();

  LocalSave::Fused fused_;
  std::vector<engine::Ref<EquipCombineAttCtrl>> mAttList_;  // made so far; those that are shown come first
  size_t rows_ = 0;
  engine::Ref<engine::Sequence> show_;
};
