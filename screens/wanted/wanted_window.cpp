/*
 * Runs the board on which bosses are looked at, hunted and paid out. The scroller mPosters holds
 * the current boss; as it moves, ShowBoss redraws the places of the posters, the arrows, the hunt
 * button and the prizes. OnOpen picks the first poster and stamps a boss beaten just now, and
 * leaves in locked_ the one whose lock falls when Turn gets there. FrameStep refreshes the tries
 * and lets GoOn turn the board once a boss's prizes are taken. Videos may end after the window is
 * gone, so their callbacks check for it and write to the save either way.
 */
#include "screens/wanted/wanted_window.h"

#include <algorithm>
#include <utility>

#include "ads/play_ad.h"
#include "battle/battle_hub.h"
#include "core/text.h"
#include "engine/ui/canvas.h"
#include "media/resource_manager.h"
#include "media/sprite_manager.h"
#include "save/wanted.h"
#include "screens/main/purse.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/grid.h"
#include "ui/rows.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::mWanted, LocalSave::WantedData;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr int kPrizeAgain = -10, kOneTry = -11;                    // videos
constexpr Colour kFree{1, 1, 1, 1}, kEnd = Colour::Hex(0x9a8ba3);  // of an arrow

void Wear(ButtonCtrl& button, bool on, const char* sprite, const char* grey) {
  button.SetEnable(on);
  button.Get<Image>()->SetSprite(ResourceManager::GetSprite("ui", on ? sprite : grey));
}

}  // namespace

void WantedUICtrl::OnInit() {
  mPosters->OnUpdateOne = [](int boss, WantedPoster& poster) { poster.Init(boss); };
  mPosters->OnUpdateSize = {this, [this](int boss, WantedPoster*) { ShowBoss(boss); }};
  mPosters->OnScrollEnd = Bound(this, [this](int boss, WantedPoster* poster) {
    mWanted().currentBossID = boss;
    // Whoever drags the board there instead of using the arrows does not go through Turn, so the
    // pending unlocking is dropped here.
    if (boss == locked_) locked_ = -1;
    if (poster) poster->Swing();
  });
  leftSelect_Button->onClick = {this, [this] { Turn(-1); }};
  rightSelect_Button->onClick = {this, [this] { Turn(1); }};
  getReward_Button->onClick = {this, [this] { Take(Boss(), false); }};
  adGetReward_Button->onClick = {this, &WantedUICtrl::TakeAgain};
  gochallgen_Button->onClick = {this, &WantedUICtrl::Hunt};
  gochallgen_Button->onDisable = Bound(this, [this] {
    if (auto* poster = Poster(Boss())) poster->RattleLock();
  });
  adColl_Button->onClick = {this, &WantedUICtrl::AskForTry};
}

void WantedUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);  // prizes fly there
  wantedGuide->SetActive(false);
  // No real count or boss is -1, so the first ShowTries writes all its texts anew and no turn or
  // unlocking is left from the last visit.
  tries_ = wait_ = locked_ = taken_ = -1;
  // Taking justBeaten out of the save makes the stamp fall once. Both values are read before the
  // scroller moves, because the end of a scroll writes currentBossID.
  const int beaten = std::exchange(mWanted().justBeaten, -1), shown = mWanted().currentBossID;
  const int next = shown < 0 ? std::min(mWanted().Next(), WantedData::kBosses - 1) : shown;
  mPosters->Init(WantedData::kBosses);
  mPosters->GotoInt(beaten >= 0 ? beaten : next, false);
  ShowTries();
  if (beaten < 0) return;
  if (auto* one = Poster(beaten)) one->Stamp();
  // With 3 just beaten and 4 to come next, the board opens on 3, stamps it, and the lock of 4
  // falls when the board is turned.
  if (next != beaten) locked_ = next;
}
void WantedUICtrl::OnLanguageChange() {
  gochallgen_Button->SetDisableTips(LanguageManager::Get().GetLanguageByTID("lockText"));
}
void WantedUICtrl::OnClose() { WindowUI::CloseCurrency(); }

// --- which one ---

WantedPoster* WantedUICtrl::Poster(int boss) const {
  for (auto* one : mPosters->GetObject().GetAllBelow<WantedPoster>()) {
    // A poster that is switched off may still carry the number of a boss it showed earlier, so it
    // must not count as a match.
    if (one->Active() && one->Boss() == boss) return one;
  }
  return nullptr;
}

void WantedUICtrl::Turn(int by) {
  const int next = Boss() + by;
  if (next < 0 || next >= WantedData::kBosses) {
    // At either end the poster swings instead of the board turning; the arrow there is dimmed but
    // can still be pressed.
    if (auto* last = Poster(Boss())) last->Swing();
    return;
  }
  mPosters->GotoInt(next, true);
  if (next != locked_) return;
  locked_ = -1;
  if (auto* one = Poster(next)) one->Unlock();
}

// Who has taken a boss's prizes sees whom it has opened, once nothing lies over the board.
void WantedUICtrl::GoOn() {
  constexpr float kSeen = 0.8f;
  if (taken_ < 0 || WindowUI::IsWindowOpened(WindowID_RewardSimple)) return;
  // Cleared on the first frame without the reward window, so one taking leads to one turn at most.
  // If the prize for the video is still to be had, the board stays, and taking that one sets
  // taken_ again.
  const int boss = std::exchange(taken_, -1);
  if (mWanted().CanTake(boss, false) || mWanted().CanTake(boss, true)) return;
  if (boss + 1 >= WantedData::kBosses || mWanted().IsBeaten(boss + 1)) return;
  Timeline().Wait(kSeen).Call([this, boss] {
    if (Boss() == boss) Turn(1);  // or somebody was faster
  });
}

void WantedUICtrl::ShowBoss(int boss) {
  for (auto* poster : mPosters->GetObject().GetAllBelow<WantedPoster>()) {
    // With boss 4 in the middle, poster 2 gives -2 and is clamped to -1, while poster 5 gives 1.
    if (poster->Active()) poster->SetPlace(std::clamp(poster->Boss() - boss, -1, 1));
  }
  leftSelect_Button->Get<Image>()->SetColour(boss > 0 ? kFree : kEnd);
  rightSelect_Button->Get<Image>()->SetColour(boss < WantedData::kBosses - 1 ? kFree : kEnd);
  const bool beaten = mWanted().IsBeaten(boss);
  Wear(*gochallgen_Button, mWanted().IsOpen(boss), beaten ? "button_teal" : "button_orange", "button_grey");
  ShowPrize();
}

void WantedUICtrl::ShowPrize() {
  const int boss = Boss();
  const bool beaten = mWanted().IsBeaten(boss);
  AtLarge->SetActive(!beaten);
  Beaten->SetActive(beaten);
  const auto prize = mWanted().Prize(boss);
  FillRows<WantedPrize>(beaten ? *copytaken : *copyprize, prize.size(), [&](size_t i, WantedPrize& one) {
    one.Image_Prize->SetSprite(SpriteManager::GetUICommonCurrency(TableTool::CurrencyType(prize[i].id)));
    one.Text_Count->SetText(FormatString("x{0}", prize[i].count));
    one.received->SetActive(mWanted().IsTaken(boss, false));
  });
  const bool first = mWanted().CanTake(boss, false), again = mWanted().CanTake(boss, true);
  Wear(*getReward_Button, first, "button_small_green", "button_small_grey");
  Wear(*adGetReward_Button, again, "button_small_violet", "button_small_grey");
  // Looks through the bosses from `from` up to but not including `to` for a first prize that can
  // be taken; prizes for a video do not count. With boss 3 in the middle, the left badge asks
  // about 0 to 2 and the right one begins at 4.
  auto waits = [](int from, int to) {
    while (from < to && !mWanted().CanTake(from, false)) ++from;
    return from < to;
  };
  const std::pair<RedNodeCtrl*, bool> badges[] = {
      {getRed.get(), first}, {leftRed.get(), waits(0, boss)}, {rightRed.get(), waits(boss + 1, WantedData::kBosses)}};
  for (auto [badge, shows] : badges) {
    badge->SetType(RedNodeType::eRedEmpty);
    badge->SetValue(shows);
  }
  getRewardText->Set(first ? "AdGetRewardText" : "receivedText");
  AdGetRewardText->Set(again ? "AdGetReward" : "receivedText");
  adFilm->SetActive(again);
}

// --- prizes ---

void WantedUICtrl::Take(int boss, bool again) {
  const auto got = mWanted().Take(boss, again);
  // An empty list means that nothing was handed out, so neither the row nor taken_ changes.
  if (got.list.empty()) return;
  // The video can end when the window is already closed; what was won is then shown without a
  // place to fly from, and no turn is planned.
  if (!IsOpen()) return ShowGot(got);
  ShowPrize();
  ShowGot(got, getReward_Button->GetObject().Position());
  taken_ = boss;
}

// It is for the boss of the press, whoever is looked at when the video ends.
void WantedUICtrl::TakeAgain() {
  playAd(kPrizeAgain, "playADFirstBlood_button", [me = Self<WantedUICtrl>(), boss = Boss()] {
    if (me) return me->Take(boss, true);
    mWanted().Take(boss, true);
  });
}

// --- the hunt ---

void WantedUICtrl::Hunt() {
  const int boss = Boss();
  // A hunt that is refused leaves the window open and points to the video that brings another try.
  if (!mWanted().Hunt(boss)) {
    wantedGuide->SetActive(true);
    Timeline().Append(Pop(adColl_Button->GetObject(), 1.15f, 1, 0.3f).Ease(Ease::OutBack));
    return;
  }
  // Bosses count from 0 in the code but from 1 in this name: boss 0 is reported as BOSS1.
  SDKTool::CountPage(SDKTool::kInRun, FormatString("playChallenge_BOSS{0}_button", boss + 1));
  BattleHub::Get().challenge = true;
  WindowUI::ShowWindow(WindowID_Hero);
  CloseWindow();
}

void WantedUICtrl::AskForTry() {
  playAd(kOneTry, "playADResetCD_button", [me = Self<WantedUICtrl>()] {
    // The try goes into the save even if the window is gone; an open one picks up the new number
    // in its next FrameStep.
    mWanted().ChallengesMake.Add(WantedData::kTries, 1);
    if (me) me->wantedGuide->SetActive(false);
  });
}

void WantedUICtrl::FrameStep() {
  if (!IsOpen()) return;
  ShowTries();
  GoOn();
}

void WantedUICtrl::ShowTries() {
  auto& makes = mWanted().ChallengesMake;
  const int tries = makes.Left(WantedData::kTries), wait = makes.Wait(WantedData::kTries);
  // This runs in each frame while the window is open, so a text is written only when its number
  // has changed. A wait of 125 gives 02:05.
  if (std::exchange(wait_, wait) != wait) {
    currentCollTimeText->SetText(FormatString("{0:D2}:{1:D2}", wait / 60, wait % 60));
  }
  if (std::exchange(tries_, tries) == tries) return;
  const bool full = tries == WantedData::kTries.most;
  showGoChallengesMake->SetText(FormatString("{0}/{1}", tries, WantedData::kTries.most));
  clock->Get<CanvasGroup>()->alpha = full ? 0.45f : 1;
  Wear(*adColl_Button, !full, "button_violet", "button_grey");
  if (tries > 0) wantedGuide->SetActive(false);
}
