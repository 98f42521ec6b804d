// What the player wins goes into the save here, whatever it is; and the power, the one number that sums up the hero.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/attribute_doors.h"
#include "save/store.h"
#include "tables/drops.h"

namespace core {
class AttributeSet;
}
namespace GameProtocol {
struct CEquipmentItem;
}

namespace LocalSave {

void AddProp(const GameProtocol::CEquipmentItem& item);  // under the server's name
void AddProp(const TableTool::DropData& drop);           // a thing of the equipment table
void AddProps(const TableTool::Drops& drops);            // currencies and what is counted; single pieces are left out

// Currencies as tables write them: "1, 2, 50" is 50 diamonds. Anything else is reported and gives nothing.
void Modify_drop(std::string_view text);
void Modify_drop(const std::vector<std::string>& texts);

void ExcuteModeChest(int dropid);  // rolls a chest and hands it to the window that opens it

int64_t UpdatePower(const core::AttributeSet& hero);
void InitPower();        // start-up
void UpdateAttribute();  // the hero has changed: shows the power when that has, too

}  // namespace LocalSave
