/*
 * Clones one template into a row of cards and sizes them by their distance from the middle.
 */
#include "screens/main/card_strip.h"

#include <cmath>

using namespace engine;

void CardStrip::Created() {
  card->SetActive(false);
  view->BeginDrag = {this, [this](const PointerEvent&) { OnLeave(); }};
  view->EndDragItem = {this, [this](int index) { OnArrive(index); }};
  view->ValueChanged = {this, &CardStrip::Scale};
}

void CardStrip::Fill(int count, const std::function<void(int, Object&)>& show) {
  while (int(cards_.size()) < count) {
    cards_.push_back(&Clone(*card, &grid->GetObject()));
    cards_.back()->SetActive(true);
  }
  for (int i = 0; i < count; ++i) show(i, *cards_[size_t(i)]);
  // Half of the free width on the side lets the first card reach the middle too.
  grid->padding.x = (view->GetObject().GetRect()->Width() - grid->cellSize.x) / 2;
  grid->FieldsChanged();
  view->SetWhole(*grid, count);
  Scale(view->NormalizedPosition());
}

void CardStrip::Scale(Vec2 position) {
  // With 7 cards, position 0.5 gives 3: card 3 has full size, its neighbours farScale. Halfway
  // between two cards both are 0.9.
  float middle = position.x * float(cards_.size() - 1);
  for (size_t i = 0; i < cards_.size(); ++i) {
    float away = std::min(std::abs(float(i) - middle), 1.f), scale = 1 + (farScale - 1) * away;
    cards_[i]->SetLocalScale({scale, scale, 1});
  }
}
