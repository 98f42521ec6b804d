/*
 * Runs one buff on its carrier, m_Entity, on behalf of its source, m_Target; either may be gone
 * later. Init sets the clock, carries out the first effects, applies the lasting changes and reads
 * the periodic effects, which OnUpdate then fires when due. Each change to the body registers its
 * own undo in onBody_, and Remove runs those once. Amounts pass through GetValue, OnValue and
 * ExcuteElement before they strike.
 */
#include "skills/buff_alone.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/line_ctrl.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/const_string.h"
#include "media/sound_manager.h"
#include "skills/common.h"
#include "tables/characters.h"

using engine::ParseNumber;
using TableTool::Goods_goods;
using Vyx::Util::Updater;
namespace GoodsType = ConstString::GoodsType;

namespace {

constexpr int kStun = 1;  // BuffType
constexpr int kLightning = 5000010;

// Always returns at least one part, since an empty text gives one empty part. Two separators in a
// row give an empty part between them. The parts are views into `text` and must not outlive it.
std::vector<std::string_view> Split(std::string_view text, char at) {
  std::vector<std::string_view> parts;
  for (size_t end; (end = text.find(at)) != text.npos; text.remove_prefix(end + 1))
    parts.push_back(text.substr(0, end));
  parts.push_back(text);
  return parts;
}

int64_t AttackOf(EntityBase& source) {
  const auto* weapon = source.m_Weapon ? source.m_Weapon->m_Data : nullptr;
  return source.m_EntityData->GetAttackBase(weapon ? weapon->Attack : 0);
}

// What the number of an effect is a share of; without an entry here it does nothing.
struct Kind {
  std::string_view name;
  // True hands the buff's source to `whole`, false its carrier.
  bool ofSource;
  int64_t (*whole)(EntityBase& entity);
};
// A whole of 1 makes the effect's number the amount itself. Read divides by 100 only if the name
// contains '%', so the name of a new share has to contain it.
constexpr Kind kKinds[] = {
    {"FixedDamage", false, [](EntityBase&) { return int64_t(1); }},
    {"HPRecover", false, [](EntityBase&) { return int64_t(1); }},
    {"Attack%", true,
     [](EntityBase& source) {
       int64_t attack = AttackOf(source);
       return attack != 0 ? attack : source.m_EntityData->GetBodyHit();  // of one that only touches
     }},
    {"AttackBase%", true, [](EntityBase& source) { return source.m_EntityData->attribute.AttackValue.ValueCount(); }},
    {"BodyHit%", true, [](EntityBase& source) { return int64_t(source.m_EntityData->GetBodyHit()); }},
    {"SourceHPMax%", true, [](EntityBase& source) { return source.m_EntityData->MaxHP; }},
    {"SourceHP%", true, [](EntityBase& source) { return source.m_EntityData->CurrentHP; }},
    {"TargetHPMax%", false, [](EntityBase& carrier) { return carrier.m_EntityData->MaxHP; }},
    {"HPRecover%", false, [](EntityBase& carrier) { return carrier.m_EntityData->MaxHP; }},
    {"TargetHP%", false, [](EntityBase& carrier) { return carrier.m_EntityData->CurrentHP; }},
    {"HPRecoverBase%", false, [](EntityBase& carrier) { return carrier.m_EntityData->attribute.GetHPBase(); }},
};

}  // namespace

// --- its life ---

int BuffAloneBase::BuffID() const { return buff_data->BuffID; }
float BuffAloneBase::Arg(size_t i) const { return i < buff_data->Args.size() ? buff_data->Args[i] : 0; }

void BuffAloneBase::Init(EntityBase& entity, const BattleStruct::BuffStruct& data, const TableTool::Buff_alone& row) {
  // The row is kept by pointer and must outlive the buff. These fields come first because the
  // calls below use them.
  buff_data = &row;
  m_Entity = &entity;
  m_Target = data.entity;
  args.assign(data.args.begin(), data.args.end());
  ResetBuffTime(true);
  InitEffects();
  if (!removed_) OnStart();
}

void BuffAloneBase::ResetBuffTime(bool force) {
  // A stun that is already running is not prolonged; only Init forces its clock to be set.
  if (buff_data->BuffType == kStun && !force) return;
  OnResetBuffTime();
  float seconds = float(buff_data->Time) / 1000;
  // A Time of 3000 lasts 3 s, but 1.5 s for ice on a boss. The delay below moves start and end
  // alike, so it does not shorten the buff.
  if (buff_data->Attribute == GoodsType::Att_Ice && Carrier().Type() == EntityType::Boss) seconds *= 0.5f;
  startTime = Updater::AliveTime() + float(buff_data->Delay_time);
  endTime = startTime + seconds;
}

// A Time of 0 means the buff never runs out by itself.
bool BuffAloneBase::IsEnd() const { return buff_data->Time != 0 && endTime <= Updater::AliveTime(); }

// One that has fallen behind catches up once a frame; what is due as the buff ends still happens.
void BuffAloneBase::OnUpdate() {
  float now = Updater::AliveTime();
  if (now < startTime || isEnd) return;
  for (size_t i = 0; i < mEffects.size() && !removed_; ++i) {
    // With a period of 0.5, a last time of 10 and now at 11.2, it fires and the last time becomes
    // 10.5. The next frame fires again and makes it 11, then it rests until 11.5. Adding the
    // period instead of taking the present time keeps the beat from drifting.
    if (mEffects[i].updatetime > now - mEffects[i].current_time) continue;
    ExcuteBuff(mEffects[i]);
    mEffects[i].current_time += mEffects[i].updatetime;
  }
  isEnd = IsEnd();
}

void BuffAloneBase::Remove() {
  // The flag is set before anything is undone, so a second call, even from within an undo, does
  // nothing.
  if (std::exchange(removed_, true)) return;
  onBody_.End();
  OnRemove();
}

// --- what it does as it begins ---

void BuffAloneBase::InitEffects() {
  bool stuns = buff_data->BuffType == kStun;
  // The chance is rolled once and kept for EnterBody. A buff that does not stun draws no random
  // number.
  shows_ = !stuns || GameLogic::Random(0, 100) < buff_data->DizzyChance;
  acts_ = shows_ && (!stuns || Carrier().m_EntityData->GetCanDizzy());
  if (shows_) CreateEffect();
  if (acts_) Stun();
  // Happens even if the stun was not rolled or the carrier cannot be stunned.
  ExcuteFirstEffects();
  if (!acts_ || removed_) return;  // they may have killed the carrier
  ChangeCarrier(false);
  for (const std::string& text : buff_data->Effects) {
    if (BuffData effect; Read(text, true, effect)) mEffects.push_back(effect);
  }
}

void BuffAloneBase::EnterBody() {
  // Uses the outcome stored by InitEffects: there is no new roll, the first effects are not
  // repeated and the periodic ones keep their times.
  if (shows_) CreateEffect();
  if (!acts_) return;
  Stun();
  ChangeCarrier(true);
}

void BuffAloneBase::CreateEffect() {
  engine::Object* effect = skills::AttachEffect(Carrier(), buff_data->FxId);
  if (effect) onBody_.Add(*effect, [effect] { GameLogic::EffectCache(effect); });
}

void BuffAloneBase::Stun() {
  if (buff_data->BuffType != kStun) return;
  // The undo is registered before the count goes up, so a removal set off by the next call would
  // already find it.
  onBody_.Add(Carrier(), [this] { Carrier().m_EntityData->UpdateDizzy(-1); });
  Carrier().m_EntityData->UpdateDizzy(1);
}

void BuffAloneBase::ChangeCarrier(bool again) {
  EElementType element = GameLogic::GetElement(buff_data->Attribute);
  BodyMask* body = Carrier().m_Body.get();
  if (body && (element == EElementType::eFire || element == EElementType::eIce)) {
    body->AddElement(element);
    onBody_.Add(*body, [body, element] { body->RemoveElement(element); });
  }
  for (const std::string& text : buff_data->Attributes) {
    Goods_goods::GoodData change = Goods_goods::GetGoodData(text);
    if (again && change.goodType.starts_with(GoodsType::HPRecover)) continue;  // it has healed already
    Goods_goods::GetAttribute(Carrier(), change);
    // The undo is the same change with its sign turned: +20 is taken back by -20.
    change.value = engine::Times(change.value, -1);
    onBody_.Add(Carrier(), [this, change] { Goods_goods::GetAttribute(Carrier(), change); });
  }
}

void BuffAloneBase::ExcuteFirstEffects() {
  // Thunder reads the same column in its own way, as terms that are gathered before anything
  // strikes.
  if (buff_data->Attribute == GoodsType::Att_Thunder) return Excute_Thunder();
  for (const std::string& text : buff_data->FirstEffects) {
    if (BuffData effect; !removed_ && Read(text, false, effect)) ExcuteBuff(effect);
  }
}

// Strikes the carrier, and all monsters around it.
void BuffAloneBase::Excute_Thunder() {
  float range = 0, self = 0, others = 0;
  for (const std::string& text : buff_data->FirstEffects) {
    Goods_goods::GoodData term = Goods_goods::GetGoodData(text);
    float value = float(term.value);
    // Shares are in ten-thousandths of the source's attack: 15000 with an attack of 200 gives 300.
    // Without a source the share terms are ignored and only the fixed ones count.
    float share = m_Target ? value / 10000 * float(m_Target->m_EntityData->GetAttackBase()) : 0;
    if (term.goodType == "SelfAttack%" && m_Target) self = share;
    if (term.goodType == "OtherAttack%" && m_Target) others = share;
    if (term.goodType == "SelfFixedDamage") self = value;
    if (term.goodType == "OtherFixedDamage") others = value;
    // Ranges add up, whereas a later damage term replaces an earlier one.
    if (term.goodType == "Range") range += value;
  }
  float strength = args.empty() ? 1 : args[0];
  // Taken before the first strike, because the carrier may be gone when the sound is played.
  engine::Vec3 place = Carrier().position();
  if (self != 0) Strike(Carrier(), self * strength);
  if (!m_Entity || !GameLogic::Release()) return;
  EntityManager::List around = GameLogic::Release()->Entity().GetRoundEntities(Carrier(), range, false);
  for (auto& one : around) {
    // Earlier strikes in this loop may have removed this neighbour or the carrier.
    if (!one || !m_Entity) continue;
    Strike(*one, others * strength);
    engine::Object* line = GameLogic::EffectGet("Effect/Attributes/ThunderLine");
    if (auto* bolt = line ? line->Get<ThunderLineCtrl>() : nullptr) bolt->UpdateEntity(Carrier(), *one);
  }
  if (!around.empty()) SoundManager::Get().PlayBattleSpecial(kLightning, place);
}

// --- one strike or heal ---

bool BuffAloneBase::Read(std::string_view text, bool periodic, BuffData& effect) const {
  // Expects a name, a sign and a number, the number being "period/value" for periodic effects.
  // "Attack% + 500/20" gives a value of 0.2, if the sign counts as 1, every 0.5 s. Split never
  // returns nothing, so front and back are valid before the sizes are checked.
  auto words = Split(text, ' ');
  auto numbers = Split(words.back(), '/');
  auto value = ParseNumber<float>(numbers.back()), period = ParseNumber<float>(numbers.front());
  if (words.size() != 3 || numbers.size() != (periodic ? 2 : 1) || !value || !period) {
    return skills::ReportedOnce("BuffAloneBase", "buff {0}: \"{1}\" is no effect.", BuffID(), text);
  }
  effect.hittype = words[0];
  effect.value = *value * float(Goods_goods::GetSymbol(words[1]));
  if (effect.hittype.find('%') != effect.hittype.npos) effect.value /= 100;
  effect.updatetime = periodic ? *period / 1000 : 0;
  // Counting starts now, so the first periodic strike comes a full period later.
  effect.current_time = Updater::AliveTime();
  return true;
}

void BuffAloneBase::ExcuteBuff(const BuffData& data) {
  float value = ExcuteElement(OnValue(GetValue(data)));
  // Amounts between -1 and 1 are dropped: 0.6 does nothing, -1.5 strikes.
  if (m_Entity && std::fabs(value) >= 1) Strike(Carrier(), value);
}

void BuffAloneBase::Strike(EntityBase& whom, float value) const {
  whom.m_EntityData->ExcuteBuffs(m_Target.get(), BuffID(), buff_data->Attribute, value);
}

float BuffAloneBase::GetValue(const BuffData& data) const {
  for (const Kind& kind : kKinds) {
    if (kind.name != data.hittype) continue;
    EntityBase* whose = kind.ofSource ? m_Target.get() : m_Entity.get();
    // A value of 0.2 on an attack of 300 gives 60. A source or carrier that is gone gives 0, as
    // does an unknown name, and ExcuteBuff then does nothing.
    return whose ? data.value * float(kind.whole(*whose)) : 0;
  }
  return 0;
}

// Who sets fires burns hotter for what it has learned.
float BuffAloneBase::ExcuteElement(float value) const {
  if (!m_Target) return value;
  const EntityAttributeBase& source = m_Target->m_EntityData->attribute;
  auto stronger = [value](const ValueBase& add, const ValueFloatBase& percent) {
    // Made for negative amounts, which subtracting pushes further down: -50 with an addition of 10
    // and 0.2 percent bonus becomes -60 * 1.2 = -72.
    return (value - float(add.Value())) * (1 + percent.Value());
  };
  if (buff_data->Attribute == GoodsType::Att_Fire) return stronger(source.Att_Fire_Add, source.Att_Fire_AddPercent);
  if (buff_data->Attribute == GoodsType::Att_Poison)
    return stronger(source.Att_Poison_Add, source.Att_Poison_AddPercent);
  return value;
}
