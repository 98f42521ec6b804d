// A strip of things that rolls past, slows down and stops at a result.
//
//   strip->OnScrollEnd = {this, &ChestUICtrl::Landed};
//   strip->Init();                rolls until it is told
//   strip->ReceiveData(prize);    lands on that
#pragma once

#include <vector>

#include "core/scene_pool.h"
#include "engine/callback.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tables/reward.h"

class BoxOpenOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Value;
  int equip = 0;  // that it shows

  void Init(int equipid);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Icon, Text_Value)); }
};

class BoxOpenScrollCtrl : public engine::Component {
 public:
  static constexpr int kCells = 25;
  float maxspeed = 1500;  // units a second
  engine::Ref<engine::Object> scrollparent, itemone;
  engine::Callback<void()> OnScrollEnd;

  void Init();
  void ReceiveData(const TableTool::DropData& result);
  const std::vector<engine::Ref<BoxOpenOneCtrl>>& Cells() const { return mList_; }
  float CellWidth() const { return perwidth_; }

  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(maxspeed, scrollparent, itemone)); }

 private:
  enum class State { Idle, Rolling, Landing, Slowing };
  void StartScroll();
  void ShowNext(BoxOpenOneCtrl& cell);
  void Move(float way);
  void DealSlow();

  engine::Ref<LocalSceneObjctPool> mPool_;
  std::vector<engine::Ref<BoxOpenOneCtrl>> mList_;
  std::vector<int> mEquips_;  // what passes by, in this order
  State state_ = State::Idle;
  int currentindex_ = 0;  // of what comes next
  int gocount_ = 0;       // that came while it rolled
  float perwidth_ = 0, moved_ = 0, maxlength_ = 0;
};
