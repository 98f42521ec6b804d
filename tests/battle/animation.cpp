// States of a body, with clips of exact length.
#include "tests/battle/fight.h"

namespace {

struct Animation : Fight {
  // Every clip lasts half a second.
  Animation() {
    std::string clips;
    // Call is left out, and Close belongs to no state until a test names it for SkillEnd; two
    // tests below rest on that.
    for (const char* name : {"Idle", "Run", "Hitted", "AttackPrev", "AttackEnd", "Dead", "Skill", "Dizzy", "Close"}) {
      clips += "<clip name='" + std::string(name) + "' length='0.5'/>";
    }
    engine::Resources::Get().AddFile({"Motion/Test", "clips", "<clips name='x'>" + clips + "</clips>", "a.xml", 1});
    // insert goes by a number of characters and does not look for the text, so kBody has to begin
    // with exactly what strlen measures here.
    AddTemplate("Game/Models/Body",
                std::string(kBody).insert(strlen("<object name='x'><BodyMask/>"),
                                          "<object name='AnimatorBodyObj'><ClipPlayer clips='Motion/Test'/></object>"));
  }
  struct Gun : battle::Weapon {
    int shots = 0;
    void Attack() override { ++shots; }
  };
  bool Asks(EntityBase& entity, const char* state, bool force = false) {
    entity.m_AniCtrl->SendEvent(state, force);
    return entity.m_AniCtrl->IsCurrentState(state);
  }
};

TEST_F(Animation, AnAttackFiresAtItsTime) {
  EntityBase& soldier = Make<TestMonster>(3001);
  AnimatorBase& body = *soldier.m_AniCtrl;
  auto gun = engine::MakeOwn<Gun>();
  // Taken before the gun moves into the soldier. The move hands on the ownership, not the object,
  // so the reference stays good.
  int& shots = gun->shots;
  std::string told;
  gun->OnAttackStartEndAction = [&] { told += "fired "; };
  gun->OnAttackEndEndAction = [&] { told += "over "; };
  gun->OnAttackInterruptAction = [&] { told += "cut "; };
  soldier.m_Weapon = std::move(gun);

  body.SendEvent("AttackPrev");
  Frames(31);
  EXPECT_EQ(shots, 0);
  Frames(2);  // a frame to begin, half a second, a frame to act
  EXPECT_EQ(shots, 1);
  EXPECT_TRUE(body.IsCurrentState("AttackEnd"));
  Frames(33);
  EXPECT_TRUE(body.IsCurrentState("Idle"));
  EXPECT_EQ(told, "fired over ");

  told.clear();
  // Speed changes are undone by their negatives: 0.5 cuts the clip from 0.5 to 0.25 seconds, and
  // -0.5 brings it back.
  body.UpdateWeaponSpeed(0.5f);
  EXPECT_FLOAT_EQ(body.GetAnimationTime("AttackPrev"), 0.25f);
  body.SendEvent("AttackPrev");
  // 0.25 seconds are 15 frames, so after 10 the shot is still to come. Run cuts it off, and shots
  // stays at 1.
  Frames(10);
  EXPECT_TRUE(Asks(soldier, "Run"));
  Frames(60);
  EXPECT_EQ(shots, 1);
  EXPECT_EQ(told, "cut over ");
  body.UpdateWeaponSpeed(-0.5f);
  EXPECT_FLOAT_EQ(body.GetAnimationTime("AttackPrev"), 0.5f);
  body.UpdateWeaponSpeed(1);
  body.UpdateWeaponSpeed(-1);
  EXPECT_NEAR(body.GetAnimationTime("AttackPrev"), 0.5f, 1e-5) << "attacks were broken for the rest of the run";
}

TEST_F(Animation, StatesLetOnlySomeFollow) {
  EntityBase& soldier = Make<TestMonster>(3001);
  AnimatorBase& body = *soldier.m_AniCtrl;
  EXPECT_TRUE(Asks(soldier, "AttackPrev"));
  EXPECT_FALSE(Asks(soldier, "Idle", true)) << "an attack begins whole";
  EXPECT_FALSE(Asks(soldier, "Hitted"));
  EXPECT_TRUE(Asks(soldier, "Dizzy"));
  EXPECT_FALSE(Asks(soldier, "Run"));
  body.DizzyEnd();
  EXPECT_TRUE(body.IsCurrentState("Idle"));
  EXPECT_FALSE(Asks(soldier, "Call")) << "there is no such clip";
  // Hitted was refused above because of the attack. Now the body is in Idle, and it is the missing
  // clip name that refuses it.
  body.ClearString("Hitted");
  EXPECT_FALSE(Asks(soldier, "Hitted"));
  EXPECT_TRUE(Asks(soldier, "Dead"));
  EXPECT_FALSE(Asks(soldier, "Run", true));
  body.Reborn();
  EXPECT_TRUE(body.IsCurrentState("Idle"));
}

TEST_F(Animation, ASkillMayHaveAClose) {
  EntityBase& soldier = Make<TestMonster>(3001);
  int ends = 0;
  soldier.OnSkillActionEnd = [&] { ++ends; };
  EXPECT_TRUE(Asks(soldier, "Skill"));
  Frames(33);
  EXPECT_TRUE(soldier.m_AniCtrl->IsCurrentState("Idle"));
  // Without this name a skill goes straight back to Idle. The end of the skill is told once for
  // each of the two, with a close or without.
  soldier.m_AniCtrl->SetString("SkillEnd", "Close");
  EXPECT_TRUE(Asks(soldier, "Skill"));
  Frames(33);
  EXPECT_TRUE(soldier.m_AniCtrl->IsCurrentState("SkillEnd"));
  Frames(33);
  EXPECT_TRUE(soldier.m_AniCtrl->IsCurrentState("Idle"));
  EXPECT_EQ(ends, 2);
}

TEST_F(Animation, FlashesAreStretchedToTheirTime) {
  EntityBase& soldier = Make<TestMonster>(3001);
  HitEdit& look = *soldier.m_HitEdit;
  // Both curves are brought to an end at 0.3: the first is stretched by 2, the second by 0.5. The
  // middle key, at 0.05 or 0.2, lands on 0.1 either way and gives 0.5 there.
  for (const char* curve : {"0 1 | 0.05 0.5 | 0.15 0", "0 1 | 0.2 0.5 | 0.6 0"}) {
    look.HittedWhiteCurve = *engine::Curve::Parse(curve);
    look.Init(soldier);
    EXPECT_FLOAT_EQ(look.HittedWhiteCurve.End(), 0.3f);
    EXPECT_FLOAT_EQ(look.GetHittedWhiteByTime(0.1f), 0.5f);
  }
  EXPECT_EQ(look.GetHittedWhiteByTime(-0.01f), 1.f);
  EXPECT_EQ(look.GetHittedWhiteByTime(0.31f), 0.f);
  EXPECT_TRUE(look.IsHittedWhiteEnd(0.3f));
}

}  // namespace
