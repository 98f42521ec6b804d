/*
 * Shows one box of the day and pays out what it holds. InitRewardInfo draws the window from the
 * shared DailyTasks. A tap, or a video seen while the window still shows its box, goes through
 * SendTaskBoxAward, where OpenBox returns the prize; Opened then plays the burst and closes the
 * window or draws it again.
 */
#include "screens/tasks/box_window.h"

#include <algorithm>

#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/sound_manager.h"
#include "save/daily_tasks.h"
#include "screens/main/purse.h"
#include "screens/shop/video_offer.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::DailyTasks;

void DailyBoxUICtrl::OnInit() {
  singleGetButton->onClick = {this, [this] { SendTaskBoxAward(false); }};
  // Who has seen the video is paid, whatever has become of the window, or of the day.
  doubleGetButton->onClick = Bound(this, [this] {
    const VideoOffer offer{-8, "playADDoubleBOX_button", {}, nullptr};
    const DailyTasks& today = LocalSave::mDailyTasks();
    // The box, the day and its drops are fixed at the tap, since all three may differ when the
    // video ends. On another day the promised drops are given directly and today's box stays
    // untouched; on the same day the box is opened, with the burst if the window still shows it.
    offer.Watch([me = Self<DailyBoxUICtrl>(), box = box_, day = today.dailyTask,
                 promised = today.GetDrops(box_, true)](const LocalSave::Got&) {
      if (LocalSave::mDailyTasks().dailyTask != day) return ShowGot(LocalSave::Give(promised));
      const bool seen = me && me->IsOpen() && me->box_ == box;
      if (seen) return me->SendTaskBoxAward(true);
      ShowGot(LocalSave::mDailyTasks().OpenBox(box, true));
    });
  });
}

void DailyBoxUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);  // the prize flies there
  auto* given = Arguments<DailyBoxProxy>();
  box_ = given ? size_t(std::clamp(given->box, 0, int(shut.size()) - 1)) : 0;
  Image_Flash->SetActive(false);
  InitRewardInfo();
}
void DailyBoxUICtrl::OnClose() { WindowUI::CloseCurrency(); }
// A new day has shut it again.
void DailyBoxUICtrl::FrameStep() {
  // Text_Wait tells whether the lock is already drawn, so the redraw happens once and not on every
  // frame.
  const bool locked = LocalSave::mDailyTasks().boxes[box_] == DailyTasks::Locked;
  if (IsOpen() && locked && !Text_Wait->ActiveSelf()) InitRewardInfo();
}

void DailyBoxUICtrl::InitRewardInfo() {
  const DailyTasks& day = LocalSave::mDailyTasks();
  const bool once = day.CanOpen(box_, false), again = day.CanOpen(box_, true);
  Image_Box->SetSprite(day.boxes[box_] == DailyTasks::Empty ? open[box_] : shut[box_]);
  getButton->SetActive(once || again);
  singleGetButton->GetObject().SetActive(once);
  doubleGetButton->GetObject().SetActive(again);
  Text_Wait->SetActive(day.boxes[box_] == DailyTasks::Locked);

  // Two of them are shown; gold gives way to an opening of the large box.
  int gold = 0, diamonds = 0, openings = 0;
  // Whatever is neither gold nor diamonds counts as openings, and a later drop of the same kind
  // replaces the earlier count.
  for (auto& one : day.GetDrops(box_, false)) {
    (one.id == TableTool::Gold ? gold : one.id == TableTool::Diamond ? diamonds : openings) = one.count;
  }
  auto show = [](Image& image, Text& text, const std::shared_ptr<Sprite>& sprite, int count) {
    image.SetSprite(sprite);
    text.SetText("x" + ToText(count));
  };
  const bool ticket = openings > 0;
  // With 1 opening, 20 diamonds and 300 gold, x1 stands left and x20 right; with no opening, x20
  // stands left and x300 right.
  show(*leftImage, *LeftRewardNumberText, spriteList[ticket ? 2 : 0], ticket ? openings : diamonds);
  show(*rightImage, *RightRewardNumberText, spriteList[ticket ? 0 : 1], ticket ? diamonds : gold);
}

void DailyBoxUICtrl::SendTaskBoxAward(bool doubled) {
  const LocalSave::Got got = LocalSave::mDailyTasks().OpenBox(box_, doubled);
  // An empty list means that nothing was paid, so nothing bursts.
  if (!got.list.empty()) Opened(got);
}

// It bursts open, and its coins fly; what has no counter is shown after that. With nothing left in it the window
// closes.
void DailyBoxUICtrl::Opened(LocalSave::Got got) {
  constexpr int kOpens = 1000012;
  constexpr float kFlash = 2 / 60.f, kLooked = 0.7f;
  // Read now and carried to the end of the animation, so a day that changes meanwhile does not
  // alter whether the window closes.
  const bool last = LocalSave::mDailyTasks().boxes[box_] == DailyTasks::Empty;
  SoundManager::Get().PlayUI(kOpens);
  getButton->SetActive(false);
  Image_Flash->SetActive(true);
  Object& box = Image_Box->GetObject();
  Image_Box->SetSprite(open[box_]);
  const Vec2 middle = box.GetRect()->WorldRect().Centre();
  // Drops that can fly move to the front; the rest are copied into things before erase makes their
  // range invalid.
  const auto stay = std::ranges::stable_partition(got.list, &TableTool::DropData::can_fly);
  LocalSave::Drops things(stay.begin(), stay.end());
  got.list.erase(stay.begin(), stay.end());
  ShowGot(got, {middle.x, middle.y, 0});
  Sequence& show = Timeline();
  show.Append(ScaleTo(box, {0.9f, 1.2f, 1}, kFlash)).Call([this] { Image_Flash->SetActive(false); });
  show.Append(ScaleTo(box, {1.08f, 0.9f, 1}, 0.1f)).Append(ScaleTo(box, 1, 0.16f).Ease(Ease::OutBack)).Wait(kLooked);
  show.Call(Bound(this, [this, last, things = std::move(things)] {
    last ? CloseWindow() : InitRewardInfo();
    WindowUI::ShowRewardSimple(things);
  }));
}
