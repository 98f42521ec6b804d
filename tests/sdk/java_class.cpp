// The publishers' classes as tables, and the objects that wait for their answers.
#include "sdk/java_class.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scene.h"
#include "sdk/opt_json.h"
#include "sdk/qsdk_android.h"

using namespace engine;
using namespace sdk;
using testing::ElementsAre;

namespace {

// Runs calls through a JavaClass that is described by a small table of rows, while OutsideClass
// objects play the Java side. A call takes its arguments, fallback, Java method name and sometimes
// another class from its row, and the handlers of the OutsideClass see the result. Answers come
// back either as the return value of Ask or as a message to a named receiver, which arrives when
// the engine runs a frame. The last tests put the first publisher's own table through the same
// path and check how loosely typed JSON is read.
const JavaOperation kShop[] = {
    {"price", {AsText, AsInt}, 7},
    {"owner", {}, "nobody", "getOwnerT", {}, {}, "pc"},
    {"addScore", {AsText, AsText, "OnAddScoreResult", AsFloat, true}},
    {"mails", {AnswerTo, AsText}, "none", "getMailsT", "Mails_"},
    {"reset", {AnswerTo}},
    {"rename", {AsText, AnswerBy}},
    {"isInstalled", {}, false, {}, {}, "com.maker.Phone"},
    {"break", {AnswerTo}, "broken"},
};

class JavaClassTest : public ::testing::Test {
 protected:
  // Reads a text argument, with "?" for one that is absent or not a text, so that an empty
  // receiver name can be told from no name at all.
  static std::string Text(BridgeArguments given, size_t place) { return ArgumentAt<std::string>(given, place, "?"); }
  // The answer writes into the fixture's list, so one list shows how many answers came and in
  // which order.
  Answer Hear() {
    return [this](const std::string& text) { heard.push_back(text); };
  }

  // Stands first so that it is built before the other members and destroyed after them.
  Engine engine{{}};
  JavaClass shop{"com.maker.Shop", kShop};
  std::vector<std::string> heard, receivers;
};

TEST_F(JavaClassTest, ArgumentsTakeTheFormOfTheirRow) {
  std::vector<BridgeValue> got;
  // Doubles the second argument, which proves that the handler got a number and that its result,
  // not the row's 7, came back.
  OutsideClass there("com.maker.Shop", {{"price", [](BridgeArguments given) { return ArgumentAt(given, 1, 0) * 2; }},
                                        {"getOwnerT", [](BridgeArguments) { return std::string("Ann"); }},
                                        {"addScore", [&](BridgeArguments given) {
                                           // Copies the arguments, because the test looks at them
                                           // after the call has returned.
                                           got.assign(given.begin(), given.end());
                                           return BridgeValue();
                                         }}});
  // The row asks for AsInt in second place, so true arrives as 1, and 1 * 2 gives 2.
  EXPECT_EQ(shop.Ask<int>("price", {"bread", true}), 2);
  EXPECT_EQ(shop.Ask<std::string>("owner"), "Ann");
  // The three values fill AsText, AsText and AsFloat in turn. The fixed text and the fixed true of
  // the row use up none of them, so 3 lands behind the receiver's name as 3.f.
  shop.Call("addScore", {true, 12, 3});
  EXPECT_THAT(got, ElementsAre(BridgeValue("1"), BridgeValue("12"), BridgeValue("OnAddScoreResult"), BridgeValue(3.f),
                               BridgeValue(true)));
  // The answer is a text where an int is asked for. It is not converted, and the caller's own
  // default 3 wins over the 7 of the row.
  OutsideClass odd("com.maker.Shop", {{"price", [](BridgeArguments) { return std::string("dear"); }}});
  EXPECT_EQ(shop.Ask<int>("price", {"bread", 1}, 3), 3) << "an answer of another kind is none";
}

// With no Java side, a call falls back to what its row holds. The same happens while the class is
// closed, and in the editor, where a row may have an answer of its own.
TEST_F(JavaClassTest, NobodyThereIsAnAnswerToo) {
  shop.Call("mails", {"new"}, Hear());
  // The row of "reset" has no fallback, so this hearer stays silent and the list below holds the
  // one answer of "mails".
  shop.Call("reset", {}, Hear());
  EXPECT_THAT(heard, ElementsAre("none")) << "at once, where the row has one";
  EXPECT_EQ(shop.Ask<int>("price", {"bread", 1}), 7);

  OutsideClass there("com.maker.Shop", {{"price", [](BridgeArguments) { return 1; }}});
  OutsideClass phone("com.maker.Phone", {{"isInstalled", [](BridgeArguments) { return true; }}});
  // A closed class does not pass the question on: the handler above would say 1, yet the row's 7
  // comes back.
  shop.open = false;
  EXPECT_EQ(shop.Ask<int>("price", {"bread", 1}), 7) << "not started yet";
  // This row names com.maker.Phone as its class, so the closed flag of the shop does not hold it
  // back.
  EXPECT_TRUE(shop.Ask<bool>("isInstalled")) << "another class need not wait";
  EXPECT_EQ(shop.Ask<std::string>("owner"), "nobody");
  // In the editor the last field of the row answers. "isInstalled" has none there, so it falls
  // back to false although the phone object would say true.
  sdk::inEditor = true;
  EXPECT_EQ(shop.Ask<std::string>("owner"), "pc");
  EXPECT_FALSE(shop.Ask<bool>("isInstalled"));
  // The flag is global and would change the tests that run afterwards.
  sdk::inEditor = false;
}

// A call with a hearer passes the name of a receiver made for that call. The receiver takes one
// message and is then gone from the scene.
TEST_F(JavaClassTest, AnAnswerComesToItsOwnCallOnceAndLeavesNothingBehind) {
  // Notes the first argument, where the rows of "mails", "reset" and "break" put the name of the
  // receiver.
  auto keep = [&](BridgeArguments given) {
    receivers.push_back(Text(given, 0));
    return BridgeValue();
  };
  OutsideClass there("com.maker.Shop",
                     {{"getMailsT", keep}, {"reset", keep}, {"break", [&](BridgeArguments given) -> BridgeValue {
                                                               keep(given);
                                                               // Thrown after the receiver's name has been noted,
                                                               // so the test can still write to it later.
                                                               throw std::runtime_error("no");
                                                             }}});
  // A standing clock makes sure that two receivers differ even when they are made at the same
  // tick.
  Clock::Get().utcTicks = [] { return 5; };
  shop.Call("mails", {"a"}, Hear());
  shop.Call("mails", {"b"}, Hear());
  shop.Call("reset");
  ASSERT_EQ(receivers.size(), 3u);
  EXPECT_NE(receivers[0], receivers[1]) << "asked within one tick of the clock";
  EXPECT_TRUE(receivers[0].starts_with("Mails_"));
  EXPECT_EQ(receivers[2], "") << "nobody wants to hear it";
  // Two messages go to the same receiver, and only "second" is heard. The later call is answered
  // first here, which shows that answers are matched by name and not by order.
  for (const char* text : {"second", "again"}) Bridge::Send(receivers[1], "OnResult", text);
  Bridge::Send(receivers[0], "OnResult", "first");
  engine.Frame();
  EXPECT_THAT(heard, ElementsAre("second", "first"));
  EXPECT_TRUE(Scene::Get().Roots().empty());

  heard.clear();
  // The exception does not reach the caller. The row's "broken" is the answer, and the late
  // message to the fourth receiver finds nobody, so the list keeps one entry.
  shop.Call("break", {}, Hear());
  Bridge::Send(receivers[3], "OnResult", "late");
  engine.Frame();
  EXPECT_THAT(heard, ElementsAre("broken"));
}

// A row with AnswerBy passes a method name instead of a receiver. The answer goes to one shared
// object, which has to outlive each answer so that the next call can use it.
TEST_F(JavaClassTest, TheSharedObjectStays) {
  OutsideClass there("com.maker.Shop", {{"rename", [&](BridgeArguments given) {
                                           // Answers from inside the call, using the method name
                                           // that came as the second argument.
                                           Bridge::Send(OnStringResult::kShared, Text(given, 1), Text(given, 0));
                                           return BridgeValue();
                                         }}});
  for (const char* name : {"Ann", "Bob"}) {
    shop.Call("rename", {name}, Hear());
    // Delivers this name before the next call, so each call is answered in its own round.
    engine.Frame();
  }
  EXPECT_THAT(heard, ElementsAre("Ann", "Bob"));
  EXPECT_TRUE(Scene::Get().Find(OnStringResult::kShared));
}

TEST_F(JavaClassTest, TheFirstPublisherWaitsForItsStart) {
  std::vector<BridgeValue> got;
  OutsideClass there(std::string(QSDK::kSdkApi), {{"initAPIT", [](BridgeArguments) { return BridgeValue(); }},
                                                  {"isinstallQQ", [](BridgeArguments) { return true; }},
                                                  {"addPvpScoreT", [&](BridgeArguments given) {
                                                     got.assign(given.begin(), given.end());
                                                     return BridgeValue();
                                                   }}});
  // The last argument leaves the class closed, as a publisher is before it has started.
  JavaClass tess(QSDK::kSdkApi, QSDK::kTessRows, false);
  // Nothing reaches the Java side, because the class is still closed.
  tess.Call("addPvpScore", {true, 12, 3, 40});
  EXPECT_TRUE(got.empty());
  EXPECT_TRUE(tess.Ask<bool>("isInstallQQ"));
  tess.open = true;
  tess.Call("addPvpScore", {true, 12, 3, 40});
  // The numbers and the flag travel as texts, and the row adds the name of the method that hears
  // the result at the end.
  EXPECT_THAT(got, ElementsAre(BridgeValue("1"), BridgeValue("12"), BridgeValue("3"), BridgeValue("40"),
                               BridgeValue("OnAddPvpScoreResult")));
}

TEST(OptJson, NumbersAndTextsPassForEachOther) {
  Json json = ParseObject(R"({"a": 3, "b": "4", "c": 3.5, "d": null, "e": {"x": 1}, "f": 99999999999})");
  // Only a and b can be read as an int. The fraction, the null, the object, the number beyond the
  // range of int and the absent key g give the default 7.
  EXPECT_THAT((std::vector{optInt(json, "a"), optInt(json, "b"), optInt(json, "c", 7), optInt(json, "d", 7),
                           optInt(json, "e", 7), optInt(json, "f", 7), optInt(json, "g", 7)}),
              ElementsAre(3, 4, 7, 7, 7, 7, 7));
  // The same f fits into 64 bits, so the type asked for decides whether a number is accepted.
  EXPECT_EQ(optNumber<int64_t>(json, "f"), 99999999999);
  // Numbers turn into their digits and an object into its JSON text, while null counts as absent
  // and gives "-".
  EXPECT_EQ(optString(json, "a") + optString(json, "b") + optString(json, "e") + optString(json, "d", "-"),
            "34{\"x\":1}-");
  // Only an object counts at the top level; an array, an empty text and a broken text give a null
  // value.
  EXPECT_TRUE(ParseObject("[1]").IsNull() && ParseObject("").IsNull() && ParseObject("{").IsNull());
}

}  // namespace
