/*
 * Builds a body from templates with a weapon in its hand, then bodies that have no weapon or no
 * hand for one, and checks what hangs where.
 */
#include "actors/model_utils.h"

#include "engine/scene.h"
#include "tests/battle/fight.h"

using Vyx::Util::ModelUtils::GenerateModel;

namespace {

TEST_F(Fight, ABodyIsShownWithItsWeaponInHand) {
  std::string armed = kBody;
  // Replacing zero characters inserts: LeftWeapon becomes a sibling just before Body.
  armed.replace(armed.find("<object name='Body'/>"), 0, "<object name='LeftWeapon'/>");
  AddTemplate("Show/Body", armed);
  AddTemplate("Show/Sword",
              "<object name='x' position='3 0 0' scale='2'><object name='Blade'><MeshRenderer/>"
              "</object></object>");
  engine::Object* body = GenerateModel("Show/Body", "Show/Sword");
  ASSERT_TRUE(body);
  engine::Object* sword = body->Find("RotateMask/LeftWeapon")->Child(0);
  ASSERT_TRUE(sword);
  // The template's own position of 3 and scale of 2 must give way to those of the hand.
  EXPECT_EQ(sword->LocalPosition(), engine::Vec3());
  EXPECT_EQ(sword->LocalScale().x, 1);

  engine::DestroyNow(body);
  EXPECT_TRUE(GenerateModel("Show/Body")) << "unarmed";
  AddTemplate("Show/Ball", "<object name='x'/>");
  EXPECT_TRUE(GenerateModel("Show/Ball", "Show/Sword"));
  EXPECT_FALSE(engine::Scene::Get().Find("Blade")) << "what nobody can hold is not left lying about";
}

}  // namespace
