/*
 * Keeps the mail box in the player's save and asks the mail server for what came after the highest
 * id known. A timer drives it: each tick plans the next one and then asks. The answer merges new
 * mails by id, or plans a sooner try when it brings no list. Merging, adding and marking all end
 * in Sort, which also tells the windows, and then in Refresh.
 */
#include "save/mail.h"

#include <unordered_set>

#include "core/notify_const.h"
#include "core/screen_doors.h"
#include "save/doors.h"
#include "save/local_save.h"

namespace LocalSave {
namespace {

constexpr int kPoll = 600, kRetry = 30;  // seconds
constexpr int kNothingNew = 2;           // a status code

void Tell(const char* name) { core::Ask<core::Screens>().SendNotification(name); }

}  // namespace

LocalMail& Mail() { return Data().mMail; }

void LocalMail::Init() { Plan(kPoll); }

void LocalMail::Plan(int seconds) {
  // The pending timer goes first, so a retry takes the place of the regular poll instead of
  // running beside it.
  poll_.Cancel();
  poll_ = engine::MainQueue::Get().After(std::chrono::seconds(seconds), [] {
    if (!Player::Exists()) return;
    // Planned before asking: the answer may put the short wait in its place, and without any
    // answer the poll still goes on.
    Mail().Plan(kPoll);
    Mail().Ask(true);
  });
}

void LocalMail::Ask(bool again) {
  core::Ask<MailServer>().AskForMails(mLastMailID, [again](const MailServer::Answer& answer) {
    if (!Player::Exists()) return;
    LocalMail& mail = Mail();
    if (answer.mailList) {
      std::unordered_set<uint32_t> known;
      for (auto& one : mail.list) known.insert(one.m_nMailID);
      for (auto& one : *answer.mailList) {
        if (!known.insert(one.m_nMailID).second) continue;
        mail.list.push_back(one);
        mail.SetMailID(one.m_nMailID);
      }
      mail.Sort();
      mail.Refresh();
    } else if (again && answer.m_nStatusCode != kNothingNew) {
      mail.Plan(kRetry);
    }
  });
}

void LocalMail::AddMail(const GameProtocol::CMailInfo& mail) {
  if (Find(mail.m_nMailID)) return;
  list.push_back(mail);
  SetMailID(mail.m_nMailID);
  Sort();
  Refresh();
}

void LocalMail::Mark(uint32_t id, bool GameProtocol::CMailInfo::*mark) {
  for (auto& mail : list) {
    if (mail.m_nMailID != id || mail.*mark) continue;
    mail.*mark = true;
    Sort();
    Refresh();
    return;
  }
}

Got LocalMail::Take(uint32_t id) {
  const GameProtocol::CMailInfo* mail = Find(id);
  if (!mail || mail->IsGot || !mail->IsHaveReward()) return {};
  Drops gifts;
  if (mail->m_nDiamond) gifts.push_back(Diamonds(mail->m_nDiamond));
  if (mail->m_nCoins) gifts.push_back(Coins(mail->m_nCoins));
  // The gifts are read before this, because MailGot sorts the list and the pointer may then stand
  // on another mail.
  MailGot(id);
  return Give(gifts);
}

void LocalMail::Sort() {
  std::stable_sort(list.begin(), list.end(), [](auto& a, auto& b) {
    // A mail with a red mark from time 100 comes before one without from time 200; among equals
    // the stable sort keeps the order.
    return std::pair(a.IsShowRed(), a.m_i64PubTime) > std::pair(b.IsShowRed(), b.m_i64PubTime);
  });
  Tell(NotifyConst::MailUI::MailUpdate);
  Tell(NotifyConst::MainUI::MailUpdate);
}

const GameProtocol::CMailInfo* LocalMail::Find(uint32_t id) const {
  auto found = std::find_if(list.begin(), list.end(), [&](auto& mail) { return mail.m_nMailID == id; });
  return found == list.end() ? nullptr : &*found;
}

int LocalMail::GetRedCount() const {
  return int(std::count_if(list.begin(), list.end(), [](auto& mail) { return mail.IsShowRed(); }));
}

bool LocalMail::CheckMainPop() const {
  MailWindow& window = core::Ask<MailWindow>();
  if (window.IsOpen()) return false;
  auto found = std::find_if(list.begin(), list.end(), [](auto& mail) {
    return mail.m_nMailType == GameProtocol::CMailInfo::eForcePopType && !mail.IsReaded;
  });
  if (found == list.end()) return false;
  window.Open(*found);
  return true;
}

}  // namespace LocalSave
