// Runs from their start to their end, and what they leave behind.
#include "battle/battle_hub.h"
#include "battle/entity_call_base.h"
#include "battle/hp_changer.h"
#include "core/game_node.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "core/run_doors.h"
#include "engine/resources.h"
#include "engine/settings.h"
#include "engine/template.h"
#include "modes/food_base.h"
#include "save/battle_in.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/local_save.h"
#include "skills/change_energy_manager.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/skills.h"
#include "tables/weapons.h"
#include "tests/modes/runs.h"
#include "ui/scroll_circle.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

namespace {

using engine::Vec3;

// Plays whole runs: Begin starts one, KillAll empties a room, GoOn leads through the door to the
// next, and Leave tears the run down. The door takes some frames to open after the last monster
// has fallen, so tests let time pass before they go on or measure. A run that was interrupted is
// imitated by copying the saved record before Leave, putting it back afterwards and calling
// BattleIn_CheckInit before the mode starts again. Other tests compare what can be read before and
// after a run, to show that nothing of it reaches the next.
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
    EXPECT_NEAR(Hero().position().z, Rooms().GetRoom(room)->playery(), 0.1f) << "the wall of a short room is that near";
    EXPECT_GT(Monsters(), 0) << room;
    EXPECT_FALSE(Rooms().IsDoorOpen()) << room;
    KillAll();
    EXPECT_EQ(LocalSave::BattleIn_GetRoomID(), room) << "it could be taken up again here";
    EXPECT_TRUE(play.Until(120, [] { return Rooms().IsDoorOpen(); })) << room;
    GoOn();
    EXPECT_EQ(State().GetLayer(), room);
  }
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 20) << "the run is over";
  // A finished run leaves no record behind, so there is nothing to take up again.
  EXPECT_EQ(LocalSave::BattleIn_GetRoomID(), 0);
  EXPECT_TRUE(State().Win());
  EXPECT_GT(State().GetGold(), 0);
  EXPECT_GT(Hero().m_EntityData->Level, 3);
  Leave();
}

// A new room gave back what its own monsters had just borrowed: a boss fought without its shots, and nobody in a Gold
// Rush shone.
TEST_F(Runs, WhatMonstersBringIsThereBehindTheDoor) {
  // A multiset, because two effects of the same name must count as two.
  auto brought = [](const EntityBase& one) {
    std::multiset<std::string> all;
    for (engine::Object* below : one.GetObject().Descendants()) {
      if (below->Active()) all.insert(below->name);
    }
    // The list of bullets can have empty places. Shots are compared by owner, as they need not
    // hang below the monster.
    for (auto& bullet : GameLogic::Release()->Bullet().All()) {
      if (bullet && bullet->GetEntity() == &one) all.insert("shot " + std::to_string(bullet->BulletID));
    }
    return all;
  };
  auto compare = [&] {
    GameLogic::Release()->Mode().EnterDoor();
    // A copy, because CreateEntityOneWorld below adds to the list that is being walked.
    const auto came = GameLogic::Release()->Entity().GetEntities();
    for (auto& one : came) {
      // A second monster of the same class, made after the door has been passed, is the measure:
      // what it has and the first lacks was lost on the way in.
      EntityBase* made = GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = one->ClassID});
      EXPECT_EQ(brought(*one), brought(*made)) << one->ClassID;
    }
    return came.size();
  };
  // All that there are come into the first room of a chapter, some at a time.
  std::vector<int> cast;
  for (auto& row : Tables().Character_Char().GetAllBeans()) {
    MapGoodType kind = GetGoodType(row.CharID);
    if (kind == MapGoodType::Soldier || kind == MapGoodType::Boss) cast.push_back(row.CharID);
  }
  // Five rows of eleven cells.
  constexpr size_t kAtOnce = 55;
  for (size_t from = 0; from < cast.size(); from += kAtOnce) {
    std::string cells;
    for (size_t i = from; i < std::min(from + kAtOnce, cast.size()); ++i) {
      // Every eleventh cell begins a new line. A cell is written one higher than the character it
      // stands for: 3001 becomes 3002.
      cells += (i % 11 ? "," : "\n") + std::to_string(cast[i] + 1);
    }
    // Any of these maps may be drawn for the first room, so all of them get the same text.
    for (const std::string& id : Tables().Stage_Level_chapter1().GetStageLevel_RoomIds(1, 1, 0)) {
      engine::Resources::Get().AddFile({"Game/Map/Tiled/eLevel/Main1/" + id, "tmx",
                                        "<map width='11' height='11'><layer><data>" + cells + "\n</data></layer></map>",
                                        "test", 1});
    }
    Begin(GameMode::eLevel);
    // The last batch may be smaller than 55.
    EXPECT_EQ(compare(), std::min(kAtOnce, cast.size() - from));
    Leave();
  }
  // The same once more in an activity. Its monsters are not chosen here, so it is enough that
  // there are some.
  State().SetActiveID(1001);
  State().Challenge_UpdateMode(1001);
  Begin();
  EXPECT_GT(compare(), 0u);
  Leave();
}

// Who had been in all chapters held the places and monsters of all of them.
TEST_F(Runs, WhatOneNeededIsFreedAfterIt) {
  Begin(GameMode::eLevel);
  GoOn();
  KillAll();
  auto& resources = engine::Resources::Get();
  // A weak pointer, so that the test does not itself keep alive what it wants to see freed.
  std::weak_ptr<engine::Template> monster = resources.Load<engine::Template>("Game/Models/3001");
  play.Frames(600);
  EXPECT_FALSE(monster.expired());
  Leave();
  // Freeing may take a while after the run, up to fifty seconds of frames here.
  EXPECT_TRUE(play.Until(3000, [&] { return monster.expired(); }));
}

TEST_F(Runs, OneThatWasInterruptedGoesOnBesideTheOpenDoor) {
  Begin(GameMode::eLevel);
  GoOn();
  Hero().SetLevel(0, 3);
  State().AddEquip(LocalSave::GetNewEquipByID(1020101, 1));  // the first piece to wear would drop soon
  State().AddEquip(LocalSave::GetNewEquipByID(30101, 3));
  State().AddEquip(LocalSave::GetNewEquipByID(30101, 4));
  KillAll();
  play.Frames(200);
  const float gold = State().GetGold();
  const int level = Hero().m_EntityData->Level;
  // A copy and not a reference: it has to survive what Leave does to the record.
  auto record = LocalSave::Player::Get().run.record;
  Leave();
  LocalSave::Player::Get().run.record = record;  // the phone had killed the game, and it starts again
  LocalSave::BattleIn_CheckInit();
  ASSERT_TRUE(LocalSave::BattleIn_GetIn());
  Begin(GameMode::eLevel);
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 1);
  EXPECT_EQ(Monsters(), 0);
  EXPECT_TRUE(Rooms().IsDoorOpen());
  // On entering a room the hero stands at playery(). Taken up again he stands at the opposite end,
  // by the door.
  EXPECT_FLOAT_EQ(Hero().position().z, -Rooms().GetRoom(1)->playery());
  EXPECT_EQ(Hero().m_EntityData->Level, level);
  EXPECT_LE(State().GetGold(), gold);
  // The scrolls, added as 3 and 4, are one entry of 7 beside the one piece to wear. The sum holds
  // whichever entry comes first.
  ASSERT_EQ(State().GetEquips().size(), 2u);
  EXPECT_EQ(State().GetEquips()[0].Count + State().GetEquips()[1].Count, 1 + 7);
  EXPECT_FALSE(LocalSave::BattleIn_GetIn()) << "it has been taken up";
  GoOn();
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 2);
  Leave();
}

// Who had been left behind by then came again.
TEST_F(Runs, TheMerchantComesOnceHoweverOftenARunIsTakenUp) {
  auto stands = [] {
    const auto& goods = Rooms().GetRoomCtrl()->GoodsParent().Children();
    return std::ranges::any_of(goods, [](auto& one) { return one->name == "Goods9004"; });
  };
  auto clear = [&] {
    GoOn();
    // Set anew before the room is cleared, so that the merchant's coming does not depend on luck.
    LocalSave::Player::Get().data.mMysticShopData = {1, 10000};  // certain
    KillAll();
    play.Frames(200);
  };
  for (bool again : {false, true}) {
    SCOPED_TRACE(again);
    Begin(GameMode::eLevel);
    clear();
    EXPECT_FALSE(stands()) << "too early";
    clear();
    EXPECT_TRUE(stands());
    // The second time the record is taken one room later, when the merchant has already been left
    // behind.
    if (again) clear();
    auto record = LocalSave::Player::Get().run.record;
    Leave();
    LocalSave::Player::Get().run.record = record;
    LocalSave::BattleIn_CheckInit();
    Begin(GameMode::eLevel);
    EXPECT_EQ(stands(), !again) << "who waits there goes on waiting";
    clear();
    // The first time rooms 1 and 2 were cleared and the run resumed in 2, so the next is 3. The
    // second time one more was cleared, which gives 4.
    EXPECT_EQ(Rooms().GetCurrentRoomID(), again ? 4 : 3);
    EXPECT_FALSE(stands());
    // Without a record the next Begin starts a new run instead of resuming this one.
    LocalSave::BattleIn_DeInit();
    Leave();
  }
}

TEST_F(Runs, WhatTheHeroShowsGoesWithIt) {
  auto burns = [] {
    auto all = Hero().GetObject().Descendants();
    return std::ranges::any_of(all, [](auto* one) { return one->Active() && one->name == "Effect/Attributes/Fury"; });
  };
  Begin(GameMode::eLevel);
  Hero().LearnSkill(1000029);  // stronger with few hit points
  EXPECT_FALSE(burns());
  // From full health this leaves four tenths, few enough for the skill to show itself.
  Hero().ChangeHPMust(nullptr, -Hero().m_EntityData->MaxHP * 6 / 10);
  EXPECT_TRUE(burns());
  GoOn();
  EXPECT_EQ(Rooms().GetCurrentRoomID(), 1);
  EXPECT_TRUE(burns()) << "it went out at the door";
  Hero().ChangeHPMust(nullptr, Hero().m_EntityData->MaxHP);
  EXPECT_FALSE(burns());
  Leave();
}

// In another form and in a run that went on "Health -2019", "Health +1999" and "+2399" flew up.
TEST_F(Runs, WhatTheHeroHasIsNoNews) {
  // The words are objects below m_HP. Those that are not active have finished flying and do not
  // count.
  auto words = [] { return GameNode::m_HP->GetAllBelow<HPChanger>(engine::Object::Which::OnlyActive).size(); };
  Begin(GameMode::eLevel);
  GoOn();
  KillAll();
  play.Frames(200);
  Hero().LearnSkill(1000003);
  // Shows that the count does notice words; otherwise the zeros below would prove nothing. The
  // frames after it let these words disappear.
  EXPECT_GT(words(), 0u) << "more hit points, and a heal";
  play.Frames(200);
  auto record = LocalSave::Player::Get().run.record;
  ChangeEnergyManager& energy = ChangeEnergyManager::Get();
  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  EXPECT_EQ(words(), 0u);
  energy.LeaveBattle();
  EXPECT_EQ(words(), 0u);
  Leave();
  LocalSave::Player::Get().run.record = record;
  LocalSave::BattleIn_CheckInit();
  State().SetMode(GameMode::eLevel, BattleSource::eWorld);
  // The mode is started directly and no frame runs before the words are counted, so one that
  // appeared at the start could not have gone again.
  ASSERT_TRUE(GameLogic::Release()->Mode().Init());
  EXPECT_TRUE(Hero().HasLearned(1000003));
  EXPECT_EQ(words(), 0u);
  Leave();
}

// They were told that no door ever opens, and stayed behind.
TEST_F(Runs, PetsRunAfterTheHeroOnceTheDoorIsOpen) {
  Begin(GameMode::eLevel);
  GoOn();
  Hero().AddSkillBaby(1060201, {.pet = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(1060201, 1))});
  ASSERT_EQ(Hero().m_EntityData->mBabies.size(), 1u);
  KillAll();
  ASSERT_TRUE(play.Until(120, [] { return Rooms().IsDoorOpen(); }));
  auto apart = [] { return (Hero().m_EntityData->mBabies[0]->position() - Hero().position()).Length(); };
  Hero().SetPosition({0, 0, 5});
  // Without a real distance at first, being near later would not show that the pet has run.
  ASSERT_GT(apart(), 8);
  EXPECT_TRUE(play.Until(240, [&] { return apart() < 4; })) << apart();
  Leave();
}

TEST_F(Runs, ShotsStayInTheirRoom) {
  Begin(GameMode::eLevel);
  GoOn();
  KillAll();
  ASSERT_TRUE(play.Until(120, [] { return Rooms().IsDoorOpen(); }));
  BulletManager& shots = GameLogic::Release()->Bullet();
  // The room is empty and this shot has no owner, so it is the one that Flying counts.
  GameLogic::CreateBullet(nullptr, 5065, {}, 0);  // burns for a while
  EXPECT_EQ(shots.Flying(), 1u);
  GoOn();
  EXPECT_EQ(shots.Flying(), 0u);
  Leave();
}

TEST_F(Runs, AStoneTremblesWhenItIsHit) {
  Begin(GameMode::eLevel);
  GoOn();
  KillAll();
  engine::Object* stone = GameLogic::Release()->MapCreatorCtrl().CreateGood(1001, 5, 8);
  ASSERT_TRUE(stone);
  // The picture inside the stone trembles, while the stone keeps its own position.
  engine::Object& picture = *stone->Find("child/good");
  const float rest = picture.LocalPosition().x;
  play.Frames(5);
  EXPECT_EQ(picture.LocalPosition().x, rest);
  engine::Vec3 at = stone->Position();
  // The shot starts two units in front of the stone and flies straight towards it.
  GameLogic::CreateBullet(&Hero(), 1005, {at.x, 0.5f, at.z - 2}, 0);
  EXPECT_TRUE(play.Until(60, [&] { return picture.LocalPosition().x != rest; }));
  play.Frames(30);
  // Compared exactly: the trembling has to put back the old place, not merely come close to it.
  EXPECT_EQ(picture.LocalPosition().x, rest);
  Leave();
}

// What a run reads of those before it. Every line here was once a fault.
std::string Inherited() {
  // Everything goes into one string, so a single comparison covers it, and a failure shows both
  // texts with the value that differs.
  const battle::ChallengeRules& rules = State().Rules();
  return Vyx::Util::Utils::FormatString(
      "mode {0} source {1} activity {2} challenge {3} wanted {4} {5} layer {6} gold {7} equips {8} heals {9} hides "
      "{10} "
      "revives {11} hits {12} boss {13} record {14} rooms {15} paused {16} in {17}",
      State().GetMode(), int(State().GetSource()), State().ActiveID(), State().GetChallenge() != nullptr,
      GameLogic::Challenge(), engine::Settings::Get().GetInt("challenge"), State().GetLayer(), State().GetGold(),
      State().GetEquips().size(), rules.RecoverHP, rules.MonsterHide, State().GetRebornCount(),
      State().GetHittedCount(), State().GetBossHPPercent(), LocalSave::BattleIn_GetRoomID(), State().HasRooms(),
      GameLogic::Paused(), LocalSave::BattleIn_GetIn());
}

TEST_F(Runs, NothingOfARunReachesTheNext) {
  Begin(GameMode::eLevel);
  std::string first = Inherited();
  Leave();
  // `first` is what a fresh chapter shows while it runs, `between` what remains after it was left.
  // Later runs are measured against these two.
  std::string between = Inherited();
  struct {
    const char* name;
    int activity;
    bool wanted;
  } cases[] = {{"chapter", 0, false},   {"wanted", 0, true},      {"gold", 1001, false},  {"chests", 1101, false},
               {"clear", 2101, false},  {"survive", 2102, false}, {"kills", 2103, false}, {"no hits", 2104, false},
               {"bomber", 3001, false}, {"dodge", 3002, false}};
  for (auto& run : cases) {
    // For "only looked at" the mode is chosen but no run begins, so the choice itself must not
    // leak into the next chapter either.
    for (const char* end : {"won", "died", "left", "only looked at"}) {
      if (run.activity > 0) {
        State().SetActiveID(run.activity);
        State().Challenge_UpdateMode(run.activity);
      }
      if (run.wanted) {
        // The wish for a challenge is held in two places, and both are set here.
        BattleHub::Get().challenge = true;
        engine::Settings::Get().SetInt("challenge", 1);
      }
      if (std::string(end) != "only looked at") {
        Begin();
        // Leaves traces on purpose: layer, gold and hits are among the values that Inherited
        // prints.
        State().SetLayer(7);
        State().AddGold(50);
        State().AddHittedCount(1);
        if (std::string(end) == "died") {
          // With no revival left, the hit ends the run.
          State().SetRebornCount(0);
          Hero().m_EntityData->mDeadRecover = 0;
          GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
          play.Frames(150);
        }
        // The other ends remove the record by hand. A death has to do so itself, or the comparison
        // below would show its room.
        if (std::string(end) != "died") LocalSave::BattleIn_DeInit();
        Leave();
        EXPECT_EQ(Inherited(), between) << run.name << " " << end;
        play.TakeFaults();  // maps of the other modes are still to be drawn
      }
      State().SetMode(GameMode::eLevel, BattleSource::eWorld);
      // A challenge that was wanted but not played is still wanted here, so this run would differ
      // from `first` with good reason.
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
  // The hero neither attacks nor falls, so the monsters stay and the fight lasts as long as the
  // test needs it. The rule is set before the challenge is handed over, since `peace` is empty
  // after the move.
  peace->rules.AttackEnable = false;
  State().SetChallenge(std::move(peace));
  Hero().m_EntityData->Modify_Invincible(true);
  auto lying = [] { return GameLogic::Release()->Mode().goodsParent->GetAllBelow<FoodBase>().size(); };
  Vec3 far{0, 0, Hero().position().z + 6};
  std::vector<BattleDropData> list{{.type = FoodType::eExp, .childtype = FoodOneType::eExp02},
                                   {.type = FoodType::eGold, .childtype = FoodOneType::eGold02, .amount = 40},
                                   {.type = FoodType::eHP, .childtype = FoodOneType::eHP0020}};
  GameLogic::Release()->Mode().CreateGoods(far, list, 1);
  // One every third frame gives 1, 4 and 7 for the three pieces.
  play.Frames(7);
  EXPECT_EQ(lying(), 3u) << "one every third frame";
  play.Frames(200);
  EXPECT_EQ(lying(), 3u) << "nobody takes it while there is a fight";
  float exp = Hero().m_EntityData->Exp, gold = State().GetGold();
  GameLogic::Release()->Entity().MonstersClear();
  // With the monsters gone, this check is what opens the door and sets the pieces moving.
  Rooms().CheckOpenDoor();
  play.Frames(150);
  // A new level may use up the experience, so the level is added. Going from level 1 with 0 to
  // level 2 with 0 gives 2 > 1, while no gain at all gives 1 > 1 and fails.
  EXPECT_GT(Hero().m_EntityData->Exp + float(Hero().m_EntityData->Level), exp + 1);
  // One less than the 40 that lay there leaves room for rounding.
  EXPECT_GT(State().GetGold(), gold + 39);
  EXPECT_EQ(lying(), 1u) << "a heart waits for who walks to it";
  Hero().SetPosition(GameLogic::Release()->Mode().goodsParent->GetAllBelow<FoodBase>()[0]->GetObject().Position());
  play.Frames(90);
  EXPECT_EQ(lying(), 0u);
  Leave();
}

// It was lost with the room that it lay in.
TEST_F(Runs, WhoGoesThroughTheDoorHasWhatStillFlies) {
  Begin(GameMode::eLevel);
  float gold = State().GetGold();
  std::vector<BattleDropData> list(3, {.type = FoodType::eGold, .childtype = FoodOneType::eGold02, .amount = 40});
  GameLogic::Release()->Mode().CreateGoods({0, 0, 2}, list, 1);
  play.Frames(2);  // one flies, two have not come out
  EXPECT_EQ(State().GetGold(), gold);
  // No frame runs between this question and the next line, so the three pieces of 40 are credited
  // within the call itself, whether they have come out or not.
  EXPECT_TRUE(Rooms().IsBattleLoad());
  EXPECT_GE(State().GetGold(), gold + 120);
  Leave();
}

// Whatever a run has taught its hero, with all that it leaves on purpose: weapons, helpers, meteors.
TEST_F(Runs, SkillsEndWithTheRun) {
  auto numbers = [] {
    std::map<std::string, int64_t> all{{"weapon", Hero().m_Weapon->m_Data->WeaponID},
                                       {"health", Hero().m_EntityData->CurrentHP},
                                       {"attack", Hero().m_EntityData->GetAttack(0)},
                                       {"debuffs", int64_t(Hero().GetDebuffList().size())},
                                       {"skills", int64_t(Hero().GetSkillList().size())}};
    for (auto& entry : EntityAttributeBase::Entries()) {
      auto value = entry.read(Hero().m_EntityData->attribute);
      // Amount and percentage are kept apart, so that a change in one cannot hide behind the
      // other.
      all[std::string(entry.name)] = value.value;
      all[std::string(entry.name) + "%"] = value.percent;
    }
    return all;
  };
  Begin(GameMode::eLevel);
  auto before = numbers();
  for (auto& row : Tables().Skill_slotin().GetAllBeans()) Hero().AddSkill(row.SkillID);
  play.Frames(300);
  // Makes sure that the skills have changed something, without which the equality at the end would
  // say nothing.
  EXPECT_NE(numbers(), before);
  // Dropped before leaving, so that the next Begin makes a new hero and does not resume the one
  // with all the skills.
  LocalSave::BattleIn_DeInit();
  Leave();
  Begin(GameMode::eLevel);
  EXPECT_EQ(numbers(), before);
  Leave();
}

TEST_F(Runs, NumbersPassTheSignOverTheGate) {
  Begin(GameMode::eLevel);
  GoOn();
  KillAll();
  play.Frames(60);
  const float edge = GameLogic::Map().FarEdge;
  // Just left and right of the sign, which hangs at x = 0.
  for (float x : {-0.3f, 0.3f}) {
    GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = 3001, .x = x, .y = edge - 0.6f});
    play.Frames(20);
    // The newest entity is the last in the list.
    EntityBase& soldier = *GameLogic::Release()->Entity().GetEntities().back();
    GameLogic::CreateHPChanger(nullptr, soldier, {.real_hit = -365});
    // The frames after KillAll have let older numbers go, so the first one found belongs to this
    // hit. If there were none, at() would throw.
    auto* number = GameNode::m_HP->GetAllBelow<HPChanger>(engine::Object::Which::OnlyActive).at(0);
    play.Frames(16);
    const Vec3 sign = Vyx::Util::Utils::World2Screen({0, 0, edge + 2}), at = number->GetObject().Position();
    // Either beside the sign or well below it. A number 60 wide must have its centre more than 40
    // + 30 = 70 from the sign.
    EXPECT_TRUE(std::abs(at.x - sign.x) > 40 + number->Text->PreferredWidth() / 2 || at.y < sign.y - 40)
        << at.x - sign.x << " " << at.y - sign.y;
    KillAll();
    play.Frames(60);
  }
  Leave();
}

// On low screens whole bosses stood behind their own bar.
TEST_F(Runs, ABossAtTheFarEndAndTheHeroAtTheNearOneAreSeenOnEveryScreen) {
  constexpr float kBar = 84;
  Begin(GameMode::eLevel);
  GoOn();
  KillAll();
  const float edge = GameLogic::Map().FarEdge;
  ASSERT_LT(edge, 10) << "fifteen rows";
  GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = 5004, .y = edge - 2.5f});
  play.Frames(5);
  EntityBase& boss = *GameLogic::Release()->Entity().GetEntities().back();
  for (int height : {960, 1152, 1280, 1560, 1680}) {
    engine::Screen::Get().Resize(720, height);
    for (int i = 0; i < 90; ++i) {
      // Both are put back every frame, so that neither wanders off while the view settles for this
      // height.
      Hero().SetPosition({0, 0, 1 - edge});
      boss.SetPosition({0, 0, edge - 2.5f});
      play.Frames(1);
    }
    const float high = boss.m_Body->HPMask->LocalPosition().y * 23 * GameLogic::FigureScale();
    // The position is at the feet, so the height of the figure is added. On a screen of 960 the
    // top of the boss has to stay below 960 - 84 = 876.
    EXPECT_LT(Vyx::Util::Utils::World2Screen(boss.position()).y + high, float(height) - kBar) << height;
    EXPECT_GT(Vyx::Util::Utils::World2Screen(Hero().position()).y, 30) << height;
  }
  // The screen is shared by the whole process, so later tests need its usual size back.
  engine::Screen::Get().Resize(720, 1280);
  KillAll();
  Leave();
}

TEST_F(Runs, CandlesBendWhenSomebodyRunsPast) {
  Begin(GameMode::eLevel);
  GoOn();
  KillAll();
  auto candles = engine::Resources::Get().Load<engine::Template>("Place/Candles");
  ASSERT_TRUE(candles);
  engine::Object& made = candles->Instantiate(GameNode::m_Room);
  made.SetPosition(Hero().position() + engine::Vec3{2, 0, 1});
  play.Frames(60);
  engine::Object& flame = *made.Find("Flames/A");
  // An angle may come as 350 where -10 is meant. The remainder brings both to a bend of 10.
  auto bent = [&] { return std::fabs(std::remainder(flame.LocalEuler().z, 360.f)); };
  EXPECT_LT(bent(), 6);
  JoyData stick;
  stick.name = "MoveJoy", stick.length = 60, stick.action = "Run";
  stick.UpdateDirectionByAngle(90);
  float most = 0;
  for (int frame = 0; frame < 60; ++frame) {
    // A held stick has to be reported in every frame.
    ScrollCircle::On_JoyTouching(stick);
    play.Frames(1);
    // The flame swings, so the greatest bend on the way is kept. At the last frame it may already
    // be upright again.
    most = std::max(most, bent());
  }
  EXPECT_GT(most, 15);
  // The stick has to be let go before calm is expected, or the hero would be told to run on.
  ScrollCircle::On_JoyTouchEnd(stick);
  play.Frames(120);
  EXPECT_LT(bent(), 6) << "calm again";
  Leave();
}

}  // namespace
