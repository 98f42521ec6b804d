/*
 * Runs the page of places and counts what waits at them. One table, kPlaces, gives each place its
 * log name, its window, its campaign and a function that counts; signs, hops and entering read it
 * by the index of exploreItems, so both must keep the same order. Opening fills the signs and
 * starts two loops: the den is redrawn each second, and every three seconds the signs are
 * refreshed and one place may hop. Notifications refresh the signs in between, while the page is
 * open.
 */
#include "screens/activities/explore.h"

#include <algorithm>

#include "core/game_time.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/resource_manager.h"
#include "save/activity.h"
#include "save/add_log.h"
#include "save/equips.h"
#include "save/treasure.h"
#include "save/wanted.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// A template gives each campaign a plain function without captures, which the function pointer in
// the table can hold.
template <ActivityType kType>
int Prizes() {
  return LocalSave::mActivity().Waits(kType);
}

// It takes a video, and comes back every five minutes: it is told of once a sitting.
int FreeDraw() {
  // Without an AddLog nothing is told. The bool turns into 0 or 1, so the wheel adds at most one
  // to the badge.
  const AddLog* shared = AddLog::Instance();
  return shared && !shared->wheelSeen && LocalSave::mTreasure().HasFreeDraw();
}

// In the order of the panel.
constexpr struct {
  const char* log;
  WindowID window;
  // Rows with another window leave it at {}, which is still a value of the enum; compare the
  // window with WindowID_ActivePanel before reading it.
  ActivityType campaign;  // that window 98 shows
  int (*waits)();         // prizes and free draws
} kPlaces[] = {
    {"playerBossmonster_button", WindowID_Wanted, {}, [] { return int(LocalSave::mWanted().HasPrize()); }},
    {"playerActivities_Downloadbutton", WindowID_ActivePanel, ActivityType::Download, Prizes<ActivityType::Download>},
    {"playerActivities_Loginbutton", WindowID_ActivePanel, ActivityType::Login, Prizes<ActivityType::Login>},
    {"playerActivities_Challengebutton", WindowID_ActivePanel, ActivityType::Challenge,
     Prizes<ActivityType::Challenge>},
    {"playerTreasure_button", WindowID_Treasure, {}, FreeDraw},
    {"playerActivities_Exchangebutton", WindowID_ActivePanel, ActivityType::Exchange, Prizes<ActivityType::Exchange>},
};

}  // namespace

// A prize for a boss, two login prizes and a free draw give 1 + 2 + 1 = 4.
int ExploreWaits() {
  int count = 0;
  for (auto& place : kPlaces) count += place.waits();
  return count;
}

// --- a place ---

void ExploreItem::Init(int number, Callback<void(int)> enter) {
  Text_Content->Set("ExploreItem" + ToText(number));
  ButtonCtrl_Enter->onDown = {this, &ExploreItem::Squash};
  ButtonCtrl_Enter->onClick = {this, [number, enter] { enter(number); }};
}

void ExploreItem::FitSign() {
  constexpr float kBeside = 52, kLeast = 132, kMost = 214;
  RectTransform& rect = *Sign->GetObject().GetRect();
  float width = GetLayoutSize(Text_Content->GetObject(), 0).preferred + kBeside;
  // The present width is in both bounds, so a sign never shrinks here, and the lower bound stays
  // at or below the upper, as std::clamp needs. At 132 wide, a word of 100 gives 152; a later word
  // of 60 would need 112 and leaves it at 152.
  rect.SetSize({std::clamp(width, std::max(kLeast, rect.Width()), std::max(kMost, rect.Width())), rect.Height()});
}

void ExploreItem::SetWaits(int count, bool over) {
  Sign->SetColour(over ? Colour::Hex(0xc9bfd0) : Colour{1, 1, 1, 1});
  mRedNode->SetType(count > 1 ? RedNodeType::eRedCount : RedNodeType::eRedEmpty);
  mRedNode->SetValue(count);
}

void ExploreItem::Squash() {
  // A hop or an earlier squash may still be scaling Place; two tweens on one scale would fight.
  // Both movements end at 1, so cutting one short leaves no lasting distortion.
  Sequence::KillTweens(*Place);
  Sequence::Make(this)
      .Append(ScaleTo(*Place, {1.05f, 0.9f, 1}, 0.07f))
      .Append(ScaleTo(*Place, 1, 0.25f).Ease(Ease::OutBack))
      .Unscaled();
}

void ExploreItem::Hop() {
  Sequence::KillTweens(*Place);
  Sequence::Make(this)
      .Append(ScaleTo(*Place, {1.05f, 0.92f, 1}, 0.1f))
      .Append(ScaleTo(*Place, {0.97f, 1.08f, 1}, 0.12f))
      .Append(ScaleTo(*Place, 1, 0.24f).Ease(Ease::OutBack))
      .Unscaled();
}

// --- the page ---

void ExploreUICtrl::OnInit() {
  for (size_t i = 0; i < exploreItems.size(); ++i) {
    exploreItems[i]->Init(int(i), {this, &ExploreUICtrl::exploreItemOneEnter});
  }
}

void ExploreUICtrl::OnOpen() {
  constexpr float kEachHop = 3;
  Hero->InitWeapon(LocalSave::Equip_GetWeapon());
  Hero->Show(true);
  ShowWaits();
  Appear();
  // Once the tries are used up the sign shows a time that runs down, hence the redraw each second.
  Timeline().Wait(1).Call({this, &ExploreUICtrl::ShowDen}).Loop();
  Timeline()
      .Wait(kEachHop)
      .Call([this] {
        ShowWaits();  // a new day may have begun
        for (size_t i = 0; i < std::size(kPlaces); ++i) {
          // The search goes on behind the last place that hopped, so waiting places take turns. If
          // places 1 and 4 wait, 1 hops, then 4, then 1 again. If none waits, six steps lead back
          // to where it began.
          size_t next = size_t(++hops_) % std::size(kPlaces);
          if (kPlaces[next].waits()) return exploreItems[next]->Hop();
        }
      })
      .Loop();
}

void ExploreUICtrl::OnLanguageChange() {
  for (auto& item : exploreItems) item->FitSign();
}

// The menu is told of everything that is won or paid.
void ExploreUICtrl::OnHandleNotification(const Notification&) {
  if (IsOpen()) ShowWaits();
}

void ExploreUICtrl::ShowWaits() {
  ShowDen();
  // The index reaches into kPlaces too, so exploreItems must not be longer than that table.
  for (size_t i = 0; i < exploreItems.size(); ++i) {
    const bool campaign = kPlaces[i].window == WindowID_ActivePanel;
    exploreItems[i]->SetWaits(kPlaces[i].waits(), campaign && LocalSave::mActivity().IsOver(kPlaces[i].campaign));
  }
}

// The one that is wanted now sits in its den, the real one; once all are beaten nobody does. On the sign stand the
// tries, or how long the next one takes.
void ExploreUICtrl::ShowDen() {
  LocalSave::WantedData& board = LocalSave::mWanted();
  const int wanted = board.Next();
  const bool free = wanted < LocalSave::WantedData::kBosses;
  mBoss->GetObject().SetActive(free);
  Beaten->SetActive(!free);
  if (free) mBoss->Show(wanted);
  const auto& rule = LocalSave::WantedData::kTries;
  // With 3 tries left of at most 5 the text is "3/5"; at 0 it turns into the wait, and both
  // pictures change with it.
  const int tries = board.ChallengesMake.Left(rule);
  exploreItems[0]->Sign->SetSprite(ResourceManager::GetSprite("ui", tries ? "button_orange" : "button_blue"));
  Image_Tries->SetSprite(ResourceManager::GetSprite("ui", tries ? "battle" : "clock"));
  Text_Tries->SetText(tries ? ToText(tries) + "/" + ToText(rule.most)
                            : Vyx::Util::Utils::GetSecond2String(board.ChallengesMake.Wait(rule)));
}

// The road draws itself from below, and the places pop up along it.
void ExploreUICtrl::Appear() {
  constexpr float kRoad = 0.4f, kEach = 0.05f;
  // These are indices of exploreItems, which must hold all six. Place 2 starts at 0.1 s and place
  // 1, the last, at 0.35 s, just before the road is full at 0.4 s.
  constexpr int kNearFirst[] = {2, 5, 0, 4, 3, 1};
  Road->SetFillAmount(0);
  Sequence& sequence = Timeline();
  sequence.Append(ValueTo(0, 1, kRoad, [this](float part) { Road->SetFillAmount(part); }));
  float at = 0.1f;
  for (int place : kNearFirst) {
    Object& item = exploreItems[size_t(place)]->GetObject();
    item.SetLocalScale({0, 0, 1});
    sequence.Insert(at, ScaleTo(item, 1, 0.26f).Ease(Ease::OutBack));
    at += kEach;
  }
}

void ExploreUICtrl::exploreItemOneEnter(int number) {
  if (number < 0 || number >= int(std::size(kPlaces))) return;
  const auto& place = kPlaces[number];
  SDKTool::CountPage(SDKTool::kOutsideRun, place.log);
  // Window 98 shows the campaign named here, so it is set before the window opens.
  if (place.window == WindowID_ActivePanel) LocalSave::mActivity().type = place.campaign;
  Hero->GetObject().GetRect()->SetAnchoredPosition(exploreItems[size_t(number)]->stand);
  WindowUI::ShowWindow(place.window);
}
