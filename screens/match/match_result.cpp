/*
 * Fills the window shown after a match from the current ChallengeMode106, if there is one: the
 * outcome picks the headline, and both players' names and scores stand with it. OnInit sets once
 * what closing does. OnOpen reads the match anew each time and holds the close control back at
 * first.
 */
#include "screens/match/match_result.h"

#include "battle/game_logic.h"
#include "engine/numbers.h"
#include "skills/change_energy_manager.h"
#include "ui/window_ui.h"

namespace {

using Outcome = ChallengeMode106::Outcome;

// OtherLeft reads as a win here; only the extra line in OnOpen tells the two apart. Lost has no
// case of its own and falls to the default.
const char* TextOf(Outcome outcome) {
  switch (outcome) {
    case Outcome::Won:
    case Outcome::OtherLeft:
      return "match_won";
    case Outcome::Draw:
      return "match_draw";
    case Outcome::LineBroke:
      return "match_broken";
    default:
      return "match_lost";
  }
}

}  // namespace

void GameOverMatchDefenceTimeCtrl::OnInit() {
  mCloseCtrl->OnClose = [] {
    ChangeEnergyManager::Get().ClearEnergy();
    WindowUI::ShowLoading([] { WindowUI::ShowWindow(WindowID_Main); }, {}, {}, BattleLoadProxy::LoadingType::eMiss);
  };
}

void GameOverMatchDefenceTimeCtrl::OnOpen() {
  const ChallengeMode106* match = ChallengeMode106::Now();
  // Without a match both players are default ones and the outcome is Lost, so the window still has
  // something to show.
  ChallengeMode106::Player none, me = match ? match->Me() : none, other = match ? match->Other() : none;
  Outcome outcome = match ? match->GetOutcome() : Outcome::Lost;
  Text_Result->Set(TextOf(outcome));
  ShowName(*Text_Me_Name, me.name);
  ShowName(*Text_Other_Name, other.name);
  Text_Me_Score->SetText(engine::ToText(me.score));
  Text_Other_Score->SetText(engine::ToText(other.score));
  Text_Left->GetObject().SetActive(outcome == Outcome::OtherLeft);
  constexpr float kLongestName = 300;
  Text_Left->Set("match_left", Shorten(other.name, Text_Left->Style(), kLongestName));
  // Hidden until the timeline has waited, so a tap left over from the match cannot close the
  // result at once.
  mCloseCtrl->Show(false);
  Timeline().Wait(1).Call([this] { mCloseCtrl->Show(true); });
}
