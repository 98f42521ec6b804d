/*
 * Drives one request from StartSend to End. StartSend plans the tries, FrameStep sends each at its
 * time, and Judge decides whether a finished or silent one is answered, started again or given up.
 * The ways out meet in End, which runs the callback, settles the entry with NetCaches and destroys
 * the component. A request of a cached type stands in the queue's sending list in the meantime,
 * and goes back to wait there if it failed. Send, Judge and Restart may clear tries_, so no
 * reference to a try may be used after them without care.
 */
#include "server/http_send_client.h"

#include "core/debugger.h"
#include "core/game_node.h"
#include "core/game_time.h"
#include "core/platform_helper.h"
#include "core/report.h"
#include "engine/clock.h"
#include "save/equips.h"
#include "save/user_info.h"
#include "server/net_config.h"
#include "server/net_manager.h"
#include "ui/tips_ui_manager.h"
#include "ui/window_ui.h"

namespace Vyx::Net {
namespace {

using namespace GameProtocol;
using Kind = ServerReply::Kind;
using Util::Utils::FormatString;

double Now() { return engine::Clock::Get().RealTime(); }

// Says who sends it. False when that is not known, or somebody else by now: the server would count it for another one.
bool FillIn(const NetCacheOne& entry, bool kept) {
  // A device ID marks the header as filled in. NetCaches empties the header when an entry passes
  // to another account, so that it is filled again here.
  CommonHeader& header = entry.data->header;
  if (!header.m_strDeviceID.empty()) return true;  // each try says the same, whoever has signed in since
  uint64_t account = LocalSave::GetServerUserID();
  bool login = entry.sendcode == MSG_REQ_USER_LOGIN;
  // Before the first login the account is 0: a request that isn't kept may go out then, but a kept
  // one fails here and waits in its queue until it has an owner.
  if (!login && (entry.serveruserid != account || (kept && !account))) return false;
  header.m_strUserID = login ? LocalSave::GetUserID() : LocalSave::GetServerUserName();
  header.m_nSoftVersion = PlatformHelper::GetAppVersionCode();
  header.m_strDeviceID = PlatformHelper::GetUUID();
  header.m_strAccessToken = std::to_string(account);
  return true;
}

void ShowNetError() { TipsUIManager::Get().Show(ETips::Tips_NetError); }

}  // namespace

void HTTPSendClient::StartSend(NetCacheRef entry, SendType type, NetCallback callback, int count, int timeout) {
  auto& sender = GameNode::m_Net->Add<HTTPSendClient>();
  sender.entry_ = std::move(entry);
  sender.mSendType_ = type;
  sender.callback_ = std::move(callback);
  sender.count_ = count;
  sender.timeout_ = timeout;
  sender.ends_ = Now() + count * timeout;
  // With two tries and 10 seconds they begin at 0 and 10, and ends_ is at 20. Nothing is sent
  // before the next FrameStep.
  for (int i = 0; i < count; ++i) sender.tries_.push_back({i, Now() + i * timeout});
  // Queued before the first try, so that the request is saved even if the game ends meanwhile.
  // Begin ignores an entry that the queue itself has just put among those being sent.
  if (IsCache(type) && NetConfig::HasServer()) NetManager::Get().mNetCache.Begin(sender.entry_);
}

void HTTPSendClient::FrameStep() {
  if (IsForce(mSendType_) && Now() >= ends_) {
    // After a long frame an answer may be there although the time is up; it still counts.
    auto done = std::ranges::find_if(tries_, [](const Try& one) { return one.sent && one.call.Status() == 200; });
    return done == tries_.end() ? Late() : Judge(*done);
  }
  for (size_t i = 0; i < tries_.size(); ++i) {
    Try& one = tries_[i];
    // Judge may have replaced or cleared the tries, so the loop must not go on after it.
    if (one.sent && (one.call.Done() || Now() >= one.ends)) return Judge(one);
    if (one.sent || Now() < one.begins) continue;
    Send(one);
    if (ended_) return;
  }
}

void HTTPSendClient::Send(Try& one) {
  if (!NetManager::IsNetConnect() || !NetConfig::HasServer()) {
    Debugger::LogFormat("无网络 {0} cache {1}", entry_->sendcode, IsCache(mSendType_));
    return Fail();
  }
  ShowMask(IsForce(mSendType_));
  // Ten restarts are allowed: the tenth brings the counter to 0 and is still sent, the eleventh
  // brings it to -1 and fails.
  if (sendcount_ < 0) return Fail();

  // Has to come before buildPacket, because the header is part of the packet, and the checksum
  // below is taken over those very bytes.
  if (!FillIn(*entry_, IsCache(mSendType_))) return Fail();
  std::string frame = entry_->data->buildPacket();
  int64_t time = Util::Utils::GetTimeStamp();
  engine::HttpRequest request{.method = "PUT", .url = NetConfig::GetPath(mIP_)};
  request.headers = {{"VantrelTime", std::to_string(time)}, {"VantrelCheck", NetConfig::GetSHA256(time, frame)}};
  if (!mIP_.empty()) request.headers.emplace_back("host", mIP_);
  request.body = std::move(frame);
  // Both tries run out together: the first gets 10 * (2 - 0) = 20 seconds, and the second, which
  // begins 10 seconds later, gets 10.
  int seconds = timeout_ * (count_ - one.index);
  request.timeout = seconds + 1;  // our own clock is to tell first that nobody answers
  request.check = [pins = NetConfig::CTolvanSSLCertVerify()](const std::string& certificate) {
    return pins.ValidateCertificate(certificate);
  };
  auto reply = std::make_shared<ServerReply>();
  // The reader holds its own share of the reply and a copy of the code, so it needs neither the
  // try nor this component, which may be gone by then. Other statuses leave the reply as it was
  // made; Judge looks at it only after a 200.
  request.reader = [reply, code = entry_->sendcode](const engine::HttpAnswer& answer) {
    if (answer.status == 200) *reply = ReadReply(code, answer.body, answer.Header("Vantrel") == "tolvane_zip");
  };
  one.reply = std::move(reply);
  one.sent = true;
  one.ends = Now() + seconds;
  one.call = engine::Http::Get().Send(std::move(request));
}

void HTTPSendClient::Judge(Try& one) {
  int status = one.call.Status();
  if (status == 200) {       // also when it was there in time, and only nobody looked
    auto reply = one.reply;  // its try ends before it
    return reply->kind == Kind::eForeign ? Restart(one.index) : Answer(*reply);
  }
  bool late = Now() >= one.ends;
  Debugger::Log(Debugger::Tag::eHTTP,
                FormatString("{0}{1} response {2} isdone {3}", late ? "超时 sendcode = " : "返回数据错误 sendcode = ",
                             entry_->sendcode, status, one.call.Done()));
  // An error status is an answer, so another address is tried at once. Silence is only worth
  // another round for the looping types; for the others it ends the request.
  if (!late || IsLoop(mSendType_)) {
    mIP_ = NetConfig::RandomIP();
    return Restart(one.index);
  }
  Late();
}

// The other try goes with it.
void HTTPSendClient::Restart(int index) {
  tries_.clear();
  tries_.push_back({index, Now()});
  --sendcount_;
  Send(tries_.front());
}

void HTTPSendClient::Answer(const ServerReply& reply) {
  int code = entry_->sendcode;
  switch (reply.kind) {
    case Kind::eForeign:
      // Judge has already restarted these.
      return;
    case Kind::eUnknown:
      core::Reported(FormatString("HTTPSendClient.SendCode:{0} ", code), "DoReader code;{0} dont deal.", reply.type);
      // Raise puts a kept request back with one more refusal on its count; past the limit
      // NetCaches moves it to the refused ones and no longer sends it.
      return End({}, Keep::Raise);
    case Kind::eUnreadable:
      core::Reported("HttpSendClient", "read {0} stream error", reply.type);
      return End({}, Keep::No);
    case Kind::eData:
      // Won under another account: it is there when that one comes back.
      if (auto* items = reply.response.Get<CRespItemPacket>(); items && OfThisPlayer())
        LocalSave::SetEquips(items->m_arrayEquipItems);
      return End(reply.response, Keep::No);
    case Kind::eCommon: {
      const CCommonRespMsg& message = *reply.response.error;
      if (message.Accepted()) return End(reply.response, Keep::No);
      core::Reported(FormatString("HTTPSendClient.SendCode:{0} ", code),
                     "通用信息返回 : receivecode:{0} statecode:{1}, info:{2}", reply.type, message.m_nStatusCode,
                     message.m_strInfo);
      return End(reply.response, Keep::Raise);
    }
  }
}

void HTTPSendClient::Late() { Fail(); }

// The line's fault, whoever made it: the server has not refused anything.
void HTTPSendClient::Fail() {
  if (IsForce(mSendType_)) ShowNetError();
  // Same puts a kept request back without counting a refusal, so a bad connection never uses up
  // its tries.
  End({}, Keep::Same);
}

void HTTPSendClient::End(const NetResponse& response, Keep keep) {
  engine::Keep<HTTPSendClient> self(this);  // the callback may end anything
  tries_.clear();
  bool asks = entry_->sendcode == MSG_REQ_USER_LOGIN || entry_->sendcode == MSG_REQ_MAIL_LIST;
  // Login and the mail list only ask, so they are not counted among what the server has been told.
  if (!asks && !response.IsTimeOut() && NetManager::Exists()) ++NetManager::Get().mNetCache.told;
  try {
    if (!callback_) {
      DoResponse(response);
    } else {
      // When the account has changed meanwhile, the callback still comes, but with an empty
      // response.
      callback_(OfThisPlayer() ? response : NetResponse());
    }
  } catch (...) {
    // Caught here because the steps below must run in any case: otherwise the entry would stay
    // among those being sent and the mask would stay up.
    engine::ReportCurrentException("an answer of the game server");
    ShowNetError();
  }
  // If the callback has destroyed this component, Destroyed has already been through End, and a
  // second pass would put the entry into the queue twice.
  if (ended_) return;
  ended_ = true;
  if (NetConfig::HasServer() && NetManager::Exists() && IsCache(mSendType_)) {
    NetCaches& queue = NetManager::Get().mNetCache;
    // Add comes before End, which looks for the entry in the waiting list to tell a failure from a
    // success and to set the pause before the next try.
    if (keep != Keep::No) queue.Add(entry_, keep == Keep::Raise);
    queue.End(entry_);
  }
  ShowMask(false);
  Destroy(this);
}

// The scene has gone, and this with it.
void HTTPSendClient::Destroyed() {
  if (ended_ || !entry_) return;
  // Nobody is to be called while the scene is being taken down, but the entry still has to go back
  // to its queue.
  callback_ = {};
  End({}, Keep::Same);
}

// What another account has asked for is none of the present one's business. Signing in changes the account itself.
bool HTTPSendClient::OfThisPlayer() const {
  // An entry with account 0 was made before any login, and counts as the present player's.
  return entry_->sendcode == MSG_REQ_USER_LOGIN || entry_->serveruserid == 0 ||
         entry_->serveruserid == LocalSave::GetServerUserID();
}

void HTTPSendClient::ShowMask(bool show) {
  // Send asks for the mask at each try; only a change is passed on, so one show is matched by one
  // hide.
  if (std::exchange(bShowMask_, show) == show) return;
  WindowUI::ShowMask(show);
  WindowUI::ShowNetDoing(show, NetDoingType::netdoing_http);
}

// Nobody waits for this answer.
void HTTPSendClient::DoResponse(const NetResponse& response) const {
  if (response.IsTimeOut()) return;
  Debugger::LogFormat("静默处理 code:{0}", entry_->sendcode);
  // Gives null for the other kinds of request, which end here; an item packet is only written to
  // the log.
  auto* packet = dynamic_cast<const CReqItemPacket*>(entry_->data.get());
  if (!packet) return;
  Debugger::Log("宝箱开启缓存请求 静默处理");
  Debugger::LogFormat("金币:{0} 经验:{1} 装备数量:{2}", packet->m_nCoinAmount, packet->m_nExperince,
                      packet->arrayEquipItems.size());
  for (size_t i = 0; i < packet->arrayEquipItems.size(); ++i) {
    const CEquipmentItem& item = packet->arrayEquipItems[i];
    Debugger::LogFormat("装备[{0}] id:{1} count:{2}", i, item.m_nEquipID, item.m_nFragment);
  }
}

}  // namespace Vyx::Net
