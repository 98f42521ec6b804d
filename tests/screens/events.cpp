// The events of a run, played: what is won, what it costs, and that nobody is ever locked in.
#include "ads/ad_film.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "core/run_doors.h"
#include "engine/input.h"
#include "engine/numbers.h"
#include "engine/random.h"
#include "modes/game_form_manager.h"
#include "modes/map_creator.h"
#include "modes/release_mode_manager.h"
#include "save/add_log.h"
#include "save/battle_in.h"
#include "save/equips.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/battle/choose_skill.h"
#include "screens/events/cup_game.h"
#include "screens/events/gifts.h"
#include "screens/events/shops.h"
#include "screens/events/wheel_windows.h"
#include "tables/drops.h"
#include "tables/registry.h"
#include "tests/screens/run.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

struct Events : RunTest {
  using RunTest::RunTest;
  // Remembers the path of the window, so that Tap and CanTap need just the rest of it. A failed
  // ASSERT here leaves this helper but not the test that called it.
  void Open(WindowID id) {
    ASSERT_TRUE(WindowUI::ShowWindow(id));
    play.Frames(20);
    panel = UIResourceDefine::Find(id)->panel + std::string("/offset/");
  }
  // This does press the button when it can. An expected false is harmless, but a true one has
  // already had its effect.
  bool CanTap(const std::string& name) { return play.Tap(panel + name); }
  void Tap(const std::string& name) {
    EXPECT_TRUE(CanTap(name)) << name;
    play.Frames(3);
  }
  std::string panel;  // of the window that was opened last
  // Ends the video either as watched to its end or as closed early. There must be one on the
  // screen.
  void EndFilm(bool seen) {
    ASSERT_TRUE(AdFilm::Shown());
    seen ? AdFilm::Shown()->Film->onEnd() : AdFilm::Shown()->Close->onClick();
    play.Frames(3);
  }
  bool Closes(WindowID id, int frames = 400) {
    return play.Until(frames, [id] { return !WindowUI::IsWindowOpened(id); });
  }
};

TEST_F(Events, WhoeverIsTouchedOpensItsWindowOnce) {
  GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9001, 5, 3);
  Object* angel = Scene::Get().Find("Goods9001");
  ASSERT_TRUE(angel);
  // Becomes empty when the angel is destroyed, which is how its going is seen below.
  Ref<Object> goods = angel;
  Hero().SetPosition(angel->Position());
  play.Frames(60);
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_EventAngel)) << "the hero first sees it come";
  EXPECT_TRUE(play.Until(60, [] { return WindowUI::IsWindowOpened(WindowID_EventAngel); }));
  EXPECT_TRUE(GameLogic::Paused());
  play.Frames(20);
  Tap("Panel/Heal/Button");
  // Right after the gift the window cannot be left; some 190 frames later it can. Closing it must
  // also let the run go on.
  EXPECT_FALSE(CanTap("Panel/closebutton"));
  play.Frames(190);
  Tap("Panel/closebutton");
  EXPECT_FALSE(GameLogic::Paused());
  EXPECT_TRUE(play.Until(60, [&] { return !goods; })) << "it has gone";
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_EventAngel));
}

// An angel opened its window over the hero's last breath, and its gifts were lost.
TEST_F(Events, WhoDiesWhileBeingGreetedIsServedAfterRising) {
  GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9003, 5, 3);
  play.Frames(100);
  Hero().SetPosition(Scene::Get().Find("Goods9003")->Position());
  // Long enough for the touch to be noticed, too short for the window to open. The hero dies in
  // between.
  play.Frames(5);
  Hero().ChangeHP(nullptr, -Hero().m_EntityData->MaxHP);
  ASSERT_TRUE(play.Until(300, [] { return WindowUI::IsWindowOpened(WindowID_BattleReborn); }));
  // The greeting must hold back its window while the hero is down, and open it after DoReborn.
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_EventAngel));
  WindowUI::CloseWindow(WindowID_BattleReborn);
  Hero().DoReborn();
  EXPECT_TRUE(play.Until(120, [] { return WindowUI::IsWindowOpened(WindowID_EventAngel); }));
}

TEST_F(Events, WhoTeachesOpensAChoiceThatCanBeRefused) {
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020101, 1));  // nobody teaches who has never found anything
  play.Frames(40);
  Hero().m_EntityData->attribute.Excute("ExtraSkill + 1");
  GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9009, 5, 3);
  play.Frames(100);
  Hero().SetPosition(Scene::Get().Find("Goods9009")->Position());
  ASSERT_TRUE(play.Until(60, [] { return WindowUI::IsWindowOpened(WindowID_ChooseSkill); }));
  // The choice needs time before its buttons can be pressed.
  play.Frames(300);
  EXPECT_TRUE(play.Tap("ChooseSkillUIPanel/offset/closeButton"));
  play.Frames(20);
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_ChooseSkill));
  EXPECT_FALSE(GameLogic::Paused());

  // A new level comes while the hero is being greeted. Its skill then cost a video, and could not be refused.
  GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9009, 5, 3);
  play.Frames(100);
  Hero().SetPosition(Scene::Get().Find("Goods9009")->Position());
  play.Frames(5);
  // The level's choice arrives in the gap between the touch and the teacher's window. It comes
  // first and has no way to refuse it.
  ChooseSkillProxy::Open(ChooseSkillProxy::eLevel);
  play.Frames(300);
  Object* close = Scene::Get().Find("ChooseSkillUIPanel/offset/closeButton");
  EXPECT_FALSE(close->Active());
  size_t skills = Hero().GetSkillList().size();
  EXPECT_TRUE(play.Tap("Column1"));
  EXPECT_EQ(Hero().GetSkillList().size(), skills + 1);
  // The same window then goes on to the teacher's offer, which can be refused: the button found
  // before, until now hidden, has to appear.
  EXPECT_TRUE(play.Until(60, [&] { return close->Active(); })) << "then it is asked";
}

TEST_F(Events, TheSecondGiftOfAnAngelCostsAVideo) {
  // Half the health is taken so that a healing has something to fill.
  Hero().ChangeHP(nullptr, -Hero().m_EntityData->MaxHP / 2);
  int64_t hp = Hero().m_EntityData->CurrentHP;
  size_t skills = Hero().GetSkillList().size();
  Open(WindowID_EventAngel);
  Tap("Panel/Skill/Button");
  EXPECT_EQ(Hero().GetSkillList().size(), skills + 1);
  // The skill was free; the healing is the second gift from the same window, so a video begins
  // instead.
  Tap("Panel/Heal/Button");
  EndFilm(false);
  EXPECT_LE(Hero().m_EntityData->CurrentHP, hp + hp / 2) << "a video that was not seen pays nothing";
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_EventAngel));
  // Read again, because the skill or the time that has passed may have changed it.
  hp = Hero().m_EntityData->CurrentHP;
  play.Frames(180);  // the next video does not follow at once
  Tap("Panel/Heal/Button");
  // The window goes while its video is still running. The prize belongs to the video, so the
  // healing must arrive nevertheless.
  WindowUI::CloseWindow(WindowID_EventAngel);
  EndFilm(true);
  EXPECT_GT(Hero().m_EntityData->CurrentHP, hp) << "nor is a prize lost with its window";
  // What it has given it does not give again.
  auto& form = GameLogic::Release()->Form();
  // Skills are taken from the pool until none is offered. The 30 rounds are there so that the loop
  // ends even if the pool does not empty.
  for (int i = 0; i < 30 && form.GetRandomID(GameFormManager::AngelSkill); ++i) {
    form.RemoveID(GameFormManager::AngelSkill, form.GetRandomID(GameFormManager::AngelSkill));
  }
  Open(WindowID_EventAngel);
  EXPECT_FALSE(CanTap("Panel/Skill/Button")) << "it has no skill left";
  // For a newly opened angel this is the first gift, so no video stands before it.
  Tap("Panel/Heal/Button");
  play.Frames(190);
  Tap("Panel/closebutton");
}

TEST_F(Events, ADemonTakesWhatItSaysOrNothingForAVideo) {
  int64_t hp = Hero().m_EntityData->MaxHP;
  size_t skills = Hero().GetSkillList().size();
  Open(WindowID_EventDemon);
  EXPECT_FALSE(CanTap("Panel/buttonClose")) << "it gives time to think";
  Tap("Panel/Skill/Button");
  EndFilm(true);
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_EventDemon));
  EXPECT_EQ(Hero().GetSkillList().size(), skills + 1);
  // After a video the skill costs nothing, so the maximum health must not have fallen.
  EXPECT_GE(Hero().m_EntityData->MaxHP, hp);
  Open(WindowID_EventDemon);
  play.Frames(190);
  // This button does not refuse the offer: it takes the skill together with the loss, hence two
  // skills more than at the start.
  Tap("Panel/buttonClose");
  EXPECT_EQ(Hero().GetSkillList().size(), skills + 2);
  EXPECT_FALSE(LocalSave::BattleIn_GetGoods().empty()) << "the loss is kept with the run";
}

// They were told as shares of all its health, and given and taken of what it has without bonuses: half as much.
TEST_F(Events, WhatIsHealedAndLostIsTheNumberOnTheCard) {
  EntityData& data = *Hero().m_EntityData;
  // With a bonus of 110 percent the maximum is about 2.1 times the health without bonuses. A share
  // of the wrong one of the two would then be far from the number on the card.
  data.ExcuteAttributes("HPMax% + 110");
  // Room for the whole healing; at full health it would be cut off and could not match.
  Hero().ChangeHP(nullptr, -data.MaxHP / 2);
  // Keeps the digits alone, so a sign, a separator or words around them do not matter: "+1,234"
  // gives 1234. Without digits it gives 0.
  auto number = [](const Text& text) {
    std::string digits = text.GetText();
    std::erase_if(digits, [](char one) { return one < '0' || one > '9'; });
    return ParseNumber<int64_t>(digits, 0);
  };
  Open(WindowID_EventAngel);
  int64_t before = data.CurrentHP;
  Tap("Panel/Heal/Button");
  EXPECT_EQ(data.CurrentHP - before, number(*Scene::Get().FindComponent<EventAngelUICtrl>()->Heal->Text_Info));
  WindowUI::CloseWindow(WindowID_EventAngel);
  const Text* loss = nullptr;
  // The window is closed and opened until its loss is told without a percent sign, as a plain
  // number of health.
  do {  // sometimes it wants a share of the attack
    WindowUI::CloseWindow(WindowID_EventDemon);
    Open(WindowID_EventDemon);
    loss = Scene::Get().FindComponent<EventDemonUICtrl>()->text_content1.get();
  } while (loss->GetText().find('%') != std::string::npos);
  play.Frames(190);
  before = data.MaxHP;
  Tap("Panel/buttonClose");
  EXPECT_EQ(before - data.MaxHP, number(*loss));
}

// Nothing ever asked for the room that it made, and the demon took a third of the hero's health for it.
TEST_F(Events, AnOpenMindLearnsOneMoreAtOnce) {
  constexpr int kOpenMind = 1004;
  auto& form = GameLogic::Release()->Form();
  // All the other rows are removed from the pool, so the demon can offer nothing but 1004.
  for (int row = 1001; row <= 1008; ++row) {
    if (row != kOpenMind) form.RemoveID(GameFormManager::DemonSkill, row);
  }
  Open(WindowID_EventDemon);
  play.Frames(190);
  Tap("Panel/buttonClose");
  // Counted after the bargain, so the open mind itself is already in it and the one more must come
  // from the choice.
  const size_t skills = Hero().GetSkillList().size();
  ASSERT_TRUE(play.Until(60, [] { return WindowUI::IsWindowOpened(WindowID_ChooseSkill); }));
  EXPECT_FALSE(LocalSave::BattleIn_GetLevelUpSkills().empty()) << "a run that is left here goes on here";
  play.Frames(300);
  EXPECT_TRUE(play.Tap("Column1"));
  play.Frames(60);
  EXPECT_EQ(Hero().GetSkillList().size(), skills + 1);
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_ChooseSkill) || GameLogic::Paused());
}

TEST_F(Events, AWheelGivesWhatItShowsAndSpinsAsOftenAsTheHeroMay) {
  // Each entry is a type and an amount: 1 is gold and 2 is diamonds. An amount of zero and an
  // entry that is missing both give an empty slot. The second list holds the qualities of all six
  // slots, so even the empty last one has its 4.
  auto list = parseTurnList({"1,100", "2,5", "1,0"}, {1, 1, 1, 3, 3, 4});
  EXPECT_EQ(list[0].type, TurnTableType::Gold);
  EXPECT_EQ(list[1].type, TurnTableType::Diamond);
  for (size_t i = 2; i < 6; ++i) EXPECT_EQ(list[i].type, TurnTableType::Empty);
  EXPECT_EQ(list[5].quality, 4);

  Open(WindowID_EventFirstGold);
  EXPECT_TRUE(LocalSave::BattleIn_GetGoldTurn()) << "it is not offered again";
  auto* wheel = Scene::Get().FindComponent<GameTurnTableCtrl>();
  std::vector<TurnTableData> won;
  wheel->TurnEnd = [&](const TurnTableData& data) { won.push_back(data); };
  Hero().m_EntityData->Modify_TurnTableCount(2);
  // Six equal slots make the prize the same wherever the wheel stops, so the total depends on
  // nothing but how often it paid.
  wheel->InitGood({{TurnTableType::Gold, 1, 7},
                   {TurnTableType::Gold, 1, 7},
                   {TurnTableType::Gold, 1, 7},
                   {TurnTableType::Gold, 1, 7},
                   {TurnTableType::Gold, 1, 7},
                   {TurnTableType::Gold, 1, 7}});
  // Set before the start, as this is what makes one payment tenfold.
  AddLog::Instance()->tenAd = true;
  float gold = BattleModuleData::Get().GetGold();
  Tap("Panel/Button_Start");
  EXPECT_FALSE(CanTap("Panel/Button_Start"));
  ASSERT_TRUE(play.Until(1000, [&] { return !won.empty(); }));
  play.Frames(200);
  EXPECT_EQ(won.size(), 1);
  float more = BattleModuleData::Get().GetGold() - gold;
  // The tenfold payment is 10 x 7 = 70. The hero may spin twice more, and each of those adds 7 if
  // it meets a slot that has not given yet: 77 with one, 84 with both, still 70 with none.
  EXPECT_TRUE(more == 70 || more == 77 || more == 84) << more << ": ten times once; a slot gives once";
  WindowUI::CloseWindow(WindowID_EventFirstGold);
}

TEST_F(Events, MerchantsGiveEachThingOnce) {
  // All the gold is taken, so that nothing can be paid for when the window opens.
  LocalSave::Modify_Gold(-LocalSave::GetGold());
  Open(WindowID_EventFirstShop);
  const engine::Text& price = *Scene::Get().FindComponent<FirstItemOnectrl>()->Button_Buy->mGoldCtrl->text;
  EXPECT_LT(price.GetColour().g, 0.5f) << "red";
  // The window stays open meanwhile, so the price has to change its colour without being shown
  // anew.
  LocalSave::Modify_Gold(10'000);
  EXPECT_GT(price.GetColour().g, 0.5f) << "gold was bought behind the window";
  Tap("Panel/itemsparent/0/Button_Buy");
  // The first thing costs 1,500, so 10,000 becomes 8,500.
  EXPECT_EQ(LocalSave::GetGold(), 8500);
  EXPECT_FALSE(CanTap("Panel/itemsparent/0/Button_Buy"));
  Tap("Panel/Button_Close");
  play.Frames(20);
  // Opening the window again must not fill the shelf: what was sold is remembered by the run.
  Open(WindowID_EventFirstShop);
  EXPECT_FALSE(CanTap("Panel/itemsparent/0/Button_Buy")) << "nor in the same run";
  Tap("Panel/Button_Close");
  play.Frames(20);

  // A run that is taken up again has the potions that were drunk in it.
  int64_t attack = Hero().m_EntityData->attribute.AttackValue.Value();
  // The potion is handed over without a shop, and its effect must be there at once.
  BattleHub::Get().GetOnePotion(201);
  EXPECT_GT(Hero().m_EntityData->attribute.AttackValue.Value(), attack);

  auto count = [] { return LocalSave::GetProps(TableTool::EquipType::eAll, false).size(); };
  size_t before = count();
  Open(WindowID_EventInPurchasing);
  Tap("Panel/buttonok");
  // The count covers all kinds, so whatever the offer holds, one thing more must be found.
  EXPECT_EQ(count(), before + 1);
}

TEST_F(Events, TheBallStaysUnderItsCup) {
  Open(WindowID_GameThree);
  auto* game = Scene::Get().FindComponent<GameThreeUICtrl>();
  for (int i = 0; i < 3; ++i) {
    // The button of the cup comes alive when the shuffling is over, and that is waited for in each
    // of the three rounds.
    ASSERT_TRUE(play.Until(600, [&] { return game->three->Find("1/cup")->Get<ButtonCtrl>()->Active(); })) << i;
    Tap("Panel/three/1/cup");
    // The same cup is lifted each time, wherever it has moved to, and the ball must have moved
    // along with it.
    EXPECT_EQ(game->three->Find("1")->LocalPosition().x, game->sieve->LocalPosition().x);
  }
  // The third round is the last, so the window closes by itself and the run goes on.
  EXPECT_TRUE(Closes(WindowID_GameThree, 60));
  EXPECT_FALSE(GameLogic::Paused());
}

// The same helpers, with another number handed to the run that is set up.
struct Chests : Events {
  Chests() : Events(1101) {}
};

TEST_F(Chests, TheWheelOfAChestRoomOpensItsDoorOrCallsAFight) {
  auto& rooms = *GameLogic::Release()->Mode().RoomGenerate();
  for (int room = 1; room <= 3; ++room) {
    GameLogic::Release()->Mode().EnterDoor();
    play.Frames(30);
    // The door must be shut before the wheel turns, or its being open later would prove nothing.
    EXPECT_FALSE(rooms.IsDoorOpen());
    EXPECT_TRUE(Scene::Get().Find("Goods9014"));
    Open(WindowID_EventChect1);
    Tap("Panel/Button_Start");
    EXPECT_TRUE(Closes(WindowID_EventChect1, 900));
    // Monsters may need a moment to appear, so they get 120 frames. Of an open door and a fight
    // there must be exactly one: both or neither fails.
    bool fight = play.Until(120, [] { return GameLogic::Release()->Entity().GetActiveEntityCount() > 0; });
    EXPECT_NE(rooms.IsDoorOpen(), fight) << room;
  }
}

// The wheel showed a prize, ticked it off, and gave nothing.
TEST_F(Chests, WhatTheWheelShowsBelongsToTheRun) {
  GameLogic::Release()->Mode().EnterDoor();
  play.Frames(30);
  Open(WindowID_EventChect1);
  auto chest = Tables().Drop_Drop().GetDropList(1601, 1);
  // All six slots hold the same list of drops, so it does not matter where the wheel stops.
  std::vector<TurnTableData> slots(6, TurnTableData{TurnTableType::SmallEquip, 1, 0, chest});
  Scene::Get().FindComponent<EventChest1UICtrl>()->mTurnCtrl->InitGood(slots);
  Tap("Panel/Button_Start");
  EXPECT_TRUE(Closes(WindowID_EventChect1, 900));
  auto& run = BattleModuleData::Get();
  // The piece goes to the run's own equipment, and the gold of the same list to the run's gold.
  ASSERT_EQ(run.GetEquips().size(), 1u);
  EXPECT_EQ(run.GetEquips()[0].EquipID, 30101);
  EXPECT_GE(run.GetGold(), 5000);
}

// Presses anything at any moment, with two fingers, the back key, and videos that end one way or the other.
TEST_F(Events, NobodyIsLockedIn) {
  // The seed is fixed, so a failure comes again with the same presses.
  Generator chance(7);
  for (WindowID id : {WindowID_EventAngel, WindowID_EventDemon, WindowID_EventAdGetSkill, WindowID_GameTurnTable,
                      WindowID_EventFirstGold, WindowID_EventRewardTurn, WindowID_EventAdTurnTable, WindowID_GameThree,
                      WindowID_EventBlackShop, WindowID_EventFirstShop, WindowID_EventInPurchasing}) {
    for (int round = 0; round < 3; ++round) {
      Open(id);
      int presses = 0;
      // Pressing goes on until the window has closed, and 1,500 rounds are the limit after which
      // it counts as locked.
      for (; presses < 1500 && WindowUI::IsWindowOpened(id); ++presses) {
        // The upper bound is not included: a running video ends in one round of four, as seen or
        // as closed with equal chance, and the back key comes in one of twelve.
        if (AdFilm::Shown() && chance.Int(0, 4) == 0) EndFilm(chance.Int(0, 2));
        if (chance.Int(0, 12) == 0) Input::Get().KeyDown(Key::Back);
        // Gathered anew in each round, since any press may have opened or closed something.
        std::vector<ButtonCtrl*> buttons;
        for (ButtonCtrl* button : Scene::Get().FindComponents<ButtonCtrl>()) {
          if (button->Active()) buttons.push_back(button);
        }
        Vec2 at[2];
        for (int finger = 0; finger < 2 && !buttons.empty(); ++finger) {
          at[finger] = buttons[size_t(chance.Int(0, int(buttons.size())))]->GetObject().GetRect()->WorldRect().Centre();
          // Both fingers go down before either is lifted, so two buttons can be held at the same
          // time, or one by both.
          Input::Get().TouchDown(finger, at[finger]);
        }
        play.Frames(chance.Int(1, 4));
        for (int finger : {0, 1}) Input::Get().TouchUp(finger, at[finger]);
        play.Frames(chance.Int(0, 4));
      }
      EXPECT_FALSE(WindowUI::IsWindowOpened(id)) << id << ": still open after " << presses;
      while (AdFilm::Shown()) EndFilm(true);
      // Presses may have opened these on top; they are closed so that the next round starts
      // without them.
      for (WindowID above : {WindowID_ShopGold, WindowID_EquipInfo}) WindowUI::CloseWindow(above);
      play.Frames(20);
      // It is not enough that the window has gone: the run must not stay paused, nor the mask stay
      // over the screen.
      EXPECT_FALSE(GameLogic::Paused()) << id;
      EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_Mask)) << id;
    }
  }
}

}  // namespace
