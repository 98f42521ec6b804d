/*
 * Sends a typed code to the publisher's SDK and shows what it brought. The button and the field's
 * submit both end in Change, and the answer arrives in CdkChangeSucced, which empties the field
 * and chooses the windows or the tip to show.
 */
#include "screens/settings/gift_code.h"

#include "engine/parts.h"
#include "media/language_manager.h"
#include "screens/main/purse.h"
#include "ui/window_ui.h"

void ReportUICtrl::OnInit() {
  Button_Change->onClick = {this, &ReportUICtrl::Change};
  InputField_Change->onSubmit.Add({this, [this](const std::string&) { Change(); }});
}

void ReportUICtrl::OnOpen() {
  InputField_Change->SetText("");
  InputField_Change->Focus();
}

void ReportUICtrl::Change() {
  auto* publisher = SDKTool::PayAndAdUtils::Instance();
  // With no publisher nothing is sent, and the typed text stays in the field.
  if (!publisher) return;
  InputField_Change->Focus();  // the button has taken it
  // The window may be gone when the answer comes, so the callback holds a reference it can test
  // instead of a bare this.
  publisher->doSendCdk(engine::Trimmed(InputField_Change->GetText()),
                       [me = Self<ReportUICtrl>()](const SDKTool::GiftPrize& prize) {
                         if (me) me->CdkChangeSucced(prize);
                       });
}

// The prize is the player's already. A new level has its window below this one.
void ReportUICtrl::CdkChangeSucced(const SDKTool::GiftPrize& prize) {
  InputField_Change->SetText("");
  if (!prize.levels.empty()) CloseWindow();
  LocalSave::Got reached;
  reached.levels = prize.levels;
  ShowGot(reached);
  if (!prize.things.empty()) WindowUI::Show<GiftRewardProxy>(WindowID_GiftReward, {prize.things});
  // Levels alone stop here too; only an answer with neither things nor levels gets the tip.
  if (!prize.things.empty() || !prize.levels.empty()) return;
  TipsUIManager::Get().Show(LanguageManager::Get().GetLanguageByTID("setting_code_empty"));
}
