/*
 * Shows a list of things as cells taken from a pool. Each call to MakerEquipOnes gives the old
 * cells back and fills new ones from the same pool, so a row can be refilled often. A tap opens
 * the information window for the cell's thing in its prize form.
 */
#include "screens/equip/equip_row.h"

#include "core/game_tools.h"
#include "screens/guide/guide_manager.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;

void EquipMentManager::MakerEquipOnes(const std::vector<LocalSave::EquipRef>& list) { MakerEquipOnes(list, {}); }

void EquipMentManager::MakerEquipOnes(const std::vector<LocalSave::EquipRef>& list,
                                      const std::vector<Ref<Object>>& places) {
  // The pool is made at the first use, with one cell under it to serve as the model for the rest.
  if (!pool_) {
    pool_ = &LocalSceneObjctPool::Create(GetObject());
    pool_->CreateCache<EquipOneCtrl>(UIResourceCreator::Get(UIResourceCreator::kEquip, &pool_->GetObject()));
  }
  // Gives the old cells back before any are taken, so that they can be used again for this list.
  ClearEquip();
  for (size_t i = 0; i < list.size(); ++i) {
    EquipOneCtrl& cell = *pool_->DeQueue<EquipOneCtrl>();
    GameTools::SetParentNormal(cell.GetObject(), GetObject());
    // With five things and three places, the first three are moved and the last two stay where the
    // row puts them. An empty place counts as none.
    if (i < places.size() && places[i]) cell.GetObject().SetPosition(places[i]->Position());
    cell.NewInit(list[i]);
    cell.OnClickEvent = {this, &EquipMentManager::Choose};
    cells_.push_back(&cell);
  }
}

void EquipMentManager::ClearEquip() {
  cells_.clear();
  if (pool_) pool_->Collect<EquipOneCtrl>();
}

void EquipMentManager::Choose(EquipOneCtrl& cell) {
  GuideManager::Get().mEquip.CurrentOver(1);
  WindowUI::Show<EquipInfoModuleProxy>(WindowID_EquipInfo, {cell.equipdata, EquipInfoModuleProxy::InfoType::ePrize});
}
