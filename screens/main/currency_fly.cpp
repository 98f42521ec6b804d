/*
 * Flies currency icons across the interface in two ways. The PlayGet overloads narrow down to the
 * last one, which takes the prize off the shown amount and returns it share by share as icons
 * land; PlayKeyUse moves a single key. UseAction belongs to an instance in the bar, is reached
 * through the notifications that UseCurrency and GetCurrency send, and leaves the shown amounts
 * alone.
 */
#include "screens/main/currency_fly.h"

#include "core/chance.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/layout_size.h"
#include "core/notify_const.h"
#include "engine/ui/canvas.h"
#include "media/sound_manager.h"
#include "save/purse.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

using TableTool::CurrencyType;

// Null means that the type cannot fly. PlayGet and UseAction test for it before they call
// MakeIcon, which passes the path on unchecked.
const char* IconOf(CurrencyType type) {
  switch (type) {
    case TableTool::Gold:
    case TableTool::BattleGold:
      return "UIPanel/CurrencyUI/CurrencyFly_Gold";
    case TableTool::Diamond:
    case TableTool::BattleDiamond:
      return "UIPanel/CurrencyUI/CurrencyFly_Diamond";
    case TableTool::Key:
      return "UIPanel/CurrencyUI/CurrencyFly_Key";
    case TableTool::LevelExp:
      return "UIPanel/CurrencyUI/CurrencyFly_LevelExp";
    default:
      return nullptr;
  }
}

Object& MakeIcon(CurrencyType type, Object* parent, Vec3 at) {
  Object& icon = UIResourceCreator::Get(IconOf(type), parent);
  icon.SetPosition(at);
  return icon;
}

Vec3 Somewhere(float range) { return {GameLogic::Random(-range, range), GameLogic::Random(-range, range), 0}; }

constexpr const char* kBar = "CurrencyModuleMediator";

Vec3 UpperRight() { return {GameLogic::Width, float(GameLogic::Height()), 0}; }

// What is owned is shown as soon as nothing flies any more, whatever has come between.
void ShowOwned() {
  if (GameNode::m_Front3) {
    for (auto& child : GameNode::m_Front3->Children()) {
      // The icon that has just landed may still be listed after Destroy, so doomed ones do not
      // count as flying.
      if (!child->Doomed() && child->name.starts_with("CurrencyFly")) return;
    }
  }
  LocalSave::ShowOwned();
}

}  // namespace

std::optional<Vec3> CurrencyFlyCtrl::PlaceOf(CurrencyType type) {
  using namespace NotifyConst;
  auto* bar = Facade::Instance().RetrieveMediator(kBar);
  std::any place;
  if (bar && type == TableTool::Gold) place = bar->GetEvent(UI_Currency::GetEvent_GetGoldPosition);
  if (bar && type == TableTool::Diamond) place = bar->GetEvent(UI_Currency::GetEvent_GetDiamondPosition);
  if (bar && type == TableTool::Key) place = bar->GetEvent(UI_Currency::GetEvent_GetKeyPosition);
  // The pointer form of any_cast gives null for an empty any instead of throwing, so a missing bar
  // and a type without a question above both end as nullopt.
  const Vec3* icon = std::any_cast<Vec3>(&place);
  return icon ? std::optional(*icon) : std::nullopt;
}

void CurrencyFlyCtrl::PlayGet(CurrencyType type, int64_t amount, Landed one, Finished all, bool mask) {
  PlayGet(type, amount, UpperRight() * 0.5f, std::move(one), std::move(all), mask);
}

void CurrencyFlyCtrl::PlayGet(CurrencyType type, int64_t amount, Vec3 from, Landed one, Finished all, bool mask) {
  if (amount <= 0 || !Facade::Instance().HasMediator(kBar)) return ShowOwned();
  // A type that has a picture but no place in the bar, such as LevelExp, flies to the upper right
  // corner.
  PlayGet(type, amount, from, PlaceOf(type).value_or(UpperRight()), std::move(one), std::move(all), mask);
}

void CurrencyFlyCtrl::PlayGet(CurrencyType type, int64_t amount, Vec3 from, Vec3 to, Landed one, Finished all,
                              bool mask) {
  constexpr int64_t kMost = 20;
  constexpr int kHeard = 6, kLands = 1000008;  // every sixth
  if (amount <= 0 || !IconOf(type)) return;
  from.z = to.z = 0;
  // One icon for each unit up to 20; beyond that, each icon carries a larger share.
  const int count = int(std::min(amount, kMost));
  const float range = UpperRight().x / 7;
  if (mask) WindowUI::ShowMask(true);
  // The prize must already be part of the shown amount: it is taken off whole here, and the shares
  // add up to it again.
  LocalSave::Modify_Show(type, -amount);  // the bar counts up as they land
  int64_t given = 0;
  for (int i = 0; i < count; ++i) {
    Object& icon = MakeIcon(type, GameNode::m_Front3, from);
    auto& fade = icon.GetOrAdd<CanvasGroup>();
    fade.alpha = 0;
    bool last = i == count - 1;
    // Shares are differences of running targets, so rounding does not pile up. For 50 on 20 icons
    // the targets are 2, 5, 7, 10 and the shares 2, 3, 2, 3; the last target is the amount itself,
    // which makes the sum exact.
    int64_t target = last ? amount : int64_t(float(amount) / float(count) * float(i + 1)), share = target - given;
    given = target;
    // The icon may be swept away with its layer: what it brings and the mask do not depend on it.
    Sequence& flight = Sequence::Make().Wait(0.03f * float(i));
    // The extra range upwards outweighs the random part, so no icon drops below its start: with a
    // range of 100, y changes by 0 to 200.
    flight.Append(MoveTo(icon, from + Somewhere(range) + Vec3{0, range, 0}, 0.25f).Ease(Ease::OutQuad));
    flight.Join(AlphaTo(fade, 1, 0.08f));
    flight.Append(MoveTo(icon, to, 0.7f).Ease(Ease::InBack));
    flight.Call([=, icon = Ref<Object>(&icon)] {
      if (icon) Destroy(icon.get());
      LocalSave::Modify_Show(type, share);
      if (i % kHeard == 0) SoundManager::Get().PlayUI(kLands);
      one(share);
      if (!last) return;
      ShowOwned();
      if (mask) WindowUI::ShowMask(false);
      // Called last, when the shown amounts are settled and the mask is down.
      all();
    });
    flight.Unscaled();
  }
}

void CurrencyFlyCtrl::PlayKeyUse(Vec3 from, Vec3 to, Finished all) {
  WindowUI::ShowMask(true);
  Object& key = MakeIcon(TableTool::Key, GameNode::m_FrontEvent, from);
  Sequence::Make()
      .Append(MoveTo(key, to, 1))
      .Call([key = Ref<Object>(&key), all] {
        // The mask goes down whether or not the key still exists.
        WindowUI::ShowMask(false);
        if (key) Destroy(key.get());
        all();
      })
      .Unscaled();
}

void CurrencyFlyCtrl::UseCurrency(CurrencyType type, int64_t count, Vec3 to, Finished callback) {
  WindowUI::SendNotification(NotifyConst::UI_Currency::UseCurrency,
                             CurrencyUseStruct{type, count, to, std::move(callback)});
}
void CurrencyFlyCtrl::GetCurrency(CurrencyType type, int count, Vec3 from) {
  WindowUI::SendNotification(NotifyConst::UI_Currency::GetCurrency, CurrencyGetStruct{type, count, from});
}

void CurrencyFlyCtrl::UseAction(CurrencyType type, Object& parent, Vec3 from, Vec3 to, int64_t count,
                                Finished callback) {
  constexpr int kWay = 100008;
  // A dropped flight does not call its callback. Nothing here resets using_: the next flight
  // relies on the Ref reading null once the sequence is gone.
  if (using_ || !IconOf(type)) return;
  const Curve& way = Tables().Curve_curve().GetCurve(kWay);
  Sequence& all = Sequence::Make(this);
  // Even a count of 0 sends one icon, and 500 sends ten; the number of icons says nothing exact
  // about the amount.
  for (int64_t i = 0; i < std::clamp<int64_t>(count, 1, 10); ++i) {
    Object& icon = MakeIcon(type, &parent, from);
    auto& fade = icon.GetOrAdd<CanvasGroup>();
    fade.alpha = 0;
    float seen = GameLogic::Random(0.f, 0.2f), drift = GameLogic::Random(0.5f, 0.8f),
          fly = GameLogic::Random(0.6f, 0.9f);
    all.Insert(seen, AlphaTo(fade, 1, 0.3f).Ease(Ease::Linear));
    // The drift ends 0.1 seconds before the icon sets off for its goal. Arrivals fall between 1.1
    // and 1.7 seconds.
    all.Insert(0, MoveTo(icon, from + Somewhere(70), drift - 0.1f).Ease(way));
    all.Insert(drift, MoveTo(icon, to, fly).Ease(way).OnDone([&icon] { Destroy(&icon); }));
  }
  // Added after the loop, so it runs once, behind the slowest icon.
  using_ = &all.Call(std::move(callback));
}
void CurrencyFlyCtrl::DeInit() {
  if (using_) using_->Kill();
}
