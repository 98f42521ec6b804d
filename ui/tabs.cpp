#include "ui/tabs.h"

// They are looked up when they are first needed: a window may choose one before it is shown.
const std::vector<engine::Ref<TabCtrl>>& TabsCtrl::Tabs() {
  if (!tabs_.empty()) return tabs_;
  for (auto& child : GetObject().Children()) {
    TabCtrl* tab = child->Get<TabCtrl>();
    if (!tab) continue;
    tab->onClick.Add({this, [this, number = int(tabs_.size())] { Choose(number); }});
    tabs_.push_back(tab);
  }
  return tabs_;
}

void TabsCtrl::Choose(int tab) {
  chosen_ = tab;
  for (int i = 0; i < Count(); ++i) Tab(i).SetOn(i == tab);
  onChoose(tab);
}
