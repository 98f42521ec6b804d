/*
 * Checks how handles behave when their target ends, and how callback lists and callbacks cope with
 * being changed while they run.
 */
#include "engine/live.h"

#include "engine/callback.h"

namespace engine {
namespace {

struct Thing : Live {
  int value = 7;
  int calls = 0;
  void Count(int by) { calls += by; }
};

TEST(Live, HandlesEndWithTheirTargetAndKeepStillReads) {
  Own<Thing> thing = MakeOwn<Thing>();
  Ref<Thing> ref = thing.get();
  Lease<Thing> lease = thing.get();
  Keep<Thing> keep = thing.get();
  EXPECT_TRUE(ref && lease);

  // Ending the leases empties a Lease but leaves the target alive and a Ref to it full.
  thing->EndLeases();
  EXPECT_TRUE(ref);
  EXPECT_FALSE(lease);

  thing.reset();
  EXPECT_FALSE(ref);
  ASSERT_TRUE(keep);
  EXPECT_FALSE(keep->Alive());
  EXPECT_EQ(keep->value, 7);

  Own<Thing> next = MakeOwn<Thing>();  // takes the same slot
  EXPECT_FALSE(ref);
}

TEST(CallbackList, RunsOverASnapshotAndSkipsEndedTargets) {
  CallbackList<void(int)> list;
  Own<Thing> a = MakeOwn<Thing>(), b = MakeOwn<Thing>();
  list.Add({a.get(), &Thing::Count});
  // The first round calls a, this function, a again, and skips b, which is gone by then: 2 calls.
  // Of four entries one is removed, so the next round calls a once more, which makes 3.
  list.Add([&](int) {
    list.Remove({a.get(), &Thing::Count});
    b.reset();
  });
  list.Add({a.get(), &Thing::Count});
  list.Add({b.get(), &Thing::Count});
  list(1);
  EXPECT_EQ(a->calls, 2) << "removed during the round: still called in it";
  EXPECT_EQ(list.Size(), 3u) << "one removal takes off one entry";
  list(1);
  EXPECT_EQ(a->calls, 3);
}

// A cell whose click refreshes its list, a question whose answer asks the next one.
TEST(CallbackList, OneThatReplacesItselfRunsToItsEnd) {
  Callback<void()> callback;
  std::string told, words = "it has gone on with what it holds";
  // words is captured by copy and so lives inside the function that the next line replaces. It is
  // read after that, so the running function must last until it returns.
  callback = [&, words] {
    callback = [&] { told += ", then the next"; };
    told += words;
  };
  callback();
  callback();
  EXPECT_EQ(told, words + ", then the next");
}

}  // namespace
}  // namespace engine
