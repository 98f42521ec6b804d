// A page on which things are worn: slots, a bag below them, and all that flies between the two. The hero page and the
// card page are descriptions of it.
//
// The bag is a sheet over the page; it scrolls up when there is much in it. What flies only shows what is about to
// happen: whoever leaves the page meanwhile wears the thing all the same.
#pragma once

#include <any>
#include <functional>
#include <optional>
#include <vector>

#include "screens/equip/bag_sort.h"
#include "screens/equip/equip_slot.h"
#include "ui/infinity_scroll_group.h"
#include "ui/mediator_ctrl_base.h"

class CharUIScrollInfinity : public Vyx::UI::InfinityBase<EquipOneCtrl> {};

class WearUICtrl : public MediatorCtrlBase {
 public:
  using EquipType = TableTool::EquipType;
  struct Kind {
    EquipType type;                                             // what is worn here
    std::optional<int> (*slotFor)(const LocalSave::EquipOne&);  // none: the player chooses among those that fit
    std::vector<int> (*fitting)(int position);
    void (*wear)(const LocalSave::EquipOne&, int slot);
    void (*takeOff)(const std::string& uniqueID);
    int keeps;             // the slot that is never empty; -1: none
    EquipType afterRaise;  // the bag shows them when something has gained a level
  };
  explicit WearUICtrl(const Kind& kind) : kind_(kind) {}

  engine::Ref<engine::Object> Slots;        // has them in their order
  engine::Ref<engine::Object> Bag;          // the sheet
  engine::Ref<engine::ScrollRect> mScroll;  // in which it lies
  engine::Ref<CharUIScrollInfinity> mInfinity;
  engine::Ref<CharSortCtrl> mSortCtrl;
  engine::Ref<ButtonCtrl> Button_Light;              // the dark behind what waits for its place
  engine::Ref<engine::Object> wearctrlpos;           // where it waits
  engine::Ref<EquipOneCtrl> mWearCtrl;               // what flies
  engine::Ref<engine::Object> Ground, Button_Close;  // of a window; a page has those of the menu

  void OnInit() override;
  void OnSetArgs(const std::any& pages) override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Slots, Bag, mScroll, mInfinity, mSortCtrl, Button_Light, wearctrlpos,
                                          mWearCtrl, Ground, Button_Close));
  }

 protected:
  enum class Cells { Stay, Spring };  // those in view come one after the other
  void UpdateEquipsList(EquipType type, Cells cells);
  EquipType Shown() const { return shown_; }
  EquipOneCtrl* First() const;  // the cell of the first thing in the bag
  virtual void Updated() {}     // slots and bag show what is owned
  virtual void Worn() {}        // something has been put on or taken off

 private:
  enum class UIState { eNormal, eWear, eWearing };  // the second: something waits for its place

  void Fill(int entry, EquipOneCtrl& cell);
  void SpringUp();
  void ScrollUp();
  void UpdateChooseEquip(EquipOneCtrl& cell);
  void ClickSlot(int slot);
  // What the window of the chosen thing says.
  void Raised();
  void Press();
  void Open();

  void Wait();
  void Float();
  void Return();
  void PutOn(int slot);
  void TakeOff(int slot);
  void Fly(std::function<void()> landing);
  void Land();
  void Settle();
  void Lower(bool away);

  const Kind& kind_;
  std::vector<engine::Ref<EquipBGCtrl>> slots_;
  std::vector<LocalSave::EquipRef> bag_;
  engine::Ref<EquipOneCtrl> first_;
  EquipType shown_ = TableTool::eAll;
  bool opens_ = false;

  UIState state_ = UIState::eNormal;
  LocalSave::EquipRef chosen_;
  engine::Ref<EquipOneCtrl> clicked_;  // that showed it
  std::function<void()> landing_;      // what is done when the flight ends
  engine::Ref<engine::Sequence> flight_, sinking_;
};
