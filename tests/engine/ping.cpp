/*
 * Pings the machine itself and an address that cannot exist, waiting for the answer in short
 * sleeps.
 */
#include "engine/ping.h"

#include <chrono>
#include <thread>

namespace engine {
namespace {

TEST(Ping, AMachineAnswersAndANonsenseAddressDoesNot) {
  Ping ping("127.0.0.1"), nonsense("256.1.1.1");
  // Until an answer is there, the time reads -1.
  EXPECT_EQ(ping.Milliseconds(), -1);
  for (int i = 0; i < 5000 && !ping.Done(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_TRUE(ping.Done());
  EXPECT_GE(ping.Milliseconds(), 0);
  EXPECT_LT(ping.Milliseconds(), 1000);
  EXPECT_FALSE(nonsense.Done());
}

}  // namespace
}  // namespace engine
