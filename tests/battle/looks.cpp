// What a body shows: flashes, elements, elites, the gold mode; its order, its size and the marks over its head.
#include "engine/graphics/camera.h"
#include "engine/graphics/mesh_renderer.h"
#include "tests/battle/fight.h"

using engine::Colour;
using engine::Object;
using engine::Vec3;

namespace {

// The flag goes up in the init hook, so the elite look is already there when Make hands the body
// back.
struct TestElite : TestMonster {
  void OnInitBefore() override { m_bElite = true; }
};

struct Looks : Fight {
  // The 13 characters cut out are name='Body'/>, the end of a self-closing element, so the new
  // text has to close both Figure and Body itself. If kBody no longer held that text, replace
  // would throw for a position past the end.
  Looks() : Fight(PACKED_CONTENT) {
    AddTemplate("Game/Models/Body", std::string(kBody).replace(std::string(kBody).find("name='Body'/>"), 13,
                                                               "name='Body'><MeshRenderer/><object name='Figure'>"
                                                               "<MeshRenderer sorting='Player' castsShadow='true'/>"
                                                               "</object></object>"));
  }
  static engine::MeshRenderer& Drawn(EntityBase& entity) { return *entity.m_Body->Body->Get<engine::MeshRenderer>(); }
  // The light that covers it; none when it is seen as it is made.
  static uint32_t Light(EntityBase& entity) {
    const engine::Material& material = *Drawn(entity).SharedMaterial();
    if (material.shader != "Custom/OutLight") return 0;
    return engine::PackColour(material.GetColour("_RimColor"));
  }
  // Expected colours go through the same packing as Light, so rounding cannot make equal colours
  // differ.
  static uint32_t Hex(uint32_t rgb) { return engine::PackColour(Colour::Hex(rgb)); }
  static constexpr int kFlash = 20;  // frames, and a little more
};

TEST_F(Looks, AFlashCoversTheElementsThatCoverTheBody) {
  const uint32_t white = Hex(0xffffff), fire = Hex(0xff3a00), ice = Hex(0x00b5ff);
  EntityBase& soldier = Make<TestMonster>(3001);
  BodyMask& body = *soldier.m_Body;
  EXPECT_EQ(Light(soldier), 0u);
  body.AddElement(EElementType::eIce);
  EXPECT_EQ(Light(soldier), ice);
  body.AddElement(EElementType::eFire);
  EXPECT_EQ(Light(soldier), fire);
  body.AddElement(EElementType::ePoison);  // has no look

  body.Hitted();
  Frames(9);
  EXPECT_EQ(Light(soldier), white);
  EXPECT_NEAR(Drawn(soldier).SharedMaterial()->GetFloat("_RimPower"), 0.5f, 0.06f);
  // Nine frames of the first flash have gone; twelve more make 21, past kFlash. White at that
  // point can only come from the second hit starting the count again.
  body.Hitted();
  Frames(12);
  EXPECT_EQ(Light(soldier), white) << "the second hit begins anew";
  Frames(kFlash);
  EXPECT_EQ(Light(soldier), fire);

  // Taking fire off leaves the body bare at first, though ice is still on it. Ice shows again when
  // the flash of the next hit ends.
  body.RemoveElement(EElementType::eFire);
  EXPECT_EQ(Light(soldier), 0u);
  body.Hitted();
  Frames(kFlash);
  EXPECT_EQ(Light(soldier), ice);
  // After DeadDown a flash has no element to return to, though ice was not removed.
  body.DeadDown();
  body.Hitted();
  Frames(kFlash);
  EXPECT_EQ(Light(soldier), 0u) << "nothing burns the dead";
}

TEST_F(Looks, ElitesGlowAndTheGoldModeGildsAllButTheHeroAndItsPets) {
  EntityBase& elite = Make<TestElite>(3001);
  EXPECT_EQ(Light(elite), Hex(0x0042ff));
  elite.m_Body->Hitted();
  Frames(kFlash);
  EXPECT_EQ(Light(elite), Hex(0x0042ff));
  for (Object* node : {elite.m_Body->EffectMask->Parent(), elite.m_Body->RotateMask.get()}) {
    EXPECT_FLOAT_EQ(node->LocalScale().x, 1.2f);
  }
  // The mode is set before the next bodies are made, and its colour then replaces the elite's own
  // as well.
  hub.run->SetMode(GameMode::eGold1, BattleSource::eWorld);
  EXPECT_EQ(Light(Make<TestMonster>(3001)), Hex(0xf5f5f5));
  EXPECT_EQ(Light(Make<TestElite>(3001)), Hex(0xf5f5f5));
  EntityBase& hero = MakeHero();
  EXPECT_EQ(Light(hero), 0u);
  // Putting the pet together by hand lets SetParent run before Init, so it is initialised with the
  // hero already as its parent.
  Object& node = Object::Make("pet");
  node.Add<HitEdit>();
  auto& pet = node.Add<EntityBabyBase>();
  pet.SetParent(&hero);
  pet.Init(2001);
  EXPECT_EQ(Light(pet), 0u);
}

TEST_F(Looks, StrengthStaysUnderEveryLook) {
  EntityBase& soldier = Make<TestMonster>(3001);
  soldier.m_Body->SetStrengh();
  soldier.m_Body->Hitted();
  Frames(kFlash);
  // The grey of strength sits in _MainColor, apart from the rim that a flash uses, and must
  // outlive the flash.
  EXPECT_EQ(engine::PackColour(Drawn(soldier).SharedMaterial()->GetColour("_MainColor")), Hex(0x636363));
  EXPECT_EQ(
      Make<TestMonster>(3001).m_Body->Body->Get<engine::MeshRenderer>()->SharedMaterial()->GetColour("_MainColor"),
      Colour::White())
      << "the next one is its own";
}

TEST_F(Looks, PalettesChangeABodyThatHasOne) {
  engine::Resources::Get().AddFile(
      {"Game/ModelsTexture/red", "palette",
       "<palette name='x'><colours><colour of='#7c6ff0' is='#e8503a'/></colours></palette>", "looks.cpp", 1});
  BodyMask& body = *Make<TestMonster>(3001).m_Body;
  // Looked up again at every call, since a flash may put another material on the renderer in
  // between.
  auto palette = [&] { return body.Body->Get<engine::MeshRenderer>()->SharedMaterial()->texture; };
  body.SetTexture("none of this name");
  EXPECT_FALSE(palette());
  body.SetTexture("red");
  auto red = palette();
  EXPECT_TRUE(red);
  body.SetTexture("");
  body.Hitted();
  Frames(kFlash);
  EXPECT_EQ(palette(), red);
}

TEST_F(Looks, WhoStandsNearerCoversWhoStandsBehind) {
  EntityBase& soldier = Make<TestMonster>(3001);
  // The order falls as z grows: z 4 gives -5, z 0 gives -1 and z -5.5 gives 3, so the body with
  // the smaller z covers the other.
  struct {
    float z;
    int order;
  } cases[] = {{0, -1}, {-1, 0}, {-5.5f, 3}, {4, -5}};
  for (auto [z, order] : cases) {
    soldier.SetPosition({0, 0, z});
    soldier.m_Body->SetOrder();
    EXPECT_EQ(Drawn(soldier).order, order) << z;
  }
  soldier.SetFlyStone(true);
  EXPECT_EQ(Drawn(soldier).order, 999);
  auto& figure = *Drawn(soldier).GetObject().Find("Figure")->Get<engine::MeshRenderer>();
  EXPECT_EQ(figure.sorting, "") << "it stayed behind its body's place";
  // The template lets Figure cast a shadow; unequal flags mean that exactly one of the two
  // renderers casts one now.
  EXPECT_NE(figure.castsShadow, Drawn(soldier).castsShadow) << "two shadows";
}

TEST_F(Looks, BodiesKnowWhetherTheyAreOnTheScreen) {
  Object* eye = &Object::Make("CameraControlM");
  for (const char* name : {"Child", "Camera"}) eye = &Object::Make(name, eye);
  eye->Add<engine::Camera>().size = 6;
  EntityBase &soldier = Make<TestMonster>(3001), &hero = MakeHero();
  soldier.SetPosition({4, 0, 5});
  hero.SetPosition({4, 0, 5});
  Frames(10);
  EXPECT_TRUE(soldier.GetIsInCamera()) << "the room does not run yet";
  GameLogic::Release()->Game().SetRunning();
  Frames(10);
  EXPECT_FALSE(soldier.GetIsInCamera());
  EXPECT_TRUE(hero.GetIsInCamera());
  // At x 4 the soldier was out and at x 3 it is in, so the edge for it lies between. The hero
  // counted as in at the very spot where the soldier did not.
  soldier.SetPosition({3, 0, 5});
  Frames(10);
  EXPECT_TRUE(soldier.GetIsInCamera());
}

TEST_F(Looks, MarksStandAroundTheHead) {
  EntityBase& soldier = Make<TestMonster>(3001);
  BodyMask& body = *soldier.m_Body;
  // The second 8 takes no place of its own: three marks share the circle, 120 degrees apart, at
  // -120, 0 and 120.
  for (int id : {7, 8, 9, 8}) body.AddHeadTop(id, Object::Make("mark"));
  auto at = [&](int id, float degrees) {
    float angle = degrees * engine::kDegToRad;
    return (body.GetHeadPosition(id) - Vec3{std::sin(angle), 0, std::cos(angle)} * 1.5f).Length() < 1e-4f;
  };
  EXPECT_TRUE(at(7, -120) && at(8, 0) && at(9, 120));
  body.RemoveHeadTop(7);
  body.RemoveHeadTop(9);
  EXPECT_TRUE(at(8, 0));
  EXPECT_EQ(body.GetHeadPosition(7), soldier.position());
  EXPECT_EQ(reports.Take().size(), 1u);

  Object& muzzle = Object::Make("muzzle");
  muzzle.SetPosition({1, 2, 3});
  Object* node = body.GetWeaponNode(2, muzzle);
  EXPECT_EQ(node->Position(), muzzle.Position());
  // The node is kept under its number, so asking for 2 with another object gives the same node.
  EXPECT_EQ(body.GetWeaponNode(2, soldier.GetObject()), node) << "it stays where it was first asked for";
}

}  // namespace
