// A match of two real clients over a small server of our own.
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "core/xrandom.h"
#include "engine/device.h"
#include "modes/match/match_bar.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/match/challenge_window.h"
#include "screens/match/match_result.h"
#include "tests/harness/open_match.h"
#include "tests/modes/runs.h"

namespace {

// Plays matches between the game under test, called Ada, and a second client that the tests steer
// by hand. Meet brings the two together, Play waits until the battle runs and returns its bar,
// Result waits for the final window and reads it, and End closes both windows. What the other
// client receives is collected in `heard` as "type argument;", so tests look for the text at its
// end. Wait is used for what comes over the network, play.Until for what takes frames of game
// time.
struct Match : Runs, OpenMatch {
  Match() { LocalSave::SetUserName("Ada"); }
  ~Match() {
    // This body runs before the destructors of the bases, so `play` can still run the frames in
    // which the game deals with the parting.
    Part();
    play.Frames(3);
  }
  // The match has opened the window of the battle by itself.
  BattleMatchDefenceTime_ConditionCtrl& Play() {
    EXPECT_TRUE(Open(WindowID_Battle));
    EXPECT_TRUE(play.Until(200, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));
    // Keeps the monsters from deciding a test by chance. A test about dying has to take it back.
    Hero().m_EntityData->Modify_Invincible(true);
    return *GameNode::m_Root->GetBelow<BattleMatchDefenceTime_ConditionCtrl>();
  }
  // The result, as it is read: "You won! 30:10".
  std::string Result() {
    // 94 seconds at sixty frames each, a little longer than a whole match, whose clock starts
    // below 01:30. Without a window there is no panel to read, and "none" fails the comparison in
    // the caller.
    if (!play.Until(94 * 60, [] { return Open(WindowID_GameOver); })) return "none";
    auto& panel = *GameNode::m_Root->GetBelow<GameOverMatchDefenceTimeCtrl>();
    return panel.Text_Result->GetText() + " " + panel.Text_Me_Score->GetText() + ":" +
           panel.Text_Other_Score->GetText();
  }
  // Needed after a finished match, too: a battle window left open would let the next Play believe
  // that its battle had already begun.
  void End() {
    WindowUI::CloseWindow(WindowID_GameOver);
    WindowUI::CloseWindow(WindowID_Battle);
    play.Frames(2);
  }
};

TEST_F(Match, TwoPlayersMeetAndTheBetterOneWins) {
  ASSERT_TRUE(Meet());
  // The other client has heard one message so far, the start of the match: type 10 with the
  // argument 4711.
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

  // AddGold takes a difference, so the present gold is subtracted to arrive at 30.5. The score
  // that is sent is whole: 30.
  State().AddGold(30.5f - State().GetGold());
  other.Send(MatchMessageType::eScoreUpdate, 10);
  other.Send(MatchMessageType::eDead);
  EXPECT_TRUE(Wait([&] { return bar.Text_Other_Score->GetText() == "10" && heard.ends_with("24 30;"); })) << heard;
  EXPECT_TRUE(Wait([&] { return bar.mInfoCtrl->Text_Content->GetText() == "99 has fallen"; }));
  // The bar shows a share of both scores: 30 / (30 + 10) = 0.75.
  EXPECT_NEAR(bar.Progress_Me->Width(), bar.Progress_BG->Width() * 0.75f, 0.1);

  ASSERT_TRUE(play.Tap("Button_Pause"));  // the clock of a match goes on
  play.Frames(30);
  // Puts the question whether to leave on top of the pause, so two windows are in the way when the
  // time runs out.
  ASSERT_TRUE(play.Tap("Button_Home"));
  EXPECT_TRUE(play.Until(91 * 60, [&] { return !Open(WindowID_Pause); })) << "it hid the result";
  EXPECT_FALSE(Open(WindowID_PopWindow)) << "neither does the question whether to leave";
  EXPECT_TRUE(GameLogic::Paused());
  play.Frames(20);
  // The tap itself may fail, as the button need not be within reach any more. What counts is that
  // no pause opens.
  play.Tap("Button_Pause");
  EXPECT_FALSE(Open(WindowID_Pause)) << "the fight went on when it was closed";
  EXPECT_FALSE(Open(WindowID_GameOver)) << "the other one may still gain";
  // The score is read before more gold is added. The other side then reports the same number, so a
  // draw proves that the late 100 did not count.
  std::string score = bar.Text_Me_Score->GetText();
  State().AddGold(100);
  other.Send(MatchMessageType::eScoreUpdate, std::stoi(score));
  other.Send(MatchMessageType::eGameEnd);
  // A player who leaves in the middle gives the victory away. After eGameEnd the same message must
  // not turn the draw into one.
  other.Send(MatchMessageType::eUserLeave);
  EXPECT_TRUE(Wait([&] { return heard.ends_with("11 0;13 0;"); })) << heard;
  EXPECT_EQ(Result(), "A draw " + score + ":" + score);
  EXPECT_FALSE(State().Win());
  EXPECT_EQ(Client().State(), ConnectState::eClose);
  End();
}

// They were not counted yet, and nobody came after them.
TEST_F(Match, AWaveThatFallsAsItComesIsFollowedByTheNext) {
  ASSERT_TRUE(Meet());
  Play();
  for (int wave = 1; wave <= 3; ++wave) {
    // Until stops at the first frame that has a monster, so Kill strikes while the wave is still
    // arriving.
    ASSERT_TRUE(play.Until(240, [] { return Monsters() > 0; })) << wave;
    Kill();
    EXPECT_EQ(Monsters(), 0);
  }
  End();
}

TEST_F(Match, WhoDiesComesBackAndTheClockGoesOn) {
  ASSERT_TRUE(Meet());
  auto& bar = Play();
  // Play made the hero invincible, and the hit below is meant to kill.
  Hero().m_EntityData->Modify_Invincible(false);
  Hero().m_EntityData->mDeadRecover = 0;
  GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
  EXPECT_TRUE(Hero().GetIsDead());
  std::string before = bar.Text_Time->GetText();
  play.Frames(240);
  EXPECT_TRUE(play.Tap("Button_Pause"));
  EXPECT_TRUE(Open(WindowID_Pause)) << "who is dead may leave, too";
  WindowUI::CloseWindow(WindowID_Pause);
  EXPECT_TRUE(GameLogic::Paused()) << "the monsters went on around a dead hero";
  // The clock of the match moves although the game itself is paused.
  EXPECT_NE(bar.Text_Time->GetText(), before);
  play.Frames(600);
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_FALSE(Hero().GetIsDead());
  // Type 23 is what makes the receiving side show "is back". It is searched for anywhere in the
  // text, since scores may follow it.
  EXPECT_TRUE(Wait([&] { return heard.find("22 0;23 0;") != heard.npos; })) << heard;

  // Left in the middle of it: nobody comes back.
  GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
  play.Frames(240);
  End();
  // With the 240 frames before, this is longer than the return took above (240 + 600), so a return
  // still pending after End would show itself.
  play.Frames(700);
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_TRUE(Wait([&] { return heard.ends_with("13 0;"); })) << "the other one is told";
}

// Anything may come from the other side.
TEST_F(Match, StrangersAndNonsenseChangeNothing) {
  ASSERT_TRUE(Meet());
  auto& bar = Play();
  int me = matches.Connection("Ada");
  // Empty, cut off, not an object, a number where none fits, a stranger's userid, and a second
  // start that must not replace the first one's argument.
  for (const char* text :
       {"", "{", "[]", "{\"msgtype\":70000}", "{\"msgtype\":\"24\",\"argint\":5}",
        "{\"userid\":\"7\",\"msgtype\":24,\"argint\":5}", "{\"userid\":\"99\",\"msgtype\":10,\"argint\":1}",
        "{\"userid\":\"99\",\"msgtype\":24,\"argint\":99999999999}"}) {
    matches.server.Tell(me, text);
  }
  // Well formed, but more than 5000 characters long. The score of 6 must not appear.
  matches.server.Tell(me, "{\"msgtype\":24,\"argint\":" + std::string(5000, ' ') + "6}");
  matches.server.Tell(me, "{\"userid\":\"99\",\"msgtype\":21,\"argint\":-5}");
  matches.server.Tell(me, "{\"userid\":\"99\",\"msgtype\":24,\"argint\":-8}");
  // The one message here that has a visible effect. It is sent last, so once "99 is back" can be
  // read, the others have been dealt with and the checks below mean something.
  matches.server.Tell(me, "{\"userid\":\"99\",\"msgtype\":23}");
  EXPECT_TRUE(Wait([&] { return bar.mInfoCtrl->Text_Content->GetText() == "99 is back"; }));
  EXPECT_EQ(bar.Text_Other_Score->GetText(), "0");
  EXPECT_EQ(Client().Started()->argint, MatchServer::kSeed);
  EXPECT_TRUE(Client().IsConnected());
  End();
}

TEST_F(Match, WhoIsLeftAloneIsTold) {
  struct Case {
    const char* how;
    std::function<void()> happens;
    const char* result;
    int frames;  // within which it is told
  } cases[] = {{"leaves", [&] { other.Close(); }, "You won! 12:40", 60},
               {"the server is gone", [&] { matches.server.HangUp(); }, "Connection lost 12:40", 60},
               {"falls silent", [] {}, "You lost ", 94 * 60}};
  // The matches follow one another in the same fixture, so the end of the loop has to restore what
  // Meet needs.
  for (auto& [how, happens, result, frames] : cases) {
    SCOPED_TRACE(how);
    ASSERT_TRUE(Meet());
    auto& bar = Play();
    // The seconds are already running, so anything from 01:20 to 01:29 will do.
    EXPECT_EQ(bar.Text_Time->GetText().substr(0, 4), "01:2");
    State().AddGold(12.9f - State().GetGold());
    // Scores are cut, not rounded: 12.9 is shown as 12.
    EXPECT_EQ(bar.Text_Me_Score->GetText(), "12");
    other.Send(MatchMessageType::eScoreUpdate, 40);
    EXPECT_TRUE(Wait([&] { return bar.Text_Other_Score->GetText() == "40"; }));
    happens();
    // Silence brings no message to wait for, so that case, known by its "f", passes at once and
    // spends its time in the frames below.
    Wait([&] { return how[0] == 'f' || Open(WindowID_GameOver); });
    EXPECT_TRUE(play.Until(frames, [] { return Open(WindowID_GameOver); }));
    EXPECT_TRUE(Result().starts_with(result)) << Result();
    // The fifth character tells a victory: 'w' in "You won!", but 'l' in "You lost" and 'e' in
    // "Connection lost".
    EXPECT_EQ(State().Win(), result[4] == 'w');
    EXPECT_EQ(Client().State(), ConnectState::eClose);
    End();
    other.Close();
    WindowUI::ShowWindow(WindowID_Main);
    play.Frames(3);
  }
}

// Each message was read and shown: a hundred thousand of them held a frame for two seconds.
TEST_F(Match, AFloodIsReadByItsEnd) {
  ASSERT_TRUE(Meet());
  int connection = matches.Connection("\"99\"");
  constexpr int kCount = 20000;
  for (int i = 1; i <= kCount; ++i) {
    matches.server.Tell(connection, "{\"msgtype\":24,\"argint\":" + std::to_string(i) + "}");
  }
  // Drops what was heard before, so that the count below covers the flood alone.
  heard.clear();
  EXPECT_TRUE(Wait([&] { return heard.ends_with(" " + std::to_string(kCount) + ";"); })) << heard;
  // Fewer than 2000 of the 20000 may get through, yet the last one must be among them, because it
  // holds the score that is valid.
  EXPECT_LT(std::count(heard.begin(), heard.end(), ';'), kCount / 10);
  End();
}

// Whoever was found by a phone in a pocket played against nobody.
TEST_F(Match, ASearchEndsWithTheWindowThePocketOrTheLine) {
  LocalSave::SetLevel(10);
  WindowUI::ShowWindow(WindowID_Main);
  auto search = [&] {
    WindowUI::ShowWindow(WindowID_Challenge);
    play.Frames(20);
    EXPECT_TRUE(play.Tap("Button_Match"));
    return GameNode::m_Root->GetBelow<MatchDefenceTimeUICtrl>();
  };
  auto* button = search();
  EXPECT_TRUE(Wait([&] { return Client().IsConnected(); }));
  // Away and back in one moment: the first call has to end the search, and the second must not
  // take it up again.
  engine::Device::Get().SetPaused(true);
  engine::Device::Get().SetPaused(false);
  EXPECT_EQ(Client().State(), ConnectState::eClose);
  EXPECT_FALSE(button->match_obj->ActiveSelf());

  search();
  EXPECT_TRUE(Wait([&] { return Client().IsConnected(); }));
  EXPECT_TRUE(play.Tap("Button_Close"));
  EXPECT_EQ(Client().State(), ConnectState::eClose);

  engine::Settings::Get().SetText(MatchDefenceTimeSocketCtrl::kHost, "localhost:1");  // nobody is there
  search();
  // The object is active as long as a search goes on, so a refused connection has to switch it
  // off.
  EXPECT_TRUE(Wait([&] { return !button->match_obj->ActiveSelf(); }));
  play.Frames(2);
  auto* tip = GameNode::m_TipsUI->GetBelow<TipsUICtrl>();
  EXPECT_TRUE(tip && tip->Text1->GetText() == "No connection");
  WindowUI::CloseWindow(WindowID_Challenge);
}

TEST_F(Match, MayBeQuitWithTheGame) {  // its banners were sought after they had gone
  ASSERT_TRUE(Meet());
  // There is no End here on purpose: the windows of the match are still open when the fixture is
  // torn down.
  Play();
}

// Who has begun something else meanwhile is not torn out of it.
TEST_F(Match, AStartThatComesTooLateIsRefused) {
  Client().Connect();
  EXPECT_TRUE(Wait([&] { return Client().IsConnected(); }));
  WindowUI::GameBegin();
  Begin(GameMode::eLevel);
  // The address is kept to show later that the run was not rebuilt around a new hero.
  EntityHero* hero = &Hero();
  // The second player completes the pair, so the server announces a match while Ada is already in
  // a chapter.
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
  // Two billion and the largest int: their sum does not fit an int, and a share computed that way
  // would leave the bar.
  State().AddGold(2e9f);
  other.Send(MatchMessageType::eScoreUpdate, std::numeric_limits<int>::max());
  EXPECT_TRUE(Wait([&] { return bar.Text_Other_Score->GetText() == "2147483647"; }));
  EXPECT_TRUE(bar.Progress_Me->Width() > 0 && bar.Progress_Me->Width() < bar.Progress_BG->Width());
  std::string name = "a";
  for (int i = 0; i < 2000; ++i) name += "\xc3\xa4";
  auto message = ReadMatchMessage("{\"nickname\":\"" + name.substr(0, 4001) + "\",\"msgtype\":10}");
  ASSERT_TRUE(message);
  // One byte for the "a" and two for every letter after it: 1 + 23 * 2 = 47. One byte more would
  // cut a letter in half.
  EXPECT_EQ(message->nickname, name.substr(0, 47)) << "whole letters";
  End();
}

}  // namespace
