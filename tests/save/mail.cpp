/*
 * Tests the letters and the small counters that are saved with them. Each test begins with a
 * started player and a server that only writes down the questions, so the test itself decides when
 * an answer comes and what it says. Time passes only through Wait, which also runs the queue that
 * the asking depends on. Where a restart follows, the state must have reached the disk.
 */
#include "save/mail.h"

#include "core/ask.h"
#include "tables/config.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

using GameProtocol::CMailInfo;

struct MailTest : PlayerTest {
  struct : core::Answers<MailServer> {
    std::vector<std::pair<uint32_t, std::function<void(const Answer&)>>> asked;
    // Keeps the callback as well, so a test can answer late, or a second time.
    void AskForMails(uint32_t last, std::function<void(const Answer&)> done) override {
      asked.emplace_back(last, std::move(done));
    }
  } server;

  MailTest() { Start(); }
  static CMailInfo Make(uint32_t id, uint64_t time, uint16_t type = 1, uint16_t coins = 0) {
    CMailInfo mail;
    mail.m_nMailID = id;
    mail.m_i64PubTime = time;
    mail.m_nMailType = type;
    mail.m_nCoins = coins;
    return mail;
  }
  std::vector<uint32_t> Order() {
    std::vector<uint32_t> ids;
    for (auto& mail : Mail().list) ids.push_back(mail.m_nMailID);
    return ids;
  }
};

TEST_F(MailTest, WhatWantsAttentionComesFirstThenTheNewest) {
  // Letter 2 is added twice, but the list keeps one entry for it.
  for (auto& mail : {Make(1, 10), Make(2, 30), Make(3, 20, 2, 5), Make(2, 99)}) Mail().AddMail(mail);
  EXPECT_EQ(Order(), (std::vector<uint32_t>{2, 3, 1}));
  Mail().MailReaded(2);
  Mail().MailReaded(3);  // its coins are still to be taken
  // Letter 3 still has coins and letter 1 is unread, so both stand before letter 2 although it is
  // the newest.
  EXPECT_EQ(Order(), (std::vector<uint32_t>{3, 1, 2}));
  EXPECT_EQ(Mail().GetRedCount(), 2);
  Mail().MailGot(3);
  EXPECT_EQ(Order(), (std::vector<uint32_t>{1, 2, 3}));
  Restart();
  EXPECT_EQ(Order(), (std::vector<uint32_t>{1, 2, 3}));
  EXPECT_TRUE(Mail().Find(3)->IsGot);
}

TEST_F(MailTest, AsksEveryTenMinutesAndSoonerAfterAFailure) {
  // One second short of the ten minutes, nothing may be asked yet.
  Wait(599);
  EXPECT_TRUE(server.asked.empty());
  Wait(1);
  ASSERT_EQ(server.asked.size(), 1u);
  server.asked[0].second({{{Make(7, 1)}}, 0});
  EXPECT_EQ(Mail().mLastMailID, 7u);
  EXPECT_EQ(screens.told.back(), "MainUI_MailUpdate");

  Wait(600);
  ASSERT_EQ(server.asked.size(), 2u);
  EXPECT_EQ(server.asked[1].first, 7u);
  // The number beside the letters is the result. 0 is success and 5 a failure, which is followed
  // by a new question after 30 seconds; 2 counts as an answer, so the full wait applies.
  server.asked[1].second({{}, 5});
  Wait(30);
  ASSERT_EQ(server.asked.size(), 3u);
  server.asked[2].second({{}, 2});  // nothing new
  Wait(500);
  EXPECT_EQ(server.asked.size(), 3u);
  // The player is gone when this callback runs, so it must not touch the mail it was made for.
  player.reset();
  server.asked[2].second({{{Make(8, 1)}}, 0});  // too late to matter
}

TEST_F(MailTest, OpensTheFirstUnreadPopUp) {
  struct : core::Answers<MailWindow> {
    uint32_t opened = 0;
    void Open(const CMailInfo& mail) override { opened = mail.m_nMailID; }
  } window;
  EXPECT_FALSE(Mail().CheckMainPop());
  Mail().AddMail(Make(1, 1));
  // Only letters of this type open by themselves, and only until they are read.
  Mail().AddMail(Make(2, 2, CMailInfo::eForcePopType));
  EXPECT_TRUE(Mail().CheckMainPop());
  EXPECT_EQ(window.opened, 2u);
  Mail().MailReaded(2);
  EXPECT_FALSE(Mail().CheckMainPop());
}

TEST_F(MailTest, ExtraCountsFirstVisitsOfOneChapterAndPacketIds) {
  auto& extra = SaveExtra();
  EXPECT_EQ(extra.GetLayerCount(1, 3), 0);
  extra.AddLayerCount(1, 3);
  extra.AddLayerCount(1, 3);
  EXPECT_EQ(extra.GetLayerCount(1, 3), 1);
  // The first number is 1. InitTransID only raises the counter: 10 is taken and 5 ignored, so the
  // next one is 11.
  EXPECT_EQ(extra.GetTransID(), 1u);
  extra.InitTransID(10);
  extra.InitTransID(5);
  Restart();
  EXPECT_EQ(SaveExtra().GetTransID(), 11u);
  EXPECT_EQ(SaveExtra().GetLayerCount(1, 3), 1);
  // Asking about chapter 2 drops the counts of chapter 1, so the order of these checks matters.
  EXPECT_EQ(SaveExtra().GetLayerCount(2, 3), 0) << "another chapter begins anew";
  EXPECT_EQ(SaveExtra().GetLayerCount(1, 3), 0);
}

TEST_F(MailTest, EquipmentDropsOnceThePlayerIsReadyForIt) {
  // The last number of each row is a limit. Three layers are enough for the first two questions
  // but not for Get_EquipExp_Drop.
  Fill<TableTool::Config_config>(tables.Config_config(), {{{}, 120, "", 3}, {{}, 3001, "", 2}, {{}, 3002, "", 4}});
  auto& extra = SaveExtra();
  EXPECT_FALSE(extra.Get_Equip_Drop());
  EXPECT_FALSE(GetEquipGuide_mustdrop());
  for (int i = 0; i < 3; ++i) extra.AddEquipAllLayer();
  EXPECT_TRUE(extra.Get_Equip_Drop());
  EXPECT_TRUE(GetEquipGuide_mustdrop());
  EXPECT_FALSE(extra.Get_EquipExp_Drop());

  EXPECT_EQ(extra.guidebattleProcess, 0);
  for (int rooms : {4, 12}) {  // a lost tutorial, and more than it has
    // Sets the rooms behind the back of the tutorial, as an old save would have them; the next
    // start must work out the progress. Four rooms leave it at 0, twelve make it 2.
    Data().mStage.MaxLevel = rooms;
    Restart();
    EXPECT_EQ(SaveExtra().guidebattleProcess, rooms == 12 ? 2 : 0);
  }
}

}  // namespace
}  // namespace LocalSave
