// Requests that must reach the game server, however long it takes. Each account has a queue of its own and a file for
// it.
//
// An entry stands in its file from the start of its first send until the server has answered: what is on its way is
// ahead of what waits. What waits is sent again, one after the other, outside of runs. What the server has refused too
// often rests until the next start.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/sequence.h"
#include "net/messages.h"

namespace Vyx::Net {

struct NetCacheOne {
  uint16_t sendcode = 0;
  int trycount = 0;                                   // how often the server has refused it
  std::shared_ptr<GameProtocol::CProtocolBase> data;  // none: it could not be rebuilt from the file
  uint64_t serveruserid = 0;                          // whose it is; the file's name says so
};
using NetCacheRef = std::shared_ptr<NetCacheOne>;

class NetCaches {
 public:
  NetCaches();   // what earlier starts have left
  ~NetCaches();  // everything is on disk
  void Init();   // begins to send what waits

  static std::string GetFileName(uint64_t serveruserid);

  void SendLogin();                                // soon, when nothing waits and no run is played
  bool IsEmpty();                                  // nothing of this player waits or is on its way
  void Begin(const NetCacheRef& entry);            // it is sent for the first time
  void Add(const NetCacheRef& entry, bool raise);  // it has failed. `raise`: the server did not want it
  void End(const NetCacheRef& entry);              // its send is over

  int told = 0;  // how many requests have changed something at the server

 private:
  struct Queue {
    std::vector<NetCacheRef> sending, mList, refused;
  };
  Queue& Current();  // of the player's present account
  Queue& Load(uint64_t serveruserid);
  void TakeOverFirstQueue(uint64_t serveruserid);
  void Refresh(uint64_t serveruserid);
  void OnUpdate();
  void UpdateNetConnect();
  void SendFirst(Queue& queue);

  std::map<uint64_t, Queue> queues_;
  uint64_t serveruserid_ = 0;
  // Files: what is to be written, what is being written, and who has taken over what was sent before the first login.
  std::set<uint64_t> unsaved_;
  uint64_t writing_ = 0, heir_ = 0;

  bool netconnect_ = true;
  NetCacheRef mCurrent_;  // is sent again
  double nextResend_ = 0, pause_ = 0;
  bool bSendLogin_ = false;
  double mSendLoginStartTime_ = 0;
  engine::Ref<engine::Sequence> timer_;
};

}  // namespace Vyx::Net
