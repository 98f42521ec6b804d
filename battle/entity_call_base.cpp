/*
 * Runs the life of entities that act through a behaviour object, mostly on behalf of a parent, and
 * keeps the parent's books about them. A family's OnInit calls Begin, which makes the move and
 * attack controls and enters the entity in the battle's list. From then on the frame update drives
 * the attack, the fixed update drives movement, and both stop at death. Companions also listen for
 * the change of room, where they either move to their owner or are removed. Teardown runs from the
 * derived class down to the base, so each level ends its own links before the behaviour goes.
 */
#include "battle/entity_call_base.h"

#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "battle/special_entities.h"
#include "core/ask.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/lists.h"
#include "engine/physics.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "tables/characters.h"
#include "tables/registry.h"

using engine::Object;
using engine::Vec3;

namespace {

constexpr int kVanishes = 3100008;  // effect
constexpr float kWidest = 0.3f;     // of pets, from their middle

}  // namespace

// --- what acts by itself ---

void EntityCallBase::OnCreateModel() {
  // Make may give nothing for a ClassID, so each use of m_AIBase tests it first.
  m_AIBase = core::Ask<battle::Behaviours>().Make(ClassID);
  if (m_AIBase) m_AIBase->Init(*this);
}

// The controls are made and bound before the entity is listed, so whoever gets it from the list
// finds them ready. A family that names neither touchable nor bar starts with its collider off and
// its bar hidden.
void EntityCallBase::Begin(const Family& family) {
  m_MoveCtrl = engine::MakeOwn<MoveControl>();
  m_AttackCtrl = engine::MakeOwn<AttackControl>();
  m_MoveCtrl->Init(*this);
  m_AttackCtrl->Init(*this);
  (GameLogic::Release()->Entity().*family.list)(*this);
  // This tests whether a facing was given, not its value: the towers' 0 is a real angle and is
  // applied.
  if (family.facing) m_AttackCtrl->SetRotate(*family.facing);
  if (!family.touchable) SetCollider(false);
  if (!family.bar) ShowHP(false);
}
void EntityCallBase::StartInit() {
  const SpecialEntity& special = SpecialEntity::Of(ClassID);
  if (special.effect != 0) PlayEffect(special.effect);
  // 0 means no weapon at all; kOwn takes the one in the entity's own data row, and any other value
  // is itself the weapon's id.
  if (special.weapon != 0) InitWeapon(special.weapon == SpecialEntity::kOwn ? m_Data->WeaponID : special.weapon);
}

void EntityCallBase::UpdateProcess(float delta) {
  EntityBase::UpdateProcess(delta);
  if (!GetIsDead() && m_AttackCtrl) m_AttackCtrl->UpdateProgress();
}
void EntityCallBase::UpdateFixed() {
  if (!GetIsDead() && m_MoveCtrl) m_MoveCtrl->UpdateProgress();
}
void EntityCallBase::RemoveMove() {
  if (m_AIBase) m_AIBase->RemoveMove();
}
void EntityCallBase::OnDeadBefore() {
  EntityBase::OnDeadBefore();
  SetCollider(false);
  if (m_AIBase) m_AIBase->DeadBefore();
}
void EntityCallBase::OnDeInitLogic() {
  // The cast gives null both without a parent and for a parent that is no EntityCallBase, so only
  // a parent with a behaviour of its own hears that the call is gone.
  auto* summoner = dynamic_cast<EntityCallBase*>(Parent());
  if (summoner && summoner->GetAI()) summoner->GetAI()->RemoveCall(ClassID, position());
  // The member is emptied before DeInit runs, so code called from there finds no AI, and a second
  // teardown does nothing.
  if (auto ai = std::exchange(m_AIBase, nullptr)) ai->DeInit();
}

// --- companions ---

void EntityCompanion::OnInit() {
  GameManager& game = GameLogic::Release()->Game();
  following_.Subscribe(game, game.OnGotoNextRoom, {this, &EntityCompanion::OnGotoNextRoom});
}
void EntityCompanion::OnDeInitLogic() {
  // Ended before the base tears down, so a change of room can no longer reach a companion that is
  // half gone.
  following_.End();
  EntityCallBase::OnDeInitLogic();
}

// --- pets ---

void EntityBabyBase::OnInit() {
  m_BabyData = Tables().Character_Baby().GetBeanById(std::to_string(ClassID));
  Begin({.list = &EntityManager::SetBaby, .touchable = true});
  EntityCompanion::OnInit();
  UpdateAttributes();
  // Has the last word over the touchable that Begin got: the collider stays on only if there is an
  // owner whose data says so.
  SetCollider(Parent() && Parent()->m_EntityData->GetBabyResistBullet());
  mHitCtrl->RemoveColliders();
}

// Beside its owner, a little further into the room.
void EntityBabyBase::OnGotoNextRoom() {
  if (!Parent()) return;
  // The distance is at most 1, and GetFree then settles the spot with the pet's half width in
  // mind.
  float angle = GameLogic::Random(-80.f, 80.f), distance = GameLogic::Random(0.f, 1.f);
  Vec3 place = Parent()->position() + Vyx::Util::Utils::GetDirection(angle) * distance;
  SetPosition(GameLogic::Map().GetFree(place, kWidest));  // in a run that goes on the owner stands at the far wall
}

// Takes back the earlier modifiers before it applies the owner's present ones, so repeated calls
// don't stack them. Without a parent the pet ends up with none.
void EntityBabyBase::UpdateAttributes() {
  RemoveAlreadyAddAttributes();
  if (!Parent()) return;
  for (const std::string& modifier : Parent()->m_EntityData->mBabyAttributes) {
    // This record is what RemoveAlreadyAddAttributes undoes later; a modifier applied without it
    // would stay for good.
    m_EntityData->mSelfAttributes.push_back(modifier);
    m_EntityData->ExcuteAttributes(modifier);
  }
}

void EntityBabyBase::RemoveAlreadyAddAttributes() {
  for (const std::string& modifier : std::exchange(m_EntityData->mSelfAttributes, {})) {
    auto data = TableTool::Goods_goods::GetGoodData(modifier);
    // Undone by applying the opposite: a modifier worth 500 is applied again as -500.
    m_EntityData->ExcuteAttributes(data.goodType, engine::Times(data.value, -1));
  }
}

void EntityBabyBase::UpdateSkillIds() {
  if (!Parent()) return;
  for (int id : Parent()->m_EntityData->mBabySkillIds) AddSkill(id);
}

// --- helpers that skills raise ---

void EntityPartBodyBase::OnInit() {
  Begin({.list = &EntityManager::SetPartBody});
  EntityCompanion::OnInit();
  m_EntityData->Modify_Invincible(true);
}
void EntityPartBodyBase::StartInit() {
  EntityCallBase::StartInit();
  if (m_Body && m_Body->EffectMask) GameLogic::PlayEffect(kVanishes, m_Body->EffectMask->Position());
}
void EntityPartBodyBase::UpdateProcess(float delta) {
  EntityCallBase::UpdateProcess(delta);
  if (endTime_ <= 0 || Vyx::Util::Updater::AliveTime() < endTime_) return;
  // Cleared first, so the time limit asks for the removal once even if further updates follow.
  // With SetAliveTime(5) at time 12, the first update at 17 or later gets here.
  endTime_ = 0;
  GameLogic::Release()->Entity().RemovePartBody(*this);
}
void EntityPartBodyBase::OnGotoNextRoom() {
  if (SpecialEntity::Of(ClassID).Is(SpecialEntity::FollowsOwner) && Parent()) {
    Vec3 owner = Parent()->position();
    float x = GameLogic::Random(-2.f, 2.f), z = GameLogic::Random(0.f, 2.f);
    return SetPosition({owner.x + x, 0, owner.z + z});
  }
  // Must be set before the removal, because OnDeInitLogic reads it to leave out the vanishing
  // effect.
  leavesWithRoom_ = true;
  GameLogic::Release()->Entity().RemovePartBody(*this);
}
void EntityPartBodyBase::TouchedBy(EntityBase& entity) {
  if (GetIsDead() || GameLogic::IsSameTeam(&entity, this)) return;
  // Damage is negative throughout, hence the minus before the body hit.
  GameLogic::SendHit_Body(&entity, this, -m_EntityData->GetBodyHit());
  GameLogic::Release()->Entity().RemovePartBody(*this);
}
void EntityPartBodyBase::OnDeInitLogic() {
  if (Parent()) Parent()->m_Orbits.RemoveRotateFollow(*this);
  // Emptied before it is called, so it can't run twice. For helpers from CreatePartBody it lowers
  // the owner's count and frees a place for the next one.
  std::exchange(OnRemoveEvent, nullptr)(ClassID);
  if (!leavesWithRoom_) GameLogic::PlayEffect(kVanishes, position());
  EntityCompanion::OnDeInitLogic();
}

void EntityTouch::TriggerBegin(const engine::Contact& contact) {
  const LayerManager& layers = LayerManager::Get();
  EntityBase* entity = EntityManager::GetEntityByChild(contact.object);
  int layer = contact.object.Layer();
  // The trigger sits on a child object, so the helper is looked up one level above.
  Object* above = GetObject().Parent();
  auto* helper = above ? above->Get<EntityPartBodyBase>() : nullptr;
  if (entity && helper && (layer == layers.Player || layer == layers.Fly)) helper->TouchedBy(*entity);
}

// --- towers ---

void EntityTowerBase::OnInit() { Begin({.list = &EntityManager::AddTower, .facing = 0}); }

// --- their owner ---

void EntityBase::AddBabySkillID(int id) {
  // Searches from the back, so the newest skill with this id lends its arguments; if there is
  // none, defaults are used.
  auto made = std::find_if(skills_.rbegin(), skills_.rend(), [&](const Skill& one) { return one.id == id; });
  babySkills_.emplace_back(id, made == skills_.rend() ? SkillArgs{} : made->args);
}
void EntityBase::RemoveBabySkillID(int id) { core::EraseFirst(babySkills_, id, &std::pair<int, SkillArgs>::first); }
void EntityBase::BabiesClone() {
  // Looping over babySkills_ itself would let the additions invalidate the iterators.
  auto present = babySkills_;  // each of them adds one
  for (auto& [id, args] : present) AddSkillOverLying(id, args);
}

Vec3 EntityBase::GetBabyGroundPos(int index) {
  static constexpr Vec3 kPlaces[] = {{-2, 0, 0}, {-1.5f, 0, -1.5f}, {0, 0, -1.5f}, {1.5f, 0, -1.5f}, {2, 0, 0}};
  // Negative indices count as 0 and large ones wrap round the five places: 7 gives place 2,
  // straight behind at z -1.5.
  return kPlaces[std::max(index, 0) % std::size(kPlaces)];
}

EntityPartBodyBase* EntityBase::CreatePartBody(int partbodyid, Vec3 pos, float time) {
  constexpr int kFirst = 1801, kLast = 1807;
  // Id 1801 may exist 10 times at once and 1802 to 1807 8 times each; any other id gets 0 and so
  // is refused below.
  int most = partbodyid == kFirst ? 10 : partbodyid > kFirst && partbodyid <= kLast ? 8 : 0;
  if (partBodies_[partbodyid] >= most) return nullptr;
  Object* node = engine::MakeFrom("Game/PartBody/PartBodyNode" + std::to_string(partbodyid), GameNode::m_Battle);
  auto* body = node ? node->Get<EntityPartBodyBase>() : nullptr;
  if (!body) return nullptr;
  ++partBodies_[partbodyid];
  body->GetObject().SetLocalPosition(pos);
  // The parent is set before Init, so that code running during Init can already ask for it.
  body->SetParent(this);
  body->Init(partbodyid);
  if (time > 0) body->SetAliveTime(time);
  body->OnRemoveEvent = {this, [this](int id) { --partBodies_[id]; }};
  return body;
}
