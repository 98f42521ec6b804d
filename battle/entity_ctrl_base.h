// A controller answers the commands that reach its entity. Each takes those that are its own and ignores the others.
#pragma once

#include "battle/hits.h"

class EntityCtrlBase : public engine::Live {
 public:
  virtual void ExcuteCommend(EBattleAction action, const BattleData& data) = 0;
  virtual bool UseUpdate() const { return false; }  // wants OnUpdate once a frame
  virtual void OnUpdate(float /*delta*/) {}
  // The hero gets another body, with new numbers: before it loses the old ones, and when it has the new ones.
  virtual void OnLeaveBody() {}
  virtual void OnBody() {}
  virtual void OnRemove() {}

  EntityBase* m_Entity = nullptr;  // the owner
};

// Hits, heals and death.
class EntityLifeCtrl : public EntityCtrlBase {
 public:
  void ExcuteCommend(EBattleAction action, const BattleData& data) override;

 private:
  void OnEntityHittedOnce(HitStruct hit);
  bool Resolve(HitStruct& hit, const HittedData& reaction);
  void Rebound(const HitStruct& hit);
  void ShowHit(const HitStruct& hit);
  float struck_ = -1;  // when strokes were last seen on it
};

namespace battle {
// The buffs of an entity: skills/ has the full class.
class Buffs : public EntityCtrlBase {
 public:
  void ExcuteCommend(EBattleAction, const BattleData&) override {}
};
}  // namespace battle
