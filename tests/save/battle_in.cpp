/*
 * Plays a run into the store, starts the game again and looks at whether the run goes on. Fight
 * writes the run through the BattleIn calls, Restart loads the player anew, and BattleIn_CheckInit
 * comes before BattleIn_GetIn, as in each test here. BattleIn_Restore then hands the run to the
 * battle below, which writes down the calls it gets, so their order can be compared as one text.
 * The account number is part of the run's file name.
 */
#include "save/battle_in.h"

#include "core/run_doors.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct BattleInTest : PlayerTest {
  struct : core::Answers<core::RunState>, core::Answers<core::BattleState> {
    bool challenge = false;
    bool Challenge() const override { return challenge; }
    int Level_CurrentStage() const override { return 4; }
  } state;
  struct : core::Answers<Battle> {
    std::string log;
    void GoOn(int mode) override { log += "mode" + std::to_string(mode) + " "; }
    void GetOnePotion(int id) override { log += "potion" + std::to_string(id) + " "; }
    void BattleInInitSkill(int id) override { log += "skill" + std::to_string(id) + " "; }
    void LearnSkill(int id) override {
      log += "learn" + std::to_string(id) + " ";
      // This call comes back into the store while Restore is still handing out what is in it. The
      // expected log has learn2 once, so the skill must not be handed out again.
      BattleIn_UpdateLearnSkill(id);  // as a hero does
    }
    void BattleInGetGoods(int id) override { log += "good" + std::to_string(id) + " "; }
    void AddEquipInternal(const EquipOne& one) override { log += "equip" + std::to_string(one.EquipID) + " "; }
    void SetCurrentExpLevel(float exp, int level) override {
      log += "exp" + std::to_string(int(exp)) + " level" + std::to_string(level) + " ";
    }
    int64_t MaxHP() const override { return 1000; }
    void ChangeHPMust(int64_t change) override { log += "hp" + std::to_string(change); }
  } battle;

  BattleInTest() {
    Start();
    SetServerUserID(42);
  }
  void Fight(int chosen = 7) {
    BattleIn_CheckInit();
    BattleIn_Init();
    BattleIn_UpdateRoomID(5);
    BattleIn_UpdateTmxID("map5");
    BattleIn_UpdateStage();
    BattleIn_UpdateSkill(1);
    BattleIn_UpdateLearnSkill(2);
    BattleIn_UpdateGood(3);
    BattleIn_UpdatePotions(4);
    EquipOne piece;
    piece.EquipID = 1010201;
    BattleIn_AddEquip(piece);
    BattleIn_UpdateExp(6);
    BattleIn_UpdateLevel(7);
    BattleIn_UpdateHP(400);
    BattleIn_UpdateGold(55);
    // Levels 2 to 7 each open a choice of skills and close it again with nullopt. The last call
    // leaves 8 and 9 open, and that choice has to be there after a restart.
    for (int level = 2; level <= chosen; ++level) {
      BattleIn_UpdateLevelUpSkills(0, std::vector{8, 9});
      BattleIn_UpdateLevelUpSkills(0, std::nullopt);
    }
    BattleIn_UpdateLevelUpSkills(1, std::vector{8, 9});
  }
};

TEST_F(BattleInTest, AnInterruptedRunGoesOnOnce) {
  BattleIn_CheckInit();
  EXPECT_FALSE(BattleIn_GetIn()) << "a new player";
  Fight();
  Restart();
  BattleIn_CheckInit();
  EXPECT_TRUE(BattleIn_GetIn());
  BattleIn_Check();
  BattleIn_Init();
  BattleIn_Restore();
  // Health comes last and as a difference: 400 were left of 1000, so the hero loses 600.
  EXPECT_EQ(battle.log, "mode1001 potion4 skill1 learn2 good3 equip1010201 exp6 level7 hp-600");
  EXPECT_EQ(BattleIn_GetRoomID(), 5);
  EXPECT_EQ(BattleIn_GetTmxID(), "map5");
  EXPECT_EQ(BattleIn_GetGold(), 55);
  EXPECT_EQ(BattleIn_GetLevelUpSkills(), (std::vector{8, 9}));
  // From here on the run counts as taken up, so a second question gets no for an answer.
  BattleIn_UpdateIn();
  EXPECT_FALSE(BattleIn_GetIn());
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(BattleInTest, AnEndedRunOrOneOfAnotherAccountDoesNotGoOn) {
  Fight();
  EXPECT_EQ(battleInrebornNumber(), 1);
  AddbattleInrebornNumber();
  Restart();
  BattleIn_CheckInit();
  EXPECT_EQ(battleInrebornNumber(), 2) << "the run goes on, and with it the price of a life";
  BattleIn_DeInit();
  Restart();
  BattleIn_CheckInit();
  EXPECT_FALSE(BattleIn_GetIn());
  EXPECT_EQ(battleInrebornNumber(), 1);
  EXPECT_EQ(BattleIn_GetLevel(), 1);
  EXPECT_EQ(BattleIn_GetGold(), 55) << "stays";
  EXPECT_EQ(BattleIn_GetFirstShop(), (std::vector<bool>{false, false}));

  Fight();
  SetServerUserID(43);
  Restart();
  BattleIn_CheckInit();
  EXPECT_FALSE(BattleIn_GetIn());
}

TEST_F(BattleInTest, AChallengeNeverGoesOnWithARun) {
  Fight();
  Restart();
  BattleIn_CheckInit();
  state.challenge = true;
  EXPECT_FALSE(BattleIn_GetIn());
  state.challenge = false;
  // The challenge is over and the answer is still no: having been asked during a challenge, the
  // store has given the run up and does not just hide it.
  EXPECT_FALSE(BattleIn_GetIn());
}

// A wheel gave its diamonds once more to whoever ended the game before its window had closed.
TEST_F(BattleInTest, WhoHasGivenSomethingDoesNotWaitAnyMore) {
  Fight();
  const RoomFigure wheel{9002, 5, 3}, angel{9001, 2, 2};
  BattleIn_UpdateFigures({wheel, angel});
  // Meet names the figure that Take then strikes off the list. The angel was not met and still
  // waits after the restart.
  BattleIn_Meet(wheel);
  BattleIn_Take();
  Restart();
  BattleIn_CheckInit();
  EXPECT_EQ(BattleIn_GetFigures(), std::vector<RoomFigure>{angel});
}

TEST_F(BattleInTest, AnUnreadableRunCountsAsNone) {
  // WriteFile returns an error, so false means that the file was written. CheckInit has to report
  // the garbage once and go on without a run.
  ASSERT_FALSE(engine::WriteFile(utils.GetFullPath("42-battle.txt"), "garbage"));
  BattleIn_CheckInit();
  EXPECT_FALSE(BattleIn_GetIn());
  EXPECT_EQ(reports.Take().size(), 1u);
}

}  // namespace
}  // namespace LocalSave
