// A match of two real clients over a small server of our own.
#include "core/run_doors.h"
#include "core/xrandom.h"
#include "modes/match/match_bar.h"
#include "save/user_info.h"
#include "tests/harness/open_match.h"
#include "tests/modes/runs.h"
#include "ui/notify_const.h"

namespace {

struct Match : Runs, OpenMatch {
  Match() { LocalSave::SetUserName("Ada"); }
  ~Match() {
    Part();
    play.Frames(3);
  }
  // The match has opened the window of the battle by itself.
  BattleMatchDefenceTime_ConditionCtrl& Play() {
    EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_Battle));
    EXPECT_TRUE(play.Until(200, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));
    Hero().m_EntityData->Modify_Invincible(true);
    return *GameNode::m_Root->GetBelow<BattleMatchDefenceTime_ConditionCtrl>();
  }
  void End() {
    WindowUI::CloseWindow(WindowID_GameOver);
    WindowUI::CloseWindow(WindowID_Battle);
    play.Frames(2);
  }
};

TEST_F(Match, TwoPlayersMeetAndTheBetterOneWins) {
  ASSERT_TRUE(Meet());
  EXPECT_EQ(heard, "10 4711;");
  EXPECT_EQ(Client().Started()->nickname, "99") << "who has no name is known by the number";
  EXPECT_EQ(State().GetMode(), GameMode::eMatchDefenceTime);
  EXPECT_EQ(State().GetSource(), BattleSource::eMatch);

  auto& bar = Play();
  EXPECT_EQ(bar.Text_Me_Name->GetText(), "Ada");
  EXPECT_EQ(bar.Text_Other_Name->GetText(), "99");
  EXPECT_FALSE(Rooms().IsDoorOpen());
  play.Frames(240);
  EXPECT_GT(Monsters(), 0) << "the first wave";
  KillAll();
  play.Frames(70);
  EXPECT_GT(Monsters(), 0) << "and the next at once";
  EXPECT_EQ(State().GetCurrentRoomID(), 2) << "with numbers of its own: all had those of the first";
  EXPECT_FALSE(Rooms().IsDoorOpen());

  State().AddGold(30.5f - State().GetGold());
  other.Send(MatchMessageType::eScoreUpdate, 10);
  other.Send(MatchMessageType::eDead);
  EXPECT_TRUE(Wait([&] { return bar.Text_Other_Score->GetText() == "10" && heard.ends_with("24 30;"); })) << heard;
  EXPECT_TRUE(Wait([&] { return bar.mInfoCtrl->Text_Content->GetText() == "has fallen"; }));
  EXPECT_NEAR(bar.Progress_Me->Width(), bar.Progress_BG->Width() * 0.75f, 0.1);

  GameLogic::SetPause(true);  // the clock of a match goes on
  EXPECT_TRUE(play.Until(91 * 60, [] { return WindowUI::IsWindowOpened(WindowID_GameOver); }));
  EXPECT_TRUE(State().Win());
  EXPECT_EQ(Client().State(), ConnectState::eClose);
  EXPECT_TRUE(Wait([&] { return heard.ends_with("11 0;13 0;"); })) << heard;
  End();
}

TEST_F(Match, WhoDiesComesBackAndTheClockGoesOn) {
  ASSERT_TRUE(Meet());
  auto& bar = Play();
  Hero().m_EntityData->Modify_Invincible(false);
  Hero().m_EntityData->mDeadRecover = 0;
  GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
  EXPECT_TRUE(Hero().GetIsDead());
  std::string before = bar.Text_Time->GetText();
  play.Frames(240);
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_NE(bar.Text_Time->GetText(), before);
  play.Frames(600);
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_FALSE(Hero().GetIsDead());
  EXPECT_TRUE(Wait([&] { return heard.find("22 0;23 0;") != heard.npos; })) << heard;

  // Left in the middle of it: nobody comes back.
  GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
  play.Frames(240);
  End();
  play.Frames(700);
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_TRUE(Wait([&] { return heard.ends_with("13 0;"); })) << "the other one is told";
}

// Anything may come from the other side.
TEST_F(Match, StrangersAndNonsenseChangeNothing) {
  ASSERT_TRUE(Meet());
  auto& bar = Play();
  int me = matches.players[matches.players[0].second.find("Ada") != std::string::npos ? 0 : 1].first;
  for (const char* text :
       {"", "{", "[]", "{\"msgtype\":70000}", "{\"msgtype\":\"24\",\"argint\":5}",
        "{\"userid\":\"7\",\"msgtype\":24,\"argint\":5}", "{\"userid\":\"99\",\"msgtype\":10,\"argint\":1}",
        "{\"userid\":\"99\",\"msgtype\":24,\"argint\":99999999999}"}) {
    matches.server.Tell(me, text);
  }
  matches.server.Tell(me, "{\"msgtype\":24,\"argint\":" + std::string(5000, ' ') + "6}");
  matches.server.Tell(me, "{\"userid\":\"99\",\"msgtype\":21,\"argint\":-5}");
  matches.server.Tell(me, "{\"userid\":\"99\",\"msgtype\":24,\"argint\":-8}");
  matches.server.Tell(me, "{\"userid\":\"99\",\"msgtype\":23}");
  EXPECT_TRUE(Wait([&] { return bar.mInfoCtrl->Text_Content->GetText() == "is back"; }));
  EXPECT_EQ(bar.Text_Other_Score->GetText(), "0");
  EXPECT_EQ(Client().Started()->argint, MatchServer::kSeed);
  EXPECT_TRUE(Client().IsConnected());
  End();
}

// The line may break, or the other one may say no more: the match goes on to its end.
TEST_F(Match, ThatIsLeftAloneEndsByItsClock) {
  for (const char* how : {"falls silent", "leaves", "the server is gone"}) {
    SCOPED_TRACE(how);
    heard.clear();
    matches.players.clear();
    ASSERT_TRUE(Meet());
    auto& bar = Play();
    State().AddGold(12.9f - State().GetGold());
    EXPECT_EQ(bar.Text_Me_Score->GetText(), "12");
    if (how[0] == 'l') other.Close();
    if (how[0] == 't') {
      matches.server.HangUp();
      EXPECT_TRUE(Wait([&] { return Client().State() == ConnectState::eClose; }));
    }
    EXPECT_TRUE(play.Until(91 * 60, [] { return WindowUI::IsWindowOpened(WindowID_GameOver); }));
    EXPECT_TRUE(State().Win());
    EXPECT_EQ(Client().State(), ConnectState::eClose);
    End();
    other.Close();
    WindowUI::ShowWindow(WindowID_Main);
    play.Frames(3);
  }
}

TEST_F(Match, MayBeQuitWithTheGame) {  // its banners were sought after they had gone
  ASSERT_TRUE(Meet());
  Play();
}

// Who has begun something else meanwhile is not torn out of it.
TEST_F(Match, AStartThatComesTooLateIsRefused) {
  Client().Connect();
  EXPECT_TRUE(Wait([&] { return Client().IsConnected(); }));
  WindowUI::GameBegin();
  Begin(GameMode::eLevel);
  EntityHero* hero = &Hero();
  other.Connect("wss://" + matches.server.Address() + "/matching");
  EXPECT_TRUE(Wait([&] { return heard.ends_with("13 0;"); })) << heard;
  EXPECT_EQ(Client().State(), ConnectState::eClose);
  EXPECT_EQ(State().GetMode(), GameMode::eLevel);
  EXPECT_EQ(&Hero(), hero);
  Leave();
}

// Scores, seeds and names that nobody has.
TEST_F(Match, ALiarWinsNothingButTheMatch) {
  matches.delay = 150;
  ASSERT_TRUE(Meet());
  auto& bar = Play();
  State().AddGold(2e9f);
  other.Send(MatchMessageType::eScoreUpdate, std::numeric_limits<int>::max());
  EXPECT_TRUE(Wait([&] { return bar.Text_Other_Score->GetText() == "2147483647"; }));
  EXPECT_TRUE(bar.Progress_Me->Width() > 0 && bar.Progress_Me->Width() < bar.Progress_BG->Width());
  std::string name = "a";
  for (int i = 0; i < 2000; ++i) name += "\xc3\xa4";
  auto message = ReadMatchMessage("{\"nickname\":\"" + name.substr(0, 4001) + "\",\"msgtype\":10}");
  ASSERT_TRUE(message);
  EXPECT_EQ(message->nickname, name.substr(0, 47)) << "whole letters";
  End();
}

}  // namespace
