#include "modes/hero_drop_ctrl.h"
#include "core/ask.h"

#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "media/sound_manager.h"
#include "save/battle_in.h"
#include "tables/characters.h"
#include "tables/registry.h"

using engine::Sequence;
using engine::Vec3;

namespace {

constexpr float kHeight = 32.5f;
constexpr int kFall = 100007, kLandSound = 5000005;
constexpr float kHangs = 0.2f;  // over frames that are long because a room was built
constexpr float kUntilStick = 0.6f;

void Lift(EntityHero& hero, float height) {
  Vec3 at = hero.position();
  hero.SetPosition({at.x, height, at.z});
}

void Land(EntityHero& hero) {
  Lift(hero, 0);
  for (const char* path : {"Effect/Smoke/Smoke", "Game/Player/wave"}) {
    if (engine::Object* effect = GameLogic::EffectGet(path)) effect->SetPosition(hero.position());
  }
  SoundManager::Get().PlayBattleSpecial(kLandSound, {});
  GameLogic::CameraShake(GameLogic::CameraShakeType::FirstDrop);
}

Sequence& Fall(EntityHero& hero, float seconds) {
  const engine::Curve& curve = TableTool::LocalModelManager::Get().Curve_curve().GetCurve(kFall);
  Lift(hero, kHeight);
  return Sequence::Make(&hero)
      .Wait(kHangs)
      .Append(engine::Tween(seconds, [&hero, &curve](float part) { Lift(hero, kHeight * curve.At(part)); })
                  .Ease(engine::Ease::Linear)
                  .Of(hero))
      .Call([&hero] { Land(hero); });
}

// A run that goes on opens the choice that was open; a new one perhaps one of its own.
void Begin(EntityHero& hero) {
  GameManager& game = GameLogic::Release()->Game();
  game.ShowJoy(true);
  game.SetRunning();
  if (BattleModuleData::Get().GetMode() == GameMode::eLevel) {
    constexpr int kFirst = 1;
    auto& stage = core::Ask<battle::Stage>();
    if (LocalSave::BattleIn_GetIn()) {
      if (!LocalSave::BattleIn_GetLevelUpSkills().empty()) stage.ChooseSkill(LocalSave::BattleIn_GetLevelUpType());
    } else if (hero.m_EntityData->attribute.ExtraSkill.Value() > 0) {
      stage.ChooseSkill(kFirst);
    }
  }
  LocalSave::BattleIn_UpdateIn();
}

}  // namespace

Sequence& HeroDropCtrl::StartDrop(EntityHero& hero) {
  return Fall(hero, 0.32f).Wait(kUntilStick).Call([&hero] { Begin(hero); });
}
Sequence& HeroDropCtrl::ChangeDrop(EntityHero& hero) { return Fall(hero, 1.25f); }
