/*
 * Checks what the loaders make of materials, models and pictures. Each test registers a source
 * text through Make, loads it and compares both the asset and the engine's own reports, which the
 * fixture gathers from the log. Faulty input still yields a usable asset, together with a report.
 */
#include "engine/assets.h"

#include <gmock/gmock.h>

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/picture.h"
#include "engine/resources.h"

using namespace engine;

namespace {

class AssetsTest : public ::testing::Test {
 protected:
  AssetsTest() {
    listener_ = AddLogListener([this](std::string_view text, std::string_view, LogKind, bool ours) {
      // Foreign messages are left out, because the tests compare the list of reports exactly.
      if (ours) reports.emplace_back(text);
    });
  }
  // The listener holds this, and reports is destroyed before engine. Without the removal, a
  // message logged while the engine shuts down would reach a dead vector.
  ~AssetsTest() override { RemoveLogListener(listener_); }

  template <class T>
  std::shared_ptr<T> Make(const std::string& element, const std::string& xml) {
    // Each call replaces the source at the same path. The last two values are the place that
    // reports count from, so a fault in the third line of the text is named a.xml:3.
    Resources::Get().AddFile({"One", element, xml, "a.xml", 1});
    return Resources::Get().Load<T>("One");
  }

  Engine engine{{}};
  std::vector<std::string> reports;

 private:
  int listener_;
};

TEST_F(AssetsTest, MaterialsSetWhatTheirShaderReads) {
  Resources::Get().AddFile({"Paint", "shader",
                            "<shader draws='Flat'><values><value name='_Color' is='1 1 1 1'/><value name='_Size' "
                            "is='2'/><value name='_Center'/></values></shader>",
                            "", 1});
  // The line breaks matter: _Width and _Size stand in the third line, which the reports must name.
  // The refused _Size leaves the shader's 2 in force.
  auto material = Make<Material>("material",
                                 "<material name='One' shader='Paint' queue='2000' textureScale='2 1'\n"
                                 "_Color='#ff0000' _Center='1 2 3 4'\n_Width='1' _Size='big'/>");
  ASSERT_TRUE(material);
  EXPECT_EQ(material->queue, 2000);
  EXPECT_EQ(material->textureScale, (Vec2{2, 1}));
  EXPECT_EQ(material->GetColour("_Color"), Colour::Hex(0xff0000));
  EXPECT_EQ(material->GetVector("_Center"), (Vec4{1, 2, 3, 4}));
  EXPECT_EQ(material->GetFloat("_Size"), 2) << "the shader's own";
  EXPECT_THAT(reports, testing::ElementsAre("a.xml:3: the shader does not read _Width",
                                            "a.xml:3: \"big\" is neither a colour nor one or four numbers"));
}

TEST_F(AssetsTest, ModelsAreBuiltInGroupsAndMirrored) {
  auto model = Make<Model>("model",
                           "<model name='One'><group at='0 1 0' colour='#ff0000'>\n"
                           "<box size='1 1 1' round='0' at='2 0 0' mirror='true'/></group>\n"
                           "<ball radius='0.5' colour='#00ff00'/>\n<bowl/><cone hight='2'/></model>");
  ASSERT_TRUE(model);
  // The box is 1 wide around x = 2, so it ends at 2.5, and its mirror image at -2.5. The group
  // lifts it by 1, which puts its top at 1.5; the ball, outside the group, reaches down to -0.5.
  EXPECT_NEAR(model->min.x, -2.5f, 1e-4f);
  EXPECT_NEAR(model->max.x, 2.5f, 1e-4f);
  EXPECT_NEAR(model->max.y, 1.5f, 1e-4f);
  EXPECT_NEAR(model->min.y, -0.5f, 1e-4f);
  // The box has no colour of its own and takes the group's red.
  EXPECT_EQ(model->corners.front().colour, 0xff0000ffu);
  EXPECT_THAT(reports,
              testing::ElementsAre("a.xml:4: no shape is called \"bowl\"", "a.xml:4: no field \"hight\" here"));
}

TEST_F(AssetsTest, BrokenPicturesShowAsPinkSquares) {
  auto texture = Make<Texture>("png", "no picture");
  ASSERT_TRUE(texture);
  // The mask drops the top byte, so only the colour is compared, not the alpha.
  EXPECT_EQ(texture->pixels.front() & 0xffffff, 0x3f2b3au);
  EXPECT_EQ(texture->pixels.size(), 64u);
  EXPECT_EQ(reports.size(), 1u);
}

// Whether it can be read to its end shows when it is first drawn.
TEST_F(AssetsTest, PicturesKeepTheirPlaceWhenTheyAreDamagedFurtherOn) {
  Picture drawn{6, 5, std::vector<uint32_t>(30, 0x80ff0000)};
  drawn.pixels[3] = 0xff123456;
  for (bool png : {false, true}) {
    std::string whole = png ? ToPng(drawn) : ToRuns(drawn);
    auto good = Make<Texture>(png ? "tile" : "runs", whole);
    ASSERT_TRUE(good);
    // Loading leaves the pixels empty; NeedPixels decodes them.
    EXPECT_TRUE(good->pixels.empty());
    good->NeedPixels();
    // Red ff times alpha 80 gives 80 for the PNG. Pixel 3 has alpha ff and therefore stays as it
    // is in both formats.
    EXPECT_EQ(good->pixels[2], png ? 0x80800000 : 0x80ff0000) << "multiplied with its alpha; runs are already";
    EXPECT_EQ(good->pixels[3], 0xff123456);
    // The cut leaves the beginning, from which the size is known, so loading reports nothing. In
    // the PNG, 30 bytes are more than the closing chunk of 12, so the picture data is hit too.
    auto damaged = Make<Texture>(png ? "tile" : "runs", whole.substr(0, png ? whole.size() - 30 : 20));
    EXPECT_TRUE(reports.empty());
    damaged->NeedPixels();
    EXPECT_EQ(reports.size(), 1u);
    EXPECT_EQ(damaged->width, 6);
    EXPECT_EQ(damaged->pixels.size(), 30u);
    // The second format starts with an empty list, as the check before NeedPixels expects.
    reports.clear();
  }
}

}  // namespace
