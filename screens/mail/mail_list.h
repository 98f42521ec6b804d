// The mail box: its letters, those that want attention first. An owl brings new ones; with none at all it sleeps.
#pragma once

#include <vector>

#include "engine/state_machine.h"
#include "engine/ui/image.h"
#include "net/mail_info.h"
#include "ui/button_ctrl.h"
#include "ui/infinity_scroll_group.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/red_node.h"

// One row of the list. It knows its index but not its letter: Created ties the button to mIndex_,
// and Init fills the row and may be called again for another letter.
class MailOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Name, Text_Info, Text_Time;
  engine::Ref<engine::Image> Image_Tile, Image_Icon, Image_Gift;
  engine::Ref<engine::Object> Paper, Image_Got;
  engine::Ref<RedNodeCtrl> m_RedCtrl;
  engine::Ref<ButtonCtrl> Button_Open;
  std::shared_ptr<engine::Sprite> gifts, plain, read;  // what the envelope lies on
  std::shared_ptr<engine::Sprite> shut, open;          // the envelope
  std::shared_ptr<engine::Sprite> diamond, coin;
  // Gets the index from the last Init. The window looks the letter up at the click, so it sees the
  // box as it is then.
  engine::Callback<void(int index)> OnClickButton;

  // Sets every text, picture and visibility anew, so nothing of the letter shown before remains in
  // the row.
  void Init(int index, const GameProtocol::CMailInfo& mail);

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(Text_Name, Text_Info, Text_Time, Image_Tile, Image_Icon, Image_Gift, Paper, Image_Got, m_RedCtrl,
             Button_Open, gifts, plain, read, shut, open, diamond, coin));
  }

 private:
  int mIndex_ = 0;
};

class MailInfinity : public Vyx::UI::InfinityBase<MailOneCtrl> {};

class MailUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<MailInfinity> mInfinity;
  engine::Ref<engine::Object> Scene, Text_Empty;
  engine::Ref<engine::StateMachine> Owl;
  engine::Ref<Label> Text_New, Text_Owl;
  engine::Ref<engine::Image> Image_Sleeper;
  engine::Ref<ButtonCtrl> Button_Sleeper;
  std::shared_ptr<engine::Sprite> awake, asleep;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& notification) override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(mInfinity, Scene, Text_Empty, Owl, Text_New, Text_Owl, Image_Sleeper, Button_Sleeper, awake, asleep));
  }

 private:
  // Brings the rows, the empty scene, the texts and the owl into line with the box.
  void UpdateList();
  void UpdateChildCallBack(int index, MailOneCtrl& row);
  void OnClickOpen(int index);
  // Kept from one update to the next, so that UpdateList can tell a change from a repetition.
  bool proud_ = false;  // the owl has brought something
};
