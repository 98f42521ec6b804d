// The phone's push service, and how its shows end.
#include "sdk/push.h"

#include <gmock/gmock.h>

#include "core/text.h"
#include "engine/engine.h"
#include "engine/scene.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Plays the phone's push service and notes how each show ends. A show hands the phone the name of
// a receiver, and the message that comes back there decides the type, the code and the value given
// to the game. When there is no phone side, the refusal is given inside the call. The last test
// reads a list of other games from JSON of doubtful shape.
constexpr const char* kClass = "com.solvane.gp.sdks.ad.AdSDKApi";

class PushTest : public ::testing::Test {
 protected:
  // Writes an ending as one text: the sign for success, then the type, the code and the value.
  Push::ShowResult Hear() {
    return [this](bool success, PushType type, AdPlayResultCode code, int value) {
      heard.push_back(Vyx::Util::Utils::GetString(success ? "+" : "-", NameOf(type), NameOf(code), value));
    };
  }
  Engine engine{{}};
  std::vector<std::string> heard;
};

// No phone class is registered and no frame is run, so each refusal must come before the call
// returns. The request -2 is reported as Video, and 3 as AD.
TEST_F(PushTest, ARefusalIsAnsweredInsideTheCall) {
  Push::ShowAdAndVideo(-2, Hear());
  Push::ShowAdAndVideo(3, Hear());
  ZYQSDKPUSH::ShowAdAndVideo(-2, Hear());
  EXPECT_THAT(heard, ElementsAre("-Video未知0", "-AD未知0", "-Video未知0"));
}

TEST_F(PushTest, EachEndHasItsMessage) {
  std::string receiver;
  OutsideClass phone(kClass, {{"ShowWithCallbackName",
                               [&](BridgeArguments given) {
                                 // The second argument is the name of the receiver that waits for
                                 // the end of this show.
                                 receiver = ArgumentAt<std::string>(given, 1);
                                 return BridgeValue();
                               }},
                              {"getBannerHeight", [](BridgeArguments) { return 200; }},
                              {"isLimit", [](BridgeArguments) { return true; }}});
  // The text holds a type and, after the underscore, a value: "1_30.5" is Video with 30, its
  // fraction cut off. An empty text gives AD, and the x in "3_x" gives 0.
  for (auto [message, text] :
       {std::pair{"OnSuccess", "1"}, {"OnCD", "1_30.5"}, {"OnLimit", ""}, {"OnZYQWallReward", "3_x"}}) {
    ZYQSDKPUSH::ShowAdAndVideo(-2, Hear());
    Bridge::Send(receiver, message, text);
    // A second end for the same show must stay unheard, so four shows give four entries.
    Bridge::Send(receiver, "OnSuccess", "1");
    engine.Frame();
  }
  EXPECT_THAT(heard, ElementsAre("+Video成功0", "-VideoCD30", "-AD上限0", "+ZYQWall成功0"));
  EXPECT_TRUE(Scene::Get().Roots().empty());
  EXPECT_EQ(ZYQSDKPUSH::GetBannerHeight(), 150);
  EXPECT_FALSE(ZYQSDKPUSH::canPlayToday(1, PushType::AD));
}

TEST_F(PushTest, OtherGamesAreReadFromWhateverComes) {
  // Only the first entry is kept. The others are not an object, have no id, or have an id that is
  // not a number.
  auto games = ZYQSDKPUSH::Parse(R"([{"id": 12, "screen": 1}, 7, {"title": "no id"}, {"id": "x"}])");
  ASSERT_EQ(games.size(), 1u);
  EXPECT_TRUE(games[0].id == 12 && games[0].isHorizontal && games[0].title.empty());
  for (const char* text : {"", "{}", "[", "3"}) EXPECT_THAT(ZYQSDKPUSH::Parse(text), IsEmpty());
}

}  // namespace
