/*
 * Turns the bytes of an answer into a ServerReply. ReadReply unpacks them, checks the frame and
 * compares the type with that of the request, then ReadData reads the matching message. The kind
 * starts as eForeign, and the early returns rely on that.
 */
#include "server/net_response.h"

#include "core/debugger.h"
#include "core/report.h"
#include "engine/gzip.h"

namespace Vyx::Net {
namespace {

using namespace GameProtocol;
using Kind = ServerReply::Kind;

constexpr size_t kLargest = 1 << 20;  // far more than any account needs

Kind ReadData(CustomBinaryReader& reader, ServerReply& reply) {
  // The argument picks the message type. It is stored only after a complete read, so a failed one
  // leaves response.data empty.
  auto read = [&]<class T>(T data) {
    if (!reader.Read(data)) return Kind::eUnreadable;
    reply.response.data = std::move(data);
    return Kind::eData;
  };
  switch (reply.type) {
    case MSG_REQ_MAIL_LIST:
      return read(CRespMailList());
    case MSG_REQ_USER_LOGIN:
      return read(CRespUserLoginPacket());
    case MSG_REQ_DIAMOND_TO_COIN:
      return read(CRespDimaonToCoin());
    case MSG_REQ_ITEM_PACKET:
    case MSG_REQ_EQUIP_TRANS:
    case MSG_REQ_EQUIP_COMPOSITE_TRANS:
      // Unlike the other messages, a cut-off one is replaced by a default one and goes on to the
      // status check below.
      if (read(CRespItemPacket()) == Kind::eUnreadable) {  // the things themselves come with the next login
        core::Reported("CRespItemPacket", "ReadFromStream error");
        reply.response.data = CRespItemPacket();
      }
      if (const CCommonRespMsg& message = reply.response.Get<CRespItemPacket>()->m_commMsg; !message.Accepted()) {
        // `message` refers into response.data, so it must be copied to the error before the data
        // is cleared.
        reply.response.error = message;
        reply.response.data = {};
        return Kind::eCommon;
      }
      return Kind::eData;
    default:
      return Kind::eUnknown;
  }
}

}  // namespace

ServerReply ReadReply(uint16_t request, std::string_view body, bool zipped) {
  ServerReply reply;
  // Declared outside the block because `body`, and with it the reader, views this string until the
  // end.
  std::optional<std::string> unpacked;
  if (zipped) {
    unpacked = engine::Gunzip(body, kLargest);
    if (!unpacked) return reply;
    body = *unpacked;
  }
  CustomBinaryReader reader(body);
  uint8_t tag = 0;
  uint16_t length = 0;  // says nothing that the body doesn't
  reader.Read(tag), reader.Read(reply.type), reader.Read(length);
  if (!reader.Good() || tag != MSG_HEADER_TAG || body.size() > kLargest) return reply;
  if (reply.type == request) {
    reply.kind = ReadData(reader, reply);
  } else if (reply.type == MSG_RESP_RETURN_MESSAGE) {
    // Without its status it says nothing, and least of all that all is well.
    if (reader.Left() >= sizeof(uint16_t)) reply.kind = Kind::eCommon;
    // The error is created before reading, so it exists even if the message breaks off partway.
    if (!reader.Read(reply.response.error.emplace())) {
      core::Reported("HttpSendClient", "MSG_RESP_RETURN_MESSAGE read {0} stream error", request);
    }
  }
  return reply;
}

}  // namespace Vyx::Net
