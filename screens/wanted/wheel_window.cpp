/*
 * Spins a wheel of eight prizes for diamonds or for a video, and shows what it brought.
 * LocalSave::Spin settles the result before anything moves; Turn only plays it out with Light and
 * Land and then opens the reward window. Meanwhile turning_ blocks a second spin and HoldBack
 * keeps the winnings out of the shown balance, until ShowOwned puts it right at the end of the
 * turn or in OnClose. Rest brings the wheel back to its idle blinking. The reward window can ask
 * for another free spin through SpinForVideo.
 */
#include "screens/wanted/wheel_window.h"

#include <cmath>
#include <utility>

#include "ads/play_ad.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "save/add_log.h"
#include "save/equips.h"
#include "screens/main/menu_queue.h"
#include "screens/main/purse.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::mTreasure, LocalSave::TreasureData, LocalSave::Spun;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr int kCells = 8, kLamps = 24, kVideo = -9;
constexpr int kTick = 1000005, kLands = 1000009, kGolden = 1000011;  // sounds
constexpr float kCell = 0.82f, kGoldenCell = 0.96f;                  // sizes
constexpr Colour kBright{1, 1, 1, 1}, kDusk = Colour::Hex(0xa8949c);

// Part 0 lies at the top, {0, radius}; part 2 of 8 is a quarter turn and lies on the right,
// {radius, 0}.
Vec2 On(float radius, int part, int parts) {  // of a circle, clockwise from above
  float turn = 2 * kPi * float(part) / float(parts);
  return {radius * std::sin(turn), radius * std::cos(turn)};
}
float SizeOf(int cell) { return cell == 0 ? kGoldenCell : kCell; }

// The bar must not tell what the light has not reached yet.
void HoldBack(const Spun& won) {
  // The amounts taken off here must be given back with ShowOwned, which both ways out of a turn
  // do.
  for (const auto& one : won.got.list) {
    if (one.can_fly()) LocalSave::Modify_Show(TableTool::CurrencyType(one.id), -one.count);
  }
}

LocalSave::EquipRef PrizeOf(int cell) {
  const auto& award = TreasureManger::Instance()->AwardList[size_t(cell)];
  return std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(award.EquipID, award.Count));
}

}  // namespace

// --- the wheel ---

void TreasureUICtrl::OnInit() {
  // Begins at 1, so lamps_ holds 23 entries and lamp i lies at index i - 1. Light counts on this
  // shift.
  for (int i = 1; i < kLamps; ++i) {  // where the first one would be shines a star
    Object& lamp = Clone(*copylamp, copylamp->Parent());
    lamp.GetRect()->SetAnchoredPosition(On(255.5f, i, kLamps));
    lamps_.push_back(&lamp);
  }
  copylamp->SetActive(false);
  adGet_Button->onClick = [] { SpinForVideo("playADlottery_button"); };
  daimoGetOne_Button->onClick = {this, [this] { OnClickGetTreasureButton(1, false); }};
  daimoGetFive_Button->onClick = {this, [this] { OnClickGetTreasureButton(5, false); }};
  // Whether this mark is visible is itself the setting: OnClickGetTreasureButton reads it to
  // decide if the turn is skipped.
  jumpAnimToggle->onClick = {this, [this] { jumpAnim->SetActive(!jumpAnim->ActiveSelf()); }};
  jumpAnim->SetActive(false);
  for (auto [price, times] : {std::pair(onePrice.get(), 1), {fivePrice.get(), 5}}) {
    price->SetCurrencyType(TableTool::Diamond);
    price->SetValue(LocalSave::SpinPrice(times)[0].count);
    price->UseTextRed();
  }
}

void TreasureUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);
  if (AddLog* shared = AddLog::Instance()) shared->wheelSeen = true;
  draws_ = wait_ = -1;
  ShowPrizes();
  ShowDraws();
  ShowLuck(0);
  Rest();
}
void TreasureUICtrl::OnClose() {
  // Closed in the middle of a turn. The spin is already settled, so the balance is shown in full
  // and the reward window follows when the menu is free; won_ is copied because the callback may
  // run much later.
  if (turning_) {
    LocalSave::ShowOwned();
    WhenMenuIsFree([won = won_] { TreasureRewardUICtrl::Show(won); });
  }
  WindowUI::CloseCurrency();
}

void TreasureUICtrl::ShowPrizes() {
  std::vector<LocalSave::EquipRef> list;
  for (int cell = 0; cell < kCells; ++cell) list.push_back(PrizeOf(cell));
  items->MakerEquipOnes(list);
  Sequence& pops = Timeline();
  for (int i = 1; i <= kCells; ++i) {  // the golden one last
    // Goes 1, 2 ... 7, 0. Cell 1 pops up after 0.19 seconds and the golden cell 0 after 0.47.
    const int cell = i % kCells;
    Object& one = items->Cells()[size_t(cell)]->GetObject();
    items->Cells()[size_t(cell)]->Text_Level->SetFontSize(26);  // small cells, for small screens
    one.GetRect()->SetAnchoredPosition(On(cell == 0 ? 166 : 158, cell, kCells));
    one.SetActive(false);
    pops.Insert(0.15f + 0.04f * float(i), Pop(one, 0, SizeOf(cell), 0.2f).Ease(Ease::OutBack));
  }
}

void TreasureUICtrl::ShowLuck(float seconds) {
  const int luck = mTreasure().Luck();
  currentLuckyValueText->SetText(FormatString("{0}/{1}", luck, TreasureData::kFullLuck));
  // Keeps the bar between 0.06 and 0.94 of its length, so that no luck still shows a little; half
  // the luck gives 0.5.
  const float part = 0.06f + 0.88f * float(luck) / TreasureData::kFullLuck;
  Timeline().Append(ValueTo(bar->FillAmount(), part, seconds, [this](float fill) { bar->SetFillAmount(fill); }));
}

// Every second lamp is lit, and they change places.
void TreasureUICtrl::Rest() {
  // Ends the old blinking before a new loop begins below, or two loops would switch the same
  // lamps.
  Blocks(false);
  Light(-1);
  auto swap = [this, odd = false]() mutable {
    odd = !odd;
    for (size_t i = 0; i < lamps_.size(); ++i) lamps_[i]->SetActive(i % 2 == odd);
  };
  blinks_ = &Timeline().Call(swap).Wait(0.5f).Loop();
}

void TreasureUICtrl::Blocks(bool turning) {
  turning_ = turning;
  // During a turn Light sets the lamps itself, and the blinking would overwrite them.
  if (blinks_) blinks_->Kill();
  maskPanel->SetActive(turning);
  Foot->Get<CanvasGroup>()->alpha = turning ? 0.45f : 1;
  Disc->SetColour(turning ? kDusk : kBright);
}

void TreasureUICtrl::Light(int cell) {
  frame->GetObject().SetActive(cell >= 0);
  beam->SetActive(cell >= 0);
  if (cell < 0) return;
  frame->GetRect().SetAnchoredPosition(On(cell == 0 ? 166 : 158, cell, kCells));
  frame->GetObject().SetLocalScale(Vec3{1, 1, 1} * (SizeOf(cell) / kCell));
  beam->SetLocalEuler({0, 0, -45.f * float(cell)});
  for (int i = 1; i < kLamps; ++i) {
    // There are three lamps to a cell. Cell 2 has its centre at lamp 6, so 4 to 8 are lit; for
    // cell 0 the way round the circle counts, which gives 22, 23, 1 and 2 beside the star.
    int away = std::abs(i - 3 * cell);
    lamps_[size_t(i - 1)]->SetActive(std::min(away, kLamps - away) <= 2);
  }
}

// --- a turn ---

void TreasureUICtrl::OnClickGetTreasureButton(int times, bool free) {
  if (turning_) return;
  auto won = LocalSave::Spin(times, free);
  // Nothing has been drawn if Spin comes back empty, so the wheel stays at rest and a tip gives
  // the reason.
  if (!won) return TipsUIManager::Get().Show(free ? ETips::Tips_AdNotReady : ETips::Tips_DiamondNotEnough);
  ShowLuck(0.4f);
  jumpAnim->ActiveSelf() ? TreasureRewardUICtrl::Show(*won) : Turn(*won);
}

void TreasureUICtrl::SpinForVideo(std::string_view page, std::function<void()> seen) {
  if (!mTreasure().HasFreeDraw()) return;
  playAd(kVideo, page, [seen = std::move(seen)] {
    // Comes before the wheel is looked for, so that the reward window can close before the next
    // turn starts.
    if (seen) seen();
    auto* wheel = Scene::Get().FindComponent<TreasureUICtrl>();
    if (wheel && wheel->IsOpen() && !wheel->turning_) return wheel->OnClickGetTreasureButton(1, true);
    // Without an open, idle wheel the free spin is still made, and its prize is shown without a
    // turn.
    if (auto won = LocalSave::Spin(1, true)) ShowGot(won->got);
  });
}

// Twice round, then on to the prize; the last four steps are slower and slower.
void TreasureUICtrl::Turn(const Spun& won) {
  // Kept for OnClose, which needs the result if the window is shut before the turn ends.
  won_ = won;
  Blocks(true);
  HoldBack(won);
  const bool many = won.cells.size() > 1;
  const float slower = many ? 0.05f : 0.2f;
  Sequence& all = Timeline();
  all.Wait(0.5f);
  for (size_t i = 0; i < won.cells.size(); ++i) {
    // Step 0 lights cell 0, so one more step is needed to stop on the prize. For cell 3 there are
    // 20 steps, and the last, number 19, lights 19 % 8 = 3.
    const int cell = won.cells[i], steps = 2 * kCells + cell + 1;
    float wait = many ? 0.05f : 0.1f;
    for (int step = 0; step < steps; ++step) {
      // With 20 steps these are 16 to 19. A single spin then waits 0.3, 0.5, 0.7 and 0.9 seconds;
      // one of several waits 0.1, 0.15, 0.2 and 0.25.
      if (step > steps - 5) wait += slower;
      all.Call([this, step] {
        Light(step % kCells);
        SoundManager::Get().PlayUI(kTick);
      });
      all.Wait(wait);
    }
    Land(all, cell, i + 1 == won.cells.size());
  }
  all.Call([this, won] {
    Rest();
    // The prize that landed last is still raised and enlarged, so the cells are set back to their
    // size and place before the next turn.
    for (int cell = 0; cell < kCells; ++cell) {
      Object& one = items->Cells()[size_t(cell)]->GetObject();
      one.SetLocalScale(Vec3{1, 1, 1} * SizeOf(cell));
      one.GetRect()->SetAnchoredPosition(On(cell == 0 ? 166 : 158, cell, kCells));
    }
    LocalSave::ShowOwned();  // the next window holds it back until it flies
    TreasureRewardUICtrl::Show(won);
  });
}

// The last one jumps out of the wheel, the others hop.
void TreasureUICtrl::Land(Sequence& sequence, int cell, bool last) {
  Object& prize = items->Cells()[size_t(cell)]->GetObject();
  const Vec2 home = On(cell == 0 ? 166 : 158, cell, kCells);
  const float size = SizeOf(cell);
  sequence.Call([this, cell, &prize] {
    // Moves it behind its siblings in the order of drawing, so that it lies above its neighbours
    // when it jumps.
    prize.SetLast();
    SoundManager::Get().PlayUI(cell == 0 ? kGolden : kLands);
    Sparks->GetObject().SetPosition(prize.Position());
    Sparks->GetObject().SetActive(true);
    Sparks->Play("Burst");
    if (cell != 0) return;
    for (auto& lamp : lamps_) lamp->SetActive(true);
    Play(ShakeTurn(*Panel, 0.5f, 1.5f)).Unscaled();
  });
  if (last) {
    // It stays up there at 1.6 times its size; the closing step of Turn puts it back. The others
    // return to their place by themselves.
    sequence.Append(AnchoredMoveTo(prize, home + Vec2{0, 60}, 0.3f).Ease(Ease::OutBack))
        .Join(ScaleTo(prize, 1.6f * size, 0.3f).Ease(Ease::OutBack))
        .Wait(0.25f);
  } else {
    sequence.Append(AnchoredMoveTo(prize, home + Vec2{0, 24}, 0.08f)).Append(AnchoredMoveTo(prize, home, 0.1f));
  }
}

// --- free ones ---

void TreasureUICtrl::FrameStep() {
  if (IsOpen()) ShowDraws();
}

void TreasureUICtrl::ShowDraws() {
  auto& draws = mTreasure().adtime;
  const int left = draws.Left(TreasureData::kDraws), wait = draws.Wait(TreasureData::kDraws);
  if (std::exchange(wait_, wait) != wait) {
    adTimeDownText->SetText(FormatString("{0:D2}:{1:D2}", wait / 60, wait % 60));
    // The rest of this method is skipped while the number of draws is unchanged, so the countdown
    // on the button must be renewed here when no draw is left.
    if (left == 0) adTime->SetText(adTimeDownText->GetText());
  }
  if (std::exchange(draws_, left) == left) return;
  adTime->SetText(left > 0 ? FormatString("{0}/{1}", left, TreasureData::kDraws.most) : adTimeDownText->GetText());
  adGet_Button->SetEnable(left > 0);
  adGet_Button->Get<Image>()->SetSprite(ResourceManager::GetSprite("ui", left > 0 ? "button_orange" : "button_grey"));
  adRed->SetType(RedNodeType::eRedEmpty);
  adRed->SetValue(left > 0);
  adFilm->SetActive(left > 0);
  adClock->SetActive(left == 0);
  Next->SetActive(left > 0 && wait > 0);
}

// --- what it has brought ---

void TreasureRewardUICtrl::OnInit() {
  GiftRewardUICtrl::OnInit();
  Button_Again->onClick = Bound(this, [this] {
    Fly();
    // The window closes only once the video has been seen; until then its prizes stay on view.
    TreasureUICtrl::SpinForVideo("", [me = Self<TreasureRewardUICtrl>()] {
      if (me && me->IsOpen()) me->CloseWindow();
    });
  });
}

void TreasureRewardUICtrl::FrameStep() {
  const int left = mTreasure().adtime.Left(TreasureData::kDraws);
  if (Button_Again->Enabled() != (left > 0)) Button_Again->SetEnable(left > 0);
  Text_Left->SetText(FormatString("{0}/{1}", left, TreasureData::kDraws.most));
}

void TreasureRewardUICtrl::Show(const Spun& won) {
  std::vector<LocalSave::EquipOne> list;
  // A cell that was hit twice appears twice, each time with a piece of its own.
  for (int cell : won.cells) list.push_back(*PrizeOf(cell));
  WindowUI::Show<GiftRewardProxy>(WindowID_TreasureReward, {std::move(list)});
}
