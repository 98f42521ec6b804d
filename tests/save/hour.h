// What a player does in an hour, whatever the save held before.
#pragma once

#include "core/attribute_doors.h"
#include "save/local_save.h"
#include "tables/registry.h"
#include "tables/shop.h"

namespace LocalSave {

// Runs through many changes of the save and ignores their results, so a refusal is as good as a
// success here. player itself is used only for its list of pieces.
inline void PlayAnHour(Player& player) {
  auto& tables = Tables();
  Modify_Gold(100);
  Modify_Key(-1, false);
  GiveLevels(1);
  for (int i = 0; i < 3; ++i) {
    Card_GetRandom();
    GetCardSucceed();
    for (CardOne* card : GetWearCards()) card->GetNextAttribute(0);
    mFakeStageDrop().GetDropList();
    mFakeStageDrop().Modfy_GetDropList(5001);
    Give(tables.Drop_Drop().GetDropList(1201, 1));
  }
  // Raises a low level and falls short of a high one: 4 gives 9, but 20 gives 17.
  mStage().UpdateMaxLevel(mStage().MaxLevel / 2 + 7);
  mStage().GetCurrentMaxLevel();
  Stage_CheckUnlockNext(20);
  Stage_GetNextEnd();
  GetActiveCount(1);
  Achieve_AddProgress(101, 1);
  Achieve_get_finish_notgot_count();
  Modify_DiamondExtraCount(BoxChoose_DiamondNormal, 1);
  IsBoxOpenFree(BoxChoose_FicheLarge);
  mHarvest().refresh_rewards();
  mHarvest().Get_to_pack();
  GetNeedDiamond(1000);
  mHeroData().levelUp(0);
  // No hero need have the id 0, hence the check for null.
  if (HeroOne* hero = mHeroData().GetHero(0)) hero->GetHeroUnlockSkills();
  tables.Shop_MysticShop().RandomShop(1, 5, 1);
  SaveExtra().AddLayerCount(1, 1);
  Mail().MailReaded(1);
  Mail().CheckMainPop();
  // Goes over a copy of the list, so calls that add, remove or reorder pieces cannot upset the
  // loop.
  for (EquipRef one : std::vector(player.equips.list)) {
    std::vector<TableTool::DropData> refund;
    one->CombineReturn(refund);
    one->CanLevelUp();
    EquipWear(*one, Equip_GetCanWearIndex(*one).value_or(0));
    EquipLevelUp(*one);
  }
  core::AttributeSet hero;
  Equip_Attribute2(hero);
  BattleIn_CheckInit();
  BattleIn_GetIn();
  BattleIn_Restore();
  BattleIn_Init();
  BattleIn_UpdateTmxID("map");
}

}  // namespace LocalSave
