/*
 * Moves the owner along a straight way, in a leap if the dash has a height, and drops shots to
 * both sides if it names a bullet for them. Start fixes the way and hooks OnUpdate to each frame;
 * OnUpdate ends itself through Stop when the way is done or the owner is dead. Init has to come
 * first, since Start uses both the owner and the dash unchecked.
 */
#include "weapons/sprint.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/updater.h"
#include "media/sound_manager.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Vec3;
using Vyx::Util::Updater;

void Sprint::Start() {
  float length = dash_->elite > 0 && m_Entity->IsElite() ? dash_->elite : dash_->distance;
  way_ = Vyx::Util::Utils::GetDirection(m_Entity->eulerAngles.y) * length;
  startTime_ = Updater::AliveTime() + dash_->delay;
  done_ = 0;
  // Started again while it runs, it begins anew on the hook it already has, so no frame counts
  // twice.
  if (running_.Empty()) running_.EachFrame({this, &Sprint::OnUpdate});
}
// One that was cut short in the air comes down.
void Sprint::Stop() {
  // Without a running sprint the height of the owner is not ours to change.
  if (running_.Empty()) return;
  running_.End();
  if (!m_Entity || dash_->height <= 0) return;
  Vec3 at = m_Entity->position();
  m_Entity->SetPosition({at.x, 0, at.z});
}

void Sprint::OnUpdate(float) {
  if (!m_Entity || m_Entity->GetIsDead()) return Stop();
  float time = Updater::AliveTime() - startTime_;
  if (time < 0) return;
  if (done_ == 0 && dash_->sound != 0) SoundManager::Get().PlayBattleSpecial(dash_->sound, m_Entity->position());
  float before = done_;
  done_ = dash_->time > 0 ? Vyx::Util::MathVyx::Clamp01(time / dash_->time) : 1;
  // Only the part since the last frame: over 3 cells in 0.1 seconds, frames at 0.04 and 0.1 move
  // 1.2 and then 1.8. The parts add up to the whole way at any frame rate.
  Vec3 step = way_ * (done_ - before);
  m_Entity->SetPositionBy(step);
  if (dash_->height > 0) {
    constexpr int kLeap = 100025;  // its curve
    const engine::Curve& curve = Tables().Curve_curve().GetCurve(kLeap);
    Vec3 at = m_Entity->position();
    m_Entity->SetPosition({at.x, dash_->height * curve.At(done_), at.z});
  }
  if (dash_->side != 0) SideShots(step.Length());
  if (done_ == 1) Stop();
}

// A shot to the left and one to the right, lobbed.
void Sprint::SideShots(float way) {
  constexpr float kRange = 10;
  constexpr int kSpray = 15;
  sinceShot_ += way;
  if (sinceShot_ < dash_->every) return;
  // What is over counts toward the next pair: with one every cell, 1.3 shoots and leaves 0.3.
  sinceShot_ -= dash_->every;
  if (!m_Entity->GetHatredTarget() || !m_Entity->m_Body || !m_Entity->m_Body->EffectMask) return;
  for (float side : {90.f, -90.f}) {
    float spray = float(GameLogic::Random(-kSpray, kSpray));
    float heading = m_Entity->eulerAngles.y + side + (side > 0 ? spray : -spray);
    Vec3 from = m_Entity->m_Body->EffectMask->Position();
    if (BulletBase* bullet = GameLogic::CreateBullet(m_Entity.get(), dash_->side, from, heading)) {
      bullet->ThrowFor(kRange);
    }
  }
}
