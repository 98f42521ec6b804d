// tools/presses does the same for hours.
#include "engine/device.h"
#include "player/random_player.h"
#include "save/purse.h"
#include "save/stage.h"
#include "screens/guide/guide_manager.h"
#include "tests/harness/game.h"

namespace {

TEST(RandomPresses, LockNobodyInAndLoseNothing) {
  for (unsigned seed : {1u, 2u, 3u}) {
    Driver play({PACKED_CONTENT, {}, false, 720, 1280});
    play.Frames(150);
    LocalSave::mStage().MaxLevel = 45;
    GuideManager::Get().leads = seed == 1;  // under the hand of the first lessons
    if (seed == 1) LocalSave::Give({LocalSave::Thing(1020101, 1), LocalSave::Coins(5000)});
    RandomPlayer player(play, seed);
    player.strong = seed == 2;
    player.unlucky = seed == 3;
    player.Press(60 * 60 * 5);
    player.Leave();
    for (const std::string& fault : player.TakeFaults()) ADD_FAILURE() << "seed " << seed << ": " << fault;
  }
}

// Somebody who knows how to play comes to rooms where nobody presses at random otherwise.
TEST(RandomPresses, StopNoGoodPlayer) {
  const char* wanted = std::getenv("TOLVANE_SEED");
  const unsigned seed = wanted ? unsigned(std::atoi(wanted)) : 4;
  Driver play({PACKED_CONTENT, {}, false, 720, 1280});
  play.Frames(150);
  LocalSave::mStage().CurrentStage = 6;
  RandomPlayer player(play, seed);
  player.strong = player.unlucky = true;
  auto modes = TestPlayer::Modes();
  for (unsigned i = 0; i < 5 && !engine::Device::Get().QuitAsked(); ++i) {
    player.Disturb(modes[(7 * i + seed) % modes.size()]);
    player.Press(60 * 20);
  }
  for (const std::string& fault : player.TakeFaults()) ADD_FAILURE() << "seed " << seed << ": " << fault;
}

}  // namespace
