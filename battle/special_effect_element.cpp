/*
 * Shows and hides one part of an effect by the common time line and starts it at the right spot.
 * UpdateState acts only when the part enters or leaves its interval, and leaving stops it, so that
 * UpdatePlayingState can start it again later.
 */
#include "battle/special_effect_element.h"

#include <cmath>

void SpecialEffectElement::Fields(engine::Fields& f) { f(FIELDS(startTime, playTime, playStyle, canShow)); }

bool SpecialEffectElement::IsInPlayTimeInterval(float elapseTime) const {
  if (playTime <= 0 || elapseTime < startTime) return false;
  // Only Once has an end. With startTime 1 and playTime 2 it is inside from 1 to 3, the other
  // styles from 1 on.
  return playStyle != ElementPlayStyle::Once || elapseTime <= startTime + playTime;
}

void SpecialEffectElement::UpdateState(float elapseTime) {
  bool inside = IsInPlayTimeInterval(elapseTime);
  if (inside == IsEnable() || (inside && !canShow)) return;
  if (inside) {
    SetEnable(true);
    OnEnableElement();
  } else {
    Stop();
    OnDisableElement();
    SetEnable(false);
  }
}

void SpecialEffectElement::UpdatePlayingState(float elapseTime) {
  if (isPlaying_ || !IsInPlayTimeInterval(elapseTime)) return;
  Play();
  float scale = speedScale_;
  // The jump to the right time is made at speed 1. Play has to come before it, since the base
  // SetSpeedScale passes a speed on only while the part plays.
  SetSpeedScale(1);
  SetCurrPlayTime(elapseTime);
  Play();
  SetSpeedScale(scale);
}

void SpecialEffectElement::SetCurrPlayTime(float elapseTime) {
  currPlayTime_ = elapseTime;
  if (!IsEnable()) return;
  float local = elapseTime - startTime;
  // A loop of 2 seconds that is 5 seconds in stands at 1. Unreset is not wrapped and gets the full
  // 5.
  if (playStyle == ElementPlayStyle::Loop && playTime > 0 && local > playTime) local = std::fmod(local, playTime);
  SetCurrPlayTimeImpl(local);
}

void SpecialEffectElement::Reset() {
  ResetImpl();
  isPlaying_ ? Play() : Pause();
}

void SpecialEffectElement::SetEnable(bool b) {
  if (canShow) GetObject().SetActive(b);
}

void SpecialEffectElement::SetSpeedScale(float scale) {
  speedScale_ = scale;
  if (isPlaying_) UpdateSpeed();
}
