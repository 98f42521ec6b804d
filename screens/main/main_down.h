// The bar at the foot of the main window: a button for each page, with its lock and its badge.
#pragma once

#include <array>
#include <memory>

#include "ui/button_ctrl.h"
#include "ui/red_node.h"
#include "ui/scroll_rect_base.h"

class MainDownCtrl : public engine::Component {
 public:
  static constexpr int kPages = 5, kEquip = 1, kBattle = 2, kExplore = 3, kCards = 4;

  std::array<bool, kPages> built{};  // pages that are there; the others stay locked
  engine::Ref<ScrollRectBase> mScrollRect;
  engine::Ref<engine::Object> Bottom;

  ButtonCtrl& Button(int index);
  void UpdateUI();             // all locks
  void UpdateLock(int index);  // as the tours through the game have come
  bool GetLock(int index) const { return (*locks_)[size_t(index)]; }
  void SetRedNodeType(int index, RedNodeType type);
  void SetRedCount(int index, int count);  // shows nothing on a locked one

  void Created() override;
  void Fields(engine::Fields& f) { f("Bottom", Bottom, engine::Need::Optional); }

 private:
  void Fit();
  engine::Object* Part(int index, const char* name) const;
  // Shared with the view of the pages: a drag never ends on a locked one.
  std::shared_ptr<std::vector<bool>> locks_ = std::make_shared<std::vector<bool>>(kPages, true);
};
