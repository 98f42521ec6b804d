#include "modes/hero_drop_ctrl.h"

#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "media/sound_manager.h"
#include "modes/release_mode_manager.h"
#include "save/battle_in.h"
#include "tables/characters.h"
#include "tables/general.h"
#include "tables/registry.h"

using engine::Sequence;
using engine::Vec3;

namespace {

constexpr float kHeight = 32.5f;
constexpr int kFall = 100007, kLandSound = 5000005;
constexpr float kHangs = 0.2f;  // over frames that are long because a room was built
constexpr float kUntilStick = 0.6f;

// It stays above the place where it stood, wherever the stick pulls it: no wall of the room is as high as it falls
// from. Who has been put elsewhere meanwhile, as at a door, falls there.
void Lift(EntityHero& hero, Vec3 place, float height) {
  constexpr float kPulled = 2;
  Vec3 at = hero.position();
  at.y = 0;
  if ((at - place).Length() < kPulled) at = place;
  hero.SetPosition(at + Vec3{0, height, 0});
}

void Land(EntityHero& hero, Vec3 place) {
  Lift(hero, place, 0);
  for (const char* path : {"Effect/Smoke/Smoke", "Game/Player/wave"}) {
    if (engine::Object* effect = GameLogic::EffectGet(path)) effect->SetPosition(hero.position());
  }
  SoundManager::Get().PlayBattleSpecial(kLandSound, {});
  GameLogic::CameraShake(GameLogic::CameraShakeType::FirstDrop);
}

Sequence& Fall(EntityHero& hero, float seconds) {
  const engine::Curve& curve = Tables().Curve_curve().GetCurve(kFall);
  Vec3 place = hero.position();
  place.y = 0;
  Lift(hero, place, kHeight);
  return Sequence::Make(&hero)
      .Wait(kHangs)
      .Append(
          engine::Tween(seconds, [&hero, &curve, place](float part) { Lift(hero, place, kHeight * curve.At(part)); })
              .Ease(engine::Ease::Linear)
              .Of(hero))
      .Call([&hero, place] { Land(hero, place); });
}

// What had been learned up to a choice that was not made: the hero gains those levels again, and chooses.
float ExpToGain() {
  constexpr float kHundredths = 100;
  int level = LocalSave::BattleIn_GetLevel(), chosen = LocalSave::BattleIn_GetChosen();
  if (chosen == level) return 0;
  float exp = LocalSave::BattleIn_GetExp() / kHundredths;
  for (const TableTool::Exp_exp& row : Tables().Exp_exp().GetAllBeans()) {
    if (row.LevelID >= chosen && row.LevelID < level) exp += float(row.Exp);
  }
  return exp;
}

// A run that goes on opens the choice that was open; a new one perhaps one of its own.
void Begin(EntityHero& hero) {
  GameManager& game = GameLogic::Release()->Game();
  game.ShowJoy(true);
  game.SetRunning();
  if (BattleModuleData::Get().GetMode() == GameMode::eLevel) {
    constexpr int kLevel = 0, kFirst = 1;
    auto& stage = core::Ask<battle::Stage>();
    if (LocalSave::BattleIn_GetIn()) {
      float exp = ExpToGain();
      int choice = LocalSave::BattleIn_GetLevelUpType();
      bool open = !LocalSave::BattleIn_GetLevelUpSkills().empty();
      LocalSave::BattleIn_UpdateIn();
      if (exp > 0) hero.m_EntityData->AddExp(exp);
      if (open && (exp <= 0 || choice != kLevel)) stage.ChooseSkill(choice);
    } else if (hero.m_EntityData->attribute.ExtraSkill.Value() > 0) {
      stage.ChooseSkill(kFirst);
    }
  }
  LocalSave::BattleIn_UpdateIn();
  GameLogic::Release()->Mode().KeepRun();
}

}  // namespace

Sequence& HeroDropCtrl::StartDrop(EntityHero& hero) {
  return Fall(hero, 0.32f).Wait(kUntilStick).Call([&hero] { Begin(hero); });
}
Sequence& HeroDropCtrl::ChangeDrop(EntityHero& hero) { return Fall(hero, 1.25f); }
