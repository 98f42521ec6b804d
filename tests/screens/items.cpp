// The windows that show one thing.
#include "screens/equip/item_window.h"

#include "core/error_reports.h"
#include "engine/scene.h"
#include "media/language_manager.h"
#include "save/purse.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;
using InfoType = EquipInfoModuleProxy::InfoType;

namespace {

// Drives the equipment window inside the running game: a test puts things into the save, opens the
// window with a Transfer made for its case, then reads labels, buttons and the save. Own supplies
// what Open shows, and the tests keep the reference it returns, because presses in the window
// raise the level of that very object. Waiting is counted in frames, so a check made too early
// sees a window that is still moving.
struct Items : GameTest {
  Items() { play.Frames(30); }
  // Gives back what the save finds under the id after adding, not the object built for adding, so
  // a test follows the owned thing.
  static LocalSave::EquipRef Own(int id, int count = 1) {
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(id, count));
    return LocalSave::GetPropByID(id);
  }
  // Closes first, since tests call this again while the window is still up; 25 frames let it go
  // and 25 more let the new one arrive. The component is looked up anew after that.
  EquipInfoUICtrl& Open(EquipInfoModuleProxy::Transfer what) {
    WindowUI::CloseWindow(WindowID_EquipInfo);
    play.Frames(25);
    WindowUI::Show<EquipInfoModuleProxy>(WindowID_EquipInfo, std::move(what));
    play.Frames(25);
    return *Scene::Get().FindComponent<EquipInfoUICtrl>();
  }
};

TEST_F(Items, WhatOnlyDodgesSaysNothingOfPower) {
  auto shadows = Own(2070101), eyes = Own(2030101);
  EXPECT_FALSE(Open({.one = shadows}).Text_Power->Active());
  // The counterpart: without it a label that is never shown would pass.
  EXPECT_TRUE(Open({.one = eyes}).Text_Power->Active());
}

// Fingers are faster than any number runs.
TEST_F(Items, EveryPressIsALevelAtOnce) {
  auto piece = Own(1020301);
  Own(30102, 1000);
  LocalSave::Modify_Gold(100000);
  // Read after the gifts above, so that later differences come from the upgrades alone.
  int told = 0, before = piece->Level, scrolls = LocalSave::GetPropByID(30102)->Count;
  int64_t gold = LocalSave::GetGold(), cost = 0, needs = 0;
  auto& window = Open({.one = piece, .updatecallback = [&] { ++told; }});
  for (int press = 0; press < 5; ++press) {
    // The price is asked before the tap, because the tap raises the level and the next one may
    // cost something else.
    cost += piece->NeedGold(), needs += piece->NeedMatCount();
    EXPECT_TRUE(play.Tap("Button_Upgrade"));
    // Three frames are far fewer than the 60 that the numbers get below to come to rest; the level
    // must have risen by then.
    play.Frames(3);
    EXPECT_EQ(piece->Level, before + press + 1);
  }
  EXPECT_EQ(told, 5);
  EXPECT_EQ(LocalSave::GetGold(), gold - cost);
  EXPECT_EQ(LocalSave::GetPropByID(30102)->Count, scrolls - needs);
  // Lets the running number reach its end. The text is copied into a string because the next Open
  // fills the label again.
  play.Frames(60);
  std::string power = window.Text_Power->GetText();
  auto& now = Open({.one = piece});
  EXPECT_EQ(now.Text_Power->GetText(), power) << "what the numbers ran up to is what it has";

  // Writes into the owned stack itself, so the window finds gold but no scroll.
  LocalSave::GetPropByID(30102)->Count = 0;
  Open({.one = piece});
  // Whether the button takes the tap is left open; what counts is that the level stays and no gold
  // window opens.
  play.Tap("Button_Upgrade");
  play.Frames(3);
  EXPECT_EQ(piece->Level, before + 5);
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_GoldBuy)) << "gold was sold to who lacks scrolls";
}

TEST_F(Items, OffersWhatCanBeDone) {
  Own(30101, 500), Own(30102, 500), Own(30103, 500);
  core::CaughtReports reports;
  // A slot of -1 is a thing that is not worn. The level is only a wish, cut to what the piece
  // allows further down. The last field lists the visible parts in the order in which they are
  // asked, each with a space behind it.
  struct Case {
    const char* what;
    int id, slot, level;
    InfoType type;
    std::string buttons;
  };
  const Case cases[] = {
      {"a piece in the bag", 1020301, -1, 30, InfoType::eNormal, "Wear Upgrade Need "},
      {"the weapon in use", 1010101, 0, 30, InfoType::eNormal, "Upgrade Need "},
      {"a worn armour", 1020301, 1, 30, InfoType::eNormal, "Wear Upgrade Need "},
      {"a card in the first place, whose first levels need no scroll", 2010101, 0, 1, InfoType::eNormal,
       "Wear Upgrade "},
      {"at its highest level", 1020301, 1, 10000, InfoType::eNormal, "Wear Max "},
      {"a scroll", 30101, -1, 1, InfoType::eNormal, ""},
      {"a prize", 1020301, -1, 1, InfoType::ePrize, ""},
      {"an offer", 1020301, -1, 1, InfoType::eBuy, "Buy "},
      {"a chest", 10003, -1, 1, InfoType::eOpen, "Open "},
      {"an opening in the bag, which has no level", 10003, -1, 0, InfoType::eNormal, ""},
  };
  for (const Case& one : cases) {
    // Made beside the save and not added to it, so slot and level of one case do not reach the
    // next.
    auto piece = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(one.id, 1));
    piece->WearIndex = one.slot;
    // 10000 becomes the piece's own highest level. Where CurrentMaxLevel is 0 the ceiling is 1, so
    // a wish of 1 stays 1 and a wish of 0 stays 0.
    piece->Level = std::min(one.level, std::max(piece->CurrentMaxLevel(), 1));
    auto& window = Open({.one = piece, .type = one.type, .price = LocalSave::Coins(50)});
    std::string shown;
    auto add = [&](const char* name, const Object& object) { shown += object.Active() ? name : ""; };
    add("Wear ", window.Button_Wear->GetObject());
    add("Upgrade ", window.Button_Upgrade->GetObject());
    add("Need ", window.mNeedCtrl->GetObject());
    add("Max ", *window.Text_IsMax);
    add("Buy ", window.Button_Buy->GetObject());
    add("Open ", window.Button_Open->GetObject());
    EXPECT_EQ(shown, one.buttons) << one.what;
    // Taken within the loop, so that a report is blamed on the case that caused it.
    for (auto& report : reports.Take()) ADD_FAILURE() << one.what << ": " << report.message;
  }
}

TEST_F(Items, AThingThatNoTableKnowsIsReportedOnce) {
  // A known piece comes first, so that there is an upgrade button which could wrongly stay for the
  // unknown one.
  Open({.one = Own(1020301)});
  auto unknown = std::make_shared<LocalSave::EquipOne>();
  unknown->EquipID = 77;
  auto& window = Open({.one = unknown});
  EXPECT_FALSE(play.Tap("Button_Upgrade")) << "the one before was still offered";
  // Gold changes while the unknown thing is on show; the window has to bear that and still close
  // by its shadow.
  LocalSave::Modify_Gold(5);
  EXPECT_TRUE(play.Tap("EquipInfoUIPanel/offset/Button_Shadow"));
  play.Frames(20);
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(Items, EveryNumberFitsIntoItsRow) {
  auto piece = Own(1020301);
  for (int scroll = 30101; scroll <= 30104; ++scroll) Own(scroll, 1'000'000);
  // The window stays open and only its lines are filled again, which spares the 50 frames of Open
  // for each row and language.
  ItemLines& lines = *Open({.one = piece}).lines;
  using Language = LanguageManager;
  for (const char* code : {Language::CN_s, Language::CN_t, Language::EN, Language::ABL, Language::FR, Language::DE,
                           Language::ID, Language::JP, Language::KR, Language::PT_BR, Language::RU, Language::ES_ES}) {
    LanguageManager::Get().ChangeLanguage(code);
    for (const auto& row : Tables().Equip_equip().GetAllBeans()) {
      if (row.Overlying || row.Quality < 5) continue;
      LocalSave::EquipOne one = LocalSave::GetNewEquipByID(row.Id, 1);
      // One below the highest level, so the sheet is that of a piece that can still rise.
      one.Level = row.MaxLevel - 1;
      lines.Show(ItemSheet(one).lines);
      for (auto* line : lines.GetObject().GetAllBelow<EquipInfoAttributeOne>()) {
        // Rows that this sheet does not use are switched off and say nothing about its width.
        if (!line->GetObject().Active()) continue;
        // Width has no tolerance, height has 6: in a room of 300 by 40, letters of 300 by 46 pass
        // and letters 301 wide fail.
        Vec2 room = line->Text_Attr->GetRect().Size(), taken = line->Text_Attr->Letters().size;
        EXPECT_TRUE(taken.x <= room.x && taken.y <= room.y + 6)
            << code << " " << row.Id << ": " << line->Text_Attr->GetText() << " " << taken.x << " " << taken.y;
      }
    }
  }
}

}  // namespace
