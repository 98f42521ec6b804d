// A weapon that does what content/weapons/ says: shot_pattern.h tells what that may be.
#pragma once

#include "weapons/red_lines.h"
#include "weapons/shot_pattern.h"
#include "weapons/sprint.h"
#include "weapons/weapon_base.h"

class PatternWeapon : public WeaponBase {
 public:
  explicit PatternWeapon(std::shared_ptr<ShotPattern> pattern) : pattern_(std::move(pattern)) {}

 protected:
  void OnInstall() override;
  void OnAttack() override;

 private:
  // --- an attack ---
  struct Round {
    int index = 0;      // of the innermost <repeat>
    float heading = 0;  // where the owner looked when the attack began
    float sway = 0;     // of the <beside>
  };
  class Track;
  void Run(std::span<const shot::Step> steps, Track& track, Round round);
  void Shoot(const shot::Shots& shots, const Round& round);
  BulletBase* Strike(engine::Vec3 place);
  void Change(BulletBase& bullet, const shot::Shots& shots, size_t index);
  void Summon();

  // --- while it is held ---
  void On(engine::CallbackList<void()>& event, std::function<void()> call);
  void HoldEffect();
  void ChangeOwner();
  void HideWhatFlies();
  void PlayClips(const std::string& clips);
  void BeginFollow();
  void Follow(float delta);

  std::shared_ptr<ShotPattern> pattern_;
  Sprint sprint_;
  BulletRedLineCtrls lines_;
  engine::Ref<engine::Object> effect_;  // in the hand
  float follows_ = 0;                   // seconds that are left
  core::Undo following_;
};
