// The game's windows, by their numbers.
//
//   WindowUI::ShowWindow(WindowID_Language);
//   WindowUI::ShowPopWindowUI(title, content, [] { … });
//
// Each has a row in window_table.cpp and a panel in content/templates/, on which its controller sits. Without a window
// manager (in tests of the rules) nothing opens.
#pragma once

#include <span>
#include <vector>

#include "core/screen_doors.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/power_update.h"
#include "ui/tips_ui_manager.h"
#include "ui/window_mediator.h"
#include "ui/window_proxies.h"

// What stays of a window when it closes.
struct WindowPanel {
  engine::Ref<engine::Object> panel, frame;
  engine::Ref<MediatorCtrlBase> ctrl;
  engine::Ref<engine::Sequence> closing;
  double lasttime = 0;  // it was opened
};

class WindowUI : public engine::Service<WindowUI> {
 public:
  // With all windows that are open now, in the order of opening.
  engine::CallbackList<void(int id, std::span<const int> open)> OnInGameWindowOpen, OnInGameWindowClose;

  static bool CanShow(WindowID id);  // it is there; a button whose window is not hides
  // False when nothing was opened: there is no such window, or it belongs to the menu and a battle runs, or the other
  // way round. One that is open stays as it is.
  static bool ShowWindow(WindowID id);
  static void CloseWindow(WindowID id);
  static bool IsWindowOpened(WindowID id);

  static void SendNotification(std::string_view name, std::any body = {});  // to every window that lists it

  static void GameBegin();  // a battle is shown: closes what belongs to the menu
  static void GameOver();   // the menu is shown
  static bool Gaming() { return Exists() && Get().gaming_; }
  static void CloseAllWindows();
  static bool GetOnlyMain();  // of the menu's windows; that of a tour does not count

  // The bar of currencies. Each window that shows one closes it: then the bar of the window below is back. Above a
  // window of a higher layer it is only looked at.
  static void ShowCurrency(WindowID id, WindowID above = WindowID_Invaild);
  static void CloseCurrency();

  // These count: every true needs its false.
  static void ShowMask(bool show);  // touches reach nobody
  static void ShowNetDoing(bool show, NetDoingType type = NetDoingType::netdoing_http);

  // --- windows with what they are opened with ---
  template <class P>
  static bool Show(WindowID id, typename P::Transfer data, engine::Callback<void()> onClose = {}) {
    if (!Exists()) return false;
    Facade::Instance().RegisterProxy<P>(std::move(data), std::move(onClose));
    return ShowWindow(id);
  }
  using Call = engine::Callback<void()>;
  using Drops = std::vector<TableTool::DropData>;
  static void ShowRewardSimple(Drops list);
  static void ShowRewardUI(Drops list);
  static void ShowGoldBuy(int64_t needgold, engine::Callback<void(int)> callback);
  static void ShowShopSingle(ShopSingleProxy::SingleType type, Call onclose);
  static void ShowServerAssert(int64_t time);
  // While a curtain is up nothing comes of it: the second of two quick taps.
  static void ShowLoading(Call loading, Call end1, Call end2, BattleLoadProxy::LoadingType type);
  static void ShowPopWindowUI(std::string title, std::string content, Call callback);
  static void ShowPopWindowOneUI(std::string title, std::string content, std::string sure, bool closebuttonshow,
                                 Call callback);
  static void ShowAdInsideUI(AdInsideProxy::EnterSource source, Call callback);

  static void ReOpenMain();  // behind the curtain: another account's menu
  static void TryLogin();    // the phone has signed in with another account: whose game is to go on?

  // --- for start-up and the windows themselves ---
  void Init(const WindowMediators& own);  // of those that do their work in a mediator; begins to forget old panels
  std::map<std::string, WindowPanel, std::less<>> panels;  // by the mediator's name
  static std::string PanelPath(const UIResourceDefine::WindowData& row);

 private:
  struct Told : core::Answers<core::Screens> {
    void SendNotification(std::string_view name) override { WindowUI::SendNotification(name); }
    void ShowMask(bool show) override { WindowUI::ShowMask(show); }
    void ReOpenMain() override { WindowUI::ReOpenMain(); }
    void ShowPowerUpdate(int before, int after) override { PowerUpdateCtrl::Show(before, after); }
  };
  using List = std::vector<int>;
  void Open(const UIResourceDefine::WindowData& row);
  void Remove(const UIResourceDefine::WindowData& row);
  void CloseList(const List& list);
  void Sweep();
  void Uncovered(const UIResourceDefine::WindowData& row);  // it has opened, closed or come before another

  Pivotra::Cores cores_;
  TipsUIManager tips_;
  Told told_;
  WindowMediators own_;
  List mInGameList, mOutGameList, mAllList;
  struct Bar {
    WindowID id, above;
  };
  static void ShowBar(const Bar& bar);
  std::vector<Bar> mCurrencies;  // the last one is shown
  int mMaskCount = 0, mNetDoingCount = 0;
  bool gaming_ = false;
};
