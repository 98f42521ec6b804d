// The cell of a reward or an item: frame, picture, count, marks.
//
//   <object name="Prize" use="UIPanel/CharUI/EquipPropOne"/>          on a panel
//   UIResourceCreator::GetPropOneEquip(parent)->InitProp(reward);     or from code
#pragma once

#include "tables/reward.h"
#include "ui/button_ctrl.h"

class PropOneEquip : public engine::Component {
 public:
  struct Transfer {
    TableTool::PropType type{};
    int id = 0;
    int64_t count = 0;
  };
  engine::Ref<ButtonCtrl> mButton;
  engine::Ref<engine::Image> Image_BG, Image_Icon, Image_Type, Image_QualityGold;
  engine::Ref<engine::Text> Text_Value, Text_Content;  // the count; words in place of a picture
  engine::Callback<void(PropOneEquip&, const Transfer&)> OnClickEvent;

  void InitCurrency(int id, int64_t count) { Init({TableTool::PropType::eCurrency, id, count}); }
  void InitEquip(int id, int count) { Init({TableTool::PropType::eEquip, id, count}); }
  void InitProp(const TableTool::DropData& reward);  // cards change nothing
  void Init(const Transfer& shown);
  const Transfer& data() const { return data_; }
  void SetButtonEnable(bool enable);
  engine::Vec3 GetMiddlePosition() const { return Image_BG->GetObject().Position(); }  // where flying icons begin

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(mButton, Image_BG, Image_Icon, Image_Type, Image_QualityGold, Text_Value, Text_Content));
  }

 private:
  void Click();
  void ShowEquip();
  void ShowCurrency();
  Transfer data_;
  engine::Vec2 ImageSize_;
};
