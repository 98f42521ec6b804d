// What lies about to be picked up: hearts, gold, experience and equipment.
//
// It flies in an arc from who dropped it, lies, and once the hero's ring touches it hops, hangs for a moment and shoots
// into the hero. It comes from the battle's pool and goes back there.
#pragma once

#include "battle/entity_parts.h"
#include "engine/clip_player.h"
#include "engine/collider.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/physics.h"
#include "engine/state_machine.h"

struct BattleDropData;

// The row of Goods_food with its number says what it gives.
class FoodBase : public battle::Food {
 public:
  bool bAbsorbImme = false;  // only for who stands on it: the hero's ring does not draw it

  void Init(const BattleDropData& data);
  void SetEndPosition(engine::Vec3 start, engine::Vec3 end);            // flies there
  bool Waits() const { return bAbsorbImme && phase_ == Phase::Lying; }  // for who walks there
  bool Comes() const { return phase_ == Phase::Absorbed; }              // to the hero
  void AbsorbNow();                                                     // the hero has it

  void GetGoods(EntityBase& hero) override;
  void Created() override;
  void TriggerBegin(const engine::Contact& contact) override;
  void Fields(engine::Fields& f) { f(FIELDS(FoodID, bAbsorbImme)); }

 protected:
  struct Timing {
    float fly = 0.17f;   // the hop
    float delay = 0.3f;  // until it shoots off
    float speed = 1;
    bool rotates = true;  // ahead
  };
  virtual Timing GetTiming() const { return {}; }
  virtual void OnInit(const BattleDropData&) {}
  virtual void OnDropEnd() {}  // it lands
  virtual void OnAbsorbStart() {}
  virtual void OnGetGoodsEnd() {}  // the hero has had it

 private:
  enum class Phase { Idle, Flying, Lying, Absorbed };
  void UpdateProcess() override;
  void Fly();
  void Absorb();
  void Home(EntityBase& hero, float time);
  void ShowTrail(float length);  // 0: none

  Phase phase_ = Phase::Idle;
  float since_ = 0;  // when the phase began
  bool landed_ = false;
  engine::Vec3 start_, end_;
  float trailLength_ = 0;
  engine::Ref<engine::BoxCollider> box_;
  engine::Ref<engine::StateMachine> jump_;
  engine::Ref<engine::Object> trail_;
};

// Gold: as much as was dropped.
class Food2001 : public FoodBase {
 public:
  void GetGoods(EntityBase& hero) override;

 protected:
  void OnInit(const BattleDropData& data) override;

 private:
  int amount_ = 0;
};

// A heap of it is seen.
class Food2004 : public Food2001 {
 public:
  engine::Ref<engine::StateMachine> Equip_EffectShow;
  void Fields(engine::Fields& f) { Food2001::Fields(f), f(FIELDS(Equip_EffectShow)); }

 protected:
  void OnInit(const BattleDropData& data) override;
  void OnDropEnd() override;
};

// Equipment shows its icon, and its name as soon as it lies.
class FoodEquipBase : public FoodBase {
 public:
  engine::Ref<engine::Object> effectparent;
  engine::Ref<engine::SpriteRenderer> sprite;

  void Destroyed() override;
  void Fields(engine::Fields& f) { FoodBase::Fields(f), f(FIELDS(effectparent, sprite)); }

 protected:
  Timing GetTiming() const override { return {0.4f, 0.7f, 0.3f, false}; }
  void OnInit(const BattleDropData& data) override;
  void OnDropEnd() override;
  void OnAbsorbStart() override;
  void OnGetGoodsEnd() override;

 private:
  void SetNameShow(bool show);
  void ReturnName();
  engine::Ref<engine::Object> name_, effect_;
};
