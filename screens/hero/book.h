// The books (101): every hero as a sticker, every piece by its family. Who is not known yet is a shadow, and both lead
// to what there is to know: window 102 for heroes, 28 for pieces.
#pragma once

#include "core/single.h"
#include "engine/state_machine.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "screens/hero/hero_figure.h"
#include "tables/heroes.h"
#include "ui/button_ctrl.h"
#include "ui/infinity_scroll_group.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/tabs.h"

// What the books tell each other. Stands in the start scene.
class BookManager : public core::Single<BookManager> {
 public:
  int detailID = 0;  // of the hero that is opened next
};

// --- heroes ---

class BookHero : public engine::Component {
 public:
  int detailID = 0;
  engine::Ref<engine::Image> Icon;
  engine::Ref<ButtonCtrl> ButtonCtrl_Icon;
  engine::Ref<Label> Text_Name;
  engine::Ref<engine::Object> Question;
  engine::Ref<CharUIHeroCtrl> Hero;

  void Init(const TableTool::Hero_book& row);
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Icon, ButtonCtrl_Icon, Text_Name, Question, Hero)); }
};

class BookHeroCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> copyhero;
  void Init();  // as large as the page allows
  void Close() { GetObject().SetActive(false); }
  void Fields(engine::Fields& f) { f(FIELDS(copyhero)); }
};

// --- pieces ---

class BookPiece : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_BG, Image_Icon;
  engine::Ref<ButtonCtrl> Button_Piece;
  void Init(int equip);
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Image_BG, Image_Icon, Button_Piece)); }

 private:
  void Open();
  int equip_ = 0;
};

// One in all its qualities.
class BookFamily : public engine::Component {
 public:
  engine::Ref<Label> Text_Name;
  void Init(const std::vector<int>& equips);
  void Fields(engine::Fields& f) { f(FIELDS(Text_Name)); }

 private:
  std::vector<BookPiece*> pieces_;
};
class BookFamilies : public Vyx::UI::InfinityBase<BookFamily> {};

class BookEquipCtrl : public engine::Component {
 public:
  engine::Ref<TabsCtrl> mKinds;
  engine::Ref<BookFamilies> mFamilies;
  void Init();
  void Close() { GetObject().SetActive(false); }
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(mKinds, mFamilies)); }

 private:
  void UpdateBookButtons(int kind);
  std::vector<std::vector<int>> families_;  // of the kind that is shown
};

class BookUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<TabsCtrl> mTabs;
  engine::Ref<engine::Object> Book;
  engine::Ref<BookHeroCtrl> bookHeroCtrl;
  engine::Ref<BookEquipCtrl> bookEquipCtrl;
  engine::Ref<engine::StateMachine> Leaf;
  engine::Ref<engine::Text> Text_Heroes, Text_Pieces;  // how many are known

  void OnInit() override { mTabs->onChoose = {this, &BookUICtrl::UpdateBookButtons}; }
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(mTabs, Book, bookHeroCtrl, bookEquipCtrl, Leaf, Text_Heroes, Text_Pieces));
  }

 private:
  void UpdateBookButtons(int tab);
  void ShowKnown();
};
