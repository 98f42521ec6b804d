// The hero as it stands in windows, and the windows that it is chosen and raised in.
#include "save/heroes.h"
#include "battle/battle_hub.h"
#include "battle/body_mask.h"
#include "core/error_reports.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "save/equips.h"
#include "save/growth.h"
#include "save/purse.h"
#include "save/stage.h"
#include "screens/hero/hero_attributes.h"
#include "screens/hero/hero_change.h"
#include "screens/hero/hero_figure.h"
#include "tables/config.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::HeroOne;

namespace {

// Checks the hero figure by itself, then the windows in which a hero is chosen, joined and raised.
// The figure tests call it directly and let frames pass, because bodies, pets and visibility
// arrive late and a newer request must replace an older one. The window tests prepare the save,
// tap by name and compare both the save and the shown texts. Each of those taps is followed by a
// pause, so the next step finds the window settled.
struct HeroFigures : GameTest {
  CharUIHeroCtrl* hero = nullptr;
  HeroFigures() {
    play.Frames(30);
    hero = MakeFrom("Kit/HeroFigure", Scene::Get().Find("Front3"))->Get<CharUIHeroCtrl>();
  }
  static void Wear(int weapon) {
    // The piece has to be owned before it can be worn, and it is then looked up by its id, not by
    // the object that was added.
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(weapon, 1));
    LocalSave::EquipWear(*LocalSave::GetPropByID(weapon), 0);
  }
  // Those that stand there, the last one first.
  std::string Body() const { return hero->m_Body ? hero->m_Body->GetObject().name : ""; }
  std::string Pet(size_t index) const {
    // The place itself is always there; an empty one has no first child and gives an empty name.
    Object* pet = hero->petsparent[index]->Child(0);
    return pet ? pet->name : "";
  }
};

TEST_F(HeroFigures, ShowTheBodyOfTheWornWeaponAndTheForm) {
  struct {
    int weapon, hero;  // 0: as it begins a run
    const char* body;
  } const cases[] = {{1010204, 0, "2020202"}, {1010201, 1003, "1020103"}, {1010101, 1008, "1020408"}};
  for (auto& one : cases) {
    Wear(one.weapon);
    // With 0 the id comes from the weapon just put on; otherwise the form is named and the weapon
    // is only worn beside it.
    hero->InitWeapon(one.hero ? one.hero : LocalSave::Equip_GetWeapon());
    play.Frames(10);
    EXPECT_EQ(Body(), one.body);
    // The same figure goes through all cases, so a body left over from the case before would make
    // it four.
    EXPECT_EQ(hero->child->Children().size(), 3u) << "one body beside the two places of its pets";
  }
}

TEST_F(HeroFigures, OfTwoRequestsTheLastWins) {
  // Four requests within one frame, one id among them twice, and a fifth a frame later. Only the
  // fifth may remain, whatever the earlier ones had begun.
  for (int id : {1001, 1002, 1003, 1002}) hero->InitWeapon(id);
  play.Frames(1);
  hero->InitWeapon(1005);
  play.Frames(10);
  EXPECT_TRUE(Body().ends_with("05")) << Body();
  hero->GetObject().SetActive(false);  // what is asked for meanwhile comes when it is seen again
  hero->InitWeapon(1007);
  play.Frames(10);
  hero->GetObject().SetActive(true);
  play.Frames(10);
  EXPECT_TRUE(Body().ends_with("07")) << Body();
}

TEST_F(HeroFigures, ShowPetsAfterAMoment) {
  core::CaughtReports reports;
  hero->InitPet(0, 1060101);
  hero->InitPet(1, 1060201);
  // Takes back the pet asked for just before. The request must not deliver it later, so place 1
  // stays empty to the end.
  hero->InitPet(1, 0);
  // There are only the places 0 and 1, so this one is refused and makes the single report expected
  // below.
  hero->InitPet(2, 1060101);
  ASSERT_EQ(reports.Take().size(), 1u);
  // Still empty after 50 frames and filled after 70: the pet comes late on purpose, and both sides
  // of the delay are checked.
  play.Frames(50);
  EXPECT_EQ(Pet(0), "");
  play.Frames(20);
  EXPECT_NE(Pet(0), "");
  EXPECT_EQ(Pet(1), "");
}

TEST_F(HeroFigures, AreShownASecondLater) {
  hero->child->SetActive(false);
  hero->Show(true);
  play.Frames(30);
  // Hiding also has to cancel the showing that is still pending. By the check 90 frames have
  // passed since it was asked for, more than the 70 that are enough further down.
  hero->Show(false);
  play.Frames(60);
  EXPECT_FALSE(hero->child->Active());
  hero->Show(true);
  // Asking twice must neither cancel the first request nor keep the figure hidden.
  hero->Show(true);
  play.Frames(70);
  EXPECT_TRUE(hero->child->Active());
}

// --- who goes ---

struct HeroWindows : GameTest {
  HeroWindows() { play.Frames(30); }
  // Gives the entry in the save itself, so a test can write levels directly. The id must be known
  // there, as the result is not checked for null.
  static HeroOne& Hero(int id) { return *LocalSave::mHeroData().GetHero(id); }
  // The type needs its namespace here, because inside this struct the plain name means this
  // method.
  static std::string Text(const std::string& path) { return Scene::Get().Find(path)->Get<engine::Text>()->GetText(); }
  static int64_t Stones() { return LocalSave::Owned(LocalSave::Thing(30105, 1)); }
  // The pause lets windows open or close before the next step. A failed tap ends only this helper,
  // not the test that called it.
  void Tap(const std::string& name) {
    ASSERT_TRUE(play.Tap(name)) << name;
    play.Frames(30);
  }
  void Look(int hero) { Tap("Hero" + ToText(hero) + "/ButtonCtrl_Icon"); }
};

TEST_F(HeroWindows, ANewPlayerIsJoinedOnTheWayAndGoesAsTheFriend) {
  LocalSave::SetLevel(2);
  Tap("Play");
  ASSERT_TRUE(Open(WindowID_NewHero));
  // The hero is unlocked as soon as the window opens, not when it is closed.
  EXPECT_TRUE(Hero(1002).unlock);
  // Comes before the text that invites to go on, so the window has to ignore it. The result is not
  // checked, only that the window stays.
  play.Tap("NewHeroUIPanel/offset/Button_Close");
  EXPECT_TRUE(Open(WindowID_NewHero)) << "a touch that was meant for something else";
  ASSERT_TRUE(play.Until(180, [] { return Scene::Get().Find("NewHeroUIPanel/offset/Text_Continue")->Active(); }));
  Tap("NewHeroUIPanel/offset/Button_Close");
  EXPECT_FALSE(Open(WindowID_NewHero));
  // Joining does not choose: the old hero stays current until the new one is touched.
  EXPECT_EQ(LocalSave::mHeroData().currentHeroId, 1001);
  Look(1002);
  EXPECT_EQ(LocalSave::mHeroData().currentHeroId, 1002);
  EXPECT_EQ(Text("Ribbon/Text"), "Mira");
  Tap("Title/Button_Close");
  Tap("Play");
  EXPECT_FALSE(Open(WindowID_NewHero)) << "once";
  int keys = LocalSave::GetKey();
  Tap("Button_Go");
  ASSERT_TRUE(play.Until(300, [] { return GameLogic::Self(); }));
  EXPECT_FALSE(Open(WindowID_Hero));
  EXPECT_EQ(LocalSave::GetKey(), keys - GameConfig::GetModeLevelKey());
  EXPECT_EQ(LocalSave::mHeroData().Current().heroID, 1002);
}

TEST_F(HeroWindows, WhoIsLockedSaysWhyAndNeverGoes) {
  Tap("Play");
  // Two heroes that are locked for different reasons, so that each refusal has to bring its own
  // text.
  for (int id : {1003, 1005}) {
    Look(id);
    EXPECT_EQ(LocalSave::mHeroData().currentHeroId, 1001) << "only looked at";
    EXPECT_FALSE(Scene::Get().Find("HeroChangeUIPanel/offset/Sheet/Button_Intensify")->Active());
    Tap("Button_Go");
    EXPECT_FALSE(Hero(id).unlock);
    EXPECT_TRUE(Open(WindowID_Hero));
  }
  auto tips = Scene::Get().FindComponents<TipsUICtrl>();
  // One tip for each refused start, in the order of the attempts; merely looking at a hero brings
  // none.
  ASSERT_EQ(tips.size(), 2u);
  EXPECT_EQ(tips[0]->Text1->GetText(), "This hero is a prize. Look under Explore");
  EXPECT_EQ(tips[1]->Text1->GetText(), "Clear chapter 1 first");
  // Moves the save past chapter 1, which takes away what stood in the way of 1005 but not of 1003.
  LocalSave::mStage().CurrentStage = 2;
  Look(1005);
  EXPECT_FALSE(Scene::Get().Find("HeroChangeUIPanel/offset/Sheet/Locked")->Active()) << "nothing is in its way";
  // The mask goes as soon as the hero can be had, although it is not unlocked until the button is
  // pressed.
  EXPECT_FALSE(Scene::Get().Find("Hero1005")->FindDeep("Transform_HeroIconMask")->Active());
  EXPECT_TRUE(Scene::Get().Find("Hero1003")->FindDeep("Transform_HeroIconMask")->Active());
  EXPECT_EQ(LocalSave::HeroesReady(), 5);
  Tap("Button_Go");
  // The hero just taken no longer counts as ready, so the number falls by one.
  EXPECT_EQ(LocalSave::HeroesReady(), 4);
  EXPECT_TRUE(Hero(1005).unlock);
  EXPECT_TRUE(Open(WindowID_NewHero));
  EXPECT_EQ(LocalSave::mHeroData().currentHeroId, 1005);
}

TEST_F(HeroWindows, ThePriceIsRedOnlyWhileKeysAreMissing) {
  LocalSave::UserInfo_SetKey(0);
  Tap("Play");
  auto colour = [] { return Scene::Get().Find("Button_Go/mKeyCtrl/Text")->Get<engine::Text>()->GetColour(); };
  // The colour is sampled while there are no keys, so the test need not know its value.
  Colour red = colour();
  LocalSave::Give({LocalSave::Keys(10)});
  // The window stays open while the keys arrive, so the price has to change its colour by itself.
  play.Frames(2);
  EXPECT_NE(colour(), red);
  int keys = LocalSave::GetKey();
  Tap("Button_Go");
  EXPECT_EQ(LocalSave::GetKey(), keys - GameConfig::GetModeLevelKey());
}

// On its own plate a touch did nothing, and everything else lay below it.
TEST_F(HeroWindows, WhatTellsOfASkillGoesWhereverItIsTouched) {
  Tap("Play");
  Tap("Skills/Skill0/ButtonCtrl_Click");
  Object& bubble = *Scene::Get().Find("HeroChangeUIPanel/offset/mInfoCtrl/child");
  ASSERT_TRUE(bubble.Active());
  // The plate has no button that could be tapped by name, so its centre is touched by a stroke of
  // no length.
  Vec2 plate = bubble.Find("bgparent/Ground")->GetRect()->WorldRect().Centre();
  play.Slide(plate, plate, 3);
  play.Frames(4);
  EXPECT_FALSE(bubble.Active());
}

TEST_F(HeroWindows, ALevelIsPaidForAndItsSkillAnnounced) {
  Hero(1001).currentLevel = 3;
  // Enough for two steps and not for a third: 15 - 6 = 9 for level 4, 9 - 8 = 1 for level 5, and
  // the next would take 10.
  LocalSave::Give({LocalSave::Thing(30105, 15)});
  Tap("Play");
  Tap("Sheet/Button_Intensify");
  ASSERT_TRUE(Open(WindowID_HeroIntensify));
  auto raise = [&] { Tap("HeroIntensifyUIPanel/offset/Button_Intensify"); };
  raise();
  EXPECT_EQ(Hero(1001).currentLevel, 4);
  EXPECT_EQ(Stones(), 9);
  // Level 4 brings no skill, so no announcement may open; level 5 does.
  EXPECT_FALSE(Open(WindowID_SKillUnlock));
  raise();
  EXPECT_EQ(Hero(1001).currentLevel, 5);
  EXPECT_EQ(Text("HeroChangeUIPanel/offset/Sheet/Text_HeroLevel"), "Lv. 5") << "behind it, too";
  ASSERT_TRUE(Open(WindowID_SKillUnlock));
  EXPECT_EQ(Text("Text_SkillName"), "Double Shot");
  Tap("SKillUnlockUIPanel/offset/Panel/Button_Close");
  raise();
  EXPECT_EQ(Hero(1001).currentLevel, 5) << "10 stones are missing 9";
  EXPECT_EQ(Stones(), 1);
  // Set by hand to try the button at level 40, where it must neither raise the hero nor take the
  // last stone.
  Hero(1001).currentLevel = 40;
  raise();
  EXPECT_EQ(Hero(1001).currentLevel, 40);
  EXPECT_EQ(Stones(), 1);
  Tap("HeroIntensifyUIPanel/offset/Sheet/Button_Close");
  EXPECT_FALSE(Open(WindowID_HeroIntensify));
}

TEST_F(HeroWindows, AllNumbersStandTogether) {
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1050403, 1));  // dodge, and health
  LocalSave::EquipWear(*LocalSave::GetPropByID(1050403), 2);
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_HeroAttribute));
  play.Frames(30);
  auto& window = *Scene::Get().FindComponent<HeroAttributeUICtrl>();
  EXPECT_EQ(window.AttributesList.size(), 38u);
  struct {
    const char *name, *info;
  } const cases[] = {
      {"攻击速度", "100%"}, {"闪避率", "4%"}, {"暴击伤害", "200%"}, {"移动速度", "460"}, {"nothing", ""}};
  // Asked by the shown name and without the window object. A name that is not known gives an empty
  // text.
  for (auto& one : cases) EXPECT_EQ(HeroAttributeUICtrl::GetAttributeInfo(one.name), one.info) << one.name;
  play.Slide({30, 60}, {30, 60}, 3);
  play.Frames(4);
  EXPECT_FALSE(Open(WindowID_HeroAttribute)) << "a touch beside it";
}

// The wanted board has sent the player here.
TEST_F(HeroWindows, AWantedBossCostsNoKeys) {
  // Without any keys the start can only succeed if none are asked for.
  LocalSave::UserInfo_SetKey(0);
  // Sets the flag directly, in place of the way over the board, and it must be set before the
  // window opens and decides about the price.
  BattleHub::Get().challenge = true;
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Hero));
  play.Frames(30);
  EXPECT_FALSE(Scene::Get().Find("Button_Go/mKeyCtrl")->Active());
  Tap("Button_Go");
  EXPECT_TRUE(play.Until(300, [] { return Open(WindowID_Battle); }));
  EXPECT_TRUE(GameLogic::Challenge());
}

TEST_F(HeroWindows, StarsThatNobodyHasShowNone) {
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Hero));
  auto& stars = *Scene::Get().FindComponent<HeroStars>();
  auto lit = [&] {
    return std::ranges::count_if(stars.GetObject().Children(), [](auto& one) { return one->Active(); });
  };
  // The first pair gives the type to the others. Level 0 shows three right after level 3, while 9,
  // one past 8, has to put out all eight that the row before it lit.
  for (auto [level, shown] : {std::pair(3, 3), {0, 3}, {8, 8}, {9, 0}}) {
    stars.Show(level);
    EXPECT_EQ(lit(), shown) << level;
  }
}

// A save from elsewhere may hold anything.
TEST_F(HeroWindows, StandUnknownHeroesAndLevels) {
  auto& heroes = LocalSave::mHeroData();
  // Three oddities at once: an owned hero with an unusual id, a level far above the 40 tried
  // elsewhere, and a current hero that is not put into the list.
  heroes.mList[1099] = {.heroID = 1099, .unlock = true, .currentLevel = 3};
  Hero(1001).currentLevel = 900;
  heroes.currentHeroId = 1234;
  Tap("Play");
  // The window has to open in spite of the current id, and choosing a known hero brings the save
  // back to a valid one.
  Look(1001);
  EXPECT_EQ(heroes.currentHeroId, 1001);
  Tap("Sheet/Button_Intensify");
  Tap("HeroIntensifyUIPanel/offset/Button_Intensify");
  // The level is neither raised nor cut down to a limit; the press simply has no effect.
  EXPECT_EQ(Hero(1001).currentLevel, 900);
}

}  // namespace
