// Letters of the game server, from its list to the player's purse.
#include "app/application_event.h"
#include "engine/scene.h"
#include "save/mail.h"
#include "save/user_info.h"
#include "screens/mail/letter.h"
#include "tests/server/phone.h"
#include "ui/window_ui.h"

namespace {

using GameProtocol::CMailInfo;

// Follows two letters from a server account into the game: one with gifts, opened from the list,
// and one whose type makes it open by itself after a start. Letter fills in what both share, and
// the test adds coins and diamonds to the first alone. The list must have arrived before the phone
// restarts, and the letter that popped up is closed before the list is opened.
CMailInfo Letter(uint32_t id, uint16_t type, const char* title) {
  CMailInfo mail;
  mail.m_nMailID = id;
  mail.m_nMailType = type;
  mail.m_strTitle = title;
  mail.m_strContent = "Hello.";
  mail.m_i64PubTime = 1'615'000'000;
  return mail;
}

TEST(Letters, OneBringsGiftsAndOneOpensByItself) {
  test::GameServer server;
  engine::Files files{""};
  test::Phone phone(files.Path(""), server.Settings());
  phone.Start();
  phone.SignIn("ann");
  phone.Wait(2);
  CMailInfo gifts = Letter(1, CMailInfo::EReimburseMailType, "Sorry about the gate");
  gifts.m_nCoins = 1000, gifts.m_nDiamond = 40;
  server.Change("ann", [&](test::GameServer::Account& account) {
    account.mails = {gifts, Letter(2, CMailInfo::eForcePopType, "A new chapter opens")};
  });
  LocalSave::Mail().SendMail();
  ASSERT_TRUE(phone.Until(20, [] { return LocalSave::Mail().list.size() == 2; }));

  // Quitting destroys the running game, and the new one starts on the same folder, so the letter
  // has to show up without another SendMail from the test.
  phone.Quit();
  phone.Start();
  phone.Wait(1);
  ASSERT_TRUE(ApplicationEvent::Instance()->check_app_start());
  phone.Wait(1);
  auto title = [] { return engine::Scene::Get().FindComponent<MailInfoUICtrl>()->Text_TitleTitle->GetText(); };
  EXPECT_EQ(title(), "A new chapter opens");
  EXPECT_FALSE(phone.game->Tap("Button_Get"));
  EXPECT_TRUE(phone.game->Tap("MailInfoUIPanel/offset/Panel/Button_Close"));
  phone.Wait(1);
  EXPECT_FALSE(Open(WindowID_MailInfo));

  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Mail));
  phone.Wait(1);
  const int64_t gold = LocalSave::GetGold(), diamonds = LocalSave::GetDiamond();
  EXPECT_TRUE(phone.game->Tap("Item_(0)/Button_Open"));
  phone.Wait(1);
  EXPECT_EQ(title(), "Sorry about the gate");
  EXPECT_TRUE(phone.game->Tap("Button_Get"));
  // Whether this second press hits anything does not matter; the purse must still gain 1000 and
  // 40, not 2000 and 80.
  phone.game->Tap("Button_Get");
  phone.Wait(4);
  EXPECT_EQ(LocalSave::GetGold(), gold + 1000);
  EXPECT_EQ(LocalSave::GetDiamond(), diamonds + 40);
  EXPECT_FALSE(Open(WindowID_MailInfo));
  EXPECT_EQ(LocalSave::Mail().GetRedCount(), 0);
}

}  // namespace
