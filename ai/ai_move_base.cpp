/*
 * Carries a movement step from its start to its end: OnInit starts its clock and enters it in the
 * behaviour's list of moving steps, OnUpdate runs the step's own frame, and OnEnd takes back what
 * was changed. Due and Beat compare this frame with the one before, so the time is stored after
 * OnFrame. Steer fills the stick data that Walk and GoOn hand to the move control, so a step
 * steers first.
 */
#include "ai/ai_move_base.h"

#include "core/chance.h"
#include "media/sound_manager.h"

using engine::Vec3;
using Vyx::Util::Utils::getAngle;

AIMoveBase::~AIMoveBase() { Leave(); }

// --- life ---

void AIMoveBase::OnInit() {
  startTime = Now();
  // Below zero, so that Due(0) holds in the first frame.
  last_ = -1;
  runs_ = true;
  held_ = false;
  ai.moving_.push_back(this);
  OnInitBase();
}
void AIMoveBase::OnUpdate() {
  OnFrame();
  last_ = Time();
}
void AIMoveBase::OnEnd() {
  if (!runs_) return;  // ended before it began, or again by what it does at its end
  // Clears runs_ before anything is undone, so an End called from in there returns at the top.
  Leave();
  run.End();
  if (!ai.IsEnding()) OnStop();
}
void AIMoveBase::Leave() {
  if (std::exchange(runs_, false)) std::erase(ai.moving_, this);
}

// Counts whole spans since `from`: with 0.3, a frame from 0.29 to 0.31 goes from 0 to 1 and beats.
// There is no beat at `from` itself, and a long frame gives one beat, not several.
bool AIMoveBase::Beat(float every, float from) const {
  return std::floor((Time() - from) / every) > std::floor(std::max(last_ - from, 0.f) / every);
}

// --- the stick ---

Vec3 AIMoveBase::WayTo(Vec3 place, bool any) const {
  Vec3 way = place - At();
  way.y = 0;
  if (any && way == Vec3{}) way.x = GameLogic::Random(-1.f, 1.f), way.z = GameLogic::Random(-1.f, 1.f);
  return way.Normalized();
}
void AIMoveBase::Steer(Vec3 way, float factor) {
  m_MoveData.direction = way * factor;
  if (way == Vec3{}) return;
  m_MoveData.angle = getAngle(way);
  TurnTo(m_MoveData.angle);
}
void AIMoveBase::SteerTo(Vec3 place, float factor) { Steer(WayTo(place, false), factor); }

void AIMoveBase::Walk() {
  m_Entity.m_MoveCtrl->AIMoveStart(m_MoveData);
  if (!std::exchange(held_, true)) run.Add(m_Entity, [this] { Stand(); });
}

bool AIMoveBase::Blocked() {
  constexpr float kFurther = 0.1f;
  // A place noted before this run began does not count, so the second is measured afresh.
  if (placeTime_ < startTime || Distance(place_) > kFurther) place_ = At(), placeTime_ = Now();
  return Now() - placeTime_ > 1;
}

// --- for the time of a run ---

AIMoveBase::Clip& AIMoveBase::Changed(std::string_view state) {
  if (clips_.empty()) run.Add(m_Entity, [this] { TakeBackClips(); });
  for (Clip& clip : clips_) {
    if (clip.state == state) return clip;
  }
  AnimatorBase& body = *m_Entity.m_AniCtrl;
  return clips_.emplace_back(Clip{state, body.GetString(state), body.GetAnimationRevert(state), 0});
}
void AIMoveBase::Faster(std::string_view state, float more) {
  Changed(state).more += more;
  m_Entity.m_AniCtrl->UpdateAnimationSpeed(state, more);
}
void AIMoveBase::Plays(std::string_view state, std::string_view clip) {
  Changed(state);
  m_Entity.m_AniCtrl->SetString(state, clip);
}
void AIMoveBase::Backwards(std::string_view state, bool backwards) {
  Changed(state);
  m_Entity.m_AniCtrl->SetAnimationRevert(state, backwards);
}
void AIMoveBase::TakeBackClips() {
  AnimatorBase& body = *m_Entity.m_AniCtrl;
  for (const Clip& clip : clips_) {
    // Speed changes add up, so their sum is taken off: -0.5 and then 0.5 leave nothing to do.
    if (clip.more != 0) body.UpdateAnimationSpeed(clip.state, -clip.more);
    body.SetString(clip.state, clip.before);
    body.SetAnimationRevert(clip.state, clip.backwards);
  }
  clips_.clear();
}

void AIMoveBase::NoObstacles() {
  run.While(
      m_Entity, [this] { m_Entity.SetObstacleCollider(false); }, [this] { m_Entity.SetObstacleCollider(true); });
}
void AIMoveBase::SuperArmor() {
  run.While(
      m_Entity, [this] { m_Entity.SetSuperArmor(true); }, [this] { m_Entity.SetSuperArmor(false); });
}
void AIMoveBase::Flies() {
  run.Add(m_Entity, [this] { Place(At(), 0); });
}

void AIMoveBase::Sound(int id) { SoundManager::Get().PlayMonsterSkill(id, At()); }
