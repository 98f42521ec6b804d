// The client of the game server. The game changes the player's state at once, by itself, and tells the server
// afterwards. What the server answers takes nothing back (save/login.h).
//
//   CDiamondToCoin request;
//   request.m_nTransID = LocalSave::SaveExtra().GetTransID();
//   NetManager::SendInternal(request, SendType::eForceOnce, {this, [this](const NetResponse& response) {
//     if (response.Get<CRespDimaonToCoin>()) …  // sold; its amounts do not know what the menu sells
//   }});
#pragma once

#include "core/ask.h"
#include "core/game_time.h"
#include "save/doors.h"
#include "save/purse.h"
#include "server/http_send_client.h"
#include "server/net_caches.h"
#include "server/net_response.h"

namespace Vyx::Net {

class NetManager : public engine::Service<NetManager>,
                   core::Answers<LocalSave::GameServer>,
                   core::Answers<LocalSave::MailServer>,
                   core::Answers<LocalSave::Requests> {
 public:
  // Returns at once. The callback is called once, in a later frame; see HTTPSendClient for the two numbers.
  template <class T>
  static void SendInternal(T packet, SendType type, NetCallback callback = {}, int count = HTTPSendClient::kTries,
                           int time = HTTPSendClient::kTimeOut) {
    Send(std::make_shared<T>(std::move(packet)), type, std::move(callback), count, time);
  }
  static bool IsNetConnect();  // the device could reach somebody

  // Tells what has been won: the sums of the currencies, and each thing under the id that it has in the bag.
  static GameProtocol::CReqItemPacket GetItemPacket(const LocalSave::Got& got);

  core::ServerClock clock;
  NetCaches mNetCache;

 private:
  static void Send(std::shared_ptr<GameProtocol::CProtocolBase> packet, SendType type, NetCallback callback, int count,
                   int time);
  bool IsSet() const override;
  void Login(Mode mode, std::function<void(const GameProtocol::CRespUserLoginPacket*)> done) override;
  void SendSystemOpen(int system) override;
  void AskForMails(uint32_t m_nLastMailID, std::function<void(const Answer&)> done) override;
  bool IsEmpty() override { return mNetCache.IsEmpty(); }
};

}  // namespace Vyx::Net
