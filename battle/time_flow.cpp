/*
 * Derives the time scale and the softness of the music from two things, the number of holds and
 * the slow moment under way. Each change of them ends in Set, where a hold wins over the moment.
 */
#include "battle/time_flow.h"

#include "battle/battle_module_data.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "media/sound_manager.h"

using Vyx::Util::Updater;

std::shared_ptr<void> TimeFlow::Hold() {
  ++holds_;
  Set();
  // The pointer owns nothing; its deleter lets go when the last copy ends, and does nothing if the
  // TimeFlow is gone by then.
  return {this, [me = engine::Ref<TimeFlow>(this)](void*) {
            if (me) --me->holds_, me->Set();
          }};
}

void TimeFlow::Slow(float seconds, Speed speed, float music) {
  if (BattleModuleData::Get().GetMode() == GameMode::eMatchDefenceTime) return;
  // With 0.5 of 0.8 seconds passed, 0.3 are left: a new moment of 0.1 is dropped, one of 0.4 takes
  // over.
  if (length_ - passed_ >= seconds) return;
  // Registered only when no moment runs, so one that takes over does not step twice.
  if (length_ <= 0) Updater::AddUpdate({this, &TimeFlow::Step}, true);
  length_ = seconds;
  passed_ = 0;
  speed_ = std::move(speed);
  music_ = music;
  Set();
}

void TimeFlow::Step(float delta) {
  if (Paused()) return;
  passed_ += delta;
  passed_ < length_ ? Set() : End();
}

void TimeFlow::End() {
  if (std::exchange(length_, 0.f) > 0) Updater::RemoveUpdate({this, &TimeFlow::Step});
  Set();
}

void TimeFlow::Set() {
  engine::Clock::Get().SetTimeScale(Paused() ? 0 : length_ > 0 ? speed_(passed_) : 1);
  float music = Paused() || length_ <= 0 ? 1 : music_;
  SoundManager* sound = SoundManager::Instance();  // whoever holds time may let go as the game ends
  if (std::exchange(heard_, music) != music && sound) sound->SoftenMusic(music);
}
