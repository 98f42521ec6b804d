/*
 * Runs a timed contest between two scores. Step compares the clock with a fixed end in real time,
 * while both scores come in through SendEvent. At 0 OnTimeUp tells the other side, then compares
 * at once or waits up to three seconds for its final word. Each way to a result goes through
 * Finish, which accepts only the first outcome, so a late message or timer changes nothing.
 */
#include "modes/match/match_mode.h"

#include "battle/battle_module_data.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "engine/clock.h"
#include "modes/match/match_client.h"

namespace Event = NotifyConst::MatchDefenceTime;

namespace {
// Null while no client exists; the callers check for it and go on without a connection.
MatchDefenceTimeSocketCtrl* Client() {
  return MatchDefenceTimeSocketCtrl::Exists() ? &MatchDefenceTimeSocketCtrl::Get() : nullptr;
}
}  // namespace

ChallengeMode106* ChallengeMode106::Now() {
  // Null, too, when another kind of challenge is running.
  return dynamic_cast<ChallengeMode106*>(BattleModuleData::Get().GetChallenge());
}

std::string ChallengeMode106::GetSuccessString() const { return Say("防守{0}秒", {Number(0)}); }

// Every run builds its challenge afresh; the seed is that of the match.
void ChallengeMode106::OnInit() {
  if (Client() && Client()->Started()) SetSeed(Client()->Started()->argint);
}

void ChallengeMode106::OnStart() {
  constexpr float kStep = 0.1f;
  mCtrl_ = Parent() ? Parent()->GetBelow<BattleMatchDefenceTime_ConditionCtrl>() : nullptr;
  ends_ = engine::Clock::Get().RealTime() + Number(0);
  // The clock is set up before the first Step, because with a duration of 0 that Step already ends
  // it.
  clock_.Kill(engine::Sequence::Make(this).Wait(kStep).Call({this, &ChallengeMode106::Step}).Loop().Unscaled());
  Step();
  if (Client()) me_.name = Client()->MyName();
  if (Client() && Client()->Started()) other_.name = Client()->Started()->nickname;
  if (!mCtrl_) return;
  mCtrl_->SetMeScore(0);
  mCtrl_->SetOtherScore(0);
  mCtrl_->SetMeName(me_.name);
  mCtrl_->SetOtherName(other_.name);
}

// --- the clock ---

double ChallengeMode106::SecondsLeft() const { return std::max(ends_ - engine::Clock::Get().RealTime(), 0.0); }

void ChallengeMode106::Step() {
  // Rounded up, so 0 appears only when nothing is left: 59.3 seconds show as 60, 0.05 as 1.
  int left = int(std::ceil(SecondsLeft()));
  // Step runs about ten times a second, but the display is touched only when the whole second
  // changes.
  if (std::exchange(currenttime_, left) != left) ShowTime();
  if (left == 0) OnTimeUp();
}
void ChallengeMode106::ShowTime() {
  if (mCtrl_) mCtrl_->SetTime(currenttime_);
}

// --- the end ---

void ChallengeMode106::OnTimeUp() {
  constexpr float kLongestWait = 3;
  meEnded_ = true;
  clock_.End();
  OnStop();
  bool connected = Client() && Client()->IsConnected();
  if (connected) Client()->Send(MatchMessageType::eGameEnd);
  if (!connected || otherEnded_) return Compare();
  // The same clock_ now holds the wait, so Finish also cancels it if the other's final word comes
  // sooner.
  clock_.Kill(engine::Sequence::Make(this).Wait(kLongestWait).Call({this, &ChallengeMode106::Compare}).Unscaled());
}

void ChallengeMode106::OtherEnded() {
  otherEnded_ = true;
  // If the own time is still running, OnTimeUp compares later, as it finds otherEnded_ set.
  if (meEnded_) Compare();
}
// Who has said that its score is final may go.
void ChallengeMode106::OtherLeft() {
  if (!otherEnded_) Finish(Outcome::OtherLeft);
}
// A phone that comes out of a pocket hears the other's last word and the end of the line at once.
void ChallengeMode106::LineBroke() { otherEnded_&& SecondsLeft() == 0 ? Compare() : Finish(Outcome::LineBroke); }

// Without the other's last word its last score counts. But not when it is this phone that hears nothing: then both
// would have won.
void ChallengeMode106::Compare() {
  if (!otherEnded_ && Client() && Client()->IsSilent()) return Finish(Outcome::LineBroke);
  Finish(me_.score > other_.score ? Outcome::Won : me_.score < other_.score ? Outcome::Lost : Outcome::Draw);
}

void ChallengeMode106::Finish(Outcome outcome) {
  if (outcome_ != Outcome::None) return;
  // Set before Close and OnStop, so that whatever they set off and comes back to Finish is turned
  // away at the top.
  outcome_ = outcome;
  clock_.End();
  if (Client()) Client()->Close();
  OnStop();
  outcome == Outcome::Won || outcome == Outcome::OtherLeft ? OnSuccess() : OnFailure();
}

// --- what is told and asked ---

void ChallengeMode106::SetSeed(int64_t seed) {
  mRandom_.emplace(seed);
  // The first draw after seeding picks the list of rooms, so players with the same seed use the
  // same list and go on from the same point in the sequence.
  roomids_index_ = mRandom_->nextInt(0, 3);
}

void ChallengeMode106::SendEvent(std::string_view name, const std::any& body) {
  // Each cast gives null unless the body holds exactly that type. A seed sent as int, for example,
  // does not reach SetSeed but falls through to ShowInfo.
  const auto* seed = std::any_cast<int64_t>(&body);
  const int* number = std::any_cast<int>(&body);
  const auto* text = std::any_cast<std::string>(&body);
  if (name == Event::set_random_seed && seed) return SetSeed(*seed);
  if (name == Event::me_updatescore && number) {
    // The own score is frozen once the time is over, as the other side is then told that it is
    // final.
    if (outcome_ != Outcome::None || SecondsLeft() == 0) return;
    me_.score = std::max(*number, 0);
    if (mCtrl_) mCtrl_->SetMeScore(me_.score);
    if (Client()) Client()->Send(MatchMessageType::eScoreUpdate, me_.score);
  } else if (name == Event::other_updatescore && number) {
    // The other's score still counts after the own clock has reached 0, until its game end
    // arrives.
    if (outcome_ != Outcome::None || otherEnded_) return;
    other_.score = std::max(*number, 0);
    if (mCtrl_) mCtrl_->SetOtherScore(other_.score);
  } else if (name == Event::me_updatename && text) {
    me_.name = *text;
    if (mCtrl_) mCtrl_->SetMeName(*text);
  } else if (name == Event::other_updatename && text) {
    other_.name = *text;
    if (mCtrl_) mCtrl_->SetOtherName(*text);
  } else if (mCtrl_) {
    mCtrl_->ShowInfo(name, other_.name, body);
  }
}

std::any ChallengeMode106::GetEvent(std::string_view name) {
  if (name == Event::get_random_roomid_row) return roomids_index_;
  // Hands out a pointer to the generator itself: draws made through it also move on the numbers
  // that get_random_int returns.
  if (name == Event::get_xrandom && mRandom_) return &*mRandom_;
  if (name != Event::get_random_int) return {};
  if (mRandom_) return mRandom_->nextInt();
  core::Reported("ChallengeMode106", "OnGetEvent get_random_int mRandom is null.");
  return {};
}
