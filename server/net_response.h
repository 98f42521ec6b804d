// How a request is sent, and what comes back.
#pragma once

#include <optional>
#include <variant>

#include "engine/callback.h"
#include "net/messages.h"

namespace Vyx::Net {

enum class SendType : int {
  eUDP = 0,         // tried for 20 s
  eCache = 1,       // kept until the server has answered
  eCacheForce = 2,  // the same
  eLoop = 3,        // a silent server is asked again at its other addresses
  eForceLoop = 4,   // the same
  eForceOnce = 5,   // tried for 20 s
};
constexpr bool IsCache(SendType type) { return type == SendType::eCache || type == SendType::eCacheForce; }
constexpr bool IsLoop(SendType type) { return type == SendType::eLoop || type == SendType::eForceLoop; }
// The player waits for it behind a mask, and is told when it fails.
constexpr bool IsForce(SendType type) { return int(type) >= 4 || type == SendType::eCacheForce; }

struct NetResponse {
  std::variant<std::monostate, GameProtocol::CRespMailList, GameProtocol::CRespItemPacket,
               GameProtocol::CRespUserLoginPacket, GameProtocol::CRespDimaonToCoin>
      data;
  std::optional<GameProtocol::CCommonRespMsg> error;  // the server has only this to say, which may be good news

  template <class T>
  const T* Get() const {
    return std::get_if<T>(&data);
  }
  bool IsTimeOut() const { return data.index() == 0 && !error; }  // nobody has answered anything useful
};
using NetCallback = engine::Callback<void(const NetResponse&)>;

// What the bytes of an answer to a request of this type say.
struct ServerReply {
  enum class Kind {
    eForeign,     // no frame, or the answer to something else
    eUnknown,     // of a type that has no reply
    eUnreadable,  // cut off
    eData,
    eCommon,
  };
  Kind kind = Kind::eForeign;
  uint16_t type = 0;
  NetResponse response;
};
// From any thread.
ServerReply ReadReply(uint16_t request, std::string_view body, bool zipped);

}  // namespace Vyx::Net
