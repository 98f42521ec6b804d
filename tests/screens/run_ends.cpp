// Two ends at once: a hero who dies with the last one of a room, in its door or behind the curtain can rise as always,
// and goes on to the end of the chapter.
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "modes/release_mode_manager.h"
#include "player/player.h"
#include "save/local_save.h"
#include "save/user_info.h"
#include "tests/harness/game.h"

namespace {

// Plays a whole chapter with a TestPlayer and lets the hero die at the most awkward frames. A
// callback on each frame compares the state of the room with that of the frame before, picks one
// kind of moment by the room's number, and buys the hero back when the reborn window opens.
struct RunEnds : GameTest {
  static void KillAll() {
    // Held as a list of its own, so deaths during the loop cannot disturb it.
    auto all = GameLogic::Release()->Entity().GetEntities();
    for (auto& one : all) {
      if (one) GameLogic::SendHit_Body(one.get(), GameLogic::Self(), -1'000'000'000);
    }
  }
  static void Die() {
    EntityData& hero = *GameLogic::Self()->m_EntityData;
    hero.mDeadRecover = 0;
    // Who is already dead is not struck again. The caller has to make sure that there is a hero.
    if (hero.CurrentHP > 0) GameLogic::Self()->ChangeHP(nullptr, -hero.MaxHP);
  }
};

TEST_F(RunEnds, TheWorstMomentsToDieLetARunGoOn) {
  play.Frames(30);
  LocalSave::UserInfo_SetDiamond(2'000'000'000);
  TestPlayer player(play, TestPlayer::Good);
  struct Seen {
    int room = 0;
    bool foes = false, door = false, curtain = false, paused = false;
  } last;
  int fight = 0, revived = 0;
  player.onFrame = [&](const TestPlayer::Room&, int) {
    if (!GameLogic::Self()) return;
    if (Open(WindowID_BattleReborn)) {
      play.Frames(10);
      revived += play.Tap("BattleRebornUIPanel/offset/Panel/Button_Buy");
      // Leaves last as it was, so the first frame after rising is compared with the one on which
      // the hero died.
      return;
    }
    BattleModuleData::Get().SetRebornCount(3);
    RoomGenerateBase& rooms = *GameLogic::Release()->Mode().RoomGenerate();
    Seen now{rooms.GetCurrentRoomID(), GameLogic::Release()->Entity().GetActiveEntityCount() > 0, rooms.IsDoorOpen(),
             Open(WindowID_BattleLoad), GameLogic::Paused()};
    if (now.room != last.room) fight = 0;
    bool falls = now.foes && !now.paused && ++fight % 60 == 0;  // and what comes out of them a second later
    const bool moments[] = {falls,
                            last.foes && !now.foes,
                            now.door && !last.door,
                            now.curtain && !last.curtain,
                            now.room != last.room,
                            last.curtain && last.paused && !now.paused};
    // The remainder picks the moment: room 7 gives 7 % 6 = 1, the frame on which the last foe is
    // gone. Rooms 6 and 12 give 0, where hero and foes fall together.
    if (now.room > 0 && moments[size_t(now.room) % std::size(moments)]) Die();
    if (falls) KillAll();
    last = now;
  };
  std::string end;
  int room = 0;
  EXPECT_TRUE(player.PlayRun(1, [&](const TestPlayer::Room& one) { end = one.end, room = one.id; }));
  EXPECT_EQ(end, "won") << "in room " << room;
  // Without this the run could be won with hardly any deaths, and would prove nothing.
  EXPECT_GE(revived, 20);
}

}  // namespace
