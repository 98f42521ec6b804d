/*
 * Checks a text element that breaks its own lines and puts right-to-left letters in the order in
 * which they are drawn. Each test sets the language first, as it decides how much of this is done,
 * then makes an element of a given width and reads back the text. The work is done at once or a
 * little later, and meanwhile the text must not be seen.
 */
#include "media/rtl_text.h"

#include "engine/device.h"
#include "engine/scene.h"
#include "engine/ui/canvas.h"
#include "media/language_manager.h"
#include "tests/harness/interface.h"

namespace {

class RtlTextTest : public InterfaceTest {
 protected:
  RtlText& Make(float width) {
    auto& text = engine::Object::Make("text", &root).Add<RtlText>();
    text.GetRect().SetSize({width, 200});
    return text;
  }
  void Speak(int language) {
    engine::Device::Get().language = language;
    languages.emplace();
  }
  std::optional<LanguageManager> languages;
};

TEST_F(RtlTextTest, LinesAreBrokenWhereTheyWrapAndPutInOrder) {
  Speak(10);
  RtlText& text = Make(70);  // five letters without fonts
  // Without this the lines would be broken only some frames later, and the checks below would
  // still read the plain text.
  text.setTextDeferred = false;
  text.SetText("four five");
  EXPECT_EQ(text.GetText(), "four \nfive");
  EXPECT_EQ(text.SourceText(), "four five");
  EXPECT_EQ(text.VisibleLines(), 2);
  text.SetText("<color=#FF0000>four five</color> six");
  // A colour that runs over a break is closed at the end of the line and opened again on the next,
  // so each line is complete in itself.
  EXPECT_EQ(text.GetText(), "<color=#FF0000>four </color>\n<color=#FF0000>five</color> \nsix");
  text.SetText("ابج دهو");
  // Each line is turned round by itself, and the blank at its end comes to the front. The lines
  // keep their order; breaking after turning would put the last word on top.
  EXPECT_EQ(text.GetText(), " ﺞﺑﺍ\nﻮﻫﺩ");
  text.SetText("");
  EXPECT_EQ(text.GetText(), "");

  Speak(1);
  text.SetText("ابج دهو");
  EXPECT_EQ(text.GetText(), "ابج دهو") << "the table's texts are ready already";
  // This call still shapes and turns Arabic letters where SetText leaves them alone, and it passes
  // other letters through without breaking the line.
  text.SetTextByTextChar("four five");
  EXPECT_EQ(text.GetText(), "four five");
  text.SetTextByTextChar("دهو");
  EXPECT_EQ(text.GetText(), "ﻮﻫﺩ");
}

TEST_F(RtlTextTest, DeferredLinesCannotBeSeenBeforeTheyStand) {
  Speak(10);
  RtlText& text = Make(70);
  text.SetText("four five");
  // Until the lines stand, the unbroken text can be read but is drawn with alpha 0.
  EXPECT_EQ(text.GetText(), "four five");
  EXPECT_EQ(text.DrawnAlpha(), 0);
  Frames(2);
  EXPECT_EQ(text.GetText(), "four \nfive");
  EXPECT_EQ(text.DrawnAlpha(), 1);

  text.SetText("once more");
  // The later text must win: the work still waiting for the first one may neither overwrite it nor
  // leave it unseen.
  text.SetBaseText("other");
  Frames(2);
  EXPECT_EQ(text.GetText(), "other");
  EXPECT_EQ(text.DrawnAlpha(), 1);

  // A text that was switched off in that frame used to stay unseen for good.
  text.SetText("four five");
  text.GetObject().SetActive(false);
  text.GetObject().SetActive(true);
  // No frame runs between switching and checking, so the waiting work is finished by the switching
  // itself.
  EXPECT_EQ(text.DrawnAlpha(), 1);
  EXPECT_EQ(text.GetText(), "four \nfive");
}

}  // namespace
