// A letter: its sheet stands out of the envelope, and what lies in it on the envelope.
#pragma once

#include "core/ask.h"
#include "engine/ui/scroll_rect.h"
#include "net/mail_info.h"
#include "save/doors.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

struct MailInfoProxy {
  static constexpr const char* NAME = "MailInfoProxy";
  enum class EMailPopType { eNormal, eMain };  // opened from the list; by itself: then the next one of those follows
  struct Transfer {
    GameProtocol::CMailInfo data{};
    EMailPopType poptype = EMailPopType::eNormal;
  };
};

class MailInfoUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Text> Text_TitleTitle, Text_Time, Text_Content;
  engine::Ref<engine::ScrollRect> mScrollRect;
  engine::Ref<engine::Object> rewardparent, Diamonds, Coins, Seal;
  engine::Ref<ButtonCtrl> Button_Get;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(Text_TitleTitle, Text_Time, Text_Content, mScrollRect, rewardparent, Diamonds,
                                          Coins, Seal, Button_Get));
  }

 private:
  void OnClickGet();
  MailInfoProxy::Transfer mTranfer_;
};

// Letters that open by themselves.
class LetterOpener : core::Answers<LocalSave::MailWindow> {
  bool IsOpen() const override;
  void Open(const GameProtocol::CMailInfo& mail) override;
};
