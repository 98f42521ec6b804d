// The buffs of one entity. They come as commands: GameLogic::SendBuff(target, source, 1001).
//
// Of most rows an entity carries one at a time, and sending it again only lengthens it. The others add up, and each
// ends by its own time.
#pragma once

#include "battle/entity_ctrl_base.h"
#include "core/factory.h"
#include "skills/buff_alone.h"

namespace skills {
const core::Factory<BuffAloneBase>& Buffs();  // those that are no plain ones: "BuffAlone1016"
}

class BuffCtrl : public battle::Buffs {
 public:
  void ExcuteCommend(EBattleAction action, const BattleData& data) override;
  bool UseUpdate() const override { return true; }
  void OnUpdate(float delta) override;
  void OnLeaveBody() override;
  void OnBody() override;
  void OnRemove() override;

 private:
  using List = std::vector<engine::Own<BuffAloneBase>>;
  void AddBuff(const BattleStruct::BuffStruct& data);
  void RemoveBuff(int buffId);

  List mBuffs, mOverBuffs;  // one of a kind; those that add up
  std::vector<engine::Keep<BuffAloneBase>> pass_;
};
