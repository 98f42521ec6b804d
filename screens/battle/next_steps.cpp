/*
 * Gathers up to six pictures of what the player can collect or raise after a run, with a headline
 * above them. Fill asks the save for chest, hero and equipment in that order, fills the rows, then
 * lets BossWasLeft replace the usual headline. Its result tells the caller whether there is
 * anything to show.
 */
#include "screens/battle/next_steps.h"

#include <cmath>
#include <vector>

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/numbers.h"
#include "maps/goods_kinds.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "save/growth.h"
#include "save/guide.h"
#include "save/heroes.h"
#include "save/stage.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "ui/rows.h"

using namespace engine;

std::string BossWasLeft() {
  constexpr float kNear = 0.6f;
  float left = BattleModuleData::Get().GetBossHPPercent();
  // Only a share above 0 and up to 0.6 is worth naming, and without a running battle there are no
  // entities to search.
  if (left <= 0 || left > kNear || !GameLogic::Release()) return {};
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    if (!one || one->GetIsDead() || GetGoodType(one->ClassID) != MapGoodType::Boss) continue;
    auto* boss = Tables().Soldier_soldier().GetBeanById(one->ClassID);
    auto& texts = LanguageManager::Get();
    if (boss) {
      // Rounded up, so 0.113 gives 12% and a boss with a sliver left never reads 0%.
      return texts.GetLanguageByTID("gameover_boss_left", texts.GetLanguageByTID(boss->Notes),
                                    ToText(int(std::ceil(left * 100))) + "%");
    }
  }
  return {};
}

bool NextSteps::Fill() {
  constexpr size_t kMost = 6;
  struct Step {
    std::shared_ptr<Sprite> icon;
    bool raises = true;
  };
  std::vector<Step> steps;
  if (LocalSave::Stage_LayerBoxReached(LocalSave::Stage_GetNextID())) {
    steps.push_back({ResourceManager::GetSprite("ui", "chest"), false});
  }
  int hero = LocalSave::mHeroData().currentHeroId;
  if (LocalSave::CanRaiseHero(hero) == LocalSave::Refusal::None) steps.push_back({SpriteManager::GetHeroIcon(hero)});
  if (LocalSave::mGuideData().IsOpen(LocalSave::Tours::Equipment)) {
    for (auto& piece : LocalSave::Raisable()) steps.push_back({SpriteManager::GetEquip(piece->EquipIcon())});
  }
  // Chest and hero go in first, so the cut drops only equipment: with both there, four pieces
  // stay.
  if (steps.size() > kMost) steps.resize(kMost);
  FillRows<NextStep>(*copystep, steps.size(), [&](size_t i, NextStep& row) {
    row.Image_Icon->SetSprite(steps[i].icon);
    row.Raises->SetActive(steps[i].raises);
  });
  std::string boss = BossWasLeft();
  Text_Head->SetText(boss.empty() ? LanguageManager::Get().GetLanguageByTID("gameover_next") : boss);
  return !steps.empty() || !boss.empty();
}
