#include "actors/camera_control.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/layout_size.h"
#include "core/run_doors.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "engine/screen.h"
#include "maps/room_map.h"
#include "skills/change_energy_manager.h"

using engine::Vec3;
using Vyx::Util::Updater;

// Against a screen of the design's shape.
static float SeenHeight() { return GameLogic::HeightScale() / GameLogic::FigureScale(); }

// --- the zoom that opens a run ---

void CameraStartCtrl::Begin() {
  if (!zooming_.Empty()) return;
  starttime_ = Updater::AliveTime();
  zooming_.EachFrame({this, &CameraStartCtrl::Step});
}
void CameraStartCtrl::Step(float) {
  constexpr float kSeconds = 0.35f;
  float part = std::min((Updater::AliveTime() - starttime_) / kSeconds, 1.f);
  if (camera_) camera_->size = (kFrom + part * (kTo - kFrom)) * SeenHeight();
  if (part < 1) return;
  zooming_.End();
  auto done = OnEnd;
  done();
}

// --- the rig ---

void CameraControlM::Created() {
  Single::Created();
  if (engine::Object* camera = GetObject().Find("Child/Camera")) m_Camera_ = camera->Get<engine::Camera>();
  ResetCameraSize();
  engine::Screen::Get().onResize.Add({this, &CameraControlM::ScreenResized});
}

// A window may take another shape in the middle of a run.
void CameraControlM::ScreenResized() {
  float shape = SeenHeight();
  if (m_Camera_) m_Camera_->size *= shape / shape_;
  shape_ = shape;
  if (EntityBase* hero = GameLogic::InGame() ? GameLogic::Self() : nullptr) SetCameraRound(Aim(*hero));
}

void CameraControlM::ResetCameraSize() {
  shape_ = SeenHeight();
  if (m_Camera_) m_Camera_->size = CameraStartCtrl::kFrom * shape_;
}
void CameraControlM::PlayStartAnimate(engine::Callback<void()> done) {
  ResetCameraSize();
  if (!m_Camera_) return;
  mStartCtrl_ = engine::MakeOwn<CameraStartCtrl>(*m_Camera_);
  mStartCtrl_->OnEnd = std::move(done);
  mStartCtrl_->Begin();
}

namespace {
constexpr float kOpening = 2 * RoomMap::kDepth;  // ahead of the hero

// Then it stands just above the thumb; on a low screen, where both have no place, just above the lower edge. For a boss
// it comes down to where the stick rests.
float MostAhead(bool boss = false) {
  constexpr float kForBoss = 1.2f, kLower = 9.8f;
  const float lowest = 12.8f * SeenHeight() - 4.5f;
  return std::min(3.5f * RoomMap::kDepth + kLower * std::max(0.f, 1 - GameLogic::HeightScale()) + (boss ? kForBoss : 0),
                  lowest);
}

// What is seen ahead of the camera below the bar and the gate; a screen twice as high shows so much more. On the usual
// one a room of fifteen rows fits between them and the lower edge. A low one shows less of the country behind.
float SeenAhead() {
  constexpr float kAhead = 9.7f, kTaller = 12.8f, kLower = 2.8f;
  float taller = GameLogic::HeightScale() - 1;
  return kAhead + (taller > 0 ? kTaller : kLower) * taller;
}
}  // namespace

void CameraControlM::ResetCameraPosition(float behind) {
  EntityBase* hero = GameLogic::Self();
  lead_ = std::max(kOpening, hero ? ToSee(*hero) : 0);
  aside_ = hero && GameLogic::Release() ? Aside(*hero) : 0;
  hero ? SetCameraRound(Aim(*hero) - Vec3{0, 0, behind}) : CameraPositionZero();
}

// So far ahead of the hero that nobody stands behind the bar, as long as the hero stays above the thumb, and whoever
// stands lower, too. A boss matters more than those.
float CameraControlM::ToSee(const EntityBase& hero) {
  constexpr float kBossHead = 1, kBeforeGate = 2.4f;  // who is small may stand where else the gate is
  float boss = 0, small = 0, lowest = hero.position().z;
  if (!GameLogic::Release()) return 0;
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    if (!one || one->GetIsDead()) continue;
    bool large = one->Type() == EntityType::Boss;
    float needs = large ? kBossHead : -kBeforeGate, at = one->position().z;
    float& lead = large ? boss : small;
    lead = std::max(lead, at + needs - SeenAhead() - hero.position().z);
    lowest = std::min(lowest, at);
  }
  small = std::min({small, MostAhead() - (hero.position().z - lowest), MostAhead()});
  return std::max(std::min(boss, MostAhead(true)), small);
}

// Beyond the room is nothing to see: it ends just below the bar, on every screen. At its near end the hero stays above
// the thumb.
Vec3 CameraControlM::Aim(const EntityBase& hero) const {
  float most = GameLogic::Map().FarEdge - SeenAhead();
  Vec3 at = visits_ > 0 ? visited_ : hero.position();
  return {at.x, 0, std::min(at.z + lead_, most)};
}
void CameraControlM::Visit(Vec3 place, float seconds) {
  visited_ = place;
  visits_ = seconds;
}
void CameraControlM::SetCameraRound(Vec3 at) { SetCameraPosition({std::clamp(at.x, minx, maxx) + aside_, 0, at.z}); }

// Large figures would be cut off at a side wall. There it moves so far aside that the other wall leaves the screen, but
// nothing of the floor does. The hero matters more than a boss.
float CameraControlM::Aside(const EntityBase& hero) {
  const float seen = CameraStartCtrl::kTo * GameLogic::DesignWidth / GameLogic::DesignHeight / GameLogic::FigureScale();
  constexpr float kMostAside = 0.4f, kChanged = 1.3f, kBoss = 2.1f;  // half of their widths
  auto needs = [=](const EntityBase& one, float wide) {
    float x = one.position().x, beyond = std::clamp(std::fabs(x) + wide - seen, 0.f, kMostAside);
    return std::copysign(beyond, x);
  };
  float aside = ChangeEnergyManager::Get().IsChangeState() ? needs(hero, kChanged) : 0;
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    if (aside == 0 && one && !one->GetIsDead() && one->Type() == EntityType::Boss) aside = needs(*one, kBoss);
  }
  return aside;
}

void CameraControlM::FixedStep() {
  if (GameLogic::Paused() || !GameLogic::InGame() || !GameLogic::Release()) return;
  RoomState room = GameLogic::Release()->Game().roomState;
  EntityBase* hero = GameLogic::Self();
  if ((room != RoomState::Runing && room != RoomState::Throughing) || !hero || hero->GetIsDead()) return;

  constexpr float kThere = 0.2f, kTaken = 3, kGivenUp = 1.2f;  // a second
  float least = ToSee(*hero);
  if (lead_ < least) {
    lead_ = std::min(lead_ + kTaken * Updater::delta(), least);
  } else if (hero->m_MoveCtrl && hero->m_MoveCtrl->GetMoving()) {
    lead_ = std::max(lead_ - kGivenUp * Updater::delta(), least);
  }
  constexpr float kMovesAside = 1.5f;
  float step = kMovesAside * Updater::delta();
  aside_ += std::clamp(Aside(*hero) - aside_, -step, step);
  visits_ = std::max(visits_ - Updater::delta(), 0.f);
  Vec3 at = GetObject().Position(), aim = Aim(*hero);
  float away = std::fabs(at.z - aim.z);
  if (away < kThere) return SetCameraRound(aim);
  // The depth is approached twice in one step; sideways the camera swings in as it catches up.
  float part = std::min(speed_ * Updater::delta() / away, 1.f);
  float depth = at.z + part * (aim.z - at.z);
  SetCameraRound({part * aim.x, 0, depth + part * (aim.z - depth)});
}

// --- the bird ---

void SeagullFollowController::Fields(engine::Fields& f) {
  f("targetTransform", targetTransform,
    engine::Need::Optional)(FIELDS(speed, dampTime, scatter, scatterSpeed, orthoCamScale, isUseOffset, offset));
}

void SeagullFollowController::FirstRun() { animation_ = Get<engine::StateMachine>(); }

void SeagullFollowController::FrameStep() {
  if (!targetTransform) return;
  engine::Object& bird = GetObject();
  const engine::Clock& clock = engine::Clock::Get();
  Vec3 aim = targetTransform->Position();
  if (isUseOffset) aim += offset * orthoCamScale;
  aim.x += scatter * std::sin(clock.Time() * scatterSpeed);
  engine::Quat wanted = engine::Quat::Look({0, 0, 1}, aim - bird.Position());
  bird.SetRotation(Slerp(bird.Rotation(), wanted, std::min(dampTime * clock.Delta(), 1.f)));
  bird.SetPosition(bird.Position() + bird.Up() * (speed * orthoCamScale * clock.Delta()));
  if (animation_) animation_->SetFloat("Facing", Dot(bird.Up(), {0, -1, 0}));
}
