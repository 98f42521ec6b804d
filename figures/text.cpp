// Figures of texts: one layout of a short text whose letters are known, and one letter that is drawn for the first
// time.
#include "engine/resources.h"
#include "engine/text/text_layout.h"
#include "figures/figures.h"

void TextFigures() {
  using namespace engine;
  Fonts fonts(Resources::UsualFolder() + "/fonts");
  fonts.SetPixelScale(1.5f);
  TextStyle style;
  style.outline = 3.5f;
  TextLayout layout;
  auto measure = [&](const char* text) {
    return BestMs(5, [&] {
      for (int i = 0; i < 1000; ++i) fonts.LayOut(text, style, {600, 40}, layout);
    });
  };
  Print("text_layout_us", measure("Attack +25%"), "us");
  Print("text_layout_chinese_us", measure("攻击力提高 25%"), "us");

  std::string letters;  // 100 Chinese ones, with their outlines
  for (char32_t c = 0x6000; c < 0x6064; ++c) {
    letters += {char(0xe0 | c >> 12), char(0x80 | (c >> 6 & 0x3f)), char(0x80 | (c & 0x3f))};
  }
  double took = BestMs(3, [&] {
    style.size += 1;
    fonts.LayOut(letters, style, {600, 0}, layout);
  });
  Print("text_new_letter_us", took * 10, "us");
}
