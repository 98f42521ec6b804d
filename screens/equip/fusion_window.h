// Equal pieces become a better one: they are chosen below, fly into the machine, and gold or a video starts it. What
// was chosen counts at once; flights only show it. The rules stand in save/growth.h.
#pragma once

#include "screens/equip/fusion_row.h"
#include "ui/infinity_scroll_group.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

// For who wants to know that it has closed: WindowUI::Show<EquipCombineProxy>(WindowID_EquipCombine, {}, closed).
struct EquipCombineProxy {
  static constexpr const char* NAME = "EquipCombineProxy";
  struct Transfer {};
};

// A piece of the list.
class EquipCombineOne : public engine::Component {
 public:
  enum class Mark { None, Fits, Dark, First, Second };
  engine::Ref<engine::StateMachine> child_ani;  // those that fit shake
  engine::Ref<EquipOneCtrl> ctrl;
  engine::Ref<engine::Object> mChoose_First, mChoose_Second;
  engine::Callback<void(EquipCombineOne&)> OnButtonClick;

  void Init(const LocalSave::EquipRef& piece);
  void SetMark(Mark mark);
  const LocalSave::EquipRef& Piece() const { return ctrl->equipdata; }

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(child_ani, ctrl, mChoose_First, mChoose_Second)); }

 private:
  Mark mark_ = Mark::None;
};

class EquipCombineInfinity : public Vyx::UI::InfinityBase<EquipCombineOne> {};

class EquipCombineUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<EquipCombineInfinity> mInfinity;
  engine::Ref<engine::ScrollRect> mScrollRect;
  engine::Ref<EquipCombineParent> mCombineParent;
  engine::Ref<engine::Object> mMaskparent, Stage, Bar;  // the first holds what flies
  engine::Ref<ButtonCtrl> Button_Combine, Button_AdComine, Button_QuickCombine;
  engine::Ref<Label> Text_Guide;
  engine::Ref<engine::Text> showAdCombineTime, shoAdCombineCollTime;
  engine::Ref<GoldTextCtrl> showCombineGold;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override { Rebuild(); }
  void OnClose() override { CallOnClose(EquipCombineProxy::NAME); }
  void RectChanged() override;
  void FrameStep() override { ShowAllowance(); }
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(mInfinity, mScrollRect, mCombineParent, mMaskparent, Stage, Bar, Button_Combine, Button_AdComine,
                 Button_QuickCombine, Text_Guide, showAdCombineTime, shoAdCombineCollTime, showCombineGold));
  }

 private:
  using Row = std::vector<LocalSave::EquipRef>;
  void Rebuild();
  void Fill(int entry, EquipCombineOne& cell);
  void SpringUp();
  void ScrollUp();

  // The row.
  EquipCombineOne::Mark MarkOf(const LocalSave::EquipRef& piece) const;
  void MarkAll();
  EquipCombineOne* CellOf(const LocalSave::EquipRef& piece) const;  // if it is in view
  bool IsFull() const { return !row_.empty() && int(row_.size()) == row_[0]->BreakNeed(); }
  bool IsReady() const { return IsFull() && landed_ == row_.size(); }
  void Choose(const LocalSave::EquipRef& piece, float after = 0);
  void Fly(size_t slot, float after);
  void Land(size_t slot);
  void Cancel();  // they fly back
  void Clear();
  void QuickCombine();
  void ShowBar(bool shown);
  void ShowAllowance();

  void OnClickCombine();
  void OnClickVideo();
  void Combine(const Row& row, bool free);

  Row mList_;  // all that can become better
  Row row_;    // the chosen ones; the first one lives on
  size_t landed_ = 0;
  struct Flight {
    engine::Ref<EquipOneCtrl> cell;
    engine::Ref<engine::Sequence> way;
  };
  std::vector<Flight> flights_;  // one for each slot
  engine::Ref<engine::Sequence> bar_;
  int left_ = -1, wait_ = -1;  // as they are shown
};
