// The hero's answer to its stick: a mark at its feet shows where the stick points.
#pragma once

#include "battle/move_control.h"

class EntityHero;

class MoveControlHero : public MoveControl {
 protected:
  void OnInit() override;
  void MoveStartVirtual() override;
  void MovingVirtual(const JoyData& data) override;
  void MoveEndVirtual() override;

 private:
  EntityHero& Hero() const;
  engine::Ref<engine::Object> footDirection_;
};
