/*
 * Opens and closes windows by number. ShowWindow checks the table's row and whether a battle runs;
 * Open then lists the window and registers its mediator, and Remove takes both back. Show leaves
 * the window's data in a proxy before it asks for the window. Lists, counters and the stack of
 * currency bars belong to the one service behind Get. A closed window's panel stays in panels
 * until Sweep, which Init starts, destroys it.
 */
#include "ui/window_ui.h"

#include "core/debugger.h"
#include "core/game_node.h"
#include "core/lists.h"
#include "engine/clock.h"
#include "engine/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "media/resource_manager.h"
#include "net/login.h"
#include "save/login.h"
#include "save/user_info.h"

using namespace engine;
using UIResourceDefine::WindowData;

namespace {

// A panel can go at the first sweep that finds it over 180 s old: with sweeps counted from its
// opening, the fifth at 172.5 s leaves it and the sixth at 207 s may take it.
constexpr float kSweepEvery = 34.5f, WindowCheckTime = 180;  // seconds

// Null without a window manager and for a number with no row; 0 is passed over without a log
// entry.
const WindowData* RowOf(WindowID id) {
  const WindowData* row = WindowUI::Exists() ? UIResourceDefine::Find(id) : nullptr;
  if (!row && id && WindowUI::Exists()) Debugger::LogError("no window has the number " + std::to_string(id));
  return row;
}

}  // namespace

void WindowUI::Init(const WindowMediators& own) {
  own_.Join(own);
  Sequence::Make().Wait(kSweepEvery).Call([this] { Sweep(); }).Loop().Unscaled();
}

// --- opening and closing ---

std::string WindowUI::PanelPath(const WindowData& row) {
  // A row may have no panel, and std::string must not be built from a null pointer.
  return std::string("UIPanel/") + (row.panel ? row.panel : "");
}

bool WindowUI::CanShow(WindowID id) {
  const WindowData* row = RowOf(id);
  return row && row->panel && ResourceManager::Load<Template>(PanelPath(*row));
}

bool WindowUI::ShowWindow(WindowID id) {
  if (!CanShow(id)) return false;
  const WindowData& row = *RowOf(id);
  // The mode changes before the test below, which goes by it and would else refuse a window of the
  // new mode. CanShow came earlier, so a missing panel leaves the mode alone.
  if (id == WindowID_Battle) GameBegin();
  if (id == WindowID_Main) GameOver();
  if ((row.State == UIResourceDefine::InMenu && Gaming()) || (row.State == UIResourceDefine::InBattle && !Gaming())) {
    return false;
  }
  return Get().Open(row), true;
}

void WindowUI::Open(const WindowData& row) {
  auto enter = [&](List& list) {
    bool isNew = std::find(list.begin(), list.end(), row.id) == list.end();
    if (isNew) list.push_back(row.id);
    return isNew;
  };
  if (row.State == UIResourceDefine::InMenu) enter(mOutGameList);
  if (row.State == UIResourceDefine::InBattle) enter(mInGameList);
  // Listeners get a copy, since one that opens or closes a window changes mAllList while the span
  // is still read. The mediator is registered only afterwards.
  if (row.State != UIResourceDefine::Untracked && enter(mAllList)) OnInGameWindowOpen(row.id, List(mAllList));
  // Asked for again, it stays as it is, but nothing may hide it: two fingers can open others meanwhile.
  Pivotra::Patterns::Mediator* known = Facade::Instance().RetrieveMediator(row.ClassName);
  if (known && (row.isPop == UIResourceDefine::kPopUp || row.State == UIResourceDefine::Untracked)) {
    const WindowPanel& shown = panels[known->MediatorName];
    bool raised = false;
    for (Object* part : {shown.panel.get(), shown.frame.get()}) {
      // A part that is already last among its siblings stays put, so asking again for the topmost
      // window does not call Uncovered.
      if (!part || part->Parent()->Children().back().get() == part) continue;
      part->SetLast();
      raised = true;
    }
    if (raised) Uncovered(row);
  }
  if (!known) Uncovered(row);
  Own<WindowMediator> own = own_.Make(row.ClassName, row);
  Facade::Instance().RegisterMediator(own ? std::move(own) : Own<WindowMediator>(MakeOwn<MediatorBase>(row)));
}

// Also when a motion has closed it, some time after the tap. In a run fingers go on, and nobody taps at what only keeps
// touches away for a while.
void WindowUI::Uncovered(const WindowData& row) {
  bool keepsAway = row.id == WindowID_Mask || row.id == WindowID_NetDoing || row.id == WindowID_BattleLoad;
  if (!keepsAway && row.State != UIResourceDefine::Untracked && !gaming_ && EventSystem::Exists())
    EventSystem::Get().Uncovered();
}

// Off the lists first: whoever hears that it closes may open it again.
void WindowUI::Remove(const WindowData& row) {
  core::EraseFirst(mOutGameList, row.id);
  core::EraseFirst(mInGameList, row.id);
  // Decides on the report below: closing a window that is not open tells nobody, nor does closing
  // an Untracked one, which Open keeps out of mAllList.
  bool listed = core::EraseFirst(mAllList, row.id);
  if (Facade::Instance().RemoveMediator(row.ClassName)) Uncovered(row);
  if (listed) OnInGameWindowClose(row.id, List(mAllList));
}

void WindowUI::CloseWindow(WindowID id) {
  if (const WindowData* row = RowOf(id)) Get().Remove(*row);
}

bool WindowUI::IsWindowOpened(WindowID id) {
  const WindowData* row = RowOf(id);
  return row && Facade::Instance().HasMediator(row->ClassName);
}

void WindowUI::CloseList(const List& list) {
  // Goes over a copy because Remove erases from the very list that is passed in.
  for (int id : List(list)) Remove(*RowOf(WindowID(id)));
}
void WindowUI::GameBegin() {
  if (!Exists()) return;
  Get().gaming_ = true;
  // The stack is emptied first: a CloseCurrency that comes while these close finds no bar below to
  // bring back.
  for (const Bar& bar : std::exchange(Get().mCurrencies, {})) CloseWindow(bar.id);
  Get().CloseList(Get().mOutGameList);
}
void WindowUI::GameOver() {
  if (!Exists()) return;
  Get().gaming_ = false;
  Get().CloseList(Get().mInGameList);
}
void WindowUI::CloseAllWindows() {
  if (!Exists()) return;
  Get().CloseList(Get().mOutGameList);
  Get().CloseList(Get().mInGameList);
}
bool WindowUI::GetOnlyMain() {
  if (!Exists()) return false;
  List open = Get().mOutGameList;
  core::EraseFirst(open, WindowID_Guide);
  return open == List{WindowID_Main};
}

void WindowUI::SendNotification(std::string_view name, std::any body) {
  if (Exists()) Facade::Instance().SendNotification(name, std::move(body));
}

// At most one panel a time, so that no frame is late for it.
void WindowUI::Sweep() {
  for (auto& [name, kept] : panels) {
    // Age counts from the opening, not the closing: a window opened at 0 s and closed at 200 s may
    // lose its panel at the very next sweep.
    if (Facade::Instance().HasMediator(name) || Clock::Get().RealTime() - kept.lasttime <= WindowCheckTime) continue;
    Destroy(kept.frame ? kept.frame.get() : kept.panel.get());
    panels.erase(name);
    return;
  }
}

// --- the currency bar ---

void WindowUI::ShowBar(const Bar& bar) {
  if (!ShowWindow(bar.id)) return;
  Object* panel = Get().panels[RowOf(WindowID_Currency)->ClassName].panel.get();  // the bars are one
  panel->SetParent(UIResourceDefine::GetLayer(RowOf(bar.above ? bar.above : bar.id)->LayerType));
  panel->SetLast();
  panel->GetOrAdd<CanvasGroup>().touches = !bar.above;
}
void WindowUI::ShowCurrency(WindowID id, WindowID above) {
  if (!Exists()) return;
  auto& bars = Get().mCurrencies;
  if (!bars.empty() && bars.back().id != id) CloseWindow(bars.back().id);
  bars.push_back({id, above});
  ShowBar(bars.back());
}
void WindowUI::CloseCurrency() {
  if (!Exists() || Get().mCurrencies.empty()) return;
  auto& bars = Get().mCurrencies;
  WindowID shown = bars.back().id;
  // With bar A below bar B, B closes and A is shown again. If the same bar was pushed twice, it
  // closes and opens anew on the layer of the earlier entry.
  bars.pop_back();
  CloseWindow(shown);
  if (!bars.empty()) ShowBar(bars.back());
}

// --- windows that are counted ---

namespace {
void Count(int& count, bool show, WindowID id) {
  count += show ? 1 : -1;
  // The calls true, true, false, false give 1, 2, 1, 0: the window opens at the first and closes
  // at the last. Testing show as well keeps the way down through 1 from opening it again. A false
  // must follow its true, or the count starts below 0.
  if (count == 1 && show) WindowUI::ShowWindow(id);
  if (count == 0 && !show) WindowUI::CloseWindow(id);
}
}  // namespace

void WindowUI::ShowMask(bool show) {
  if (Exists()) Count(Get().mMaskCount, show, WindowID_Mask);
}
void WindowUI::ShowNetDoing(bool show, NetDoingType type) {
  if (!Exists()) return;
  // Only the call that opens the window sets the type; those that come while it is up just count.
  // The proxy is registered before the window opens.
  if (show && Get().mNetDoingCount == 0) Facade::Instance().RegisterProxy<NetDoingProxy>({type});
  Count(Get().mNetDoingCount, show, WindowID_NetDoing);
}

// --- windows with what they are opened with ---

void WindowUI::ShowRewardSimple(Drops list) {
  if (!list.empty()) Show<RewardSimpleProxy>(WindowID_RewardSimple, {std::move(list)});
}
void WindowUI::ShowRewardUI(Drops list) { Show<RewardShowProxy>(WindowID_RewardShow, {std::move(list)}); }
void WindowUI::ShowGoldBuy(int64_t needgold, Callback<void(int)> callback) {
  Show<GoldBuyModuleProxy>(WindowID_GoldBuy, {needgold, std::move(callback)});
}
void WindowUI::ShowShopSingle(ShopSingleProxy::SingleType type, Call onclose) {
  Show<ShopSingleProxy>(WindowID_ShopGold, {type}, std::move(onclose));
}
void WindowUI::ShowServerAssert(int64_t time) { Show<ServerAssertProxy>(WindowID_ServerAssert, {time}); }
void WindowUI::ShowLoading(Call loading, Call end1, Call end2, BattleLoadProxy::LoadingType type) {
  if (IsWindowOpened(WindowID_BattleLoad)) return;
  if (CanShow(WindowID_BattleLoad)) {
    Show<BattleLoadProxy>(WindowID_BattleLoad, {std::move(loading), std::move(end1), std::move(end2), type});
  } else {
    // With no curtain to show, or no window manager, the three run here at once and in this order,
    // so the caller's work still gets done.
    loading(), end1(), end2();
  }
}
void WindowUI::ShowPopWindowUI(std::string title, std::string content, Call callback) {
  Show<PopWindowProxy>(WindowID_PopWindow, {std::move(title), std::move(content), std::move(callback)});
}
void WindowUI::ShowPopWindowOneUI(std::string title, std::string content, std::string sure, bool closebuttonshow,
                                  Call callback) {
  Show<PopWindowOneProxy>(WindowID_PopWindowOne, {std::move(title), std::move(content), std::move(sure),
                                                  closebuttonshow, std::move(callback)});
}
void WindowUI::ShowAdInsideUI(AdInsideProxy::EnterSource source, Call callback) {
  Show<AdInsideProxy>(WindowID_AdInside, {source, std::move(callback)});
}

// --- another account ---

// Its answer may come at any time, and a curtain that is asked for while another one is up never falls.
void WindowUI::ReOpenMain() {
  constexpr float kAgain = 0.1f;
  if (!Exists()) return;
  if (IsWindowOpened(WindowID_BattleLoad)) {
    return void(Sequence::Make().Unscaled().Wait(kAgain).Call(&WindowUI::ReOpenMain));
  }
  auto anew = [] {
    WindowUI& all = Get();
    for (const WindowData& row : UIResourceDefine::All()) {
      // Mask and NetDoing stay because their counters still stand, and removing them would leave a
      // count without its window. BattleLoad is the curtain behind which this runs.
      if (row.id != WindowID_Mask && row.id != WindowID_NetDoing && row.id != WindowID_BattleLoad) all.Remove(row);
    }
    for (List* list : {&all.mOutGameList, &all.mInGameList, &all.mAllList}) list->clear();
    ShowWindow(WindowID_Main);
  };
  ShowLoading(anew, {}, {}, BattleLoadProxy::LoadingType::eMiss);
}

void WindowUI::TryLogin() {
  LocalSave::TryLogin([](bool same, const GameProtocol::CRespUserLoginPacket* reply) {
    uint64_t mine = LocalSave::GetServerUserID();
    if (same || !mine || !reply || reply->m_nUserRawId == mine) return;
    // The packet is copied, since the player's choice comes after this callback has returned.
    auto theirs = [reply = *reply] {
      LocalSave::RefreshUserIDFromTemp();
      LocalSave::DoLoginCallBack(&reply, [] { ReOpenMain(); });
    };
    Show<ChangeAccountProxy>(WindowID_ChangeAccount, {theirs, [] { LocalSave::SetUserTemp("", ""); }});
  });
}
