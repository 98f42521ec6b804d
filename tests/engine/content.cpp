// The game's own content, as the build has packed it.
#include <gmock/gmock.h>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/log.h"
#include "engine/project.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"

using namespace engine;

namespace {

EngineOptions WithContent() {
  EngineOptions options;
  options.content = PACKED_CONTENT;
  return options;
}

TEST(Content, EveryAssetLoadsWithoutAReport) {
  std::vector<std::string> reports;
  // Added before the engine exists and removed after it is gone, so that reports from starting and
  // shutting down count as well.
  int listener = AddLogListener([&](std::string_view text, std::string_view, LogKind, bool ours) {
    if (ours) reports.emplace_back(text);
  });
  {
    Engine engine(WithContent());
    Resources::Get().LoadEverything();
    // Without this an empty pack would pass, since nothing loaded means nothing reported.
    EXPECT_GT(Resources::Get().PathsOf<Template>().size(), 3u);
  }
  RemoveLogListener(listener);
  EXPECT_THAT(reports, testing::ElementsAre());
}

TEST(Content, TheStartSceneHasWhatCodeFindsByName) {
  Engine engine(WithContent());
  ASSERT_TRUE(OpenScene(Project::Get().names.start));
  // One frame runs before anything is looked up, so the scene is checked in its running state.
  engine.Frame();
  Scene& scene = Scene::Get();
  // Collects direct children in their order. ElementsAre compares that order too, so adding,
  // renaming or moving a child of these two objects means changing the lists here.
  auto names = [](const Object& parent) {
    std::vector<std::string> all;
    for (auto& child : parent.Children()) all.push_back(child->name);
    return all;
  };
  // Stops the test here if either is missing, because both are dereferenced below.
  ASSERT_TRUE(scene.Find("UIRoot") && scene.Find("InGame"));
  EXPECT_THAT(names(*scene.Find("UIRoot")), testing::ElementsAre("Main", "InGame", "Front", "FrontEvent", "Front2",
                                                                 "Front3", "FrontMask", "FrontNet", "FrontTips"));
  EXPECT_THAT(names(*scene.Find("InGame")), testing::ElementsAre("HPParent", "Joy", "GameUI", "GameUI2", "Tips"));
  for (const char* name : {"lightBattle", "lightMain", "CameraControlM/backgroundmusic", "SDKManager"}) {
    EXPECT_TRUE(scene.Find(name)) << name;
  }
  // Counts every name in the whole scene, at any depth. A name used twice would leave it open
  // which object Find returns, so a new object needs a name that no other has.
  std::map<std::string, int> seen;
  for (auto& root : scene.Roots()) {
    ++seen[root->name];
    for (Object* object : root->Descendants()) ++seen[object->name];
  }
  for (auto& [name, times] : seen) EXPECT_EQ(times, 1) << name;

  // The battle camera looks at what lies ahead of the middle of the floor.
  auto* camera = scene.Find("CameraControlM/Child/Camera")->Get<Camera>();
  // The middle of the view is (0.5, 0.5) in viewport coordinates, so the camera must be aimed at
  // the point 3.5 along z from the origin.
  Vec3 middle = camera->WorldToViewport({0, 0, 3.5f});
  EXPECT_NEAR(middle.x, 0.5f, 0.01f);
  EXPECT_NEAR(middle.y, 0.5f, 0.01f);
  // A screen's corner in design units.
  Vec3 corner = scene.Find("CameraControlM/Child/UICamera")->Get<Camera>()->WorldToViewport({720, 1280, 0});
  EXPECT_NEAR(corner.x, 1, 1e-4f);
  EXPECT_NEAR(corner.y, 1, 1e-4f);
}

}  // namespace
