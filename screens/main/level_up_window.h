// The player has a new level: what it brings, and what it opens.
#pragma once

#include "engine/ui/image.h"
#include "save/purse.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/tap_to_close.h"
#include "ui/ui_line_ctrl.h"

// Hands one reached level to the level-up window, together with a callback. When several levels
// are gained at once, ShowLevels in purse.cpp passes the first of them here and puts the rest into
// the callback, so that the windows form a chain. The window holds both in a member of its own,
// beside the objects it shows.
struct LevelUpProxy {
  static constexpr const char* NAME = "LevelUpProxy";
  struct Transfer {
    LocalSave::NewLevel reached;
    // ShowLevels binds the remaining levels in here by value, and calls the same function itself
    // when Show returns false, so the chain goes on without this window.
    engine::Callback<void()> onclose;
  };
};

// A part of the game that the level opens.
class UnlockModuleOne : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<Label> Text_Name, Text_Info;

  void Init(const std::string& sprite, const std::string& name, const std::string& info);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Icon, Text_Name, Text_Info)); }
};

class LevelUpUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Text> Text_LevelUp, Text_Level, Text_UnlockModudle;
  engine::Ref<engine::Object> LevelUpItem, Badge, rewardparent, copyreward, unlockModuleOne;
  engine::Ref<UILineCtrl> mLineCtrl;
  engine::Ref<TapToCloseCtrl> mCloseCtrl;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Text_LevelUp, Text_Level, Text_UnlockModudle, LevelUpItem, Badge,
                                          rewardparent, copyreward, unlockModuleOne, mLineCtrl, mCloseCtrl));
  }

 private:
  void ShowRewards(engine::Sequence& sequence);
  void CheckUnlockModule();
  LevelUpProxy::Transfer mTransfer;
};
