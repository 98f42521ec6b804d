// Runs in the real game, without their windows.
#include <gmock/gmock.h>

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/settings.h"
#include "modes/food_base.h"
#include "modes/release_mode_manager.h"
#include "save/battle_in.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/local_save.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

namespace {

using engine::Vec3;
using testing::ElementsAre;

BattleModuleData& State() { return BattleModuleData::Get(); }
RoomGenerateBase& Rooms() { return *GameLogic::Release()->Mode().RoomGenerate(); }
EntityHero& Hero() { return dynamic_cast<EntityHero&>(*GameLogic::Self()); }
int Monsters() { return GameLogic::Release()->Entity().GetActiveEntityCount(); }

// Does what the battle window will do.
struct Runs : GameTest, core::Answers<battle::Stage> {
  Runs() {
    play.Frames(2);
    WindowUI::CloseWindow(WindowID_Main);
  }
  void Begin() {
    ASSERT_TRUE(GameLogic::Release()->Mode().Init());
    if (CameraControlM* camera = CameraControlM::Instance()) camera->PlayStartAnimate();
    ASSERT_TRUE(play.Until(200, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));
  }
  void Begin(int mode, BattleSource source = BattleSource::eWorld) {
    State().SetMode(mode, source);
    Begin();
  }
  void Leave() {
    GameLogic::SetGameState(GameLogic::EGameState::Over);
    GameLogic::Release()->Release();
    State().PutBack();
    play.Frames(2);
  }

  void Kill() {
    auto all = GameLogic::Release()->Entity().GetEntities();
    for (auto& one : all) {
      if (one) GameLogic::SendHit_Skill(one.get(), -1'000'000'000);
    }
  }
  // What is left of those that split, too.
  void KillAll() {
    for (int i = 0; i < 20 && Monsters() > 0; ++i) {
      Kill();
      play.Frames(10);
    }
    EXPECT_EQ(Monsters(), 0);
  }
  // Walks into the far wall, where the door is.
  void GoOn() {
    const RunRoom room = *Rooms().GetRoom(Rooms().GetCurrentRoomID());
    int layer = State().GetLayer();
    for (float z = -room.playery() - 3; z < -room.playery() + 6; z += 0.1f) {
      Hero().SetPosition({0, 0, z});
      play.Frames(1);
      if (Rooms().GetCurrentRoomID() != room.RoomID || State().GetLayer() != layer) break;
    }
    play.Frames(10);
  }
};

TEST_F(Runs, AChapterFromTheFallToItsLastDoor) {
  Begin(GameMode::eLevel);
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 0);
  EXPECT_TRUE(Rooms().IsDoorOpen()) << "nobody is in the entrance";
  EXPECT_EQ(Hero().position(), Vec3{});
  std::set<std::string> maps;
  GoOn();
  for (int room = 1; room <= 20; ++room) {
    ASSERT_EQ(Rooms().GetCurrentRoomID(), room);
    EXPECT_TRUE(maps.insert(Rooms().GetRoom(room)->TMXID).second) << "no map twice";
    EXPECT_FLOAT_EQ(Hero().position().z, Rooms().GetRoom(room)->playery());
    EXPECT_GT(Monsters(), 0) << room;
    EXPECT_FALSE(Rooms().IsDoorOpen()) << room;
    KillAll();
    EXPECT_EQ(LocalSave::BattleIn_GetRoomID(), room) << "it could be taken up again here";
    EXPECT_TRUE(play.Until(120, [] { return Rooms().IsDoorOpen(); })) << room;
    GoOn();
    EXPECT_EQ(State().GetLayer(), room);
  }
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 20) << "the run is over";
  EXPECT_EQ(LocalSave::BattleIn_GetRoomID(), 0);
  EXPECT_TRUE(State().Win());
  EXPECT_GT(State().GetGold(), 0);
  EXPECT_GT(Hero().m_EntityData->Level, 3);
  Leave();
}

TEST_F(Runs, OneThatWasInterruptedGoesOnBesideTheOpenDoor) {
  Begin(GameMode::eLevel);
  GoOn();
  Hero().SetLevel(0, 3);
  State().AddEquip(LocalSave::GetNewEquipByID(30101, 3));
  State().AddEquip(LocalSave::GetNewEquipByID(30101, 4));
  KillAll();
  play.Frames(200);
  float gold = State().GetGold();
  auto record = LocalSave::Player::Get().run.record;
  Leave();
  LocalSave::Player::Get().run.record = record;  // the phone had killed the game, and it starts again
  LocalSave::BattleIn_CheckInit();
  ASSERT_TRUE(LocalSave::BattleIn_GetIn());
  Begin(GameMode::eLevel);
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 1);
  EXPECT_EQ(Monsters(), 0);
  EXPECT_TRUE(Rooms().IsDoorOpen());
  EXPECT_FLOAT_EQ(Hero().position().z, -Rooms().GetRoom(1)->playery());
  EXPECT_EQ(Hero().m_EntityData->Level, 3);
  EXPECT_LE(State().GetGold(), gold);
  ASSERT_EQ(State().GetEquips().size(), 1u);
  EXPECT_EQ(State().GetEquips()[0].Count, 7);
  EXPECT_FALSE(LocalSave::BattleIn_GetIn()) << "it has been taken up";
  GoOn();
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 2);
  Leave();
}

// What a run reads of those before it. Every line here was once a fault.
std::string Inherited() {
  const battle::ChallengeRules& rules = State().Rules();
  return Vyx::Util::Utils::FormatString(
      "mode {0} source {1} activity {2} challenge {3} wanted {4} {5} layer {6} gold {7} equips {8} heals {9} hides {10} "
      "revives {11} hits {12} boss {13} record {14} rooms {15} paused {16} in {17}",
      State().GetMode(), int(State().GetSource()), State().ActiveID(), State().GetChallenge() != nullptr,
      GameLogic::Challenge(), engine::Settings::Get().GetInt("challenge"), State().GetLayer(), State().GetGold(),
      State().GetEquips().size(), rules.RecoverHP, rules.MonsterHide, State().GetRebornCount(), State().GetHittedCount(),
      State().GetBossHPPercent(), LocalSave::BattleIn_GetRoomID(), State().HasRooms(), GameLogic::Paused(),
      LocalSave::BattleIn_GetIn());
}

TEST_F(Runs, NothingOfARunReachesTheNext) {
  Begin(GameMode::eLevel);
  std::string first = Inherited();
  Leave();
  std::string between = Inherited();
  struct {
    const char* name;
    int activity;
    bool wanted;
  } cases[] = {{"chapter", 0, false},    {"wanted", 0, true},       {"gold", 1001, false},     {"chests", 1101, false},
               {"clear", 2101, false},   {"survive", 2102, false},  {"kills", 2103, false},    {"no hits", 2104, false},
               {"bomber", 2106, false},  {"dodge", 2107, false}};
  for (auto& run : cases) {
    for (const char* end : {"won", "died", "left", "only looked at"}) {
      if (run.activity > 0) {
        State().SetActiveID(run.activity);
        State().Challenge_UpdateMode(run.activity);
      }
      if (run.wanted) {
        BattleHub::Get().challenge = true;
        engine::Settings::Get().SetInt("challenge", 1);
      }
      if (std::string(end) != "only looked at") {
        Begin();
        State().SetLayer(7);
        State().AddGold(50);
        State().AddHittedCount(1);
        if (std::string(end) == "died") {
          State().SetRebornCount(0);
          Hero().m_EntityData->mDeadRecover = 0;
          GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
          play.Frames(150);
        } else if (std::string(end) == "won") {
          GameLogic::SetPause(true);
        }
        if (std::string(end) != "died") LocalSave::BattleIn_DeInit();
        GameLogic::SetPause(false);
        Leave();
        EXPECT_EQ(Inherited(), between) << run.name << " " << end;
        play.TakeFaults();  // maps of the other modes are still to be drawn
      }
      State().SetMode(GameMode::eLevel, BattleSource::eWorld);
      if (!run.wanted || std::string(end) != "only looked at") {
        Begin();
        EXPECT_EQ(Inherited(), first) << run.name << " " << end;
      }
      LocalSave::BattleIn_DeInit();
      Leave();
    }
  }
}

TEST_F(Runs, WhatLiesAboutComesToTheHeroWhenNobodyIsLeft) {
  Begin(GameMode::eLevel);
  GoOn();
  auto peace = engine::MakeOwn<battle::Challenge>();
  peace->rules.AttackEnable = false;
  State().SetChallenge(std::move(peace));
  Hero().m_EntityData->Modify_Invincible(true);
  auto lying = [] { return GameLogic::Release()->Mode().goodsParent->GetAllBelow<FoodBase>().size(); };
  Vec3 far{0, 0, Hero().position().z + 6};
  std::vector<BattleDropData> list{{.type = FoodType::eExp, .childtype = FoodOneType::eExp02},
                                   {.type = FoodType::eGold, .childtype = FoodOneType::eGold02, .amount = 40},
                                   {.type = FoodType::eHP, .childtype = FoodOneType::eHP0020}};
  GameLogic::Release()->Mode().CreateGoods(far, list, 1);
  play.Frames(7);
  EXPECT_EQ(lying(), 3u) << "one every third frame";
  play.Frames(200);
  EXPECT_EQ(lying(), 3u) << "nobody takes it while there is a fight";
  float exp = Hero().m_EntityData->Exp, gold = State().GetGold();
  GameLogic::Release()->Entity().MonstersClear();
  Rooms().CheckOpenDoor();
  play.Frames(150);
  EXPECT_GT(Hero().m_EntityData->Exp + float(Hero().m_EntityData->Level), exp + 1);
  EXPECT_GT(State().GetGold(), gold + 39);
  EXPECT_EQ(lying(), 1u) << "a heart waits for who walks to it";
  Hero().SetPosition(GameLogic::Release()->Mode().goodsParent->GetAllBelow<FoodBase>()[0]->GetObject().Position());
  play.Frames(90);
  EXPECT_EQ(lying(), 0u);
  Leave();
}

}  // namespace
