// From the menu into a run and back, as a player goes.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/player_prefs.h"
#include "core/run_doors.h"
#include "engine/scene.h"
#include "engine/ui/canvas.h"
#include "media/language_manager.h"
#include "modes/release_mode_manager.h"
#include "player/player.h"
#include "save/battle_in.h"
#include "save/heroes.h"
#include "save/purse.h"
#include "screens/battle/battle_load.h"
#include "screens/battle/battle_pieces.h"
#include "screens/battle/clear_view.h"
#include "screens/guide/guide_manager.h"
#include "skills/change_energy_manager.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

namespace {

struct FromTheMenu : GameTest {
  void Begin() {
    play.Frames(5);
    ASSERT_TRUE(play.BeginRun());
    // Hero and battle window come up behind the curtain, so its going is waited for separately;
    // before that a tap would not reach the buttons.
    ASSERT_TRUE(play.Until(600, [] { return GameLogic::Self() && Open(WindowID_Battle); }));
    ASSERT_TRUE(play.Until(600, [] { return !Open(WindowID_BattleLoad); }));
  }
};

TEST_F(FromTheMenu, PlayLeadsIntoAChapterAndHomeAgain) {
  Begin();
  EXPECT_TRUE(GameLogic::InGame());
  EXPECT_FALSE(GameLogic::Paused());
  play.Frames(120);
  ASSERT_TRUE(play.Tap("Button_Pause"));
  ASSERT_TRUE(play.Until(120, [] { return Open(WindowID_Pause); }));
  play.Frames(30);
  EXPECT_TRUE(play.Tap("Button_Home"));
  play.Frames(30);
  EXPECT_TRUE(play.Tap("Button_Sure"));
  EXPECT_TRUE(play.Until(600, [] { return Open(WindowID_Main) && !Open(WindowID_BattleLoad); }));
  EXPECT_FALSE(GameLogic::InGame());
}

// The way on began behind a curtain that had fallen already, and led back to the question.
TEST(LeftRunTest, GoesOnInTheLastClearedRoomWhenTheGameStartsAgain) {
  namespace fs = std::filesystem;
  // The process id keeps test runs side by side from sharing one save directory.
  std::string files = fs::temp_directory_path() / ("tolvane_left_" + std::to_string(getpid()));
  auto room = [] { return BattleModuleData::Get().GetCurrentRoomID(); };
  // Lives outside both blocks, because the first game is torn down before the second one starts
  // from the files that it left.
  int level = 0;
  {
    Driver play({PACKED_CONTENT, files, false, 720, 1280});
    play.Frames(30);
    TestPlayer player(play, TestPlayer::Good);
    // Stops on reaching room 3, so room 2 is the last one cleared, and that is where the second
    // game has to go on.
    player.stop = [&] { return room() == 3; };
    ASSERT_TRUE(player.PlayRun([](auto&) {}));
    level = LocalSave::BattleIn_GetLevel();
    PlayerPrefsEncrypt::SetInt("first_cg", 0), PlayerPrefsEncrypt::SetBool("guide_battle", true);  // no newcomer
  }
  {
    Driver play({PACKED_CONTENT, files, false, 720, 1280}, Game::Opening::Shown);
    ASSERT_TRUE(play.Until(300, [] { return Open(WindowID_CheckBattleIn); }));
    play.Frames(20);
    ASSERT_TRUE(play.Tap("Panel/Button_Sure"));
    ASSERT_TRUE(play.Until(300, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
    EXPECT_FALSE(Open(WindowID_CheckBattleIn));
    EXPECT_FALSE(GameLogic::Paused());
    EXPECT_EQ(room(), 2);
    EXPECT_EQ(GameLogic::Self()->m_EntityData->Level, level);
    play.Frames(40);
    // Both sides are true or both are false: the bar has a width exactly when there is experience
    // to show.
    EXPECT_EQ(engine::Scene::Get().FindComponent<BattleExpCtrl>()->Exp_FG->Size().x > 0,
              GameLogic::Self()->m_EntityData->Exp > 0);
    EXPECT_THAT(play.TakeFaults(), testing::IsEmpty());
  }
  fs::remove_all(files);
}

// Shipped switched off: somebody may want to ask it again.
TEST_F(FromTheMenu, ThePlayerMaySayWhoItIsBeforeTheFirstRun) {
  play.Frames(5);
  WindowUI::ShowLoading([] {}, {}, {}, BattleLoadProxy::LoadingType::eMiss);  // its panel is made once
  play.Frames(90);
  // The flag can be cleared now that the first curtain has made the panel with this component. The
  // second ShowLoading then has to hold its callback back until the choice is closed.
  engine::Scene::Get().FindComponent<BattleLoadUICtrl>()->bSelectHumanComplete = false;
  bool begun = false;
  WindowUI::ShowLoading([&] { begun = true; }, {}, {}, BattleLoadProxy::LoadingType::eMiss);
  play.Frames(60);
  EXPECT_FALSE(begun);
  EXPECT_TRUE(play.Tap("FirstGamePanel/ButtonCtrl_StartNext"));
  for (int line = 0; line < 4; ++line) EXPECT_TRUE(play.Tap("FirstGamePanel/TalkPanel/ButtonCtrl_TalkNext")) << line;
  EXPECT_TRUE(play.Tap("SelectHumanPanel/ButtonCtrl_right"));
  EXPECT_TRUE(play.Tap("SelectHumanPanel/Toggle1"));
  EXPECT_TRUE(play.Tap("SelectHumanPanel/ButtonCtrl_Close"));
  EXPECT_TRUE(play.Until(90, [&] { return begun; }));
  EXPECT_EQ(LocalSave::mHeroData().currentHumanId, 2020202);
}

// Nobody could move until a first blow had landed.
TEST_F(FromTheMenu, ABossIsIntroducedOnceThenEverybodyMoves) {
  Begin();
  play.Frames(60);
  GuideManager& guide = GuideManager::Get();
  guide.ShowBossInfo(5001);
  BattleModuleData::Get().AddBossMaxHP(1000);
  ASSERT_TRUE(play.Until(120, [] { return engine::Scene::Get().Find("tipStartText")->Active(); }));
  EXPECT_TRUE(GameLogic::Paused());
  EXPECT_FALSE(play.Tap("Button_Pause")) << "the card lies over everything";
  EXPECT_TRUE(play.Tap("StartChallengeBoss"));
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_TRUE(engine::Scene::Get().Find("mHPCtrl/child")->Active());
  engine::Vec3 from = GameLogic::Self()->position();
  // A slide to the right steers the hero, who must get more than half a unit along x to count as
  // moving.
  play.Slide({360, 300}, {420, 300}, 30);
  EXPECT_GT(GameLogic::Self()->position().x, from.x + 0.5f);
  guide.ShowBossInfo(5001);  // a piece of it
  EXPECT_FALSE(guide.NeedShowBossInfo());
}

// Late bosses have hundreds of millions of hit points, which lay over the end of their names.
TEST_F(FromTheMenu, ABossIsNamedBesideAllItsHitPoints) {
  Begin();
  play.Frames(60);
  constexpr int kBosses = 5000;
  auto& run = BattleModuleData::Get();
  auto& bar = *engine::Scene::Get().FindComponent<BattleBossHPCtrl>();
  // Ten digits, still below the 2,147,483,647 that a 32-bit int holds.
  run.AddBossMaxHP(1'288'888'888);
  bar.Show(true);
  using Language = LanguageManager;
  // Names differ in length from language to language, so the pair of texts is measured for each
  // boss row in twelve of them.
  for (const char* code : {Language::CN_s, Language::CN_t, Language::EN, Language::ABL, Language::FR, Language::DE,
                           Language::ID, Language::JP, Language::KR, Language::PT_BR, Language::RU, Language::ES_ES}) {
    LanguageManager::Get().ChangeLanguage(code);
    for (const auto& row : Tables().Soldier_soldier().GetAllBeans()) {
      if (row.CharID < kBosses) continue;
      run.BossID = row.CharID;
      bar.UpdateBossHP(1);
      const engine::Rect name = bar.Text_BossName->GetRect().WorldRect(), hp = bar.Text_BossHp->GetRect().WorldRect();
      for (Label* text : {bar.Text_BossName.get(), bar.Text_BossHp.get()}) {
        // The letters must fit their rectangle first, for the next check compares rectangles and
        // would otherwise say nothing about the letters.
        EXPECT_LE(text->Letters().size.x, text->GetRect().Width()) << code << " " << text->GetText();
      }
      // Either the name stands wholly above the hit points or the hit points begin to its right.
      EXPECT_TRUE(name.y >= hp.Top() || hp.x >= name.Right()) << "one lies over the other";
    }
  }
}

// The curtain fell at once, and the choice came in the middle of the next room.
TEST_F(FromTheMenu, WhoTakesANewLevelThroughTheDoorChoosesBeforeTheCurtainFalls) {
  Begin();
  play.Frames(60);
  EntityBase& hero = *GameLogic::Self();
  GameLogic::Release()->Mode().CreateGoods(hero.position(), GameLogic::GetExpList(60), 1);  // they come out slowly
  // At 0.1 a frame the walk from 5 to 20 lasts about 150 frames at most. It stops as soon as the
  // level rises, so the choice falls due on the way to the door.
  for (float z = 5; z < 20 && hero.m_EntityData->Level == 1; z += 0.1f) {
    hero.SetPosition({0, 0, z});
    play.Frames(1);
  }
  ASSERT_TRUE(play.Until(200, [] { return Open(WindowID_ChooseSkill); }));
  EXPECT_GT(hero.m_EntityData->Level, 1);
  EXPECT_EQ(BattleModuleData::Get().GetCurrentRoomID(), 0);
  EXPECT_FALSE(Open(WindowID_BattleLoad));
  // More than one level may have come, so the first column is tapped as long as the curtain is not
  // there.
  ASSERT_TRUE(play.Until(900, [&] {
    play.Tap("Column1");
    return Open(WindowID_BattleLoad);
  }));
  EXPECT_FALSE(Open(WindowID_ChooseSkill));
  EXPECT_TRUE(play.Until(300, [] { return BattleModuleData::Get().GetCurrentRoomID() == 1; }));
}

// Who changed its form in the doorway touched the door again: two curtains were asked for, and the second one, which
// never fell, kept the stick for the whole room.
TEST_F(FromTheMenu, WhoChangesItsFormInTheDoorwayGoesThroughItOnce) {
  constexpr int kInDoorway = 78;  // frames after two levels came, just before their choice opens
  // The change is tried at 20 frames in a row, 78 to 97, with a new run for each, as the outcome
  // depends on when it comes. The hero is put at the door at frame 78, and change - kInDoorway, 0
  // to 19, is how long it waits there.
  for (int change = kInDoorway; change < kInDoorway + 20; ++change) {
    LocalSave::UserInfo_SetKey(20);
    Begin();
    play.Frames(60);
    EntityHero& hero = *GameLogic::Hero();
    ChangeEnergyManager::Get().AddEnergy(ChangeEnergyManager::FULL);
    hero.m_EntityData->AddExp(60);
    // The 60 experience lift the hero from level 1 to 3, so two choices are due, and
    // GetLearnSkillCount must be 2 at the end.
    ASSERT_EQ(hero.m_EntityData->Level, 3);
    play.Frames(kInDoorway);
    hero.SetPosition(engine::Scene::Get().Find("door")->Position() + engine::Vec3{0, 0, 0.5f});
    play.Frames(change - kInDoorway);
    ASSERT_TRUE(play.Tap("Button_Change")) << change;
    // The taps choose skills as they are offered; the wait ends in room 1 with the curtain gone,
    // where a second curtain would still be up.
    ASSERT_TRUE(play.Until(900, [&] {
      play.Tap("Column1");
      return BattleModuleData::Get().GetCurrentRoomID() == 1 && !Open(WindowID_BattleLoad);
    })) << change;
    play.Frames(60);
    EXPECT_EQ(hero.GetLearnSkillCount(), 2) << change;
    EXPECT_TRUE(GameLogic::Release()->Game().MoveJoy()->ActiveSelf()) << change;
    // Clears away the saved run and goes back to the menu, from which Begin starts the next pass.
    LocalSave::BattleIn_DeInit();
    WindowUI::ShowWindow(WindowID_Main);
    play.Frames(60);
  }
}

TEST_F(FromTheMenu, ACurtainBehindAnotherOneHoldsNothing) {
  play.Frames(5);
  int fallen = 0;
  // The pointers are probes: a curtain's callback holds a copy, so use_count tells whether anyone
  // still keeps that callback. After the calls, second must be back at 1, its callback having been
  // dropped at once.
  auto first = std::make_shared<int>(), second = std::make_shared<int>();
  for (auto* held : {&first, &second}) {
    WindowUI::ShowLoading([&fallen, held = *held] { ++fallen; }, {}, {}, BattleLoadProxy::LoadingType::eMiss);
  }
  EXPECT_EQ(second.use_count(), 1);
  EXPECT_TRUE(play.Until(120, [] { return !Open(WindowID_BattleLoad); }));
  EXPECT_EQ(fallen, 1);
}

TEST_F(FromTheMenu, ButtonsFadeOverWhoFightsBehindThem) {
  Begin();
  play.Frames(120);
  auto& button = *engine::Scene::Get().Find("BattleLevelPanel/Button_Change");
  auto alpha = [&] { return button.Get<engine::CanvasGroup>()->alpha; };
  EXPECT_EQ(alpha(), 1);
  // Widening the reach makes the hero count as behind the button, so alpha goes down within 30
  // frames; at 40 it must come back to 1 by itself.
  button.Get<ClearView>()->wide = 500;  // up to where the hero stands
  play.Frames(30);
  EXPECT_LT(alpha(), 0.5f);
  button.Get<ClearView>()->wide = 40;
  play.Frames(30);
  EXPECT_EQ(alpha(), 1);
}

}  // namespace
