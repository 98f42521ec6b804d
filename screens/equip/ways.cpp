/*
 * Maps the way numbers of pieces and heroes to a menu page, a window or both, and gives each row
 * in the book a button that leads there. An unknown number yields no target, which hides the
 * button.
 */
#include "screens/equip/ways.h"

#include "screens/main/main_window.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {
constexpr int kShop = 0, kEquip = 1, kBattle = 2;
}

WayTo EquipWay(int way) {
  switch (way) {
    case 1:
      return {kShop};
    case 3:
      return {-1, WindowID_Treasure};
    case 4:
      return {kBattle};
    case 5:
      return {-1, WindowID_Wanted};
    case 6:
      return {kEquip, WindowID_EquipCombine};
    default:
      return {};
  }
}

WayTo HeroWay(int type) {
  switch (type) {
    case 1:
      return {kBattle};
    case 2:
    case 3:
    case 4:
      return {-1, WindowID_ActiveMain};
    case 5:
      return {kEquip, WindowID_Hero};
    default:
      return {};
  }
}

bool WayTo::Open() const {
  if (page < 0 && !opens) return false;
  return (page < 0 || MainModuleCtrl::CanGoto(page)) && (!opens || WindowUI::CanShow(opens));
}

// The detail windows close in either case, the book only when the page changes. The page comes
// before the window: way 6 turns to page 1, then opens its window.
void WayTo::Go() const {
  for (WindowID book : {WindowID_EquipBookInfo, WindowID_BookHeroDetail}) WindowUI::CloseWindow(book);
  if (page >= 0) {
    WindowUI::CloseWindow(WindowID_Book);
    MainModuleCtrl::GotoMainPage(page);
  }
  if (opens) WindowUI::ShowWindow(opens);
}

void BookAcquireButton::Created() {
  ButtonCtrl_GotoGet->onClick = [this] { to_.Go(); };
}

void BookAcquireButton::Init(size_t index, const std::string& text, WayTo to) {
  to_ = to;
  Text_GetWay->Set("book_way", index + 1, text);
  ButtonCtrl_GotoGet->GetObject().SetActive(to_.Open());
}
