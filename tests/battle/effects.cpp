// How long effects stay, and where beams run.
#include "battle/element_data.h"
#include "battle/line_ctrl.h"
#include "battle/special_effect_element.h"
#include "battle/timed_effects.h"
#include "engine/graphics/particle_system.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "tables/general.h"
#include "tests/battle/fight.h"

using engine::Object;
using engine::Vec3;

namespace {

// Checks how long timed effects stay active, where beams put their ends and when the parts of an
// effect play. The fixture registers small XML templates; the tests fetch them through
// GameLogic::EffectGet, step time with Frames and read the objects' state. Expected times are
// counted at 60 frames a second. The last test stands apart: it runs an engine of its own on the
// packed content and checks that the named effect paths load.
struct Effects : Fight {
  Effects() {
    auto line = [](const char* path, const std::string& inside) {
      AddTemplate(path, "<object name='x'>" + inside + "</object>");
    };
    line("Effect/Fire", "<FireLineCtrl/><object name='child'><LineRenderer/></object><object name='FrostBeamImpact'/>");
    line("Effect/Lightning", "<LightingLineCtrl/><object name='child'><LineRenderer/></object><object name='break'/>");
    line("Effect/Life",
         "<LifeLineCtrl/><object name='LifeBeamStart'/><object name='LifeBeamEnd'/>"
         "<object name='Life Beam'><LineRenderer/></object>");
    line("Effect/Timed", "<AutoDespawn DespawnTime='0.5'/>");
  }
  static engine::LineRenderer& Line(Object& effect) { return *effect.GetBelow<engine::LineRenderer>(); }
  static bool Runs(Object& effect, Vec3 from, Vec3 to) {
    return (Line(effect).points[0] - from).Length() < 1e-4f && (Line(effect).points[1] - to).Length() < 1e-4f;
  }
};

TEST_F(Effects, AUsedEffectStaysItsFullTimeAgain) {
  for (int use = 0; use < 2; ++use) {
    Object* effect = GameLogic::EffectGet("Effect/Timed");
    // Of the 0.5 seconds, 30 frames, 20 pass here and 12 after the pause. In the second round the
    // effect must still be active after these 20, which fails if the time of the first use is
    // carried over.
    Frames(20);
    engine::Clock::Get().SetTimeScale(0);
    Frames(60);
    engine::Clock::Get().SetTimeScale(1);
    EXPECT_TRUE(effect->Active()) << "it waits while the game is paused";
    Frames(12);
    EXPECT_FALSE(effect->Active());
    // One idle object after the second round too means that the first was taken again; a new one
    // would make it two.
    EXPECT_EQ(GameLogic::Release()->Effect().Idle("Effect/Timed"), 1u);
  }
}

TEST_F(Effects, SomeEndForGood) {
  Object &gone = Object::Make("gone"), &wave = Object::Make("wave"), &blast = Object::Make("blast");
  gone.Add<AutoDestroy>().SetDestroyTime(0.2f);
  // Refs turn false once their object is destroyed, so they can be asked when plain references may
  // no longer be used.
  engine::Ref<Object> goes = &gone, waves = &wave;
  auto& ring = wave.Add<WaveControl>();
  ring.Plane = &Object::Make("Plane", &wave);
  auto& sphere = blast.Add<engine::SphereCollider>();
  blast.Add<AutoDisable>();
  // 13 frames are about 0.217 seconds, just past the 0.2 of AutoDestroy.
  Frames(13);
  EXPECT_FALSE(goes);
  EXPECT_TRUE(sphere.Enabled());
  Frames(50);
  EXPECT_FALSE(sphere.Enabled());
  // 13 and 50 frames make 63; growth of 5 a second gives 5.25. The tolerance of 0.1 leaves room
  // for one frame, about 0.083.
  EXPECT_NEAR(ring.Plane->LocalScale().x, 5 * 63 / 60.f, 0.1f);
  Frames(60);
  EXPECT_FALSE(waves);
  blast.SetActive(false);
  blast.SetActive(true);
  EXPECT_TRUE(sphere.Enabled());
}

TEST_F(Effects, BeamsRunFromEndToEnd) {
  EntityBase &one = Make<TestMonster>(3001), &other = Make<TestMonster>(3001);
  one.SetPosition({1, 0, 0});
  other.SetPosition({1, 0, 6});

  Object& fire = *GameLogic::EffectGet("Effect/Fire");
  // This beam is moved by its caller, here once a frame. Ends 6 units apart at three units a
  // picture give the scale 2, and 30 frames, half a second, shift the picture by 4.
  for (int i = 0; i < 30; ++i) {
    Frames(1);
    fire.Get<FireLineCtrl>()->UpdateLine(one.position(), other.position());
  }
  const engine::Material& look = *Line(fire).SharedMaterial();
  EXPECT_FLOAT_EQ(look.textureScale.x, 2) << "one picture covers three units";
  EXPECT_NEAR(look.textureOffset.x, -4, 1e-3f);
  EXPECT_EQ(fire.Find("FrostBeamImpact")->Position(), other.position());

  Object& lightning = *GameLogic::EffectGet("Effect/Lightning");
  Object& cloud = Object::Make("cloud");
  // Init is called once; after that the beam follows its target by itself, as the move to z 5
  // shows one frame later.
  lightning.Get<LightingLineCtrl>()->Init(cloud, other);
  EXPECT_TRUE(Runs(lightning, {}, other.position()));
  other.SetPosition({1, 0, 5});
  Frames(1);
  EXPECT_TRUE(Runs(lightning, {}, other.position()));
  EXPECT_EQ(lightning.Find("break")->Position(), other.position());

  Object& life = *GameLogic::EffectGet("Effect/Life");
  int told = 0;
  life.Get<LifeLineCtrl>()->mCacheEvent = [&] { ++told; };
  life.Get<LifeLineCtrl>()->UpdateEntity(one, other);
  Frames(1);
  EXPECT_TRUE(Runs(life, one.position(), other.position()));
  EXPECT_NEAR((life.Forward() - Vec3{0, 0, 1}).Length(), 0, 1e-4f);
  one.ChangeHP(nullptr, -9999);
  Frames(3);
  EXPECT_EQ(told, 1);
  EXPECT_FALSE(life.Active()) << "the dead give no life";
  EXPECT_TRUE(lightning.Active());
}

TEST_F(Effects, LightningJumpsToAllAroundATarget) {
  AddTemplate("Effect/Attributes/ThunderLine", "<object name='x'><ThunderLineCtrl/><object name='line'/></object>");
  EntityBase &hero = MakeHero(), &target = Make<TestMonster>(3001), &near = Make<TestMonster>(3001);
  target.SetPosition({1, 0, 0});
  near.SetPosition({1, 0, 4});
  Make<TestMonster>(3001).SetPosition({1, 0, 9});
  hero.AddThunder2Round(target, 7, 0.5f);
  auto* arc = engine::Scene::Get().FindComponent<ThunderLineCtrl>();
  ASSERT_TRUE(arc);
  EXPECT_EQ(arc->GetObject().Position(), target.position());
  // The line is stretched along y to the distance between the two monsters, 4 and later 2, and
  // lies halfway: between z 0 and z 2 that is z 1.
  EXPECT_FLOAT_EQ(arc->line->LocalScale().y, 4);
  near.SetPosition({1, 0, 2});
  Frames(1);
  EXPECT_FLOAT_EQ(arc->line->LocalScale().y, 2);
  EXPECT_NEAR((arc->line->Position() - Vec3{1, 0, 1}).Length(), 0, 1e-4f);
}

TEST_F(Effects, PartsOfAnEffectHaveTheirTime) {
  using Style = SpecialEffectElement::ElementPlayStyle;
  // Records the time handed to the part; -1 means that no call came, as local times start at 0.
  struct Part : SpecialEffectElement {
    float local = -1;
    void SetCurrPlayTimeImpl(float time) override { local = time; }
  };
  auto& part = Object::Make("part").Add<Part>();
  part.startTime = 1;
  struct {
    Style style;
    float length, at;
    bool inside;
    float local;
  } cases[] = {{Style::Once, 2, 0.99f, false, -1},   {Style::Once, 2, 1, true, 0},       {Style::Once, 2, 3, true, 2},
               {Style::Once, 2, 3.01f, false, -1},   {Style::Loop, 2, 5.5f, true, 0.5f}, {Style::Loop, 0, 5, false, -1},
               {Style::Unreset, 2, 5.5f, true, 4.5f}};
  // With the start at 1, Once holds from 1 to 3, both ends included. Loop at 5.5 gives 4.5 modulo
  // 2, so 0.5, and with length 0 it is outside. Unreset runs on past its length, to 4.5.
  for (auto& one : cases) {
    part.playStyle = one.style;
    part.playTime = one.length;
    part.local = -1;
    part.UpdateState(one.at);
    part.UpdatePlayingState(one.at);
    EXPECT_EQ(part.IsEnable(), one.inside) << one.at;
    EXPECT_FLOAT_EQ(part.local, one.local) << one.at;
    part.Stop();
  }
}

// What the tables and the rules name stands in content/.
TEST(EffectContent, EveryNamedEffectExists) {
  engine::Engine engine({.content = PACKED_CONTENT, .files = {}});
  AddActorClasses(engine::Classes::Get());
  AddBattleClasses(engine::Classes::Get());
  auto packed = TableTool::PackTables("content/tables", "content/text");
  TableTool::LocalModelManager tables{TableTool::TableFiles::InMemory(packed.files)};
  std::vector<std::string> paths = {"Effect/Battle/Shield", "Effect/Battle/eff_die", "Effect/Battle/effect_strengh",
                                    "Effect/AbsorbExp", "Effect/Attributes/LifeLine"};
  for (auto& row : tables.Fx_fx().GetAllBeans()) paths.push_back(row.Path);
  // Walks the enum by number up to and including eThunderFire; an element placed after it would
  // not be checked.
  for (int element = 0; element <= int(EElementType::eThunderFire); ++element) {
    for (auto path : {ElementData(EElementType(element)).HeadPath, ElementData(EElementType(element)).TrailPath}) {
      if (!path.empty()) paths.emplace_back(path);
    }
  }
  // Guards against tables that come back empty, when the loop below would pass with hardly a path
  // to load.
  EXPECT_GT(paths.size(), 30u);
  for (const std::string& path : paths) {
    EXPECT_TRUE(engine::Resources::Get().Load<engine::Template>(path)) << path;
  }
}

}  // namespace
