// Which clip a body plays, and what follows from it: the end of an attack's wind-up fires the weapon.
//
//   m_AniCtrl->SendEvent("AttackPrev");
//
// States: "Idle" "Run" "Hitted" "AttackPrev" "AttackEnd" "Dead" "Call" "Skill" "Continuous" "Dizzy" "SkillEnd". Each
// lets only some others follow; who asks with force gets past that. A body without clips has the same states, each a
// second long.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/clip_player.h"

class EntityBase;

class AnimatorBase : public engine::Live {
 public:
  void Init(EntityBase& entity);  // again for another body
  void DeInit();
  void Reborn();  // the only way out of "Dead"

  void SendEvent(std::string_view state, bool force = false);
  bool IsCurrentState(std::string_view state) const { return kStates[size_t(current_)].name == state; }
  void SetTouchMoveJoy(bool value) { touched_ = value; }  // it goes on running after what it does now
  void UpdateTouch() { SendEvent(touched_ ? "Run" : "Idle", true); }
  void DizzyEnd() { UpdateTouch(); }
  void ResetPrevState() { previous_ = Idle; }
  void DeadDown();
  void DeadStands();  // it bursts where it stands: no other clip any more

  // --- clips; each state begins with the one of its own name ---
  void SetString(std::string_view state, std::string_view clip);  // no clip: its own again
  void ClearString(std::string_view state);                       // it can not be entered any more
  std::string GetString(std::string_view state) const;            // the name itself for one that is no state
  void SetAnimationRevert(std::string_view state, bool backwards);
  bool GetAnimationRevert(std::string_view state) const;
  float GetAnimationTime(std::string_view state) const;  // seconds at its speed
  float GetAnimationSpeed(std::string_view state) const;

  // --- speeds: the character's own, times what was set, what was added and what was multiplied ---
  void UpdateAnimationSpeed(std::string_view state, float more);
  void UpdateSpeedOut(float speed);     // of attacks; set
  void InitWeaponSpeed(float factor);   // of attacks; multiplied
  void UpdateWeaponSpeed(float bonus);  // likewise, as a bonus that its opposite takes back
  void SetAllSpeed(float bonus);        // of everything

  // --- reactions to hits ---
  void SetDontPlayHittedAction() { reacts_ = false; }
  bool GetPlayHittedCallback() const { return reacting_; }

 private:
  enum State { Idle, Run, Hitted, AttackPrev, AttackEnd, Dead, Call, Skill, Continuous, Dizzy, SkillEnd, kCount, None };
  struct Kind {
    std::string_view name;
    unsigned followers;  // a bit for each state that may follow without force
  };
  static const std::array<Kind, kCount> kStates;
  struct AniClass {
    std::string clip;
    bool backwards = false;
    float own = 1, set = 1, added = 1, weapon = 1;
    float Speed() const { return own * set * added * weapon; }

    // What comes after its clip: a frame to begin, the clip, a frame to act.
    enum { Nothing, Asked, Waits, Acts } then = Nothing;
    float begin = 0, length = 0;
  };

  static State Find(std::string_view name);
  bool ChangeState(State state);
  void Enter(State state);
  void After(State state);
  void Play(State state, bool restart, float fade = 0);
  void Wait(State state);
  void StopAllActions();
  void AttackInterrupt();
  void PlayHittedAction(bool reacts);
  void OnUpdate(float delta);
  float Length(const AniClass& state) const;

  EntityBase* entity_ = nullptr;
  engine::Ref<engine::ClipPlayer> player_;
  std::array<AniClass, kCount> states_;
  State current_ = Idle, previous_ = Idle;
  bool touched_ = false, reacts_ = true, reacting_ = false;
};
