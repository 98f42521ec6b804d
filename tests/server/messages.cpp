// The bytes that the game and its server exchange.
#include "net/messages.h"

#include "engine/gzip.h"
#include "server/net_response.h"

using namespace GameProtocol;
using Vyx::Net::ReadReply, Vyx::Net::ServerReply;
using Kind = ServerReply::Kind;
using std::string_literals::operator""s;

namespace {

// Pins down the format of messages by building packets and comparing them as bytes and as JSON,
// then by reading them back whole, cut short or altered. A frame begins with five bytes: a tag,
// the type and the length of the body, the last two little-endian. The body follows field by
// field. BuildPacket and buildPacket write such frames, and ReadReply sorts what arrives into
// kinds.
std::string Hex(const std::string& bytes) {
  std::string text;
  // The byte has to be unsigned: as a signed char, 0xff would shift to -1 and index before the
  // digits.
  for (unsigned char byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}

CReqItemPacket Packet() {
  CReqItemPacket packet;
  packet.header = {"ann", 2, "dev", "77"};
  packet.m_nTransID = 0x01020304;
  packet.m_nPacketType = packet.EBattleType;
  packet.m_nExtraInfo = 9;
  // Needs more than 16 bits: 70000 is 0x11170, which stands in the frame as 70110100.
  packet.m_nCoinAmount = 70000;
  packet.m_nLife = 5;
  packet.m_nExperince = 6;
  packet.arrayEquipItems = {{"u1", 0, 1010201, 1, 3}};
  packet.m_nRebornCount = 1;
  return packet;
}

TEST(Messages, FramesAreRightToTheLastByte) {
  EXPECT_EQ(Hex(BuildPacket(MSG_RESP_RETURN_MESSAGE, CCommonRespMsg())), "0d0600040000000000");
  CUserLoginPacket login;
  login.header = {"abc", 2, "d", "0"};
  // The body takes 5 + 2 + 3 + 3 = 13 bytes, hence 0d00 after the type; two bytes of length
  // precede the text of each string.
  EXPECT_EQ(Hex(login.buildPacket()),
            "0d08000d000300616263"
            "0200"
            "010064"
            "010030");
  EXPECT_EQ(Hex(Packet().buildPacket()),
            "0d07004800"
            "0300616e6e"
            "0200"
            "0300646576"
            "02003737"  // who
            "04030201"
            "0100"
            "0000"
            "09000000"
            "70110100"
            "00000000"
            "0500"
            "0600"
            "0100"
            "02007531"
            "0000000000000000"
            "196a0f00"
            "01000000"
            "03000000"
            "0000"
            "0000"
            "0100");
  CMailInfo mail;
  mail.IsReaded = mail.m_bIsGot = true;
  mail.m_nMailID = 1;
  EXPECT_EQ(BuildPacket(4, mail).size(), 5u + 4 + 2 + 2 + 2 + 8 + 2 + 2) << "marks of the device stay here";
}

TEST(Messages, TheSameListMakesTheFormOfTheFile) {
  // The header with the user is in the frame but not in the JSON. The other fields keep the order
  // of the frame, and 0x01020304 becomes 16909060.
  EXPECT_EQ(engine::WriteJson(Packet().ToJson()),
            R"({"m_nTransID":16909060,"m_nPacketType":1,"m_nFromType":0,"m_nExtraInfo":9,"m_nCoinAmount":70000,)"
            R"("m_nDiamondAmount":0,"m_nLife":5,"m_nExperince":6,"arrayEquipItems":[{"m_nUniqueID":"u1","m_nRowID":0,)"
            R"("m_nEquipID":1010201,"m_nLevel":1,"m_nFragment":3}],"m_nNormalDiamondItem":0,"m_nLargeDiamondItem":0,)"
            R"("m_nRebornCount":1})");
}

TEST(Messages, WhatIsCutOffAnywhereIsNeverTakenForWhole) {
  CRespUserLoginPacket login;
  // Of these 40 characters 37 come back, while the negative numbers below must keep their sign.
  login.m_arrayEquipData = {{std::string(40, 'x'), 1, 2, 3, 4}};
  login.m_arrayRestoreData = {{-1, 20, 5}};
  login.m_arrayTimestampData = {7};
  login.m_nGameSystemMask = -2;
  std::string frame = BuildPacket(MSG_REQ_USER_LOGIN, login);
  // The length in the head ends the frame, so the four bytes after it change nothing.
  ServerReply whole = ReadReply(MSG_REQ_USER_LOGIN, frame + "more", false);
  ASSERT_EQ(whole.kind, Kind::eData);
  auto* read = whole.response.Get<CRespUserLoginPacket>();
  ASSERT_TRUE(read);
  EXPECT_EQ(read->m_arrayEquipData[0].m_nUniqueID.size(), 37u);
  EXPECT_EQ(read->GetRestore(0)->m_nMin, -1);
  EXPECT_EQ(read->GetServerTime(), 7);
  EXPECT_EQ(read->GetHarvestTime(), 0);
  EXPECT_EQ(read->m_nGameSystemMask, -2);
  // With 0 to 4 bytes the head itself is incomplete and the reply counts as foreign; from 5 on the
  // head is there but the body is short, which is unreadable. Both leave a response that looks
  // like a timeout.
  for (size_t length = 0; length < frame.size(); ++length) {
    ServerReply cut = ReadReply(MSG_REQ_USER_LOGIN, frame.substr(0, length), false);
    EXPECT_EQ(cut.kind, length < 5 ? Kind::eForeign : Kind::eUnreadable) << length;
    EXPECT_TRUE(cut.response.IsTimeOut());
  }
}

TEST(Messages, WhatAnAnswerIs) {
  std::string mails = BuildPacket(4, CRespMailList{{CMailInfo()}}),
              refused = BuildPacket(6, CCommonRespMsg{65535, "no"});
  // A common message of type 6 may answer request 7, whereas a list of type 4 may not. Seven bytes
  // of it, the head and the status, are enough for a refusal; six hold only half the status.
  struct Case {
    const char* what;
    uint16_t request;
    std::string body;
    bool zipped;
    Kind kind;
  } cases[] = {
      {"a list of mails", 4, mails, false, Kind::eData},
      {"the same, zipped", 4, engine::Gzip(mails), true, Kind::eData},
      {"damaged", 4, engine::Gzip(mails).substr(0, 20), true, Kind::eForeign},
      {"a bomb", 4, engine::Gzip(mails + std::string(2 << 20, 'x')), true, Kind::eForeign},
      {"for something else", 7, mails, false, Kind::eForeign},
      {"another tag", 4, "\x0e" + mails.substr(1), false, Kind::eForeign},
      {"a type without a reply", 19, BuildPacket(19, CCommonRespMsg()), false, Kind::eUnknown},
      {"a refusal", 7, refused, false, Kind::eCommon},
      {"a refusal without its reason", 7, refused.substr(0, 7), false, Kind::eCommon},
      {"one without its status is no consent", 7, refused.substr(0, 6), false, Kind::eForeign},
  };
  for (auto& one : cases) EXPECT_EQ(ReadReply(one.request, one.body, one.zipped).kind, one.kind) << one.what;
  EXPECT_FALSE(ReadReply(7, refused, false).response.error->Accepted());
}

}  // namespace
