#include "screens/main/layer_box_window.h"

#include <algorithm>

#include "ads/play_ad.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/stage.h"
#include "screens/main/currency_fly.h"
#include "sdk/pay_and_ad_utils.h"
#include "tables/registry.h"
#include "ui/notify_const.h"
#include "ui/window_ui.h"

using namespace engine;
using TableTool::Drops;
using Vyx::Util::Utils::FormatString;

namespace {

const TableTool::Box_ChapterBoxModel& Boxes() { return TableTool::LocalModelManager::Get().Box_ChapterBox(); }

}  // namespace

void LayerBoxOneCtrl::Init(const TableTool::Box_ChapterBox& box) {
  auto place = LocalSave::Stage::GetLayerBoxStageLayer(box.Chapter);
  Text_Stage->Set("ChapterIndex_x", place.stage);
  Text_Count->SetText(ToText(place.layer));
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
  adButton_Get->onClick = {this, [this] {
                             playAd(-14, "playerADAchievement_button",
                                    [self = Ref<LayerBoxUICtrl>(this), box = LocalSave::Stage_GetNextID()] {
                                      if (self) self->SendLayer(box, true);
                                    });
                           }};
}

void LayerBoxUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency);
  mScrollInt->Init(int(Boxes().GetCurrentList().size()));
  bFirst_ = true;
  flying_ = false;
}
void LayerBoxUICtrl::OnLanguageChange() {
  if (!flying_) UpdateReward();
}
void LayerBoxUICtrl::OnClose() {
  WindowUI::CloseCurrency();
  mScrollInt->DeInit();
}

void LayerBoxUICtrl::ShowButtons(bool show) {
  Button_Get->GetObject().SetActive(show);
  adButton_Get->GetObject().SetActive(show);
}

void LayerBoxUICtrl::UpdateReward() {
  constexpr float kStep = 160;
  flying_ = false;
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
  std::stable_sort(rewards.begin(), rewards.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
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
  if (!got) return;
  SDKTool::CountPage(SDKTool::kOutsideRun, "playerAchievement_button");
  PlayRewards(got->list);
  WindowUI::SendNotification(NotifyConst::MainUI::LayerUpdate);
}

// The next box comes when the first of the currencies has landed.
void LayerBoxUICtrl::PlayRewards(const Drops& rewards) {
  using TableTool::CurrencyType;
  constexpr int kOpens = 1000012;
  SoundManager::Get().PlayUI(kOpens);
  mScrollInt->Refresh();  // its lid is up
  ShowButtons(false);
  Text_Rewards->SetActive(false);
  flying_ = false;
  for (const auto& reward : rewards) {
    if (!reward.can_fly()) continue;
    auto cell = std::find_if(mRewards_.begin(), mRewards_.end(), [&](auto& one) { return one->id == reward.id; });
    Vec3 from = cell == mRewards_.end() ? GetObject().Position() : (*cell)->GetObject().Position();
    flying_ = true;
    CurrencyFlyCtrl::Finished landed = {this, [this] {
                                          if (flying_ && IsOpen()) UpdateReward();
                                        }};
    CurrencyFlyCtrl::PlayGet(CurrencyType(reward.id), reward.count, from, {}, landed);
  }
  for (auto& cell : mRewards_) cell->GetObject().SetActive(false);
  if (!flying_) UpdateReward();
}
