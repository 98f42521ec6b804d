// The campaigns' windows. 97 leads to each of them; 98 shows the one that LocalSave::mActivity().type names, and has
// tabs for the others: gifts on a podium, or a list of chapter prizes or exchanges. What is taken shows in window 99,
// and is the player's before that.
#pragma once

#include <optional>
#include <vector>

#include "engine/sequence.h"
#include "engine/ui/image.h"
#include "save/activity.h"
#include "screens/equip/equip_cell.h"
#include "screens/hero/hero_figure.h"
#include "ui/button_ctrl.h"
#include "ui/infinity_scroll_group.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"
#include "ui/red_node.h"
#include "ui/tabs.h"

// What is paid or won. A touch shows what it is.
class ActivityDrawItem : public engine::Component {
 public:
  engine::Ref<EquipOneCtrl> Cell;
  engine::Ref<engine::Object> Taken;   // the stamp
  engine::Ref<engine::Object> Chosen;  // the frame of the next one

  enum class Side { Prize, Cost };
  void Init(const ActivityItemData& data, Side side = Side::Prize);
  void SetState(ActivityRewardDrawState state);  // taken ones are struck off, those out of reach are dark
  void SetChosen(bool next, bool waits);
  void SetShort(bool lacking);  // there is too little to pay with
  void Stamp();                 // it falls
  void Fields(engine::Fields& f) {
    f(FIELDS(Cell))("Taken", Taken, engine::Need::Optional)("Chosen", Chosen, engine::Need::Optional);
  }

 private:
  std::optional<engine::Colour> countColour_;
};

class ActivityMainUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> Panel;
  std::vector<engine::Ref<ButtonCtrl>> ways;  // in the order of ActivityType; each card shows a prize

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Panel, ways)); }
};

// Gifts, one after the other: of each day, and of the download.
class ActivityPanel : public engine::Component {
 public:
  engine::Ref<Label> text_content, text_tip, text_btn_draw;
  engine::Ref<ButtonCtrl> btn_draw_active;
  engine::Ref<engine::Object> power, Prize, Last, Bubble, copyItem, Foot;
  engine::Ref<engine::Image> Image_Prize;
  engine::Ref<engine::Text> Text_Count;
  engine::Ref<ProgressTextCtrl> mPower;
  engine::Ref<CharUIHeroCtrl> Hero;

  void Open(ActivityType type, engine::Callback<void()> close);
  float Height() const;  // that the panel needs
  void ShowState();
  void LookAgain();  // shows what has changed by itself
  void Fields(engine::Fields& f) {
    f(FIELDS(text_content, text_tip, text_btn_draw, btn_draw_active, power, Prize, Last, Bubble, copyItem, Foot,
             Image_Prize, Text_Count, mPower, Hero));
  }

 private:
  const std::vector<ActivityItemData>& Rewards() const;
  size_t Next() const;   // as many are taken
  size_t Waits() const;  // can be taken now
  bool EndsWithHero() const;
  void Draw();
  ActivityType type_{};
  size_t waits_ = 0;  // as it is shown
  engine::Callback<void()> close_;
};

class ActivityChapterBar : public engine::Component {
 public:
  engine::Ref<ActivityDrawItem> item;
  engine::Ref<Label> text_condition, text_exchange;
  engine::Ref<ButtonCtrl> exchangeBtn;
  engine::Ref<RedNodeCtrl> mRedCtrl_ChangeBar;
  engine::Ref<ProgressTextCtrl> mProgress;
  engine::Ref<engine::Object> Paper, Done;

  void Init(const ActivityItemData& prize);
  void Fields(engine::Fields& f) {
    f(FIELDS(item, text_condition, text_exchange, exchangeBtn, mRedCtrl_ChangeBar, mProgress, Paper, Done));
  }
};
class ActivityChapterInfinity : public Vyx::UI::InfinityBase<ActivityChapterBar> {};

class ActivityExchangeBar : public engine::Component {
 public:
  engine::Ref<ActivityDrawItem> item1, item2, item3;
  engine::Ref<Label> exchangeCount, text_exchange;
  engine::Ref<ButtonCtrl> exchangeBtn;
  engine::Ref<RedNodeCtrl> m_RedCtrl_ExchangeBar;
  engine::Ref<engine::Object> Paper;

  void Init(size_t index);
  void Trade(engine::Callback<void()> then);  // both costs fly into what they bring
  bool Trades() const { return bool(flies_); }
  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(item1, item2, item3, exchangeCount, text_exchange, exchangeBtn, m_RedCtrl_ExchangeBar, Paper));
  }

 private:
  void Rest();
  struct Place {
    engine::Vec2 at;
    engine::Vec3 scale;
  };
  Place home_[3];
  engine::Ref<engine::Sequence> flies_;
};
class ActivityExchangeInfinity : public Vyx::UI::InfinityBase<ActivityExchangeBar> {};

class ActivityUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<TabsCtrl> mTabs;  // in the order of ActivityType
  engine::Ref<Label> text_title, text_list;
  engine::Ref<engine::Object> Panel;
  engine::Ref<ActivityPanel> uiPanel;
  engine::Ref<ActivityChapterInfinity> uiChapterPanel;
  engine::Ref<ActivityExchangeInfinity> uiExchangePanel;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(mTabs, text_title, text_list, Panel, uiPanel, uiChapterPanel, uiExchangePanel));
  }

 private:
  void Show(int tab);
  void SlideIn(int way);
  void ShowBadges();
  void Wave();
  void FillChapter(int entry, ActivityChapterBar& bar);
  void FillExchange(int entry, ActivityExchangeBar& bar);
};
