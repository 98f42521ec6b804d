/*
 * Turns the game's requests into queue entries for HTTPSendClient and answers what the stores ask
 * of the server. Replies come back through callbacks. A login reply has to pass several checks
 * here before its caller sees it, because the player, the account or the state told to the server
 * may have changed since the request left.
 */
#include "server/net_manager.h"

#include "core/report.h"
#include "core/run_doors.h"
#include "engine/device.h"
#include "engine/numbers.h"
#include "save/daily_tasks.h"
#include "save/extra.h"
#include "save/login.h"
#include "save/user_info.h"
#include "server/net_config.h"

namespace Vyx::Net {

using namespace GameProtocol;
using TableTool::PropType;

bool NetManager::IsNetConnect() { return engine::Device::Get().Online(); }

void NetManager::Send(std::shared_ptr<CProtocolBase> packet, SendType type, NetCallback callback, int count, int time) {
  auto entry = std::make_shared<NetCacheOne>();
  // The type is read before the packet is moved away. The account is stamped on now, so a later
  // change of account does not change whose request this is.
  entry->sendcode = packet->GetMsgType();
  entry->data = std::move(packet);
  entry->serveruserid = LocalSave::GetServerUserID();
  HTTPSendClient::StartSend(std::move(entry), type, std::move(callback), count, time);
}

CReqItemPacket NetManager::GetItemPacket(const LocalSave::Got& got) {
  auto sum = [&](int id) {
    uint32_t all = 0;
    // Drops of another type are passed over even if their id matches. Two gold drops of 30 and 20
    // give a sum of 50.
    for (auto& drop : got.list) all += drop.type == PropType::eCurrency && drop.id == id ? uint32_t(drop.count) : 0;
    return all;
  };
  CReqItemPacket packet;
  packet.m_nTransID = LocalSave::SaveExtra().GetTransID();
  packet.m_nCoinAmount = sum(TableTool::Gold);
  packet.m_nDiamondAmount = sum(TableTool::Diamond);
  packet.m_nLife = uint16_t(sum(TableTool::Key));
  packet.m_nExperince = uint16_t(sum(TableTool::LevelExp));
  packet.m_nNormalDiamondItem = uint16_t(sum(TableTool::DiamondBoxNormal));
  packet.m_nLargeDiamondItem = uint16_t(sum(TableTool::DiamondBoxLarge));
  for (const LocalSave::EquipOne& one : got.things) {
    packet.arrayEquipItems.push_back({one.UniqueID, 0, uint32_t(one.EquipID), 1, uint32_t(one.Count)});
  }
  return packet;
}

// --- what the stores ask ---

bool NetManager::IsSet() const { return NetConfig::HasServer(); }

void NetManager::Login(Mode mode, std::function<void(const CRespUserLoginPacket*)> done) {
  // These captures are filled when the request is made, so the callback can compare that moment
  // with the one of the answer.
  auto take = [done = std::move(done), who = LocalSave::GetUserID(),
               told = mNetCache.told](const NetResponse& response) {
    auto* reply = response.Get<CRespUserLoginPacket>();
    if (who != LocalSave::GetUserID()) reply = nullptr;  // somebody else has signed in meanwhile
    // An account without a number is nobody's, and would take the place of the one that is here.
    if (reply && !reply->m_nUserRawId) reply = core::Reported("NetManager", "a login was answered without an account");
    if (reply && LocalSave::GetUserInfo().UserID_Temp.empty() && LocalSave::TakesOver(*reply)) {
      // Not in the middle of a run, and not what is older than the last win that the server has heard of.
      bool old = reply->m_nUserRawId == LocalSave::GetServerUserID() && told != Get().mNetCache.told;
      // If `told` was 3 when asking and is 4 now, the reply for the same account may predate that
      // change: it is dropped and another login requested. For a different account number the
      // count does not matter.
      if (old || GameLogic::InGame()) {
        Get().mNetCache.SendLogin();
        reply = nullptr;
      }
    }
    // Reached on every path, with null for a reply that failed or was turned down, so the caller
    // always hears the end of it.
    done(reply);
  };
  // The cast needs the values of Mode to agree with those of SendType.
  SendInternal(CUserLoginPacket(), SendType(mode), std::move(take));
}

void NetManager::SendSystemOpen(int system) {
  CReqSyncGameSystemMask packet;
  packet.m_syncMsg.m_nStatusCode = uint16_t(system);
  SendInternal(packet, SendType::eCache);
}

void NetManager::AskForMails(uint32_t m_nLastMailID, std::function<void(const Answer&)> done) {
  // Without a server `done` is not called at all. Once the request is sent it is called even on
  // silence, with an Answer left at its defaults.
  if (!NetConfig::HasServer()) return;
  CReqAnnonceMailList packet;
  packet.m_nLastMailID = m_nLastMailID;
  SendInternal(packet, SendType::eLoop, [done = std::move(done)](const NetResponse& response) {
    Answer answer;
    if (auto* mails = response.Get<CRespMailList>()) answer.mailList = mails->mailList;
    if (response.error) answer.m_nStatusCode = response.error->m_nStatusCode;
    done(answer);
  });
}

}  // namespace Vyx::Net
