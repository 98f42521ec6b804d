/*
 * Checks that core::Undo takes back its entries last first when it goes out of scope, and that
 * core::Factory finds a maker by name, or by name and number joined.
 */
#include "core/undo.h"

#include <gtest/gtest.h>

#include "core/factory.h"

namespace {

struct Horn : engine::Live {
  engine::CallbackList<void()> onBlow;
  int blown = 0;
  void Blow() { ++blown; }
};

TEST(Undo, TakesBackTheLastFirstAndOnlyWhatStillLives) {
  auto horn = engine::MakeOwn<Horn>(), gone = engine::MakeOwn<Horn>();
  std::string order;
  {
    core::Undo undo;
    undo.Subscribe(*horn, horn->onBlow, {horn.get(), &Horn::Blow});
    undo.Add([&] { order += "a"; });
    // The first function runs at once, the second at the undoing if the object still lives. Here
    // it is gone by then, so no ")" appears.
    undo.While(
        *gone, [&] { order += "("; }, [&] { order += ")"; });
    // This entry is undone first. The c it adds meanwhile still runs before the older a, hence
    // "bca".
    undo.Add([&] { order += "b", undo.Add([&] { order += "c"; }), undo.End(); });
    horn->onBlow();
    gone.reset();
  }
  EXPECT_EQ(order, "(bca");
  horn->onBlow();
  EXPECT_EQ(horn->blown, 1);
}

TEST(Factory, MakesByNameOrById) {
  struct Loud : Horn {
    explicit Loud(int times) { blown = times; }
  };
  // Make("Horn", 12, 3) looks up "Horn12" and hands 3 to the constructor; an unknown key gives
  // null.
  const core::Factory<Horn, int> horns{{"Horn12", core::New<Loud>}, {"Loud", core::New<Loud>}};
  ASSERT_TRUE(horns.Make("Horn", 12, 3));
  EXPECT_EQ(horns.Make("Loud", 4)->blown, 4);
  EXPECT_FALSE(horns.Make("Horn", 13, 3));
}

}  // namespace
