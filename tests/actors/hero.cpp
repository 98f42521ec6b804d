// The hero: how it moves, picks up, learns, dies and comes back.
#include <gmock/gmock.h>

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "actors/entity_hero_ai.h"
#include "battle/battle_module_data.h"
#include "battle/layer_manager.h"
#include "core/layout_size.h"
#include "core/notify_const.h"
#include "engine/screen.h"
#include "maps/room_map.h"
#include "skills/change_energy_manager.h"
#include "tests/battle/fight.h"
#include "ui/scroll_circle.h"
#include "ui/window_ui.h"

using engine::Object;
using engine::Vec3;
using Pivotra::Patterns::DelegateCommand;
using testing::ElementsAre;

namespace {

// Each test gets a fresh hero of row 1001. The fixture itself answers as the battle's stage, so a
// call to offer a revive just raises asked.
struct Heroes : Fight, core::Answers<battle::Stage> {
  Heroes() {
    // What the hero itself asks for; none of it is part of these rules.
    GameLogic::SelfAttribute().attribute.Excute("HPMax + 1000");
    // The walks below count on this: 60 frames, one second, cover 3 units.
    GameLogic::SelfAttribute().attribute.Excute("MoveSpeed + 300");
    GameLogic::SelfAttribute().attribute.Excute("RotateSpeed + 1000");
    Object& object = Object::Make("hero", GameNode::m_Battle);
    object.Add<engine::CapsuleCollider>();
    object.Add<HitEdit>();
    object.SetLayer(LayerManager::Get().Player);
    hero = &object.Add<EntityHero>();
    hero->Init(1001);
  }
  void ShowReborn() override { ++asked; }

  // Angle 0 points along z, 90 along x and 180 back along z. The name tells the sticks apart: the
  // hero walks by "MoveJoy" and not by "AttackJoy".
  static JoyData Stick(float angle, const char* name = "MoveJoy") {
    JoyData stick;
    stick.name = name;
    stick.length = 60;
    stick.action = "Run";
    stick.UpdateDirectionByAngle(angle);
    return stick;
  }
  // The way from start to end, not the length of the path. The hero must still exist after the
  // frames.
  Vec3 Moved(int frames) {
    Vec3 from = hero->position();
    Frames(frames);
    return hero->position() - from;
  }

  ChangeEnergyManager energy;
  // Turns false when the hero is destroyed, which the test of its last death looks for.
  engine::Ref<EntityHero> hero;
  int asked = 0;
};

// --- movement ---

TEST_F(Heroes, WalksWhereTheStickPointsAsLongAsItIsHeld) {
  ScrollCircle::On_JoyTouching(Stick(90, "AttackJoy"));
  EXPECT_EQ(Moved(10), Vec3{}) << "another stick";
  ScrollCircle::On_JoyTouching(Stick(90));
  Vec3 moved = Moved(60);
  // A frame covers 0.05, so the walk may begin one frame late.
  EXPECT_NEAR(moved.x, 3, 0.06);
  EXPECT_NEAR(moved.z, 0, 1e-4);
  EXPECT_TRUE(hero->m_AniCtrl->IsCurrentState("Run"));
  EXPECT_NEAR(hero->eulerAngles.y, 90, 0.1);
  EXPECT_EQ(GameLogic::Release()->Game().roomState, RoomState::Runing);

  // The stick is not touched again, so the new speed must reach a walk that is under way.
  Change(*hero, {"MoveSpeed + 300"});
  EXPECT_NEAR(Moved(60).x, 6, 0.12) << "at once";
  ScrollCircle::On_JoyTouchEnd(Stick(90));
  EXPECT_EQ(Moved(10), Vec3{});
  EXPECT_TRUE(hero->m_AniCtrl->IsCurrentState("Idle"));
}

TEST_F(Heroes, AnAttackInterruptsItsWalk) {
  ScrollCircle::On_JoyTouching(Stick(90));
  hero->m_AniCtrl->SendEvent("AttackPrev", true);
  // The stick is still reported during the attack and must not start the walk again.
  ScrollCircle::On_JoyTouching(Stick(90));
  EXPECT_EQ(Moved(5), Vec3{});
  Change(*hero, {"MoveSpeed + 300"});
  EXPECT_EQ(Moved(5), Vec3{}) << "once slid on when its speed changed in the middle of an attack";
  hero->m_AniCtrl->SendEvent("Idle", true);
  ScrollCircle::On_JoyTouching(Stick(90));
  EXPECT_GT(Moved(5).x, 0.1f);
}

TEST_F(Heroes, BridgesLeadUpAndNeverIntoTheGround) {
  Object& bridge = Object::Make("bridge");
  bridge.tag = "Map_Brage";
  bridge.SetLayer(LayerManager::Get().Map);
  auto& planks = bridge.Add<engine::BoxCollider>();
  planks.SetTrigger(true);
  // With the bridge at the origin, the planks reach from z -3 to 3, and the hero begins among
  // them.
  planks.SetSize({2, 1, 6});
  Object& pet = Object::Make("pet", GameNode::m_Battle);
  pet.SetPosition({0, 1, 0});
  ScrollCircle::On_JoyTouching(Stick(180));
  EXPECT_FLOAT_EQ(Moved(10).y, 0) << "entered from above";
  EXPECT_EQ(pet.Position().y, 0) << "what goes with it stands on the ground";
  ScrollCircle::On_JoyTouching(Stick(0));
  Vec3 moved = Moved(20);
  EXPECT_NEAR(moved.y, 0.8f * moved.z, 1e-4);
  EXPECT_GT(moved.y, 0.5f);
  EXPECT_TRUE(LayerManager::Get().IsStep);
  // Ten frames back, then 20 and 80 forward, bring it near z 4.5, past the end of the planks at 3.
  Frames(80);
  EXPECT_GT(hero->position().z, 3.5f);
  EXPECT_EQ(hero->position().y, 0);
  EXPECT_FALSE(LayerManager::Get().IsStep);
}

TEST_F(Heroes, MonstersWalkWhereTheyLookWhileTheyTurn) {
  struct Walker : TestMonster {
    void OnInit() override {
      TestMonster::OnInit();
      m_MoveCtrl = engine::MakeOwn<MoveControl>();
      m_MoveCtrl->Init(*this);
      m_AttackCtrl = engine::MakeOwn<AttackControl>();
      m_AttackCtrl->Init(*this);
      // It looks along z while its stick says 90. The way it looks must decide, so half a second
      // takes it 1 unit along z and none along x.
      m_AttackCtrl->SetRotate(0);
    }
    void UpdateFixed() override { m_MoveCtrl->UpdateProgress(); }
  };
  auto& soldier = Make<Walker>(3001);
  soldier.m_MoveCtrl->AIMoving(Stick(90));
  EXPECT_FALSE(soldier.m_MoveCtrl->GetMoving()) << "not begun";
  soldier.m_MoveCtrl->AIMoveStart(Stick(90));
  soldier.m_MoveCtrl->AIMoving(Stick(90));
  Frames(30);
  EXPECT_NEAR(soldier.position().z, 1, 0.05);
  EXPECT_NEAR(soldier.position().x, 0, 1e-4);
  ScrollCircle::On_JoyTouchEnd(Stick(90));
  EXPECT_TRUE(soldier.m_MoveCtrl->GetMoving()) << "the player's stick is not theirs";

  soldier.m_State = EntityState::Hitted;
  soldier.HittedX = -1;
  soldier.HittedV = 6;
  // Ten frames at 6 units a second make 1 unit, towards the negative x of HittedX.
  Frames(10);
  EXPECT_NEAR(soldier.position().x, -1, 0.15) << "knocked back";
}

TEST_F(Heroes, WhoeverWantsToKnowHearsOfItsMoves) {
  int begun = 0, late = 0;
  // The second is called half a second, or 30 frames, after the move starts; 40 frames are enough
  // to see it.
  EntityHero::EventMoveStartData now{[&] { ++begun; }}, later{[&] { ++late; }, 0.5f};
  hero->AddMoveStart(now);
  hero->AddMoveStart(now);
  hero->AddMoveStart(later);
  hero->DoMoveStart();
  EXPECT_EQ(begun, 1) << "added twice, called once";
  Frames(40);
  EXPECT_EQ(late, 1);
  hero->DoMoveStart();
  // Leaving the room drops the call that is still waiting for its half second.
  hero->OnGotoNextRoom();
  Frames(40);
  EXPECT_EQ(late, 1) << "the room was left";
  hero->RemoveMoveStart(now.mEvent);
  hero->DoMoveStart();
  // The first two starts called it; the third came after it was removed.
  EXPECT_EQ(begun, 2);
}

// --- goods, shields ---

TEST_F(Heroes, EveryGoodCountsButABurstIsSeenOnce) {
  struct Gem : battle::Food {
    int* taken;
    void GetGoods(EntityBase&) override { ++*taken; }
  };
  int taken = 0;
  auto& gem = Object::Make("gem").Add<Gem>();
  gem.FoodID = 3001;
  gem.taken = &taken;
  auto shown = [&] { return hero->m_Body->EffectMask->Children().size(); };
  Frames(30);
  // All ten are taken within one frame, so ten are counted and one effect is shown.
  for (int i = 0; i < 10; ++i) hero->AbsorbFoods(gem);
  EXPECT_EQ(taken, 10);
  EXPECT_EQ(shown(), 1u);
  // A third of a second later a new effect is shown, while the first is still there.
  Frames(20);
  hero->AbsorbFoods(gem);
  EXPECT_EQ(shown(), 2u);
}

TEST_F(Heroes, AShieldInFrontTakesWhatComesFromThere) {
  hero->m_EntityData->Modify_FrontShield(1);
  hero->eulerAngles.y = 0;
  // The angle is the way the bullet flies, not where it comes from: to a hero that looks along 0,
  // one that flies at 180 comes head on and one at 350 from the back. One from the side, at 90, is
  // still held off.
  auto type = [&](bool through, float flies) { return hero->OnHittedData({}, through, flies).type; };
  EXPECT_EQ(type(false, 180), EHittedType::eDefence);
  EXPECT_EQ(type(false, 90), EHittedType::eDefence);
  EXPECT_EQ(type(false, 350), EHittedType::eNormal) << "from behind";
  EXPECT_EQ(type(true, 180), EHittedType::eNormal);
}

// --- death ---

TEST_F(Heroes, DiesRevivesAndDiesForGood) {
  BattleModuleData::Get().SetRebornCount(1);
  auto kill = [&] {
    hero->m_EntityData->mDeadRecover = 0;
    Frames(60);
    GameLogic::SendHit_Skill(hero.get(), -100000);
  };
  kill();
  EXPECT_TRUE(hero->GetIsDead());
  ScrollCircle::On_JoyTouching(Stick(90));
  EXPECT_EQ(Moved(60), Vec3{});
  // The revive is offered after the fall, not at the moment of death: not yet after 60 frames, but
  // after 120.
  EXPECT_EQ(asked, 0);
  Frames(60);  // time runs slowly while it falls
  EXPECT_EQ(asked, 1);

  hero->DoReborn();
  EXPECT_EQ(hero->m_EntityData->CurrentHP, hero->m_EntityData->MaxHP);
  EXPECT_TRUE(hero->m_AniCtrl->IsCurrentState("Idle"));
  EXPECT_TRUE(hero->GetColliderEnable());
  ScrollCircle::On_JoyTouching(Stick(90));
  EXPECT_GT(Moved(10).x, 0.3f);

  WindowUI windows;
  int results = 0;
  // Counts how often the end of the game is announced.
  Facade::Instance().RegisterCommand(NotifyConst::BATTLE_GAMEOVER,
                                     engine::MakeOwn<DelegateCommand>([&](auto&) { ++results; }));
  kill();
  Frames(120);
  EXPECT_EQ(asked, 1) << "there is no revive left";
  EXPECT_EQ(results, 1);
  // The last death destroys the hero, where the first left it to be revived.
  EXPECT_FALSE(hero);
  EXPECT_FALSE(GameLogic::Self());
}

// --- skills ---

TEST_F(Heroes, LearnedSkillsAreNotOfferedAgain) {
  // Weights 10, 20, 30, 50: the next chapter's does not come.
  ints = {35, 10, 0};
  // The draws walk along the weights: 35 is past 10 + 20 and lands on skill 3, 10 is past the 10
  // of skill 1 and lands on 2, and 0 takes 1.
  EXPECT_THAT(hero->GetSkill9(), ElementsAre(3, 2, 1, 1000033));
  ints = {0};
  EXPECT_THAT(hero->GetSkill9(), ElementsAre(3, 2, 1, 1000033)) << "what was drawn goes to the end";
  hero->LearnSkill(2);
  EXPECT_THAT(hero->GetSkill9(), ElementsAre(3, 1, 1000033));
  EXPECT_THAT(hero->GetSkillList(), ElementsAre(2));
  hero->AddSkill(1);
  EXPECT_THAT(hero->GetSkill9(), ElementsAre(3, 1000033)) << "nor what was a gift";
  hero->RemoveSkill(1);
  EXPECT_EQ(hero->GetLearnSkillCount(), 1);
  // Gives one place that is not counted: of the two skills learned next, the first leaves the
  // count at 1 and the second raises it to 2.
  Change(*hero, {"ExtraSkill + 1"});
  hero->LearnSkill(1);
  EXPECT_EQ(hero->GetLearnSkillCount(), 1) << "it has a place of its own";
  hero->LearnSkill(3);
  EXPECT_EQ(hero->GetLearnSkillCount(), 2);

  EXPECT_THAT(hero->GetFirstSkill9(), ElementsAre(1, 3));
  EXPECT_EQ(reports.Take().size(), 1u) << "there should be nine";
}

TEST_F(Heroes, CardsGiveTheirShareWithEachLevel) {
  hero->ExcuteLevelUpAttributes("Attack", 5);
  int64_t before = hero->m_EntityData->attribute.AttackValue.Value();
  hero->LevelUp();
  EXPECT_EQ(hero->m_EntityData->attribute.AttackValue.Value(), before + 5);
  // LevelUp has given 5. Going from level 1 to 3 gives two shares more, 10, which makes 15.
  hero->SetLevel(0, 3);
  EXPECT_EQ(hero->m_EntityData->attribute.AttackValue.Value(), before + 15) << "a run that goes on at level 3";
}

struct Changed : Heroes, core::Answers<battle::Transformation> {
  int64_t zorvikChangeMaxHp() const override { return 2000; }
};
TEST_F(Changed, LevelsAreGivenAgainOnceInAnotherForm) {
  GameLogic::SelfAttribute().levelups = {"LevelUp:Attack + 5"};
  int64_t before = hero->m_EntityData->attribute.AttackValue.Value();
  hero->SetLevel(0, 3);
  hero->LearnSkill(2);
  // Level 3 is worth two shares of 5. If each change gave them again without taking the old ones
  // away, the three would end at 40 instead of 10.
  for (bool form : {true, false, true}) hero->BSInit(form);
  EXPECT_EQ(hero->m_EntityData->attribute.AttackValue.Value(), before + 10);
  EXPECT_EQ(hero->GetLearnSkillCount(), 1) << "it stays learned";
  EXPECT_EQ(hero->GetSkill9().size(), 3u) << "and is not offered again";
  ScrollCircle::On_JoyTouching(Stick(90));
  EXPECT_NEAR(Moved(60).x, 3, 0.06) << "once, not for each form";
}

// --- one that plays by itself ---

TEST_F(Heroes, OneThatPlaysByItselfRunsStandsAndRunsOnAfterItsShot) {
  RoomMap& map = GameLogic::Map();
  map.Read(CellGrid<int>(11, 17), tables.Goods_goods());
  map.CombineOffset = {-10, 16};  // it stands in the near right corner
  auto& other = Make<EntityHeroAI>(3001);
  other.OnDeInitLogic();  // its mind, which strolls when it likes
  Change(other, {"RotateSpeed + 5000"});
  Frames(10);
  EXPECT_TRUE(other.m_MoveCtrl->GetMoving());
  EXPECT_LT(other.position().x, -0.01f) << "away from the edges";
  Frames(60);
  EXPECT_FALSE(other.m_MoveCtrl->GetMoving());
  Frames(60);
  EXPECT_FALSE(other.m_MoveCtrl->GetMoving()) << "until its shot has left";
  map.CombineOffset = {other.position().x, 3 + other.position().z / RoomMap::kDepth};
  // The end of the shot is announced by hand, after which it must run again within ten frames.
  other.m_Weapon->OnAttackStartEndAction();
  Vec3 from = other.position();
  Frames(10);
  EXPECT_GT((other.position() - from).Length(), 0.05f);
}

// --- the camera ---

struct Cameras : Heroes {
  // The rig carries the position and the camera two levels below it the zoom, so the tests read
  // the one through control and the other through camera. With minx and maxx it may go one unit to
  // each side.
  Cameras() {
    Object& rig = Object::Make("CameraControlM");
    camera = &Object::Make("Camera", &Object::Make("Child", &rig)).Add<engine::Camera>();
    control = &rig.Add<CameraControlM>();
    control->minx = -1;
    control->maxx = 1;
    GameLogic::SetInGame(true);
    GameLogic::Release()->Game().SetRunning();
  }
  Vec3 At() const { return control->GetObject().Position(); }
  engine::Ref<CameraControlM> control;
  engine::Ref<engine::Camera> camera;
};

TEST_F(Cameras, FollowsWithALag) {
  hero->SetPosition({3, 0, 6});
  control->SetCameraSpeed(6);  // a tenth of a unit a step
  Frames(1);
  // The share of the remaining way that one step covers, 1/60 here. Depth takes two such steps in
  // the frame, from 0 to about 0.198 of 6, and x takes one, to 0.05 of 3.
  float part = 0.1f / 6;
  EXPECT_NEAR(At().z, 6 * (1 - (1 - part) * (1 - part)), 1e-3);
  EXPECT_NEAR(At().x, 3 * part, 1e-3);
  control->ResetCameraSpeed();
  Frames(60);
  EXPECT_EQ(At(), (Vec3{1, 0, 6})) << "within its range";
  // Time stands still as long as this object lives, so it needs a name; a temporary would be gone
  // at the end of the line.
  const auto held = GameLogic::HoldTime();
  hero->SetPosition({});
  Frames(10);
  EXPECT_EQ(At(), (Vec3{1, 0, 6}));
}

TEST_F(Cameras, BeginsARoomAheadOfTheHeroUntilThatWalks) {
  float ahead = 2 * RoomMap::kDepth;
  hero->SetPosition({0, 0, -8});
  // The 1 makes the camera begin one unit lower, from where it moves up to its place.
  control->ResetCameraPosition(1);
  EXPECT_FLOAT_EQ(At().z, -9 + ahead);
  Frames(60);
  EXPECT_FLOAT_EQ(At().z, -8 + ahead) << "however long it stands";
  // A walk along x leaves the hero's z at -8, so what changes in depth is the camera's lead alone,
  // which has to fade bit by bit.
  hero->m_MoveCtrl->AIMoveStart(Stick(90));
  hero->m_MoveCtrl->AIMoving(Stick(90));
  Frames(30);
  EXPECT_GT(At().z, -8 + 0.6f * ahead) << "without a jump";
  Frames(150);
  EXPECT_FLOAT_EQ(At().z, hero->position().z);
}

TEST_F(Cameras, BeginsARoomWhereItsFurthestMonsterIsSeen) {
  hero->SetPosition({0, 0, -8});
  EntityBase& monster = Make<TestMonster>(3001);
  monster.SetPosition({0, 0, 8});
  control->ResetCameraPosition();
  // 12.1 beyond the camera is the furthest depth that the bar leaves free, so a monster at 8 puts
  // the camera at -4.1.
  EXPECT_NEAR(At().z + 12.1f, 8, 0.01f) << "just below the bar";
  EXPECT_LT(At().z, -8 + 3.5f * RoomMap::kDepth) << "above the thumb";
  // A monster this near needs no more than the usual lead of two depths, which then holds.
  monster.SetPosition({0, 0, -2});
  control->ResetCameraPosition();
  EXPECT_FLOAT_EQ(At().z, -8 + 2 * RoomMap::kDepth);
}

TEST_F(Cameras, NoBossStandsBehindTheBarUnlessThatWouldHideTheHero) {
  hero->SetPosition({0, 0, -8});
  EntityBase& boss = Make<TestMonster>(5001);
  boss.SetPosition({0, 0, 4});
  control->ResetCameraPosition();
  // A boss is taken one unit further than it stands and kept within 9.7 of the camera: 4 + 1 - 9.7
  // = -4.7.
  EXPECT_NEAR(At().z, 4 + 1 - 9.7f, 0.1f);
  boss.SetPosition({0, 0, 20});
  Frames(120);
  // The boss at 20 would need the camera at 11.3, but the hero's own place sets the limit.
  EXPECT_NEAR(At().z, -8 + 3.5f * RoomMap::kDepth + 1.2f, 0.1f) << "where the stick rests, and no lower";
  boss.SetPosition({0, 0, -6});
  hero->m_MoveCtrl->AIMoveStart(Stick(90));
  hero->m_MoveCtrl->AIMoving(Stick(90));
  Frames(300);
  EXPECT_FLOAT_EQ(At().z, hero->position().z) << "it can be seen without that";
}

// Late in a fight the last ones stood behind the bar, and shot from there.
TEST_F(Cameras, SeesTheLastMonstersUnlessThatWouldHideOthers) {
  hero->SetPosition({0, 0, -5});
  control->ResetCameraPosition();
  hero->m_MoveCtrl->AIMoveStart(Stick(90));
  hero->m_MoveCtrl->AIMoving(Stick(90));
  Frames(300);
  EXPECT_FLOAT_EQ(At().z, -5) << "nobody is there";
  EntityBase& far = Make<TestMonster>(3001);
  far.SetPosition({0, 0, 9});
  Frames(120);
  EXPECT_NEAR(At().z + 12.1f, 9, 0.25f) << "just below the bar";
  EntityBase& low = Make<TestMonster>(3001);
  // Moving up for the far one would hide this one, so the camera has to go back to the hero.
  low.SetPosition({0, 0, -5 - 3.5f * RoomMap::kDepth});
  hero->m_MoveCtrl->AIMoving(Stick(90));
  Frames(300);
  EXPECT_NEAR(At().z, -5, 0.25f) << "the thumb would cover it";
}

TEST_F(Cameras, MovesAsideForBossesAtAWall) {
  // Without a range of its own, the camera goes sideways for the boss alone.
  control->minx = control->maxx = 0;
  EntityBase& boss = Make<TestMonster>(5001);
  boss.SetPosition({4.75f, 0, 0});
  Frames(60);
  EXPECT_FLOAT_EQ(At().x, 0.4f) << "all of the floor is still seen";
  boss.SetPosition({-4.75f, 0, 0});
  Frames(60);
  EXPECT_FLOAT_EQ(At().x, -0.4f);
  control->ResetCameraPosition();
  EXPECT_FLOAT_EQ(At().x, -0.4f);
  boss.SetPosition({-4.25f, 0, 0});
  control->ResetCameraPosition();
  EXPECT_FLOAT_EQ(At().x, -0.4f) << "a wing was cut off";
  // This boss needs no shift, and the reset must drop the one that is left from the wall.
  boss.SetPosition({2, 0, 0});
  control->ResetCameraPosition();
  EXPECT_FLOAT_EQ(At().x, 0) << "the next room began where the last boss had been seen";
}

TEST_F(Cameras, TheFarEndOfTheRoomStaysAtTheTopOfTheScreen) {
  auto top = [&] {  // the depth that is seen there
    Frames(60);
    return control->GetObject().Position().z + 12.8f * GameLogic::HeightScale();
  };
  GameLogic::Map().FarEdge = 9;
  hero->SetPosition({0, 0, 8});
  float usual = top();
  // The far edge at 9 stops the camera at -0.7, though the hero stands at 8.
  EXPECT_FLOAT_EQ(At().z, 9 - 9.7f);
  engine::Screen::Get().Resize(720, 1600);
  EXPECT_FLOAT_EQ(top(), usual);
  control->ResetCameraPosition();
  EXPECT_FLOAT_EQ(top(), usual);
  // Screen::Get() gives a shared screen, so its usual size is put back. A failed EXPECT does not
  // end the test, so this line is still reached.
  engine::Screen::Get().Resize(720, 1280);
}

TEST_F(Cameras, ARunOpensWithAZoomThatFitsTheScreen) {
  engine::Screen::Get().Resize(1080, 2340);
  control->ResetCameraSize();
  // For its width this screen is 1.21875 times as high as the usual one: 2340 / 1080 against 1280
  // / 720. The zoom grows by as much, so 6 becomes 7.3125 here, and 10.5 becomes 12.796875 at the
  // end.
  EXPECT_FLOAT_EQ(camera->size, 7.3125f);
  int ended = 0;
  control->PlayStartAnimate([&] { ++ended; });
  // The zoom is still under way after 10 frames and over after 25, when the callback has come
  // once.
  Frames(10);
  EXPECT_GT(camera->size, 7.4f);
  EXPECT_EQ(ended, 0);
  Frames(15);
  EXPECT_FLOAT_EQ(camera->size, 12.796875f);
  EXPECT_EQ(ended, 1);
  engine::Screen::Get().Resize(720, 960);
  // 960 / 720 is 0.75 of the usual height. Half of the missing quarter is made up for, which
  // leaves 0.875.
  EXPECT_FLOAT_EQ(camera->size, 10.5f * 0.875f) << "it makes up for half of what a low screen lacks";
  engine::Screen::Get().Resize(720, 1280);
  EXPECT_FLOAT_EQ(camera->size, 10.5f);
}

}  // namespace
