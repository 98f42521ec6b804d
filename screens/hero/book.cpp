/*
 * Fills the two books, heroes and pieces, from the tables and marks in them what the save knows.
 * BookUICtrl::UpdateBookButtons turns to a book, counts both anew, closes the other page and calls
 * Init on the chosen one. Pieces take one more step: a ribbon picks a kind, the table's rows are
 * gathered into families, and the scrolling list asks for a family by its index. A sticker leaves
 * its detail id in BookManager for the window that it opens.
 */
#include "screens/hero/book.h"

#include <algorithm>

#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/resource_manager.h"
#include "media/sprite_manager.h"
#include "save/equips.h"
#include "save/heroes.h"
#include "screens/equip/equip_row.h"
#include "screens/guide/guide_manager.h"
#include "tables/registry.h"
#include "ui/rows.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr Colour kShadow = Colour::Hex(0x704630), kIcon = Colour::Hex(0xa98d6c);
// Frames of pieces that are still to come, by quality.
constexpr Colour kFrames[] = {Colour::Hex(0xc9c2d2), Colour::Hex(0xb5adbf), Colour::Hex(0x58b85f),
                              Colour::Hex(0x4b95e6), Colour::Hex(0x9a6ff0), Colour::Hex(0xf2a93a),
                              Colour::Hex(0xe8503a)};

// The place in this list is the ribbon's number, so the order must follow the ribbons of mKinds.
constexpr int kPositions[] = {1, 2, 5, 6};  // weapons, armour, rings, pets

// Which of the ribbons shows it; -1: none.
int KindOf(const TableTool::Equip_equip& row) {
  // Position 5 stands at index 2, so rings are kind 2. A row of another PropType gives -1 even if
  // its Position is in the list.
  const auto* found = std::find(std::begin(kPositions), std::end(kPositions), row.Position);
  return row.PropType == TableTool::eEquip && found != std::end(kPositions) ? int(found - kPositions) : -1;
}

std::string OutOf(int known, int all) { return ToText(known) + "/" + ToText(all); }

}  // namespace

// --- heroes ---

void BookHero::Created() {
  ButtonCtrl_Icon->onClick = [this] {
    // The id has to be there before the window opens, since its OnOpen reads it.
    if (auto* shared = BookManager::Instance()) shared->detailID = detailID;
    WindowUI::ShowWindow(WindowID_BookHeroDetail);
  };
}

void BookHero::Init(const TableTool::Hero_book& row) {
  detailID = row.DetailID;
  bool known = LocalSave::mHeroData().IsUnlock(row.ID);
  Icon->SetSprite(SpriteManager::GetBookUI(known ? "unlock_" + row.Icon : "lock"));
  const auto* detail = Tables().Hero_detail().GetBeanById(row.DetailID);
  const auto* intro = detail ? Tables().Hero_BaseIntro().GetBeanById(detail->BaseIntroID) : nullptr;
  Text_Name->GetObject().SetActive(known && intro);
  if (intro) Text_Name->Set(intro->Name);
  Question->SetActive(!known);
  // The figure is set for unknown heroes too, because the shadow needs its outline. For a known
  // hero the shadow colour is fully clear.
  Hero->InitWeapon(row.ID);
  Hero->SetShadow(known ? Colour{0, 0, 0, 0} : kShadow);
}

void BookHeroCtrl::Init() {
  GetObject().SetActive(true);
  auto rows = Tables().Hero_book().GetAllBeans();
  constexpr float kFirst = 0.12f, kApart = 0.03f, kSeconds = 0.24f;
  FillRows<BookHero>(*copyhero, rows.size(), [&](size_t i, BookHero& hero) {
    hero.Init(rows[i]);
    if (hero.Question->ActiveSelf()) return;  // shadows are simply there
    Object& sticker = hero.GetObject();
    // Init runs at each turn to this page, perhaps while stickers still grow. The old tween must
    // go before the scale is set, or both would pull at it. Sticker 4 starts after 0.12 + 4 * 0.03
    // = 0.24 seconds.
    Sequence::KillTweens(sticker);
    sticker.SetLocalScale({0.5f, 0.5f, 0.5f});
    Sequence::Make(&hero)
        .Wait(kFirst + kApart * float(i))
        .Append(ScaleTo(sticker, 1, kSeconds).Ease(Ease::OutBack))
        .Unscaled();
  });
  RectTransform &list = *copyhero->Parent()->GetRect(), &page = *GetObject().GetRect();
  // Shrinks a list that is too tall and never enlarges a short one: a page of 900 with a list of
  // 1200 gives 0.75.
  float scale = std::min(1.f, page.Height() / list.Height());
  list.GetObject().SetLocalScale({scale, scale, scale});
  // A taller page spreads its rows; each column stands in the middle of its own page.
  constexpr float kGap = 12, kRows = 4;
  auto& grid = *list.GetObject().Get<GridLayout>();
  // The spacing is in the list's own units, so half the page is divided by the scale. With a page
  // of 800, a scale of 0.8 and cells of 300 the gap is 500 - 300 = 200; the column centres are
  // then 500 apart, which is 400 on the page.
  grid.spacing = {std::max(kGap, page.Width() / 2 / scale - grid.cellSize.x),
                  kGap + std::max(0.f, page.Height() - list.Height()) / (kRows + 1)};
  list.LayoutChanged();
}

// --- pieces ---

void BookPiece::Created() { Button_Piece->onClick = {this, &BookPiece::Open}; }

void BookPiece::Init(int equip) {
  equip_ = equip;
  // A passing piece with nothing but its id, made to ask for quality and icon; the player's own
  // pieces are not touched.
  LocalSave::EquipOne one;
  one.EquipID = equip;
  bool known = LocalSave::Equip_EverOwned(equip);
  // Keeps the index inside kFrames: a quality of 9 would take the last colour, 6.
  int quality = std::clamp(one.Quality(), 0, int(std::size(kFrames)) - 1);
  Image_BG->SetSprite(known ? SpriteManager::GetCharUI("CharUI_Quality" + ToText(quality))
                            : SpriteManager::GetBookUI("blank"));
  Image_BG->SetColour(known ? Colour::White() : kFrames[quality]);
  Image_Icon->SetSprite(SpriteManager::GetEquip(one.EquipIcon()));
  Image_Icon->SetMaterial(known ? nullptr : ResourceManager::Load<Material>("UIMaterial/Shadow"));
  Image_Icon->SetColour(known ? Colour::White() : kIcon);
}

void BookPiece::Open() {
  GuideManager::Get().mEquip.CurrentOver(1);
  // The info window gets a fresh piece with a count of 1, so an unowned one can be opened as well.
  auto one = std::make_shared<LocalSave::EquipOne>();
  one->EquipID = equip_;
  one->Count = 1;
  WindowUI::Show<EquipInfoModuleProxy>(WindowID_EquipBookInfo, {one});
}

void BookFamily::Init(const std::vector<int>& equips) {
  if (pieces_.empty()) pieces_ = GetObject().GetAllBelow<BookPiece>();
  // The first piece names the family, so equips must not be empty. UpdateBookButtons keeps to this
  // by adding a row to each family as soon as it makes it.
  Text_Name->Set("装备名称" + ToText(equips[0]));
  for (size_t i = 0; i < pieces_.size(); ++i) {
    // A cell may have shown a longer family before; places left over are hidden.
    pieces_[i]->GetObject().SetActive(i < equips.size());
    if (i < equips.size()) pieces_[i]->Init(equips[i]);
  }
}

void BookEquipCtrl::Created() {
  mKinds->onChoose = {this, &BookEquipCtrl::UpdateBookButtons};
  mFamilies->updatecallback = [this](int entry, BookFamily& family) { family.Init(families_[size_t(entry)]); };
}

void BookEquipCtrl::Init() {
  GetObject().SetActive(true);
  // The template gets the page's width before Choose, so that the rows are right when the list is
  // built.
  RectTransform& row = *mFamilies->copyItem->GetRect();
  row.SetSizeDelta({GetObject().GetRect()->Width(), row.Height()});
  mKinds->Choose(0);
}

void BookEquipCtrl::UpdateBookButtons(int kind) {
  families_.clear();
  for (const auto& row : Tables().Equip_equip().GetAllBeans()) {
    if (KindOf(row) != kind) continue;
    // Ids that differ in the last two digits are one family: 10105 and 10106 share 101, while
    // 10201 begins the next. Only the latest family is compared, so rows of one family must follow
    // each other within their kind.
    if (families_.empty() || families_.back()[0] / 100 != row.Id / 100) families_.emplace_back();
    families_.back().push_back(row.Id);
  }
  mFamilies->Show(int(families_.size()));
}

// --- the window ---

void BookUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency);
  whileOpen.Add([] { WindowUI::CloseCurrency(); });
  mTabs->Choose(0);
}

void BookUICtrl::ShowKnown() {
  int heroes = 0, known = 0, pieces = 0, owned = 0;
  for (const auto& row : Tables().Hero_book().GetAllBeans()) {
    ++heroes, known += LocalSave::mHeroData().IsUnlock(row.ID);
  }
  for (const auto& row : Tables().Equip_equip().GetAllBeans()) {
    // Counts by the same test that fills the ribbons, so the total matches the pieces that can be
    // seen there.
    if (KindOf(row) >= 0) ++pieces, owned += LocalSave::Equip_EverOwned(row.Id);
  }
  Text_Heroes->SetText(OutOf(known, heroes));
  Text_Pieces->SetText(OutOf(owned, pieces));
}

void BookUICtrl::UpdateBookButtons(int tab) {
  constexpr float kFoot = 154, kKinds = 240;
  RectTransform& book = *Book->GetRect();
  // The pieces need more room below, 240 instead of 154. This comes before either Init, as both
  // measure their page.
  book.SetOffsets({book.OffsetMin().x, tab == 1 ? kKinds : kFoot}, book.OffsetMax());
  Leaf->Play("Turn");
  ShowKnown();
  if (tab == 0) {
    bookEquipCtrl->Close();
    bookHeroCtrl->Init();
  } else {
    bookHeroCtrl->Close();
    bookEquipCtrl->Init();
  }
}
