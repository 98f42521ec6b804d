#include "app/yard/battle_yard.h"

#include "app/yard/yard.h"

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/heading.h"
#include "core/updater.h"
#include "engine/sequence.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "ui/window_ui.h"

using namespace engine;

struct BattleYard::Rules : core::Answers<battle::Stage>,
                           core::Answers<battle::Room>,
                           core::Answers<battle::Behaviours> {
  Ref<Object> stick, question;

  Object* GetMoveJoy() const override { return stick.get(); }
  void CameraPositionZero() override {
    if (CameraControlM* camera = CameraControlM::Instance()) camera->CameraPositionZero();
  }
  void ShowReborn() override;
  void CreateGoods(Vec3 position, const std::vector<BattleDropData>& list, int radius) override;
  Own<battle::Mind> Make(int id) const override;
};

namespace {

constexpr float kElementSeconds = 3;

EntityHero* Hero() { return dynamic_cast<EntityHero*>(GameLogic::Self()); }

Object* Make(const std::string& path, Object* parent) {
  auto made = ResourceManager::Load<Template>(path);
  return made ? &made->Instantiate(parent) : nullptr;
}

void AddMonster(int id, Vec3 place) {
  Object* node = Make("Game/Soldier/SoldierNode" + ToText(id), GameNode::m_Monster);
  if (!node) return;
  node->SetPosition(place);
  if (auto* monster = node->Get<EntityBase>()) monster->Init(id);
}

// Strolls about the place where it began, and looks at the hero while it rests.
class Stroll : public battle::Mind {
 public:
  void Init(EntityBase& entity) override {
    monster_ = &entity;
    home_ = entity.position();
    way_.name = "MoveJoy";
    way_.action = "Run";
    Vyx::Util::Updater::AddUpdate({this, &Stroll::Step});
  }
  void DeInit() override { Vyx::Util::Updater::RemoveUpdate({this, &Stroll::Step}); }

 private:
  void Step(float delta) {
    constexpr float kAround = 1.2f;
    if (!monster_ || monster_->GetIsDead() || !monster_->m_MoveCtrl) return;
    MoveControl& move = *monster_->m_MoveCtrl;
    left_ -= delta;
    if (left_ <= 0) {
      walks_ = !walks_;
      left_ = walks_ ? GameLogic::Random(0.5f, 1.2f) : GameLogic::Random(1.f, 2.5f);
      Vec3 back = home_ - monster_->position();
      bool far = back.Length() > kAround;
      way_.UpdateDirectionByAngle(far ? Vyx::Util::Utils::getAngle(back) : GameLogic::Random(0.f, 360.f));
      walks_ ? move.AIMoveStart(way_) : move.AIMoveEnd(way_);
    }
    if (walks_) {
      move.AIMoving(way_);
    } else if (EntityBase* hero = GameLogic::Self()) {
      monster_->m_AttackCtrl->RotateHero(*hero);
    }
  }

  Ref<EntityBase> monster_;
  Vec3 home_;
  JoyData way_;
  float left_ = 1;  // seconds of what it does now
  bool walks_ = false;
};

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
  if (one.GetIsDead() || !one.m_Body) return;
  BodyMask* body = one.m_Body.get();
  body->AddElement(element);
  Sequence::Make(body).Wait(kElementSeconds).Call([body, element] { body->RemoveElement(element); });
}
void Change(const char* modifier) { Hero()->m_EntityData->ExcuteAttributes(modifier); }

struct Deed {
  const char* name;
  const char* colour;  // of its button
  void (*act)();
};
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
Own<battle::Mind> BattleYard::Rules::Make(int) const { return MakeOwn<Stroll>(); }

// They fall around the place, lie for a moment and fly to the hero.
void BattleYard::Rules::CreateGoods(Vec3 position, const std::vector<BattleDropData>& list, int radius) {
  for (const BattleDropData& one : list) {
    Object* good = ::Make("Game/Food/" + ToText(int(one.childtype)), GameNode::m_Room);
    if (!good) continue;
    good->SetPosition(position);
    Vec3 aside = Vyx::Util::Utils::GetDirection(GameLogic::Random(0.f, 360.f)) *
                 GameLogic::Random(0.6f, std::max(1.f, float(radius)));
    Sequence::Make(good).Append(MoveTo(*good, position + aside, 0.3f).Ease(Ease::OutQuad)).Wait(1.2f).Call([good] {
      if (!Hero()) return Destroy(good);
      Sequence::Make(good).Append(MoveTo(*good, Hero()->position(), 0.25f)).Call([good] { Destroy(good); });
    });
  }
}

BattleYard::BattleYard() = default;
BattleYard::~BattleYard() = default;

void BattleYard::Enter() {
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
  rules_ = std::make_unique<Rules>();
  BattleModuleData::Get().SetRebornCount(1);
  rules_->question = Reborn;
  rules_->stick = Make("Game/UI/MoveJoy", GameNode::m_Joy);
  Make("BattleYard/Room", GameNode::m_Room);

  GameLogic::SelfAttribute().ClearBattle();
  GameLogic::SelfAttribute().Init();
  Object* node = Make("Game/Player/PlayerNode", GameNode::m_Battle);
  auto* hero = node ? node->Get<EntityHero>() : nullptr;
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
  Destroy(&GetObject());
  GameLogic::SetPause(false);
  GameLogic::SetGameState(GameLogic::EGameState::Over);  // takes the stick away
  GameLogic::Release()->Release();
  WindowUI::ShowWindow(WindowID_Main);
}
void BattleYard::Destroyed() { rules_ = nullptr; }
