// Whatever changes reaches the disk by itself.
#include "core/game_time.h"
#include "save/cards.h"
#include "save/exchange.h"
#include "save/harvest.h"
#include "save/mail.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

// Uses the tables as they are played, since cards and harvests draw on their rows.
struct Marks : PlayerTest {
  Marks() : PlayerTest(Content()) { Start(); }
};

TEST_F(Marks, NoChangeStaysInMemory) {
  // Prepares two of the changes below: a harvest needs its card, and an exchange must be open
  // before it can be refused.
  AddCard(Card_GetHarvestID(), 1);
  AskForExchange();
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"a letter",
       [] {
         GameProtocol::CMailInfo letter;
         letter.m_nMailID = 7;
         Mail().AddMail(letter);
       }},
      {"the best score", [] { UserInfo_SetBestScore(5); }},
      {"an exchange that was refused", [] { EndExchange(false); }},
      {"another sign-in", [] { SetUserTemp("id", "name"), RefreshUserIDFromTemp(); }},
      {"where the next card comes from", [] { GetCardSucceed(); }},
      {"the server's count of cards", [] { DropCard_Init(3); }},
      {"a harvest", [this] {
         // Lets ten minutes go by, so that there is something to harvest.
         Wait(600);
         mHarvest().refresh_rewards();
       }}};
  for (auto& [name, change] : changes) {
    // Puts all earlier changes on disk first. Then only the change under test can be waiting, and
    // if it does not ask to be saved, the file stays old and the last check fails.
    ASSERT_TRUE(player->thread.Flush());
    auto now = [this] { return engine::WriteJson(engine::JsonFrom(player->data)); };
    const std::string before = now();
    change();
    // A change that altered nothing would pass the file check without proving anything.
    EXPECT_NE(now(), before) << name;
    ASSERT_TRUE(player->thread.Flush());
    EXPECT_EQ(utils.GetXmlFileString("localsave.txt"), now()) << name;
  }
}

}  // namespace
}  // namespace LocalSave
