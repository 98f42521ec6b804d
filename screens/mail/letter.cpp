/*
 * Shows one letter and hands out its gifts. OnOpen copies the letter from the window's arguments
 * and marks it as read; OnClickGet takes the gifts through the save and closes. LetterOpener opens
 * letters that come up by themselves, and closing one of those asks the save for the next check.
 */
#include "screens/mail/letter.h"

#include "core/game_time.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/sound_manager.h"
#include "save/mail.h"
#include "screens/main/purse.h"
#include "ui/window_ui.h"

using namespace engine;

void MailInfoUICtrl::OnInit() { Button_Get->onClick = {this, &MailInfoUICtrl::OnClickGet}; }

void MailInfoUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);  // its gifts fly there
  // Cleared first, so that closing without arguments does not find the former letter in OnClose.
  mTranfer_ = {};
  const auto* given = Arguments<MailInfoProxy>();
  if (!given) return CloseWindow();
  mTranfer_ = *given;
  const GameProtocol::CMailInfo& mail = mTranfer_.data;
  Text_TitleTitle->SetText(mail.m_strTitle);
  Text_Content->SetText(mail.m_strContent);
  RectTransform& content = *mScrollRect->content;
  content.SetSize({content.Width(), Text_Content->PreferredHeight()});
  content.SetAnchoredPosition({content.AnchoredPosition().x, 0});

  const auto* kept = LocalSave::Mail().Find(mail.m_nMailID);
  // The save decides, not the letter passed in: one that it no longer holds, or whose gifts were
  // taken, shows the seal instead.
  const bool gifts = kept && kept->IsHaveReward() && !kept->IsGot;
  rewardparent->SetActive(gifts);
  Button_Get->GetObject().SetActive(gifts);
  Seal->SetActive(!gifts);
  for (auto [place, count] : {std::pair(Diamonds.get(), mail.m_nDiamond), {Coins.get(), mail.m_nCoins}}) {
    place->SetActive(count > 0);
    place->GetBelow<Text>()->SetText(ToText(count));
  }
  LocalSave::Mail().MailReaded(mail.m_nMailID);
}
void MailInfoUICtrl::OnLanguageChange() {
  Text_Time->SetText(Vyx::Util::Utils::GetTimeGo(double(mTranfer_.data.m_i64PubTime)));
}

void MailInfoUICtrl::OnClose() {
  WindowUI::CloseCurrency();
  if (mTranfer_.poptype != MailInfoProxy::EMailPopType::eMain) return;
  // Made without an owner, so that it does not depend on the window that is closing.
  Sequence::Make().Call([] { LocalSave::Mail().CheckMainPop(); }).Unscaled();  // once this one has closed
}

void MailInfoUICtrl::OnClickGet() {
  constexpr int kTaken = 1000011;
  const LocalSave::Got got = LocalSave::Mail().Take(mTranfer_.data.m_nMailID);
  // When nothing was given there is no sound and nothing to show, but the window still closes.
  if (!got.list.empty()) {
    SoundManager::Get().PlayUI(kTaken);
    ShowGot(got, rewardparent->Position());
  }
  CloseWindow();
}

bool LetterOpener::IsOpen() const { return WindowUI::IsWindowOpened(WindowID_MailInfo); }
void LetterOpener::Open(const GameProtocol::CMailInfo& mail) {
  WindowUI::Show<MailInfoProxy>(WindowID_MailInfo, {mail, MailInfoProxy::EMailPopType::eMain});
}
