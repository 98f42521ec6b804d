// One buff on one entity: a row of Buff_alone at work. It may strike or heal once and again and again, change
// attributes as long as it lasts, stun, tint the body and hang an effect on it.
//
// Most rows need nothing else. A row whose buff does more has a class of its own (buff_classes.cpp), which overrides
// the hooks below; ExcuteBuff replaces what each of its effects does.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "battle/hits.h"
#include "core/undo.h"
#include "tables/goods.h"

namespace TableTool {
struct Buff_alone;
}
class EntityData;

class BuffAloneBase : public engine::Live {
 public:
  void Init(EntityBase& entity, const BattleStruct::BuffStruct& data, const TableTool::Buff_alone& row);
  void ResetBuffTime(bool force);  // sent again, it lasts as long as a new one; a stun does not
  void OnUpdate();
  void Remove();
  bool IsEnd() const;  // its time is over; never without one
  int BuffID() const;

  // The carrier gets another body with other numbers: what the buff has changed there is taken back before, and done
  // again after.
  void LeaveBody() { onBody_.End(); }
  void EnterBody();

 protected:
  struct BuffData {
    std::string_view hittype;  // "FixedDamage", "Attack%" …
    float value = 0;           // below 0 is damage
    float updatetime = 0;      // of one that comes again and again: seconds between two,
    float current_time = 0;    // and when the last one was due
  };
  virtual void OnStart() {}
  virtual void OnResetBuffTime() {}  // at the start too
  virtual void OnRemove() {}
  virtual float OnValue(float value) const { return value; }
  virtual void ExcuteBuff(const BuffData& data);

  EntityBase& Carrier() const { return *m_Entity; }
  const TableTool::Buff_alone& Row() const { return *buff_data; }
  float Arg(size_t i) const;                         // of the row; 0 where there is none
  void Strike(EntityBase& whom, float value) const;  // or heal it, as its source

  std::vector<float> args;  // what the sender said

 private:
  void InitEffects();
  void CreateEffect();
  void ExcuteFirstEffects();
  void Excute_Thunder();
  void Stun();
  void ChangeCarrier(bool again);
  bool Read(std::string_view text, bool periodic, BuffData& effect) const;
  float GetValue(const BuffData& data) const;
  float ExcuteElement(float value) const;

  const TableTool::Buff_alone* buff_data = nullptr;
  engine::Ref<EntityBase> m_Entity;
  engine::Ref<EntityBase> m_Target;  // who has sent it, if anybody
  std::vector<BuffData> mEffects;
  float startTime = 0, endTime = 0;  // game time
  bool isEnd = false, removed_ = false;
  bool shows_ = false, acts_ = false;  // a stun may fail: then it has an effect at most
  core::Undo onBody_;
};
