// The menu: five pages side by side over one landscape, and the bar that leads to them. Every run begins on the page in
// the middle and comes back to it.
#pragma once

#include <array>
#include <memory>

#include "core/single.h"
#include "engine/clip_player.h"
#include "screens/main/main_down.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/ui_base.h"

// What all pages do: the panel is made when the page is first entered, and its controller does the rest.
class MainUIPage : public UIBase {
 public:
  struct Row {
    const char* holder;
    const char* panel;
    const char* log;  // what analytics are told when it opens, or none
  };
  MainUIPage(const Row& row, engine::Object* parent, ScrollRectBase& pages);

  bool Exists() const;  // there is a panel for it
  void OnInit() override;
  void OnDeInit() override {}
  void OnOpen() override;
  void OnClose() override;
  void OnHandleNotification(const Notification& notification) override;
  void OnLanguageChange() override;
  std::any OnGetEvent(std::string_view name) override;

 private:
  const Row& row_;
  engine::Ref<ScrollRectBase> pages_;
  engine::Ref<MediatorCtrlBase> mCtrl;
};

class MainModuleCtrl : public core::Single<MainModuleCtrl, MediatorCtrlBase> {
 public:
  engine::Ref<ScrollRectBase> mScrollRect;
  engine::Ref<engine::GridLayout> grid;
  engine::Ref<MainDownCtrl> mDownCtrl;
  engine::Ref<engine::Object> mButtonFront;            // slides under the button of the page
  engine::Ref<engine::Object> Sky, Clouds, Far, Near;  // the landscape goes along, the nearer the further

  static bool CanGoto(int page);       // it is there, and not locked
  static void GotoMainPage(int page);  // from any window
  static void ShowPlace(int chapter);  // the landscape is that of the chapter
  void TouchPage(int nextpage);
  int CurrentPage() const { return currentPage; }

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& notification) override;
  std::any OnGetEvent(std::string_view eventName) override;
  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(mScrollRect, grid, mDownCtrl, mButtonFront, Clouds, Sky, Far, Near));
  }

 private:
  struct PageData {
    std::unique_ptr<MainUIPage> PageCtrl;
    engine::Ref<engine::ClipPlayer> animation;
    engine::Ref<engine::RectTransform> buttonrect;
    bool bInit = false, open = false;
    void In();
    void Out();
    void Play(const std::string& name);
  };
  void FitPages();
  void PressPage(int page);
  void OfferTours();
  void Scrolled(engine::Vec2 position);
  void update_page();
  void UpdateBadge(std::string_view changed);
  void GoldUpdate(int64_t gold, int64_t change);

  std::array<PageData, MainDownCtrl::kPages> mPageDatas;
  int currentPage = MainDownCtrl::kBattle;
  uint32_t staleBadges_ = 0;  // a bit for each that has changed
};
