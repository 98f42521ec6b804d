// Show what the player has got; it is given already. WindowUI::ShowRewardSimple and ShowRewardUI open them.
#pragma once

#include "ui/mediator_ctrl_base.h"
#include "ui/prop_one.h"
#include "ui/tap_to_close.h"
#include "ui/window_proxies.h"

// All at once.
class RewardSimpleUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> child, itemparent, itembg;
  engine::Ref<TapToCloseCtrl> mTapCloseCtrl;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(child, itemparent, itembg, mTapCloseCtrl)); }

 private:
  std::vector<engine::Ref<PropOneEquip>> cells_;  // made so far
};

// The window of a single reward. It tells the reward's OnClose when it has closed.
struct BoxOpenOneProxy {
  static constexpr const char* NAME = "BoxOpenOneProxy";
  using Transfer = TableTool::DropData;
};

// A summary: a title, and the rewards one after the other.
class BoxOpenGetCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child, getparent;
  engine::Ref<engine::Text> Text_Title;

  void Show(bool value) { child->SetActive(value); }
  engine::Sequence& Init(const std::vector<TableTool::DropData>& list);  // go on with it, or as a part of another
  void Fields(engine::Fields& f) { f(FIELDS(child, getparent, Text_Title)); }

 private:
  std::vector<engine::Ref<PropOneEquip>> cells_;  // made so far
};

// Each by itself, then all together.
class RewardShowUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<BoxOpenGetCtrl> mGetCtrl;
  engine::Ref<ButtonCtrl> mButtonClose;

  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(mGetCtrl, mButtonClose)); }

 private:
  void ShowNext();
  std::vector<TableTool::DropData> mEquipTransfer_;
  size_t currentIndex_ = 0;
};
