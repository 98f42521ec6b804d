/*
 * Runs a body's states as a small machine driven by names. SendEvent checks a request against the
 * table of followers, ChangeState makes the switch, and Enter starts the clip and, for states that
 * end by themselves, a wait. OnUpdate carries each wait through its frames and hands it to After,
 * which fires the weapon, tells the entity or goes on to Run or Idle. Init has to come first,
 * since Enter and After use the entity it sets without asking.
 */
#include "battle/animator_base.h"

#include "battle/entity_base.h"
#include "core/updater.h"
#include "tables/characters.h"

using Vyx::Util::Updater;

// Indexed by State, so the rows must keep the order of the enum. Dead and Dizzy list no followers,
// and AttackPrev does not list itself, so a second unforced press during the wind-up does not
// restart it.
const std::array<AnimatorBase::Kind, AnimatorBase::kCount> AnimatorBase::kStates = [] {
  auto bits = [](std::initializer_list<State> states) {
    unsigned all = 0;
    for (State state : states) all |= 1u << state;
    return all;
  };
  unsigned begins = bits({AttackPrev, Skill, Call, Continuous, Dizzy});
  return std::array<Kind, kCount>{{{"Idle", begins | bits({Run, Hitted})},
                                   {"Run", begins | bits({Idle, Hitted})},
                                   {"Hitted", begins},
                                   {"AttackPrev", bits({AttackEnd, Run, Dizzy})},
                                   {"AttackEnd", bits({Dizzy, Run})},
                                   {"Dead", 0},
                                   {"Call", bits({Dizzy})},
                                   {"Skill", bits({Dizzy})},
                                   {"Continuous", bits({Dizzy})},
                                   {"Dizzy", 0},
                                   {"SkillEnd", bits({Skill})}}};
}();

AnimatorBase::State AnimatorBase::Find(std::string_view name) {
  for (size_t i = 0; i < kCount; ++i) {
    if (kStates[i].name == name) return State(i);
  }
  return None;
}

// --- life ---

void AnimatorBase::Init(EntityBase& entity) {
  DeInit();
  entity_ = &entity;
  engine::Object* body = entity.m_Body ? entity.m_Body->AnimatorBodyObj.get() : nullptr;
  player_ = body ? body->Get<engine::ClipPlayer>() : nullptr;
  if (player_) player_->SetEnabled(true);
  const std::vector<float>& speeds = entity.m_Data->ActionSpeed;
  for (size_t i = 0; i < kCount; ++i) {
    states_[i] = {};
    states_[i].clip = kStates[i].name;
    // A row with fewer speeds leaves the other states at 1, and SkillEnd stays at 1 whatever the
    // row holds.
    if (i != SkillEnd && i < speeds.size()) states_[i].own = speeds[i];
  }
  current_ = previous_ = Idle;
  reacting_ = false;
  Updater::AddUpdate({this, &AnimatorBase::OnUpdate});
  // Force is needed, as Idle is not among its own followers.
  SendEvent("Idle", true);
}
void AnimatorBase::DeInit() {
  Updater::RemoveUpdate({this, &AnimatorBase::OnUpdate});
  for (AniClass& state : states_) state.then = AniClass::Nothing;
}
// Calls ChangeState directly, because from Dead SendEvent lets through only Dead again.
void AnimatorBase::Reborn() { ChangeState(Idle); }
void AnimatorBase::DeadDown() {
  if (entity_ && entity_->m_Body) entity_->m_Body->DeadDown();
}
void AnimatorBase::DeadStands() {
  constexpr float kFade = 0.1f;
  if (player_ && player_->Has(states_[Idle].clip)) player_->CrossFade(states_[Idle].clip, kFade);
}

// --- asking ---

void AnimatorBase::SendEvent(std::string_view name, bool force) {
  State state = Find(name);
  if (!entity_ || state == None || (state == Hitted && !reacts_)) return;
  if (state == Hitted && entity_->m_HitEdit) entity_->m_HitEdit->HittedAnimationCallBack();
  if (current_ == Hitted) PlayHittedAction(false);
  bool moves = state == Idle || state == Run;
  // Force does not end Dead, nor does it let Idle or Run cut off a wind-up. Run still gets in
  // there by its bit in the table: the followers of AttackPrev are 2 + 16 + 512 = 530, and 530 >>
  // 1 is odd, while Idle at bit 0 finds 0.
  bool forced = force && current_ != Dead && !(moves && current_ == AttackPrev);
  if (state == Dead || forced || (kStates[current_].followers >> state & 1)) ChangeState(state);
}

bool AnimatorBase::ChangeState(State state) {
  // A cleared clip, or one the player does not have, refuses the state and leaves current_ and the
  // waits untouched; without a player only the cleared one does.
  if (states_[state].clip.empty() || (player_ && !player_->Has(states_[state].clip))) return false;
  previous_ = std::exchange(current_, state);
  Enter(state);
  return true;
}

// --- what a state begins with, and what comes after it ---

void AnimatorBase::Enter(State state) {
  if (HitEdit* shown = entity_->Type() == EntityType::Boss ? entity_->m_HitEdit.get() : nullptr) {
    if (state == AttackPrev) shown->WindsUp(Length(states_[state]));
    if (previous_ == AttackPrev && state != AttackEnd && state != AttackPrev) shown->Calms();
  }
  battle::Weapon* weapon = entity_->m_Weapon.get();
  switch (state) {
    case Idle:
      return Play(state, false, 0.2f);
    case Run:
      // Drops the pending shot: otherwise the wait of the wind-up would run out during the run and
      // After would still fire.
      states_[AttackPrev].then = AniClass::Nothing;
      if (previous_ == AttackPrev || previous_ == AttackEnd) {
        if (weapon) weapon->OnAttackInterruptAction();
        states_[AttackEnd].then = AniClass::Nothing;
        AttackInterrupt();
      }
      return Play(state, false, 0.2f);
    case Hitted:
      PlayHittedAction(true);
      Play(state, false);
      return Wait(state);
    case AttackPrev:
      if (weapon) weapon->OnAttackStartStartAction();
      Play(state, true);
      return Wait(state);
    case AttackEnd:
      Play(state, true);
      if (weapon) weapon->OnAttackEndStartAction();
      return Wait(state);
    case Skill:
      Play(state, true);
      return Wait(state);
    case Call:
    case SkillEnd:
      Play(state, false);
      return Wait(state);
    case Continuous:
      return Play(state, true);
    case Dizzy:
      // Dizzy starts no wait of its own, so it lasts until DizzyEnd or another event that gets
      // through. Waits still open are dropped, as their end would force the body back to Run or
      // Idle.
      StopAllActions();
      AttackInterrupt();
      return Play(state, false);
    case Dead:
      StopAllActions();
      return Play(state, false);
    default:
      return;
  }
}

void AnimatorBase::After(State state) {
  engine::Keep<battle::Weapon> weapon = entity_->m_Weapon.get();  // what it does may take it away
  switch (state) {
    case AttackPrev:
      entity_->PlayAttack();
      if (weapon) weapon->OnAttackStartEndAction();
      return entity_->Event_OnAttack();
    case AttackEnd:
      if (weapon) weapon->OnAttackEndEndAction();
      return UpdateTouch();
    case Hitted:
      PlayHittedAction(false);
      // The wait of Hitted is not cancelled when an attack follows it, so its end may move the
      // body on only while Hitted is still current.
      if (current_ == Hitted) UpdateTouch();
      return;
    case Skill:
      if (states_[SkillEnd].clip != kStates[SkillEnd].name) {  // somebody has set a closing clip
        entity_->OnSkillActionEnd();
        return SendEvent("SkillEnd", true);
      }
      UpdateTouch();
      return entity_->OnSkillActionEnd();
    default:
      return UpdateTouch();
  }
}

void AnimatorBase::Play(State state, bool restart, float fade) {
  AniClass& what = states_[state];
  engine::ClipState* clip = player_ ? player_->GetState(what.clip) : nullptr;
  if (!clip) return;
  clip->speed = what.backwards ? -what.Speed() : what.Speed();
  // Backwards the clip runs from its end at negative speed, so a start at 0 would have nothing
  // left to play.
  if (restart) clip->time = what.backwards ? clip->Length() : 0;
  player_->CrossFade(what.clip, fade);
}

// A second without a clip, and at a speed that would never end it.
float AnimatorBase::Length(const AniClass& state) const {
  engine::ClipState* clip = player_ ? player_->GetState(state.clip) : nullptr;
  return clip && state.Speed() > 0 ? clip->Length() / state.Speed() : 1;
}
void AnimatorBase::Wait(State state) {
  states_[state].then = AniClass::Asked;
  // The length is taken once: a change of speed during the clip does not move the end of the wait.
  // A clip of 1.2 seconds at speed 1.5 waits 0.8.
  states_[state].length = Length(states_[state]);
}
void AnimatorBase::OnUpdate(float) {
  float now = Updater::AliveTime();
  engine::Ref<AnimatorBase> self = this;
  for (size_t i = 0; self && i < kCount; ++i) {
    AniClass& state = states_[i];
    if (state.then == AniClass::Acts) {
      // Cleared before After, because clearing later would wipe out a new wait asked for in the
      // same state. A wait asked for a state further on begins in this same pass, as SkillEnd does
      // after Skill.
      state.then = AniClass::Nothing;
      After(State(i));
    } else if (state.then == AniClass::Asked) {
      state.then = AniClass::Waits;
      state.begin = now;
    } else if (state.then == AniClass::Waits && now - state.begin >= state.length) {
      state.then = AniClass::Acts;
    }
  }
}

void AnimatorBase::StopAllActions() {
  for (AniClass& state : states_) state.then = AniClass::Nothing;
  PlayHittedAction(false);
}
void AnimatorBase::AttackInterrupt() {
  if (entity_->m_Weapon) entity_->m_Weapon->OnAttackEndEndAction();
}
void AnimatorBase::PlayHittedAction(bool reacts) {
  if (reacts == reacting_) return;
  reacting_ = reacts;
  entity_->OnPlayHittedAction(reacts);
}

// --- clips and speeds ---

void AnimatorBase::SetString(std::string_view name, std::string_view clip) {
  if (State state = Find(name); state != None) states_[state].clip = clip.empty() ? name : clip;
}
void AnimatorBase::ClearString(std::string_view name) {
  if (State state = Find(name); state != None) states_[state].clip.clear();
}
std::string AnimatorBase::GetString(std::string_view name) const {
  State state = Find(name);
  return state == None ? std::string(name) : states_[state].clip;
}
void AnimatorBase::SetAnimationRevert(std::string_view name, bool backwards) {
  if (State state = Find(name); state != None) states_[state].backwards = backwards;
}
bool AnimatorBase::GetAnimationRevert(std::string_view name) const {
  State state = Find(name);
  return state != None && states_[state].backwards;
}
float AnimatorBase::GetAnimationTime(std::string_view name) const {
  State state = Find(name);
  return state == None ? 1 : Length(states_[state]);
}
float AnimatorBase::GetAnimationSpeed(std::string_view name) const {
  State state = Find(name);
  return state == None ? 1 : states_[state].Speed();
}

void AnimatorBase::UpdateAnimationSpeed(std::string_view name, float more) {
  if (State state = Find(name); state != None) states_[state].added += more;
}
void AnimatorBase::UpdateSpeedOut(float speed) { states_[AttackPrev].set = states_[AttackEnd].set = speed; }
void AnimatorBase::InitWeaponSpeed(float factor) {
  states_[AttackPrev].weapon *= factor;
  states_[AttackEnd].weapon *= factor;
}
void AnimatorBase::UpdateWeaponSpeed(float bonus) {
  // At 1 an attack would take no time, and could never be slowed down again.
  bonus = std::clamp(bonus, -0.95f, 0.95f);
  // A gain divides and a loss multiplies, so opposites cancel: 0.25 gives 1 / 0.75 = 1.333, and
  // -0.25 then takes that times 0.75 back to 1.
  InitWeaponSpeed(bonus < 0 ? 1 + bonus : 1 / (1 - bonus));
}
void AnimatorBase::SetAllSpeed(float bonus) {
  // AttackPrev and AttackEnd get the bonus in two factors: from 1, a bonus of 0.25 makes them 1.25
  // * 1.333 = 1.667, and the other states 1.25.
  for (AniClass& state : states_) state.added += bonus;
  UpdateWeaponSpeed(bonus);
}
