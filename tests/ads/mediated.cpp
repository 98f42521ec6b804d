// Mediated videos: what screens hear of them, and the loop that always asks for the next.
#include <gmock/gmock.h>

#include <thread>

#include "ads/ads_request_helper.h"
#include "ads/mediation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/numbers.h"

using namespace engine;
using Helper = AdsRequestHelper;
using enum AdEvent;

namespace {

// Checks how videos are requested ahead, shown and reported to screens, with a plug-in that merely
// records requests and shows. Events are told from another thread and change the adapter's state
// at once, while screens hear of them later, one message a frame. For rewarded videos a test must
// also fill the ready set, because the adapter asks the plug-in whether a unit is there. Time is a
// number held by the fixture, so timeouts of many minutes are reached at once.
class Plugin : public Mediation {
 public:
  std::string requests, shows;  // unit by unit
  std::set<std::string> ready;

  // Reports completion inside the call, which is why tests can expect the first request without
  // running a frame.
  void Initialise(const Setup& setup, std::function<void(const std::string&)> done) override {
    if (done) done(setup.unit);
  }
  void LoadRewardedPlugins(const std::vector<std::string>&) override {}
  void Request(AdKind, const std::string& unit) override { requests += unit; }
  void Show(AdKind, const std::string& unit) override { shows += unit; }
  bool IsRewardedReady(const std::string& unit) const override { return ready.contains(unit); }

  // From a thread of its own, as it may.
  void Happens(std::initializer_list<AdEvent> events, AdKind kind = AdKind::Rewarded) {
    // Joining makes all the events told, in order, before Happens returns, and keeps the captured
    // references valid while the thread runs. The text "no fill" is what a screen later gets in
    // onFail.
    std::thread([&] {
      for (AdEvent event : events) Tell(kind, event, {"?", "no fill"});
    }).join();
  }
};

// Turns each callback into a letter, so a whole history is one string: "ocrxq" reads opened,
// clicked, rewarded, closed, requested again.
class Screen : public Helper::AdsCallback {
 public:
  std::string heard;
  void onRequest(Helper::AdsAdapter&, const std::string&) override { heard += "q"; }
  void onLoad(Helper::AdsAdapter&, const std::string&) override { heard += "l"; }
  void onFail(Helper::AdsAdapter&, const std::string& msg) override { heard += "f(" + msg + ")"; }
  void onOpen(Helper::AdsAdapter&, const std::string&) override { heard += "o"; }
  void onClose(Helper::AdsAdapter&, const std::string&) override { heard += "x"; }
  void onClick(Helper::AdsAdapter&, const std::string&) override { heard += "c"; }
  void onReward(Helper::AdsAdapter&, const std::string&) override { heard += "r"; }
};

class MediatedTest : public ::testing::Test {
 protected:
  MediatedTest() {
    Clock::Get().realTime = [this] { return now; };
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.Frame();
  }
  // Moves the clock first, then runs three frames, enough for the loop to notice the time and for
  // a failure and the request after it to be heard.
  void Wait(double seconds) {
    now += seconds;
    Frames(3);
  }
  // Empties the record too, so the next expectation covers only what came since.
  std::string Take(Screen& screen) { return std::exchange(screen.heard, {}); }

  double now = 0;
  Engine engine{{}};
  Plugin plugin;
  Screen screen, other;
};

TEST_F(MediatedTest, AVideoIsAskedForAheadAndItsScreenHearsHowItWent) {
  auto& adapter = Helper::getRewardedAdapter();
  adapter.AddCallback(screen);
  adapter.AddCallback(other);
  EXPECT_FALSE(adapter.Show(&screen)) << "the plug-in has not been started";
  EXPECT_EQ(plugin.requests, "");
  Helper::Init({"i", "u"});
  // A second start changes nothing: the adapter stays the same and no further request goes out.
  Helper::Init({"i", "second"});
  EXPECT_EQ(&Helper::getRewardedAdapter(), &adapter);
  EXPECT_EQ(plugin.requests, "u");

  plugin.ready = {"u"};
  plugin.Happens({Loaded});
  Frames(1);
  EXPECT_EQ(screen.heard, "q") << "one a frame";
  Frames(1);
  EXPECT_EQ(Take(screen), "ql");
  EXPECT_EQ(Take(other), "ql") << "and who registered before the start";

  EXPECT_TRUE(adapter.Show(&screen));
  EXPECT_TRUE(adapter.isBusy());
  plugin.Happens({Shown, Clicked, RewardReceived, Closed});
  // No frame has run yet, so the adapter is free before its screen has heard that the video
  // closed.
  EXPECT_FALSE(adapter.isBusy());
  Frames(6);
  // The last q is the next video being asked for. Requests reach both screens, but the course of a
  // show reaches only the screen passed to Show.
  EXPECT_EQ(Take(screen), "ocrxq");
  EXPECT_EQ(Take(other), "q") << "nobody else's prize";
  EXPECT_EQ(plugin.requests, "uu");

  EXPECT_TRUE(adapter.Show());
  plugin.Happens({FailedToPlay});
  Frames(5);
  EXPECT_EQ(Take(other), "xf(no fill)q");
}

TEST_F(MediatedTest, AScreenThatIsGoneLeavesItsPrizeToNobody) {
  Helper::Init({"", "u"});
  auto& adapter = Helper::getRewardedAdapter();
  adapter.AddCallback(other);
  plugin.ready = {"u"};
  {
    // The screen is destroyed while its video is playing, before any event arrives. What other
    // hears is just the two requests, with no opening, reward or closing.
    Screen gone;
    adapter.AddCallback(gone);
    EXPECT_TRUE(adapter.Show(&gone));
  }
  plugin.Happens({Shown, RewardReceived, Closed});
  Frames(6);
  EXPECT_EQ(other.heard, "qq");
}

TEST_F(MediatedTest, TheLoopAsksAgainWhenNothingComes) {
  Helper::Init({"", "u"});
  auto& adapter = Helper::getRewardedAdapter();
  adapter.AddCallback(screen);
  // With game time stopped, only real time can drive the loop. The first request is made at 0 and
  // fails at 2; at 9 nothing has happened, and at 10 the second goes out. That one gets no answer,
  // so at 610, 600 seconds later, it times out and a third follows.
  Clock::Get().SetTimeScale(0);
  Wait(2);
  plugin.Happens({FailedToLoad});
  Wait(7);
  EXPECT_EQ(plugin.requests, "u");
  Wait(1);
  EXPECT_EQ(plugin.requests, "uu") << "ten seconds after the first, in a paused game too";
  Wait(599);
  EXPECT_EQ(plugin.requests, "uu");
  Take(screen);
  Wait(1);
  EXPECT_EQ(plugin.requests, "uuu");
  EXPECT_EQ(Take(screen), "f(ADS Requesting Timeout)q");
  plugin.ready = {"u"};
  plugin.Happens({Loaded});
  Frames(3);
  Wait(1000);
  EXPECT_EQ(plugin.requests, "uuu") << "it is still there";
  plugin.ready.clear();
  Take(screen);
  // No time passes here; the loop finds that the unit is no longer ready and asks for another.
  Wait(0);
  EXPECT_EQ(Take(screen), "f(ADS Expired)q");
  plugin.ready = {"u"};
  plugin.Happens({Loaded});
  Frames(3);
  EXPECT_TRUE(adapter.Show());
  Take(screen);
  // Neither Shown nor Closed is ever told, so only the 300 second limit ends this show.
  Wait(300);
  EXPECT_EQ(Take(screen), "f(ADS Showing too long)q");
}

// A configuration lists letters, which Start maps to units, each with an optional number. Without
// numbers the first ready one in the list is shown. Once one has a number, those with none or with
// 0 are passed over: "A20,B" shows nothing when only b is ready, and "A0,B5" shows b though A
// comes first.
TEST_F(MediatedTest, AConfigurationSaysWhatIsShown) {
  struct Case {
    const char *config, *ready, *shown;
  };
  auto queue = std::make_shared<Helper::MsgQueue>();
  for (auto [config, ready, shown] : {Case{"A,B", "ab", "a"},
                                      {"A,B", "b", "b"},
                                      {"B,A", "ab", "b"},
                                      {"A20,B", "b", ""},
                                      {"A20,B", "ab", "a"},
                                      {"A0,B5", "ab", "b"},
                                      {"Ax,C,,c", "ab", ""},
                                      {"", "ab", ""},
                                      {"A,A", "a", "a"}}) {
    Helper::AdsAdapter adapter;
    // An earlier configuration is set so that the tested one has to replace it; with the empty
    // one, nothing of "B" may remain. It is given both before and after Start, as either order is
    // allowed.
    adapter.UpdateConfig("B");
    adapter.UpdateConfig(config);
    adapter.Start(AdKind::Rewarded, {{'A', "a"}, {'B', "b"}}, queue);
    adapter.UpdateConfig(config);
    plugin.shows.clear();
    plugin.ready.clear();
    for (const char* unit = ready; *unit; ++unit) plugin.ready.insert({*unit});
    EXPECT_EQ(adapter.isLoaded(), *shown != 0) << config;
    EXPECT_EQ(adapter.Show(), *shown != 0) << config;
    EXPECT_EQ(plugin.shows, shown) << config;
  }
  Helper::AdsAdapter adapter;
  adapter.Start(AdKind::Rewarded, {{'A', "a"}, {'B', "b"}}, queue);
  adapter.UpdateConfig("A3,B1");
  plugin.ready = {"a", "b"};
  plugin.shows.clear();
  for (int i = 0; i < 4000; ++i) adapter.Show();
  // Weights 3 and 1 give a three quarters of 4000 shows, about 3000. The choice is random, so the
  // margin is wide.
  EXPECT_NEAR(double(std::ranges::count(plugin.shows, 'a')), 3000, 200);
}

TEST_F(MediatedTest, OneBetweenTwoScreensIsKnownByItsEvents) {
  Helper::Init({"i", "u"});
  auto& adapter = Helper::getInterstitialAdapter();
  // Only the interstitial is requested, because no one has fetched the rewarded adapter in this
  // test.
  EXPECT_EQ(plugin.requests, "i");
  EXPECT_FALSE(adapter.Show());
  plugin.Happens({Loaded}, AdKind::Interstitial);
  EXPECT_TRUE(adapter.Show());
  plugin.Happens({Shown}, AdKind::Interstitial);
  EXPECT_TRUE(adapter.isPlaying());
  plugin.Happens({Closed}, AdKind::Interstitial);
  // One load serves one show: after closing, it is neither playing nor loaded.
  EXPECT_FALSE(adapter.isPlaying() || adapter.isLoaded());
}

}  // namespace
