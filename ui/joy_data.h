// Where somebody wants to go or aim: what joysticks, the AI and the tutorial all say to movement and attack.
#pragma once

#include <string>

#include "engine/math.h"

enum class JoyNameType { MoveJoy, AttackJoy };
constexpr const char* EnumNames(JoyNameType) { return "MoveJoy|AttackJoy"; }

struct JoyData {
  std::string name;             // "MoveJoy" or "AttackJoy"; listeners pass over names that are not theirs
  engine::Vec3 direction;       // on the ground; its length is a factor of the speed
  engine::Vec3 _moveDirection;  // where to move instead, unless it is zero
  float angle = 0;              // heading, from 0 to 360
  float length = 0;             // how far the knob is pulled
  int type = 0;
  std::string action;  // what the body plays when it starts to move

  engine::Vec3 MoveDirection() const { return _moveDirection.SquareLength() < 1e-10f ? direction : _moveDirection; }
  void Revert();                             // turns round
  void UpdateDirectionByAngle(float angle);  // to full length; the height stays
};
