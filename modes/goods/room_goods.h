// What lies in rooms and does something to the hero who steps on it.
#pragma once

#include "battle/pause_object.h"
#include "engine/collider.h"

class EntityBase;

class GoodsBase : public PauseObject {
 public:
  void TriggerBegin(const engine::Contact& contact) final;
  void TriggerEnd(const engine::Contact& contact) final;

 protected:
  virtual void HeroComes(EntityBase&) {}
  virtual void HeroLeaves() {}
};

// Embers: whoever walks on them burns.
class Goods1002 : public GoodsBase {
  void HeroComes(EntityBase& hero) override;
  void HeroLeaves() override { burns_ = false; }
  void UpdateProcess() override;
  bool burns_ = false;
  float last_ = 0;  // when it was burnt
};

// A vent: fire comes out of it from time to time. It glows for half a second before, and as long as it burns.
class Goods1003 : public GoodsBase {
 public:
  float delaytime = 4, firetime = 2;  // seconds from fire to fire, and of each
  engine::Ref<engine::Object> glow;
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(delaytime, firetime))("glow", glow, engine::Need::Optional); }

 private:
  void HeroComes(EntityBase& hero) override;
  void UpdateProcess() override;
  void Burn(bool on);
  engine::Ref<engine::BoxCollider> box_;
  float time_ = 0;
  bool burns_ = false;
};

// Spikes: they hurt whoever comes, and again and again who stays.
class Goods1004 : public GoodsBase {
  void HeroComes(EntityBase&) override { stands_ = true; }
  void HeroLeaves() override { stands_ = false; }
  void UpdateProcess() override;
  bool stands_ = false;
  float last_ = -10;  // when it hurt somebody
};

// An arm that turns; the child of its name carries this component too and hurts.
class Goods1005 : public GoodsBase {
 public:
  engine::Ref<engine::Object> arm;  // what turns; this component may stand on the arm itself
  void Fields(engine::Fields& f) { f("arm", arm, engine::Need::Optional); }

 private:
  void HeroComes(EntityBase& hero) override;
  void UpdateProcess() override;
  float angle_ = 0;
};

// A button in the floor.
class Goods1101 : public GoodsBase {
 public:
  engine::Ref<engine::Object> button;
  void Fields(engine::Fields& f) { f(FIELDS(button)); }

 private:
  void HeroComes(EntityBase&) override;
  void HeroLeaves() override { SetHeight(0.128f); }
  void SetHeight(float height);
};

// Two pads: who steps on one stands on the other.
class Goods1151 : public GoodsBase {
  void HeroComes(EntityBase& hero) override;
  void HeroLeaves() override { arrived_ = false; }
  bool arrived_ = false;  // the hero has just come here: it first has to step off
};
