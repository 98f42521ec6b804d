// Turns what a stick says into the movement of one entity. The hero hears the stick on the screen; for all others the
// AI holds one.
//
//   JoyData way;
//   way.name = "MoveJoy";
//   way.action = "Run";
//   way.UpdateDirectionByAngle(90);
//   entity.m_MoveCtrl->AIMoveStart(way);
#pragma once

#include <string_view>

#include "core/undo.h"
#include "engine/object.h"
#include "ui/joy_data.h"

class EntityBase;

class MoveControl : public engine::Live {
 public:
  void Init(EntityBase& entity);
  void Start() { RegisterJoyEvent(); }
  void DeInit() { RemoveJoyEvent(); }
  virtual void RegisterJoyEvent();  // once, and only for the hero
  virtual void RemoveJoyEvent() { listening_.End(); }

  // --- the AI's stick ---
  void AIMoveStart(const JoyData& data);
  void AIMoving(const JoyData& data);
  void AIMoveEnd(const JoyData& data);

  // --- any stick that is called "MoveJoy"; the dead do not listen ---
  void OnMoveStart(const JoyData& data);
  void OnMoving(const JoyData& data);  // starts the move, if there is none; an attack interrupts it
  void OnMoveEnd(const JoyData& data);
  virtual void OnMoveEnd() { OnMoveEnd(m_JoyData); }  // as if it were let go
  void SetMoving(bool moving);                        // pauses a move whose stick is still held, and goes on with it

  bool GetMoving() const { return moving_; }
  engine::Vec3 MoveDirection() const { return velocity_; }  // units a second
  void ResetRigidBody() { velocity_ = {}; }
  virtual void UpdateProgress();  // each fixed step

 protected:
  virtual void OnInit() {}
  virtual void MoveStartVirtual() {}
  virtual void MovingVirtual(const JoyData&) {}
  virtual void MoveEndVirtual() {}

  EntityBase* m_Entity = nullptr;  // the owner

 private:
  void MoveStart(std::string_view action);
  void Moving(const JoyData& data);
  void MoveEnd();
  void OnMoveSpeedUpdate();
  bool OnBridge() const;

  JoyData m_JoyData;  // as last heard
  engine::Vec3 velocity_;
  bool moving_ = false, touched_ = false;
  core::Undo listening_;
};
