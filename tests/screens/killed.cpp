// The phone ends the game wherever somebody who presses at random happens to be: in any window, event and kind of run.
#include <gtest/gtest.h>

#include "app/application_event.h"
#include "battle/battle_module_data.h"
#include "core/game_mode.h"
#include "player/random_player.h"
#include "save/local_save.h"
#include "screens/guide/guide_manager.h"
#include "tests/harness/game.h"
#include "tests/harness/phone.h"

namespace {

// Plays fifteen rounds on one phone: random presses, a kill, a new start and then a look at the
// save. What must survive is read just before the kill. Afterwards the keys paid for a run have to
// be back, and a player must find the way out of whatever is open.
TEST(Killed, AnywhereAndWhatWasPaidForARunIsThere) {
  constexpr int kRich = 500;
  Phone phone;
  LocalSave::SetLevel(10);
  LocalSave::mStage().MaxLevel = 25;
  LocalSave::mStage().CurrentStage = 2;
  LocalSave::Give({LocalSave::Coins(50'000), LocalSave::Diamonds(5000), LocalSave::Keys(kRich)});
  const char* wanted = std::getenv("TOLVANE_SEED");
  // The same seed gives the same choices again; without the variable it is 3.
  std::minstd_rand chance(wanted ? unsigned(std::atoi(wanted)) : 3);
  const std::vector<int> modes = TestPlayer::Modes();
  for (int round = 0; round < 15; ++round) {
    SCOPED_TRACE(round);
    GuideManager::Get().bBattleNeedGuide = false;
    {
      // This player lives in a block of its own and is gone before the phone is killed.
      RandomPlayer player(*phone.play, chance());
      player.strong = round % 2;
      if (round % 3 == 0) player.Disturb(modes[chance() % modes.size()]);
      player.Press(int(chance() % 2000));
      for (const std::string& fault : player.TakeFaults()) ADD_FAILURE() << fault;
    }
    phone.Pass(12);  // everything is on the disk
    const int keys = LocalSave::GetKey(), paid = LocalSave::mPaidRun().price.keys;
    const auto& run = LocalSave::Player::Get().run.record;
    // A hunt is not offered again, even when its battle was recorded.
    const bool goesOn = run && run->bHaveBattle && !LocalSave::mPaidRun().price.hunt;
    phone.Kill();
    GuideManager::Get().bBattleNeedGuide = false;
    ApplicationEvent::Instance()->check_app_start();
    EXPECT_EQ(Open(WindowID_CheckBattleIn), goesOn);
    // With 480 keys and 5 paid, 485 must be there.
    EXPECT_EQ(LocalSave::GetKey(), keys + paid);
    // The start has already paid it back, so a second time gives nothing.
    EXPECT_FALSE(LocalSave::mPaidRun().GiveBack());
    RandomPlayer player(*phone.play, chance());
    EXPECT_TRUE(player.Leave()) << "locked in";
    for (const std::string& fault : player.TakeFaults()) ADD_FAILURE() << fault;
  }
}

}  // namespace
