#include "engine/window.h"

using namespace engine;

TEST(Window, FramesCountAsEvenStepsUnlessTheyTookMuchLonger) {
  constexpr double kFrame = 1.0 / 60;
  const std::pair<double, double> cases[] = {{kFrame, kFrame}, {0.0162, kFrame}, {0.0199, kFrame}, {0.0205, 0.0205},
                                             {0.05, 0.05},     {3, 0.1},         {-1, 0}};
  for (auto [measured, counts] : cases) EXPECT_EQ(FrameDelta(measured), counts) << measured;
}
