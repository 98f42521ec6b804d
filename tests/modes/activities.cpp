// Every way to play beside the chapters, from its start to won and lost.
#include "engine/ui/text.h"
#include "tables/activities.h"
#include "tables/registry.h"
#include "tests/modes/runs.h"

namespace {

struct Activities : Runs {
  // With a display that shows how the challenge stands.
  void Choose(int activity) {
    State().SetActiveID(activity);
    State().Challenge_UpdateMode(activity);
    Begin();
    over = false;
    Hero().m_EntityData->Modify_Invincible(true);
    engine::Object& display = engine::Object::Make("display", GameNode::m_InGame);
    for (const char* name : {"Text_Value", "Condition1", "Condition2"}) {
      engine::Object& part = engine::Object::Make(name, &display);
      if (name[0] == 'C') {
        engine::Object::Make("Text_Value", &part).Add<engine::Text>();
      } else {
        text = &part.Add<engine::Text>();
      }
    }
    if (battle::Challenge* challenge = State().GetChallenge()) {
      challenge->SetUIParent(display);
      challenge->Start();
    }
  }
  bool Over() { return WindowUI::IsWindowOpened(WindowID_GameOver); }
  // Kills whoever comes until the door opens or the run is over.
  bool Clear(int seconds = 60) {
    for (int i = 0; i < seconds * 3; ++i) {
      Kill();
      play.Frames(20);
      if (Over() || Rooms().IsDoorOpen()) return true;
    }
    return false;
  }
  void End() {
    WindowUI::CloseWindow(WindowID_GameOver);
    Leave();
  }
  engine::Ref<engine::Text> text;
  bool over = false;
};

TEST_F(Activities, RoomsThatAreClearedOneAfterTheOther) {
  struct {
    int activity, rooms;
  } cases[] = {{1001, 5}, {1002, 5}, {1003, 5}, {2101, 5}, {2104, 5}, {2105, 10}, {3001, 1}};
  for (auto [activity, rooms] : cases) {
    SCOPED_TRACE(activity);
    Choose(activity);
    EXPECT_TRUE(Rooms().IsDoorOpen());
    for (int room = 1; room <= rooms; ++room) {
      GoOn();
      ASSERT_EQ(Rooms().GetCurrentRoomID(), room);
      ASSERT_FALSE(Rooms().IsDoorOpen());
      EXPECT_GT(Monsters(), 0);
      ASSERT_TRUE(Clear()) << "shut in room " << room;
      EXPECT_FALSE(Over());
    }
    GoOn();
    EXPECT_TRUE(Over());
    EXPECT_TRUE(State().Win());
    End();
  }
}

}  // namespace
