/*
 * Shows the letters of LocalSave::Mail() and opens the one that is clicked. UpdateList tells the
 * scroll group how many rows there are, UpdateChildCallBack fills the row for an index, and a
 * click brings that index back to OnClickOpen. The letters are read from the box each time, so
 * UpdateList has to run after the box has changed; the MailUpdate notification and a change of
 * language both lead there.
 */
#include "screens/mail/mail_list.h"

#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/text.h"
#include "engine/sequence.h"
#include "engine/text/characters.h"
#include "save/mail.h"
#include "screens/mail/letter.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr Colour kInk = Colour::Hex(0x3a2b3f), kPaperInk = Colour::Hex(0x7a6258), kPale = Colour::Hex(0xe6dcec),
                 kFaint = Colour::Hex(0xb7a8c0);

// Its beginning on one line: a label that is cut in the middle would be read as a text.
std::string Beginning(const std::string& content) {
  constexpr int kLetters = 25;
  constexpr size_t kEnough = 400;  // bytes
  std::string text;
  ColourLabels colours;
  // Colour labels are stepped over and never copied, so the cut cannot fall inside one. The limit
  // of 400 bytes leaves ample room for 25 letters of up to four bytes and spares reading a long
  // letter to its end.
  for (size_t at = 0; at < content.size() && text.size() < kEnough;) {
    if (colours.Take(content, at)) continue;
    const char c = content[at++];
    text += c == '\n' || c == '\r' || c == '\t' ? ' ' : c;
  }
  return Vyx::Util::Utils::CutString(text, kLetters);
}

}  // namespace

void MailOneCtrl::Created() {
  m_RedCtrl->SetType(RedNodeType::eRedNew);
  Button_Open->onClick = {this, [this] { OnClickButton(mIndex_); }};
}

void MailOneCtrl::Init(int index, const GameProtocol::CMailInfo& mail) {
  mIndex_ = index;
  const bool fresh = mail.IsShowRed(), waits = mail.IsHaveReward() && !mail.IsGot;
  Text_Name->SetText(mail.m_strTitle);
  Text_Info->SetText(Beginning(mail.m_strContent));
  Text_Time->SetText(Vyx::Util::Utils::GetTimeGo(double(mail.m_i64PubTime)));
  Text_Name->SetColour(fresh ? kInk : kPale);
  Text_Info->SetColour(fresh ? kPaperInk : kFaint);
  Text_Time->SetColour(fresh ? kPaperInk : kFaint);
  Paper->SetActive(fresh);
  // A gift not yet taken goes before freshness: such a letter lies on the gift tile whether it is
  // fresh or not.
  Image_Tile->SetSprite(waits ? gifts : fresh ? plain : read);
  Image_Icon->SetSprite(mail.IsReaded ? open : shut);
  // With both diamonds and coins in it, only the diamond is shown.
  Image_Gift->SetSprite(mail.m_nDiamond ? diamond : coin);
  Image_Gift->GetObject().SetActive(waits);
  Image_Got->SetActive(mail.IsHaveReward() && mail.IsGot);
  m_RedCtrl->SetValue(fresh);
}

void MailUICtrl::OnInit() {
  mInfinity->updatecallback = {this, &MailUICtrl::UpdateChildCallBack};
  Button_Sleeper->onClick = {
      this, [this] {
        Image_Sleeper->SetSprite(awake);
        Sequence::Make(this).Unscaled().Wait(0.9f).Call([this] { Image_Sleeper->SetSprite(asleep); });
      }};
}

void MailUICtrl::OnOpen() {
  proud_ = LocalSave::Mail().GetRedCount() > 0;
  Owl->Play(proud_ ? "Comes" : "Sits");
}
void MailUICtrl::OnLanguageChange() { UpdateList(); }
void MailUICtrl::OnHandleNotification(const Notification& notification) {
  if (notification == NotifyConst::MailUI::MailUpdate) UpdateList();
}

void MailUICtrl::UpdateList() {
  const LocalSave::LocalMail& box = LocalSave::Mail();
  const int fresh = box.GetRedCount();
  mInfinity->Show(int(box.list.size()));
  Scene->SetActive(!box.list.empty());
  Text_Empty->SetActive(box.list.empty());
  fresh ? Text_New->Set("mail_new", fresh) : Text_New->Set("mail_old");
  Text_Owl->Set(fresh ? "mail_proud" : "mail_rests");
  const bool proud = fresh > 0;
  // An animation starts only when the count passes between none and some: from 3 to 2 the owl
  // stays as it is, from 1 to 0 it plays "Rests". OnOpen sets proud_ first, so its own animation
  // is not started twice.
  if (std::exchange(proud_, proud) != proud) Owl->Play(proud ? "Comes" : "Rests");
}

void MailUICtrl::UpdateChildCallBack(int index, MailOneCtrl& row) {
  const auto& list = LocalSave::Mail().list;
  // A negative index turns into a huge size_t, so this one test covers both ends.
  if (size_t(index) >= list.size()) return;
  row.Init(index, list[size_t(index)]);
  row.OnClickButton = {this, &MailUICtrl::OnClickOpen};
}

void MailUICtrl::OnClickOpen(int index) {
  const auto& list = LocalSave::Mail().list;
  if (size_t(index) < list.size()) WindowUI::Show<MailInfoProxy>(WindowID_MailInfo, {list[size_t(index)]});
}
