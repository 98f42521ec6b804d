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

  template <class C>
  void Columns(C& c) {
    c("m_nMin", m_nMin)("m_nMax", m_nMax)("m_i64Timestamp", m_i64Timestamp);
  }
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

  std::vector<CEquipmentItem> m_arrayEquipData;  // cards too: their ids end at 999
  std::vector<CRestoreItem> m_arrayRestoreData;
  std::vector<int64_t> m_arrayTimestampData;
  uint32_t m_nTransID = 0;  // the last one that the server has seen
  uint32_t m_nCoins = 0, m_nDiamonds = 0;
  uint16_t m_nMaxLayer = 0, m_nLayerBoxID = 0, m_nLevel = 0;
  uint32_t m_nExperince = 0;
  uint32_t m_nTreasureRandomCount = 0;  // card draws
  uint16_t m_nBattleRebornCount = 0;
  std::string m_strUserAccessToken;  // nobody uses it
  uint64_t m_nUserRawId = 0;
  uint16_t m_nExtraNormalDiamondItem = 0, m_nExtraLargeDiamondItem = 0;
  int64_t m_nGameSystemMask = 0;

  template <class C>
  void Columns(C& c) {
    c("m_arrayEquipData", m_arrayEquipData)("m_arrayRestoreData", m_arrayRestoreData);
    c("m_arrayTimestampData", m_arrayTimestampData)("m_nTransID", m_nTransID)("m_nCoins", m_nCoins);
    c("m_nDiamonds", m_nDiamonds)("m_nMaxLayer", m_nMaxLayer)("m_nLayerBoxID", m_nLayerBoxID)("m_nLevel", m_nLevel);
    c("m_nExperince", m_nExperince)("m_nTreasureRandomCount", m_nTreasureRandomCount);
    c("m_nBattleRebornCount", m_nBattleRebornCount)("m_strUserAccessToken", m_strUserAccessToken);
    c("m_nUserRawId", m_nUserRawId)("m_nExtraNormalDiamondItem", m_nExtraNormalDiamondItem);
    c("m_nExtraLargeDiamondItem", m_nExtraLargeDiamondItem)("m_nGameSystemMask", m_nGameSystemMask);
  }

  int64_t GetTime(size_t index) const { return index < m_arrayTimestampData.size() ? m_arrayTimestampData[index] : 0; }
  int64_t GetServerTime() const { return GetTime(ECurSrvItemIndex); }
  int64_t GetHarvestTime() const { return GetTime(EHarvestItemIndex); }
  const CRestoreItem* GetRestore(size_t index) const {
    return index < m_arrayRestoreData.size() ? &m_arrayRestoreData[index] : nullptr;
  }
};

}  // namespace GameProtocol
