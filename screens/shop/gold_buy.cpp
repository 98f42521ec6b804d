/*
 * Runs two windows that sell gold for diamonds, and the table of coins that both show.
 * GoldBuyUICtrl buys a wanted amount from the local save at once and then calls whoever waited for
 * it, while GoldBuyActiveUICtrl asks the server and pays out in the answer's handler. Both call
 * Show on the table before Drop, and Fill carries on from the number of solid coins that Show
 * left.
 */
#include "screens/shop/gold_buy.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "save/exchange.h"
#include "screens/main/currency_fly.h"
#include "screens/main/purse.h"
#include "server/net_manager.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Net::NetManager, Vyx::Net::NetResponse;

namespace {

// Amounts have 64 bits, the controls take an int: 3,000,000,000 is shown as 2,147,483,647 instead
// of turning negative. The lower end is not held.
int Shown(int64_t amount) { return int(std::min<int64_t>(amount, INT32_MAX)); }

void TellPrice(GoldTextCtrl& price, int64_t diamonds) {
  price.SetCurrencyType(TableTool::Diamond);
  price.SetValue(Shown(diamonds));
  price.UseTextRed();
}
void TellAmount(GoldTextCtrl& text, int64_t gold) {
  text.SetCurrencyType(TableTool::Gold);
  text.SetValue(ToText(gold));
}
void Refuse(MediatorCtrlBase& window, ButtonCtrl& button) {
  window.Timeline().Append(ShakeTurn(button.GetObject(), 0.3f, 3));
  TipsUIManager::Get().Show(ETips::Tips_DiamondNotEnough);
}

constexpr int kClink = 1000008, kEvery = 4;

}  // namespace

// --- the coins ---

void CoinTableCtrl::Created() {
  // The piles must add up to kCoins (5 + 3 + 3 + 5 = 16), because the other methods index coins_
  // and rest_ up to that number.
  constexpr struct {
    float x;
    int coins;
  } kPiles[] = {{-220, 5}, {-134, 3}, {134, 3}, {220, 5}};
  constexpr float kThick = 17;
  for (const auto& pile : kPiles) {
    for (int i = 0; i < pile.coins; ++i) {
      Object& coin = Clone(*copycoin, &GetObject());
      coin.GetRect()->SetAnchoredPosition({pile.x, kThick * float(i)});
      coins_.push_back(coin.Get<Image>());
      // Read after the coin has been put in its pile. Drop measures from this height and not from
      // where the coin happens to be, so repeated drops end in the same place.
      rest_.push_back(coin.LocalPosition().y);
    }
  }
  copycoin->SetActive(false);
}
void CoinTableCtrl::SetSolid(int coin, bool solid) {
  coins_[size_t(coin)]->SetSprite(ResourceManager::GetSprite("shop", solid ? "coin" : "coin_glow"));
}
void CoinTableCtrl::Show(int solid) {
  solid_ = std::clamp(solid, 0, kCoins);
  for (int i = 0; i < kCoins; ++i) SetSolid(i, i < solid_);
}

// Coin i starts at 0.1 + 0.02 * i seconds, so the last one starts at 0.4 and lands at 0.58. The
// sequence is returned so that the window can tie it to its own opening.
Sequence& CoinTableCtrl::Drop() {
  constexpr float kHigh = 150, kFalls = 0.18f, kApart = 0.02f;
  Sequence& all = Sequence::Make(this);
  for (int i = 0; i < kCoins; ++i) {
    Object& coin = coins_[size_t(i)]->GetObject();
    auto fall = [&coin, rest = rest_[size_t(i)]](float part) {
      coin.SetActive(part > 0);
      coin.SetLocalPosition({coin.LocalPosition().x, rest + kHigh * (1 - part), 0});
    };
    // Lifts and hides the coin at once; otherwise it would lie on its pile until its turn came.
    fall(0);
    const float at = 0.1f + kApart * float(i);
    all.Insert(at, Tween(kFalls, fall).Of(coin).Ease(Ease::InQuad));
    // Coins 0, 4, 8 and 12 clink as they land; a sound for each of the sixteen would come every
    // 0.02 seconds.
    if (i % kEvery == 0) all.Insert(at + kFalls, Callback<void()>([] { SoundManager::Get().PlayUI(kClink); }));
  }
  return all.Unscaled();
}

// Spreads the missing coins evenly: with 10 solid and 0.3 seconds, the other 6 turn at 0, 0.05 and
// so on up to 0.25. With none missing the loop does not run, so nothing is divided by zero.
Sequence& CoinTableCtrl::Fill(float seconds) {
  Sequence& all = Sequence::Make(this);
  const int missing = kCoins - solid_;
  for (int i = solid_; i < kCoins; ++i) {
    all.Insert(seconds * float(i - solid_) / float(missing), Callback<void()>([this, i] { SetSolid(i, true); }));
  }
  solid_ = kCoins;
  return all.Unscaled();
}

// --- what is missing ---

void GoldBuyUICtrl::OnOpen() {
  const auto* transfer = Arguments<GoldBuyModuleProxy>();
  mTransfer = transfer ? *transfer : GoldBuyModuleProxy::Transfer{};
  // Buy does nothing without this flag. A purchase clears it, so a second press while the table
  // still fills up cannot pay twice.
  offered_ = mTransfer.gold > 0;
  needdiamond_ = LocalSave::PriceOfGold(mTransfer.gold)[0].count;
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);
  TellPrice(*mDiamondCtrl, needdiamond_);
  TellAmount(*mGoldCtrl, mTransfer.gold);
  // The full price is what the player owns plus what is missing. Owning 300 with 100 missing gives
  // a share of 0.75 and 12 solid coins. The floor of 1 keeps the division valid, and the cap below
  // leaves at least one coin glowing however small the gap is.
  const int64_t owned = std::max<int64_t>(LocalSave::GetGold(), 0),
                price = std::max<int64_t>(owned + mTransfer.gold, 1);
  const float share = float(owned) / float(price);
  Table->Show(std::min(int(share * CoinTableCtrl::kCoins), CoinTableCtrl::kCoins - 1));
  mProgress->SetMax(Shown(price));
  mProgress->SetCurrent(Shown(owned));
  whileOpen.Kill(Table->Drop());
  Timeline()
      .Append(ValueTo(0, share, 0.4f, [this](float value) { mProgress->SetValue(value); }))
      .Append(Pop(mGoldCtrl->GetObject(), 1.15f, 1, 0.2f));
  constexpr float kStripe = 26, kSpeed = 30;
  Stripes->SetLocalPosition({});
  // One round moves 26 units in about 0.87 seconds and jumps back. The jump stays unseen if the
  // picture repeats every 26 units; the even speed matters for the same reason.
  Timeline().Append(LocalMoveTo(*Stripes, Axis::X, -kStripe, kStripe / kSpeed).Ease(Ease::Linear)).Loop();
}

void GoldBuyUICtrl::OnClose() {
  offered_ = false;
  // Closing without a purchase drops the callback, so what was waiting does not go on.
  mTransfer.callback = {};
  WindowUI::CloseCurrency();
}

// What was interrupted goes on at once; the window only shows how the gap closed.
void GoldBuyUICtrl::Buy() {
  if (!offered_) return;
  // A refusal leaves offered_ set, so the player can press again once there are enough diamonds.
  if (!LocalSave::BuyGold(mTransfer.gold)) return Refuse(*this, *Button_Buy);
  offered_ = false;
  FillUp();
  // The member is emptied before the call, so neither OnClose nor a callback that leads back here
  // can run it twice.
  std::exchange(mTransfer.callback, {})(Shown(needdiamond_));
}

void GoldBuyUICtrl::FillUp() {
  constexpr float kFills = 0.3f;
  whileOpen.Kill(Table->Fill(kFills));
  Timeline()
      .Append(ValueTo(mProgress->Value(), 1, kFills, [this](float value) { mProgress->SetValue(value); }))
      .Call([this, gold = mTransfer.gold] {
        const Vec3 from = Table->GetObject().Position();
        CloseWindow();
        CurrencyFlyCtrl::PlayGet(TableTool::Gold, gold, from, {}, {}, false);
      });
}

// --- the server's pack ---

void GoldBuyActiveUICtrl::OnOpen() {
  const LocalSave::GoldExchange next = LocalSave::NextExchange();
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);
  TellPrice(*mDiamondCtrl, next.kDiamonds);
  TellAmount(*mGoldCtrl, next.gold);
  Text_Content->Set("金币购买描述", next.gold);
  Table->Show(CoinTableCtrl::kCoins);
  whileOpen.Kill(Table->Drop());
}
void GoldBuyActiveUICtrl::OnClose() { WindowUI::CloseCurrency(); }

void GoldBuyActiveUICtrl::Exchange() {
  // Too few diamonds end it here, before an exchange is opened in the save or anything is sent.
  if (LocalSave::GetDiamond() < LocalSave::GoldExchange::kDiamonds) return Refuse(*this, *Button_Buy);
  const LocalSave::GoldExchange asked = LocalSave::AskForExchange();
  GameProtocol::CDiamondToCoin request;
  request.m_nTransID = asked.id;
  request.m_nCoins = uint32_t(asked.gold);
  request.m_nDiamonds = LocalSave::GoldExchange::kDiamonds;
  Log(LogKind::Info, "Send DiamondToCoin Request " + ToText(request.m_nCoins) + " transid " + ToText(asked.id));
  // The answer's sums know nothing of what the menu sells: what was agreed on is paid and given here.
  NetManager::SendInternal(request, Vyx::Net::SendType::eForceOnce,
                           [this, me = Self<GoldBuyActiveUICtrl>()](const NetResponse& response) {
                             if (response.IsTimeOut()) return;  // nobody has answered: the next press asks the same
                             const bool agreed = response.Get<GameProtocol::CRespDimaonToCoin>();
                             // Agreement and refusal both end the exchange in the save; a timeout
                             // has returned above and leaves it open.
                             auto got = LocalSave::EndExchange(agreed);
                             if (response.error) TipsUIManager::Get().ShowCode(response.error->m_nStatusCode, 2);
                             if (!got) return;
                             // The answer may come after the window has closed or gone. The
                             // exchange is settled and the gain shown all the same; just the
                             // closing depends on the window.
                             const bool shown = me && me->IsOpen();
                             if (shown) CloseWindow();
                             ShowGot(*got);
                           });
}
