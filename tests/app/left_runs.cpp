// Runs that the phone ends at the wrong moment: what was paid and what it was paid for are both there at the next
// start, or neither.
#include <gtest/gtest.h>

#include <source_location>

#include "app/application_event.h"
#include "battle/battle_hub.h"
#include "battle/entity_manager.h"
#include "battle/play_battle.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "modes/game_form_manager.h"
#include "modes/goods/event_goods.h"
#include "modes/run_prize.h"
#include "save/battle_in.h"
#include "save/challenges.h"
#include "save/equips.h"
#include "save/local_save.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "screens/guide/guide_manager.h"
#include "sdk/local_publisher.h"
#include "sdk/pay_and_ad_utils.h"
#include "skills/change_energy_manager.h"
#include "tables/activities.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "tests/harness/battle.h"
#include "tests/harness/game.h"
#include "tests/harness/phone.h"
#include "ui/window_ui.h"

namespace {

// Plays runs on a simulated phone, kills the game at a chosen moment and compares the save with
// what the next check_app_start makes of it. Begin fills the keys and waits until the run is under
// way, NextRoom clears one room, and KillAndGoOn restarts and accepts the offer to continue.
// Several tests repeat with growing numbers of frames before the kill, so that it can fall on
// either side of the write: both outcomes are right, a mixture is not. Helpers report through
// Need, which throws, because an ASSERT would leave the helper and let the test run on.
struct LeftRuns : testing::Test {
  LeftRuns() { LocalSave::UserInfo_SetKey(20); }
  ~LeftRuns() override {
    // What the game itself has complained about fails the test too, even if every expectation
    // held.
    for (const std::string& fault : phone.play->TakeFaults()) ADD_FAILURE() << fault;
  }
  static int Owned(int item) {
    auto one = LocalSave::GetPropByID(item);
    return one ? one->Count : 0;
  }

  // The default argument is evaluated at the call, so the message names the place that failed and
  // not this helper.
  static void Need(bool holds, std::source_location where = std::source_location::current()) {
    if (!holds) throw std::runtime_error("line " + std::to_string(where.line()));
  }
  // A hero alone is not enough: the loading window must be gone and the room running, or taps and
  // hits would come too early.
  bool Landed() {
    return phone.Until(600, [] {
      return GameLogic::Self() && !Open(WindowID_BattleLoad) &&
             GameLogic::Release()->Game().roomState == RoomState::Runing;
    });
  }
  void Begin() {
    LocalSave::UserInfo_SetKey(20);
    // Puts the 20 keys on file before the run takes its share. Otherwise a kill could bring back
    // an older count, and a test could not tell whether the run was paid.
    LocalSave::Player::Get().thread.Flush();
    Need(phone.play->BeginRun());
    Need(Landed());
  }
  // The phone kills the game, and the player wants to go on.
  void KillAndGoOn() {
    phone.Kill();
    Need(ApplicationEvent::Instance()->check_app_start());
    Need(Open(WindowID_CheckBattleIn));
    // The window gets a few frames before its button is tapped.
    phone.Pass(5);
    Need(phone.play->Tap("Button_Sure"));
    Need(Landed());
  }
  static int Achievement() { return Tables().Achieve_Achieve().GetStageList(1, false)[0]; }
  void KillMonsters() {
    // One round may not be enough, as more monsters can appear after the first have fallen. The
    // limit of 20 keeps one that will not die from holding the test forever.
    for (int i = 0; i < 20 && GameLogic::Release()->Entity().GetActiveEntityCount() > 0; ++i) {
      auto all = GameLogic::Release()->Entity().GetEntities();
      for (auto& one : all) {
        if (one) GameLogic::SendHit_Body(one.get(), &Hero(), -1'000'000'000);
      }
      phone.Pass(10);
    }
  }
  // Through the door, and fights until the next one opens.
  void NextRoom() {
    Rooms().IsBattleLoad();
    Rooms().EnterDoor();
    phone.Pass(5);
    if (Rooms().GetRoom(State().GetCurrentRoomID())->IsBossRoom()) {  // it is introduced first
      // The tap is itself the condition: it is tried until the button is there to be hit.
      Need(phone.Until(900, [&] { return phone.play->Tap("StartChallengeBoss"); }));
      phone.Pass(60);
    }
    KillMonsters();
    Need(phone.Until(200, [] { return Rooms().IsDoorOpen(); }));
  }
  void Die() {
    // Set before the blow, so that no recovery at death keeps the hero up. A loss of MaxHP is
    // enough at any health.
    Hero().m_EntityData->mDeadRecover = 0;
    Hero().ChangeHP(nullptr, -Hero().m_EntityData->MaxHP);
  }

  // As a member it is there before the constructor's body sets the keys, and still there when the
  // destructor's body takes its faults.
  Phone phone;
};

TEST_F(LeftRuns, TheKeysAndTheRunTheyPayFor) {
  for (int frames : {1, 3, 6, 12, 30, 60, 120}) {
    LocalSave::UserInfo_SetKey(20);
    LocalSave::Player::Get().thread.Flush();
    ASSERT_TRUE(phone.play->BeginRun());
    ASSERT_TRUE(phone.Until(300, [] { return Open(WindowID_BattleLoad); }));
    phone.Pass(frames);
    phone.Kill();
    // The save is read after the kill, so this tells what reached the file and not what the game
    // had in memory.
    bool paid = LocalSave::GetKey() < 20;
    EXPECT_EQ(ApplicationEvent::Instance()->check_app_start(), paid) << frames;
    EXPECT_EQ(Open(WindowID_CheckBattleIn), paid) << frames;
    // Up to 6 frames the payment may be lost, if the run is lost with it. From 12 on it has to be
    // on file.
    EXPECT_TRUE(paid || frames < 12);
    if (!paid) continue;
    phone.Pass(5);
    ASSERT_TRUE(phone.play->Tap("Button_Sure"));
    ASSERT_TRUE(Landed());
    EXPECT_EQ(LocalSave::GetKey(), 20 - GameConfig::GetModeLevelKey()) << "they are not paid twice";
    // Drops the run that was taken up and goes back to the menu, from where the next round has to
    // start.
    LocalSave::BattleIn_DeInit();
    WindowUI::ShowWindow(WindowID_Main);
    phone.Pass(60);
  }
}

TEST_F(LeftRuns, WhoIsAskedToGetUpAgainIsPaidAtTheNextStart) {
  Begin();
  NextRoom();
  Rooms().IsBattleLoad();
  Rooms().EnterDoor();
  State().AddGold(120);
  State().AddEquip(LocalSave::GetNewEquipByID(30101, 2));
  // Doubles what the run has won: the 2 scrolls count as 4 below, and the 120 gold as 240.
  State().SetRewardType(TurnTableType::Reward_All2);
  Die();
  ASSERT_TRUE(phone.Until(300, [] { return Open(WindowID_BattleReborn); }));
  phone.Pass(15);
  // Read while the question is still open, so nothing has been paid yet. After the kill these are
  // the values to measure the prize against.
  int64_t gold = LocalSave::GetGold(), won = int64_t(State().GetGold()) * 2;
  int level = LocalSave::GetLevel(), scrolls = Owned(30101);
  int64_t exp = LocalSave::GetExp();
  // The first start pays and shows the result. The second must find nothing to do, and the exact
  // count of scrolls would give a second payment away.
  for (int start = 1; start <= 2; ++start) {
    phone.Kill();
    EXPECT_EQ(ApplicationEvent::Instance()->check_app_start(), start == 1);
    EXPECT_FALSE(Open(WindowID_CheckBattleIn)) << "it cannot be taken up again";
    EXPECT_GE(LocalSave::GetGold(), gold + won);
    EXPECT_LT(LocalSave::GetGold(), gold + won + 300) << "what a level brings";
    EXPECT_EQ(Owned(30101), scrolls + 4);
    // Pairs compare the level first and experience only on a tie, so level 2 with 10 is more than
    // level 1 with 90.
    EXPECT_GT(std::pair(LocalSave::GetLevel(), LocalSave::GetExp()), std::pair(level, exp));
    EXPECT_EQ(LocalSave::mStage().MaxLevel, 1);
    EXPECT_EQ(phone.Until(200, [] { return Open(WindowID_GameOver); }), start == 1);
  }
}

TEST_F(LeftRuns, AResultIsThereWithItsPrizeAndTheMenuComesBack) {
  Begin();
  NextRoom();
  State().AddGold(50);
  Die();
  ASSERT_TRUE(phone.Until(300, [] { return Open(WindowID_BattleReborn); }));
  phone.Kill();
  ASSERT_TRUE(ApplicationEvent::Instance()->check_app_start());
  // The condition does the work: it closes a level-up window that lies in front, and ends only
  // when the result's own button has been hit.
  ASSERT_TRUE(phone.Until(3000, [&] {
    if (Open(WindowID_LevelUp)) phone.play->Tap("mCloseCtrl/child/Button_Close");
    return phone.play->Tap("GameOverLevel/Button_Close");
  }));
  ASSERT_TRUE(phone.Until(600, [] { return Open(WindowID_Main) && !Open(WindowID_BattleLoad); }));
  phone.Pass(200);
  // Nothing of the old run may stay behind: neither its pause nor its gold, and the menu must show
  // the gold that is really owned.
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_EQ(State().GetGold(), 0);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, LocalSave::GetGold());
  ASSERT_TRUE(phone.play->BeginRun());
  EXPECT_TRUE(Landed());
}

TEST_F(LeftRuns, APrizeAndTheEndOfItsRun) {
  for (int frames : {0, 1, 2, 3, 4, 6, 12}) {
    Begin();
    NextRoom();
    phone.Pass(150);
    State().AddGold(500);
    // Writes the run with its 500 gold. From here the file holds an unpaid run, and what follows
    // has to replace it by the prize in one step.
    GameLogic::Release()->Mode().KeepRun();
    LocalSave::Player::Get().thread.Flush();
    int64_t gold = LocalSave::GetGold();
    EndRun();
    phone.Pass(frames);
    phone.Kill();
    bool paid = LocalSave::GetGold() >= gold + 500;
    // Exactly one of the two may be there. Gold and run together could be cashed in twice; neither
    // would mean that the prize is lost.
    EXPECT_EQ(LocalSave::BattleIn_GetIn(), !paid) << frames;
    EXPECT_TRUE(paid || frames < 12);
    LocalSave::BattleIn_DeInit();
  }
}

TEST_F(LeftRuns, AWantedBossWhoWasBeaten) {
  for (bool beaten : {false, true}) {
    GuideManager::Get().bBattleNeedGuide = false;
    ASSERT_TRUE(LocalSave::mWanted().Hunt(0));
    // Stores the challenge in the hub and fails if there is none.
    ASSERT_TRUE(BattleHub::Get().challenge = GameLogic::PlayYarrik_Main());
    ASSERT_TRUE(Landed());
    State().AddGold(120);
    if (beaten) NextRoom();
    int64_t gold = LocalSave::GetGold();
    phone.Pass(30);
    // A true answer means failure here. With all of it written, the moment of the kill no longer
    // matters, only whether the boss was beaten.
    EXPECT_FALSE(engine::Settings::Get().Flush(std::chrono::seconds(5)));
    phone.Kill();
    EXPECT_EQ(LocalSave::mWanted().IsBeaten(0), beaten);
    EXPECT_EQ(ApplicationEvent::Instance()->check_app_start(), beaten);
    // Both rounds pick up 120 gold, but only the beaten boss makes it the player's own.
    EXPECT_EQ(LocalSave::GetGold() >= gold + 120, beaten);
    EXPECT_FALSE(Open(WindowID_CheckBattleIn)) << "it cannot be taken up again";
  }
}

// Only chapters can go on: keys, tries and runs of the day were gone with all others.
TEST_F(LeftRuns, WhatARunHasCostThatCannotGoOn) {
  GuideManager::Get().bBattleNeedGuide = false;
  struct {
    const char* name;
    // Reads how many are left of whatever this kind costs: keys, tries or runs of the day.
    std::function<int()> left;
    // Spends one share of it and starts the run.
    std::function<void()> begin;
  } kinds[] = {{"achievement", &LocalSave::GetKey, [] { GameLogic::PlayBattle_Achieve(Achievement()); }},
               {"wanted boss", [] { return LocalSave::mWanted().ChallengesMake.Left(LocalSave::WantedData::kTries); },
                [] {
                  Need(LocalSave::mWanted().Hunt(0));
                  Need(BattleHub::Get().challenge = GameLogic::PlayYarrik_Main());
                }},
               {"event", [] { return LocalSave::GetActiveCount(0); },
                [] {
                  // The day's run is taken before the battle is set up, in the same order as the
                  // boss is hunted before the fight starts.
                  Need(LocalSave::BeginActive(0));
                  GameLogic::PlayBattle_Chosen([](BattleModuleData& run) {
                    auto& row = *Tables().Stage_Level_activity().GetDifficults()[0].rows[0];
                    run.SetActiveID(row.ID);
                    run.SetMode(row.GetMode(), BattleSource::eActivity);
                  });
                }}};
  for (auto& [name, left, begin] : kinds) {
    SCOPED_TRACE(name);
    for (int frames : {1, 4, 12, 60, 400}) {
      const int before = left();
      LocalSave::Player::Get().thread.Flush();
      begin();
      // The price is gone as soon as the run begins. Without this check a run that cost nothing
      // would pass the comparison below.
      ASSERT_LT(left(), before);
      phone.Pass(frames);
      phone.Kill();
      // Set again after each kill, so that the restarted game does not bring a guide between.
      GuideManager::Get().bBattleNeedGuide = false;
      EXPECT_FALSE(ApplicationEvent::Instance()->check_app_start()) << frames;
      EXPECT_EQ(left(), before) << frames;
      // The start has already given the price back, so a second call must find nothing to return.
      EXPECT_FALSE(LocalSave::mPaidRun().GiveBack()) << "once";
    }
    const int before = left();
    begin();
    ASSERT_TRUE(phone.Until(900, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
    // The result is what makes the price final: the same kill that gave it back above must now
    // leave it spent.
    PayRun();
    const int after = left();
    EXPECT_LT(after, before);
    phone.Pass(12);
    phone.Kill();
    GuideManager::Get().bBattleNeedGuide = false;
    ApplicationEvent::Instance()->check_app_start();
    EXPECT_EQ(left(), after) << "it has its result";
  }
}

// They came back, but still counted as spent: four sudden ends were a gift.
TEST_F(LeftRuns, KeysThatComeBackWereNotSpent) {
  const int most = Tables().daily_Task().GetBeanById(LocalSave::DailyTasks::KeysSpent)->Amount;
  // With most - 1 a single key completes the task, so the return has to undo its completion as
  // well as its progress. With 0 only the progress is at stake.
  for (int before : {0, most - 1}) {
    LocalSave::mDailyTasks().tasks[0] = {.id = LocalSave::DailyTasks::KeysSpent, .progress = before};
    const int power = LocalSave::mActivity().power;
    GameLogic::PlayBattle_Achieve(Achievement());
    phone.Pass(60);
    // Makes sure that the keys did count as spent; otherwise finding the old value after the
    // restart would prove nothing.
    EXPECT_GT(LocalSave::mActivity().power, power);
    phone.Kill();
    GuideManager::Get().bBattleNeedGuide = false;
    ApplicationEvent::Instance()->check_app_start();
    EXPECT_EQ(LocalSave::GetKey(), 20);
    EXPECT_EQ(LocalSave::mActivity().power, power);
    EXPECT_EQ(LocalSave::mDailyTasks().tasks[0].progress, before);
    EXPECT_EQ(LocalSave::mDailyTasks().tasks[0].state, LocalSave::DailyTasks::Open);
  }
}

// The code was used up, or its gold was there, but not always both.
TEST_F(LeftRuns, AGiftCodeAndWhatItBrings) {
  phone.Pass(30);
  for (int frames : {1, 2, 3, 4, 6, 12}) {
    // Each round needs a code of its own, since the one before has been used up.
    const std::string code = "CODE" + std::to_string(frames);
    Need(!engine::WriteFile(engine::Files::Get().Path(LocalPublisher::kGiftCodes),
                            "{\"" + code + "\": [\"1_50001_500\"]}"));
    const int64_t gold = LocalSave::GetGold();
    // Sent twice with a kill after each, and a third time in peace. Whichever attempt gets
    // through, the sum must be 500: less means a code used up for nothing, more means one paid
    // twice.
    for (int times = 0; times < 2; ++times) {
      SDKTool::PayAndAdUtils::Instance()->doSendCdk(code, {});
      phone.Pass(frames);
      phone.Kill();
      phone.Pass(30);
    }
    SDKTool::PayAndAdUtils::Instance()->doSendCdk(code, {});
    phone.Pass(30);
    EXPECT_EQ(LocalSave::GetGold(), gold + 500) << frames;
  }
}

TEST_F(LeftRuns, ALifeAndItsPrice) {
  for (int frames : {0, 1, 3, 6, 12}) {
    LocalSave::UserInfo_SetDiamond(100);
    Begin();
    NextRoom();
    LocalSave::AddbattleInrebornNumber();  // the first one is free
    Die();
    ASSERT_TRUE(phone.Until(300, [] { return Open(WindowID_BattleReborn); }));
    phone.Pass(40);
    ASSERT_TRUE(phone.play->Tap("Button_Buy"));
    phone.Pass(frames);
    phone.Kill();
    bool paid = LocalSave::GetDiamond() < 100;
    // A life that was paid for must leave a run to go on with. Unpaid, the hero stays dead and
    // there is none.
    EXPECT_EQ(LocalSave::BattleIn_GetIn(), paid) << frames;
    // The purchase adds one to the count, from 2 to 3, and must be saved together with the
    // diamonds.
    EXPECT_EQ(LocalSave::battleInrebornNumber(), paid ? 3 : 2) << frames;
    EXPECT_TRUE(paid || frames < 12);
    LocalSave::BattleIn_DeInit();
  }
}

TEST_F(LeftRuns, WhatWasPickedUpAndAsManySkillsAsLevels) {
  Begin();
  NextRoom();
  size_t learned = Hero().GetSkillList().size();
  float gold = State().GetGold();
  GameLogic::Release()->Mode().CreateGoods(
      Hero().position(), {{.type = FoodType::eGold, .childtype = FoodOneType::eGold02, .amount = 40}}, 1);
  // Waits until the gold has reached the hero, so that it belongs to the run before the run is
  // written.
  ASSERT_TRUE(phone.Until(300, [&] { return State().GetGold() >= gold + 40; }));
  // Enough for several levels at once. Each of them owes a choice of a skill, and the kill falls
  // in the middle of these choices.
  Hero().m_EntityData->AddExp(120);
  GameLogic::Release()->Mode().TakeDropped();
  GameLogic::Release()->Mode().KeepRun();
  int level = Hero().m_EntityData->Level;
  ASSERT_GT(level, 3);
  auto choose = [&] {
    Need(phone.Until(1500, [] { return Open(WindowID_ChooseSkill); }));
    phone.Pass(140);
    Need(phone.play->Tap("Column1"));
  };
  choose();
  ASSERT_TRUE(phone.Until(1500, [] { return Open(WindowID_ChooseSkill); }));
  phone.Pass(60);
  // The second choice is on the screen but not made. The restart must offer the same skills again,
  // or a kill would be a way to draw new ones.
  auto offered = LocalSave::BattleIn_GetLevelUpSkills();
  KillAndGoOn();
  EXPECT_GE(State().GetGold(), gold + 40);
  phone.Pass(2);
  EXPECT_EQ(Hero().m_EntityData->Level, level);
  // One choice was made before the kill, so one skill more is there, while the level already
  // counts in full.
  EXPECT_EQ(Hero().GetSkillList().size(), learned + 1);
  ASSERT_TRUE(phone.Until(1500, [] { return Open(WindowID_ChooseSkill); }));
  EXPECT_EQ(LocalSave::BattleIn_GetLevelUpSkills(), offered);
  // A hero of level 5 is owed 4 choices. One was made before the kill, so the loop makes the other
  // 3.
  for (int left = level - 2; left > 0; --left) choose();
  phone.Pass(300);
  EXPECT_FALSE(Open(WindowID_ChooseSkill));
  EXPECT_EQ(Hero().GetSkillList().size(), learned + size_t(level) - 1);
  // With no choice left open, another restart must neither ask again nor lose a skill.
  KillAndGoOn();
  phone.Pass(300);
  EXPECT_FALSE(Open(WindowID_ChooseSkill));
  EXPECT_EQ(Hero().m_EntityData->Level, level);
  EXPECT_EQ(Hero().GetSkillList().size(), learned + size_t(level) - 1);
}

TEST_F(LeftRuns, WhoWaitsWithAnOfferUntilItIsUsed) {
  // Looks the figure up each time, because a restart builds the scene anew and an old pointer
  // would lead nowhere.
  auto figure = [] { return engine::Scene::Get().FindComponent<EventWindowCtrl>(); };
  Begin();
  Hero().m_EntityData->MaxLevel = 1;  // no choice comes between
  NextRoom();
  GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9001, 5, 3);
  ASSERT_TRUE(figure());
  GameLogic::Release()->Mode().KeepRun();
  phone.Pass(60);
  KillAndGoOn();
  ASSERT_TRUE(figure());
  engine::Vec3 place = figure()->GetObject().Position();
  size_t learned = Hero().GetSkillList().size();
  phone.Pass(120);
  // Standing where the figure stands is what opens its window.
  Hero().SetPosition(place);
  WindowID window = WindowID(figure()->windowID);
  ASSERT_TRUE(phone.Until(200, [&] { return Open(window); }));
  phone.Pass(30);
  // The window was open but nothing chosen, so the figure must wait at the same place.
  KillAndGoOn();
  ASSERT_TRUE(figure()) << "nothing was taken";
  EXPECT_EQ(figure()->GetObject().Position(), place);
  phone.Pass(120);
  Hero().SetPosition(place);
  ASSERT_TRUE(phone.Until(200, [&] { return Open(window); }));
  phone.Pass(30);
  ASSERT_TRUE(phone.play->Tap("Panel/Skill/Button"));
  phone.Pass(60);
  EXPECT_EQ(Hero().GetSkillList().size(), learned + 1);
  // Now the offer has been used: the skill stays and the figure must not come back.
  KillAndGoOn();
  EXPECT_FALSE(figure());
  EXPECT_EQ(Hero().GetSkillList().size(), learned + 1);
}

// Whoever had just paid a demon for one skill more was not asked which.
TEST_F(LeftRuns, TheChoiceThatAnOpenMindBrings) {
  constexpr int kOpenMind = 1004;
  Begin();
  Hero().m_EntityData->MaxLevel = 1;  // no choice comes between
  NextRoom();
  // Takes the other seven rows out, so that the demon can offer only this one.
  for (int row = 1001; row <= 1008; ++row) {
    if (row != kOpenMind) GameLogic::Release()->Form().RemoveID(GameFormManager::DemonSkill, row);
  }
  WindowUI::ShowWindow(WindowID_EventDemon);
  phone.Pass(190);
  // Despite its name this button closes the deal: the choice of a skill is owed from here on.
  ASSERT_TRUE(phone.play->Tap("Panel/buttonClose"));
  phone.Pass(8);
  // The kill has to fall between the deal and the window, when only the save knows that a choice
  // is due.
  ASSERT_FALSE(Open(WindowID_ChooseSkill));
  KillAndGoOn();
  ASSERT_TRUE(phone.Until(60, [] { return Open(WindowID_ChooseSkill); }));
  const size_t skills = Hero().GetSkillList().size();
  phone.Pass(300);
  EXPECT_TRUE(phone.play->Tap("Column1"));
  phone.Pass(60);
  EXPECT_EQ(Hero().GetSkillList().size(), skills + 1);
  // The choice has been made, so a further restart must not ask for it again.
  KillAndGoOn();
  phone.Pass(60);
  EXPECT_FALSE(Open(WindowID_ChooseSkill)) << "once";
}

// The health that a potion had brought was gone, and after a second potion the shop.
TEST_F(LeftRuns, APotionWithItsHealthAndTheShopThatHasMore) {
  constexpr int kPotions = 9007;
  LocalSave::Give({LocalSave::Coins(100'000), LocalSave::Diamonds(500)});
  Begin();
  NextRoom();
  Hero().m_EntityData->MaxLevel = 1;  // no choice comes between
  for (int bought = 0; bought < 2; ++bought) {
    // Only the first round places the shop. In the second it has to come back out of the save.
    if (bought == 0) GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(kPotions, 5, 3);
    auto* shop = engine::Scene::Get().FindComponent<EventWindowCtrl>();
    ASSERT_TRUE(shop);
    phone.Pass(120);
    Hero().SetPosition(shop->GetObject().Position());
    ASSERT_TRUE(phone.Until(200, [] { return Open(WindowID_EventFirstShop); }));
    phone.Pass(30);
    // Brings the health to exactly 100, whatever it was: at 600 the change is -500. This leaves
    // room for the potion to heal.
    Hero().ChangeHP(nullptr, 100 - Hero().m_EntityData->CurrentHP);
    ASSERT_TRUE(phone.play->Tap("Button_Buy"));
    const int64_t health = Hero().m_EntityData->CurrentHP;
    phone.Pass(12);
    KillAndGoOn();
    EXPECT_EQ(Hero().m_EntityData->CurrentHP, health);
    // The potions bought are kept with the run: one after the first restart, two after the second.
    EXPECT_EQ(LocalSave::BattleIn_GetPotions().size(), size_t(bought) + 1);
  }
  EXPECT_TRUE(engine::Scene::Get().FindComponent<EventWindowCtrl>());
}

// With its result on the screen the phone was put away: the wheel waited again, as often as one liked.
TEST_F(LeftRuns, WheelsThatHaveStoppedPayOnce) {
  auto figure = [] { return engine::Scene::Get().FindComponent<EventWindowCtrl>(); };
  // Putting the phone away makes the game write its state, which is a different path from a sudden
  // kill.
  auto putAway = [&] {
    for (int times = 0; times < 2; ++times) ApplicationEvent::Instance()->AppPaused(true);  // the first start is none
    phone.Pass(12);
  };
  Begin();
  NextRoom();
  for (int id : {9013, 9010, 9002, 9013, 9002}) {  // gold or diamonds, what the end is worth, experience or a skill
    SCOPED_TRACE(id);
    Hero().m_EntityData->MaxLevel = 1;  // no choice comes between
    GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(id, 5, 3);
    ASSERT_TRUE(figure());
    phone.Pass(120);
    Hero().SetPosition(figure()->GetObject().Position());
    WindowID window = WindowID(figure()->windowID);
    ASSERT_TRUE(phone.Until(200, [&] { return Open(window); }));
    phone.Pass(30);
    putAway();
    KillAndGoOn();
    ASSERT_TRUE(figure()) << "it has not been turned";
    // The restart has made a new hero, so the limit has to be set once more.
    Hero().m_EntityData->MaxLevel = 1;
    phone.Pass(120);
    Hero().SetPosition(figure()->GetObject().Position());
    ASSERT_TRUE(phone.Until(200, [&] { return Open(window); }));
    phone.Pass(30);
    ASSERT_TRUE(phone.play->Tap("Panel/Button_Start"));
    // The save no longer has the wheel as met, though its window is still open. This is the moment
    // when the prize must already be in the same save.
    ASSERT_TRUE(phone.Until(1000, [] { return LocalSave::Player::Get().run.met.id == 0; }));
    ASSERT_TRUE(Open(window));
    // Taken after the wheel has paid and before the restart. Any difference afterwards is a prize
    // lost or paid again.
    const float gold = State().GetGold(), exp = Hero().m_EntityData->Exp;
    const int64_t diamonds = LocalSave::GetDiamond();
    const size_t learned = Hero().GetSkillList().size();
    const auto reward = State().GetRewardType();
    putAway();
    KillAndGoOn();
    EXPECT_FALSE(figure());
    EXPECT_EQ(State().GetGold(), gold);
    EXPECT_EQ(Hero().m_EntityData->Exp, exp);
    EXPECT_EQ(LocalSave::GetDiamond(), diamonds);
    EXPECT_EQ(Hero().GetSkillList().size(), learned);
    EXPECT_EQ(State().GetRewardType(), reward);
  }
}

// The room was won, and all that it had brought still lay there.
TEST_F(LeftRuns, WhatFliesToTheHeroWhenThePhoneIsPutAway) {
  Begin();
  // Goes in by hand, because NextRoom would wait for the door and give what was dropped time to
  // reach the hero.
  Rooms().IsBattleLoad();
  Rooms().EnterDoor();
  phone.Pass(5);
  const float before = State().GetGold();
  KillMonsters();
  for (int times = 0; times < 2; ++times) ApplicationEvent::Instance()->AppPaused(true);  // the first start is none
  // Read after the pause, which has to credit what still lay on the floor. The restart must then
  // show the same sum.
  const float gold = State().GetGold();
  const int level = Hero().m_EntityData->Level;
  EXPECT_GT(gold, before);
  phone.Pass(12);
  KillAndGoOn();
  phone.Pass(2);
  EXPECT_EQ(State().GetGold(), gold);
  EXPECT_EQ(Hero().m_EntityData->Level, level);
  EndRun();
  // The run has ended but its prize may still be on the way. Putting the phone away must settle
  // it, so no run is left to take up.
  ApplicationEvent::Instance()->AppPaused(true);
  phone.Pass(12);
  phone.Kill();
  EXPECT_FALSE(LocalSave::BattleIn_GetIn()) << "it is paid";
}

// A boss that had just fallen had nobody behind it when the run went on.
TEST_F(LeftRuns, WhoComesWithTheDoorBehindABoss) {
  Begin();
  Hero().m_EntityData->MaxLevel = 1;
  // Clears four rooms, so that the next door leads to the boss in room 5.
  for (int room = 1; room <= 4; ++room) NextRoom();
  Rooms().IsBattleLoad();
  Rooms().EnterDoor();
  ASSERT_TRUE(phone.Until(900, [&] { return phone.play->Tap("StartChallengeBoss"); }));
  phone.Pass(60);
  KillMonsters();
  // The boss is dead and the door still shut, so whoever comes with the door has not appeared yet.
  // The restart has to bring that figure.
  ASSERT_FALSE(Rooms().IsDoorOpen());
  phone.Pass(12);
  KillAndGoOn();
  EXPECT_EQ(State().GetCurrentRoomID(), 5);
  auto all = engine::Scene::Get().FindComponents<EventWindowCtrl>();
  ASSERT_EQ(all.size(), 1u);
  EXPECT_EQ(all[0]->place.id, 9008);
  phone.Pass(60);
  KillAndGoOn();
  // Restarting once more must not add a second figure beside the first.
  EXPECT_EQ(engine::Scene::Get().FindComponents<EventWindowCtrl>().size(), 1u);
}

// The other form's health was taken for the hero's own.
TEST_F(LeftRuns, TheHerosOwnHealth) {
  Begin();
  NextRoom();
  // Brings the hero to exactly 10, low enough to be told from the other form's health.
  Hero().ChangeHP(nullptr, 10 - Hero().m_EntityData->CurrentHP);
  ChangeEnergyManager::Get().AddEnergy(ChangeEnergyManager::FULL);
  ChangeEnergyManager::Get().ChangeZorvik();
  phone.Pass(120);
  // The other form is in the fight now with more health than 10, and that number must not be
  // written as the hero's.
  EXPECT_GT(Hero().m_EntityData->CurrentHP, 10);
  KillAndGoOn();
  EXPECT_EQ(Hero().m_EntityData->CurrentHP, 10);
}

}  // namespace
