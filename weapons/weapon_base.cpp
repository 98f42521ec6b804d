/*
 * Ties a weapon to its owner and makes the bullets of its attacks. Init looks up the row and calls
 * Install, which notes each change to the owner and its animator in `installed`, so that UnInstall
 * can undo them together. An attack runs from OnAttack through CreateBullets and CreateBullet to
 * Aim. It is over for the entity once both the animation and the weapon's own action have ended,
 * in either order.
 */
#include "weapons/weapon_base.h"

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/report.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics.h"
#include "skills/change_energy_manager.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;
using engine::Vec3;

namespace {

constexpr int kKillingBullet = 5100;

// Of several that leave side by side, the outer ones begin no further out than the walls let them.
Vec3 Beside(Vec3 middle, Vec3 place, uint32_t walls) {
  constexpr float kShot = 0.25f;  // a little larger than they are
  Vec3 way = place - middle;
  float length = way.Length();
  auto hits = engine::Physics::Get().SweepSphere(middle, kShot, way, length, walls);
  return hits.empty() ? place : middle + way * (hits[0].distance / length);
}

}  // namespace

// --- life ---

void WeaponBase::Init(EntityBase& entity, int weaponid) {
  m_Entity = &entity;
  BulletID = ownBullet_ = weaponid;
  m_Data = Tables().Weapon_weapon().GetBeanById(weaponid);
  if (!m_Data) core::Reported("WeaponBase", "Weapon_weapon dont have [{0}]", weaponid);
  OnInit();
  Install();
}

void WeaponBase::Install() {
  // Both Init and the end of a stun come through here; the flag keeps a weapon that is already in
  // from being hooked up twice.
  if (std::exchange(bInit, true)) return;
  EntityBase& owner = *m_Entity;
  installed.Subscribe(owner, owner.OnDizzy, {this, &WeaponBase::OnDizzy});
  owner.WeaponHandUpdate();
  if (AnimatorBase* body = m_Data ? owner.m_AniCtrl.get() : nullptr) {
    auto play = [&](const char* state, std::string_view clip) {
      // The old clip is fetched as the undo is built, so this has to stand before the new one is
      // set.
      installed.Add(*body, [body, state, before = body->GetString(state)] { body->SetString(state, before); });
      body->SetString(state, clip);
    };
    play("AttackPrev", m_Data->AttackPrevString);
    play("AttackEnd", m_Data->AttackEndString);
    if (float speed = m_Data->AttackSpeed; speed > 0) {
      // The undo passes the inverse, 0.5 after a speed of 2, which is why a speed of 0 must not
      // get here. It copies `speed`, as it runs long after this call.
      installed.While(
          *body, [&] { body->InitWeaponSpeed(speed); }, [=] { body->InitWeaponSpeed(1 / speed); });
    }
  }
  installed.Subscribe(*this, OnAttackEndEndAction, {this, &WeaponBase::OnAttackEnd});
  installed.While(
      *this, [&] { action.Init(); }, [this] { action.DeInit(); });
  OnInstall();
}

void WeaponBase::UnInstall() {
  // Also ends the wait for the end of a stun, so a weapon taken away meanwhile does not come back.
  stunned_.End();
  mSeqPool.Clear();
  if (std::exchange(bInit, false)) installed.End();
}

// Monsters take a weapon anew for each attack. The hero keeps its own, and what that brings comes back.
void WeaponBase::OnDizzy(bool dizzy) {
  if (!dizzy && !stunned_.Empty()) {
    stunned_.End();
    Install();
  }
  if (!dizzy || !bDizzyRemove) return;
  UnInstall();
  EntityBase& owner = *m_Entity;
  // Only after UnInstall, which would end this subscription too.
  if (owner.IsSelf()) stunned_.Subscribe(owner, owner.OnDizzy, {this, &WeaponBase::OnDizzy});
}

void WeaponBase::SetFlying(bool fly) {
  Object* hand = m_Entity ? m_Entity->WeaponHand() : nullptr;
  auto* mesh = hand ? hand->GetBelow<engine::MeshRenderer>() : nullptr;
  if (mesh) mesh->OwnMaterial().queue = fly ? LayerManager::RenderQueue_Fly : LayerManager::RenderQueue_Default;
}

// --- the end of an attack ---

void WeaponBase::OnAttackEnd() {
  aniEnd_ = true;
  if (actionEnd_) Event2EntityAttack();
}
// Only the change from running to ended counts, so saying it twice does not end the attack twice.
void WeaponBase::SetAttackEnd(bool ended) {
  if (!std::exchange(actionEnd_, ended) && ended) Event2EntityAttack();
}
void WeaponBase::Event2EntityAttack() {
  if (aniEnd_) Event_EntityAttack_AttackEnd();
}

// --- bullets ---

void WeaponBase::OnAttack() {
  CreateBullets();
  constexpr float kBetween = 0.1f;
  int volleys = m_Entity ? engine::ToInt(double(m_Entity->m_EntityData->attribute.Bullet_Continue.Value())) : 0;
  // The first volley has already left: a value of 3 adds two more, and 0 or 1 adds none.
  for (int i = 1; i < volleys; ++i) action.AddActionWaitDelegate(kBetween, [this] { CreateBullets(); });
}

// What one draw turns a whole group by.
float WeaponBase::RandomAngle() const { return GameLogic::Random(-m_Data->RandomAngle, m_Data->RandomAngle); }

void WeaponBase::CreateBullets() {
  constexpr float kHighest = 1;  // who jumps does not shoot
  if (!m_Entity || !m_Data || m_Entity->position().y > kHighest) return;
  EntityAttributeBase& shots = m_Entity->m_EntityData->attribute;
  auto count = [](const ValueBase& value) { return engine::ToInt(double(value.Value())); };
  auto fire = [this](Vec3 offset, float angle) {
    if (BulletBase* bullet = CreateBullet(offset, angle)) Aim(*bullet, ParabolaSize);
  };
  constexpr float kApart = 0.7f;
  // Centred on the muzzle: two stand at -0.35 and 0.35, three at -0.7, 0 and 0.7.
  auto place = [](int i, int of) { return kApart * float(i) - kApart / 2 * float(of - 1); };

  if (int n = count(shots.Bullet_Forward); n > 0) {
    float angle = RandomAngle();
    for (int i = 0; i < n; ++i) fire({place(i, n), 0, 0}, angle);
  }
  if (int n = count(shots.Bullet_Backward); n > 0) {
    float angle = RandomAngle() + 180;
    for (int i = 0; i < n; ++i) fire({place(i, n), 0, 0}, angle);
  }
  if (int n = count(shots.Bullet_ForSide); n > 0) {
    // So many to each side, evenly inside the quarter turn: two make steps of 30 degrees. The
    // drawn angle is mirrored, so 5 gives -25 and -55 on one side, 25 and 55 on the other.
    float angle = RandomAngle(), step = 90 / float(n + 1);
    for (int i = 1; i <= n; ++i) fire({}, angle - step * float(i));
    for (int i = 1; i <= n; ++i) fire({}, step * float(i) - angle);
  }
  if (int n = count(shots.Bullet_Side); n > 0) {
    float angle = RandomAngle();
    for (float side : {90.f, -90.f}) {
      // These fly sideways, so they are set apart along z; along x they would leave one behind the
      // other.
      for (int i = 0; i < n; ++i) fire({0, 0, place(i, n)}, angle + side);
    }
  }
}

BulletBase* WeaponBase::CreateBullet(Vec3 offset, float rota) {
  if (!m_Entity || !m_Data || !m_Entity->m_EntityData) return nullptr;
  EntityBase& owner = *m_Entity;
  EntityData& data = *owner.m_EntityData;
  if (data.CharID < TableTool::kFirstMonster) {
    auto& form = ChangeEnergyManager::Get();
    if (form.IsChangeState()) BulletID = ownBullet_;
    // Comes after the line above so that the killing bullet wins. The exchange uses up the flag,
    // but BulletID stays until something sets it again.
    if (std::exchange(form.releaseWillKill, false)) BulletID = kKillingBullet;  // for as long as it has this weapon
  }
  bool hero = owner.IsSelf();
  BulletBase* bullet = hero ? GameLogic::Release()->PlayerBullet().Get(BulletID) : GameLogic::BulletGet(BulletID);
  if (!bullet) return nullptr;
  // The hero's muzzle is a place of its own that moves with nothing but the body.
  Object* muzzle = owner.GetBulletCreateNode(m_Data->CreateNode);
  if (hero && muzzle && owner.m_Body) {
    muzzle = owner.m_Body->GetWeaponNode(m_Data->CreateNode, *muzzle);
    // ToWorld scales the offset up with the body again, so the gaps stay the same in the room: at
    // scale 2, 0.7 goes in as 0.35.
    offset = offset / owner.m_Body->GetBodyScale();
  }
  Object& object = bullet->GetObject();
  Vec3 middle = muzzle ? muzzle->Position() : owner.position();
  Vec3 place = muzzle ? muzzle->ToWorld(offset) : middle + offset;
  uint32_t walls = owner.GetFlying() ? LayerManager::Get().OuterWalls : LayerManager::Get().Walls;
  // Without an offset there is no way to sweep, and Beside would divide by 0.
  object.SetPosition(hero && offset != Vec3{} ? Beside(middle, place, walls) : place);
  object.SetEuler({0, owner.eulerAngles.y + rota, 0});
  object.SetLocalScale({1, 1, 1});
  // Sees the bullet in its place and turned, but before Init.
  OnBulletCreate(*bullet);
  bullet->Init(&owner, BulletID);
  // The bullet before this one has to be passed on before the next line replaces it.
  bullet->SetLastBullet(data.mLastBullet.get());
  data.mLastBullet = bullet;
  return bullet;
}

// Draws an angle for this one bullet, where CreateBullets shares one among a group, and aims with
// size 1 instead of ParabolaSize.
BulletBase* WeaponBase::CreateBulletOverride(Vec3 offset, float rota) {
  if (!m_Data) return nullptr;
  BulletBase* bullet = CreateBullet(offset, rota + RandomAngle());
  if (bullet) Aim(*bullet, 1);
  return bullet;
}

void WeaponBase::Aim(BulletBase& bullet, int size) {
  bullet.SetBulletAttribute(BulletTransmit(m_Entity.get(), BulletID, false));
  bullet.SetTarget(Target.get(), size);
}
