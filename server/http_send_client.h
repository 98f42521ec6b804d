// Carries one request to the game server and then ends. A second try sets out when the first one has been silent for a
// while; whichever is answered first decides.
#pragma once

#include "engine/http.h"
#include "engine/object.h"
#include "server/net_caches.h"
#include "server/net_response.h"

namespace Vyx::Net {

class HTTPSendClient : public engine::Component {
 public:
  static constexpr int kTries = 2, kTimeOut = 10;

  // `timeout`: seconds between two tries. The callback is called once, in a later frame: of a forced request after
  // `count` times that long at the latest.
  static void StartSend(NetCacheRef entry, SendType type, NetCallback callback = {}, int count = kTries,
                        int timeout = kTimeOut);

  void FrameStep() override;
  void Destroyed() override;

 private:
  struct Try {
    int index = 0;
    double begins = 0;  // real time, as all of it
    bool sent = false;
    double ends = 0;
    engine::HttpCall call = {};
    std::shared_ptr<const ServerReply> reply = {};  // there when the call is done
  };
  enum class Keep { No, Same, Raise };  // what becomes of a request that is to be kept

  void Send(Try& one);
  void Judge(Try& one);
  void Answer(const ServerReply& reply);
  void Restart(int index);
  void Late();
  void Fail();
  void End(const NetResponse& response, Keep keep);
  void DoResponse(const NetResponse& response) const;
  bool OfThisPlayer() const;
  void ShowMask(bool show);

  NetCacheRef entry_;
  SendType mSendType_{};
  NetCallback callback_;
  int count_ = 0, timeout_ = 0;
  int sendcount_ = 10;  // restarts left
  double ends_ = 0;     // of a forced request: the player waits for it
  std::string mIP_;     // in use instead of the host's name
  std::vector<Try> tries_;
  bool bShowMask_ = false, ended_ = false;
};

}  // namespace Vyx::Net
