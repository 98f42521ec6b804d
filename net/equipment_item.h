// One owned thing as the game server tells it.
#pragma once

#include <cstdint>
#include <string>

namespace GameProtocol {

struct CEquipmentItem {
  std::string m_nUniqueID;
  uint64_t m_nRowID = 0;
  uint32_t m_nEquipID = 0, m_nLevel = 0;
  uint32_t m_nFragment = 0;  // how many
};

}  // namespace GameProtocol
