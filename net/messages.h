// What is said between the game and its server: one request class a type, and the replies. Their form: binary.h.
//
//   CDiamondToCoin request;
//   request.m_nCoins = 500;
//   std::string frame = request.buildPacket();  // with the common header, which the server's client has filled in
#pragma once

#include <memory>

#include "engine/json.h"
#include "net/binary.h"
#include "net/equipment_item.h"
#include "net/login.h"
#include "net/mail_info.h"

namespace GameProtocol {

// A reply has the type of its request, or MSG_RESP_RETURN_MESSAGE.
enum MessageType : uint16_t {
  // The number goes into the frame as 16 bits right behind the tag, so both sides have to agree on
  // it.
  MSG_REQ_MAIL_LIST = 4,
  MSG_RESP_RETURN_MESSAGE = 6,
  MSG_REQ_ITEM_PACKET = 7,
  MSG_REQ_USER_LOGIN = 8,
  MSG_REQ_ITEM_UPGRADE = 9,
  MSG_REQ_DIAMOND_TO_COIN = 10,
  MSG_REQ_EQUIP_TRANS = 11,
  MSG_REQ_TRUNCATE_USER = 12,
  MSG_REQ_LIFE_TRANS = 13,
  MSG_REQ_OBTAIN_TREASURE = 14,
  MSG_REQ_EQUIP_COMPOSITE_TRANS = 18,
  MSG_SYNC_GAME_SYSTEM_MASK = 19,
};

// --- replies ---

// The answer to anything that has no reply of its own, or that was refused.
struct CCommonRespMsg {
  enum Status : int16_t {
    MSG_RESPONSE_OK = 0,
    MSG_RESP_DATA_EXIST = 1,  // it came before
    MSG_SELECT_DATA_FAILED = 2,
    MSG_EXPIRED_LOGIN_INFO = 5,
    MSG_USER_LOGIN_FAILED = 6,
    MSG_ARG_INVALID = 7,
    MSG_NOT_ENOUGH_CURRENCY = 8,
    MSG_NOT_ENOUGH_EXP_UPGRADE = 9,
    MSG_NOT_ENOUGH_MATERIAL = 10,
    MSG_NOT_ENOUGH_LIFE = 11,
    MSG_CLIENT_JSON_FORMAT_FAILED = 12,
    MSG_APP_VERSION_TOO_LOW = 16,
    MSG_FORMAT_ERROR = -1,
    MSG_REGEX_ERROR = -2,
    MSG_THREADING_DATABASE_FAILED = -3,
    MSG_STORE_RESULT_FAILED = -4,
    MSG_BAD_LEXICAL_EXCEPTION = -5,
    MSG_COLUMN_UNEXPECTED = -6,
    MSG_SQL_FETCH_FAILED = -7,
    MSG_SQL_QUERY_FAILED = -8,
    MSG_COMMIT_DATA_FAILED = -9,
    MSG_INTERNAL_ARG_FAILED = -10,
    MSG_WRONG_NUM_COL_FIELDS = -11,
    MSG_INSERT_DATA_FAILED = -12,
    MSG_UPDATE_DATA_FAILED = -13,
    MSG_DELETE_DATA_FAILED = -14,
    MSG_BASE64_ENCODE_FAILED = -16,
    MSG_INTERNAL_JSON_LOADS_FAILED = -17,
    MSG_PARSE_STRING_VALUE_FAILED = -18,
  };
  // Kept unsigned, so MSG_FORMAT_ERROR, which is -1, is 65535 here. Cast it to int16_t before
  // comparing it with a negative Status.
  uint16_t m_nStatusCode = 0;  // a Status; the negative ones arrive as large numbers
  std::string m_strInfo;

  // A repeated request counts as accepted, since its data is there already. Negative statuses fail
  // the test because they are large here: 65535 is not <= 1.
  bool Accepted() const { return m_nStatusCode <= MSG_RESP_DATA_EXIST; }
  template <class C>
  void Columns(C& c) {
    c("m_nStatusCode", m_nStatusCode)("m_strInfo", m_strInfo);
  }
};

struct CRespMailList {
  // Reading empties the list once its count has arrived and builds each mail anew. The truth
  // values of CMailInfo are not sent, so they all come out false, and marks that were set before
  // have to be carried over by the reader's caller.
  std::vector<CMailInfo> mailList;

  template <class C>
  void Columns(C& c) {
    c("mailList", mailList);
  }
};

struct CRespItemPacket {
  // A nested record is written in place, without a length of its own: its status is the first
  // thing in the body.
  CCommonRespMsg m_commMsg;
  // Received runs after each item is read and cuts its unique id to 37 bytes.
  std::vector<CEquipmentItem> m_arrayEquipItems;  // with the server's names for them

  template <class C>
  void Columns(C& c) {
    c("m_commMsg", m_commMsg)("m_arrayEquipItems", m_arrayEquipItems);
  }
};

struct CRespDimaonToCoin {
  uint32_t m_nCoins = 0, m_nDiamonds = 0;  // what the player has after the exchange

  template <class C>
  void Columns(C& c) {
    c("m_nCoins", m_nCoins)("m_nDiamonds", m_nDiamonds);
  }
};

// --- requests ---

// Who asks: begins every request's body, and stays out of its JSON form.
struct CommonHeader {
  std::string m_strUserID;
  uint16_t m_nSoftVersion = 0;
  std::string m_strDeviceID;
  std::string m_strAccessToken;  // the server's id of the account

  template <class C>
  void Columns(C& c) {
    // The binary form carries no names, so the order of the calls is the layout. Moving or adding
    // a field shifts everything behind it, here the whole request. With empty texts the header
    // takes 8 bytes: three lengths and the version.
    c("m_strUserID", m_strUserID)("m_nSoftVersion", m_nSoftVersion)("m_strDeviceID", m_strDeviceID);
    c("m_strAccessToken", m_strAccessToken);
  }
};

// Lets a request be sent or kept without knowing its class. The virtual destructor is needed to
// delete one through this type.
class CProtocolBase {
 public:
  virtual ~CProtocolBase() = default;
  virtual uint16_t GetMsgType() const = 0;
  virtual std::string buildPacket() const = 0;  // the whole frame
  virtual engine::Json ToJson() const = 0;      // only what the request itself says

  CommonHeader header;
};

// T is the class that derives from this, as in CDiamondToCoin : Request<CDiamondToCoin, ...>. The
// casts to T reach its Columns without a virtual call, so naming another class there would make
// them invalid.
template <class T, MessageType kType>
class Request : public CProtocolBase {
 public:
  static constexpr MessageType kMsgType = kType;
  uint16_t GetMsgType() const override { return kType; }
  // Whole only refers to this request, which is enough because the frame is finished before the
  // call returns. A mail list request with empty header texts has a body of 8 + 4 bytes; the
  // length field says 12 and the frame has 17.
  std::string buildPacket() const override { return BuildPacket(kType, Whole{*this}); }
  engine::Json ToJson() const override { return engine::JsonFrom(static_cast<const T&>(*this)); }
  // Expects the body alone: tag, type and length, 5 bytes, must have been taken off before. If the
  // header does not fit, the request's own fields are left as they were.
  bool ReadFromStream(CustomBinaryReader& reader) { return reader.Read(header) && reader.Read(static_cast<T&>(*this)); }

 private:
  struct Whole {
    const Request& request;
    // Header first, as ReadFromStream expects it. The names are empty because the binary writer
    // ignores them.
    void Columns(CustomBinaryWriter& c) { c("", request.header)("", static_cast<const T&>(request)); }
  };
};

struct CReqAnnonceMailList : Request<CReqAnnonceMailList, MSG_REQ_MAIL_LIST> {
  uint32_t m_nLastMailID = 0;  // the highest one that the player has

  template <class C>
  void Columns(C& c) {
    c("m_nLastMailID", m_nLastMailID);
  }
};

// What the player has won.
struct CReqItemPacket : Request<CReqItemPacket, MSG_REQ_ITEM_PACKET> {
  // A numbering of its own, apart from MessageType: a run is 1 here, while the message that
  // carries it is 7.
  enum eItemType : uint16_t {
    EBattleType = 1,  // a run; m_nExtraInfo: layers cleared
    ETimeType = 2,
    ELevelType = 3,
    ELayerType = 4,  // m_nExtraInfo: the layer's box
    EDiamondType = 5,
    EMailType = 6,  // m_nExtraInfo: the mail
    EDiamondToCoinType = 7,
    EItemUpgrade = 8,
    EEquipItemTrans = 9,
    EDiamondToLifeTrans = 10,
    ECoinToPotionTrans = 11,
    EDiamondToPotionTrans = 12,
    EObtainTreasureTrans = 13,
    EEquipCompositeTrans = 16,
    EGameHarvestType = 17,
    EAdGetLifeType = 18,
    EAdGetLuckyType = 19,
    EInvalidType = 20,
  };
  uint32_t m_nTransID = 0;
  // Starts as 0, which is no eItemType, so the sender has to set m_nPacketType; Give in
  // run_prize.cpp sets EBattleType.
  uint16_t m_nPacketType = 0, m_nFromType = 0;
  uint32_t m_nExtraInfo = 0;
  uint32_t m_nCoinAmount = 0, m_nDiamondAmount = 0;
  uint16_t m_nLife = 0;  // keys
  // Goes out in 16 bits, so one packet can tell of 65535 at most, though the login answer holds
  // the total in 32.
  uint16_t m_nExperince = 0;
  std::vector<CEquipmentItem> arrayEquipItems;
  uint16_t m_nNormalDiamondItem = 0, m_nLargeDiamondItem = 0;
  uint16_t m_nRebornCount = 0;

  template <class C>
  void Columns(C& c) {
    // Without items this is 32 bytes: 24 up to the experience, 2 for the empty list's count, and 6
    // for the last three fields. Each item adds 22 and the length of its unique id.
    c("m_nTransID", m_nTransID)("m_nPacketType", m_nPacketType)("m_nFromType", m_nFromType);
    c("m_nExtraInfo", m_nExtraInfo)("m_nCoinAmount", m_nCoinAmount)("m_nDiamondAmount", m_nDiamondAmount);
    c("m_nLife", m_nLife)("m_nExperince", m_nExperince)("arrayEquipItems", arrayEquipItems);
    c("m_nNormalDiamondItem", m_nNormalDiamondItem)("m_nLargeDiamondItem", m_nLargeDiamondItem);
    c("m_nRebornCount", m_nRebornCount);
  }
};

struct CUserLoginPacket : Request<CUserLoginPacket, MSG_REQ_USER_LOGIN> {
  // There is nothing to say beyond the header, but the writer, the reader and the JSON form still
  // need a column list to call.
  template <class C>
  void Columns(C&) {}
};

struct CMaterialItem {
  uint32_t m_nEquipID = 0, m_nMaterial = 0;

  template <class C>
  void Columns(C& c) {
    c("m_nEquipID", m_nEquipID)("m_nMaterial", m_nMaterial);
  }
};

struct CItemUpgarde : Request<CItemUpgarde, MSG_REQ_ITEM_UPGRADE> {
  uint32_t m_nTransID = 0;
  uint64_t m_nRowID = 0;
  uint32_t m_nCoins = 0, m_nDiamonds = 0;
  // Goes out as a 16-bit count and 8 bytes for each entry, so two materials take 18.
  std::vector<CMaterialItem> arrayItems;

  template <class C>
  void Columns(C& c) {
    c("m_nTransID", m_nTransID)("m_nRowID", m_nRowID)("m_nCoins", m_nCoins)("m_nDiamonds", m_nDiamonds);
    c("arrayItems", arrayItems);
  }
};

struct CDiamondToCoin : Request<CDiamondToCoin, MSG_REQ_DIAMOND_TO_COIN> {
  uint32_t m_nTransID = 0;
  uint32_t m_nCoins = 0, m_nDiamonds = 0;  // to be got, to be spent

  template <class C>
  void Columns(C& c) {
    // 500 coins go out as the bytes 244, 1, 0, 0, because the lowest comes first and 500 is 256 +
    // 244.
    c("m_nTransID", m_nTransID)("m_nCoins", m_nCoins)("m_nDiamonds", m_nDiamonds);
  }
};

struct CEquipTrans : Request<CEquipTrans, MSG_REQ_EQUIP_TRANS> {
  enum eEquipTransType : uint8_t { ETransBuyType = 1, ETransSellType = 2, ETransInvalidType = 3 };
  uint32_t m_nTransID = 0;
  CEquipmentItem m_stEquipItem;
  uint16_t m_nCoins = 0, m_nDiamonds = 0;
  // An eEquipTransType in one byte. The 0 it starts with is none of them, so it has to be set for
  // each trade.
  uint8_t m_nType = 0;

  template <class C>
  void Columns(C& c) {
    c("m_nTransID", m_nTransID)("m_stEquipItem", m_stEquipItem)("m_nCoins", m_nCoins)("m_nDiamonds", m_nDiamonds);
    c("m_nType", m_nType);
  }
};

struct CTruncateUser : Request<CTruncateUser, MSG_REQ_TRUNCATE_USER> {
  // The body is the same as a login's; only the type in the frame, 12 instead of 8, tells the two
  // apart.
  template <class C>
  void Columns(C&) {}
};

struct CLifeTransPacket : Request<CLifeTransPacket, MSG_REQ_LIFE_TRANS> {
  enum eLifeTransType : uint8_t {
    ETransSpendLife = 1,
    ETransDiamondToLife = 2,
    ETransCoinToPotion = 3,
    ETransDiamondToPotion = 4,
    ETransDiamondToRevival = 5,
    EInvalidType = 6,
  };
  uint32_t m_nTransID = 0;
  uint16_t m_nMaterial = 0;
  // An eLifeTransType, to be set before sending, as 0 is none of them. It follows the transaction
  // and the amount, which makes 7 bytes behind the header.
  uint8_t m_nType = 0;

  template <class C>
  void Columns(C& c) {
    c("m_nTransID", m_nTransID)("m_nMaterial", m_nMaterial)("m_nType", m_nType);
  }
};

struct CReqObtainTreasure : Request<CReqObtainTreasure, MSG_REQ_OBTAIN_TREASURE> {
  uint32_t m_nTransID = 0, m_nCoin = 0;
  // One item and not a list, so no count stands before it.
  CEquipmentItem m_stTreasureItems;

  template <class C>
  void Columns(C& c) {
    c("m_nTransID", m_nTransID)("m_nCoin", m_nCoin)("m_stTreasureItems", m_stTreasureItems);
  }
};

struct CEquipCompositeTrans : Request<CEquipCompositeTrans, MSG_REQ_EQUIP_COMPOSITE_TRANS> {
  uint32_t m_nTransID = 0;
  // Unlike the single item of CReqObtainTreasure, these follow a 16-bit count, which is sent even
  // when it is 0.
  std::vector<CEquipmentItem> m_arrCompositeInfo;

  template <class C>
  void Columns(C& c) {
    c("m_nTransID", m_nTransID)("m_arrCompositeInfo", m_arrCompositeInfo);
  }
};

struct CReqSyncGameSystemMask : Request<CReqSyncGameSystemMask, MSG_SYNC_GAME_SYSTEM_MASK> {
  // A reply's record used in a request: Accepted means nothing here, as the status is no Status.
  // m_strInfo is sent too, and takes 2 bytes for its length when empty.
  CCommonRespMsg m_syncMsg;  // its status is the number of the system that was opened

  template <class C>
  void Columns(C& c) {
    c("m_syncMsg", m_syncMsg);
  }
};

}  // namespace GameProtocol
