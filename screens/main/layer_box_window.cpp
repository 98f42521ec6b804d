/*
 * Shows the row of chests and opens the next one, plainly or doubled after a video. SendLayer
 * books the box in the save, then PlayRewards takes what can fly off the shown amounts and sets up
 * the timeline: the chest pops in, Bursts opens it and Fly releases the currencies. The first
 * landing calls UpdateReward, which lays out the next chest. Two members carry the state between
 * these steps: held_ is what the bar does not show yet, and flying_ keeps the layout from being
 * rebuilt during the show.
 */
#include "screens/main/layer_box_window.h"

#include <algorithm>

#include "ads/play_ad.h"
#include "core/notify_const.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/purse.h"
#include "save/stage.h"
#include "screens/main/currency_fly.h"
#include "sdk/pay_and_ad_utils.h"
#include "tables/registry.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using TableTool::Drops;
using Vyx::Util::Utils::FormatString;

namespace {

const TableTool::Box_ChapterBoxModel& Boxes() { return Tables().Box_ChapterBox(); }

}  // namespace

void LayerBoxOneCtrl::Init(const TableTool::Box_ChapterBox& box) {
  auto place = LocalSave::Stage::GetLayerBoxStageLayer(box.Chapter);
  Text_Stage->Set("ChapterIndex_x", place.stage);
  Text_Count->Set("LayerBox_Room", place.layer);
  // Boxes are opened in order of their ID: with 3 as the next, 1 and 2 stand open.
  Image_BG->SetSprite(ResourceManager::GetSprite("ui", box.ID < LocalSave::Stage_GetNextID() ? "chest_open" : "chest"));
}

void LayerRewardOneCtrl::Init(int currency, int count) {
  id = currency;
  bool revive = id == TableTool::Reborn;
  Text_Count->SetText(FormatString("x{0}", count));
  Text_Content->GetObject().SetActive(revive);
  Image_Icon->GetObject().SetActive(!revive);
  if (!revive) Image_Icon->SetSprite(SpriteManager::GetUICommonCurrency(TableTool::CurrencyType(id)));
}

void LayerBoxUICtrl::OnInit() {
  copyReward->SetActive(false);
  mScrollInt->DragDisableForce = true;
  mScrollInt->OnUpdateOne = [](int index, LayerBoxOneCtrl& box) { box.Init(*Boxes().GetCurrentList()[size_t(index)]); };
  Button_Get->onClick = {this, [this] { SendLayer(LocalSave::Stage_GetNextID(), false); }};
  // The box may be taken without the video while that still plays.
  adButton_Get->onClick = Bound(this, [this] {
    // The box is noted when the video starts. If box 4 is taken without it meanwhile, the video
    // still asks for 4 and not for 5. The Ref covers a window destroyed before the video ends.
    playAd(-14, "playerADAchievement_button", [self = Ref<LayerBoxUICtrl>(this), box = LocalSave::Stage_GetNextID()] {
      if (self) self->SendLayer(box, true);
    });
  });
}

void LayerBoxUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency);
  mScrollInt->Init(int(Boxes().GetCurrentList().size()));
  // Makes the next UpdateReward jump to the chest instead of scrolling there.
  bFirst_ = true;
  // A window closed in the middle of the show leaves this true, and OnLanguageChange would then
  // skip the layout.
  flying_ = false;
}
void LayerBoxUICtrl::OnLanguageChange() {
  // Rebuilding now would hide the chest in the middle of its show; UpdateReward follows after the
  // landing anyway.
  if (!flying_) UpdateReward();
}
void LayerBoxUICtrl::OnClose() {
  // Once Fly has run, held_ is empty and this changes nothing, so no amount is given back twice.
  Hold(1);  // it was left before they flew
  held_.clear();
  WindowUI::CloseCurrency();
}

void LayerBoxUICtrl::ShowButtons(bool show) {
  Button_Get->GetObject().SetActive(show);
  adButton_Get->GetObject().SetActive(show);
}

void LayerBoxUICtrl::UpdateReward() {
  constexpr float kStep = 160;
  flying_ = false;
  mBoxCtrl->GetObject().SetActive(false);
  Rays->SetActive(false);
  // The next ID runs one past the end when all boxes are taken. With 20 boxes and 21 as the next,
  // the row stays at 20 and `all` is true.
  int count = int(Boxes().GetCurrentList().size()), next = LocalSave::Stage_GetNextID(), shown = std::min(next, count);
  bool all = next > count, reached = LocalSave::Stage_LayerBoxReached(shown);
  mScrollInt->Refresh();
  mScrollInt->GotoInt(shown - 1, !std::exchange(bFirst_, false) && !all);
  for (auto& cell : mRewards_) Destroy(&cell->GetObject());
  mRewards_.clear();
  Drops rewards = all ? Drops() : Boxes().GetDrops(shown);
  auto order = [](const TableTool::DropData& one) {
    return one.id == TableTool::Key ? 0 : one.id == TableTool::Gold ? 1 : 2;
  };
  // Keys come first, then gold; the stable sort keeps the rest in the order of the table.
  std::stable_sort(rewards.begin(), rewards.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
  // Centres the cells around 0: two stand at -80 and 80, three at -160, 0 and 160.
  float left = (1 - float(rewards.size())) * kStep / 2;
  for (const auto& reward : rewards) {
    Object& cell = Clone(*copyReward, GoodsParent.get());
    cell.SetActive(true);
    cell.GetRect()->SetAnchoredPosition({left + kStep * float(mRewards_.size()), 0});
    mRewards_.push_back(cell.Get<LayerRewardOneCtrl>());
    mRewards_.back()->Init(reward.id, reward.count);
  }
  Text_Rewards->SetActive(!all);
  Text_Got->SetActive(all);
  Text_Target->GetObject().SetActive(!all && !reached);
  Text_Target->Set("LayerBox_Target", LanguageManager::Get().GetStageLayer(Boxes().GetNextLevel(shown)));
  ShowButtons(!all && reached);
}

void LayerBoxUICtrl::SendLayer(int id, bool doubled) {
  auto got = LocalSave::Stage_OpenLayerBox(id, doubled ? 2 : 1);
  // No result means that nothing was opened, so nothing is counted or shown.
  if (!got) return;
  SDKTool::CountPage(SDKTool::kOutsideRun, "playerAchievement_button");
  // Comes before the notification, so whoever refreshes on it finds the flying part already off
  // the shown amounts.
  PlayRewards(got->list);
  WindowUI::SendNotification(NotifyConst::MainUI::LayerUpdate);
}

void LayerBoxUICtrl::PlayRewards(const Drops& rewards) {
  constexpr int kShows = 1000009;
  constexpr float kGrows = 0.35f, kBursts = 0.9f, kSpring = 0.15f;
  constexpr float kRoad = 130, kFloor = -366;    // from where it stands among the others
  if (!IsOpen()) return LocalSave::ShowOwned();  // a video has outlived the window
  ShowButtons(false);
  Text_Rewards->SetActive(false);
  for (auto& cell : mRewards_) cell->GetObject().SetActive(false);
  flying_ = true;
  for (const auto& reward : rewards) {
    // What cannot fly is left out, as no landing would bring it back to the bar.
    if (reward.can_fly()) held_.push_back(reward);
  }
  // The prize is in the save by now; the bar is set back until Fly.
  Hold(-1);
  Object& chest = mBoxCtrl->GetObject();
  chest.SetActive(true);
  mBoxCtrl->ShowOpenEffect(false);
  mBoxCtrl->Ani_Box->Play("BoxOpenShow");
  mBoxCtrl->Comes(true);
  SoundManager::Get().PlayUI(kShows);
  Sequence& show = Timeline();
  // The chest starts at 130 with no size and grows while it sinks to -366 within 0.35 seconds. It
  // bursts at 0.9, and the currencies leave it at 1.05.
  chest.GetRect()->SetAnchoredPosition({0, kRoad});
  chest.SetLocalScale({});
  show.Insert(0, Pop(chest, 0.3f, 1, kGrows).Ease(Ease::OutBack));
  show.Insert(0, AnchoredMoveTo(chest, {0, kFloor}, kGrows).Ease(Ease::InQuad));
  show.Insert(kBursts, Callback<void()>(this, &LayerBoxUICtrl::Bursts));
  show.Insert(kBursts + kSpring, Callback<void()>(this, &LayerBoxUICtrl::Fly));
}

void LayerBoxUICtrl::Bursts() {
  constexpr int kOpens = 1000012;
  SoundManager::Get().PlayUI(kOpens);
  mScrollInt->Refresh();  // the lid of the small one is up, too
  mBoxCtrl->Ani_Box->Play("BoxOpenOpen");
  mBoxCtrl->ShowOpenEffect(true);
  Rays->SetActive(true);
}

// The next chest comes when the first of the currencies has landed.
void LayerBoxUICtrl::Fly() {
  // PlayGet takes each amount off by itself, so the hold is undone first. For 50 gold the shown
  // amount goes up by 50, down by 50 and then up with each landing.
  Hold(1);
  Vec3 mouth = mBoxCtrl->effect_open->Position();
  Drops flying = std::exchange(held_, {});
  // Each currency calls this when its last icon is down. The first call clears flying_ through
  // UpdateReward, and the later ones find it false and do nothing.
  CurrencyFlyCtrl::Finished landed = Bound(this, [this] {
    if (flying_ && IsOpen()) UpdateReward();
  });
  for (const auto& reward : flying) {
    CurrencyFlyCtrl::PlayGet(TableTool::CurrencyType(reward.id), reward.count, mouth, {}, landed);
  }
  // Without a flight there is no landing to bring up the next chest.
  if (flying.empty()) UpdateReward();
}

// Called with -1 to take off and 1 to give back; the two must pair up. It leaves held_ filled, so
// the caller empties it.
void LayerBoxUICtrl::Hold(int64_t times) {
  for (const auto& reward : held_) LocalSave::Modify_Show(TableTool::CurrencyType(reward.id), times * reward.count);
}
