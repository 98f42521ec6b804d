/*
 * Puts skills on an entity and takes them off again. SkillBase applies a row's attributes, makes
 * its effects and sends its buffs and debuffs, and Uninstall reverses these. A SkillAloneBase
 * keeps two undo scopes: base_ for what its row gives, undo for what its rule begins. Install
 * fills base_, runs the rule and then looks at usable_, so a bad argument met on the way cancels
 * the rule's work but leaves the row's. The other methods serve the rules: readers that report bad
 * arguments, and starters that enter their own end in undo.
 */
#include "skills/skill_base.h"

#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/clocks.h"
#include "core/text.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "skills/common.h"
#include "skills/effects.h"
#include "tables/registry.h"
#include "tables/skills.h"

using TableTool::Goods_goods;

// --- skills ---

void SkillBase::Install(EntityBase& entity, const TableTool::Skill_skill& data, const SkillArgs& args) {
  m_Entity = &entity;
  m_Data = &data;
  UpdateAttributes(1);
  for (int id : data.Effects) {
    auto effect = skills::MakeEffect(id);
    auto* row = Tables().Skill_alone().GetBeanById(id);
    // An unknown effect is reported and skipped; the skill's other effects, attributes and buffs
    // still come.
    if (!effect || !row) {
      skills::ReportedOnce("SkillBase", "skill {0}: there is no effect {1}", data.SkillID, id);
      continue;
    }
    // Stored before it is installed, so the list already owns an effect whose rule ends itself
    // during Install, as SkillAlone3001 can.
    effects.push_back(std::move(effect));
    effects.back()->Install(entity, data, *row, args);
  }
  for (int id : data.Buffs) GameLogic::SendBuff(&entity, nullptr, id);
  for (int id : data.Debuffs) entity.AddDebuff(id);
  if (data.LearnEffectID != 0 && !entity.bSettles) entity.PlayEffect(data.LearnEffectID);
}

void SkillBase::Uninstall() {
  if (!m_Entity) return;
  EntityBase& entity = *m_Entity;
  UpdateAttributes(-1);
  // Last installed, first removed: a later effect may have built on what an earlier one changed.
  for (size_t i = effects.size(); i-- > 0;) effects[i]->Uninstall();
  for (int id : m_Data->Debuffs) entity.RemoveDebuff(id);
  for (int id : m_Data->Buffs) {
    entity.ExcuteCommend(EBattleAction::EBattle_Action_Remove_Buff, BattleStruct::BuffStruct{&entity, id, {}});
  }
  effects.clear();
}

// Adds the row's attributes with symbol 1 and takes them off with -1: a value of 50 goes in as 50
// and comes out as -50. The texts are parsed anew both times, so the row must not change in
// between.
void SkillBase::UpdateAttributes(int symbol) {
  for (const std::string& text : m_Data->Attributes) {
    Goods_goods::GoodData change = Goods_goods::GetGoodData(text);
    m_Entity->m_EntityData->ExcuteAttributes(change.goodType, engine::Times(change.value, symbol));
  }
}

// --- their effects ---

SkillAloneBase::SkillAloneBase(std::string_view name, Rule rule)
    : ClassName(name),
      ClassID(engine::ParseNumber(name.substr(std::max<size_t>(name.size(), 4) - 4), 0)),
      rule_(rule) {}

void SkillAloneBase::Install(EntityBase& entity, const TableTool::Skill_skill& skilldata,
                             const TableTool::Skill_alone& skill, const SkillArgs& with) {
  m_Entity = &entity;
  m_SkillData = &skilldata;
  m_Data = &skill;
  args = with;
  if (engine::Object* effect = skills::AttachEffect(entity, skill.CreateEffectID)) {
    // The attached object goes back to the pool when base_ ends, not when the rule's undo does.
    base_.Add(*effect, [effect] { GameLogic::EffectCache(effect); });
  }
  for (const std::string& text : skill.Attributes) {
    Goods_goods::GoodData change = Goods_goods::GetGoodData(text);
    Change(base_, change.goodType, change.value);
  }
  if (rule_) rule_(*this);
  // A rule runs to its end even after a bad argument, so what it began with the substitute 0 is
  // taken back here.
  if (!usable_) undo.End();
}

void SkillAloneBase::Uninstall() {
  // The rule's work ends before the row's attributes go, the reverse of the order in Install.
  undo.End();
  base_.End();
}

void SkillAloneBase::Change(core::Undo& scope, std::string_view name, int64_t value) {
  Data().ExcuteAttributes(name, value);
  // The undo holds its own copy of the name, because the view may point to text that is gone by
  // then. It adds the negated value instead of restoring an old one, so changes made by others in
  // the meantime survive.
  scope.Add(Owner(),
            [this, name = std::string(name), value] { Data().ExcuteAttributes(name, engine::Times(value, -1)); });
}

// --- arguments ---

const std::vector<std::string>& SkillAloneBase::SkillArguments() const { return m_SkillData->Args; }
const std::vector<std::string>& SkillAloneBase::OwnArguments() const { return m_Data->Args; }

void SkillAloneBase::Unusable(const std::string& why) {
  // Only the first reason is reported, and nothing sets usable_ back to true.
  if (std::exchange(usable_, false)) skills::ReportedOnce(ClassName, "{0}", why);
}

// An index past the end and a text that is no number end alike: the effect becomes unusable and
// the answer is 0. With the arguments {"5"}, Int(0) gives 5 and Int(1) reports and gives 0. Rules
// can therefore read on without a check, but must bear a 0 until Install cancels them.
template <class T>
T SkillAloneBase::Number(const std::vector<std::string>& list, size_t i) {
  auto number = i < list.size() ? engine::ParseNumber<T>(list[i]) : std::nullopt;
  const char* type = std::is_same_v<T, float> ? "float" : "int";
  if (!number)
    Unusable(Vyx::Util::Utils::FormatString("SkillID:{0} args[{1}] is not a {2} type.", m_SkillData->SkillID, i, type));
  return number.value_or(0);
}
// The header's inline readers call Number while its body stands only here. Without these three
// instantiations other files that use them would not link; a reader of a new type needs its own.
template float SkillAloneBase::Number<float>(const std::vector<std::string>&, size_t);
template int SkillAloneBase::Number<int>(const std::vector<std::string>&, size_t);
template int64_t SkillAloneBase::Number<int64_t>(const std::vector<std::string>&, size_t);

std::string_view SkillAloneBase::Text(size_t i) {
  if (i < SkillArguments().size() && !SkillArguments()[i].empty()) return SkillArguments()[i];
  Unusable(Vyx::Util::Utils::FormatString("SkillID:{0} args[{1}] is null.", m_SkillData->SkillID, i));
  return {};
}

Goods_goods::GoodData SkillAloneBase::Modifier(size_t i) {
  std::string_view text = Text(i);
  Goods_goods::GoodData change = text.empty() ? Goods_goods::GoodData() : Goods_goods::GetGoodData(text);
  // For an empty text this call adds no second report, since Text has already marked the effect
  // unusable.
  if (change.goodType.empty()) {
    Unusable(Vyx::Util::Utils::FormatString("SkillID:{0} args[{1}] is invalid.", m_SkillData->SkillID, i));
  }
  return change;
}

bool SkillAloneBase::HasArguments(size_t least, size_t most) {
  size_t count = SkillArguments().size();
  if (count >= least && count <= most) return true;
  using Vyx::Util::Utils::FormatString;
  Unusable(least == most ? FormatString("SkillID:{0} args.length:{1} != {2}", m_SkillData->SkillID, count, least)
                         : FormatString("{0} m_SkillData.Args.Length = {1}", ClassName, count));
  return false;
}

// --- what a rule begins ---

void SkillAloneBase::OnGotoNextRoom(std::function<void()> call) {
  if (!GameLogic::Release()) return;
  GameManager& game = GameLogic::Release()->Game();
  On(game, game.OnGotoNextRoom, std::move(call));
}

void SkillAloneBase::EachFrame(std::function<void(float)> call) { undo.EachFrame({this, std::move(call)}); }

void SkillAloneBase::Every(float seconds, std::function<void()> call) {
  if (seconds <= 0) skills::ReportedOnce(ClassName, "SkillID:{0} has a period of {1}", m_SkillData->SkillID, seconds);
  int64_t clock = Vyx::Util::TimeClock::Register(seconds, std::move(call));
  // The clock is registered outside this object, so it must be cancelled by its number or it would
  // go on calling into an ended effect.
  undo.Add([clock] { Vyx::Util::TimeClock::Unregister(clock); });
}

ActionBasic& SkillAloneBase::Queue() {
  // Made at the first call and shared by later ones, so its undo is entered just once.
  if (!queue_) {
    queue_ = engine::MakeOwn<ActionBasic>();
    queue_->Init();
    undo.Add(*queue_, [this] { queue_->DeInit(); });
  }
  return *queue_;
}

// --- what rules do ---

EntityBase* SkillAloneBase::Nearest(float range) const {
  return GameLogic::Release() ? GameLogic::Release()->Entity().GetNearEntity(Owner(), range, false) : nullptr;
}

void SkillAloneBase::SendBuff(EntityBase& target, int buffid) const {
  GameLogic::SendBuff(&target, m_Entity.get(), buffid);
}

BulletBase* SkillAloneBase::Shoot(int bullet, float heading) {
  return GameLogic::CreateBullet(&Owner(), bullet, Owner().position() + engine::Vec3{0, 1, 0}, heading);
}

engine::Object* SkillAloneBase::Prefab(std::string_view name) const {
  std::string path = "Game/SkillPrefab/SkillAlone" + std::string(name);
  engine::Object* object = GameLogic::EffectGet(path);
  // Without a running battle a missing object is no error, so nothing is reported.
  if (!object && GameLogic::Release()) skills::ReportedOnce(ClassName, "there is no {0}", path);
  return object;
}

EntityBabyBase* SkillAloneBase::CreateBaby(int babyID) {
  if (!m_Entity) return nullptr;
  engine::Object* body = engine::MakeFrom("Game/Baby/BabyNode" + std::to_string(babyID), GameNode::m_Battle);
  if (!body) return nullptr;
  engine::Object& made = *body;
  engine::Vec3 place = Owner().position();
  // Up to 2 units aside on x and z, and on the floor whatever the owner's height.
  float x = GameLogic::Random(-2.f, 2.f), z = GameLogic::Random(-2.f, 2.f);
  constexpr float kWidest = 0.3f;  // who stood in a wall stayed there until the next room
  made.SetPosition(GameLogic::Map().GetFree({place.x + x, 0, place.z + z}, kWidest));
  made.SetLocalRotation({});
  made.SetLocalScale({1, 1, 1});
  return made.Get<EntityBabyBase>();
}

// A plain "Attack" needs no entity; "Attack%" without one gives 0, as does any other attribute. A
// value of 150 on a base attack of 200 gives 200 * 150 / 100 = 300.
int64_t SkillAloneBase::GetAttack(EntityBase* entity, const Goods_goods::GoodData& data) {
  if (data.goodType == "Attack") return data.value;
  if (data.goodType != "Attack%" || !entity) return 0;
  return engine::ToLong(float(engine::Times(entity->m_EntityData->GetAttackBase(), data.value)) / 100);
}
