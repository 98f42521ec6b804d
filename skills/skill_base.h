// Skills at work on an entity: the hero's choices, what items and pets bring, what monsters have from birth.
//
// A skill (a row of Skill_skill) changes attributes, sends buffs, gives the owner's bullets debuffs, and brings effects
// (rows of Skill_alone). What an effect does is a rule: one function that begins it all. Whatever it begins belongs to
// the effect and ends with it:
//
//   {"SkillAlone1002", [](SkillAloneBase& skill) {  // each dodge brings a buff
//      int buffid = skill.Int(0);
//      skill.On(skill.Owner().OnMiss, [&skill, buffid] { skill.SendBuff(skill.Owner(), buffid); });
//    }},
//
// The rules stand in effects_*.cpp.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/entity_base.h"
#include "battle/entity_parts.h"
#include "core/undo.h"
#include "tables/goods.h"

namespace TableTool {
struct Skill_alone;
}

class BulletBase;

class SkillAloneBase : public engine::Live {
 public:
  using Rule = void (*)(SkillAloneBase& skill);

  SkillAloneBase(std::string_view name, Rule rule);
  void Install(EntityBase& entity, const TableTool::Skill_skill& skilldata, const TableTool::Skill_alone& skill,
               const SkillArgs& args);
  void Uninstall();  // once

  // --- what a rule knows ---
  const std::string ClassName;                          // "SkillAlone1014"
  const int ClassID;                                    // its last four digits
  const TableTool::Skill_skill* m_SkillData = nullptr;  // the skill that brings it
  const TableTool::Skill_alone* m_Data = nullptr;       // its own row
  SkillArgs args;                                       // what the skill was installed with
  EntityBase& Owner() const { return *m_Entity; }
  EntityData& Data() const { return *m_Entity->m_EntityData; }

  // The skill's arguments. One that is missing or no number is reported, and all that the rule begins is taken back.
  float Float(size_t i) { return Number<float>(SkillArguments(), i); }
  int Int(size_t i) { return Number<int>(SkillArguments(), i); }
  int64_t Long(size_t i) { return Number<int64_t>(SkillArguments(), i); }
  std::string_view Text(size_t i);
  TableTool::Goods_goods::GoodData Modifier(size_t i);
  const std::vector<std::string>& SkillArguments() const;
  // Those of the effect's own row.
  float OwnFloat(size_t i) { return Number<float>(OwnArguments(), i); }
  int64_t OwnLong(size_t i) { return Number<int64_t>(OwnArguments(), i); }
  // How many there must be.
  bool HasArguments(size_t least, size_t most = size_t(-1));
  bool IsUsable() const { return usable_; }
  void Unusable(const std::string& why);

  // --- what a rule begins ---
  core::Undo undo;
  // Something happens to the owner, or in the room.
  template <class... Args, class F>
  void On(engine::CallbackList<void(Args...)>& event, F call) {
    On(Owner(), event, std::move(call));
  }
  template <class... Args, class F>
  void On(engine::Live& whose, engine::CallbackList<void(Args...)>& event, F call) {
    undo.Subscribe(whose, event, engine::Bound(this, [this, call = std::move(call)](Args... args) mutable {
                     engine::Keep<SkillAloneBase> self(this);
                     call(args...);
                   }));
  }
  void OnGotoNextRoom(std::function<void()> call);
  void EachFrame(std::function<void(float delta)> call);                            // while the game runs
  void Every(float seconds, std::function<void()> call);                            // first so long after the install
  void Change(std::string_view name, int64_t value) { Change(undo, name, value); }  // an attribute, as long as it lasts
  ActionBasic& Queue();  // its own; what waits there is dropped with it

  // --- what rules do ---
  void SendBuff(EntityBase& target, int buffid) const;
  EntityBase* Nearest(float range) const;        // of the living enemies, or none
  BulletBase* Shoot(int bullet, float heading);  // from the owner's middle
  EntityBabyBase* CreateBaby(int babyID);        // near the owner, not yet begun; none without a body for it
  // "Game/SkillPrefab/SkillAlone" with this behind it, from the pool; none, and a report, when there is no such object.
  engine::Object* Prefab(std::string_view name) const;
  engine::Object* Prefab() const { return Prefab(std::string_view(ClassName).substr(10)); }

  static int64_t GetAttack(EntityBase* entity, std::string_view att) {
    return GetAttack(entity, TableTool::Goods_goods::GetGoodData(att));
  }
  // "Attack + 100" is 100; "Attack% + 1.5" is 1.5 times the entity's own.
  static int64_t GetAttack(EntityBase* entity, const TableTool::Goods_goods::GoodData& data);

 private:
  template <class T>
  T Number(const std::vector<std::string>& list, size_t i);
  const std::vector<std::string>& OwnArguments() const;
  void Change(core::Undo& scope, std::string_view name, int64_t value);

  Rule rule_;
  engine::Ref<EntityBase> m_Entity;
  core::Undo base_;  // what the row itself gives
  engine::Own<ActionBasic> queue_;
  bool usable_ = true;
};

class SkillBase : public battle::Skill {
 public:
  void Install(EntityBase& entity, const TableTool::Skill_skill& data, const SkillArgs& args) override;
  void Uninstall() override;

 private:
  void UpdateAttributes(int symbol);

  engine::Ref<EntityBase> m_Entity;
  const TableTool::Skill_skill* m_Data = nullptr;
  std::vector<engine::Own<SkillAloneBase>> effects;
};
