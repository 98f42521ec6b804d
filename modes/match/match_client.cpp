/*
 * Turns what arrives on the match connection into calls on the running match or events for the
 * current challenge, and opens a run when the server announces a game. The game start stays in
 * start_, from which the match mode takes its seed and the opponent's name. When the line ends,
 * the OnEnd listeners hear of it first, then the match, if there is one.
 */
#include "modes/match/match_client.h"

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "core/debugger.h"
#include "core/notify_const.h"
#include "engine/settings.h"
#include "modes/match/match_mode.h"
#include "save/user_info.h"
#include "ui/window_ui.h"

namespace Event = NotifyConst::MatchDefenceTime;

namespace {

// Without a challenge the event is dropped.
void Tell(const char* event, std::any body = {}) {
  if (battle::Challenge* challenge = BattleModuleData::Get().GetChallenge()) challenge->SendEvent(event, body);
}

}  // namespace

MatchDefenceTimeSocketCtrl::MatchDefenceTimeSocketCtrl() {
  connection_.me = [] { return MatchConnection::Player{LocalSave::GetUserName(), LocalSave::GetServerUserID()}; };
  connection_.onMessage = {&connection_, [this](const MatchMessage& message) { Receive(message); }};
  connection_.onEnd = engine::Bound(&connection_, [this] {
    OnEnd();
    if (ChallengeMode106* match = ChallengeMode106::Now()) match->LineBroke();
  });
}

void MatchDefenceTimeSocketCtrl::Connect() {
  std::string host = engine::Settings::Get().GetText(kHost);
  if (host.empty()) {
    Debugger::Log(std::string("no server for matches: set ") + kHost);
    return OnEnd();
  }
  // Forgets the previous start, so that Started() cannot hand an old seed to a later run.
  start_.reset();
  // A host without a colon gets port 4443; one with a colon is used as it stands.
  connection_.Connect("wss://" + host + (host.find(':') == host.npos ? ":4443" : "") + "/matching");
}
void MatchDefenceTimeSocketCtrl::Close() { connection_.Close(); }

void MatchDefenceTimeSocketCtrl::Receive(const MatchMessage& message) {
  ChallengeMode106* match = ChallengeMode106::Now();
  switch (message.Type()) {
    case MatchMessageType::eGameStart:
      return Start(message);
    case MatchMessageType::eGameEnd:
      return match ? match->OtherEnded() : void();
    case MatchMessageType::eUserLeave:
      return match ? match->OtherLeft() : void();
    case MatchMessageType::eLearnSkill:
      return Tell(Event::other_learn_skill, int(message.argint));
    case MatchMessageType::eDead:
      return Tell(Event::other_dead);
    case MatchMessageType::eReborn:
      return Tell(Event::other_reborn);
    case MatchMessageType::eScoreUpdate:
      // A negative score counts as 0: -5 is passed on as 0.
      return Tell(Event::other_updatescore, std::max(int(message.argint), 0));
    default:
      return;
  }
}

// A match begins only from the menu. Another run goes on, and its events are nobody's business.
void MatchDefenceTimeSocketCtrl::Start(const MatchMessage& message) {
  BattleModuleData& run = BattleModuleData::Get();
  if (BattleHub::Get().inGame) {
    if (run.GetSource() != BattleSource::eMatch) Close();
    return;
  }
  // Stored before the mode is updated, because the challenge reads seed and name through
  // Started().
  start_ = message;
  run.Challenge_UpdateMode(kActivity, BattleSource::eMatch);
  WindowUI::ShowWindow(WindowID_Battle);
}
