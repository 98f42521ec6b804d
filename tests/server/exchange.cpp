// Gold for diamonds that the game server is asked about, from the press to the purse.
#include "save/purse.h"
#include "tests/server/phone.h"
#include "ui/window_ui.h"

namespace {

using test::GameServer, test::Phone;

// A press after a lost answer paid twice, and the server's sums took back what the menu had sold.
TEST(GoldExchange, IsPaidOnceHoweverOftenItIsAskedFor) {
  engine::Files folder{""};
  GameServer server;
  Phone phone{folder.Path("phone"), server.Settings()};
  phone.Start();
  phone.SignIn("ann");
  ASSERT_TRUE(phone.Until(20, [&] { return LocalSave::GetServerUserID() != 0 && !phone.Sends(); }));
  LocalSave::UserInfo_SetGold(70);
  LocalSave::UserInfo_SetDiamond(49);
  auto press = [&] {
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_GoldBuyActive));
    phone.Wait(0.5);
    EXPECT_TRUE(phone.game->Tap("GoldBuyActiveUIPanel/offset/Panel/Button_Buy"));
    phone.game->Tap("GoldBuyActiveUIPanel/offset/Panel/Button_Buy");
    ASSERT_TRUE(phone.Until(40, [&] { return !phone.Sends(); }));
    phone.Wait(2);  // coins fly
  };
  press();
  EXPECT_EQ(server.Types()[GameProtocol::MSG_REQ_DIAMOND_TO_COIN], 0) << "too few diamonds";

  LocalSave::UserInfo_SetDiamond(120);
  server.mood = GameServer::Refuses;
  press();
  EXPECT_EQ(LocalSave::GetDiamond(), 120);
  server.mood = GameServer::Forgets;
  press();
  EXPECT_EQ(LocalSave::GetDiamond(), 120) << "nobody has answered";
  EXPECT_EQ(server.Player("ann").bought.size(), 1u);
  phone.Quit();
  phone.Start();
  phone.Wait(1);
  server.mood = GameServer::Well;
  ASSERT_TRUE(phone.Until(60, [&] { return !phone.Sends(); }));
  press();
  EXPECT_EQ(server.Player("ann").bought.size(), 1u) << "the same exchange";
  EXPECT_EQ(LocalSave::GetDiamond(), 70);
  const uint32_t gold = server.Player("ann").gold;
  EXPECT_GT(gold, 0u);
  EXPECT_EQ(LocalSave::GetGold(), 70 + gold);
  EXPECT_FALSE(Open(WindowID_GoldBuyActive));
  press();
  EXPECT_EQ(server.Player("ann").bought.size(), 2u);
  EXPECT_EQ(LocalSave::GetDiamond(), 20);
  for (const std::string& fault : server.Faults()) ADD_FAILURE() << fault;
}

}  // namespace
