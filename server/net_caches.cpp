#include "server/net_caches.h"

#include <random>

#include "core/notify_const.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "save/local_save.h"
#include "save/login.h"
#include "server/http_send_client.h"
#include "server/net_config.h"
#include "server/net_manager.h"
#include "ui/facade.h"
#include "ui/window_ui.h"

namespace Vyx::Net {
namespace {

using namespace GameProtocol;
using engine::Json;
using LocalSave::EThreadWriteType;

constexpr float kCheckEvery = 0.2f;                         // seconds
constexpr double kLoginDelay = 0.1;                         // after the last one has gone out
constexpr double kShortestPause = 10, kLongestPause = 300;  // between tries to reach a server that doesn't want
constexpr int kMostRefusals = 20;
constexpr uint32_t kSpareNumbers = 100;

double Now() { return engine::Clock::Get().RealTime(); }

bool Contains(const std::vector<NetCacheRef>& list, const NetCacheRef& entry) {
  return std::find(list.begin(), list.end(), entry) != list.end();
}

struct File {
  uint64_t serveruserid = 0;
  std::vector<Json> mList;
  template <class C>
  void Columns(C& c) {
    c("serveruserid", serveruserid)("mList", mList);
  }
};

template <class T>
std::shared_ptr<CProtocolBase> Rebuild(const Json& json) {
  auto packet = std::make_shared<T>();
  return json.IsObject() && engine::ReadJson(json, *packet) ? packet : nullptr;
}

// None, and a report, when its request cannot be read. A request of another kind is left out, but not its entry.
NetCacheRef ReadEntry(const Json& json) {
  auto entry = std::make_shared<NetCacheOne>();
  json["sendcode"].To(entry->sendcode);
  const char* fault = nullptr;
  if (entry->sendcode == MSG_REQ_ITEM_PACKET) {
    entry->data = Rebuild<CReqItemPacket>(json["data"]);
    fault = "GameOver DeserializeObject failed.";
  } else if (entry->sendcode == MSG_REQ_LIFE_TRANS) {
    entry->data = Rebuild<CLifeTransPacket>(json["data"]);
    fault = "key DeserializeObject failed.";
  }
  if (fault && !entry->data) return core::Reported("NetManager_Cache", fault);
  return entry;
}

}  // namespace

std::string NetCaches::GetFileName(uint64_t serveruserid) { return std::to_string(serveruserid) + "-netcache.txt"; }

NetCaches::NetCaches() {
  Load(0);
  Current();
  LocalSave::SaveThread::File file;
  file.name = [this] {
    writing_ = unsaved_.empty() ? serveruserid_ : *unsaved_.begin();
    unsaved_.erase(writing_);
    if (!unsaved_.empty()) LocalSave::Player::Get().thread.DoThreadSave(EThreadWriteType::eNet);
    return GetFileName(writing_);
  };
  file.copy = [this]() -> LocalSave::SaveThread::Text {
    std::vector<NetCacheOne> list;
    const Queue& queue = queues_[writing_];
    for (auto* part : {&queue.sending, &queue.mList, &queue.refused}) {
      for (auto& entry : *part) list.push_back(*entry);
    }
    return [id = writing_, list = std::move(list)] {
      File file{id, {}};
      for (const NetCacheOne& one : list) {
        file.mList.push_back(Json::Object{
            {"sendcode", one.sendcode}, {"trycount", one.trycount}, {"data", one.data ? one.data->ToJson() : Json()}});
      }
      return engine::WriteJson(engine::JsonFrom(file));
    };
  };
  file.written = [this](bool good) {
    if (!good && queues_.contains(writing_)) unsaved_.insert(writing_);
    if (!good || !heir_ || heir_ != writing_ || unsaved_.contains(heir_)) return;  // what it took over comes next
    heir_ = 0;
    (void)engine::DeleteFile(FileUtils::Get().GetFullPath(GetFileName(0)));
  };
  LocalSave::Player::Get().thread.SetFile(EThreadWriteType::eNet, std::move(file));
}

NetCaches::~NetCaches() {
  if (timer_) timer_->Kill();
  LocalSave::SaveThread& thread = LocalSave::Player::Get().thread;
  thread.Flush();
  thread.SetFile(EThreadWriteType::eNet, {});
}

void NetCaches::Init() {
  if (timer_) return;
  if (NetConfig::HasServer()) {
    // Earlier starts may have used numbers that never reached the save file: killed, or with a full disk. One that is
    // used again would be taken for a repeated request. So each start begins somewhere else.
    uint32_t skipped = kSpareNumbers + std::random_device()() % (1000 * kSpareNumbers);
    LocalSave::SaveExtra().InitTransID(LocalSave::SaveExtra().mTransID + skipped);
  }
  timer_ = &engine::Sequence::Make().Wait(kCheckEvery).Call([this] { OnUpdate(); }).Loop();
}

// --- accounts ---

NetCaches::Queue& NetCaches::Load(uint64_t serveruserid) {
  auto [found, added] = queues_.try_emplace(serveruserid);
  if (!added) return found->second;
  File file;
  FileUtils::Get().GetXml(GetFileName(serveruserid), file);
  for (const Json& json : file.mList) {
    NetCacheRef entry = ReadEntry(json);
    if (!entry) continue;
    entry->serveruserid = serveruserid;
    found->second.mList.push_back(std::move(entry));
  }
  return found->second;
}

NetCaches::Queue& NetCaches::Current() {
  uint64_t now = LocalSave::GetServerUserID();
  if (uint64_t before = std::exchange(serveruserid_, now); before != now) {
    if (before == 0) TakeOverFirstQueue(now);
    Load(now);
  }
  return queues_[now];
}

// What was sent before the first login belongs to whoever has logged in then.
void NetCaches::TakeOverFirstQueue(uint64_t serveruserid) {
  Queue first = std::move(queues_[0]);
  queues_.erase(0);
  unsaved_.erase(0);
  Queue& mine = Load(serveruserid);
  if (first.sending.empty() && first.mList.empty() && !engine::FileExists(FileUtils::Get().GetFullPath(GetFileName(0))))
    return;
  for (auto part : {&Queue::sending, &Queue::mList}) {
    for (auto& entry : first.*part) {
      entry->serveruserid = serveruserid;
      if (entry->data) entry->data->header = {};  // is filled in anew
    }
    (mine.*part).insert((mine.*part).begin(), (first.*part).begin(), (first.*part).end());
  }
  heir_ = serveruserid;
  nextResend_ = pause_ = 0;  // the server has just answered
  Refresh(serveruserid);
}

void NetCaches::Refresh(uint64_t serveruserid) {
  unsaved_.insert(serveruserid);
  LocalSave::Player::Get().thread.DoThreadSave(EThreadWriteType::eNet);
}

// --- entries ---

bool NetCaches::IsEmpty() {
  Queue& queue = Current();
  return queue.sending.empty() && queue.mList.empty();
}

void NetCaches::Begin(const NetCacheRef& entry) {
  Current();
  Queue& queue = Load(entry->serveruserid);
  if (Contains(queue.sending, entry)) return;
  queue.sending.push_back(entry);
  Refresh(entry->serveruserid);
}

void NetCaches::Add(const NetCacheRef& entry, bool raise) {
  entry->trycount += raise;
  Queue& queue = Load(entry->serveruserid);
  (entry->trycount > kMostRefusals ? queue.refused : queue.mList).push_back(entry);
  Refresh(entry->serveruserid);
}

void NetCaches::End(const NetCacheRef& entry) {
  Current();
  Queue& queue = Load(entry->serveruserid);
  std::erase(queue.sending, entry);
  bool over = queue.sending.empty() && queue.mList.empty() && entry->serveruserid == serveruserid_;
  bool refresh = over && LocalSave::GetUserInfo().IncompleteCopy;  // what the server knew of the player lacked this
  if (mCurrent_ == entry) {
    mCurrent_.reset();
    bool failed = Contains(queue.mList, entry);
    pause_ = failed ? std::clamp(pause_ * 2, kShortestPause, kLongestPause) : 0;
    nextResend_ = Now() + pause_;
    refresh = over;
  }
  if (refresh) SendLogin();
  Refresh(entry->serveruserid);
}

void NetCaches::SendLogin() {
  bSendLogin_ = true;
  mSendLoginStartTime_ = Now();
}

// --- sending again ---

void NetCaches::OnUpdate() {
  Queue& queue = Current();
  double now = Now();
  if (GameLogic::InGame()) return;  // a run is not to be disturbed
  if (bSendLogin_ && queue.sending.empty() && now - mSendLoginStartTime_ > kLoginDelay) {
    bSendLogin_ = false;
    if (queue.mList.empty()) LocalSave::DoLogin(LocalSave::GameServer::Mode::eUDP, {});
  }
  UpdateNetConnect();
  // What was taken over is the heir's on disk too before the server hears of it: after a sudden end the next one to log
  // in would take it over again, and it would count for both.
  if (queue.mList.empty() || mCurrent_ || heir_ || now < nextResend_) return;
  if (!NetConfig::HasServer() || !NetManager::IsNetConnect()) return;
  if (serveruserid_) return SendFirst(queue);
  // Nobody has logged in yet, and the server wants to know who sends.
  pause_ = std::clamp(pause_ * 2, kShortestPause, kLongestPause);
  nextResend_ = now + pause_;
  LocalSave::DoLogin(LocalSave::GameServer::Mode::eUDP, {});
}

void NetCaches::SendFirst(Queue& queue) {
  mCurrent_ = queue.mList.front();
  queue.mList.erase(queue.mList.begin());
  queue.sending.push_back(mCurrent_);
  if (!mCurrent_->data) return End(NetCacheRef(mCurrent_));
  HTTPSendClient::StartSend(mCurrent_, SendType::eCache);
}

// When the network comes back, the server is asked what has happened meanwhile.
void NetCaches::UpdateNetConnect() {
  bool now = NetManager::IsNetConnect();
  if (std::exchange(netconnect_, now) == now) return;
  if (now) LocalSave::DoLogin(LocalSave::GameServer::Mode::eLoop, {});
  WindowUI::SendNotification(NotifyConst::PUB_NETCONNECT_UPDATE);
}

}  // namespace Vyx::Net
