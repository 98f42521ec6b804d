/*
 * Lays out texts with the packed fonts and checks sizes, line breaks, the order of letters,
 * outlines and the atlas. LayOut() fills the one layout of the fixture anew at each call. Its
 * glyphs remember where their letter begins in the text, and Seen() uses this to write them down
 * as they stand from left to right. So one string shows both where lines break and how
 * right-to-left script is turned round.
 */
#include "engine/text/text_layout.h"

#include <gmock/gmock.h>

#include "engine/resources.h"
#include "engine/text/right_to_left.h"

namespace engine {
namespace {

class TextLayoutTest : public ::testing::Test {
 protected:
  // The characters as they stand from left to right, line by line.
  std::string Seen(std::string_view text) {
    std::string seen;
    for (size_t i = 0; i < layout.glyphs.size(); ++i) {
      const Glyph& glyph = layout.glyphs[i];
      // A glyph whose top lies more than 1 below the bottom of the one before begins a new line; y
      // grows upwards. Spaces have no glyph, so they are missing from the result.
      if (i && glyph.box.Top() < layout.glyphs[i - 1].box.y - 1) seen += "|";
      // Further bytes of a UTF-8 letter have 10 as their upper two bits. A Chinese sign takes
      // three bytes, so the loop moves on twice.
      size_t end = glyph.textStart + 1;
      while (end < text.size() && (text[end] & 0xc0) == 0x80) ++end;
      seen += text.substr(glyph.textStart, end - glyph.textStart);
    }
    return seen;
  }

  Fonts fonts{PACKED_CONTENT "/fonts"};
  TextLayout layout;
};

TEST_F(TextLayoutTest, SizesAndOrderOfTexts) {
  struct Case {
    const char* text;
    float width;  // to wrap at; 0: one line
    Vec2 size;
    const char* seen;
  };
  // The height is 35 for each line, so the closing line break of the fifth kind of text, "two" and
  // "lines", counts as a third, empty line: 105. A colour tag that is understood leaves no
  // letters, while the lone one with the word red is shown as typed.
  const Case cases[] = {
      {"Battle", 0, {82.2f, 35}, "Battle"},
      {"Hero Hero", 100, {65.1f, 70}, "Hero|Hero"},
      {"one, two", 0, {116.9f, 35}, "one,two"},
      {"<color=#FFD35C>gold</COLOR> x2", 0, {95.6f, 35}, "goldx2"},
      {"a < b <color=red>", 0, {233.3f, 35}, "a<b<color=red>"},
      {"to go on with it", 180, {112.4f, 70}, "togoon|withit"},  // no word is left alone
      {"two\nlines\n", 0, {60.6f, 105}, "two|lines"},
      {"Zeitungsausschnitt", 150, {133.8f, 70}, "Zeitungsa|usschnitt"},
      {"开始冒险！攻击力提高。", 150, {140, 105}, "开始冒险！|攻击力提|高。"},  // no line begins with a full stop
      {"攻击 +25%", 0, {134.1f, 35}, "攻击+25%"},
      {"「冒険」を始めよう", 140, {140, 70}, "「冒険」を|始めよう"},
      {"모험을 시작하세요", 145, {140, 70}, "모험을|시작하세요"},  // words stay whole
      {"Щит и меч", 0, {141.7f, 35}, "Щитимеч"},
      {"قوة", 0, {42, 35}, "ةوق"},
      {"قوة 25%", 0, {103.9f, 35}, "%25ةوق"},  // after Arabic letters the sign stands on the left
      {"قوة (12) قوة", 0, {144.9f, 35}, "ةوق)12(ةوق"},
      {"Level قوة 3", 0, {143.5f, 35}, "Level3ةوق"},
      {"قوة قوس درع", 90, {67.2f, 105}, "ةوق|سوق|عرد"},
      {"لا", 0, {17.7f, 35}, "ل"},    // one sign for both
      {"مُر", 0, {28.9f, 35}, "رمم"},  // the small vowel lies over its letter
      {"\xff?", 0, {42.8f, 35}, "\xff?"},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.text);
    TextStyle style;
    fonts.LayOut(one.text, style, {one.width, 0}, layout);
    EXPECT_NEAR(layout.size.x, one.size.x, 0.06f);
    EXPECT_EQ(layout.size.y, one.size.y);
    EXPECT_EQ(Seen(one.text), one.seen);
    // Both ways must give exactly the same size, or a box made to measure would wrap its text
    // differently.
    EXPECT_EQ(fonts.Measure(one.text, style, one.width), layout.size) << "measured and laid out alike";
  }
}

TEST_F(TextLayoutTest, LongNumbersHaveAirBetweenTheirThousands) {
  auto width = [&](const char* text) { return fonts.Measure(text, {}).x; };
  const float digit = width("0"), air = 0.22f * TextStyle{}.size;
  // Groups of three are counted from the right, and gaps begin with five digits: four have none,
  // 00 000 has one, 0 000 000 has two.
  for (auto [text, digits, gaps] : {std::tuple{"0000", 4, 0}, {"00000", 5, 1}, {"0000000", 7, 2}, {"000000", 6, 1}}) {
    EXPECT_NEAR(width(text), digit * float(digits) + air * float(gaps), 0.5f) << text;
  }
  EXPECT_NEAR(width("0.00000"), width("0.0") + 4 * digit, 0.5f) << "what follows a point has no thousands";
}

// Texts come as they were typed, with joined letters, or in display order: they must look alike.
TEST_F(TextLayoutTest, ArabicLooksTheSameInEveryForm) {
  for (const char* text : {"قوة (12) +25% درع", "لا إله <color=#ffd35c>درع</color> قوس Level 3", "Hero [لا] x"}) {
    TextStyle style;
    // Lists the whole part of each box and the colour, but not the place in the text, which
    // differs between the forms.
    auto places = [&](std::string_view form) {
      std::string list;
      fonts.LayOut(form, style, {}, layout);
      for (const Glyph& glyph : layout.glyphs) {
        for (float number : {glyph.box.x, glyph.box.y, glyph.box.width, glyph.box.height}) {
          list += std::to_string(int(number)) + " ";
        }
        list += std::to_string(glyph.colour) + "\n";
      }
      return list;
    };
    std::string typed = places(text);
    EXPECT_EQ(places(JoinLetters(text)), typed) << text;
    // Tells the layout that the letters already stand as they are to be seen, so it must not turn
    // them round again.
    style.displayOrder = true;
    EXPECT_EQ(places(ToDisplayOrder(text)), typed) << text;
  }
  EXPECT_EQ(JoinLetters("مُر"), JoinLetters("مر")) << "small signs are dropped";
  // Unlike JoinLetters(), the display order keeps the small vowel.
  EXPECT_NE(ToDisplayOrder("مُر"), ToDisplayOrder("مر"));
}

TEST_F(TextLayoutTest, BestFitTakesTheLargestSizeAtWhichNoWordIsBroken) {
  TextStyle style;
  style.size = 52;
  style.bestFitMin = 20;
  fonts.LayOut("Strengthened Shield", style, {200, 80}, layout);
  EXPECT_LE(layout.size.x, 200.2f);
  EXPECT_LE(layout.size.y, 80.1f);
  // The second line begins at 13, behind the 12 letters of the first word and the space.
  EXPECT_THAT(layout.lineStarts, testing::ElementsAre(0, 13));
  float fitting = layout.fontSize;
  // Without a minimum the size is taken as given, so one more than the fitting size shows that
  // nothing larger would have done.
  style.bestFitMin = 0;
  style.size = fitting + 1;
  fonts.LayOut("Strengthened Shield", style, {200, 80}, layout);
  EXPECT_THAT(layout.lineStarts, testing::ElementsAre(0, testing::Lt(13))) << "one size more would break the word";
  style.size = 52;
  style.bestFitMin = 40;
  fonts.LayOut("Strengthened Shield", style, {100, 80}, layout);
  EXPECT_EQ(layout.fontSize, 40) << "it never gets smaller than that";
}

TEST_F(TextLayoutTest, LinesStandInTheirBoxWithTheirOutlineBehindThem) {
  TextStyle style;
  style.outline = 4;
  style.alignX = AlignX::Right;
  style.alignY = AlignY::Top;
  fonts.LayOut("HH", style, {300, 100}, layout);
  // Two letters make four glyphs: first both outlines, then both letters on top of them. So 1 and
  // 3 belong to the same letter.
  ASSERT_EQ(layout.glyphs.size(), 4u);
  const Rect &behind = layout.glyphs[1].box, &letter = layout.glyphs[3].box;
  EXPECT_EQ(layout.glyphs[1].colour, PackColour(style.outlineColour));
  EXPECT_EQ(layout.glyphs[3].colour, 0xffffffff);
  EXPECT_NEAR(letter.Right(), 299, 3);
  EXPECT_NEAR(letter.Top(), 92, 2) << "the height of a capital below the top";
  EXPECT_EQ(behind.Centre(), letter.Centre());
  // An outline of 4 on both sides adds at least 8.
  EXPECT_NEAR(behind.width - letter.width, 10, 2);
}

TEST_F(TextLayoutTest, AFullAtlasBeginsAgainAndKeepsWhatIsBeingDrawn) {
  TextStyle style;
  // Letters this large fill the atlas long before the alphabet is through.
  style.size = 400;
  fonts.LayOut("A", style, {}, layout);
  // Holding the old texture shows that a new atlas takes its place and does not wipe it, so what
  // was laid out with it can still be drawn.
  std::shared_ptr<Texture> first = fonts.Atlas();
  uint32_t generation = fonts.Generation();
  std::string text;
  for (char letter = 'A'; letter <= 'z'; ++letter) {
    text = letter;
    fonts.LayOut(text, style, {}, layout);
    ASSERT_EQ(layout.glyphs.size(), 1u);
  }
  EXPECT_GT(fonts.Generation(), generation);
  EXPECT_NE(fonts.Atlas(), first);
  EXPECT_FALSE(first->coverage.empty());
  text = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
  fonts.LayOut(text, style, {}, layout);
  EXPECT_GT(layout.glyphs.size(), 10u) << "more than the atlas holds: some are missing";
}

TEST_F(TextLayoutTest, WithoutFontsTextsStillTakeTheirRoom) {
  Fonts none("/none");
  TextStyle style;
  // Without a font a letter counts as 14 wide, 4 × 14 = 56, and the line keeps its usual height of
  // 35.
  EXPECT_EQ(none.Measure("four", style), (Vec2{56, 35}));
  none.LayOut("four", style, {}, layout);
  EXPECT_TRUE(layout.glyphs.empty());
}

}  // namespace
}  // namespace engine
