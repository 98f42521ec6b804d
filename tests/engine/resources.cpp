/*
 * Checks how Resources finds, shares and frees assets. AddFile registers built-in files, Load
 * looks one up at once, and LoadAsync answers during a later engine frame. Files in the data
 * folder take the place of built-in ones of the same path.
 */
#include "engine/resources.h"

#include <gmock/gmock.h>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/template.h"

namespace engine {
namespace {

std::string TextAt(std::string_view path) {
  auto asset = Resources::Get().Load<TextAsset>(path);
  return asset ? asset->text : "none";
}

class ResourcesTest : public ::testing::Test {
 protected:
  Engine engine{{}};
  Resources& resources = Resources::Get();
};

TEST_F(ResourcesTest, OneAssetAPathWhateverItsLetterCase) {
  resources.AddFile({"Atlas/Equips", "txt", "swords", "", 1});
  auto asset = resources.Load<TextAsset>("atlas/equips");
  ASSERT_TRUE(asset);
  EXPECT_EQ(asset, resources.Load<TextAsset>("Atlas/Equips"));
  EXPECT_EQ(asset->path, "Atlas/Equips");
  EXPECT_FALSE(resources.Load<Template>("Atlas/Equips")) << "another kind";
  EXPECT_FALSE(resources.Load<TextAsset>("Atlas"));
}

TEST_F(ResourcesTest, DownloadedCopiesWinUnlessTheirNamesLeadElsewhere) {
  Files& files = Files::Get();
  // These calls return an error, so false means that they worked.
  ASSERT_FALSE(MakeFolders(files.Path("data/maps")));
  ASSERT_FALSE(WriteFile(files.Path("data/maps/first"), "new"));
  ASSERT_FALSE(WriteFile(files.Path("data/maps/empty"), ""));
  ASSERT_FALSE(WriteFile(files.Path("secret"), "secret"));
  for (const char* path : {"maps/first", "maps/empty", "maps/other"}) {
    resources.AddFile({path, "tmx", "built in", "", 1});
  }
  EXPECT_EQ(TextAt("maps/first"), "new");
  EXPECT_EQ(TextAt("maps/empty"), "built in");
  EXPECT_EQ(TextAt("maps/other"), "built in");
  // The secret file does exist one folder above data, where the first two paths would lead, so
  // "none" shows that they are refused and not just missing.
  for (const char* path : {"../secret", "maps/../../secret", "/secret", "maps//first", "maps", ""}) {
    EXPECT_EQ(TextAt(path), "none") << path;
  }
}

TEST_F(ResourcesTest, AnswersComeInALaterFrameAndWhatNobodyHoldsIsFreed) {
  resources.AddFile({"a", "txt", "text", "", 1});
  std::vector<std::string> answers;
  auto answer = [&](std::shared_ptr<TextAsset> asset) { answers.push_back(asset ? asset->text : "none"); };
  resources.LoadAsync<TextAsset>("a", answer);
  resources.LoadAsync<TextAsset>("b", answer);
  EXPECT_THAT(answers, testing::ElementsAre());
  engine.Frame();
  EXPECT_THAT(answers, testing::ElementsAre("text", "none"));

  // The returned pointer is gone after this line, yet lock still finds the asset: Resources holds
  // it until a clean-up.
  std::weak_ptr<TextAsset> unused = resources.Load<TextAsset>("a");
  auto held = unused.lock();
  // The clean-up has an effect by the end of the next frame. An asset that is held outlasts it and
  // is handed out again as the same object; a released one is loaded anew.
  resources.FreeUnused();
  engine.Frame();
  EXPECT_EQ(resources.Load<TextAsset>("a"), held);
  held.reset();
  resources.FreeUnused();
  engine.Frame();
  EXPECT_TRUE(unused.expired());
  EXPECT_EQ(TextAt("a"), "text");
}

}  // namespace
}  // namespace engine
