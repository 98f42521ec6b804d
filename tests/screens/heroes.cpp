// The hero as it stands in windows, and the windows that it is chosen and raised in.
#include "save/heroes.h"
#include "battle/body_mask.h"
#include "core/error_reports.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "save/equips.h"
#include "screens/hero/hero_figure.h"
#include "tests/harness/game.h"

using namespace engine;

namespace {

struct HeroFigures : GameTest {
  CharUIHeroCtrl* hero = nullptr;
  HeroFigures() {
    play.Frames(30);
    hero = MakeFrom("Kit/HeroFigure", Scene::Get().Find("Front3"))->Get<CharUIHeroCtrl>();
  }
  static void Wear(int weapon) {
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(weapon, 1));
    LocalSave::EquipWear(*LocalSave::GetPropByID(weapon), 0);
  }
  // Those that stand there, the last one first.
  std::string Body() const { return hero->m_Body ? hero->m_Body->GetObject().name : ""; }
  std::string Pet(size_t index) const {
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
    hero->InitWeapon(one.hero ? one.hero : LocalSave::Equip_GetWeapon());
    play.Frames(10);
    EXPECT_EQ(Body(), one.body);
    EXPECT_EQ(hero->child->Children().size(), 3u) << "one body beside the two places of its pets";
  }
}

TEST_F(HeroFigures, OfTwoRequestsTheLastWins) {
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
  hero->InitPet(1, 0);
  hero->InitPet(2, 1060101);
  ASSERT_EQ(reports.Take().size(), 1u);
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
  hero->Show(false);
  play.Frames(60);
  EXPECT_FALSE(hero->child->Active());
  hero->Show(true);
  hero->Show(true);
  play.Frames(70);
  EXPECT_TRUE(hero->child->Active());
}

}  // namespace
