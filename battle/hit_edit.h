// How a body shows that it was hit: a white flash, a squash, a jolt. Stands on the entity's own object.
#pragma once

#include "engine/curve.h"
#include "engine/object.h"
#include "engine/sequence.h"
#include "engine/state_machine.h"

class EntityBase;
class ShownSound;

// States of the controllers "Game/Animator/Jelly" and "Game/Animator/PosAni".
enum class EHittedScaleAnimation {
  eNone,
  jelly_likebat,
  jelly_likeflower,
  jelly_likestone,
  jelly_likeghost,
  jelly_likestonesmall1,
  jelly_likestonesmall2,
};
constexpr const char* EnumNames(EHittedScaleAnimation) {
  return "eNone|jelly_likebat|jelly_likeflower|jelly_likestone|jelly_likeghost|jelly_likestonesmall1|"
         "jelly_likestonesmall2";
}
enum class EHittedPositionAnimation { eNone, pos_likestone };
constexpr const char* EnumNames(EHittedPositionAnimation) { return "eNone|pos_likestone"; }

class HitEdit : public engine::Component {
 public:
  float HittedWhiteTime = 0.3f;  // seconds of the flash
  float HittedWhiteMax = 1;
  engine::Curve HittedWhiteCurve{{{0, 1, -1, -1}, {1, 0, -1, -1}}};  // its shape, stretched to that time
  EHittedScaleAnimation HittedScaleAnimation = EHittedScaleAnimation::eNone;
  EHittedPositionAnimation HittedPositionAnimation = EHittedPositionAnimation::eNone;

  void Init(EntityBase& entity);
  void DeInit();

  float GetHittedWhiteByTime(float time) const;  // strength so many seconds after the hit
  bool IsHittedWhiteEnd(float time) const { return !whitens_ && time >= HittedWhiteTime; }
  void HittedAnimationCallBack();  // the squash, from its start
  void HittedPosAni();             // the jolt; clips may ask for it
  void WindsUp(float seconds);     // a boss: it trembles more and more, and dips just before it strikes
  void Calms();                    // it was kept from striking
  void Falls(EntityBase& entity, std::string_view how);  // its last moments: a state of "Game/Animator/Falls"

  void Fields(engine::Fields& f);

 private:
  engine::Ref<engine::StateMachine> squash_, jolt_, falls_;
  engine::Ref<engine::Sequence> windUp_;
  void Glow();
  void EndGlow();

  engine::Ref<engine::Object> weapon_;  // of a boss; with none, where its shots leave it
  bool holds_ = false;                  // it has one
  engine::Lease<engine::Object> glow_;  // on it
  engine::Ref<ShownSound> gather_;      // what a boss is heard by while it winds up
  bool whitens_ = false;                // until it bursts
};
