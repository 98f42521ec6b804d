// How letters look, in every script and size of the interface.
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/resources.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "tests/harness/golden.h"

using namespace engine;

// Draws one column of texts from small to large, with and without outline, left-to-right and
// right-to-left, and compares a single picture of them.
TEST(TextPictures, LettersAreRoundWithAnEvenOutlineInEveryScript) {
  EngineOptions options;
  options.content = PACKED_CONTENT;
  Engine engine(options);
  Object& root = Object::Make("UIRoot");
  root.Add<Canvas>();
  Object& eye = Object::Make("Camera");
  // The eye stands over the middle of the picture of 720 by 600.
  eye.SetPosition({360, 300, -100});
  Camera& camera = eye.Add<Camera>();
  camera.size = 300;
  camera.background = Colour::Hex(0x6cc4e8);

  const struct {
    float size, outline;
    const char* text;
  } lines[] = {
      {22, 3, "Start the adventure! 12,345 (+15%) ñ é ß"},
      {52, 4.5f, "Victory! Level 12"},
      {36, 4, "开始冒险！攻击力 +25%"},
      {52, 4.5f, "胜利！繁體 第12关"},
      {28, 3.5f, "Начать приключение! Щит и меч"},
      {28, 3.5f, "冒険を始めよう！攻撃力が25%アップ"},
      {36, 4, "모험을 시작하세요! 레벨 12"},
      {36, 4, "ابدأ المغامرة! مُحَمَّد (قوة 12)"},
      {28, 3.5f, "Gain <color=#ffd35c>+500 gold</color>, 获得<color=#69d66a>生命</color> 20"},
      {24, 0, "Without outline 没有描边 Текст"},
      {24, 3,
       "A longer description wraps: two more arrows, 30% of the damage each. 英雄会多射出两支箭，每支造成30%的伤害。"},
  };
  // The upper edge of the next text, moving down by the height of the one before and a gap of 10,
  // so a text that wraps pushes the rest down.
  float top = 595;
  for (auto& line : lines) {
    auto& text = Object::Make("text", &root).Add<Text>();
    TextStyle style;
    style.size = line.size;
    style.outline = line.outline;
    style.alignY = AlignY::Top;
    text.SetStyle(style);
    text.SetText(line.text);
    RectTransform& rect = text.GetRect();
    // Anchored at the lower left corner, with the pivot at the text's own upper left, so the
    // position below is where its top begins.
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 1});
    rect.SetSize({690, 100});
    rect.SetAnchoredPosition({15.4f, top + 0.3f});  // between pixels: letters stay sharp all the same
    // Style, text and width must be set by now, as the height depends on where the lines break.
    top -= text.PreferredHeight() + 10;
  }
  engine.Frame();
  EXPECT_TRUE(LooksAsBefore(TakePicture(720, 600), "letters"));
}
