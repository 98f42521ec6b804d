// A row of cells in a window, for what it gives or sells; a tap shows what the thing is. It is a component of the
// panel, on the object whose layout places the cells, and goes with its window, whatever closes that.
//
//   <object name="prizes"><GridLayout …/><EquipMentManager/></object>
//   prizes->MakerEquipOnes(list);            // in place of what was there
#pragma once

#include <vector>

#include "core/scene_pool.h"
#include "screens/equip/equip_cell.h"

// What the window of a thing is opened with.
struct EquipInfoModuleProxy {
  static constexpr const char* NAME = "EquipInfoModuleProxy";
  enum class InfoType { eNormal, eBuy, eOpen, ePrize };  // the last: to look at, without Wear and Upgrade
  struct Transfer {
    LocalSave::EquipRef one;
    InfoType type = InfoType::eNormal;
    // For whoever opened it. The window has closed when the last three are called.
    engine::Callback<void()> updatecallback{};  // after every level gained
    engine::Callback<void()> wearcallback{};    // to be worn, or taken off
    engine::Callback<void()> Opencallback{};    // eOpen: to be opened
    engine::Callback<void()> buycallback{};     // eBuy: to be sold to the player
    TableTool::DropData price{};                // eBuy
  };
};

class EquipMentManager : public engine::Component {
 public:
  void MakerEquipOnes(const std::vector<LocalSave::EquipRef>& list);
  // Each at the place of its number; without one it hangs in the row.
  void MakerEquipOnes(const std::vector<LocalSave::EquipRef>& list,
                      const std::vector<engine::Ref<engine::Object>>& places);
  void ClearEquip();
  const std::vector<engine::Ref<EquipOneCtrl>>& Cells() const { return cells_; }

 private:
  void Choose(EquipOneCtrl& cell);
  engine::Ref<LocalSceneObjctPool> pool_;
  std::vector<engine::Ref<EquipOneCtrl>> cells_;
};
