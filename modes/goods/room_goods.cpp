/*
 * Turns the hero's contact with things on the floor into burns, hits, a button's event or a jump
 * between two pads. GoodsBase lets only the hero through to HeroComes and HeroLeaves. Embers and
 * spikes merely note there that he stands on them, and do their harm from UpdateProcess at
 * intervals.
 */
#include "modes/goods/room_goods.h"

#include <algorithm>

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/updater.h"
#include "engine/physics.h"
#include "modes/map_creator.h"
#include "tables/config.h"

using Vyx::Util::Updater;

namespace {
constexpr int kBurning = 1020;  // buff
constexpr int kPadEffect = 3200001;

// Of vents and turning arms: half of what spikes take there, so that heroes of all chapters feel it.
int64_t FireHit() {
  // A trap hit of 500 would give 250, so it becomes 300; one of 800 gives 400.
  constexpr int64_t kLeast = 300;
  return std::max(kLeast, GameConfig::MapGood().GetTrapHit() / 2);
}

bool IsHero(const engine::Contact& contact) {
  return GameLogic::Self() && &contact.object == &GameLogic::Self()->GetObject();
}
}  // namespace

void GoodsBase::TriggerBegin(const engine::Contact& contact) {
  if (IsHero(contact)) HeroComes(*GameLogic::Self());
}
void GoodsBase::TriggerEnd(const engine::Contact& contact) {
  if (IsHero(contact)) HeroLeaves();
}

// --- embers ---

void Goods1002::HeroComes(EntityBase& hero) {
  burns_ = !hero.GetFlying();
  // Lies further back than the interval, so the first burn does not wait. Whether he flies is
  // asked only as he comes.
  last_ = -1;
}
void Goods1002::UpdateProcess() {
  constexpr float kEvery = 0.1f;
  EntityBase* hero = GameLogic::Self();
  if (hero && !hero->GetColliderEnable()) burns_ = false;  // it may be elsewhere when it is seen again
  if (!burns_ || !hero || hero->GetIsDead() || Updater::AliveTime() - last_ <= kEvery) return;
  last_ = Updater::AliveTime();
  GameLogic::SendBuff(hero, nullptr, kBurning);
}

// --- vents ---

void Goods1003::Created() {
  box_ = GetObject().Get<engine::BoxCollider>();
  if (box_) box_->SetEnabled(false);
}
void Goods1003::UpdateProcess() {
  time_ += engine::Clock::Get().Delta();
  if (burns_ && time_ >= firetime) Burn(false);
  constexpr float kGlows = 0.5f;
  if (glow) glow->SetActive(burns_ || time_ >= delaytime - kGlows);
  if (time_ < delaytime) return;
  // Keeps the remainder, so that long frames do not shift the rhythm. With 4 and 2 seconds it
  // burns from 0 to 2 and glows again from 3.5.
  time_ -= delaytime;
  Burn(true);
}
void Goods1003::Burn(bool on) {
  burns_ = on;
  if (box_) box_->SetEnabled(on);
  if (!on || !GameLogic::Release()) return;
  if (engine::Object* fire = GameLogic::Release()->MapEffect().Get("Effect/Goods/Goods1003")) {
    fire->SetPosition(GetObject().Position());
  }
}
void Goods1003::HeroComes(EntityBase& hero) {
  if (burns_) GameLogic::SendHit_Trap(&hero, -FireHit());
}

// --- spikes ---

void Goods1004::UpdateProcess() {
  constexpr float kEvery = 1;
  EntityBase* hero = GameLogic::Self();
  if (hero && !hero->GetColliderEnable()) stands_ = false;
  // The time of the last hit outlives his leaving, so stepping off and on again within a second
  // brings no second one.
  if (!stands_ || !hero || hero->GetFlying() || hero->GetIsDead() || Updater::AliveTime() - last_ <= kEvery) return;
  // Stands before the time is noted: a hero who cannot be hit now does not use up the interval.
  if (!hero->m_EntityData->GetCanTrapHit()) return;
  last_ = Updater::AliveTime();
  GameLogic::SendHit_Trap(hero, -GameConfig::MapGood().GetTrapHit());
}

// --- turning arms ---

void Goods1005::UpdateProcess() {
  constexpr float kStep = 2;  // degrees a frame
  if (arm) arm->SetLocalEuler({0, angle_ += kStep, 0});
}
void Goods1005::HeroComes(EntityBase& hero) { GameLogic::SendHit_Trap(&hero, -FireHit()); }

// --- buttons ---

void Goods1101::SetHeight(float height) {
  if (!button) return;
  engine::Vec3 at = button->LocalPosition();
  button->SetLocalPosition({at.x, height, at.z});
}
void Goods1101::HeroComes(EntityBase&) {
  SetHeight(0.07f);
  if (GameLogic::Release()) GameLogic::Release()->MapCreatorCtrl().Event_Button1101();
}

// --- pads: the two of a room hang on the same parent. One alone does nothing. ---

void Goods1151::HeroComes(EntityBase& hero) {
  engine::Object* room = GetObject().Parent();
  Goods1151* other = nullptr;
  for (Goods1151* pad : room ? room->GetAllBelow<Goods1151>() : std::vector<Goods1151*>()) {
    if (pad != this && !other) other = pad;
  }
  if (arrived_ || !other) return;
  // Has to be set before he is moved, or his arrival would send him straight back. It is cleared
  // when he steps off the other pad.
  other->arrived_ = true;
  GameLogic::PlayEffect(kPadEffect, GetObject().Position());
  hero.ShowEntity(false);
  auto stick = GameLogic::Release()->Game().HoldStick();  // nothing would stop it at a wall
  // He vanishes at once, is moved after 0.4 seconds, the effect shows there at 0.9, and at 1.4 he
  // is seen and the stick is let go.
  engine::Sequence::Make(&hero)
      .Wait(0.4f)
      .Call([&hero, place = other->GetObject().Position()] { hero.SetPosition(place); })
      .Wait(0.5f)
      .Call([&hero] { GameLogic::PlayEffect(kPadEffect, hero.position()); })
      .Wait(0.5f)
      .Call([&hero, stick = std::move(stick)]() mutable {
        hero.ShowEntity(true);
        stick.reset();
      });
}
