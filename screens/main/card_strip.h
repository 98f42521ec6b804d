// Cards side by side, of which one lies in the middle and is the largest. It stands on a view that turns pages.
//
//   mScrollInt->Fill(7, [](int index, engine::Object& card) { … });
//   mScrollInt->Goto(2, false);
#pragma once

#include <functional>
#include <vector>

#include "ui/scroll_rect_base.h"

class CardStrip : public engine::Component {
 public:
  engine::Ref<ScrollRectBase> view;  // on the same object
  engine::Ref<engine::GridLayout> grid;
  engine::Ref<engine::Object> card;  // the template; its copies are made once
  float farScale = 0.8f;             // of the cards beside the middle
  engine::Callback<void()> OnLeave;            // a finger takes the cards away from the middle
  engine::Callback<void(int index)> OnArrive;  // it has let go: this one comes to the middle

  void Fill(int count, const std::function<void(int, engine::Object&)>& show);
  void Goto(int index, bool animate) { view->SetPage(index, animate); }

  void Created() override;
  void Fields(engine::Fields& f) { f("view", view)("grid", grid)("card", card)("farScale", farScale); }

 private:
  void Scale(engine::Vec2 position);
  std::vector<engine::Ref<engine::Object>> cards_;
};
