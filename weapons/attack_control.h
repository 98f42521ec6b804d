// Where an entity looks. Movement, the AI and attacks say which way it is to face; its body turns there at the speed of
// its row.
#pragma once

#include "engine/live.h"
#include "engine/math.h"

class EntityBase;

class AttackControl : public engine::Live {
 public:
  void Init(EntityBase& entity) { m_Entity = &entity; }

  // --- headings, in degrees ---
  void RotateHero(float angle);  // turns there from now on
  void RotateHero(const EntityBase& toward);
  void SetRotate(float angle);  // at once
  bool RotateOver();            // it looks where it wants to, and exactly there
  float GetCurrentAngle() const { return updateangley_; }
  engine::Vec3 Direction() const { return direction_; }  // that it wants
  void SetCanRotate(bool value) { canRotate_ = value; }

  bool GetAttacking() const;  // it winds up or follows through

  virtual void Start() {}
  virtual void DeInit() { RemoveJoyEvent(); }
  virtual void UpdateProgress();  // each frame
  virtual void RegisterJoyEvent() {}
  virtual void RemoveJoyEvent() {}
  virtual void OnMoveEnd() {}        // the stick of attacks is let go
  virtual void MoveEndCallBack() {}  // a move has ended
  virtual void Reset() {}            // the hero is back to life

 protected:
  EntityBase* m_Entity = nullptr;  // the owner

 private:
  void Show();
  float rotateAngle_ = 270, updateangley_ = 0;  // wanted, and now
  engine::Vec3 direction_{0, 0, -1};
  bool canRotate_ = true;
};
