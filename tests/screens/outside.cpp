// Windows that outside services ask for.
#include <gmock/gmock.h>

#include "ads/ad_film.h"
#include "ads/ad_video_callback.h"
#include "core/error_reports.h"
#include "engine/clock.h"
#include "engine/scene.h"
#include "media/sound_manager.h"
#include "net/login.h"
#include "save/doors.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/events/wheel_windows.h"
#include "screens/start/outside_windows.h"
#include "tests/screens/run.h"

using namespace engine;

namespace {

// Somebody else has signed in on this phone, and has a game on the server.
struct OtherAccount : core::Answers<LocalSave::SignIn>, core::Answers<LocalSave::GameServer> {
  // Kept as a member because the game login hands out its address; a test can change it between
  // two logins, as the change lambda in the next test does.
  GameProtocol::CRespUserLoginPacket reply;
  OtherAccount() { reply.m_nUserRawId = 77, reply.m_nCoins = 4321, reply.m_nLevel = 5, reply.m_nMaxLayer = 45; }
  void Login(std::function<void()> done) override { done(); }
  void TryLogin(std::function<void(std::string_view id, std::string_view name)> done) override {
    // Answers before it returns, so the whole sign-in runs inside the call that asked for it.
    done("2", "Marigold");
  }
  void Login(Mode, std::function<void(const GameProtocol::CRespUserLoginPacket*)> done) override { done(&reply); }
};

struct OutsideWindows : GameTest {};

TEST_F(OutsideWindows, AnotherPlayersGameIsTakenOverOnlyWhenWanted) {
  play.Frames(30);
  OtherAccount other;
  // The game on this phone belongs to account 5 and the reply names 77, so the window has a reason
  // to ask.
  LocalSave::SetServerUserID(5);
  // The refusal has to come first: it leaves account 5 in place, so the second round starts from
  // the same state. After Button_Sure the id would be 77 and the question would not be the same.
  for (const char* answer : {"Button_Refuse", "Button_Sure"}) {
    WindowUI::TryLogin();
    play.Frames(30);
    ASSERT_TRUE(Open(WindowID_ChangeAccount));
    auto* window = Scene::Get().FindComponent<ChangeAccountUICtrl>();
    EXPECT_NE(window->Text_Content->GetText().find("Marigold"), std::string::npos);
    // Nothing may be taken over while the question is still open. In the second round this also
    // shows that the refusal has changed nothing.
    EXPECT_EQ(LocalSave::GetServerUserID(), 5u);
    EXPECT_TRUE(play.Tap(std::string("ChangeAccountUIPanel/offset/Panel/") + answer));
    EXPECT_TRUE(play.Until(300, [] { return !Open(WindowID_ChangeAccount); }));
    EXPECT_EQ(LocalSave::GetUserName(), answer == std::string("Button_Sure") ? "Marigold" : "");
  }
  EXPECT_TRUE(play.Until(300, [] { return Open(WindowID_Main); }));
  EXPECT_EQ(LocalSave::GetUserID(), "2");
  EXPECT_EQ(LocalSave::GetServerUserID(), 77u);
  EXPECT_EQ(LocalSave::GetGold(), 4321);
  // The reply's m_nMaxLayer of 45 has to move the stage beyond the first, and the run state must
  // follow the saved stage.
  EXPECT_GT(LocalSave::Stage_GetStage(), 1);
  EXPECT_EQ(core::Ask<core::RunState>().Level_CurrentStage(), LocalSave::Stage_GetStage()) << "not where the other was";
}

// It was thrown away, keys and all.
TEST_F(OutsideWindows, ARunWaitsForItsPlayer) {
  play.Frames(30);
  OtherAccount other;
  LocalSave::SetServerUserID(5);
  GuideManager::Get().bBattleNeedGuide = false;
  ASSERT_TRUE(play.BeginRun());
  ASSERT_TRUE(play.Until(900, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
  play.Frames(60);
  // Signs in as the given account, accepts, and returns with the main window open and no run going
  // on, so that the next change starts from the menu.
  auto change = [&](uint64_t account) {
    other.reply.m_nUserRawId = account;
    WindowUI::TryLogin();
    play.Frames(30);
    EXPECT_TRUE(play.Tap("ChangeAccountUIPanel/offset/Panel/Button_Sure"));
    EXPECT_TRUE(play.Until(600, [] { return Open(WindowID_Main) && !Open(WindowID_BattleLoad); }));
    play.Frames(60);
    EXPECT_FALSE(GameLogic::InGame());
  };
  // The run was begun under account 5. Account 77 must not be asked about it, and going back to 5
  // must bring the question up again.
  change(77);
  EXPECT_FALSE(Open(WindowID_CheckBattleIn));
  change(5);
  EXPECT_TRUE(Open(WindowID_CheckBattleIn));
}

TEST_F(OutsideWindows, TheGamesFilmIsSeenToItsEnd) {
  play.Frames(30);
  int ended = 0;
  // Two rounds, because the window must work again after it has closed, and each showing must call
  // its callback once: ended is 1, then 2.
  for (int round : {1, 2}) {
    WindowUI::ShowAdInsideUI(AdInsideProxy::EnterSource::eKey, [&] { ++ended; });
    play.Frames(60);
    ASSERT_TRUE(Open(WindowID_AdInside));
    auto* window = Scene::Get().FindComponent<AdInsideUICtrl>();
    EXPECT_GT(window->mTimeCtrl->Image_Circle->FillAmount(), 0.5f);
    // It doesn't matter whether the tap finds anything; what counts is that the window is still
    // open 180 frames later.
    play.Tap("AdInsideUIPanel/offset/mTimeCtrl");
    play.Frames(180);
    EXPECT_TRUE(Open(WindowID_AdInside)) << "whatever is touched";
    EXPECT_TRUE(play.Until(400, [] { return !Open(WindowID_AdInside); }));
    play.Frames(5);
    EXPECT_EQ(ended, round);
  }
  Facade::Instance().RemoveProxy("AdInsideProxy");
  // Has to exist before the window is shown, so that the one report expected below is caught here.
  core::CaughtReports reports;
  WindowUI::ShowWindow(WindowID_AdInside);
  EXPECT_TRUE(play.Until(10, [] { return !Open(WindowID_AdInside); })) << "nobody wants it";
  EXPECT_EQ(ended, 2);
  EXPECT_EQ(reports.Take().size(), 1u);
}

TEST_F(OutsideWindows, ThePhoneSaysHowItsVideoWent) {
  play.Frames(2);
  int paid = 0;
  ASSERT_TRUE(AdVedioCallBack::Instance());
  AdVedioCallBack::Instance()->callbackFunction = [&] { ++paid; };
  // For "2_0" the check passes with paid at 0 or 1, for every other text only with 0. So nothing
  // may have been paid up to "2_7", and of the last two messages just one pays, since the count
  // must end at 1.
  for (const char* text : {"2_0", "0_0", "", "1", "2_7", "2_0", "2_0"}) {
    Scene::Get().Message("Services", "handleResult", text);
    EXPECT_EQ(paid, text == std::string("2_0") && paid) << text;
  }
  EXPECT_EQ(paid, 1);
}

struct VideoWheel : RunTest {};

TEST_F(VideoWheel, ItTurnsWhenItWasSeen) {
  auto film = [] { return AdFilm::Shown(); };
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_EventAdTurnTable));
  play.Frames(20);
  auto* window = Scene::Get().FindComponent<EventAdTurnTableUICtrl>();
  // The film left early comes first: it gives the button back without a spin, so the second round
  // can press it again.
  for (bool seen : {false, true}) {
    EXPECT_TRUE(window->Button_Start->Active());
    window->Button_Start->onClick();
    play.Frames(3);
    EXPECT_FALSE(window->Button_Start->Active());
    ASSERT_TRUE(film());
    // onEnd stands for a film seen to its end, Close for one left before.
    seen ? film()->Film->onEnd() : film()->Close->onClick();
    play.Frames(10);
    EXPECT_EQ(window->mTurnCtrl->Spinning(), seen);
  }
  EXPECT_TRUE(play.Until(900, [] { return !Open(WindowID_EventAdTurnTable); }));

  // Whoever had put the phone away for long had seen the video for nothing.
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_EventAdTurnTable));
  play.Frames(20);
  window->Button_Start->onClick();
  play.Frames(3);
  Clock& clock = Clock::Get();
  // The capture copies the old function before the new one is assigned, so the new clock calls the
  // old one and not itself.
  clock.realTime = [now = clock.realTime] { return now() + 600; };
  play.Frames(10);
  EXPECT_TRUE(window->Button_Start->Active()) << "it may never end";
  // The button has come back while the film is still up, yet an end that comes this late must
  // still turn the wheel.
  film()->Film->onEnd();
  play.Frames(10);
  EXPECT_TRUE(window->mTurnCtrl->Spinning());
}

}  // namespace
