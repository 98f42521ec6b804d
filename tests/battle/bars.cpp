// What stands over the heads: health bars and the numbers of hits.
#include "core/game_node.h"
#include "core/layout_size.h"
#include "engine/text/right_to_left.h"
#include "tests/battle/fight.h"

using engine::Object;

namespace {

// Puts up the chain of objects under which bars and numbers hang, then lets each test hit an
// entity or start a number and read back its text, scale, place and life. The numbers come from a
// pool through EffectGet, are filled by Init and go back by themselves after enough frames. A test
// that wants numbers apart must therefore mind the time, the entity and the place, since blows
// close together can be summed into one.
struct Bars : Fight {
  explicit Bars(Tables texts = {}) : Fight(PACKED_CONTENT, std::move(texts)) {
    Object* parent = &Object::Make("UIRoot");
    // Each object becomes the parent of the next, which gives UIRoot, InGame, HPParent, one inside
    // the other.
    for (const char* name : {"InGame", "HPParent"}) parent = &Object::Make(name, parent);
  }
  // A fill is drawn by stretching it sideways, so its x scale is the share shown: 250 of 1000
  // reads 0.25.
  static float Part(const HpSlider::Node& fill) { return fill->LocalScale().x; }
};

TEST_F(Bars, WhatIsLostDrainsAway) {
  EntityBase& hero = MakeHero({"HPMax + 1000"});
  HpSlider& bar = *hero.m_HPSlider;
  EXPECT_EQ(bar.Text_HP->GetText(), "1000/1000");
  // Kept from before the maximum grows, because the last part of the test bounds the wider bar by
  // it.
  float width = bar.HP_BG->GetRect()->Width();
  EXPECT_EQ(bar.LineParent->Children().size(), 5u) << "one for every 200";
  // The front fill jumps to its new share at once, while the one behind it starts from 1 and needs
  // more than 30 frames to arrive.
  hero.ChangeHP(nullptr, -750);
  EXPECT_FLOAT_EQ(Part(bar.HP_FG), 0.25f);
  EXPECT_FLOAT_EQ(Part(bar.HP_FG_Reduce), 1);
  EXPECT_TRUE(bar.Image_HpWarning->ActiveSelf());
  auto& line = *bar.Line->Get<engine::Graphic>();
  EXPECT_FLOAT_EQ(line.GetColour().a, 1) << "marks where the health ends now";
  Frames(30);
  EXPECT_LT(Part(bar.HP_FG_Reduce), 0.8f);
  EXPECT_GT(Part(bar.HP_FG_Reduce), 0.5f);
  Frames(90);
  EXPECT_FLOAT_EQ(Part(bar.HP_FG_Reduce), 0.25f);
  Frames(10);
  EXPECT_FLOAT_EQ(line.GetColour().a, 0) << "flashed, and gone";

  // A higher maximum lifts the current points by the same amount: 250 + 200 of 1000 + 200 gives
  // 450/1200.
  Change(hero, {"AddShieldValue + 500", "HPMax + 200"});
  EXPECT_EQ(bar.Text_HP->GetText(), "450/1200");
  EXPECT_GT(Part(bar.HP_FG_Blue), 0.3f);
  EXPECT_LE(bar.HP_BG->GetRect()->Width(), width * 1.75f);
  // Two hides against one show leave the bar hidden, so whoever hides it must also show it again.
  bar.ShowHP(false);
  bar.ShowHP(false);
  bar.ShowHP(true);
  EXPECT_FALSE(bar.HPSlider->ActiveSelf());
}

// Every case takes one number through its whole life. The sign comes from the hit, the word from
// its type, element or buff, and a headshot shows its word alone, without the huge value behind
// it.
TEST_F(Bars, NumbersSayWhatHappened) {
  EntityBase& soldier = Make<TestMonster>(3001);
  struct {
    HitStruct hit;
    const char* text;
  } cases[] = {
      {{.real_hit = -40}, "-40"},
      {{.real_hit = 40, .type = HitType::Add}, "+40"},
      {{.real_hit = -40, .type = HitType::Crit}, "暴击 -40!"},
      {{.real_hit = -INT64_MAX, .type = HitType::HeadShot}, "爆头"},
      {{.type = HitType::Miss}, "丢失"},
      {{.real_hit = 100, .type = HitType::HPMaxChange}, "生命上限 +100"},
      {{.real_hit = -3, .element = EElementType::eFire}, "灼烧 -3"},
      {{.real_hit = -3, .buffid = 1024}, "眩晕 -3"},
  };
  for (auto& [hit, text] : cases) {
    Object& number = *GameLogic::EffectGet("Game/UI/HPChanger");
    number.Get<HPChanger>()->Init(soldier, hit);
    engine::Text& words = *number.Get<HPChanger>()->Text;
    EXPECT_EQ(words.GetText(), text);
    // The text is centred on its position, so half of its drawn width must fit to the left. A text
    // 200 wide at scale 1 needs an x of at least 100.
    EXPECT_GE(number.Position().x, words.PreferredWidth() * number.LocalScale().x / 2) << "cut off: " << text;
    Frames(20);
    EXPECT_TRUE(number.Active());
    // With the 20 frames before, this makes 190, after which the number has gone and cannot mix
    // with the next case.
    Frames(170);
    EXPECT_FALSE(number.Active()) << "back in its pool: " << text;
  }
}

// "-3" turned round beside an Arabic word.
struct ArabicBars : Bars {
  // The table maps the Chinese word for burning to an Arabic one. The language is switched only
  // here, once the base has been built with that table.
  ArabicBars() : Bars({{"jsonFromXlsx", "TID,ALB\n灼烧,نار\n"}}) { languages.ChangeLanguage(LanguageManager::ABL); }
};
TEST_F(ArabicBars, NumbersRunToTheRightWhateverTheLetters) {
  Object& number = *GameLogic::EffectGet("Game/UI/HPChanger");
  number.Get<HPChanger>()->Init(Make<TestMonster>(3001), {.real_hit = -3, .element = EElementType::eFire});
  // The marks U+200E on both sides keep the minus to the left of the digit, though the word beside
  // it runs from right to left.
  EXPECT_EQ(number.Get<HPChanger>()->Text->GetText(), engine::JoinLetters("نار") + " \u200e-3\u200e");
}

// Twenty shocks in a row hid the room.
TEST_F(Bars, WhatBurnsABodyAtOnceIsOneNumber) {
  EntityBase &one = Make<TestMonster>(3001), &other = Make<TestMonster>(3001);
  auto says = [](EntityBase& who, const HitStruct& hit) {
    // Each call takes another object from the pool, and the newest one carries the sum so far.
    Object& number = *GameLogic::EffectGet("Game/UI/HPChanger");
    number.Get<HPChanger>()->Init(who, hit);
    return number.Get<HPChanger>()->Text->GetText();
  };
  HitStruct fire{.real_hit = -3, .element = EElementType::eFire}, poison = fire;
  poison.element = EElementType::ePoison;
  // Sums are kept for each body and element: fire on one goes 3, 6, 9, undisturbed by the poison
  // and the other body in between.
  EXPECT_EQ(says(one, fire), "灼烧 -3");
  EXPECT_EQ(says(one, fire), "灼烧 -6");
  EXPECT_EQ(says(one, poison), "中毒 -3");
  EXPECT_EQ(says(other, fire), "-3") << "what burns is said once";
  EXPECT_EQ(says(one, fire), "灼烧 -9");
  Frames(25);
  EXPECT_EQ(says(one, fire), "灼烧 -3") << "a later one stands by itself";
}

// Ten numbers of seven digits hid the boss.
TEST_F(Bars, BlowsAtABossWithinAMomentAreOneNumber) {
  // The first two stay where they were made and count as one target. Only the third is moved away,
  // which gives it a number of its own.
  EntityBase &boss = Make<TestMonster>(5001), &part = Make<TestMonster>(5001), &far = Make<TestMonster>(5001);
  far.SetPosition({6, 0, 0});
  auto says = [](EntityBase& who, int64_t hit, HitType type = HitType::Normal) {
    Object& number = *GameLogic::EffectGet("Game/UI/HPChanger");
    number.Get<HPChanger>()->Init(who, {.real_hit = hit, .type = type});
    return number.Get<HPChanger>()->Text->GetText();
  };
  EXPECT_EQ(says(boss, -40), "-40");
  Frames(10);
  EXPECT_EQ(says(boss, -2), "-42");
  // Another body at the same place adds to the sum, 42 + 100, and its critical hit marks the whole
  // number. The plain blow after it keeps that mark.
  EXPECT_EQ(says(part, -100, HitType::Crit), "暴击 -142!");
  EXPECT_EQ(says(boss, -1), "暴击 -143!");
  EXPECT_EQ(says(far, -5), "-5") << "that is another one";
  EXPECT_EQ(says(boss, 7, HitType::Add), "+7");
  // 10 + 12 frames have passed since the first blow, but only 12 since the last, so later blows do
  // not prolong the sum.
  Frames(12);
  EXPECT_EQ(says(boss, -3), "-3") << "the moment began with the first blow";
}

// Those over a boss at the far wall lay upon each other.
TEST_F(Bars, NumbersThatRiseToTheTopStandInRows) {
  EntityBase& boss = Make<TestMonster>(3001);
  // Raised this far, the numbers start near the upper edge and have no room left to rise apart.
  boss.m_Body->HPMask->SetLocalPosition({0, 47, 0});  // its head
  std::vector<Object*> numbers;
  for (HitStruct hit : {HitStruct{.real_hit = -58, .element = EElementType::eThunder},
                        HitStruct{.real_hit = -807, .type = HitType::Crit}, HitStruct{.real_hit = -336}}) {
    numbers.push_back(GameLogic::EffectGet("Game/UI/HPChanger"));
    numbers.back()->Get<HPChanger>()->Init(boss, hit);
  }
  Frames(20);
  constexpr float kTop = 130;
  // The 1 lets the first number stand exactly at the limit, as the comparison below is a strict
  // one.
  float last = float(GameLogic::Height()) - kTop + 1;
  for (Object* number : numbers) {
    EXPECT_LT(number->Position().y, last);
    // Each number must stand at least 0.8 of a line below the one before: at a font size of 50,
    // more than 40 lower.
    last = number->Position().y - number->Get<HPChanger>()->Text->FontSize() * 0.8f;
  }
}

TEST_F(Bars, GreatNumbersStayNarrowerThanTheFight) {
  auto words = [&](HitType type, int64_t hit) {
    auto* number = GameLogic::EffectGet("Game/UI/HPChanger")->Get<HPChanger>();
    // A new monster for every call keeps the hit from being added to an earlier number.
    number->Init(Make<TestMonster>(3001), {.real_hit = hit, .type = type});
    return std::pair(number->Text->FontSize(), number->Text->PreferredWidth());
  };
  float usual = words(HitType::Normal, -90).first;
  // Critical hits are half as large again, rounded down: a usual size of 45 would give 67.
  EXPECT_EQ(words(HitType::Crit, -90).first, std::floor(usual * 1.5f));
  auto [size, width] = words(HitType::Crit, -75'381'204);
  EXPECT_LT(size, usual * 1.5f);
  EXPECT_GT(size, usual) << "a critical hit is still the greatest";
  EXPECT_LT(width, 330);
}

TEST_F(Bars, WordsBesideAWallStayOnTheScreen) {
  EntityBase& hero = MakeHero({"HPMax + 1000"});
  Object& words = *hero.m_HPSlider->GetObject().Find("LevelUp");
  auto& text = words.Find("Text")->Add<engine::Text>();
  text.SetText("LEVEL UP LEVEL UP LEVEL UP");
  words.SetActive(true);
  // Can be measured only after the text is set. The centre of the words must keep this distance
  // from both edges.
  float half = text.PreferredWidth() / 2;
  for (float x : {-5.f, 5.f}) {
    hero.SetPosition({x, 0, 0});
    // The bar has to follow the hero to its new place before the words can be held on the screen.
    Frames(2);
    EXPECT_GE(words.Position().x, half);
    EXPECT_LE(words.Position().x, float(GameLogic::Width) - half);
  }
}

TEST_F(Bars, ASuperSkillSaysItsName) {
  GameLogic::CreateSkillChanger(Make<TestMonster>(3001), 1004);
  auto* name = GameNode::m_HP->GetBelow<SkillChanger>();
  // Stops the test here if no name was made, as the next lines go through the pointer.
  ASSERT_TRUE(name);
  EXPECT_EQ(name->Text->GetText(), "Tide");
  Frames(110);
  EXPECT_TRUE(name->GetObject().Active());
  Frames(20);
  EXPECT_FALSE(name->GetObject().Active()) << "back in its pool";
}

}  // namespace
