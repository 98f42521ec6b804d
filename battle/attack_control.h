// Where an entity looks, and when it attacks. Movement, the AI and attacks say which way it is to face; its body turns
// there at the speed of its row. An attack is a press of the stick of attacks: by the hero itself, or by whoever holds
// one for a monster.
#pragma once

#include "core/undo.h"
#include "engine/live.h"
#include "engine/math.h"
#include "ui/joy_data.h"

class EntityBase;

class AttackControl : public engine::Live {
 public:
  void Init(EntityBase& entity) { m_Entity = &entity, m_JoyData.name = "AttackJoy"; }

  // --- headings, in degrees ---
  void RotateHero(float angle);  // turns there from now on
  void RotateHero(const EntityBase& toward);
  void SetRotate(float angle);                  // at once
  void RotateUpdate(const EntityBase* target);  // aims at it, unless it moves; a dead one changes nothing
  bool RotateOver();                            // it looks where it wants to, and exactly there
  float GetCurrentAngle() const { return updateangley_; }
  engine::Vec3 Direction() const { return direction_; }  // that it wants
  void LookAlong(float angle);                           // in this frame its body does, and nothing else
  void SetCanRotate(bool value) { canRotate_ = value; }

  // --- attacks ---
  void OnMoveStart(const JoyData& data);  // winds up: the weapon fires when that is over. Passes over other sticks
  void OnMoveEnd() {}                     // nobody has to hold it
  bool GetAttacking() const;              // it winds up or follows through

  virtual void Start() { RegisterJoyEvent(); }
  virtual void DeInit() { RemoveJoyEvent(); }
  virtual void UpdateProgress();  // each frame
  void RegisterJoyEvent();        // once, and only for the hero
  void RemoveJoyEvent() { listening_.End(); }
  virtual void MoveEndCallBack() {}  // a move has ended
  virtual void Reset() {}            // the hero is back to life

 protected:
  EntityBase* m_Entity = nullptr;  // the owner
  JoyData m_JoyData;               // as it aims now

 private:
  void Show();
  void Glance(float step);
  float rotateAngle_ = 270, updateangley_ = 0;  // wanted, and now
  engine::Vec3 direction_{0, 0, -1};
  bool canRotate_ = true;
  bool looks_ = false, glances_ = false;  // along a line; its body still looks elsewhere than it is headed
  float look_ = 0, shown_ = 0;            // where to, and now
  core::Undo listening_;
};
