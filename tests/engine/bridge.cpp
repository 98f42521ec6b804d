/*
 * Checks the traffic between the game and classes outside it, in both directions. Ask and Call
 * reach the newest OutsideClass registered under a class name; a BridgeObject given as an argument
 * lets that class call back; Send queues a text for a named object, which the next frame delivers.
 */
#include "engine/bridge.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/engine.h"
#include "engine/scene.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr const char* kClass = "com.maker.Shop";

// A game object that the other side sends its answers to.
class Counter : public Component {
 public:
  // Shared by all Counters, so that one list shows the order across components. It outlives a test
  // and has to be cleared first.
  static inline std::vector<std::string> heard;
  void OnResult(const std::string& text) { heard.push_back(std::string(Name()) + " " + text); }
  void Fields(engine::Fields& f) { f.Method("OnResult", &Counter::OnResult); }
};

TEST(Bridge, TheNewestClassAnswersAndCallersHaveDefaults) {
  Engine engine{{}};
  Bridge& bridge = Bridge::Get();
  EXPECT_EQ(bridge.Ask(kClass, "price", {"bread", 3}, 7), 7) << "nobody is there";
  // An int 3 gives 6. A float 3 does not match the int default, so ArgumentAt returns 0 and the
  // answer is 0, not the caller's 7, because the method did answer.
  OutsideClass shop(kClass, {{"price", [](BridgeArguments given) { return ArgumentAt(given, 1, 0) * 2; }},
                             {"name", [](BridgeArguments) { return std::string("corner"); }}});
  EXPECT_EQ(bridge.Ask(kClass, "price", {"bread", 3}, 7), 6);
  EXPECT_EQ(bridge.Ask(kClass, "price", {"bread", 3.f}, 7), 0) << "a number of another type is not taken for one";
  EXPECT_EQ(bridge.Ask(kClass, "name", {}, 7), 7) << "nor is an answer";
  EXPECT_EQ(bridge.Ask(kClass, "owner", {}, std::string("?")), "?");
  {
    // Registered only for this block; when it is destroyed, the older class answers again.
    OutsideClass other(kClass, {{"price", [](BridgeArguments) { return 1; }}});
    EXPECT_EQ(bridge.Ask(kClass, "price", {"bread", 3}, 7), 1);
  }
  EXPECT_EQ(bridge.Ask(kClass, "price", {"bread", 3}, 7), 6);
}

TEST(Bridge, TheOtherSideMayAskTheGame) {
  Engine engine{{}};
  std::shared_ptr<const BridgeObject> kept;
  OutsideClass shop(kClass, {{"start", [&](BridgeArguments given) {
                                // The shared pointer keeps the object alive after the call has
                                // ended, so it can be asked later.
                                kept = ArgumentAt(given, 0, kept);
                                return BridgeValue();
                              }}});
  BridgeObject player{{{"getUserData", [](BridgeArguments) { return std::string("{}"); }}}};
  Bridge::Get().Call(kClass, "start", {std::make_shared<const BridgeObject>(player)});
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->Call("getUserData"), BridgeValue("{}"));
  // A method the object does not have gives an empty value.
  EXPECT_EQ(kept->Call("getPassword"), BridgeValue());
}

TEST(Bridge, MessagesArriveInTheNextFrameAtEveryComponentThatOffersTheMethod) {
  Engine engine{{}};
  Counter::heard.clear();
  Object& first = Object::Make("Link");
  first.Add<Counter>();
  first.Add<Counter>();
  // Three Counters are added under this name, yet each message is heard twice. That matches the
  // two on the first object: a message goes to one object, but to all its fitting components.
  Object::Make("Link").Add<Counter>();
  Bridge::Send("Link", "OnResult", "a");
  EXPECT_THAT(Counter::heard, ElementsAre()) << "never inside the call";
  // Joined before the frame runs, so b is certainly queued, and after a.
  std::thread([] { Bridge::Send("Link", "OnResult", "b"); }).join();
  // Messages without a taker are dropped and do not hold up the others.
  Bridge::Send("Link", "OnNothing", "c");
  Bridge::Send("Nobody", "OnResult", "d");
  engine.Frame();
  EXPECT_THAT(Counter::heard, ElementsAre("Link a", "Link a", "Link b", "Link b"));
}

}  // namespace
