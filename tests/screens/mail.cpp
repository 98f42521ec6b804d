// The mail box with whatever may lie in it.
#include "save/mail.h"
#include "core/game_time.h"
#include "engine/scene.h"
#include "media/language_manager.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/mail/letter.h"
#include "screens/mail/mail_list.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;
using GameProtocol::CMailInfo;

namespace {

// Fills the mail box with letters, opens its list or a single letter and checks texts, payment and
// the way from one letter to the next. Letter makes them so that a higher id is also newer, which
// is why row 0 shows the highest id. Show must come before Row, since Row looks into the open
// window.
struct MailBox : GameTest {
  MailBox() {
    play.Frames(30);
    // Starts at nothing, so that the gold at the end is exactly what the letters paid.
    LocalSave::UserInfo_SetGold(0);
  }
  static CMailInfo Letter(uint32_t id, uint16_t type, std::string content) {
    CMailInfo mail;
    mail.m_nMailID = id;
    mail.m_nMailType = type;
    mail.m_strTitle = "Letter " + std::to_string(id);
    mail.m_strContent = std::move(content);
    mail.m_i64PubTime = 1'600'000'000 + id;
    mail.m_nCoins = 7;
    return mail;
  }
  void Show() {
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Mail));
    play.Frames(40);
  }
  // Rows carry their entry number in their name. One far down the list has to be scrolled to
  // before it can be found.
  static const MailOneCtrl& Row(int entry) {
    return *Scene::Get()
                .FindComponent<MailUICtrl>()
                ->GetObject()
                .FindDeep("Item_(" + std::to_string(entry) + ")")
                ->Get<MailOneCtrl>();
  }
};

// The newest comes first; what has a type that nobody knows is only read.
TEST_F(MailBox, ShowsAnyLetterAndPaysOnlyForGifts) {
  // A tag without its end, half a tag, bytes that are no text, 200,000 letters and nothing at all.
  const std::string odd[] = {"<color=#ff0000>Red</color> and <color=#00ff00>green, and more than the line holds",
                             "<color=#ff00", std::string("\\x\n\t%s1 {0} \xff\xfe"), std::string(200'000, 'w'), ""};
  uint32_t id = 0;
  // Six types with five contents each give the ids 1 to 30.
  for (uint16_t type : {2, 1, 3, 4, 0, 65535}) {
    for (auto& content : odd) LocalSave::Mail().AddMail(Letter(++id, type, content));
  }
  Show();
  EXPECT_EQ(Row(0).Text_Name->GetText(), "Letter 30");
  LanguageManager::Get().ChangeLanguage("DE");
  EXPECT_EQ(Row(0).m_RedCtrl->GetObject().GetBelow<Text>()->GetText(), "Neu")
      << "badges speak the player's language, too";
  int taken = 0;
  for (uint32_t one = 1; one <= id; ++one) {
    WindowUI::Show<MailInfoProxy>(WindowID_MailInfo, {*LocalSave::Mail().Find(one)});
    play.Frames(60);
    ASSERT_TRUE(Open(WindowID_MailInfo)) << one;
    if (play.Tap("Button_Get")) {
      ++taken;
      // Pressed again at once: the total of 35 below only fits if this pays nothing.
      play.Tap("Button_Get");
      play.Frames(150);
    } else {
      EXPECT_TRUE(play.Tap("MailInfoUIPanel/offset/Panel/Button_Close")) << one;
      play.Frames(30);
    }
    // Stops here, as the next letter would otherwise open over one that is still there.
    ASSERT_FALSE(Open(WindowID_MailInfo)) << one;
  }
  EXPECT_EQ(taken, 5);
  EXPECT_EQ(LocalSave::GetGold(), 5 * 7);
  EXPECT_EQ(LocalSave::Mail().GetRedCount(), 0);
}

TEST_F(MailBox, HoldsTenThousand) {
  auto& box = LocalSave::Mail();
  for (uint32_t id = 1; id <= 10'000; ++id)
    box.list.push_back(Letter(id, 1, "<color=#ff0000>A long story</color>, cut in the middle"));
  box.MailReaded(1);
  Show();
  EXPECT_EQ(Row(0).Text_Name->GetText(), "Letter 10000");
  // Tags are taken out before the text is cut: 22 letters stay, then the dots.
  EXPECT_EQ(Row(0).Text_Info->GetText(), "A long story, cut in t...") << "no label is cut in two";
  Scene::Get().FindComponent<MailUICtrl>()->mInfinity->infinity->ScrollToItem(9'999);
  play.Frames(30);
  // The newest comes first, so entry 9,999 of 10,000 is id 1.
  EXPECT_EQ(Row(9'999).Text_Name->GetText(), "Letter 1");
}

TEST_F(MailBox, LettersThatOpenByThemselvesFollowEachOther) {
  for (uint32_t id : {1, 2, 3}) LocalSave::Mail().AddMail(Letter(id, CMailInfo::eForcePopType, "Read this."));
  // Asked only once; the second and third letter must come by themselves when the one before is
  // closed.
  EXPECT_TRUE(LocalSave::Mail().CheckMainPop());
  for (const char* title : {"Letter 3", "Letter 2", "Letter 1"}) {
    play.Frames(60);
    ASSERT_TRUE(Open(WindowID_MailInfo)) << title;
    EXPECT_EQ(Scene::Get().FindComponent<MailInfoUICtrl>()->Text_TitleTitle->GetText(), title);
    EXPECT_TRUE(play.Tap("MailInfoUIPanel/offset/Panel/Button_Close"));
  }
  play.Frames(60);
  EXPECT_FALSE(Open(WindowID_MailInfo));
}

}  // namespace
