// What a run owes the hero: every choice it has earned, and gifts that it does not have yet.
#include "battle/entity_call_base.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "modes/game_form_manager.h"
#include "save/equips.h"
#include "screens/battle/battle_level_ui.h"
#include "screens/events/event_window.h"
#include "screens/events/wheel_windows.h"
#include "screens/guide/guide_manager.h"
#include "skills/change_energy_manager.h"
#include "tables/registry.h"
#include "tables/rooms.h"
#include "tests/screens/run.h"

using namespace engine;

namespace {

struct Promises : PlayedRun {
  static BattleLevelUICtrl& Display() { return *Scene::Get().FindComponent<BattleLevelUICtrl>(); }
  static void GainLevel() {
    EntityData& data = *Hero().m_EntityData;
    auto* level = Tables().Exp_exp().GetBeanById(data.Level);
    data.AddExp(float(level->Exp));
  }
  void Die() {
    Hero().m_EntityData->mDeadRecover = 0;
    for (int i = 0; i < 3; ++i) Hero().ChangeHP(nullptr, -Hero().m_EntityData->MaxHP);  // a skill may revive it
    ASSERT_TRUE(Hero().GetIsDead());
  }
  void Rise() {
    ASSERT_TRUE(play.Until(200, [] { return Open(WindowID_BattleReborn); }));
    play.Frames(20);
    EXPECT_TRUE(play.Tap("BattleRebornUIPanel/offset/Panel/Button_Buy"));
    EXPECT_FALSE(Hero().GetIsDead());
  }
  void Choose() {
    ASSERT_TRUE(play.Until(200, [] { return Open(WindowID_ChooseSkill); }));
    play.Frames(140);
    // Exactly one skill more: a tap that teaches nothing fails, and so does one that counts twice.
    size_t before = Hero().GetSkillList().size();
    EXPECT_TRUE(play.Tap("Column1"));
    EXPECT_EQ(Hero().GetSkillList().size(), before + 1);
  }
  static void Learn(std::initializer_list<int> skills) {
    for (int skill : skills) Hero().AddSkill(skill);
  }
};

// Who died in between was offered nothing for the rest of the run.
TEST_F(Promises, WhoDiesBeforeItsChoiceChoosesAfterRising) {
  int levels = 0;
  Hero().OnLevelUp.Add({&Hero(), [&](int) { ++levels; }});
  GainLevel();
  // The level has been gained, but ten frames later the choice has not been made, and this is when
  // the hero dies.
  ASSERT_TRUE(play.Until(100, [&] { return levels == 1; }));
  play.Frames(10);
  Die();
  Rise();
  Choose();
  // A second level shows that the choices after the one that was owed come as well.
  GainLevel();
  Choose();
}

// The bar said MAX and was empty.
TEST_F(Promises, WhoHasTheHighestLevelHasAFullBar) {
  const auto& bar = *Display().mExpCtrl->Exp_FG;
  // With the limit this low, the single level gained below already reaches the top.
  Hero().m_EntityData->MaxLevel = 2;
  GainLevel();
  Choose();
  // Measured against the bar's parent, so the check holds for any screen size; the wait lets the
  // bar grow to its end.
  EXPECT_TRUE(play.Until(60, [&] { return bar.Size().x > 0.9f * bar.GetObject().Parent()->GetRect()->Size().x; }));
}

TEST_F(Promises, AnotherFormSwallowsNoChoice) {
  // Full energy is what lets the button change the form, here while a choice is still due.
  ChangeEnergyManager::Get().AddEnergy(ChangeEnergyManager::FULL);
  GainLevel();
  play.Frames(10);
  EXPECT_TRUE(play.Tap(Display().Button_Change->GetObject()));
  EXPECT_TRUE(ChangeEnergyManager::Get().IsChangeState());
  Choose();
}

TEST_F(Promises, NobodyGivesWhatTheHeroKnows) {
  auto& tables = Tables();
  auto& form = GameLogic::Release()->Form();
  Learn({1000003, 1000001, 1000002, 1000044, 1000040});
  // GetRandomID gives the id of a row, not of a skill, so the table has to turn it into one. After
  // the five skills above, 1000045 is the only one left to draw.
  EXPECT_EQ(tables.Room_eventangelskill().GetBeanById(form.GetRandomID(GameFormManager::AngelSkill))->GetID, 1000045);
  WindowUI::ShowWindow(WindowID_EventAngel);
  play.Frames(20);
  EXPECT_TRUE(play.Tap("EventAngelUIPanel/offset/Panel/Skill/Button"));
  EXPECT_EQ(Hero().GetSkillList().back(), 1000045);
  WindowUI::CloseWindow(WindowID_EventAngel);
  // With nothing left to give, the answer is 0.
  EXPECT_EQ(form.GetRandomID(GameFormManager::AngelSkill), 0);
  // The offer is drawn at random, so one look would prove little.
  for (int i = 0; i < 20; ++i) {
    for (int offered : Hero().GetSkill9()) EXPECT_FALSE(Hero().HasLearned(offered)) << offered;
  }

  // Of the new life's skills one is left, then none.
  Learn({1000046, 1000020});
  Die();
  Rise();
  // Five learned, one from the angel and two more make 8, so the new life has added none.
  EXPECT_EQ(Hero().GetSkillList().size(), 8u) << "it knew them all";

  Learn({1000006, 1000007, 1000041, 1000014, 1000019});
  int64_t most = Hero().m_EntityData->MaxHP;
  WindowUI::ShowWindow(WindowID_EventDemon);
  // The window has to close by itself, without taking any of the hero's life as a price and
  // without leaving the run paused.
  EXPECT_TRUE(play.Until(20, [] { return !Open(WindowID_EventDemon); })) << "it has nothing to offer";
  EXPECT_EQ(Hero().m_EntityData->MaxHP, most);
  EXPECT_FALSE(GameLogic::Paused());
}

// With the commonest skill of all a pet lost what its item gives: 685 became 165.
TEST_F(Promises, APetKeepsWhatItsItemGives) {
  auto item = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(1060106, 1));
  Hero().AddSkillBaby(item->EquipID, {.pet = item});
  ASSERT_FALSE(Hero().m_EntityData->mBabies.empty());
  auto attack = [](EntityBase& one) { return one.m_EntityData->attribute.AttackValue.Value(); };
  EntityBase& pet = *Hero().m_EntityData->mBabies.back();
  int64_t before = attack(pet), ofHero = attack(Hero());
  Learn({1000001});
  int64_t share = attack(Hero()) - ofHero;
  EXPECT_GT(share, 0);
  // If the skill gives the hero 100 more attack, the pet must gain between 48 and 52; the room of
  // 2 is for rounding.
  EXPECT_NEAR(double(attack(pet) - before), 0.5 * double(share), 2) << "half of what the hero gains";
}

// "25% weaker" were 20%: what weakens a shot divides.
TEST_F(Promises, ShotsAreAsMuchWeakerAsTheirSkillSays) {
  for (int skill : {1000006, 1000007, 1000049}) {
    const std::string text = LanguageManager::Get().GetLanguageByTID("技能描述" + std::to_string(skill));
    // Cuts out the number before the first percent sign, back to the space in front of it. Without
    // such a space rfind gives npos, and adding 1 makes that 0, the start of the text.
    const size_t end = text.find('%'), begin = text.rfind(' ', end) + 1;
    auto& modify = Hero().m_EntityData->attribute.AttackModify;
    // Each skill is measured against the value just before it, because those learned earlier stay
    // in force: a fall from 1 to 0.8 reads as 20, and so does one from 0.8 to 0.64.
    const float before = modify.Value();
    Learn({skill});
    EXPECT_EQ(std::to_string(std::lround(100 * (1 - modify.Value() / before))), text.substr(begin, end - begin))
        << text;
  }
}

// A video brought twins to a hero without pets.
TEST_F(Promises, AVideoIsOfferedOnlyForWhatWorks) {
  BattleLevelUICtrl* display = &Display();
  auto offered = [&] {
    std::set<char> pictures;
    // Each opening draws again, so forty of them are gathered. The set drops repeats and keeps the
    // digits in order, which lets the result be compared as plain text.
    for (int i = 0; i < 40; ++i) {
      display->Open();
      play.Frames(1);
      if (!display->Button_BuffAd->Active()) continue;
      for (char which : {'0', '1', '2', '3', '4'}) {
        bool shown = display->Image_BuffAd->GetSprite() ==
                     ResourceManager::GetSprite("battleuis", std::string("GameStartBuff") + which);
        if (shown) pictures.insert(which);
      }
    }
    return std::string(pictures.begin(), pictures.end());
  };
  // Picture 3 is the one that needs a pet, so it must not turn up in any of the draws.
  EXPECT_EQ(offered(), "0124") << "it has no pet";
  Learn({1000017, 8000012});
  ChangeEnergyManager::Get().AddEnergy(ChangeEnergyManager::FULL);
  // With these skills and full energy, only picture 1 still stands for something of use.
  EXPECT_EQ(offered(), "1");
}

}  // namespace
