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

  template <class C>
  void Columns(C& c) {
    c("m_nUniqueID", m_nUniqueID)("m_nRowID", m_nRowID)("m_nEquipID", m_nEquipID)("m_nLevel", m_nLevel);
    c("m_nFragment", m_nFragment);
  }
  void Received() {
    constexpr size_t kIdLength = 37;
    if (m_nUniqueID.size() > kIdLength) m_nUniqueID.resize(kIdLength);
  }
};

}  // namespace GameProtocol
