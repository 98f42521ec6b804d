/*
 * Turns add and remove commands into running buffs on one entity, updates them, and ends them when
 * their time is over or the entity drops them. The row's OverType picks the list: with 0 a second
 * sending renews the running buff, otherwise it adds another. A buff leaves its list before its
 * Remove runs, so whatever that sets off no longer finds it there.
 */
#include "skills/buff_ctrl.h"

#include "battle/entity_base.h"
#include "skills/common.h"
#include "tables/characters.h"
#include "tables/registry.h"

void BuffCtrl::ExcuteCommend(EBattleAction action, const BattleData& data) {
  if (action == EBattleAction::EBattle_Action_Add_Buff) AddBuff(std::get<BattleStruct::BuffStruct>(data));
  if (action == EBattleAction::EBattle_Action_Remove_Buff) RemoveBuff(std::get<BattleStruct::BuffStruct>(data).buffId);
}

void BuffCtrl::AddBuff(const BattleStruct::BuffStruct& data) {
  auto* row = Tables().Buff_alone().GetBeanById(data.buffId);
  if (!row) {
    skills::ReportedOnce("BuffCtrl", "there is no buff {0}", data.buffId);
    return;
  }
  bool addsUp = row->OverType != 0;
  for (auto& one : mBuffs) {
    if (!addsUp && one->BuffID() == row->BuffID) return one->ResetBuffTime(false);
  }
  auto made = skills::Buffs().Make("BuffAlone", row->BuffID);
  if (!made) made = engine::MakeOwn<BuffAloneBase>();
  engine::Keep<BuffAloneBase> buff = made.get();  // it may kill its carrier as it begins, and so end itself
  (addsUp ? mOverBuffs : mBuffs).push_back(std::move(made));
  // It is in its list by now, so a command that arrives while it starts can already find it.
  buff->Init(*m_Entity, data, *row);
}

// Looks only among the buffs that are one of a kind; a number not found there changes nothing.
void BuffCtrl::RemoveBuff(int buffId) {
  auto found = std::find_if(mBuffs.begin(), mBuffs.end(), [&](auto& one) { return one->BuffID() == buffId; });
  if (found == mBuffs.end()) return;
  engine::Own<BuffAloneBase> buff = std::move(*found);
  mBuffs.erase(found);
  buff->Remove();
}

// Whatever a buff does may end others, bring new ones, and take this off its entity.
void BuffCtrl::OnUpdate(float) {
  engine::Keep<BuffCtrl> self(this);
  // The pass runs over a copy, because an update may add to the lists or take from them.
  pass_.clear();
  for (auto& one : mBuffs) pass_.emplace_back(one.get());
  for (size_t i = mOverBuffs.size(); i-- > 0;) pass_.emplace_back(mOverBuffs[i].get());
  for (auto& buff : pass_) {
    // An earlier buff of this pass may have ended this one.
    if (buff->Alive()) buff->OnUpdate();
  }
  pass_.clear();
  for (List* list : {&mBuffs, &mOverBuffs}) {
    for (size_t i = 0; i < list->size();) {
      if (!(*list)[i]->IsEnd()) {
        ++i;
        continue;
      }
      // The next buff moves into place i, so i stays: if the second of three ends, the third is
      // looked at next.
      engine::Own<BuffAloneBase> buff = std::move((*list)[i]);
      list->erase(list->begin() + long(i));
      buff->Remove();
    }
  }
}

void BuffCtrl::OnLeaveBody() {
  for (List* list : {&mBuffs, &mOverBuffs}) {
    for (auto& buff : *list) buff->LeaveBody();
  }
}
void BuffCtrl::OnBody() {
  for (List* list : {&mBuffs, &mOverBuffs}) {
    for (auto& buff : *list) buff->EnterBody();
  }
}
void BuffCtrl::OnRemove() {
  for (List* list : {&mBuffs, &mOverBuffs}) {
    for (auto& buff : std::exchange(*list, {})) buff->Remove();
  }
}
