// Entities made from rows, in a scene without graphics; draws of the rules are scripted.
#pragma once

#include <deque>

#include "actors/classes.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/classes.h"
#include "battle/doors.h"
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/error_reports.h"
#include "engine/clock.h"
#include "engine/collider.h"
#include "engine/engine.h"
#include "engine/layers.h"
#include "engine/random.h"
#include "engine/resources.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "save/local_save.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/weapons.h"

// Gives the battle tests a running engine without graphics, tables from CSV text and scripted
// random draws. Building a Fight sets up the engine and the shared services, then registers
// component classes and templates and makes the ReleaseManager. Tests create entities with Make or
// MakeHero, which set them up by id, and move time with Frames. TestHero and TestMonster enter
// themselves in the entity manager during Init, so that manager must exist before the first of
// them. A report that nobody took fails the test at its end.
struct TestHero : EntityBase {
  void OnInitBefore() override { GameLogic::Release()->Entity().SetSelf(*this); }
};
struct TestMonster : EntityCallBase {
  void OnInit() override { GameLogic::Release()->Entity().Add(*this); }
  int64_t GetBossHP() const override { return m_EntityData->MaxHP; }
};

struct Fight : testing::Test {
  static constexpr char kBody[] =
      "<object name='x'><BodyMask/>"
      "<object name='Scaled'><object name='EffectMask'/><object name='HeadMask'/><object "
      "name='BulletHitMask'/></object>"
      "<object name='Bar'><object name='HPMask'/></object><object name='RotateMask'><object "
      "name='Body'/></object></object>";
  // Members are built in this order and destroyed in reverse, so the engine comes first and
  // outlives the others. The tables read the member more, which must therefore stand before them.
  engine::Engine engine;
  core::CaughtReports reports;
  using Tables = std::map<std::string, std::string>;  // CSV
  Tables more;                                        // in place of these:
  // Tests count on these numbers: 3001 has 500 health and BackRatio 0.5, weapon 1 has BackRatio 2,
  // and room 1 adds 50 percent to health. Every character row names the model Body, which the
  // constructor registers.
  TableTool::LocalModelManager tables{TableTool::TablesFromCsv(With(
      more,
      {{"Character_Char",
        "CharID,TypeID,ModelID,BodyScale,HP,Speed,Attackrangetype,BodyAttack,BackRatio,Cache\n"
        "1001,1,Body,1,1000,300,1,0,1,1\n3001,11,Body,1,500,200,1,40,0.5,1\n3002,11,Body,1,500,200,2,40,1,1\n"
        "5001,21,Body,1,5000,0,1,90,1,0\n2001,31,Body,1,100,200,1,10,1,0\n"
        "{1801..1804},32,Body,1,100,200,1,10,1,0\n{3003..3122},11,Body,1,100,200,1,40,1,1\n"
        "{5002..5040},21,Body,1,500,200,1,90,1,0\n{8001..8005},33,Body,1,500,0,1,90,1,0\n"},
       {"Soldier_soldier",
        "CharID,Exp,DropRadius,HPDrop1,BodyHitSoundID\n3001,12,3,10,7\n{3002..3122},0,0,0,7\n{5001..5040},0,0,0,7\n"},
       {"Fx_fx",
        "FxID,Path,Node\n1200001,Effect/Heal,2\n3000012,Effect/Heal,2\n3100008,Effect/Call,4\n3100010,Effect/Heal,2\n"
        "3100012,Effect/Reborn,8\n{3100020..3100022},Effect/Heal,2\n1300001,Effect/Heal,2\n3300001,Effect/Heal,2\n"},
       {"Weapon_weapon",
        "WeaponID,SpecialAttribute,BackRatio,DebuffID\n1,0,2,0\n2,0,1,7\n{1001..1020},0,1,0\n3001,0,1,0\n"},
       {"Buff_alone", "BuffID,Attribute\n7,Att_Fire\n"},
       {"Curve_curve",
        "ID,Values\n100002,\"0,0,4,4|0.5,1,0,0|1,0,-4,-4\"\n100003,\"0,1,0,0|1,0,0,0\"\n100013,\"0,0,0,0|1,60,0,"
        "0\"\n100014,\"0,1,0,0|1,1,0,0\"\n100015,\"0,1,0,0|1,1,0,0\"\n"
        "100016,\"0,0,0,0|1,60,0,0\"\n100017,\"0,0,0,0|1,60,0,0\"\n100018,\"0,0.2,0,0|1,1,0,0\"\n"},
       {"Skill_skill", "SkillID,SkillIcon\n1,1\n2,2\n3,3\n4,4\n"},
       {"Skill_slotin", "SkillID,Weight,UnlockStage\n1,10,1\n2,20,1\n3,30,1\n4,40,2\n1000033,50,1\n"},
       {"Skill_slotfirst", "SkillID\n1\n3\n9\n"},
       {"Skill_super", "SkillID,Name\n1004,Tide\n"},
       {"Goods_food", "GoodID,GetSound\n3001,0\n"},
       {"Config_config", "ID,Value\n20,50\n30,0.7\n40,0.5\n41,0.8\n"},
       {"Stage_Level_stagechapter", "ID,IntegralRate\n101,2\n"},
       {"Stage_Level_chapter1", "RoomID,Attributes\n1,HPMax% + 50\n"},
       {"Sound_sound", "ID,Path\n4100001,x\n5000004,x\n5000006,x\n5000010,x\n7,x\n"},
       {"Exp_exp", "LevelID,Exp\n1,10\n2,20\n3,30\n"}}))};
  FileUtils utils;
  LanguageManager languages;  // without texts: their ids are shown
  LocalSave::Player player;
  engine::Layers& layers = SetLayers();
  BattleHub hub;

  // What the rules draw; when a list is empty, a draw that lets hits land and nothing special happen.
  std::deque<float> floats;
  std::deque<int64_t> ints;

  explicit Fight(const std::string& content = {}, Tables more = {})
      : engine({.content = content, .files = {}}), more(std::move(more)) {
    AddActorClasses(engine::Classes::Get());
    AddBattleClasses(engine::Classes::Get());
    AddTemplate("Game/Models/Body", kBody);
    AddTemplate("Effect/Heal", "<object name='x'/>");
    AddTemplate("Effect/Call", "<object name='x'/>");
    AddTemplate("Effect/Reborn", "<object name='x'/>");
    AddTemplate("Effect/Battle/eff_die", "<object name='x'/>");
    AddTemplate("Effect/Battle/BossLight", "<object name='x'/>");
    // Takes the next scripted value, or the usual one when the list is empty. Both returns must
    // have the same type, so the usual value has to be a float for floats and an int64_t for ints.
    auto take = [](auto& list, auto usual) {
      if (list.empty()) return usual;
      auto value = list.front();
      list.pop_front();
      return value;
    };
    // Unscripted floats come out just under the upper bound, 99 for a bound of 100, and unscripted
    // integers at the lower bound. Scripted values are passed on without a look at the range.
    engine::Random::Get().scriptedFloat = [this, take](float, float max) { return take(floats, max * 0.99f); };
    engine::Random::Get().scriptedLong = [this, take](int64_t min, int64_t) { return take(ints, min); };
    engine::Object::Make("ReleaseManager").Add<ReleaseManager>();
    SoundManager::Get().SetSound(false);
  }
  // A test that expects a report has to take it itself, since what is still in the list here
  // counts as a failure.
  ~Fight() override {
    for (auto& one : reports.Take()) ADD_FAILURE() << "reported: " << one.title << ": " << one.message;
  }

  // insert leaves keys that are already there, so a table given by the test replaces the usual one
  // whole; rows are not merged.
  static Tables With(Tables more, const Tables& usual) { return more.insert(usual.begin(), usual.end()), more; }
  static void AddTemplate(const std::string& path, const std::string& xml) {
    engine::Resources::Get().AddFile({path, "object", xml, "fight.xml", 1});
  }
  static engine::Layers& SetLayers() {
    engine::Layers::Get().Set({{"Default", "Player", "Map", "Stone", "Waters", "MapOutWall", "Hide", "UI", "Fly"},
                               {{"Map", "Player"}, {"Player", "Player"}, {"Player", "Fly"}}});
    return engine::Layers::Get();
  }
  // The collider and HitEdit are added before Init, which sets the entity up from the row of this
  // id. Hold the result in a Ref or Keep if it may go away during the test.
  template <class T>
  T& Make(int id) {
    engine::Object& object = engine::Object::Make("entity");
    object.Add<engine::CapsuleCollider>();
    object.Add<HitEdit>();
    T& entity = object.Add<T>();
    entity.Init(id);
    return entity;
  }
  // The modifiers go into the shared SelfAttribute before the hero is made. His health comes from
  // them and not from his row: with HPMax + 100 he starts at 100, though row 1001 says 1000.
  EntityBase& MakeHero(std::initializer_list<const char*> modifiers = {"HPMax + 1000", "Attack + 100"}) {
    for (const char* modifier : modifiers) GameLogic::SelfAttribute().attribute.Excute(modifier);
    return Make<TestHero>(1001);
  }
  static void Change(EntityBase& entity, std::initializer_list<const char*> modifiers) {
    for (const char* modifier : modifiers) entity.m_EntityData->ExcuteAttributes(modifier);
  }
  // The weapon id needs a row in Weapon_weapon. The type is written battle::Bullet because Bullet
  // alone means this method here.
  HitBulletStruct Bullet(int weapon, EntityBase* by = nullptr) {
    auto& bullet = engine::Object::Make("bullet").Add<battle::Bullet>();
    bullet.m_Entity = by;
    bullet.m_Data = tables.Weapon_weapon().GetBeanById(weapon);
    return {bullet.m_Data, &bullet};
  }
  void Frames(int count) {
    while (count-- > 0) engine.Frame();
  }
};
