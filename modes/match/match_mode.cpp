#include "modes/match/match_mode.h"

#include "core/report.h"
#include "modes/match/match_client.h"
#include "ui/notify_const.h"

namespace Event = NotifyConst::MatchDefenceTime;

std::string ChallengeMode106::GetSuccessString() const {
  return Say("防守{0}秒", {Number(0)});
}

// Every run builds its challenge afresh; the seed is that of the match.
void ChallengeMode106::OnInit() {
  if (!MatchDefenceTimeSocketCtrl::Exists()) return;
  if (auto& start = MatchDefenceTimeSocketCtrl::Get().Started()) SetSeed(start->argint);
}

void ChallengeMode106::OnStart() {
  mCtrl_ = Parent() ? Parent()->GetBelow<BattleMatchDefenceTime_ConditionCtrl>() : nullptr;
  StartClock(Number(0), true);
  if (!mCtrl_) return;
  mCtrl_->SetMeScore(0);
  mCtrl_->SetOtherScore(0);
  if (!MatchDefenceTimeSocketCtrl::Exists()) return;
  auto& client = MatchDefenceTimeSocketCtrl::Get();
  mCtrl_->SetMeName(client.MyName());
  if (client.Started()) mCtrl_->SetOtherName(client.Started()->nickname);
}
void ChallengeMode106::ShowTime() {
  if (mCtrl_) mCtrl_->SetTime(currenttime_);
}

void ChallengeMode106::OnTimeUp() {
  if (MatchDefenceTimeSocketCtrl::Exists()) {
    MatchDefenceTimeSocketCtrl::Get().Send(MatchMessageType::eGameEnd);
    MatchDefenceTimeSocketCtrl::Get().Close();
  }
  mCtrl_ && mCtrl_->isWin() ? OnSuccess() : OnFailure();
}

void ChallengeMode106::SetSeed(int64_t seed) {
  mRandom_.emplace(seed);
  roomids_index_ = mRandom_->nextInt(0, 3);
}

void ChallengeMode106::SendEvent(std::string_view name, const std::any& body) {
  const auto* seed = std::any_cast<int64_t>(&body);
  const int* number = std::any_cast<int>(&body);
  const auto* text = std::any_cast<std::string>(&body);
  if (name == Event::set_random_seed && seed) return SetSeed(*seed);
  if (!mCtrl_) return;
  if (name == Event::me_updatename && text) return mCtrl_->SetMeName(*text);
  if (name == Event::other_updatename && text) return mCtrl_->SetOtherName(*text);
  if (name == Event::me_updatescore && number) return mCtrl_->SetMeScore(*number);
  if (name == Event::other_updatescore && number) return mCtrl_->SetOtherScore(*number);
  mCtrl_->ShowInfo(name, body);
}

std::any ChallengeMode106::GetEvent(std::string_view name) {
  if (name == Event::get_random_roomid_row) return roomids_index_;
  if (name == Event::get_xrandom && mRandom_) return &*mRandom_;
  if (name != Event::get_random_int) return {};
  if (mRandom_) return mRandom_->nextInt();
  core::Reported("ChallengeMode106", "OnGetEvent get_random_int mRandom is null.");
  return {};
}
