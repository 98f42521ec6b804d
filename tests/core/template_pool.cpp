// Objects that are used again, and the scene's well-known ones.
#include "core/template_pool.h"

#include "core/game_node.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/resources.h"
#include "engine/scene.h"

namespace {

using engine::Object;

// Gives each test an engine of its own and one loadable object, Effect/Fire, for its pools to
// copy.
struct TemplatePools : testing::Test {
  engine::Engine engine{{}};
  TemplatePools() { engine::Resources::Get().AddFile({"Effect/Fire", "object", "<object name='x'/>", "pool.xml", 1}); }

  // So many seconds of the game, a second a frame.
  void Pass(int seconds) {
    // At sixty times the speed a frame of 1/60 s carries a whole second. The scale is set back so
    // that later frames have their usual length.
    engine::Clock::Get().SetTimeScale(60);
    while (seconds-- > 0) engine.Frame();
    engine::Clock::Get().SetTimeScale(1);
  }
  static void Fill(TemplatePool& pool, int count) {
    std::vector<Object*> taken;
    // Takes all of them before giving any back; otherwise the same object would go round and the
    // pool would never hold more than one.
    for (int i = 0; i < count; ++i) taken.push_back(pool.Get("Effect/Fire"));
    for (Object* object : taken) pool.Cache(object);
  }
};

TEST_F(TemplatePools, ObjectsComeBackToTheirPath) {
  TemplatePool pool({.parking = GameNode::m_PoolParent, .limit = 2});
  EXPECT_EQ(pool.Get("Effect/None"), nullptr);
  Object* fire = pool.Get("Effect/Fire");
  ASSERT_TRUE(fire);
  // Handed out far to the side, where it stays until the caller places it.
  EXPECT_EQ(fire->Position().x, 10000.f);
  engine::Lease<Object> lease = fire;
  pool.Cache(fire);
  pool.Cache(fire);
  EXPECT_EQ(pool.Idle("Effect/Fire"), 1u) << "given back twice";
  // The object still exists, but whoever leased it must lose it once it is back in the pool, as it
  // may soon serve someone else.
  EXPECT_FALSE(lease.get());
  EXPECT_FALSE(fire->Active());
  EXPECT_EQ(fire->Parent(), GameNode::m_PoolParent.get());

  Fill(pool, 3);
  // Three came back, but the limit keeps two.
  EXPECT_EQ(pool.Idle("Effect/Fire"), 2u);
  // This object was given back first and is one of the two kept. Destroying it without telling the
  // pool means that Get must pass over it and hand out the other, which leaves none.
  Destroy(fire);
  engine.Frame();
  Object* other = pool.Get("Effect/Fire");
  ASSERT_TRUE(other);
  EXPECT_EQ(other->name, "Effect/Fire");
  EXPECT_EQ(pool.Idle("Effect/Fire"), 0u) << "one was destroyed meanwhile";
}

TEST_F(TemplatePools, WhatARoomHasTakenGoesBackTogether) {
  // This pool leaves objects where they are and remembers those handed out, which lets CacheAll
  // fetch back what a room never returned.
  TemplatePool pool({.parking = GameNode::m_PoolMapParent, .movesAway = false, .remembers = true});
  Object* one = pool.Get("Effect/Fire");
  Object* other = pool.Get("Effect/Fire");
  one->SetPosition({1, 0, 0});
  pool.Cache(other);
  EXPECT_TRUE(pool.HasGiven(*one));
  EXPECT_FALSE(pool.HasGiven(*other));
  pool.CacheAll();
  EXPECT_EQ(pool.Idle("Effect/Fire"), 2u);
  pool.Get("Effect/Fire");
  // Idle objects leave in the order they came: the other was cached before CacheAll, so this one
  // is second.
  EXPECT_EQ(pool.Get("Effect/Fire"), one);
  EXPECT_EQ(one->Position().x, 1.f);
}

// A heart that had flown into the hero lay on its side the next time, and what had hung on a boss stayed as large.
TEST_F(TemplatePools, WhatIsUsedAgainIsAsItWasMade) {
  engine::Resources::Get().AddFile(
      {"Effect/Ring", "object", "<object name='x' rotation='90 0 0' scale='2'/>", "pool.xml", 1});
  TemplatePool pool({.parking = GameNode::m_PoolParent});
  Object* ring = pool.Get("Effect/Ring");
  Object& giant = Object::Make("Giant");
  giant.SetLocalScale({3, 3, 3});
  giant.SetLocalEuler({0, 45, 0});
  // Keeping the local values lets the giant's scale and turn act on the ring. Neither may stick
  // when the ring is parked elsewhere and used again.
  ring->SetParent(&giant, Object::Placement::KeepLocal);
  pool.Cache(ring);
  ASSERT_EQ(pool.Get("Effect/Ring"), ring);
  EXPECT_NEAR(ring->Scale().x, 2, 1e-4f);
  // Turned by 90 degrees about x, the ring's up points along z while its right stays on x.
  EXPECT_NEAR(ring->Up().z, 1, 1e-4f);
  EXPECT_NEAR(ring->Right().x, 1, 1e-4f);
}

TEST_F(TemplatePools, WhatNobodyAsksForIsGivenUpSlowly) {
  TemplatePool pool({.parking = GameNode::m_PoolParent, .trims = true});
  Fill(pool, 12);
  Pass(185);
  // Nothing is given up during the first 185 s; then seven go within 12 s, while the last few take
  // far longer each.
  EXPECT_EQ(pool.Idle("Effect/Fire"), 12u);
  Pass(12);
  EXPECT_EQ(pool.Idle("Effect/Fire"), 5u);
  Pass(19);
  EXPECT_EQ(pool.Idle("Effect/Fire"), 4u);
  Pass(60);
  EXPECT_EQ(pool.Idle("Effect/Fire"), 0u);
}

TEST_F(TemplatePools, SceneNodesAreFoundAgain) {
  // A missing node gives null, and that must not be remembered, since the node is found as soon as
  // it has been built.
  EXPECT_EQ(GameNode::m_HP.get(), nullptr);
  Object& root = Object::Make("UIRoot");
  Object& bars = Object::Make("HPParent", &Object::Make("InGame", &root));
  EXPECT_EQ(GameNode::m_HP.get(), &bars);

  // Nothing here builds this node, so asking for it has to create it along with the parents above
  // it.
  Object* monster = GameNode::m_Monster;
  ASSERT_TRUE(monster);
  EXPECT_EQ(monster->Parent()->Parent()->name, "BattleRoot");
  // Destruction takes effect with the next frame, so the old nodes can still be found here and
  // must be refused already.
  Destroy(GameNode::m_Battle.get());
  EXPECT_NE(GameNode::m_Monster.get(), monster) << "not on what is about to go";
  engine.Frame();
  EXPECT_TRUE(GameNode::m_Monster->Parent()->Parent()->Active());
}

}  // namespace
