// Advertisements on a machine that has no advertising service.
#include <gmock/gmock.h>

#include "ads/classes.h"
#include "ads/local_ads.h"
#include "ads/mediation.h"
#include "engine/class_info.h"
#include "engine/engine.h"
#include "engine/json.h"
#include "engine/scene.h"
#include "engine/ui/canvas.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Plays advertisements frame by frame and checks what is reported back, by two ways in: bridge
// calls on LocalAds, answered by messages to an object named Events, and the LocalMediation
// plug-in, answered through a listener. Events writes down the names it hears in order and checks
// that the request's revert part returns unchanged. The fixture names the receiving object before
// a test loads or shows anything. Results are read after running frames, since a film takes
// hundreds of them to end.
constexpr const char* kUnit =
    R"({"channel":"Local","unit":"film","revert":{"channel":"Local","unit":"film","pool":1}})";

class Events : public Component {
 public:
  std::vector<std::string> heard;

  // A handler is given the text but not the name it was called by, so the index makes a separate
  // function for each name.
  template <int Which>
  void Hear(const std::string& text) {
    EXPECT_EQ((*ParseJson(text))["revert"], (*ParseJson(kUnit))["revert"]) << "comes back as it was sent";
    heard.push_back(kNames[Which]);
  }
  static constexpr const char* kNames[] = {"onLoadSuccess", "onStartShow", "onPlaySuccess", "onPlayFail", "onClose"};
  void Fields(engine::Fields& f) {
    f.Method(kNames[0], &Events::Hear<0>).Method(kNames[1], &Events::Hear<1>).Method(kNames[2], &Events::Hear<2>);
    f.Method(kNames[3], &Events::Hear<3>).Method(kNames[4], &Events::Hear<4>);
  }
};

class AdsTest : public ::testing::Test {
 protected:
  AdsTest() {
    AddAdClasses(Classes::Get());
    Object::Make("UIRoot").Add<Canvas>();
    // Members are built before this body runs, so LocalAds and the Events object already exist
    // here.
    Call("setEventObjName", {"Events"});
  }
  void Call(const char* method, std::initializer_list<BridgeValue> arguments) {
    Bridge::Get().Call(LocalAds::kClass, method, arguments);
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.Frame();
  }
  bool OnScreen() { return AdFilm::Shown(); }

  Engine engine{{PACKED_CONTENT, {}}};
  LocalAds ads;
  Events& events = Object::Make("Events").Add<Events>();
};

TEST_F(AdsTest, ARewardedVideoIsLoadedShownSeenAndClosed) {
  EXPECT_TRUE(Bridge::Get().Ask(LocalAds::kClass, "hasAdType", {"Local", 1}, false));
  auto config = ParseJson(Bridge::Get().Ask(LocalAds::kClass, "getDefaultAdConfig", {}, std::string()));
  ASSERT_TRUE(config);
  EXPECT_EQ((*config)["status"].Int(), 1);

  // LoadAd takes a list of units, hence the brackets; ShowAd takes one unit bare.
  Call("LoadAd", {1, "[" + std::string(kUnit) + "]"});
  Frames(1);
  EXPECT_THAT(events.heard, ElementsAre("onLoadSuccess"));
  Call("ShowAd", {0, kUnit});
  Frames(60);
  EXPECT_TRUE(OnScreen());
  EXPECT_THAT(events.heard, ElementsAre("onLoadSuccess", "onStartShow"));
  // The film is still up after 60 frames and has closed by itself within 360 more.
  Frames(6 * 60);
  EXPECT_FALSE(OnScreen());
  EXPECT_THAT(events.heard, ElementsAre("onLoadSuccess", "onStartShow", "onPlaySuccess", "onClose"));
}

TEST_F(AdsTest, ItFailsWhenItIsClosedEarlyOrWhenAnotherServiceSaysSo) {
  Call("ShowAd", {0, kUnit});
  Frames(30);
  ASSERT_TRUE(OnScreen());
  AdFilm::Shown()->Close->onClick();
  Frames(2);
  EXPECT_FALSE(OnScreen());
  EXPECT_THAT(events.heard, ElementsAre("onStartShow", "onPlayFail", "onClose"));

  events.heard.clear();
  // This one answers "not seen" inside the call, so no film is needed and one frame is enough to
  // hear all three messages.
  LocalAds soldOut([](AdEnded ended) { ended(false); });
  Call("setEventObjName", {"Events"});
  Call("ShowAd", {0, kUnit});
  Frames(1);
  EXPECT_THAT(events.heard, ElementsAre("onStartShow", "onPlayFail", "onClose"));
}

TEST_F(AdsTest, TheMediationPluginShowsTheSameFilm) {
  LocalMediation plugin;
  std::vector<AdEvent> heard;
  plugin.Listen(AdKind::Rewarded, [&](AdEvent event, const AdNews& news) {
    EXPECT_EQ(news.unit, "unit");
    heard.push_back(event);
  });
  plugin.Show(AdKind::Rewarded, "unit");
  Frames(1);
  EXPECT_THAT(heard, ElementsAre(AdEvent::FailedToPlay)) << "it was never requested";
  heard.clear();
  plugin.Request(AdKind::Rewarded, "unit");
  EXPECT_TRUE(plugin.IsRewardedReady("unit"));
  plugin.Show(AdKind::Rewarded, "unit");
  // Show uses up the readiness at once, before a frame has run.
  EXPECT_FALSE(plugin.IsRewardedReady("unit")) << "each film is shown once";
  Frames(7 * 60);
  EXPECT_THAT(heard, ElementsAre(AdEvent::Loaded, AdEvent::Shown, AdEvent::RewardReceived, AdEvent::Closed));
}

}  // namespace
