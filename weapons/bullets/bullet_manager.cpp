/*
 * Lends out bullets by id and takes them back, so that few are made during a fight. Get reuses an
 * idle one or makes a new one and lists it in flying_; Return strikes it from that list and lays
 * it into the pool of the side it is told. A timer thins out kinds that have not been asked for.
 * The functions at the end put this to use: they take a bullet from the general pool, place it,
 * initialise it and give it its attributes, in that order.
 */
#include "weapons/bullets/bullet_manager.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/report.h"
#include "core/template_pool.h"
#include "core/updater.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/path_bullets.h"

using engine::Object;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

constexpr size_t perCount = 99;                         // most idle ones of a kind
constexpr float RemoveTime = 180, kCheckEvery = 3;      // seconds
constexpr int kMany = 5092;                             // comes in crowds
constexpr int kSharpArrow = 1010102, kArrow = 1010101;  // fly as one kind

}  // namespace

BulletManager::BulletManager(Type type)
    : parent_(type == Player ? GameNode::m_PlayerBullet : GameNode::m_BulletParent), stCount_(type == Player ? 15 : 5) {
  // OnUpdate comes every 1.3 seconds but works only when more than kCheckEvery have passed, which
  // is about every third round.
  engine::Sequence::Make(this).Wait(1.3f).Loop().OnRound({this, &BulletManager::OnUpdate});
}

BulletManager::~BulletManager() {
  // The flying bullets go back first, then all below the root is destroyed, unless the scene has
  // already gone.
  CacheAll();
  if (!engine::Scene::Exists()) return;
  if (Object* parent = parent_.Existing()) DestroyChildren(*parent);
}

BulletManager::Kind& BulletManager::Find(int bulletID) {
  // The entry is made even when row or template is missing, so the failure is reported once and
  // later calls just find no original. References to a Kind stay valid, as a map does not move its
  // entries.
  auto [at, fresh] = kinds_.try_emplace(bulletID);
  if (!fresh) return at->second;
  std::string path = "Game/Bullet/Bullet" + std::to_string(bulletID);
  bool row = Tables().Weapon_weapon().GetBeanById(bulletID) != nullptr;
  if (row) at->second.original = engine::Resources::Get().Load<engine::Template>(path);
  if (!at->second.original) core::Reported("BulletManager", "{0} has no {1}", path, row ? "template" : "row");
  return at->second;
}

BulletBase* BulletManager::Get(int bulletID) {
  // Set while CacheAll or Disarm runs: a bullet that fires others as it ends gets none from this
  // pool.
  if (clears_) return nullptr;
  // Changed before the lookup, so the sharp arrow uses the template and the idle bullets of the
  // plain one.
  if (bulletID == kSharpArrow) bulletID = kArrow;
  Kind& kind = Find(bulletID);
  if (!kind.original) return nullptr;
  // Age counts from the last request, not from the last return.
  kind.lastUse = Updater::AliveTime();
  BulletBase* bullet = nullptr;
  while (!bullet && !kind.idle.empty()) {
    bullet = kind.idle.back().get();  // none: it was stuck in a body that is gone
    kind.idle.pop_back();
  }
  if (bullet) {
    bullet->GetObject().SetActive(true);
  } else {
    Object& object = kind.original->Instantiate(parent_);
    object.SetActive(true);
    bullet = object.Get<BulletBase>();
    if (!bullet) return Destroy(&object), core::Reported("BulletManager", "{0} is no bullet", object.name);
    bullet->Warm(bulletID);
  }
  bullet->pool_ = this;
  flying_.push_back(bullet);
  return bullet;
}

void BulletManager::Return(BulletBase& bullet, bool hero) {
  // Strikes it from the pool that lent it, which need not be the one that takes it below.
  if (BulletManager* from = std::exchange(bullet.pool_, nullptr).get()) std::erase(from->flying_, &bullet);
  ReleaseManager* battle = GameLogic::Release();
  // While the battle is being released no pool is asked for, and the bullet is destroyed instead.
  if (!battle || battle->Releasing()) return Destroy(&bullet.GetObject());
  (hero ? battle->PlayerBullet() : battle->Bullet()).Cache(bullet);
}

void BulletManager::Cache(BulletBase& bullet) {
  if (bullet.GetObject().Doomed()) return;
  std::vector<engine::Ref<BulletBase>>& idle = Find(bullet.BulletID).idle;
  // Bullets above the limit are destroyed, so a burst does not stay in memory.
  if (idle.size() >= perCount) return Destroy(&bullet.GetObject());
  Park(bullet.GetObject(), parent_);
  idle.push_back(&bullet);
}

void BulletManager::CacheAll() {
  clears_ = true;
  // The list is taken out first, because a bullet that goes through Return erases itself from
  // flying_ and would upset the loop.
  for (auto& bullet : std::exchange(flying_, {})) {
    if (bullet) bullet->Cache();
  }
  clears_ = false;
}

void BulletManager::Disarm() {
  clears_ = true;
  // Walks over a copy for the same reason; flying_ itself must stay, as friendly bullets fly on.
  for (auto& bullet : std::vector(flying_)) {
    if (!bullet || bullet->IsFriendOf(GameLogic::Self())) continue;
    if (Object* spark = GameLogic::EffectGet("Effect/Battle/Spark")) spark->SetPosition(bullet->GetObject().Position());
    bullet->Cache();
  }
  clears_ = false;
}

size_t BulletManager::Idle(int bulletID) const {
  auto kind = kinds_.find(bulletID);
  return kind == kinds_.end() ? 0 : kind->second.idle.size();
}

// Gives up what nobody has fired for minutes.
void BulletManager::OnUpdate() {
  float now = Updater::AliveTime();
  if (now - checkTime_ <= kCheckEvery) return;
  checkTime_ = now;
  for (auto& [id, kind] : kinds_) {
    float age = now - kind.lastUse;
    if (age <= RemoveTime) continue;
    int kept = id == kMany ? 20 : int(stCount_);
    // After three times RemoveTime one less is kept for each further RemoveTime. With 5 to keep
    // and an age of 900 seconds, (900 - 540) / 180 = 2 are taken off and 3 stay; from 1440 seconds
    // on none do. The kind keeps its template.
    if (age > 3 * RemoveTime) kept = std::max(0, kept - int((age - 3 * RemoveTime) / RemoveTime));
    while (kind.idle.size() > size_t(kept)) {
      if (BulletBase* bullet = kind.idle.back().get()) Destroy(&bullet->GetObject());
      kind.idle.pop_back();
    }
  }
}

engine::Curve& BulletManager::Made(engine::Curve& curve, int row) {
  // Read from the table at the first use and then kept in the pool's own member.
  if (curve.Empty()) curve = Tables().Curve_curve().GetCurve(row);
  return curve;
}

// --- of the battle ---

BulletManager& ReleaseManager::Bullet() { return Made<BulletManager>(bullet_, BulletManager::General); }
BulletManager& ReleaseManager::PlayerBullet() { return Made<BulletManager>(playerBullet_, BulletManager::Player); }

// All are taken before any goes back: then so many wait in the pool.
void BattleBullets::Prepare(int id, int count, bool hero) {
  ReleaseManager* battle = GameLogic::Release();
  if (!battle) return;
  BulletManager& pool = hero ? battle->PlayerBullet() : battle->Bullet();
  std::vector<BulletBase*> taken;
  // Idle ones count: with 12 waiting and a count of 20, 8 are made and 20 wait afterwards. More
  // than perCount do not stay.
  while (count-- > 0) {
    if (BulletBase* bullet = pool.Get(id)) taken.push_back(bullet);
  }
  for (BulletBase* bullet : taken) BulletManager::Return(*bullet, hero);
}

void BattleBullets::CreateSlopeBullet(EntityBase& owner, int id, Vec3 from, Vec3 to, int64_t attack) {
  if (BulletBase* bullet = GameLogic::CreateSlopeBullet(&owner, id, from, to))
    bullet->mBulletTransmit.SetAttack(attack);
}

namespace GameLogic {

BulletBase* BulletGet(int bulletID) {
  return Release() && !Release()->Releasing() ? Release()->Bullet().Get(bulletID) : nullptr;
}

BulletBase* CreateBullet(EntityBase* entity, int bulletID, Vec3 position, float rota, bool clear) {
  BulletBase* bullet = BulletGet(bulletID);
  if (!bullet) return nullptr;
  Object& object = bullet->GetObject();
  object.SetRotation(engine::Quat::AngleAxis(rota, {0, 1, 0}));
  object.SetPosition(position);
  // A reused bullet may still have the scale of its last flight.
  object.SetLocalScale({1, 1, 1});
  bullet->Init(entity, bulletID);
  bullet->SetBulletAttribute({entity, bulletID, clear});
  return bullet;
}
BulletBase* CreateBullet(EntityBase* entity, int bulletID) {
  BulletBase* bullet = BulletGet(bulletID);
  if (!bullet) return nullptr;
  bullet->GetObject().SetLocalScale({1, 1, 1});
  bullet->Init(entity, bulletID);
  return bullet;
}
BulletBase* CreateSlopeBullet(EntityBase* entity, int bulletID, Vec3 startpos, Vec3 endpos) {
  BulletBase* bullet = CreateBullet(entity, bulletID, startpos, 0);
  if (auto* slope = bullet ? engine::Cast<BulletSlopeBase>(bullet) : nullptr) {
    // The end is given last, when the bullet is already placed and initialised.
    slope->SetEndPos(endpos);
  } else if (bullet) {
    core::Reported("BulletManager", "bullet {0} does not fall to a place", bulletID);
  }
  return bullet;
}

}  // namespace GameLogic
