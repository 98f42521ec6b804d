// A new player's first run, as it is played.
#include <unistd.h>

#include <filesystem>

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "battle/release_manager.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "media/language_manager.h"
#include "modes/run_prize.h"
#include "player/phone.h"
#include "player/player.h"
#include "save/battle_in.h"
#include "save/cards.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/local_save.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/battle/battle_talk.h"
#include "screens/guide/guide_manager.h"
#include "screens/guide/pointer.h"
#include "screens/main/main_window.h"
#include "skills/change_energy_manager.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "tests/harness/game.h"

namespace {

// Plays a new player's first run and checks that it teaches, costs no keys, holds nobody up and
// counts as done at the right moment. The fixture skips the film and stays in one sitting, with a
// TestPlayer or single taps moving the run on. The other tests use a TestPhone on a folder of
// their own, because they kill the game and go on from what was saved. There the order of flush,
// frames and Kill() decides what the next start finds.
struct TutorialTest : GameTest {
  TutorialTest() : GameTest(Game::Opening::Shown) {
    play.Frames(30);
    EXPECT_TRUE(play.Tap("Button_Skip"));
  }
  static const EntityManager::List& Enemies() { return GameLogic::Release()->Entity().GetEntities(); }
  static void Strike(float part) {  // of what the first enemy had at first
    // Needs at least one enemy, as front() of an empty list is undefined.
    EntityBase& enemy = *Enemies().front();
    // A negative hit takes health. With a MaxHP of 1000 and a part of 0.25 this sends -250,
    // whatever the enemy has left.
    GameLogic::SendHit_Skill(&enemy, -int64_t(float(enemy.m_EntityData->MaxHP) * part), 0);
  }
  bool Shown(const char* name) {
    // A name that is not in the scene counts as not shown, so callers can ask before the object
    // exists.
    engine::Object* object = engine::Scene::Get().Find(name);
    return object && object->Active();
  }
  // Through the words, up to what is to be tried.
  void ReadUpTo(const char* hand) {
    // Two lines stop the game, and each has to be tapped away. A failed ASSERT leaves this
    // function but not the calling test.
    for (int lines = 0; lines < 2; ++lines) {
      ASSERT_TRUE(play.Until(60, [] { return GameLogic::Paused(); }));
      ASSERT_TRUE(play.Tap("ButtonCtrl_TalkNext"));
      play.Frames(4);
    }
    play.Frames(60);
    EXPECT_FALSE(GameLogic::Paused()) << "the rest is called out in the fight";
    // Both are needed: the object that points has to be visible and the fight has to stand still,
    // or a tap would come too early.
    ASSERT_TRUE(play.Until(1200, [&] { return Shown(hand) && GameLogic::Paused(); }));
  }
};

TEST_F(TutorialTest, LeadsFromTheFilmThroughTenRoomsToTheFirstPieceAndTheFirstTalent) {
  TestPlayer player(play, TestPlayer::Good);
  player.onFrame = [&](const TestPlayer::Room& room, int frame) {
    // Up to room 3 the player fights by itself. From room 4 on, each 60th frame takes the first
    // enemy's full health. The tests for pause and for an empty list come first, because Strike()
    // uses front().
    if (room.id > 3 && frame % 60 == 0 && !GameLogic::Paused() && !Enemies().empty()) Strike(1);  // seen enough
  };
  std::vector<std::string> ends;
  // The callback notes how each room ended, which gives eleven entries with the win as the last.
  EXPECT_TRUE(player.PlayOn([&](const TestPlayer::Room& room) { ends.push_back(room.end); }));
  ASSERT_EQ(ends.size(), 11u);
  EXPECT_EQ(ends.back(), "won");
  EXPECT_FALSE(GuideManager::Get().GetNeedGuide());
  EXPECT_EQ(LocalSave::SaveExtra().guidebattleProcess, 1);

  // From here on the menu's hand leads. Following it has to end the equipment tour, draw a talent
  // and leave pages 0 to 4 open.
  play.FollowHand();
  EXPECT_EQ(GuideManager::Get().mEquip.process(), LocalSave::Tours::Over);
  EXPECT_FALSE(LocalSave::GetNoCard());
  for (int page : {0, 1, 2, 3, 4}) EXPECT_TRUE(MainModuleCtrl::CanGoto(page)) << page;
}

TEST_F(TutorialTest, TheArrowOnTheFloorStepsAsideForTheHero) {
  ASSERT_TRUE(play.Until(1200, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
  auto* arrow = engine::Scene::Get().FindComponent<GuideArrowCtrl>();
  auto* talk = engine::Scene::Get().FindComponent<BattleTalkCtrl>();
  ASSERT_TRUE(arrow && talk);
  auto seen = [&](float away) {
    // Puts the hero beside the arrow, at its mindis plus the given distance along x.
    GameLogic::Self()->SetPosition(arrow->GetObject().Position() + engine::Vec3{arrow->mindis + away, 0, 0});
    for (int frame = 0; frame < 30; ++frame) talk->Act(), play.Frames(1);  // nobody listens
    // The arrow is judged by its scale and not by being active; above half its size it counts as
    // seen.
    return arrow->GetObject().Find("arrowparent/arrow")->LocalScale().x > 0.5f;
  };
  // The order of these four matters, as the arrow hides and returns at different distances. It is
  // gone at -0.3, still gone at 0.7, back at 1.2 and still there at 0.7. The same 0.7 gives both
  // answers, depending on where the hero came from.
  EXPECT_FALSE(seen(-0.3f));
  EXPECT_FALSE(seen(0.7f)) << "it does not flicker";
  EXPECT_TRUE(seen(1.2f));
  EXPECT_TRUE(seen(0.7f));
}

// The fight stood still for ever when what was asked for could not be done.
TEST_F(TutorialTest, NobodyIsHeldByWhatCannotBeDone) {
  TestPlayer player(play, TestPlayer::Good);
  bool there = false;
  // Set anew in each frame and read by stop, so PlayOn() ends once the third room is reached. Its
  // result is not checked, since the run is left unfinished on purpose.
  player.onFrame = [&](const TestPlayer::Room& room, int) { there = room.id == 3; };
  player.stop = [&] { return there; };
  player.PlayOn([](auto&) {});
  EXPECT_GT(GameLogic::Self()->m_EntityData->Level, 1) << "with a skill that was chosen before the door";
  ASSERT_TRUE(play.Until(180, [&] { return Shown("tipStartText"); }));
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_TRUE(play.Tap("StartChallengeBoss"));
  ReadUpTo("changeGuide");
  // While the change is asked for, the words cannot be tapped away; pressing Button_Change is what
  // lets the fight go on.
  EXPECT_FALSE(play.Tap("ButtonCtrl_TalkNext")) << "the other form is to be tried";
  EXPECT_TRUE(play.Tap("Button_Change"));
  EXPECT_FALSE(GameLogic::Paused());
  play.Frames(60);
  EXPECT_FALSE(GameLogic::Paused());

  // Now the change cannot be made when the next words ask for it, which is the case that must not
  // hold the player.
  ChangeEnergyManager::Get().CloseOnClick();  // the skill has just been used
  // Brings the first enemy down to about 30 percent: at 0.9 it takes 0.6 of the full health and
  // leaves 0.3.
  Strike(Enemies().front()->m_EntityData->GetHPPercent() - 0.3f);
  ASSERT_TRUE(play.Until(60, [] { return GameLogic::Paused(); }));
  // No hand for the change may appear this time, and tapping through the words has to be enough to
  // set the fight going.
  EXPECT_FALSE(Shown("changeGuide1"));
  while (GameLogic::Paused()) ASSERT_TRUE(play.Tap("ButtonCtrl_TalkNext"));
  play.Frames(60);
  EXPECT_FALSE(GameLogic::Paused());
}

// A second try cost five keys, and who had watched a video for gold by then never learned to play.
TEST(TutorialCutOff, BeginsAnewForNothingUntilItHasEnded) {
  // The process id keeps test runs that go on side by side out of each other's folder.
  const std::string folder = testing::TempDir() + "tolvane_cut_off" + std::to_string(getpid());
  std::filesystem::remove_all(folder);
  TestPhone phone(PACKED_CONTENT, folder, Game::Opening::Shown);
  phone.play->Frames(30);
  const int keys = LocalSave::GetKey();
  phone.Kill();  // in the film
  // Cut off right after landing, a little later and well into the fight. Each time the next start
  // has to lead into the run again, past the menu and without taking keys.
  for (int frames : {0, 20, 400}) {
    SCOPED_TRACE(frames);
    // Taken anew in each round, because Kill() ends the game that the last one belonged to.
    Driver& play = *phone.play;
    ASSERT_TRUE(play.Until(300, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
    play.Frames(frames);
    EXPECT_TRUE(GuideManager::Get().GetNeedGuide());
    EXPECT_FALSE(Open(WindowID_Main));
    EXPECT_EQ(LocalSave::GetKey(), keys);
    // Gold alone must not make the save look like that of somebody who has finished the tutorial.
    LocalSave::Modify_Gold(3000);
    // Without this the kill could come before the gold is saved, and the next start would have
    // nothing to be misled by.
    LocalSave::Player::Get().thread.Flush();
    phone.Kill();
  }
  Driver& play = *phone.play;
  ASSERT_TRUE(play.Until(300, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
  engine::Device::Get().SetPaused(true), engine::Device::Get().SetPaused(false);
  play.Frames(30);
  EXPECT_TRUE(Open(WindowID_Pause));
  EXPECT_FALSE(play.Tap("Button_Home")) << "the menu has nothing yet";
  BattleModuleData::Get().SetLayer(10);
  EndRun();
  // Waits for the settings but not for the player's save, so the kill falls between the two. The
  // run has ended, yet it still has to count as not played.
  engine::Settings::Get().Flush(std::chrono::seconds(5));
  phone.Kill();  // before its prize was on the disk
  EXPECT_TRUE(GuideManager::Get().GetNeedGuide());
  ASSERT_TRUE(phone.play->Until(300, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
  BattleModuleData::Get().SetLayer(10);
  EndRun();
  // The same end as before, but with frames to save in. Now the next start has to open the menu,
  // with no run left to take up.
  phone.play->Frames(30);
  phone.Kill();
  EXPECT_TRUE(phone.play->Until(300, [] { return Open(WindowID_Main); }));
  EXPECT_FALSE(GuideManager::Get().GetNeedGuide());
  EXPECT_FALSE(LocalSave::BattleIn_GetIn());
  phone.play->TakeFaults();
  // The game has to be gone before its folder is removed.
  phone.play.reset();
  std::filesystem::remove_all(folder);
}

// The second try had the words and the health of later rooms, a trophy run was the tutorial, and the next start of the
// game ended it for good.
TEST(TutorialLost, BeginsAnewUntilTheSecondLevelAndLeavesOtherRunsAlone) {
  const std::string folder = testing::TempDir() + "tolvane_lost" + std::to_string(getpid());
  std::filesystem::remove_all(folder);
  TestPhone phone(PACKED_CONTENT, folder, Game::Opening::Shown);
  phone.play->Frames(30);
  ASSERT_TRUE(phone.play->Tap("Button_Skip"));
  // Looks up phone.play at each call, so it goes on working after a Kill().
  auto until = [&](const std::function<bool()>& holds) { return phone.play->Until(1200, holds); };
  auto landed = [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); };
  // Joins the texts of the lines that are active now; with nobody talking the result is empty.
  auto said = [] {
    std::string words;
    auto* talks = engine::Scene::Get().FindComponent<BattleTalkCtrl>();
    for (talk* line : talks->GetObject().GetAllBelow<talk>(engine::Object::Which::OnlyActive)) {
      words += line->Text_Content->GetText();
    }
    return words;
  };
  // A tutorial run shows in three things at once: the flag, a hero with at least 9999 health, and
  // the first words instead of those of a later room.
  auto isTutorial = [&] {
    ASSERT_TRUE(until(landed));
    EXPECT_TRUE(GuideManager::Get().GetNeedGuide());
    EXPECT_GE(GameLogic::Self()->m_EntityData->MaxHP, 9999);
    EXPECT_EQ(said(), LanguageManager::Get().GetLanguageByTID("Talk_101"));
  };
  // Ends the run as if the given number of rooms had been reached, with a piece and gold, and
  // closes what comes up until the menu is there.
  auto lose = [&](int rooms) {
    BattleModuleData::Get().SetLayer(rooms);
    BattleModuleData::Get().AddEquip(LocalSave::GetNewEquipByID(1010201, 1));
    BattleModuleData::Get().AddGold(5000);
    EndRun();
    // The loop ends when the result window takes the tap. Until then a window for a new level may
    // lie above it, so that one is closed in between, for 20 rounds at most.
    for (int tries = 0; tries < 20 && !phone.play->Tap("GameOverLevel/Button_Close"); ++tries) {
      phone.play->Frames(60);
      phone.play->Tap("mCloseCtrl/child/Button_Close");  // of the new level
    }
    ASSERT_TRUE(until([] { return Open(WindowID_Main) && !Open(WindowID_BattleLoad); }));
    phone.play->Frames(60);
  };
  isTutorial();
  lose(3);
  EXPECT_EQ(GameLogic::KeysForRun(), 0);
  int keys = LocalSave::GetKey();
  ASSERT_TRUE(phone.play->BeginRun());
  isTutorial();
  lose(0);
  EXPECT_EQ(LocalSave::GetKey(), keys);

  // The tutorial is still due, but this run is none: no words, no flag, and it costs keys like
  // others.
  GameLogic::PlayBattle_Achieve(Tables().Achieve_Achieve().GetStageList(1, false)[0]);
  ASSERT_TRUE(until(landed));
  EXPECT_FALSE(GuideManager::Get().GetNeedGuide());
  EXPECT_TRUE(BattleModuleData::Get().Challenge_ismainchallenge());
  EXPECT_EQ(said(), "");
  EXPECT_LT(LocalSave::GetKey(), keys);
  // What the trophy run changed has to be saved before the kill, as the next start is to find it
  // and still begin the tutorial.
  LocalSave::Player::Get().thread.Flush();
  phone.Kill();

  isTutorial();
  EXPECT_FALSE(Open(WindowID_Main));
  // This loss brings the hero to level 2 or more, and that ends the tutorial without a win, also
  // after the next start.
  lose(6);
  EXPECT_GE(LocalSave::GetLevel(), 2);
  EXPECT_FALSE(GuideManager::Get().GetNeedGuide());
  phone.Kill();
  EXPECT_TRUE(until([] { return Open(WindowID_Main) && !Open(WindowID_Login); }));
  phone.play->TakeFaults();
  phone.play.reset();
  std::filesystem::remove_all(folder);
}

// Its run of a chapter began all the same, for five keys.
TEST(TutorialCutOff, GivesWayToAnAccountThatComesWithTheTitle) {
  const std::string folder = testing::TempDir() + "tolvane_title" + std::to_string(getpid());
  std::filesystem::remove_all(folder);
  TestPhone phone(PACKED_CONTENT, folder, Game::Opening::Shown);
  phone.play->Frames(30);
  phone.Kill();
  phone.play->Frames(10);
  ASSERT_TRUE(Open(WindowID_Login));
  const int keys = LocalSave::GetKey();
  // Stands for progress that arrives while the title is still open. Init() then has to see it and
  // drop the tutorial run before it begins.
  LocalSave::mStage().MaxLevel = 12;
  GuideManager::Get().Init();
  EXPECT_TRUE(phone.play->Until(120, [] { return Open(WindowID_Main) && !Open(WindowID_Login); }));
  EXPECT_FALSE(GameLogic::Self());
  EXPECT_EQ(LocalSave::GetKey(), keys);
  phone.play->TakeFaults();
  phone.play.reset();
  std::filesystem::remove_all(folder);
}

}  // namespace
