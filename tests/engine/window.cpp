/*
 * Checks how a measured frame time becomes a step, and that reading events blocks while the window
 * is minimised. The second test needs another thread, because the one that reads the events stands
 * still until a new one arrives.
 */
#include "engine/window.h"

#include <SDL2/SDL.h>

#include <thread>

#include "engine/device.h"
#include "engine/engine.h"

using namespace engine;

TEST(Window, FramesCountAsEvenStepsUnlessTheyTookMuchLonger) {
  constexpr double kFrame = 1.0 / 60;
  // Measured seconds and what they count as: 0.0199 is still an even step, 0.0205 stands for
  // itself, 3 is cut to 0.1 and a negative time becomes 0.
  const std::pair<double, double> cases[] = {{kFrame, kFrame}, {0.0162, kFrame}, {0.0199, kFrame}, {0.0205, 0.0205},
                                             {0.05, 0.05},     {3, 0.1},         {-1, 0}};
  for (auto [measured, counts] : cases) EXPECT_EQ(FrameDelta(measured), counts) << measured;
}

// A hero died behind a minimised window.
TEST(Window, StandsStillUntilItIsSeenAgainOrShallEnd) {
  Engine engine({});
  engine.Frame();
  Window window;
  auto tell = [](uint32_t type, uint8_t what = 0) {
    SDL_Event event{};
    event.type = type;
    event.window.event = what;
    SDL_PushEvent(&event);
  };
  for (auto [type, what] : {std::pair(SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED),
                            {SDL_WINDOWEVENT, SDL_WINDOWEVENT_MAXIMIZED},
                            {SDL_QUIT, SDL_WINDOWEVENT_NONE}}) {
    std::atomic<bool> came = false;
    tell(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED);
    std::thread player([&, type = type, what = what] {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      came = true;
      tell(type, uint8_t(what));
    });
    window.ReadEvents();
    EXPECT_TRUE(came) << what;
    // Quitting ends the wait without showing the window, so the device stays paused.
    EXPECT_EQ(Device::Get().Paused(), type == SDL_QUIT);
    player.join();
  }
  EXPECT_TRUE(Device::Get().QuitAsked());
}
