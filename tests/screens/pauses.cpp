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

struct Pauses : PlayedRun {
  static constexpr WindowID kAsk[] = {WindowID_PopWindow,    WindowID_Pause,      WindowID_ChooseSkill,
                                      WindowID_BattleReborn, WindowID_EventDemon, WindowID_GameOver,
                                      WindowID_LevelUp};
  Pauses() {
    State().SetRebornCount(1000);
    play.onFrame = [this] { Look(); };
  }
  static std::string Waiting() {
    std::string all = AdFilm::Shown() ? "film " : "";
    for (WindowID id : kAsk) all += Open(id) ? std::to_string(id) + " " : "";
    return all;
  }
  void Look() {
    std::string waiting = Waiting();
    free_ = waiting.empty() && !Open(WindowID_BattleLoad) ? free_ + 1 : 0;
    constexpr int kTold = 2;                        // frames, until a film's end has come through
    if (waiting.empty() && free_ <= kTold) return;  // behind the curtain, too, until it lifts
    EXPECT_EQ(GameLogic::Paused(), free_ == 0) << "open: " << waiting;
  }
  // Until nothing has come for two seconds.
  bool Answered() {
    free_ = 0;
    return play.Until(3000, [this] {
      if (free_ >= 120) return true;
      if (++frame_ % 25) return false;
      if (AdFilm* film = AdFilm::Shown()) return play.Tap(film->Close->GetObject()), false;
      for (const char* answer : {"Button_Refuse", "Button_Continue", "ChooseSkillUIPanel/offset/Column1",
                                 "BattleRebornUIPanel/offset/Panel/Button_Buy"}) {
        if (play.Tap(answer)) return false;
      }
      if (Open(WindowID_EventDemon) && !Open(WindowID_Pause)) WindowUI::CloseWindow(WindowID_EventDemon);
      return false;
    });
  }
  int free_ = 0, frame_ = 0;
};

TEST_F(Pauses, TwoThingsAtOnceWaitForEachOther) {
  struct Thing {
    const char* name;
    std::function<void()> begin;
  };
  const Thing things[] = {
      {"pause", [&] { play.Tap("Button_Pause"); }},
      {"film", [&] { play.Tap("Button_BuffAd"); }},
      {"door",
       [&] {
         if (Open(WindowID_BattleLoad)) return;  // nobody walks behind the curtain
         for (auto* room : Scene::Get().FindComponents<RoomControlBase>()) {
           if (!room->Active()) continue;
           room->OpenDoor(true);
           Hero().SetPosition(room->GetObject().Find("Collider/door")->Position() + Vec3{0, 0, 0.5f});
         }
       }},
      {"level",
       [&] {
         EntityData& data = *Hero().m_EntityData;
         data.AddExp(float(Tables().Exp_exp().GetBeanById(data.Level)->Exp));
       }},
      {"death",
       [&] {
         Hero().m_EntityData->mDeadRecover = 0;
         GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
       }},
      {"demon",
       [&] {  // it comes, and greets the hero
         GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9008, 5, 3);
         Hero().SetPosition(Scene::Get().Find("Goods9008")->Position());
       }},
  };
  for (const Thing& first : things) {
    for (const Thing& second : things) {
      for (int frames : {0, 1, 40, 100}) {
        SCOPED_TRACE(std::string(first.name) + ", " + second.name + " after " + std::to_string(frames));
        BattleModuleData::Get().EnterRoom(0);           // no boss
        LocalSave::UserInfo_SetDiamond(1'000'000'000);  // each life costs more
        first.begin();
        play.Frames(frames);
        second.begin();
        ASSERT_TRUE(Answered()) << "still open: " << Waiting();
        ASSERT_TRUE(GameLogic::Self() && !Hero().GetIsDead());
        EXPECT_TRUE(GameLogic::Release()->Game().MoveJoy()->Active()) << "the stick was not given back";
      }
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

}  // namespace
