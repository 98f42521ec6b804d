// What the books know, and where they lead.
#include "screens/hero/book.h"

#include "engine/scene.h"
#include "save/equips.h"
#include "save/growth.h"
#include "save/heroes.h"
#include "screens/equip/item_book.h"
#include "screens/equip/ways.h"
#include "screens/hero/book_hero.h"
#include "screens/main/main_window.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

struct Books : GameTest {
  Books() { play.Frames(30); }
  template <class T>
  T* Find() {
    return Scene::Get().FindComponent<T>();
  }
  void Tap(const char* name) {
    EXPECT_TRUE(play.Tap(name)) << name;
    play.Frames(40);
  }
  // The first shown row that leads somewhere.
  template <class Window>
  BookAcquireButton* WayOut() {
    // A hidden row or a hidden button does not count. Without a row that leads on the result is
    // nullptr, so callers check it before the tap.
    for (auto* way : Find<Window>()->GetObject().template GetAllBelow<BookAcquireButton>()) {
      if (way->GetObject().Active() && way->ButtonCtrl_GotoGet->GetObject().Active()) return way;
    }
    return nullptr;
  }
};

TEST_F(Books, AnUnknownHeroIsAShadowThatTellsHowItJoins) {
  LocalSave::mHeroData().mList[1007].unlock = true;
  WindowUI::ShowWindow(WindowID_Book);
  play.Frames(60);
  std::string known;
  BookHero* shadow = nullptr;
  for (auto* hero : Find<BookHeroCtrl>()->GetObject().GetAllBelow<BookHero>()) {
    if (!hero->GetObject().Active()) continue;
    // One sign for each shown hero in the page's order: + for known, - for a shadow. Unlocking
    // 1007 makes the seventh known beside the first, hence the 2 of 8.
    known += hero->Question->ActiveSelf() ? '-' : '+';
    if (hero->detailID == 1002) shadow = hero;
  }
  EXPECT_EQ(known, "+-----+-");
  EXPECT_EQ(Find<BookUICtrl>()->Text_Heroes->GetText(), "2/8");
  ASSERT_TRUE(shadow);
  EXPECT_TRUE(play.Tap(shadow->ButtonCtrl_Icon->GetObject()));
  play.Frames(40);
  EXPECT_EQ(Find<BookHeroDetailUICtrl>()->Text_Name->GetText(), "Mira");
  Tap("BookHeroDetailUIPanel/offset/Panel/mTabs/Tab3");
  auto* way = WayOut<BookHeroDetailUICtrl>();
  ASSERT_TRUE(way);
  EXPECT_TRUE(play.Tap(way->ButtonCtrl_GotoGet->GetObject()));
  play.Frames(40);
  EXPECT_FALSE(Open(WindowID_Book) || Open(WindowID_BookHeroDetail)) << "the page that it leads to lies below them";
}

// Half of the rows told of chests and had no button.
TEST_F(Books, EveryWayToAPieceLeadsSomewhere) {
  int ways = 0;
  for (const auto& row : Tables().Equip_AcquireIntro().GetAllBeans()) {
    for (int way : row.Way) {
      // A way leads on through a page, where 0 is a valid number, or through something that it
      // opens; with neither, its button would have nowhere to go.
      EXPECT_TRUE(EquipWay(way).page >= 0 || EquipWay(way).opens) << row.ID << ": " << way;
      ++ways;
    }
  }
  // Keeps the test from passing on an empty or nearly empty table.
  EXPECT_GT(ways, 6);
}

TEST_F(Books, APieceStaysKnownAfterItsFusion) {
  std::vector<std::string> three;
  for (int i = 0; i < 3; ++i) {
    auto one = LocalSave::GetNewEquipByID(1020301, 1);
    // Three alike pieces need names of their own, as Fuse is given them by UniqueID.
    one.UniqueID = "cloak" + std::to_string(i);
    three.push_back(one.UniqueID);
    LocalSave::AddEquipInternal(one);
  }
  ASSERT_TRUE(LocalSave::Fuse(three, true));
  EXPECT_FALSE(LocalSave::GetPropByID(1020301));
  for (int quality = 1; quality <= 3; ++quality) {
    // Fusing three of 1020301 gives 1020302. The first must stay known though it is no longer
    // owned, the second is known by the fusion, and the third must not be.
    EXPECT_EQ(LocalSave::Equip_EverOwned(1020300 + quality), quality < 3) << quality;
  }
  WindowUI::ShowWindow(WindowID_Book);
  play.Frames(60);
  Tap("BookUIPanel/offset/mTabs/Tab1");
  Tap("mKinds/Tab1");
  Tap("Piece1");
  EXPECT_EQ(Find<EquipBookInfoUICtrl>()->Text_Title->GetText(), "Leather Coat");
  // Going there from the piece's page must close both that page and the book below it.
  EquipWay(4).Go();  // runs
  play.Frames(40);
  EXPECT_FALSE(Open(WindowID_Book) || Open(WindowID_EquipBookInfo));
}

}  // namespace
