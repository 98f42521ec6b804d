// Fights in a real run that end at any moment: by a stun, a death, an open door, or the player who leaves.
#include <random>

#include "core/ask.h"
#include "tables/characters.h"
#include "tests/ai/arena.h"

namespace {

struct Ends : Arena, core::Answers<battle::Stage> {
  Ends() : Arena(Empty()) {
    play.Frames(2);
    Begin();
  }
  void Begin() {
    EXPECT_TRUE(BeginRun(play));
    Enter();
  }
  void Leave() {
    GameLogic::SetGameState(GameLogic::EGameState::Over);
    GameLogic::Release()->Release();
    BattleModuleData::Get().PutBack();
    play.Frames(2);
  }
  void Enter() {  // the next room, emptied
    EnterEmptyRoom(play);
    Clear();
  }
};

// TOLVANE_FIGHT=15 lets each fight that many seconds, and names them: for the sanitizers.
TEST_F(Ends, AnyMomentMayBeTheLast) {
  const char* wanted = std::getenv("TOLVANE_FIGHT");
  const int longest = 60 * (wanted ? std::atoi(wanted) : 2);
  std::mt19937 chance(5);
  unsigned end = 0;
  for (auto& row : TableTool::LocalModelManager::Get().Soldier_soldier().GetAllBeans()) {
    if (row.CharID > 8000) continue;
    engine::Ref<EntityBase> monster = &Monster(row.CharID, {0, 0, 3}, chance() % 2 == 0);
    monster->m_EntityData->MaxHP = monster->m_EntityData->CurrentHP = 1'000'000'000;  // the hero shoots back
    int moment = int(chance() % unsigned(longest));
    if (wanted) std::printf("%d %u %d\n", row.CharID, end % 4, moment), std::fflush(stdout);
    Frames(moment);
    ASSERT_TRUE(monster) << row.CharID;
    switch (end++ % 4) {
      case 0:
        monster->m_EntityData->UpdateDizzy(1);
        Frames(40);
        monster->m_EntityData->UpdateDizzy(-1);
        Frames(longest - moment);
        Clear();
        break;
      case 1:
        monster->ChangeHP(nullptr, -2'000'000'000);
        Frames(60);
        Clear();
        break;
      case 2:
        Enter();
        break;
      default:
        Leave();
        Begin();
    }
  }
  Leave();
}

}  // namespace
