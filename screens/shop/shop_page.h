// The shop, the first page of the menu: its sections below one another, under the roof of a market stall.
#pragma once

#include <array>

#include "screens/shop/shop_one.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/scroll_rect_base.h"

class ShopUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ScrollRectBase> mScrollRect;
  engine::Ref<engine::Object> Roof;

  void OnInit() override;
  void OnSetArgs(const std::any& pages) override;
  void OnOpen() override;
  void OnClose() override;
  void OnHandleNotification(const Notification& notification) override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(mScrollRect, Roof)); }

 private:
  void InitUI();
  void Goto(std::string_view name);
  void ComeIn();
  std::array<engine::Ref<ShopOneBase>, 4> mList_;  // made when they are first shown
  bool known_ = false;                             // the player has seen it come in
};

// Keys, diamonds and gold, each for a video.
class ShopAdFree : public ShopOneBase {
 public:
  void OnInit() override;
};
