// What the game server answers to a login: everything it knows of the account.
#pragma once

#include <vector>

#include "net/equipment_item.h"

namespace GameProtocol {

// Something that fills up again with time.
struct CRestoreItem {
  int16_t m_nMin = 0;  // how many there are
  uint16_t m_nMax = 0;
  int64_t m_i64Timestamp = 0;  // when the refill began
};

struct CRespUserLoginPacket {
  enum Times { ECurSrvItemIndex, EHarvestItemIndex };
  enum Restores {
    ELifeItemIndex,
    ENormalDiamondItemIndex,
    ELargeDiamondItemIndex,
    EAdGetLifeItemIndex,
    EAdGetLuckyItemIndex
  };

  uint64_t m_nUserRawId = 0;
  int64_t m_nGameSystemMask = 0;
  uint16_t m_nBattleRebornCount = 0;
  uint32_t m_nTreasureRandomCount = 0;  // card draws
  std::vector<int64_t> m_arrayTimestampData;
  std::vector<CRestoreItem> m_arrayRestoreData;
  uint32_t m_nCoins = 0, m_nDiamonds = 0, m_nExperince = 0;
  uint16_t m_nLevel = 0;
  uint16_t m_nExtraNormalDiamondItem = 0, m_nExtraLargeDiamondItem = 0;
  uint32_t m_nTransID = 0;
  uint16_t m_nLayerBoxID = 0, m_nMaxLayer = 0;
  std::vector<CEquipmentItem> m_arrayEquipData;

  int64_t GetTime(size_t index) const { return index < m_arrayTimestampData.size() ? m_arrayTimestampData[index] : 0; }
  int64_t GetServerTime() const { return GetTime(ECurSrvItemIndex); }
  int64_t GetHarvestTime() const { return GetTime(EHarvestItemIndex); }
  const CRestoreItem* GetRestore(size_t index) const {
    return index < m_arrayRestoreData.size() ? &m_arrayRestoreData[index] : nullptr;
  }
};

}  // namespace GameProtocol
