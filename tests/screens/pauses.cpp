// What stops a run, two things at once: time stands still exactly as long as somebody waits for an answer.
#include "ads/ad_film.h"
#include "engine/input.h"
#include "modes/room_control.h"
#include "save/purse.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "tests/screens/run.h"

using namespace engine;

namespace {

// Whatever a test here checks itself, Look also compares the game's pause with the open windows on
// every frame.
struct Pauses : PlayedRun {
  // A window that stops the run and is not listed here makes Look fail, since it would find a
  // pause that nobody waits for.
  static constexpr WindowID kAsk[] = {WindowID_PopWindow,    WindowID_Pause,      WindowID_ChooseSkill,
                                      WindowID_BattleReborn, WindowID_EventDemon, WindowID_GameOver,
                                      WindowID_LevelUp,      WindowID_ShopGold,   WindowID_GameTurnTable};
  Pauses() {
    // Enough for the many deaths in the pairs below, each of which is bought back.
    State().SetRebornCount(1000);
    play.onFrame = [this] { Look(); };
  }
  // Empty when nobody waits. The text serves both as the condition in Look and as the message when
  // a check fails.
  static std::string Waiting() {
    std::string all = AdFilm::Shown() ? "film " : "";
    for (WindowID id : kAsk) all += Open(id) ? std::to_string(id) + " " : "";
    return all;
  }
  void Look() {
    std::string waiting = Waiting();
    // Counts the frames in a row without a question and without the curtain. Either of them sets
    // it back to 0.
    free_ = waiting.empty() && !Open(WindowID_BattleLoad) ? free_ + 1 : 0;
    constexpr int kTold = 2;                        // frames, until a film's end has come through
    // Behind the curtain free_ is 0, so that case returns here as well. After an answer the frames
    // with free_ at 1 and 2 are let pass, and on the third the run has to go on. An open question
    // gets no such grace: the pause is demanded in the same frame.
    if (waiting.empty() && free_ <= kTold) return;  // behind the curtain, too, until it lifts
    EXPECT_EQ(GameLogic::Paused(), free_ == 0) << "open: " << waiting;
  }
  // Until nothing has come for two seconds.
  bool Answered() {
    // Without this, free frames from before the call could count as the two seconds of quiet.
    free_ = 0;
    return play.Until(3000, [this] {
      if (free_ >= 120) return true;
      // An answer is tried only on every 25th frame, which leaves the windows time to move; the
      // quiet above is looked for on each one.
      if (++frame_ % 25) return false;
      // The comma drops the result of the tap: closing a film is never the end, since something
      // else may wait behind it.
      if (AdFilm* film = AdFilm::Shown()) return play.Tap(film->Close->GetObject()), false;
      for (const char* answer : {"Button_Refuse", "Button_Continue", "ChooseSkillUIPanel/offset/Column1",
                                 "BattleRebornUIPanel/offset/Panel/Button_Buy"}) {
        // At most one button a turn, so that the next turn sees what the tap has brought.
        if (play.Tap(answer)) return false;
      }
      // The demon is closed directly instead of by a tap, but not while the pause window is open
      // too.
      if (Open(WindowID_EventDemon) && !Open(WindowID_Pause)) WindowUI::CloseWindow(WindowID_EventDemon);
      return false;
    });
  }
  static void ThroughTheDoor() {
    if (Open(WindowID_BattleLoad)) return;  // nobody walks behind the curtain
    for (auto* room : Scene::Get().FindComponents<RoomControlBase>()) {
      if (!room->Active()) continue;
      // Only the active room counts. Its door is opened first, and then the hero is put half a
      // unit beyond the door's collider.
      room->OpenDoor(true);
      Hero().SetPosition(room->GetObject().Find("Collider/door")->Position() + Vec3{0, 0, 0.5f});
    }
  }
  static void GainLevel() {
    EntityData& data = *Hero().m_EntityData;
    // The full amount for the present level is enough, however much of it has been gathered
    // already.
    data.AddExp(float(Tables().Exp_exp().GetBeanById(data.Level)->Exp));
  }
  static void Meet() {  // a demon comes, and greets the hero
    GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9008, 5, 3);
    Hero().SetPosition(Scene::Get().Find("Goods9008")->Position());
  }
  int free_ = 0, frame_ = 0;
};

TEST_F(Pauses, TwoThingsAtOnceWaitForEachOther) {
  struct Thing {
    const char* name;
    std::function<void()> begin;
  };
  // Every thing also meets itself: six times six pairs with four delays each make 144 rounds in
  // one run.
  const Thing things[] = {
      {"pause", [&] { play.Tap("Button_Pause"); }},
      {"film", [&] { play.Tap("Button_BuffAd"); }},
      {"door", &ThroughTheDoor},
      {"level", &GainLevel},
      {"death",
       [&] {
         Hero().m_EntityData->mDeadRecover = 0;
         GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
       }},
      {"demon", &Meet},
  };
  for (const Thing& first : things) {
    for (const Thing& second : things) {
      // With 0 both begin without a frame between them, with 1 on neighbouring frames; 40 and 100
      // let the first get under way.
      for (int frames : {0, 1, 40, 100}) {
        SCOPED_TRACE(std::string(first.name) + ", " + second.name + " after " + std::to_string(frames));
        BattleModuleData::Get().EnterRoom(0);           // no boss
        LocalSave::UserInfo_SetDiamond(1'000'000'000);  // each life costs more
        first.begin();
        play.Frames(frames);
        second.begin();
        // The next round starts in the same run, so it makes no sense with a window left over from
        // this one.
        ASSERT_TRUE(Answered()) << "still open: " << Waiting();
        ASSERT_TRUE(GameLogic::Self() && !Hero().GetIsDead());
        EXPECT_TRUE(GameLogic::Release()->Game().MoveJoy()->Active()) << "the stick was not given back";
      }
      // All four delays of a pair are still tried, which shows whether the moment matters; later
      // pairs would only inherit the trouble.
      if (HasFailure()) return;
    }
  }
}

// The question stood over a fight that went on.
TEST_F(Pauses, TwoThumbsOnHomeAndContinueLeaveAQuestionThatWaits) {
  ASSERT_TRUE(play.Tap("Button_Pause"));
  play.Frames(30);
  const char* names[] = {"Button_Home", "Button_Continue"};
  Vec2 at[2];
  for (int finger : {0, 1}) {
    at[finger] = Scene::Get().Find(names[finger])->GetRect()->WorldRect().Centre();
    // Both fingers are down before either is lifted, and no frame passes between the two releases
    // below, so both buttons are let go at once.
    Input::Get().TouchDown(finger, at[finger]);
  }
  play.Frames(2);
  for (int finger : {0, 1}) Input::Get().TouchUp(finger, at[finger]);
  play.Frames(30);
  EXPECT_TRUE(Open(WindowID_PopWindow));
  EXPECT_FALSE(Open(WindowID_Pause));
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_TRUE(Answered());
}

// The wheel closed itself behind the shop, and the fight went on there.
TEST_F(Pauses, AShopThatWasOpenedFromAWheelStillStopsTheFight) {
  WindowUI::ShowWindow(WindowID_GameTurnTable);
  play.Frames(30);
  ASSERT_TRUE(play.Tap("GameTurnTableUIPanel/offset/Panel/Button_Start"));
  // Tries the button on each frame until the wheel has stopped and it can be pressed.
  ASSERT_TRUE(play.Until(600, [&] { return play.Tap("Second/Button_Ad"); }));
  ASSERT_TRUE(AdFilm::Shown());
  AdFilm::Shown()->Film->onEnd();
  play.Frames(2);
  ASSERT_TRUE(play.Tap("Bar/Gold"));
  ASSERT_TRUE(play.Until(600, [] { return !Open(WindowID_GameTurnTable); }));
  ASSERT_TRUE(Open(WindowID_ShopGold));
  // No check of the pause is needed here: Look makes it on each of these frames, and after the
  // shop is closed it wants the run to go on from the third free frame.
  play.Frames(10);
  WindowUI::CloseWindow(WindowID_ShopGold);
  play.Frames(10);
}

// The offer came first; whoever ended the game at the choice behind it had paid for nothing.
TEST_F(Pauses, WhoGainsALevelChoosesBeforeADemonOffers) {
  Meet();
  play.Frames(80);
  ASSERT_FALSE(Open(WindowID_EventDemon));
  GainLevel();
  // Waits for either window, so that a wrong order fails at the next line and not by running out
  // of time.
  ASSERT_TRUE(play.Until(300, [] { return Open(WindowID_ChooseSkill) || Open(WindowID_EventDemon); }));
  EXPECT_TRUE(Open(WindowID_ChooseSkill));
  play.Frames(140);
  ASSERT_TRUE(play.Tap("ChooseSkillUIPanel/offset/Column1"));
  EXPECT_TRUE(play.Until(60, [] { return Open(WindowID_EventDemon); }));
  EXPECT_TRUE(Answered());
}

// The door asked the display of the first run, which was closed.
TEST_F(Pauses, DoorsWaitForANewLevelsSkillAfterAnotherKindOfRun) {
  // Two more runs after the fixture's own: a challenge, then an ordinary level. Each turn first
  // ends the run before it.
  for (int activity : {2102, 0}) {
    WindowUI::ShowWindow(WindowID_GameOver);
    ASSERT_TRUE(play.Until(3000, [&] {
      // Different runs end with different windows, so both buttons are tried on every frame.
      for (const char* next : {"GameOverLevel/Button_Close", "mCloseCtrl/child/Button_Close"}) play.Tap(next);
      return Open(WindowID_Main) && !Open(WindowID_BattleLoad);
    }));
    activity ? State().Challenge_UpdateMode(activity) : State().SetMode(GameMode::eLevel, BattleSource::eWorld);
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Battle));
    ASSERT_TRUE(play.Until(300, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));
    play.Frames(60);
    // Level and door come in the same frame. The choice must open before the curtain, and once it
    // is made the door has to take the hero on without another step.
    GainLevel();
    ThroughTheDoor();
    ASSERT_TRUE(play.Until(300, [] { return Open(WindowID_ChooseSkill) || Open(WindowID_BattleLoad); }));
    EXPECT_TRUE(Open(WindowID_ChooseSkill)) << activity;
    play.Frames(140);
    ASSERT_TRUE(play.Tap("ChooseSkillUIPanel/offset/Column1"));
    EXPECT_TRUE(play.Until(60, [] { return Open(WindowID_BattleLoad); }));
    play.Frames(120);
  }
}

}  // namespace
