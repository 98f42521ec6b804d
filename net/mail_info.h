// One mail of the game server, as it arrives and as it is kept.
#pragma once

#include <cstdint>
#include <string>

namespace GameProtocol {

struct CMailInfo {
  enum eMailType : uint16_t { ENormalMailType = 1, EReimburseMailType = 2, eForcePopType = 3, EInvalidMailType = 4 };

  bool IsReaded = false, IsGot = false;  // marks of this device: opened, rewards taken
  uint32_t m_nMailID = 0;
  std::string m_strTitle, m_strContent;
  uint16_t m_nMailType = 0;
  uint64_t m_i64PubTime = 0;  // when it was published
  uint16_t m_nCoins = 0, m_nDiamond = 0;
  bool m_bIsReaded = false, m_bIsGot = false;  // as the server has them

  bool IsHaveReward() const { return (m_nCoins || m_nDiamond) && m_nMailType == EReimburseMailType; }
  bool IsShowRed() const { return !IsReaded || (IsHaveReward() && !IsGot); }
  bool checkValid() const { return m_nMailType < EInvalidMailType; }

  template <class C>
  void Columns(C& c) {
    c("IsReaded", IsReaded)("IsGot", IsGot)("m_nMailID", m_nMailID)("m_strTitle", m_strTitle);
    c("m_strContent", m_strContent)("m_nMailType", m_nMailType)("m_i64PubTime", m_i64PubTime)("m_nCoins", m_nCoins);
    c("m_nDiamond", m_nDiamond)("m_bIsReaded", m_bIsReaded)("m_bIsGot", m_bIsGot);
  }
};

}  // namespace GameProtocol
