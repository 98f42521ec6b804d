/*
 * Sells keys for diamonds or for a video, then lets whatever lacked them go on. Open leaves the
 * wish in a proxy, and OnOpen takes it out into need_ and then_. Both ways of paying end in Take,
 * which closes the window and passes the callback on. Closing without keys drops it in OnClose.
 */
#include "screens/shop/key_buy.h"

#include <any>
#include <cmath>
#include <utility>

#include "core/text.h"
#include "engine/sequence.h"
#include "media/resource_manager.h"
#include "save/exchange.h"
#include "save/user_info.h"
#include "screens/main/currency_fly.h"
#include "screens/main/purse.h"
#include "tables/config.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {

struct KeyBuyProxy {
  static constexpr const char* NAME = "KeyBuy";
  struct Transfer {
    int need;
    Callback<void()> then;
  };
};

}  // namespace

// The window takes what it finds: whoever opens it later without a wish must not fulfil an old one.
bool KeyBuyUICtrl::Open(int need, Callback<void()> then) {
  if (WindowUI::Show<KeyBuyProxy>(WindowID_KeyBuy, {need, std::move(then)})) return true;
  // The window did not open, so nobody would take the wish out; left behind, it would meet the
  // next opening.
  Facade::Instance().RemoveProxy(KeyBuyProxy::NAME);
  return false;
}

void KeyBuyUICtrl::OnInit() {
  // The rack ends at twenty: more keys than that look the same as a full one.
  constexpr int kHooks = 20, kLine = 10;
  const Grid places{kLine, {50.7f, 116}, {-228, 0}};
  for (int i = 0; i < kHooks; ++i) {
    Object& hook = Clone(*copyhook, Rack.get());
    places.Place(hook, i);
    hooks_.push_back(hook.Get<Image>());
  }
  copyhook->SetActive(false);
  Button_Buy->onClick = {this, &KeyBuyUICtrl::Buy};
}

void KeyBuyUICtrl::OnOpen() {
  // Opened without a wish, the window still sells keys, but no hook glows and nothing goes on
  // afterwards.
  auto proxy = Facade::Instance().RemoveProxy(KeyBuyProxy::NAME);
  const auto* wish = proxy ? std::any_cast<KeyBuyProxy::Transfer>(&proxy->Data) : nullptr;
  need_ = wish ? wish->need : 0;
  then_ = wish ? wish->then : Callback<void()>();
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);  // keys fly there
  const int keys = LocalSave::KeysForDiamonds()[0].count, price = LocalSave::PriceOfKeys()[0].count;
  Text_Content->Set("key_buy_content", keys);
  Text_DiamondCount->SetText(FormatString("x{0}", keys));
  Text_AdCount->SetText(FormatString("x{0}", adCount));
  mDiamondCtrl->SetCurrencyType(TableTool::Diamond);
  mDiamondCtrl->SetValue(price);
  mDiamondCtrl->UseTextRed();
  // Who is paid for a video stays paid, also when this window has gone.
  const VideoOffer offer{kVideo, "playerNoTiLi_button", {LocalSave::Keys(adCount)}, &VideoOffer::kKeyRest};
  mVideo->Offer(offer, [this, me = Self<KeyBuyUICtrl>()](const LocalSave::Got& got) {
    // Counted before the window is looked at, because the video has been used up even if nobody is
    // left to show the keys.
    LocalSave::UserInfo_UseAdKeyCount();
    if (me) Take(got, mVideo->GetObject().Position());
  });
  HoldOpen();
  ShowRack();
}

void KeyBuyUICtrl::OnClose() {
  then_ = {};
  WindowUI::CloseCurrency();
}

// A finger that still presses Go must not shut it.
void KeyBuyUICtrl::HoldOpen() {
  Button_Close->GetObject().SetActive(false);
  Object& clock = Text_CloseButtonShowTime->GetObject();
  clock.SetActive(true);
  auto tell = [this](float left) {
    // Rounds up and stops at 1: 2.3 seconds left reads 3, and the very end reads 1 instead of 0.
    Text_CloseButtonShowTime->SetText(FormatString("{0}", int(std::ceil(std::max(left, 0.01f)))));
  };
  tell(PanelTime);
  Timeline()
      .Append(ValueTo(PanelTime, 0, PanelTime, tell).Ease(Ease::Linear))
      .Call([&clock] { clock.SetActive(false); })
      .Append(Pop(Button_Close->GetObject(), 0.5f, 1, 0.2f).Ease(Ease::OutBack));
}

// Green: what is there; glowing: what is still needed; shadows: free hooks.
void KeyBuyUICtrl::ShowRack() {
  constexpr Colour kFree{0.23f, 0.17f, 0.25f, 0.17f}, kFull{1, 1, 1, 1};
  const int owned = LocalSave::GetKey();
  for (int i = 0; i < int(hooks_.size()); ++i) {
    Image& hook = *hooks_[size_t(i)];
    // Owning 5 with 8 needed, hooks 0 to 4 hold keys, 5 to 7 glow and the rest are shadows.
    const bool have = i < owned, need = !have && i < need_;
    hook.SetSprite(ResourceManager::GetSprite("shop", have ? "key" : need ? "key_glow" : "key_shape"));
    hook.SetColour(have || need ? kFull : kFree);
    // An earlier opening may have ended in the middle of a shake or a pulse, so turn and size
    // start afresh.
    hook.GetObject().SetLocalRotation({});
    hook.GetObject().SetLocalScale({1, 1, 1});
    if (have) {
      // Each key starts 0.03 seconds after the one before it, which makes a wave along the rack.
      Timeline().Wait(0.1f + 0.03f * float(i)).Append(ShakeTurn(hook.GetObject(), 0.6f, 8, 4, 0));
    }
    if (need) {
      Timeline().Append(ScaleTo(hook.GetObject(), 1.12f, 0.5f)).Loop(-1, Rounds::BackAndForth);
    }
  }
}

void KeyBuyUICtrl::Buy() {
  // When nothing could be bought the window stays open and keeps the wish, so the video is still a
  // way to go on.
  if (auto got = LocalSave::BuyKeys()) return Take(*got, Button_Buy->GetObject().Position());
  Timeline().Append(ShakeTurn(Button_Buy->GetObject(), 0.3f, 3));
  TipsUIManager::Get().Show(ETips::Tips_DiamondNotEnough);
}

// The keys are there already. What wanted them goes on when they have been seen to arrive.
void KeyBuyUICtrl::Take(const LocalSave::Got& got, Vec3 from) {
  // Must come before CloseWindow, because OnClose empties then_ and the wish would be lost.
  auto then = std::exchange(then_, {});
  CloseWindow();
  // Without the currency bar there is no flight to wait for, so the callback runs at once.
  if (!Facade::Instance().HasMediator("CurrencyModuleMediator")) return then();
  CurrencyFlyCtrl::PlayGet(TableTool::Key, got.list[0].count, from, {}, then);
}
