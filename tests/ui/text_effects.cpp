/*
 * Checks components that rewrite the vertices of a text: two that colour letters and one that lays
 * an outline below them. Each test passes a letter of two triangles to ModifyMesh and looks at
 * chosen vertices of the result.
 */
#include "ui/text_effects.h"

#include "tests/harness/interface.h"

using namespace engine;

namespace {

struct EffectsTest : InterfaceTest {
  // A letter ten high and wide, as meshes have it.
  std::vector<Vertex> Letter(uint32_t colour = 0xffffffff) {
    std::vector<Vertex> mesh(6);
    // The order is top left, top right, bottom right, then bottom right, bottom left, top left;
    // the indices in the tests rest on it.
    const Vec3 corners[] = {{0, 10, 0}, {10, 10, 0}, {10, 0, 0}, {10, 0, 0}, {0, 0, 0}, {0, 10, 0}};
    for (size_t i = 0; i < 6; ++i) mesh[i].position = corners[i], mesh[i].colour = colour;
    return mesh;
  }
  Object& object = Box("text", root, {0, 0, 100, 100});
};

TEST_F(EffectsTest, ColoursRunOverLetters) {
  auto& bands = object.Add<GradientColor>();
  bands.MultiplyTextColor = true;
  auto mesh = Letter();
  bands.ModifyMesh(mesh);
  // The letter is cut at half its height into two blocks of 6 vertices, so index 2 lies in the
  // middle and index 8 at the bottom.
  ASSERT_EQ(mesh.size(), 12u);
  // Full bytes multiply to 254, not 255, as 255 * 255 / 256 does when cut.
  EXPECT_EQ(mesh[0].colour, 0xfe0000feu) << "red, multiplied";
  EXPECT_EQ(mesh[2].position, (Vec3{10, 5, 0}));
  EXPECT_EQ(mesh[2].colour, 0xfefe0000u);
  EXPECT_EQ(mesh[8].colour, 0xfe00fe00u);
  auto& whole = object.Add<TextColorVyx>();
  whole.topColor = {1, 1, 1, 1}, whole.bottomColor = {0, 0, 0, 1};
  mesh = Letter(0xff123456);
  whole.ModifyMesh(mesh);
  EXPECT_EQ(mesh[0].colour, 0xffffffffu);
  EXPECT_EQ(mesh[3].colour, 0xff000000u);
}

TEST_F(EffectsTest, TheLettersLieOnTheirOutline) {
  object.Add<Text>().SetFontSize(50);
  auto& outline = object.Add<OutLineVyx>();
  auto mesh = Letter();
  outline.ModifyMesh(mesh);
  // Nine shifted copies come first and the letter itself last, from index 54, so that it is drawn
  // over them.
  ASSERT_EQ(mesh.size(), 6u * 10);
  EXPECT_EQ(mesh[0].position, (Vec3{1, 9, 0}));
  EXPECT_EQ(mesh[24].position, (Vec3{0, 4, 0})) << "the block below";
  EXPECT_EQ(mesh[54].position, (Vec3{0, 10, 0}));
  EXPECT_EQ(mesh[54].colour, 0xffffffffu);
}

}  // namespace
