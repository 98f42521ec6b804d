// Singletons, pools and helpers for scene objects.
#include "core/game_tools.h"
#include "core/name_generator.h"
#include "core/pools.h"
#include "core/scene_pool.h"
#include "core/singletons.h"
#include "core/sprite_atlas.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/ui/rect_transform.h"

namespace {

using engine::Object;

struct Cell : engine::Component {};
// Starts at 1, so that a value carried over from another test shows.
struct Settled {
  int value = 1;
};

struct CoreScene : testing::Test {
  engine::Engine engine{{}};
};

TEST_F(CoreScene, ThereIsOneOfEach) {
  // Leaves 2 behind on purpose: the next test has an engine of its own and must find 1 again,
  // which shows that the instance ends with its engine.
  CInstance<Settled>::Instance().value = 2;
  EXPECT_EQ(CInstance<Settled>::Instance().value, 2);
}

TEST_F(CoreScene, TheNextGameMakesItsOwn) { EXPECT_EQ(CInstance<Settled>::Instance().value, 1); }

TEST(Pools, ContainersComeBackEmpty) {
  auto& list = Vyx::ListPool<int>::Get();
  list.push_back(1);
  Vyx::ListPool<int>::Release(list);
  Vyx::Borrowed<std::vector<int>> again;
  // The same address proves that the list was reused and not made anew, so the 1 put in before
  // must be gone.
  EXPECT_EQ(&*again, &list);
  EXPECT_TRUE(again->empty());

  Vyx::ObjectPool<int> pool;
  int& first = pool.Get();
  pool.Get();
  pool.Get();
  pool.Release(first);
  pool.Release(first);  // was handed out twice from then on
  EXPECT_EQ(pool.countActive(), 2u);
  // Had the double release stored the object twice, both calls would return the same one and two
  // users would share it.
  EXPECT_NE(&pool.Get(), &pool.Get());
}

TEST_F(CoreScene, CellsOfAWindowComeBackInTheirOrder) {
  Object& window = Object::Make("window");
  Object& item = Object::Make("item");
  item.Add<Cell>();
  auto& pool = LocalSceneObjctPool::Create(window);
  pool.CreateCache<Cell>(item);
  // A type has one cache; a second is refused and does not replace the first.
  EXPECT_THROW(pool.CreateCache<Cell>(item), std::invalid_argument);
  std::string names;
  for (const char* name : {"a", "b", "c", "d", "e"}) pool.DeQueue<Cell>(name);
  pool.Collect<Cell>();
  for (int i = 0; i < 5; ++i) names += pool.DeQueue<Cell>()->Name();
  // The cells were named in the order they were taken, so this shows that after Collect the last
  // one taken comes back first.
  EXPECT_EQ(names, "edcba");
  // An unknown cache name must leave the object as it is, still active.
  pool.EnQueue("no such cache", item);
  EXPECT_TRUE(item.Active());
  pool.ClearAllCache();
}

TEST_F(CoreScene, ListCellsWaitOutOfSight) {
  Object& item = Object::Make("item");
  item.Add<Cell>();
  MutiCachePool<Cell> pool;
  pool.Init(Object::Make("window"), item);
  std::vector<Cell*> cells;
  for (int i = 0; i < 5; ++i) cells.push_back(pool.get());
  pool.clear();
  // Cleared cells wait about 5000 units to the left. hold(2) then keeps two of them active and
  // switches off the rest, and get() begins again with the first.
  EXPECT_LT(cells[0]->GetObject().LocalPosition().x, -4999);
  pool.hold(2);
  EXPECT_TRUE(cells[1]->GetObject().Active());
  EXPECT_FALSE(cells[2]->GetObject().Active());
  EXPECT_EQ(pool.get(), cells[0]);
}

TEST_F(CoreScene, ObjectsHangStraight) {
  Object& parent = Object::Make("parent");
  parent.SetPosition({5, 0, 0});
  Object& child = Object::Make("child");
  child.SetLocalScale({2, 2, 2});
  child.SetEuler({0, 90, 0});
  auto& rect = child.Add<engine::RectTransform>();
  // Must drop the child's own scale and put it on the parent; keeping its world position would
  // leave it 5 units away.
  GameTools::SetParentNormal(child, parent);
  EXPECT_EQ(child.Position(), parent.Position());
  EXPECT_EQ(child.LocalScale(), (engine::Vec3{1, 1, 1}));
  GameTools::SetLeftTop(child);
  EXPECT_EQ(rect.Pivot(), (engine::Vec2{0, 1}));
  GameTools::SetTop(parent);  // no rectangle: nothing

  parent.Add<Cell>();
  Cell& below = Object::Make("deep", &child).Add<Cell>();
  // The parent has a Cell too, but the search leaves out the object it starts from.
  EXPECT_EQ(GameTools::GetComponentsInChildrens<Cell>(parent), std::vector{&below});
  EXPECT_EQ(GameUtility::FindDeepChild<Cell>(parent, "deep"), &below);
  EXPECT_EQ(GameUtility::FindDeepChild(parent, "none"), nullptr);
}

TEST_F(CoreScene, ShuffleNeverPutsAnElementLast) {
  // Takes the lowest number of each range, so the shuffle gives the same order at every run.
  engine::Random::Get().scriptedLong = [](int64_t min, int64_t) { return min; };
  std::vector<char> two{'a', 'b'}, three{'a', 'b', 'c'}, one{'a'};
  GameTools::RandomSort(two);
  GameTools::RandomSort(three);
  // A single element leaves nothing to swap and must come through unchanged.
  GameTools::RandomSort(one);
  EXPECT_EQ(two, (std::vector{'b', 'a'}));
  EXPECT_EQ(three, (std::vector{'c', 'b', 'a'}));
  EXPECT_EQ(one, std::vector{'a'});
}

TEST(Names, CountUpAndIgnoreCase) {
  U2::NameGeneratorManager names;
  // A name that is not registered comes back as it is; registering it starts a count from 1 that
  // is appended at each call.
  EXPECT_EQ(names.Generator("Equipkey"), "Equipkey");
  names.RegisterNameGenerator(names.EquipKey);
  EXPECT_EQ(names.Generator("Equipkey"), "Equipkey1");
  EXPECT_EQ(names.Generator("Equipkey"), "Equipkey2");

  engine::SpriteAtlas atlas;
  atlas.sprites.push_back(std::make_shared<engine::Sprite>());
  atlas.sprites[0]->name = "Equip_Type_1";
  // Stored with capitals and asked for without, so the lookup must ignore case.
  EXPECT_EQ(Vyx::VyxSpriteAtlas(atlas).GetSprite("equip_type_1"), atlas.sprites[0]);
  EXPECT_EQ(Vyx::VyxSpriteAtlas(atlas).GetSprite("equip_type_2"), nullptr);
}

}  // namespace
