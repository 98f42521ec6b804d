// The mail box: what the game server has sent, and the poll that asks for more.
#pragma once

#include <vector>

#include "engine/threads.h"
#include "net/mail_info.h"
#include "save/purse.h"
#include "save/store.h"

namespace LocalSave {

struct LocalMail : LocalSaveBase {
  uint32_t mLastMailID = 0;
  // Mails that want attention first, then the newer ones.
  std::vector<GameProtocol::CMailInfo> list;

  template <class C>
  void Columns(C& c) {
    c("mLastMailID", mLastMailID)("list", list);
  }

  void Init();  // asks the server every ten minutes from now on
  void End() { poll_.Cancel(); }
  void SendMail() { Ask(false); }

  void AddMail(const GameProtocol::CMailInfo& mail);  // ignored when its id is known
  void SetMailID(uint32_t id) { mLastMailID = std::max(mLastMailID, id); }
  void MailReaded(uint32_t id) { Mark(id, &GameProtocol::CMailInfo::IsReaded); }
  void MailGot(uint32_t id) { Mark(id, &GameProtocol::CMailInfo::IsGot); }
  Got Take(uint32_t id);  // what lies in it, once; nothing in letters that only tell something
  const GameProtocol::CMailInfo* Find(uint32_t id) const;
  int GetRedCount() const;
  bool CheckMainPop() const;  // opens the first unread mail that pops up by itself, if there is one

 private:
  void Mark(uint32_t id, bool GameProtocol::CMailInfo::*mark);
  void Sort();
  void Ask(bool again);  // `again`: sooner when nobody answers
  void Plan(int seconds);

  engine::MainQueue::Timer poll_;
};

LocalMail& Mail();

}  // namespace LocalSave
