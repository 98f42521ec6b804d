// A chest that holds a list: it bursts open, its prizes come one by one in their own window, then all lie together.
// They are the player's already.
//
//   WindowUI::Show<BoxOpenProxy>(WindowID_BoxOpen, {EquipSource::EMain_battle, got.list});
//
// With prices and a way to open it again there is a button for that.
#pragma once

#include <vector>

#include "core/ask.h"
#include "save/doors.h"
#include "screens/boxes/box_result.h"
#include "screens/boxes/result_strip.h"
#include "screens/main/reward_windows.h"
#include "sdk/sdk_manager.h"

struct BoxOpenProxy {
  static constexpr const char* NAME = "BoxOpenProxy";
  struct Transfer {
    EquipSource source{};
    TableTool::Drops list{};
    std::vector<int> diamonds{};                // prices of the next openings; the last one holds on
    int count = 1;                              // openings that were paid
    engine::Callback<void()> retry_callback{};  // pays, gives, and opens this window again

    int GetCurrentDiamond() const;
    int GetStartDiamond() const { return diamonds.empty() ? 0 : diamonds[0]; }
    void AddCount() { ++count; }
  };
};

// The chest, and a strip that can roll in front of it. The window keeps the strip folded up.
class BoxOpenBoxCtrl : public engine::Component {
 public:
  engine::Ref<BoxOpenBoxAniCtrl> mBoxCtrl;
  engine::Ref<BoxOpenScrollCtrl> mScrollCtrl;

  void PlayScrollShow(bool value);
  void Fields(engine::Fields& f) { f(FIELDS(mBoxCtrl, mScrollCtrl)); }
};

class BoxOpenUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<BoxOpenBoxCtrl> mBoxCtrl;
  engine::Ref<BoxOpenGetCtrl> mGetCtrl;
  engine::Ref<ButtonCtrl> mButtonRetry, mButtonClose;
  engine::Ref<GoldTextCtrl> mGoldCtrl;
  engine::Ref<engine::Object> Buttons, Image_Flash, Rays;

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(mBoxCtrl, mGetCtrl, mButtonRetry, mButtonClose, mGoldCtrl, Buttons, Image_Flash, Rays));
  }

 private:
  void Opens();
  void ShowNext();
  void Summary();
  void ShowButtons();
  void ScrollEnd();
  void Retry();

  BoxOpenProxy::Transfer mTransfer_;
  TableTool::Drops mEquipTransfer_;  // as they are shown
  size_t currentIndex_ = 0;
};

// A chest of a run, which nobody pays for and which opens once.
class ChestOfRun : core::Answers<LocalSave::BoxOpen> {
  void Show(const std::vector<TableTool::DropData>& list) override;
};
