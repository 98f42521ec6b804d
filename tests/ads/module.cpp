// The publisher's ad module against a phone that does what each test says.
#include <gmock/gmock.h>

#include "ads/ad_film.h"
#include "ads/local_ads.h"
#include "ads/module/ad_module.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "engine/settings.h"

using namespace engine;
using namespace QAdModule;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

// Videos a, b, c and d, which pay 1, 4, 3 and 2; an advertisement between two screens that may be shown twice a day.
constexpr const char* kConfig = R"({"status": "1",
  "coverParam": [{"site": 5, "rate": 100, "limit": 2}, {"site": 6, "rate": 0, "limit": 2}, {"site": "x"}, 3,
                 {"site": -7, "rate": 0, "limit": 0}],
  "data": [{"pool_type": 1, "pos_control": "1,x,-2", "ad_detail":
              ["Net|app|key|a|1|9|1", " Net |app|key|b|1|1|4.5|more|x", "Net|app|key|c|1|9|3", "Net|app|key|d|1|9|2",
               "", "Net", "Net|app|key|e|1|9", "|app|key|e|1|9|9", "Other|app|key|e|1|9|9", "Net|app|key|e|1|0|9",
               "Net|app|key|e|-1|9|9"]},
           {"ad_detail": ["Net|app|key|z|1|9|1"]}, {"pool_type": 4}, 7,
           {"pool_type": 0, "ad_detail": ["Net|app|key|s|0|9|1"]}]})";

// Puts a scripted phone behind the bridge. It records the units it is told to load and show as
// letters, and says nothing about them until a test calls Report. Answers to those who called
// ShowAd are collected as plus and minus signs, so their order and number can both be checked.
class AdModuleTest : public ::testing::Test {
 protected:
  AdModuleTest() {
    Clock::Get().realTime = [this] { return now; };
    // Counts in ten-millionths of a second. At now = 0 the day is ten seconds old, so tests
    // lasting minutes stay within one day, and adding 86,400 to now gives the next.
    Clock::Get().utcTicks = [this] { return (int64_t(20'000 + 719'162) * 86'400 + int64_t(now) + 10) * 10'000'000; };
    Clock::Get().localOffsetTicks = [](int64_t) { return 0; };
  }

  void Frames(int count = 2) {
    for (int i = 0; i < count; ++i) engine.Frame();
  }
  void Wait(double seconds) {
    // The clock moves before the frames run, so they see the whole wait as already over.
    now += seconds;
    Frames();
  }
  // The phone reports what became of an advertisement.
  void Report(const char* event, const std::string& unit, int pool = 1) {
    // The pool has to be the one the unit was configured in: 1 for the videos, 0 for s, 2 for
    // banners.
    Bridge::Send("__dynamic_event__", event,
                 R"({"revert": {"channel": "Net", "pool": )" + ToText(pool) + R"(, "unit": ")" + unit + "\"}}");
    Frames(1);
  }
  // All that were asked for are there.
  void Start(const std::string& with = kConfig) {
    // Must be set before InitSDK, since the phone sends this text back as soon as it is asked.
    config = with;
    QAdsAPI::InitSDK();
    Frames();
  }
  void LoadAll() {
    // A report can lead to new loads. The list is emptied before it is walked, so those are
    // gathered for the next round, until none are left.
    while (!loads.empty()) {
      for (std::string units = std::exchange(loads, {}); char unit : units)
        Report("onLoadSuccess", {unit}, unit == 's' ? 0 : 1);
    }
  }
  AdStatus Show(int position) {
    return QAdsAPI::ShowAd(position, [this](bool seen) { answers += seen ? '+' : '-'; });
  }

  double now = 0;
  Engine engine{{}};
  std::string config, kept;
  std::string loads, shows;  // unit by unit
  std::string answers;       // to those who asked for a show
  int configRequests = 0;
  bool broken = false;  // cannot show anything
  std::string cannot;   // cannot show this one
  std::vector<std::string> logs;
  OutsideClass phone{LocalAds::kClass,
                     {{"hasAdType", [](BridgeArguments given) { return ArgumentAt<std::string>(given, 0) == "Net"; }},
                      {"getAdConfig",
                       [this](BridgeArguments given) {
                         ++configRequests;
                         // The first two arguments name the object and the method that want the
                         // answer, which is sent from inside the call.
                         Bridge::Send(ArgumentAt<std::string>(given, 0), ArgumentAt<std::string>(given, 1), config);
                         return BridgeValue();
                       }},
                      {"LoadAd",
                       [this](BridgeArguments given) {
                         // A load is a list whose entries keep the unit's name under revert; a
                         // show below is a single object with the name at the top.
                         const Json units = ParseJson(ArgumentAt<std::string>(given, 1)).value();
                         for (const Json& unit : units.Items()) loads += unit["revert"]["unit"].Text();
                         return BridgeValue();
                       }},
                      {"ShowAd",
                       [this](BridgeArguments given) {
                         std::string unit = ParseJson(ArgumentAt<std::string>(given, 1)).value()["unit"].Text();
                         // Throws before recording, so shows holds only what the phone accepted.
                         if (broken || unit == cannot) throw std::runtime_error("out of order");
                         shows += unit;
                         return BridgeValue();
                       }},
                      {"sendQVLog", [this](BridgeArguments given) {
                         logs.push_back(ArgumentAt<std::string>(given, 0) + " " + ArgumentAt<std::string>(given, 3) +
                                        " " + ArgumentAt<std::string>(given, 4));
                         return BridgeValue();
                       }}}};
};

TEST_F(AdModuleTest, TheBestPaidAreLoadedAheadAndShownFirst) {
  // Nothing has been started yet, so there is no configuration; the caller is still answered, with
  // a minus.
  EXPECT_EQ(Show(-3), AdStatus::NO_CONFIG);
  EXPECT_EQ(answers, "-") << "inside the call";
  Start();
  // s is the only usable unit of pool 0. Of the four usable videos b, c and d pay best, so a has
  // to wait.
  EXPECT_EQ(loads, "sbcd") << "three of a pool at most, and nothing that this phone cannot show";
  EXPECT_EQ(Show(-3), AdStatus::NO_READY);
  EXPECT_FALSE(QAdsAPI::hasReadyAd(-3, AdType::Video));
  LoadAll();
  EXPECT_EQ(loads, "");
  EXPECT_TRUE(QAdsAPI::hasReadyAd(-3, AdType::Video));

  answers.clear();
  EXPECT_EQ(Show(-3), AdStatus::PLAYING);
  // The status is the same as for the first call, but this caller is refused at once while the
  // first still waits for its result.
  EXPECT_EQ(Show(-3), AdStatus::PLAYING);
  EXPECT_EQ(answers, "-") << "one at a time";
  Report("onStartShow", "b");
  Report("onPlaySuccess", "b");
  Report("onPlaySuccess", "b");
  EXPECT_EQ(answers, "-+") << "paid once";
  Report("onClose", "b");
  EXPECT_EQ(shows, "b");
  // With b used up for the day, a place among the three is free and a, left out before, is loaded.
  EXPECT_EQ(loads, "a") << "b may be shown once a day";
  Wait(3.1);
  EXPECT_EQ(Show(-3), AdStatus::PLAYING);
  EXPECT_EQ(shows, "bc");
  Report("onPlayFail", "c");
  EXPECT_EQ(answers, "-+-");
}

TEST_F(AdModuleTest, PlacesHaveTheirRules) {
  Start();
  LoadAll();
  EXPECT_EQ(Show(9), AdStatus::NO_ADVANCE) << "no rule";
  // Place 6 has a rate of 0, so it is skipped every time, while 5 with a rate of 100 always passes
  // this check.
  EXPECT_EQ(Show(6), AdStatus::RATE_SKIP);
  EXPECT_TRUE(QAdsAPI::canPlayToday(5, AdType::AD));
  // Each round reports the show, loads s again and lets four seconds pass, so the daily count is
  // all that can refuse the fourth.
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(Show(5), AdStatus::PLAYING) << "one more than the limit";
    Report("onPlaySuccess", "s", 0);
    Report("onClose", "s", 0);
    LoadAll();
    Wait(4);
  }
  EXPECT_FALSE(QAdsAPI::canPlayToday(5, AdType::AD));
  EXPECT_FALSE(QAdsAPI::hasReadyAd(5, AdType::AD));
  EXPECT_EQ(Show(5), AdStatus::PALY_TIMES_LIMIT);
  // Two refusals for places 9 and 6, three shows that paid, then the refusal over the limit.
  EXPECT_EQ(answers, "--+++-");
  // No frame is run, so the change of day has to be noticed by the call itself.
  now += 86'400;
  EXPECT_EQ(Show(5), AdStatus::PLAYING) << "another day";
  QAdsAPI::SetVIP(true);
  Wait(4);
  // A VIP is spared the advertisement between screens at 5, but can still ask for the video at -5.
  EXPECT_EQ(Show(5), AdStatus::VIP);
  EXPECT_EQ(Show(-5), AdStatus::PLAYING) << "a prize is a prize";

  // Read from "1,x,-2": 1 is displayed as -1, x becomes 0 and -2 stays.
  EXPECT_EQ(QAdsAPI::getDisplayPosInfo(AdType::Video), "[-1,0,-2]");
  std::string offered;
  // The signs follow this list, so the one minus is for -1: the check agrees with the 1 that was
  // configured, not with the -1 displayed.
  for (int position : {1, 0, -2, -1}) offered += QAdsAPI::checkCanShowEnter(AdType::Video, position) ? '+' : '-';
  EXPECT_EQ(offered, "+++-");
}

TEST_F(AdModuleTest, WhoeverAsksIsAnsweredOnceHoweverItEnds) {
  Start();
  LoadAll();
  // Every unit is refused by the phone, so there is nothing left to try and the caller gets ERROR
  // and a minus.
  broken = true;
  EXPECT_EQ(Show(-1), AdStatus::ERROR);
  EXPECT_EQ(answers, "-");
  broken = false;
  EXPECT_EQ(Show(-1), AdStatus::PLAYING);
  Wait(3.1);
  EXPECT_EQ(answers, "-");
  // A second show may start while the first is unreported. Both callers are then waiting, and each
  // result has to find its own by unit.
  EXPECT_EQ(Show(-2), AdStatus::PLAYING);
  EXPECT_EQ(shows, "bc") << "how b went has not been reported";
  Report("onPlaySuccess", "c");
  // c has already been answered, so a contradicting report adds nothing.
  Report("onPlayFail", "c");
  EXPECT_EQ(answers, "-+");
  Wait(3.1);
  Report("onClose", "b");
  EXPECT_EQ(answers, "-+") << "it may still say how it went";
  // A close without a result leaves a short time for the result to follow. At 1.1 seconds that has
  // run out and b counts as not seen, so the success reported next comes too late.
  Wait(1.1);
  EXPECT_EQ(answers, "-+-") << "it never did";
  Report("onPlaySuccess", "b");
  EXPECT_EQ(answers, "-+-");

  // Empty text, a list, broken JSON, a revert that is a number, and a revert without a pool: none
  // of them, with any event, may answer a caller or stop the module.
  for (const char* text : {"", "[]", "{", R"({"revert": 3})", R"({"revert": {"unit": "c", "channel": "Net"}})"}) {
    for (const char* event : {"onLoadSuccess", "onLoadFail", "onStartShow", "onClose", "onPlaySuccess", "onPlayFail"}) {
      Bridge::Send("__dynamic_event__", event, text);
    }
  }
  Frames();
  EXPECT_EQ(answers, "-+-");
  Wait(4);
  EXPECT_EQ(Show(-1), AdStatus::PLAYING);
  // d is what remains. Had the message without a pool counted as a load of c, the better paid c
  // would have been due first.
  EXPECT_EQ(shows, "bcd");
}

TEST_F(AdModuleTest, OneThatCannotBeShownDoesNotStandInTheWayOfTheOthers) {
  Start();
  LoadAll();
  // The phone throws for b alone. The same call goes on to c, and its caller is answered once, for
  // c.
  cannot = "b";
  EXPECT_EQ(Show(-1), AdStatus::PLAYING);
  EXPECT_EQ(shows, "c");
  Report("onPlaySuccess", "c");
  EXPECT_EQ(answers, "+");
}

TEST_F(AdModuleTest, AFailingNetworkIsAskedLessAndLess) {
  Start(R"({"status": 1, "data": [{"pool_type": 1, "ad_detail": ["Net|app|key|a|1|9|1"]}]})");
  EXPECT_EQ(loads, "a");
  Report("onLoadFail", "a");
  // Times count from the first failure: at 29 seconds there is still one request, at 61 there are
  // two. The silence that follows and the failure reported after it make three failures, and 200
  // more seconds bring no request.
  Wait(29);
  EXPECT_EQ(loads, "a");
  Wait(32);
  EXPECT_EQ(loads, "aa");
  Wait(61);  // no answer at all
  Report("onLoadFail", "a");
  Wait(200);
  EXPECT_EQ(loads, "aa") << "three failures";
  // A success still counts after the module has stopped asking. Once that video has been shown and
  // closed, the next request goes out without a wait.
  Report("onLoadSuccess", "a");  // so late
  EXPECT_EQ(Show(-1), AdStatus::PLAYING);
  Report("onPlaySuccess", "a");
  Report("onClose", "a");
  EXPECT_EQ(loads, "aaa") << "forgiven";
}

TEST_F(AdModuleTest, ALoadedAdvertisementIsNoFailureAMinuteLater) {
  Start();
  // The clock passes the loading limit without a frame, so the time limit and the waiting answers
  // meet in the next one. The answers must win; otherwise the units would be asked for again and
  // loads would grow.
  now += 60;  // in the same frame as the answers
  for (const char* unit : {"b", "c", "d"}) {
    Bridge::Send("__dynamic_event__", "onLoadSuccess",
                 R"({"revert": {"channel": "Net", "pool": 1, "unit": ")" + std::string(unit) + "\"}}");
  }
  Frames();
  EXPECT_EQ(loads, "sbcd");
  EXPECT_TRUE(QAdsAPI::hasReadyAd(-1, AdType::Video));
}

TEST_F(AdModuleTest, AConfigurationIsAskedForThreeTimesAndKept) {
  Start("");
  // 155 seconds are enough for more than three tries, so the count shows that asking stops. The
  // log has one entry for all of them, not one each.
  for (int i = 0; i < 5; ++i) Wait(31);
  EXPECT_EQ(configRequests, 3);
  EXPECT_THAT(logs, ElementsAre("AdConfig empty "));
  // Removing the module makes the next InitSDK begin afresh; the frames let the removal finish.
  Destroy(&AdModule::Instance()->GetObject());
  Frames();

  // When the phone has nothing to give, the stored configuration is used instead, and its units
  // load as usual.
  Settings::Get().SetText("ad_config_cache_pre", kConfig);
  Start("");
  EXPECT_EQ(loads, "sbcd") << "the one of another day";
  Destroy(&AdModule::Instance()->GetObject());
  Frames();
  loads.clear();
  // An answer that switches advertisements off is still an answer: it replaces the stored text
  // rather than falling back on it.
  Start(R"({"status": 0})");
  EXPECT_EQ(loads, "");
  EXPECT_EQ(Settings::Get().GetText("ad_config_cache_pre"), R"({"status": 0})");
}

TEST_F(AdModuleTest, OneKindThatIsNoNumberEndsTheReading) {
  // The fifth field of s is x where a number belongs. Reading stops there and the good video
  // before it is dropped as well, so nothing loads and Show finds nothing ready.
  Start(R"({"status": 1, "data": [{"pool_type": 1, "ad_detail": ["Net|app|key|a|1|9|1"]},
                                  {"pool_type": 0, "ad_detail": ["Net|app|key|s|x|9|1"]}]})");
  EXPECT_EQ(loads, "");
  EXPECT_EQ(Show(-1), AdStatus::NO_READY);
  EXPECT_THAT(logs, Contains(testing::StartsWith("AdConfig e2:")));
}

TEST_F(AdModuleTest, ABannerComesWhenItCan) {
  Start(R"({"status": 1, "data": [{"pool_type": 2, "ad_detail": ["Net|app|key|a|2|9|1", "Net|app|key|b|2|9|2"]}]})");
  auto show = [&] {
    return QAdsAPI::ShowBanner(3, "#80000000", true, [this](bool seen) { answers += seen ? '+' : '-'; });
  };
  // The caller hears a minus now, but the wish is kept: as soon as b loads it is shown without
  // another call, and the same callback then gets the plus.
  EXPECT_EQ(show(), AdStatus::NO_READY);
  Report("onLoadSuccess", "b", 2);
  EXPECT_EQ(shows, "b");
  Report("onPlaySuccess", "b", 2);
  EXPECT_EQ(answers, "-+");
  // Hiding ends that wish, so a loads without being shown.
  QAdsAPI::HideBanner();
  Report("onLoadSuccess", "a", 2);
  EXPECT_EQ(shows, "b");
}

TEST_F(AdModuleTest, InTheEditorEveryVideoSucceeds) {
  // The flag is shared by the whole program, so it is put back before the test ends, or later
  // tests would run as if in the editor.
  sdk::inEditor = true;
  Start();
  EXPECT_EQ(Show(-1), AdStatus::READY);
  EXPECT_TRUE(QAdsAPI::canPlayToday(1, AdType::AD) && QAdsAPI::hasReadyAd(1, AdType::AD));
  sdk::inEditor = false;
  EXPECT_EQ(answers, "+");
  EXPECT_EQ(configRequests, 0);
}

// The machines that we build for have one film, and its service.
TEST(AdModuleHere, TheGamesOwnFilmPaysWhenItWasSeen) {
  Engine engine{{PACKED_CONTENT, {}}};
  AdEnded film;
  // Keeps the film's ending instead of playing it, so the test decides when it ends and whether it
  // was seen.
  LocalAds ads([&](AdEnded ended) { film = std::move(ended); });
  QAdsAPI::InitSDK();
  for (int i = 0; i < 5; ++i) engine.Frame();
  std::string answers;
  for (bool seen : {false, true}) {
    EXPECT_EQ(QAdsAPI::ShowAd(-2, [&](bool good) { answers += good ? '+' : '-'; }), AdStatus::PLAYING);
    ASSERT_TRUE(film);
    // Empties film before calling the ending, so the check in the next round proves that a new
    // show has begun.
    std::exchange(film, {})(seen);
    // The time is worked out first and captured as a number. A function that asked RealTime itself
    // would call itself without end.
    double later = Clock::Get().RealTime() + 4;
    Clock::Get().realTime = [later] { return later; };
    for (int i = 0; i < 5; ++i) engine.Frame();
  }
  EXPECT_EQ(answers, "-+");
  // Two were shown, but only the one that was seen counts towards the day.
  EXPECT_EQ(PlaysToday(-2), 1);
}

}  // namespace
