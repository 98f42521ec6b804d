/*
 * Runs a small battle for trying things out: one hero, a handful of monsters and a row of buttons
 * that hit, heal or change them. Enter sets the battle state and makes the interface; Created ties
 * the buttons and calls Begin, which builds room, map, hero and monsters in that order. Meanwhile
 * rules_ answers what the battle asks of its surroundings. FrameStep notices when the hero is
 * gone, and End clears the battle away and shows the main window.
 */
#include "app/yard/battle_yard.h"
#include "core/chance.h"
#include "core/run_doors.h"

#include "app/yard/yard.h"

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "actors/entity_monster_base.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/heading.h"
#include "engine/physics.h"
#include "engine/sequence.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "ui/window_ui.h"

using namespace engine;

// Answers for the stage, the room and the newcomers as long as rules_ holds it. Begin fills in
// stick and question; ShowReborn needs question to be set.
struct BattleYard::Rules : core::Answers<battle::Stage>, core::Answers<battle::Room>, core::Answers<battle::Newcomers> {
  Ref<Object> stick, question;

  Object* GetMoveJoy() const override { return stick.get(); }
  void CameraPositionZero() override {
    if (CameraControlM* camera = CameraControlM::Instance()) camera->CameraPositionZero();
  }
  void ShowReborn() override;
  void CreateGoods(Vec3 position, const std::vector<BattleDropData>& list, int radius) override;
  EntityBase* CreateEntityCall(int id, float x, float z) override;
  EntityBase* CreateDivideEntity(int id, float x, float z) override;
};

namespace {

constexpr float kElementSeconds = 3;

// Null when there is no hero, which the buttons check and FrameStep takes for the end.
EntityHero* Hero() { return dynamic_cast<EntityHero*>(GameLogic::Self()); }

Object* Make(const std::string& path, Object* parent) {
  auto made = ResourceManager::Load<Template>(path);
  return made ? &made->Instantiate(parent) : nullptr;
}

// The id picks the template: 3001 gives Game/Soldier/SoldierNode3001, 5000 and above a boss.
// prepare runs before Init, so that Init finds bCall or bDivide already set.
EntityBase* AddMonster(int id, Vec3 place, void (*prepare)(EntityBase&) = {}) {
  const char* kind = id < 5000 ? "Game/Soldier/SoldierNode" : "Game/Boss/BossNode";
  Object* node = Make(kind + ToText(id), GameNode::m_Monster);
  auto* monster = node ? node->Get<EntityBase>() : nullptr;
  if (!monster) return nullptr;
  node->SetPosition(place);
  if (prepare) prepare(*monster);
  monster->Init(id);
  return monster;
}

// Where stones and water are, for those who look for a way.
void ReadGround() {
  constexpr int kWidth = 11, kHeight = 17;
  RoomMap& map = GameLogic::Map();
  // Integer division cuts toward zero, so this is {-5, 8}, half of the 11 by 17 cells on either
  // side of the middle.
  map.CombineOffset = {-kWidth / 2, kHeight / 2};
  map.TileMap2Goods = {};
  for (int kind : {MapGoods::Stone, MapGoods::Water}) map.TileMap2Goods.Add(kind, kind);
  CellGrid<int> ground(kWidth, kHeight);
  const LayerManager& layers = LayerManager::Get();
  ground.ForEach([&](Cell c) {
    Vec3 place = map.GetWorldPosition(c) + Vec3{0, 0.3f, 0};
    // A sweep of length 0 only finds what touches the ball at this spot: radius 0.3, its centre
    // 0.3 above the cell.
    for (const Hit& hit : Physics::Get().SweepSphere(place, 0.3f, {0, 1, 0}, 0)) {
      int layer = hit.object ? hit.object->Layer() : -1;
      // Stored as kind plus one, which leaves 0 for open ground.
      if (layer == layers.Stone) ground[c] = MapGoods::Stone + 1;
      if (layer == layers.Waters) ground[c] = MapGoods::Water + 1;
    }
  });
  map.Read(ground, TableTool::LocalModelManager::Get().Goods_goods());
}

// Five kinds, and a boar on the far side of the water.
void AddMonsters() {
  struct {
    int id;
    Vec3 place;
  } constexpr kMonsters[] = {{3001, {-3.5f, 0, 7}}, {3002, {0, 0, 7.6f}},    {3008, {3.4f, 0, 6.4f}},
                             {3005, {-4, 0, 3.4f}}, {3011, {4.2f, 0, 2.8f}}, {3015, {4.3f, 0, -2}}};
  for (auto& [id, place] : kMonsters) AddMonster(id, place);
}

// What the buttons do. All monsters take what is meant for monsters.
template <class F>
void EachMonster(F&& call) {
  auto all = GameLogic::Release()->Entity().GetEntities();
  for (auto& one : all) {
    if (one && !one->GetIsDead()) call(*one);
  }
}
void Shoot(int64_t damage, HitType type) {
  auto* weapon = TableTool::LocalModelManager::Get().Weapon_weapon().GetBeanById(1001);
  EachMonster([&](EntityBase& one) { GameLogic::SendHit_Bullet(&one, Hero(), damage, type, {weapon, nullptr}); });
}
void Take(EntityBase& one, EElementType element) {
  GameLogic::SendHit_Buff(&one, Hero(), -40, element, 0);
  // The hit may have killed it, and some have no body to mark.
  if (one.GetIsDead() || !one.m_Body) return;
  BodyMask* body = one.m_Body.get();
  body->AddElement(element);
  Sequence::Make(body).Wait(kElementSeconds).Call([body, element] { body->RemoveElement(element); });
}
// Needs a hero; the click handler in Created makes sure of that.
void Change(const char* modifier) { Hero()->m_EntityData->ExcuteAttributes(modifier); }

struct Deed {
  const char* name;
  const char* colour;  // of its button
  void (*act)();
};
// The lambdas capture nothing, so they become plain function pointers and the table can be
// constexpr. Harm is negative and healing positive: with MaxHP 1200, Hurt me sends -300 and Heal
// me 400.
constexpr Deed kDeeds[] = {
    {"Shot", "orange", [] { Shoot(-150, HitType::Normal); }},
    {"Touch", "orange", [] { EachMonster([](EntityBase& one) { GameLogic::SendHit_Body(&one, Hero(), -90); }); }},
    {"Burn", "red", [] { EachMonster([](EntityBase& one) { Take(one, EElementType::eFire); }); }},
    {"Freeze", "blue", [] { EachMonster([](EntityBase& one) { Take(one, EElementType::eIce); }); }},
    {"Hurt me", "red", [] { GameLogic::SendHit_Trap(Hero(), -Hero()->m_EntityData->MaxHP / 4); }},
    {"Heal me", "green", [] { GameLogic::Send_Recover(Hero(), Hero()->m_EntityData->MaxHP / 3); }},
    {"Shield", "teal", [] { Change("AddShieldValue + 3000"); }},
    {"Kill me", "red", [] { GameLogic::SendHit_Skill(Hero(), -1'000'000'000); }},
    {"Faster", "violet", [] { Change("MoveSpeed% + 20"); }},
    {"Slower", "violet", [] { Change("MoveSpeed% - 20"); }},
    {"More health", "green", [] { Change("HPMax + 200"); }},
    {"Monsters", "teal", AddMonsters},
};

}  // namespace

void BattleYard::Rules::ShowReborn() { PopUp(*question); }

EntityBase* BattleYard::Rules::CreateEntityCall(int id, float x, float z) {
  auto* monster =
      dynamic_cast<EntityMonsterBase*>(AddMonster(id, {x, 0, z}, [](EntityBase& one) { one.bCall = true; }));
  if (monster) monster->StartCall();
  return monster;
}
EntityBase* BattleYard::Rules::CreateDivideEntity(int id, float x, float z) {
  return AddMonster(id, {x, 0, z}, [](EntityBase& one) { one.bDivide = true; });
}

// They fall around the place, lie for a moment and fly to the hero.
void BattleYard::Rules::CreateGoods(Vec3 position, const std::vector<BattleDropData>& list, int radius) {
  for (const BattleDropData& one : list) {
    Object* good = ::Make("Game/Food/" + ToText(int(one.childtype)), GameNode::m_Room);
    if (!good) continue;
    good->SetPosition(position);
    // The far limit is at least 1, so it stays above the near one of 0.6: radius 0 gives 0.6 to 1,
    // radius 3 gives 0.6 to 3.
    Vec3 aside = Vyx::Util::Utils::GetDirection(GameLogic::Random(0.f, 360.f)) *
                 GameLogic::Random(0.6f, std::max(1.f, float(radius)));
    Sequence::Make(good).Append(MoveTo(*good, position + aside, 0.3f).Ease(Ease::OutQuad)).Wait(1.2f).Call([good] {
      // 1.5 seconds have passed since the goods began to fall, so the hero is looked up anew;
      // without one they vanish on the spot.
      if (!Hero()) return Destroy(good);
      Sequence::Make(good).Append(MoveTo(*good, Hero()->position(), 0.25f)).Call([good] { Destroy(good); });
    });
  }
}

// Defined here, where Rules is complete: the unique_ptr in rules_ must be able to delete it.
BattleYard::BattleYard() = default;
BattleYard::~BattleYard() = default;

void BattleYard::Enter() {
  WindowUI::CloseWindow(WindowID_Main);
  GameLogic::SetInGame(true);
  GameLogic::SetGameState(GameLogic::EGameState::Gaming);
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eBattle);
  Make("BattleYard/Interface", GameNode::m_InGame);
}

void BattleYard::Created() {
  for (const Deed& deed : kDeeds) {
    Object* button = Make(std::string("BattleYard/Deed_") + deed.colour, Deeds.get());
    if (!button) continue;
    button->name = deed.name;
    button->GetBelow<Text>()->SetText(deed.name);
    // The hero check stands here once for all deeds, several of which use Hero() unchecked.
    button->Get<Button>()->onClick.Add([act = deed.act] {
      if (Hero()) act();
    });
  }
  Open->onClick.Add([this] { Deeds->SetActive(!Deeds->ActiveSelf()); });
  Pause->onClick.Add([this] { SetPause(true); });
  GoOn->onClick.Add([this] { SetPause(false); });
  Leave->onClick.Add({this, &BattleYard::End});
  Revive->onClick.Add([this] {
    Reborn->SetActive(false);
    if (Hero()) Hero()->DoReborn();
  });
  GiveUp->onClick.Add([this] {
    Reborn->SetActive(false);
    if (Hero()) Hero()->Reborn_DeadEnd();
  });
  Begin();
}

void BattleYard::Begin() {
  // Comes first, so that stick and question can be stored and the battle's questions are answered
  // from the start.
  rules_ = std::make_unique<Rules>();
  BattleModuleData::Get().SetRebornCount(1);
  rules_->question = Reborn;
  rules_->stick = Make("Game/UI/MoveJoy", GameNode::m_Joy);
  Make("BattleYard/Room", GameNode::m_Room);
  // After the room is made, since its stones and water are found by touching them.
  ReadGround();

  GameLogic::SelfAttribute().ClearBattle();
  GameLogic::SelfAttribute().Init();
  Object* node = Make("Game/Player/PlayerNode", GameNode::m_Battle);
  auto* hero = node ? node->Get<EntityHero>() : nullptr;
  // Without a hero nothing more is built, and FrameStep closes the yard after 1.5 seconds.
  if (!hero) return;
  hero->Init(1001);
  hero->SetPosition({0, 0, -6});
  GameLogic::SelfAttribute().InitBabies();
  AddMonsters();
  GameLogic::Release()->Game().SetRunning();
  if (CameraControlM* camera = CameraControlM::Instance()) {
    camera->ResetCameraPosition();
    camera->PlayStartAnimate();
  }
}

void BattleYard::SetPause(bool paused) {
  GameLogic::SetPause(paused);
  paused ? PopUp(*Paused) : Paused->SetActive(false);
}
void BattleYard::AppPaused(bool paused) {
  // Coming back to the app does not end the pause; the player does, with GoOn.
  if (paused && !GameLogic::Paused()) SetPause(true);
}

// When the hero is gone for good, the main window comes back.
void BattleYard::FrameStep() {
  constexpr float kSeen = 1.5f;
  if (Hero()) return;
  over_ += Clock::Get().Delta();
  if (over_ > kSeen) End();
}

void BattleYard::End() {
  // The lines below use nothing of this object, so it does not matter when it goes. The pause is
  // lifted because the yard may be left while paused.
  Destroy(&GetObject());
  GameLogic::SetPause(false);
  GameLogic::SetGameState(GameLogic::EGameState::Over);  // takes the stick away
  GameLogic::Release()->Release();
  GameLogic::Map().TileMap2Goods = {};
  GameLogic::Map().Clear();
  WindowUI::ShowWindow(WindowID_Main);
}
// Takes the answers back with the yard, whichever way the object was destroyed.
void BattleYard::Destroyed() { rules_ = nullptr; }
