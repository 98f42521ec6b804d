/*
 * Shows the drops of one chest in turn. OnOpen copies the proxy's data and hangs an OnClose on
 * each drop; after the burst ShowNext opens the window for the drop at currentIndex_, and closing
 * that raises the index and calls ShowNext again. Past the last drop Summary shows them all
 * together, then the buttons. Retry only checks the diamonds and leaves paying and reopening to
 * the caller's callback.
 */
#include "screens/boxes/chest_list.h"

#include "core/report.h"
#include "media/sound_manager.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using TableTool::PropType;

namespace {
constexpr int kShows = 1000009, kNext = 1000011, kBursts = 1000012;
}

// The number of paid openings is the index of the next price, and the last price holds on. With
// prices 80, 120, 200 a count of 1 gives 120, a count of 5 gives 200. An empty list is reported.
int BoxOpenProxy::Transfer::GetCurrentDiamond() const {
  if (diamonds.empty()) return core::Reported(NAME, "diamonds is null");
  return diamonds[size_t(std::clamp(count, 0, int(diamonds.size()) - 1))];
}

void BoxOpenBoxCtrl::PlayScrollShow(bool value) {
  mScrollCtrl->GetObject().SetLocalScale({});
  if (value) Sequence::Make(this).Append(ScaleTo(mScrollCtrl->GetObject(), 1, 0.3f)).Unscaled();
}

void BoxOpenUICtrl::OnInit() {
  mBoxCtrl->mScrollCtrl->OnScrollEnd = {this, &BoxOpenUICtrl::ScrollEnd};
  mButtonClose->onClick = {this, [this] { CloseWindow(); }};
  mButtonRetry->onClick = {this, &BoxOpenUICtrl::Retry};
}

void BoxOpenUICtrl::OnOpen() {
  constexpr float kOpens = 0.9f, kFirst = 1.65f;
  // Emptied before the early return, so that OnClose finds no list and leaves the window for
  // single prizes alone.
  mTransfer_ = {};
  mEquipTransfer_.clear();
  currentIndex_ = 0;
  const auto* given = Arguments<BoxOpenProxy>();
  if (!given) return CloseWindow();
  mTransfer_ = *given;
  Facade::Instance().RemoveProxy(BoxOpenProxy::NAME);  // whoever opens it without a chest must not see an old one
  // The hooks go on this copy; mTransfer_.list stays as it was given, and OnClose uses it to tell
  // whether there was anything to show.
  mEquipTransfer_ = mTransfer_.list;
  for (auto& reward : mEquipTransfer_) {
    if (reward.type == PropType::eEquip) {
      SdkManager::send_event_equipment("GET", reward.id, reward.count, 1, mTransfer_.source, 0);
    }
    reward.OnClose = Bound(this, [this] {
      ++currentIndex_;
      ShowNext();
    });
  }

  for (Object* later : {Buttons.get(), Image_Flash.get(), Rays.get()}) later->SetActive(false);
  mGetCtrl->Show(false);
  mBoxCtrl->GetObject().SetActive(true);
  mBoxCtrl->PlayScrollShow(false);
  BoxOpenBoxAniCtrl& chest = *mBoxCtrl->mBoxCtrl;
  chest.ShowOpenEffect(false);
  chest.Ani_Box->Play("BoxOpenShow");
  chest.Comes(false);
  SoundManager::Get().PlayUI(kShows);
  Sequence& show = Timeline();
  show.Insert(kOpens, Callback<void()>(this, &BoxOpenUICtrl::Opens));
  show.Insert(kFirst, Callback<void()>([this] {
                SoundManager::Get().PlayUI(kBursts);
                ShowNext();
              }));
}

// What is still to be shown goes with it.
void BoxOpenUICtrl::OnClose() {
  mEquipTransfer_.clear();
  if (mTransfer_.list.empty()) return;
  mTransfer_.list.clear();
  WindowUI::CloseWindow(WindowID_BoxOpenOne);
}

void BoxOpenUICtrl::Opens() {
  mBoxCtrl->mBoxCtrl->Ani_Box->Play("BoxOpenOpen");
  mBoxCtrl->mBoxCtrl->ShowOpenEffect(true);
  Rays->SetActive(true);
  Image_Flash->SetActive(true);
  Timeline().Wait(0.034f).Call([this] { Image_Flash->SetActive(false); });
}

void BoxOpenUICtrl::ShowNext() {
  // A prize's window can close after this one has, and its hook still leads here.
  if (!IsOpen()) return;
  // An empty list comes straight to the summary too.
  if (currentIndex_ >= mEquipTransfer_.size()) return Summary();
  // Its window may be just closing.
  Timeline().Call([this] {
    SoundManager::Get().PlayUI(kNext);
    WindowUI::Show<BoxOpenOneProxy>(WindowID_BoxOpenOne, mEquipTransfer_[currentIndex_]);
  });
}

void BoxOpenUICtrl::Summary() {
  mBoxCtrl->GetObject().SetActive(false);
  mGetCtrl->Show(true);
  whileOpen.Kill(mGetCtrl->Init(mEquipTransfer_)).Call({this, &BoxOpenUICtrl::ShowButtons});
}

void BoxOpenUICtrl::ShowButtons() {
  const bool again = bool(mTransfer_.retry_callback);
  Object &retry = mButtonRetry->GetObject(), &close = mButtonClose->GetObject();
  retry.SetActive(again);
  // Mirrors the retry button: with that at x = -150 this one goes to 150. Alone it stands in the
  // middle.
  close.GetRect()->SetAnchoredPosition({again ? -retry.GetRect()->AnchoredPosition().x : 0, 0});
  if (again) {
    mGoldCtrl->SetCurrencyType(TableTool::Diamond);
    mGoldCtrl->SetValue(mTransfer_.GetCurrentDiamond());
    mGoldCtrl->UseTextRed();
  }
  Timeline().Append(Pop(*Buttons, 0, 1, 0.25f).Ease(Ease::OutBack));
}

void BoxOpenUICtrl::ScrollEnd() {
  if (!IsOpen()) return;
  Timeline()
      .Call([this] { mBoxCtrl->mBoxCtrl->Ani_Box->Play("BoxOpenOpen"); })
      .Wait(0.15f)
      .Call([this] { mBoxCtrl->mBoxCtrl->ShowOpenEffect(true); })
      .Wait(0.2f)
      .Call([this] {
        // The strip folds up before the next prize comes.
        mBoxCtrl->PlayScrollShow(false);
        ShowNext();
      });
}

// It may close and open this window anew.
void BoxOpenUICtrl::Retry() {
  if (LocalSave::GetDiamond() < mTransfer_.GetCurrentDiamond()) {
    Timeline().Append(ShakeTurn(mButtonRetry->GetObject(), 0.3f, 3));
    return TipsUIManager::Get().Show(ETips::Tips_DiamondNotEnough);
  }
  // A copy, because reopening the window runs OnOpen, which resets mTransfer_ and would destroy
  // the callback while it is running.
  const auto again = mTransfer_.retry_callback;
  again();
}

void ChestOfRun::Show(const std::vector<TableTool::DropData>& list) {
  // No prices and no callback are passed, so ShowButtons hides retry and centres the close button.
  WindowUI::Show<BoxOpenProxy>(WindowID_BoxOpen, {EquipSource::EMain_battle, list});
}
