// The pages on which gear and cards are worn.
#include "battle/body_mask.h"
#include "core/notify_const.h"
#include "core/player_prefs.h"
#include "engine/scene.h"
#include "save/equips.h"
#include "save/growth.h"
#include "save/heroes.h"
#include "save/purse.h"
#include "screens/equip/equip_row.h"
#include "screens/hero/char_cards.h"
#include "screens/hero/char_page.h"
#include "screens/main/main_window.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::EquipRef;
using Info = EquipInfoModuleProxy;

namespace {

// Gives the thing, then searches everything owned for its id. The last match wins, so a second
// call with the same id returns the newer piece and not its older twin. If nothing matches, the
// result is an empty EquipRef.
EquipRef Own(int id, int count = 1) {
  LocalSave::Give({LocalSave::Thing(id, count)});
  EquipRef found;
  for (EquipRef& one : LocalSave::GetProps(TableTool::eAll, true)) {
    if (one->EquipID == id) found = one;  // the last one
  }
  return found;
}

// Ties a page's component type to its number in the main menu. Both must name the same page,
// because Open goes to the number and then looks for the type.
template <class Page>
struct WearTest : GameTest {
  int page;
  explicit WearTest(int page) : page(page) { play.Frames(30); }
  // Throws instead of using ASSERT, which can only leave a function that returns void. The
  // exception ends the test before anyone uses a page that is not there.
  Page& Open() {
    Go(page);
    Page* open = Scene::Get().FindComponent<Page>();
    if (!open) throw std::runtime_error("the page is locked");
    return *open;
  }
  void Go(int to) {
    play.Frames(40);  // the first piece opens the hero page
    MainModuleCtrl::GotoMainPage(to);
    play.Frames(60);
  }
  // In the bag, as it is shown.
  std::vector<int> Bag() {
    // The ids come in the order of the list's children, so tests can compare the sorting. Inactive
    // cells are skipped, since they show nothing.
    std::vector<int> ids;
    for (auto& child : Scene::Get().FindComponent<Page>()->mInfinity->infinity->GetObject().Children()) {
      if (child->Active()) ids.push_back(child->template Get<EquipOneCtrl>()->equipdata->EquipID);
    }
    return ids;
  }
  // Its window is asked to do that.
  void Ask(EquipRef one, Callback<void()> Info::Transfer::*what) {
    // Searches the whole page and not just the bag, so worn pieces can be tapped too. Cells are
    // matched by the piece and not by its id, which keeps twins apart.
    for (EquipOneCtrl* cell : Scene::Get().FindComponent<Page>()->GetObject().template GetAllBelow<EquipOneCtrl>()) {
      if (!cell->Active() || cell->equipdata != one) continue;
      EXPECT_TRUE(play.Tap(cell->mButton->GetObject())) << one->EquipID;
      play.Frames(30);
      auto* proxy = Facade::Instance().RetrieveProxy(Info::NAME);
      ASSERT_TRUE(proxy);
      // any_cast by value makes a copy, so the callbacks in it can still be called after the
      // window has closed.
      auto told = std::any_cast<Info::Transfer>(proxy->Data);
      EXPECT_EQ(told.one, one);
      WindowUI::CloseWindow(WindowID_EquipInfo);
      play.Frames(30);
      // Leaves at the first match, so the list of cells is not walked any further once the
      // callback has changed the page.
      return (told.*what)();
    }
    ADD_FAILURE() << one->EquipID << " is not shown";
  }
  // The same callback puts a piece on and takes it off, so a second Wear of a worn piece undoes
  // the first. The frames let the page finish before WearIndex is read; tests that want to
  // interrupt it call Ask.
  void Wear(EquipRef one) {
    Ask(one, &Info::Transfer::wearcallback);
    play.Frames(40);
  }
};

struct HeroPage : WearTest<CharUICtrl> {
  HeroPage() : WearTest(1) {}
};
struct CardPage : WearTest<FicheUICtrl> {
  CardPage() : WearTest(4) {}
};

TEST_F(HeroPage, ANewPlayerWearsTheArmourItFound) {
  // Has to be read before Own, as the first piece unlocks the page.
  EXPECT_TRUE(Scene::Get().FindComponent<MainModuleCtrl>()->mDownCtrl->GetLock(1)) << "nothing to do there yet";
  EquipRef coat = Own(1020101);
  Open();
  EXPECT_EQ(Bag(), std::vector{1020101});
  Wear(coat);
  EXPECT_EQ(coat->WearIndex, 1);
  EXPECT_TRUE(Bag().empty());
  EXPECT_TRUE(Scene::Get().Find("empty")->Active()) << "it says so";
  // The first piece owned is the one a new player starts with. It is worn in place 0, which is why
  // Bag did not list it above.
  EquipRef bow = LocalSave::GetEquipByUniqueID(LocalSave::GetHaveEquips(true)[0]->UniqueID);
  ASSERT_EQ(bow->WearIndex, 0);
  Wear(bow);
  EXPECT_EQ(bow->WearIndex, 0) << "nobody fights with bare hands";
  Wear(coat);
  EXPECT_FALSE(coat->IsWear());
  EXPECT_EQ(Bag(), std::vector{1020101});
}

TEST_F(HeroPage, WhoseTwoPlacesAreTakenIsAskedWhichOneGoes) {
  EquipRef first = Own(1050101), second = Own(1050201), third = Own(1050301);
  CharUICtrl& page = Open();
  // Rings go to places 2 and 3, the first to the lower one. Now both are taken and a third has to
  // wait for an answer.
  Wear(first), Wear(second);
  EXPECT_EQ(first->WearIndex, 2);
  EXPECT_EQ(second->WearIndex, 3);
  // The first two touches are refusals: a place where no ring goes, and the dimmed page itself.
  // Each new round finds the third ring still unworn, which proves that the touch before chose
  // nothing. Only EquipBG3 swaps it with the second ring.
  for (const char* other : {"EquipBG0", "Button_Light", "EquipBG3"}) {
    Wear(third);
    EXPECT_FALSE(third->IsWear()) << "it waits";
    EXPECT_TRUE(page.Button_Light->Active());
    Vec2 at = page.GetObject().FindDeep(other)->GetRect()->WorldRect().Centre();
    // A slide from a point to itself is a touch right there, whatever object lies on top.
    play.Slide(at, at, 0);
    play.Frames(60);
    EXPECT_FALSE(page.Button_Light->Active()) << other;
  }
  EXPECT_EQ(third->WearIndex, 3);
  EXPECT_FALSE(second->IsWear());
  EXPECT_EQ(first->WearIndex, 2);
}

// No badge said so: players with an empty slot and a twin in the bag were told that nothing fits.
TEST_F(HeroPage, TwoOfAKindAreWornSideBySide) {
  EquipRef ring = Own(1050101), twin = Own(1050101);
  Open();
  Wear(ring);
  // One place is still free and one unworn ring fits it, so the twin counts although its id is
  // already worn.
  EXPECT_EQ(LocalSave::Equip_GetCanWearCount(), 1);
  Wear(twin);
  EXPECT_EQ(ring->WearIndex, 2);
  EXPECT_EQ(twin->WearIndex, 3);
}

// Whoever leaves in the middle of it wears the thing all the same, and finds a page that works.
TEST_F(HeroPage, NothingIsLeftHalfDone) {
  EquipRef coat = Own(1020101), plate = Own(1020201), ring = Own(1050101);
  Own(1050201), Own(1050301);
  Open();
  Ask(coat, &Info::Transfer::wearcallback);
  // Far fewer frames than Wear allows, so the page is left while the coat is still on its way.
  play.Frames(5);
  Go(2);
  EXPECT_TRUE(coat->IsWear());
  Open();
  Ask(plate, &Info::Transfer::wearcallback);
  // The proxy still holds what the plate's window was given. As the callback also takes things
  // off, a second call that counted would leave the plate unworn.
  auto told = std::any_cast<Info::Transfer>(Facade::Instance().RetrieveProxy(Info::NAME)->Data);
  told.wearcallback();  // pressed twice
  play.Frames(40);
  EXPECT_TRUE(plate->IsWear());
  EXPECT_FALSE(coat->IsWear());
  Ask(ring, &Info::Transfer::wearcallback);
  // The ring is taken from the save between the request and its end. The page must get over a
  // piece that is no longer owned and still answer the next tap.
  LocalSave::Equip_Remove(ring->UniqueID);  // a login has brought another list
  play.Frames(60);
  Wear(plate);
  EXPECT_FALSE(plate->IsWear()) << "the page goes on";
}

TEST_F(HeroPage, TheBagIsSortedAsThePlayerLikes) {
  for (int id : {1010101, 1050103, 1020102, 30102, 1050401, 30101, 10005}) Own(id);
  CharUICtrl& page = Open();
  // The ids ending in 03 and 02 come before the two that end in 01, and those two stand in rising
  // order. One tap on the sorter changes this to plain rising ids.
  EXPECT_EQ(Bag(), (std::vector{1050103, 1020102, 1010101, 1050401}));
  EXPECT_TRUE(play.Tap("mSortCtrl"));
  play.Frames(30);
  EXPECT_EQ(Bag(), (std::vector{1010101, 1020102, 1050103, 1050401}));
  EXPECT_TRUE(play.Tap("Scrolls"));
  play.Frames(30);
  EXPECT_EQ(Bag(), (std::vector{30102, 30101})) << "as they came";
  EXPECT_TRUE(play.Tap("Chests"));
  play.Frames(30);
  EXPECT_EQ(Bag(), (std::vector{10005}));
  Go(2);
  Open();
  // Coming back shows the four wearable pieces again and not the chests that were open last. The
  // page reference from the first visit is still good, so leaving does not destroy the page.
  EXPECT_EQ(Bag().size(), 4u);
  EXPECT_EQ(Bag()[0], 1010101) << "the order stays";
  EXPECT_EQ(page.mInfinity->infinity->itemCount, 4);
}

TEST_F(HeroPage, WhatIsOpenedGivesWhatIsInItOnce) {
  EquipRef weapon = Own(10005), cards = Own(10008), seal = Own(20000);
  Own(1020101);
  Open();
  EXPECT_TRUE(play.Tap("Chests"));
  play.Frames(40);
  // Counted before the chest is opened, so that one more piece afterwards proves that the second
  // call gave nothing.
  size_t owned = LocalSave::GetHaveEquips(true).size();
  Ask(weapon, &Info::Transfer::Opencallback);
  auto again = std::any_cast<Info::Transfer>(Facade::Instance().RetrieveProxy(Info::NAME)->Data);
  again.Opencallback();  // it is used up
  play.Frames(30);
  EXPECT_EQ(weapon->Count, 0);
  EXPECT_EQ(LocalSave::GetHaveEquips(true).size(), owned + 1);
  // New pieces are added at the end of the list, so the last one is what the chest gave.
  EXPECT_EQ(LocalSave::GetHaveEquips(true).back()->Quality(), 4);
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_GiftReward));
  EXPECT_TRUE(play.Tap("Button_Sure"));
  play.Frames(30);
  EXPECT_EQ(Bag(), (std::vector{10008, 20000}));
  Ask(cards, &Info::Transfer::Opencallback);
  play.Frames(30);
  ASSERT_EQ(LocalSave::GetHaveSouldCardes().size(), 1u);
  EXPECT_EQ(LocalSave::GetHaveSouldCardes()[0]->Quality(), 4);
  EXPECT_TRUE(play.Tap("Button_Sure"));
  play.Frames(30);
  EXPECT_FALSE(LocalSave::mHeroData().IsUnlock(1003));
  Ask(seal, &Info::Transfer::Opencallback);
  // Checked before any frame has run: the hero is unlocked at once, and the windows only show it
  // afterwards.
  EXPECT_TRUE(LocalSave::mHeroData().IsUnlock(1003));
  play.Frames(30);
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_AwardsShow));
  // The hero's window lies above the awards and is closed first. Its text is waited for, up to 180
  // frames, before the button is tapped.
  ASSERT_TRUE(play.Until(180, [] { return Scene::Get().Find("NewHeroUIPanel/offset/Text_Continue")->Active(); }));
  EXPECT_TRUE(play.Tap("NewHeroUIPanel/offset/Button_Close")) << "the hero stands in front of it";
  play.Frames(30);
  EXPECT_TRUE(play.Tap("AwardsShowUIPanel/offset/Button_Sure"));
}

// The menu stays open below the windows that change it.
TEST_F(HeroPage, WhatItsWindowsChangeIsSeenOnThePage) {
  Own(1020101), Own(30101);
  LocalSave::mHeroData().UnlockHero(1002);
  CharUICtrl& page = Open();
  WindowUI::CloseWindow(WindowID_NewHero);
  EXPECT_TRUE(play.Tap("ChangeFormZorvik"));
  play.Frames(20);
  // The body's name tells which hero stands there. Its ending goes from 01 to 02 when Hero1002 is
  // picked, without the page being opened again.
  EXPECT_TRUE(page.mHeroCtrl->m_Body->GetObject().name.ends_with("01"));
  EXPECT_TRUE(play.Tap("Button_ChangeHero"));
  play.Frames(60);
  EXPECT_TRUE(play.Tap("Hero1002/ButtonCtrl_Icon"));
  WindowUI::CloseWindow(WindowID_Hero);
  play.Frames(30);
  EXPECT_TRUE(page.mHeroCtrl->m_Body->GetObject().name.ends_with("02"));

  EXPECT_TRUE(play.Tap("Scrolls"));
  play.Frames(30);
  EXPECT_EQ(Bag(), std::vector{30101});
  EXPECT_TRUE(play.Tap("Button_Combine"));
  WindowUI::CloseWindow(WindowID_EquipCombine);
  play.Frames(30);
  EXPECT_EQ(Bag(), std::vector{1020101}) << "where the new piece would be";

  std::string before = page.Text_MyCollections->GetText();
  LocalSave::SetLevel(20);
  LocalSave::Give({LocalSave::Coins(1'000'000)});
  // Level and coins are raised first so that the draws can succeed. A failed draw ends the test
  // here, since the text would then have no reason to change.
  for (int i = 0; i < 5; ++i) ASSERT_TRUE(LocalSave::DrawCard());
  play.Frames(120);
  EXPECT_NE(page.Text_MyCollections->GetText(), before) << "talents";
}

TEST_F(CardPage, TheMenuSaysThatCardsAreNewUntilSomebodyLooks) {
  constexpr int kMany = 90;  // more than the page shows at once
  // The badge counts all 90 cards and not one kind. As they do not fit on the page at once, the
  // zero at the end shows that cards out of sight are cleared too.
  Own(1020101), Own(2010101, kMany);
  play.Frames(30);
  const RedNodeCtrl& badge = *Scene::Get().Find("Button_4/child/child/Button/fg/RedNode")->Get<RedNodeCtrl>();
  EXPECT_EQ(badge.Value(), kMany);
  Open();
  Go(2);
  EXPECT_EQ(badge.Value(), 0);
}

TEST_F(CardPage, EachKindHasItsPlace) {
  EquipRef low = Own(2030101), high = Own(2030103), sword = Own(2010101);
  Open();
  EXPECT_EQ(Bag(), (std::vector{2030103, 2010101, 2030101}));
  Wear(low), Wear(sword);
  // The kind decides the place, not the order of wearing: the 203 card is put on first and still
  // goes to place 2, while the 201 card gets 0.
  EXPECT_EQ(low->WearIndex, 2);
  EXPECT_EQ(sword->WearIndex, 0);
  EXPECT_EQ(Scene::Get().Find("FicheBG0/Plate/Text_Value")->Get<Text>()->GetText(),
            sword->GetCurrentAttributeString(0));
  EXPECT_FALSE(Scene::Get().Find("FicheBG1/Plate")->ActiveSelf()) << "it stands below an empty place";
  Wear(high);
  // A kind has a single place, so the better card replaces the other at once, without the question
  // that rings lead to.
  EXPECT_EQ(high->WearIndex, 2);
  EXPECT_FALSE(low->IsWear());
  Wear(sword);
  EXPECT_FALSE(sword->IsWear()) << "none of them has to stay";
}

}  // namespace
