/*
 * Passes what the rooms ask on to the battle that is running: to the hero, to the pools of used
 * objects and to the numbers of the run, all of which hang on BattleHub. The hero and the
 * ReleaseManager may be missing, so calls that need them test first and otherwise do nothing or
 * give null or 0. Hits of all sources are packed into a HitStruct and pass through Send, which
 * settles their type and sound and gives the target one command. Texts and effects are taken from
 * pools, and effects go back through EffectCache.
 */
#include "battle/game_logic.h"

#include "battle/battle_drop_data.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/attribute_doors.h"
#include "core/const_string.h"
#include "core/game_tools.h"
#include "core/layout_size.h"
#include "core/report.h"
#include "engine/clip_player.h"
#include "engine/graphics/camera.h"
#include "maps/room_map.h"
#include "tables/characters.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "tables/shop.h"

using engine::Object;

// These three are made with the hub, so SelfAttribute() and Map() hand out references without a
// test; self and release have to be tested.
BattleHub::BattleHub()
    : selfAttribute(std::make_unique<SelfAttributeData>()),
      map(std::make_unique<RoomMap>()),
      run(std::make_unique<BattleModuleData>()) {}
BattleHub::~BattleHub() = default;

// Without a camera the answer is the zero vector, which a caller can't tell from the lower left
// corner of the screen.
engine::Vec3 GameLogic::WorldToViewport(engine::Vec3 position) {
  auto* camera = GameNode::m_Camera ? GameNode::m_Camera->Get<engine::Camera>() : nullptr;
  return camera ? camera->WorldToViewport(position) : engine::Vec3{};
}
int BattleHub::Height() const { return GameLogic::Height(); }

// Builds a new set for shownHero at each call, so it is apart from selfAttribute, and a change to
// the result does not reach the battle.
std::shared_ptr<core::AttributeSet> BattleHub::SelfAttributeShow() const {
  auto shown = std::make_shared<SelfAttributeData>();
  shown->InitShown(shownHero);
  return shown;
}

void BattleHub::GetOnePotion(int item) {
  auto* potion = Tables().Shop_item().GetBeanById(item);
  // Hero and row are tested again in each round, so an unknown item does nothing, and the loop
  // ends if an effect takes the hero away.
  for (size_t i = 0; self && potion && i < potion->EffectArgs.size(); ++i) {
    self->m_EntityData->ExcuteAttributes(potion->EffectArgs[i]);
  }
}
void BattleHub::BattleInInitSkill(int skill) {
  if (self) self->BattleInInitSkill(skill);
}
void BattleHub::LearnSkill(int skill) {
  if (self) self->LearnSkill(skill);
}
void BattleHub::BattleInGetGoods(int good) {
  if (self) self->BattleInGetGoods(good);
}
void BattleHub::AddEquipInternal(const LocalSave::EquipOne& one) { run->AddEquipInternal(one); }
void BattleHub::BattleAdUsed() { run->Battle_ad_use(); }
void BattleHub::SetCurrentExpLevel(float exp, int level) {
  if (self) self->SetLevel(exp, level);
}
// It is 0 without a hero, so test it before dividing by it.
int64_t BattleHub::MaxHP() const { return self ? self->m_EntityData->MaxHP : 0; }
void BattleHub::ChangeHPMust(int64_t change) {
  if (self) self->ChangeHPMust(nullptr, change);
}

// The last argument has no name and no influence here.
void BattleHub::ExcuteAttributes(EntityBase& entity, std::string_view goodType, int64_t value, bool) {
  if (entity.m_EntityData) entity.m_EntityData->ExcuteAttributes(goodType, value);
}

namespace GameLogic {
namespace {

BattleHub& Hub() { return BattleHub::Get(); }

// Works on its own copy of the hit. Any amount above 0 becomes Add whatever type was asked: a Crit
// of 25 arrives as Add, a Crit of -25 stays Crit, and 0 keeps its type. The sound -1 is replaced
// by the target's HittedEffectID, or by 0 if the target has no row.
void Send(EntityBase* target, HitStruct hit) {
  if (!target) return;
  if (hit.before_hit > 0) hit.type = HitType::Add;
  if (hit.soundid == kTargetsSound) hit.soundid = target->m_Data ? target->m_Data->HittedEffectID : 0;
  target->ExcuteCommend(EBattleAction::EBattle_Action_Hitted_Once, hit);
}

// The set in the hub remembers each name, so an effect that is asked for again and again is
// reported once. Ids, written as text, and paths share this set.
Object* MissingEffect(std::string_view what) {
  if (!Hub().missingEffects.emplace(what).second) return nullptr;
  return core::Reported("GameLogic", "PlayEffect[{0}] is null.", what);
}

// A text over an entity, from its pool.
template <class T>
T* MakeText(std::string_view path) {
  // Asks for the parent first, so that nothing is taken from the pool when there is no node to
  // hang it on.
  Object* object = GameNode::m_HP ? EffectGet(path) : nullptr;
  if (!object) return nullptr;
  GameTools::SetParentNormal(*object, *GameNode::m_HP);
  return object->Get<T>();
}

}  // namespace

// --- the battle ---

EntityBase* Self() { return Hub().self.get(); }
// Exists() comes first, so this can also be asked when there is no hub; many functions below rely
// on its null.
ReleaseManager* Release() { return BattleHub::Exists() ? Hub().release.get() : nullptr; }
SelfAttributeData& SelfAttribute() { return *Hub().selfAttribute; }
RoomMap& Map() { return *Hub().map; }

// Only Over has an effect, and only while a ReleaseManager is there; the other states are ignored.
void SetGameState(EGameState state) {
  if (state == EGameState::Over && Release()) Release()->Game().EndGame();
}

void SetInGame(bool gaming) {
  Hub().inGame = gaming;
  auto show = [](SceneNode& node, bool shown) {
    if (node) node->SetActive(shown);
  };
  show(GameNode::m_Camera, gaming);
  show(GameNode::m_Light, gaming);
  // Runs against the other two: this light is on exactly when the battle's camera and light are
  // off.
  show(GameNode::m_LightChar, !gaming);
}

// --- effects ---

Object* EffectGet(std::string_view path) { return Release() ? Release()->Effect().Get(path) : nullptr; }

// Two pools give effects out, and an object must return to its own. The map pool knows what it has
// given; whatever it does not know goes to the other. Without a battle there is no pool left, so
// the object is destroyed.
void EffectCache(Object* object) {
  if (!object) return;
  if (!Release()) {
    Destroy(object);
  } else if (Release()->MapEffect().HasGiven(*object)) {
    Release()->MapEffect().Cache(object);
  } else {
    Release()->Effect().Cache(object);
  }
}

Object* EntityGet(std::string_view path) { return Release() ? Release()->EntityCache().Get(path) : nullptr; }
void EntityCache(Object* object, int maxcount) {
  // The limit is raised to 0 before the cast, as -1 would otherwise turn into a huge size_t and
  // lift the limit.
  if (Release()) Release()->EntityCache().Cache(object, size_t(std::max(0, maxcount)));
}

// Id 0 stands for no effect and is passed over silently, as is a call outside a battle. An id
// without a row and a row whose path gives no object are both reported under the id.
Object* MapEffect(int fxId) {
  if (fxId == 0 || !Release()) return nullptr;
  auto* row = Tables().Fx_fx().GetBeanById(fxId);
  Object* effect = row ? Release()->MapEffect().Get(row->Path) : nullptr;
  return effect ? effect : MissingEffect(std::to_string(fxId));
}
Object* PlayEffect(int fxId, engine::Vec3 position) {
  Object* effect = MapEffect(fxId);
  if (effect) effect->SetPosition(position);
  return effect;
}
Object* PlayEffect(std::string_view path, Object& parent) {
  Object* effect = EffectGet(path);
  // Null is normal when no battle runs, so a miss is reported only when there is one.
  if (!effect) return Release() ? MissingEffect(path) : nullptr;
  effect->SetParent(&parent);
  // An object from the pool may still have the place and size of its last use. Both are measured
  // from the parent, so they are set after it; the rotation is left as it is.
  effect->SetLocalPosition({});
  effect->SetLocalScale({1, 1, 1});
  return effect;
}

// --- hits ---

void SendHit_Bullet(EntityBase* target, EntityBase* source, int64_t hit, HitType type, const HitBulletStruct& bullet,
                    int soundid) {
  // The only hit whose type the caller chooses and that carries bulletdata.
  Send(target, {.source = source,
                .before_hit = hit,
                .type = type,
                .bulletdata = bullet,
                .sourcetype = HitSourceType::eBullet,
                .soundid = soundid});
}
void SendHit_Trap(EntityBase* target, int64_t hit, int soundid) {
  Send(target, {.before_hit = hit, .sourcetype = HitSourceType::eTrap, .soundid = soundid});
}
void SendHit_Body(EntityBase* target, EntityBase* source, int64_t hit, int soundid) {
  // Drops 0 and above before Send could turn it into Add: -12 is sent, 0 gives no command at all.
  if (hit >= 0) return;
  Send(target, {.source = source, .before_hit = hit, .sourcetype = HitSourceType::eBody, .soundid = soundid});
}
void SendHit_Buff(EntityBase* target, EntityBase* source, int64_t hit, EElementType element, int buffid) {
  Send(target,
       {.source = source, .before_hit = hit, .sourcetype = HitSourceType::eBuff, .element = element, .buffid = buffid});
}
void SendHit_Skill(EntityBase* target, int64_t hit, int soundid) {
  Send(target, {.before_hit = hit, .sourcetype = HitSourceType::eSkill, .soundid = soundid});
}
// Sends back before_hit of the answered hit unchanged. The sourcetype is kept too, so an answer to
// a bullet still counts as eBullet, though without its bulletdata.
void SendHit_Rebound(EntityBase* target, EntityBase* source, const HitStruct& answered) {
  Send(target, {.source = source,
                .before_hit = answered.before_hit,
                .type = HitType::Rebound,
                .sourcetype = answered.sourcetype});
}
void Send_Recover(EntityBase* target, int64_t value) {
  // A target with bSettles set is not healed. For others the type is Add whatever the sign, while
  // Send by itself would set it only above 0.
  if (target && target->bSettles) return;
  Send(target, {.before_hit = value, .type = HitType::Add, .sourcetype = HitSourceType::eRecover});
}
// args is only a view, so the caller's array must live at least until this returns.
void SendBuff(EntityBase* target, EntityBase* source, int buffid, std::span<const float> args) {
  if (!target) return;
  target->ExcuteCommend(EBattleAction::EBattle_Action_Add_Buff, BattleStruct::BuffStruct{source, buffid, args});
}

// --- texts over entities ---

void CreateHPChanger(const EntityBase* from, EntityBase& to, const HitStruct& hit) {
  if (auto* text = MakeText<HPChanger>("Game/UI/HPChanger")) text->Init(to, hit);
  // The shake does not depend on the text. It needs a Crit by the hero through a bullet or a
  // touch; a Crit by a buff shows its text without shaking.
  bool shakes = hit.sourcetype == HitSourceType::eBullet || hit.sourcetype == HitSourceType::eBody;
  if (from && from->IsSelf() && hit.type == HitType::Crit && shakes) CameraShake(CameraShakeType::Crit);
}
void ShowHPMaxChange(int64_t change) {
  if (!Self() || Self()->bSettles) return;
  // Only shows the text and sends no hit. It fills real_hit, not before_hit as the senders do.
  CreateHPChanger(nullptr, *Self(), {.real_hit = change, .type = HitType::HPMaxChange});
}
void CreateSkillChanger(EntityBase& entity, int skillid) {
  if (auto* text = MakeText<SkillChanger>("Game/UI/SkillChanger")) text->Init(entity, skillid);
}

// Only the position curve depends on the type; scale and alpha are shared. A Crit gets 100016 for
// kPosition, but 100014 for kScale and 100015 for kAlpha, like any other hit.
const engine::Curve& GetHPChangerAnimation(HitType type, HPChangerCurve curve) {
  int position = type == HitType::HeadShot ? 100017 : type == HitType::Crit ? 100016 : 100013;
  int id = curve == kPosition ? position : curve == kScale ? 100014 : 100015;
  return Tables().Curve_curve().GetCurve(id);
}

void CameraShake(CameraShakeType type) {
  // In the order of CameraShakeType, whose number is the index: a new type needs its clip at the
  // same place.
  static constexpr const char* kClips[] = {"CamShake_Crit", "CamShake_BridgeDown", "CamShake_FirstDrop",
                                           "CamShake_EquipDrop", "CamShake_Last"};
  if (!Release() || Release()->Game().roomState != RoomState::Runing || !GameNode::m_CameraAni) return;
  if (auto* player = GameNode::m_CameraAni->Get<engine::ClipPlayer>()) player->Play(kClips[int(type)]);
}

// --- small rules ---

EElementType GetElement(std::string_view attribute) {
  namespace GoodsType = ConstString::GoodsType;
  // Compares the whole text; anything but these four names gives eNone.
  return attribute == GoodsType::Att_Fire      ? EElementType::eFire
         : attribute == GoodsType::Att_Poison  ? EElementType::ePoison
         : attribute == GoodsType::Att_Thunder ? EElementType::eThunder
         : attribute == GoodsType::Att_Ice     ? EElementType::eIce
                                               : EElementType::eNone;
}

// Splits the amount into tens and ones: 37 gives three eExp02 and then seven eExp01, ten drops in
// all. Zero or less gives an empty list, as both counts are held at 0.
std::vector<BattleDropData> GetExpList(int exp) {
  std::vector<BattleDropData> list(size_t(std::max(0, exp / 10)), {FoodType::eExp, FoodOneType::eExp02});
  list.resize(list.size() + size_t(std::max(0, exp % 10)), {FoodType::eExp, FoodOneType::eExp01});
  return list;
}

// Works on a set of its own, so no living monster changes. The modifiers are those at the time of
// the call, so the result may differ from room to room.
int64_t GetMaxHP(int entityid) {
  EntityAttributeBase set(entityid);
  for (const std::string& modifier : BattleModuleData::Get().GetMonsterTmxAttributes()) set.Excute(modifier);
  return set.HPValue.Value();
}

}  // namespace GameLogic
