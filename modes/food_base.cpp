/*
 * Moves a dropped thing from where it springs out to the hero. Init puts it at rest,
 * SetEndPosition starts the flight, and Fly ends it by letting it lie; a contact then makes it
 * absorbed, and Absorb brings it home until AbsorbNow hands it over. Each step depends on the
 * phase left by the one before. The kinds of food hang their own sounds, labels and effects on the
 * hooks along the way. Objects go back to a cache and are used again, so Init has to clear what
 * the last use left.
 */
#include "modes/food_base.h"

#include "actors/entity_hero.h"
#include "battle/battle_drop_data.h"
#include "battle/battle_module_data.h"
#include "battle/battle_resource_creator.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "core/report.h"
#include "core/setting_debug.h"
#include "core/updater.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/settings.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "modes/equip_name.h"
#include "modes/release_mode_manager.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/general.h"
#include "tables/goods.h"
#include "tables/registry.h"

using engine::Object;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

constexpr float kJump = 0.67f, kNearlyLanded = 0.8f;
constexpr float kHopHeight = 1.7f, kReach = 0.7f, kFaster = 2.5f;  // cells a frame for each second
constexpr int kHop = 100021, kEquipSound = 5000013;

}  // namespace

// --- any of them ---

void FoodBase::Created() {
  box_ = GetObject().Get<engine::BoxCollider>();
  trail_ = GetObject().FindDeep("trail");
  if (Object* child = GetObject().Find("child")) {
    jump_ = child->Get<engine::StateMachine>();
    // The jump is played on the child, so it can move there while this object travels along the
    // floor.
    if (!jump_) jump_ = &child->Add<engine::StateMachine>();
    jump_->SetController(engine::Resources::Get().Load<engine::Controller>("Game/Animator/GoodsJump"));
  }
}

void FoodBase::Init(const BattleDropData& data) {
  phase_ = Phase::Idle;
  ShowTrail(0);
  OnInit(data);
}

void FoodBase::SetEndPosition(Vec3 start, Vec3 end) {
  start_ = {start.x, 0, start.z};
  end_ = {end.x, 0, end.z};
  // Off during the flight; Fly switches it on again when the piece may be taken.
  if (box_) box_->SetEnabled(false);
  GetObject().SetPosition(start_);
  if (jump_) jump_->Play("GoodsJump");
  phase_ = Phase::Flying;
  landed_ = false;
  since_ = Updater::AliveTime();
}

void FoodBase::UpdateProcess() {
  if (phase_ == Phase::Flying) Fly();
  if (phase_ == Phase::Absorbed) Absorb();
}

// Nobody can take it before it has landed.
void FoodBase::Fly() {
  float part = (Updater::AliveTime() - since_) / kJump;
  // Called once, at 0.8 of the jump, about 0.54 seconds in: sounds and labels come a moment before
  // it lies still.
  if (part > kNearlyLanded && !std::exchange(landed_, true)) OnDropEnd();
  GetObject().SetPosition(start_ + (end_ - start_) * std::min(part, 1.f));
  // The setting is in milliseconds. With 500, the box comes on 0.67 + 0.5 = 1.17 seconds after the
  // start.
  float lies = float(SettingDebug::AbsorbDelay()) / 1000;
  if (part <= 1 || Updater::AliveTime() - since_ - kJump <= lies) return;
  if (box_) box_->SetEnabled(true);
  phase_ = Phase::Lying;
}

void FoodBase::TriggerBegin(const engine::Contact& contact) {
  const LayerManager& layers = LayerManager::Get();
  if (phase_ != Phase::Lying || !GameLogic::Self()) return;
  // bAbsorbImme chooses which of the two player layers can take the piece; a contact with the
  // other one does nothing.
  if (contact.object.Layer() != (bAbsorbImme ? layers.PlayerAbsorbImme : layers.PlayerAbsorb)) return;
  phase_ = Phase::Absorbed;
  since_ = Updater::AliveTime();
  trailLength_ = 0;
  OnAbsorbStart();
}

// Waits where it is while the hero is dead.
void FoodBase::Absorb() {
  EntityBase* hero = GameLogic::Self();
  if (!hero || hero->GetIsDead()) {
    // Moves the start along with the clock, so that its age stands still and it goes on from the
    // same point later.
    since_ += Updater::delta();
    return;
  }
  Timing timing = GetTiming();
  float time = Updater::AliveTime() - since_;
  // Three stretches: it hops until `fly`, stays where it is until `delay`, then heads for the
  // hero. With a `fly` of 0 the hop is skipped, and nothing is divided by it.
  if (time < timing.fly) {
    Vec3 at = GetObject().Position();
    at.y = Tables().Curve_curve().GetCurve(kHop).At(time / timing.fly) * kHopHeight;
    GetObject().SetPosition(at);
  } else if (time > timing.delay) {
    Home(*hero, time - timing.delay);
  }
}

void FoodBase::Home(EntityBase& hero, float time) {
  Vec3 way = hero.position() - GetObject().Position();
  if (GetTiming().rotates) GetObject().SetLocalEuler({0, Vyx::Util::Utils::getAngle(way), 0});
  // Faster the longer it is on its way: at speed 1, a quarter of a cell after 0.1 seconds and a
  // whole one from 0.4 on. The limit of 1 keeps it from shooting past a hero who stands still:
  // from 0.8 away it ends 0.2 behind him, within kReach.
  float step = std::min(time * kFaster * GetTiming().speed, 1.f);
  ShowTrail(trailLength_ += 0.5f * step);
  GetObject().SetPosition(GetObject().Position() + way.Normalized() * step);
  if ((hero.position() - GetObject().Position()).Length() <= kReach) AbsorbNow();
}

void FoodBase::AbsorbNow() {
  auto* hero = GameLogic::Hero();
  if (!hero) return;
  // At rest before the hero takes it, so that no later frame absorbs it a second time.
  phase_ = Phase::Idle;
  GetObject().SetPosition(hero->position());
  ShowTrail(0);
  hero->AbsorbFoods(*this);
  OnGetGoodsEnd();
  GameLogic::Release()->Mode().KeepRun();
  // Last, because the object belongs to the cache from here on and may be used for another piece.
  GameLogic::EffectCache(&GetObject());
}

void FoodBase::ShowTrail(float length) {
  if (!trail_) return;
  trail_->SetActive(length > 0);
  trail_->SetLocalScale({1, 1, std::min(length, 1.f)});
}

void FoodBase::GetGoods(EntityBase& hero) {
  auto* row = Tables().Goods_food().GetBeanById(FoodID);
  if (!row) return;
  // Each text in the row changes one thing about the hero. Gold replaces this method and does not
  // use the row.
  for (const std::string& modifier : row->Values) hero.m_EntityData->ExcuteAttributes(modifier);
}

// --- gold ---

void Food2001::OnInit(const BattleDropData& data) { amount_ = data.amount; }

void Food2001::GetGoods(EntityBase&) {
  float more = 1 + GameLogic::SelfAttribute().InGameGold.Value();
  // Rounded up after all factors: 7 with a bonus of 0.5 and a rate of 1 is 10.5, and gives 11.
  BattleModuleData::Get().AddGold(std::ceil(more * float(amount_) * Tables().Stage_Level_stagechapter().GetGoldRate()));
}

void Food2004::OnInit(const BattleDropData& data) {
  Food2001::OnInit(data);
  // Hidden until OnDropEnd, since a reused object may still show it from last time.
  if (Equip_EffectShow) Equip_EffectShow->GetObject().SetActive(false);
}
void Food2004::OnDropEnd() {
  if (Equip_EffectShow) {
    Equip_EffectShow->GetObject().SetActive(true);
    Equip_EffectShow->Play("Equip_Show");
  }
  GameLogic::CameraShake(GameLogic::CameraShakeType::EquipDrop);
}

// --- equipment ---

void FoodEquipBase::OnInit(const BattleDropData& data) {
  // The label and effect of the last use go first, before `equip` changes to the new piece.
  ReturnName();
  engine::Destroy(std::exchange(effect_, nullptr).get());
  equip = data.equip;
  if (!equip) {
    core::Reported("FoodEquipBase", "[data] is not [LocalSave.EquipOne] type.");
    return;
  }
  if (sprite) sprite->sprite = SpriteManager::GetEquip(equip->EquipIcon());
  GetObject().SetLocalEuler({});
  name_ = GameNode::m_HP ? GameLogic::EffectGet("Game/UI/EquipName") : nullptr;
  if (!name_) return;
  // The label lives under the layer for health bars, not under the piece, and so has to be
  // returned separately.
  GameTools::SetParentNormal(*name_, *GameNode::m_HP);
  // The label reads the piece's name and colour at once, so `equip` has to be set by now.
  if (auto* label = name_->Get<EquipNameCtrl>()) label->Init(*this);
  name_->SetActive(false);
}

void FoodEquipBase::SetNameShow(bool show) {
  if (name_) name_->SetActive(show);
  if (!effectparent) return;
  effectparent->SetActive(show);
  // Made the first time it is shown and kept after that; hiding only switches its parent off.
  if (!show || effect_ || !equip) return;
  effect_ = equip->Overlying() ? BattleResourceCreator::GetFoodEquipEffect_EquipExp(effectparent.get())
                               : BattleResourceCreator::GetFoodEquipEffect_Equip(effectparent.get());
}

void FoodEquipBase::OnDropEnd() {
  SetNameShow(true);
  SoundManager::Get().PlayBattleSpecial(kEquipSound, GetObject().Position());
}
void FoodEquipBase::OnAbsorbStart() {
  // Only the effect goes. The name stays while the piece travels, and the label hides itself near
  // the hero.
  if (effectparent) effectparent->SetActive(false);
}
void FoodEquipBase::OnGetGoodsEnd() { ReturnName(); }
void FoodEquipBase::Destroyed() { ReturnName(); }  // with its room
// Forgets the label as it hands it back. Being taken, destroyed and used again all lead here, and
// the same label must not be returned twice, when another piece may already have it.
void FoodEquipBase::ReturnName() { GameLogic::EffectCache(std::exchange(name_, nullptr).get()); }
