// A part of an effect that is made of several: when it is seen on the common time line, and how it plays. Whoever
// builds such an effect derives from this and moves its parts with UpdateState and UpdatePlayingState.
#pragma once

#include "engine/object.h"

class SpecialEffectElement : public engine::Component {
 public:
  enum class ElementPlayStyle { Once, Loop, Unreset };  // Unreset: as Loop, but it never begins anew
  friend constexpr const char* EnumNames(ElementPlayStyle) { return "Once|Loop|Unreset"; }

  float startTime = 0, playTime = 0;  // seconds on the time line
  ElementPlayStyle playStyle = ElementPlayStyle::Once;
  bool canShow = true;

  bool IsInPlayTimeInterval(float elapseTime) const;
  void UpdateState(float elapseTime);         // seen or not
  void UpdatePlayingState(float elapseTime);  // plays from there on, if it does not yet
  void SetCurrPlayTime(float elapseTime);
  void Play() { PlayImpl(), isPlaying_ = true; }
  void Pause() { PauseImpl(), isPlaying_ = false; }
  void Stop() { ResetImpl(), Pause(); }
  void Reset();
  bool IsPlaying() const { return isPlaying_; }
  bool IsEnable() const { return GetObject().ActiveSelf(); }
  void SetEnable(bool b);
  float SpeedScale() const { return speedScale_; }
  virtual void SetSpeedScale(float scale);

  void Created() override { Init(); }
  void Fields(engine::Fields& f);

 protected:
  virtual void Init() {}
  virtual void PlayImpl() {}
  virtual void PauseImpl() {}
  virtual void ResetImpl() {}
  virtual void OnEnableElement() {}
  virtual void OnDisableElement() {}
  virtual void SetCurrPlayTimeImpl(float /*localTime*/) {}
  virtual void UpdateSpeed() {}

 private:
  float currPlayTime_ = 0, speedScale_ = 1;
  bool isPlaying_ = false;
};
