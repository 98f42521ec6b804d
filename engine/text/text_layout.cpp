// How a text becomes letters:
//   1  its bytes become characters, colour labels are taken out
//   2  every character finds its font; pieces of one font and direction are shaped, in units of the em, so that one
//      shaping serves every size
//   3  lines are broken at a width; with best fit again and again, for ever smaller letters
//   4  each line is put into the order in which it is seen, and its letters are taken from the atlas
#include "engine/text/text_layout.h"

#include <fribidi.h>
#include <linebreak.h>

#include <cmath>

#include "engine/text/characters.h"
#include "engine/text/letters.h"

namespace engine {
namespace {

constexpr float kAscent = 1, kLineHeight = 1.25f;  // of the em: those of the first font, so that lines stand evenly
constexpr float kRoughAdvance = 0.5f;              // without any font file

struct Character {
  char32_t code;
  uint32_t at;      // byte in the text
  uint32_t colour;  // 0: that of the style
  uint8_t face = 0;
  int8_t level = 0;        // odd: from right to left
  bool breakable = false;  // a line may end after it
  bool ends = false;       // a line ends after it
  uint32_t firstGlyph = 0, glyphs = 0;
  float advance = 0;  // of the em; 0 for what has joined the character before
};

struct Shaped {
  uint32_t glyph;
  float x, y, advance;  // of the em
};

struct Line {
  size_t begin, end;  // characters; what follows up to the next line is not drawn
  float width;        // of the em
};

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r' || c == 0x3000; }
bool IsHangul(char32_t c) { return (c >= 0xac00 && c < 0xd7a4) || (c >= 0x1100 && c < 0x1200); }
bool BreaksAnywhere(char32_t c) { return (c >= 0x2e80 && c < 0xa4d0) || (c > 0xff00 && c < 0xffe7); }
// Belongs to the character before, whatever font that has.
bool IsMark(char32_t c) {
  return (c >= 0x300 && c < 0x370) || (c >= 0x64b && c < 0x660) || c == 0x670 || (c >= 0x200b && c < 0x2010) ||
         (c >= 0xfe00 && c < 0xfe10);
}

}  // namespace

struct Fonts::Parts {
  explicit Parts(std::string folder) : faces(std::move(folder)), buffer(hb_buffer_create()) {}
  ~Parts() { hb_buffer_destroy(buffer); }

  Faces faces;
  LetterAtlas atlas;
  float scale = 1;
  hb_buffer_t* buffer;

  // The text at hand. Their memory is used again for the next one.
  std::vector<Character> characters;
  std::vector<Shaped> glyphs;
  std::vector<Line> lines;
  std::vector<uint32_t> codes;
  ColourLabels colours;
  std::vector<char> breaks;
  std::vector<FriBidiCharType> types;
  std::vector<FriBidiBracketType> brackets;
  std::vector<FriBidiLevel> levels;
  std::vector<FriBidiStrIndex> order;
  bool wordsBroken = false;  // a word was too long for its line

  void Read(std::string_view text, const TextStyle& style);
  void FindBreaks();
  void FindLevels();
  void Shape(size_t begin, size_t end);
  void GroupDigits();
  void Prepare(std::string_view text, const TextStyle& style);
  void Wrap(float width);
  void Balance(const TextStyle& style, float width);
  float Widest() const;
  float Height(const TextStyle& style, float size) const;
  float Fit(const TextStyle& style, Vec2 box);
  bool Emit(const TextStyle& style, Vec2 box, TextLayout& layout);
  bool EmitLine(const Line& line, const TextStyle& style, float size, Vec2 pen, TextLayout& layout);
};

void Fonts::Parts::Read(std::string_view text, const TextStyle& style) {
  characters.clear();
  colours.Clear();
  uint8_t last = 0;
  for (size_t at = 0; at < text.size();) {
    if (style.labels && colours.Take(text, at)) continue;
    Character& character = characters.emplace_back();
    character.at = uint32_t(at);
    character.code = NextCharacter(text, at);
    character.colour = colours.Open().empty() ? 0 : colours.Open().back().colour;
    character.face = last = IsMark(character.code) ? last : faces.Find(character.code);
  }
}

void Fonts::Parts::FindBreaks() {
  codes.clear();
  for (const Character& character : characters) codes.push_back(character.code);
  breaks.resize(codes.size());
  if (codes.empty()) return;
  set_linebreaks_utf32(codes.data(), codes.size(), "", breaks.data());
  for (size_t i = 0; i < characters.size(); ++i) {
    char32_t next = i + 1 < characters.size() ? codes[i + 1] : 0;
    characters[i].ends = codes[i] == '\n';
    // Korean has spaces between its words: they stay whole.
    characters[i].breakable = breaks[i] == LINEBREAK_ALLOWBREAK && !(IsHangul(codes[i]) && IsHangul(next));
  }
}

void Fonts::Parts::FindLevels() {
  levels.clear();
  if (std::none_of(codes.begin(), codes.end(), IsRightToLeftLetter)) return;
  levels.resize(codes.size());
  types.resize(codes.size());
  brackets.resize(codes.size());
  fribidi_get_bidi_types(codes.data(), int(codes.size()), types.data());
  fribidi_get_bracket_types(codes.data(), int(codes.size()), types.data(), brackets.data());
  for (size_t begin = 0, end; begin < codes.size(); begin = end) {
    for (end = begin; end < codes.size() && codes[end] != '\n';) ++end;
    if (end < codes.size()) ++end;
    FriBidiParType base = FRIBIDI_PAR_ON;
    if (!fribidi_get_par_embedding_levels_ex(&types[begin], &brackets[begin], int(end - begin), &base,
                                             &levels[begin])) {
      std::fill(levels.begin() + long(begin), levels.begin() + long(end), FriBidiLevel(0));
    }
  }
  for (size_t i = 0; i < characters.size(); ++i) characters[i].level = int8_t(levels[i]);
}

// Characters of one font and direction.
void Fonts::Parts::Shape(size_t begin, size_t end) {
  uint8_t face = characters[begin].face;
  if (face == Faces::kNone) {
    for (size_t i = begin; i < end; ++i) characters[i].advance = characters[i].code == '\n' ? 0 : kRoughAdvance;
    return;
  }
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_codepoints(buffer, &codes[begin], int(end - begin), 0, int(end - begin));
  hb_buffer_guess_segment_properties(buffer);
  hb_buffer_set_direction(buffer, characters[begin].level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_shape(faces.Shaper(face), buffer, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  float em = 1 / faces.UnitsPerEm(face);
  for (unsigned i = 0; i < count; ++i) {
    Character& character = characters[begin + infos[i].cluster];
    if (IsSpace(character.code) && character.code < ' ') continue;  // line ends have no width
    if (!character.glyphs) character.firstGlyph = uint32_t(glyphs.size());
    ++character.glyphs;
    Shaped shaped{infos[i].codepoint, float(places[i].x_offset) * em, float(places[i].y_offset) * em,
                  float(places[i].x_advance) * em};
    if (character.code == '4') {  // stands apart in the font, as if a thousand began beside it
      constexpr float kLoose = 0.04f;
      shaped.x -= kLoose, shaped.advance -= 2 * kLoose;
    }
    character.advance += shaped.advance;
    glyphs.push_back(shaped);
  }
}

// A little air before every third digit from the end: long numbers are read at a glance, in any language.
void Fonts::Parts::GroupDigits() {
  constexpr float kAir = 0.22f;  // of the em
  constexpr int kLong = 5, kGroup = 3;
  auto digit = [this](int at) { return codes[size_t(at)] >= '0' && codes[size_t(at)] <= '9'; };
  for (int begin = 0, count = int(codes.size()), end; begin < count; begin = end + 1) {
    for (end = begin; end < count && digit(end);) ++end;
    if (end - begin < kLong || (begin && codes[size_t(begin) - 1] == '.')) continue;
    for (int at = end - kGroup; at > begin; at -= kGroup) {
      Character& before = characters[size_t(at) - 1];
      before.advance += kAir;
      if (before.glyphs) glyphs[before.firstGlyph + before.glyphs - 1].advance += kAir;
    }
  }
}

void Fonts::Parts::Prepare(std::string_view text, const TextStyle& style) {
  Read(text, style);
  FindBreaks();
  levels.clear();
  if (!style.displayOrder) FindLevels();
  glyphs.clear();
  for (size_t begin = 0, end; begin < characters.size(); begin = end) {
    for (end = begin + 1; end < characters.size() && characters[end].face == characters[begin].face &&
                          characters[end].level == characters[begin].level;) {
      ++end;
    }
    Shape(begin, end);
  }
  GroupDigits();
}

// Fills `lines`; a width of 0 breaks only where the text does.
void Fonts::Parts::Wrap(float width) {
  lines.clear();
  wordsBroken = false;
  size_t begin = 0, count = characters.size();
  while (begin < count) {
    // `good` is the best place to break so far, `goodEnd` the last character before it that is seen.
    size_t good = 0, goodEnd = 0, i = begin, seen = begin;
    float pen = 0, seenWidth = 0, goodWidth = 0;
    bool full = false;
    for (; i < count; ++i) {
      const Character& character = characters[i];
      bool space = IsSpace(character.code);
      if (width > 0 && !space && i > begin && character.advance > 0 && pen + character.advance > width * 1.0001f) {
        full = true;
        break;
      }
      pen += character.advance;
      if (!space) seen = i + 1, seenWidth = pen;
      if (character.ends) {
        ++i;
        break;
      }
      if (character.breakable) good = i + 1, goodEnd = seen, goodWidth = seenWidth;
    }
    if (i == count && width <= 0 && !characters.back().ends) seen = i, seenWidth = pen;  // somebody may be typing
    if (full && good) {
      lines.push_back({begin, goodEnd, goodWidth});
      begin = good;
    } else {
      wordsBroken |= full;
      lines.push_back({begin, full ? i : seen, full ? pen : seenWidth});
      begin = i;
    }
  }
  if (count && characters.back().ends) lines.push_back({count, count, 0});
}

// As many lines as before, but equally long: no word is left alone below the others. `width` is that of the wrapping.
// Chinese and Japanese break inside their words, so that a full line is the best one.
void Fonts::Parts::Balance(const TextStyle& style, float width) {
  constexpr int kSteps = 5;
  const size_t count = lines.size();
  if (style.alignX != AlignX::Centre || count < 2 || width <= 0 || wordsBroken) return;
  if (std::any_of(codes.begin(), codes.end(), BreaksAnywhere)) return;
  float enough = width, few = width / 2;
  for (int i = 0; i < kSteps; ++i) {
    const float middle = (enough + few) / 2;
    Wrap(middle);
    (lines.size() > count || wordsBroken ? few : enough) = middle;
  }
  Wrap(enough);
}

float Fonts::Parts::Widest() const {
  float widest = 0;
  for (const Line& line : lines) widest = std::max(widest, line.width);
  return widest;
}

float Fonts::Parts::Height(const TextStyle& style, float size) const {
  if (lines.empty()) return 0;
  return size * kLineHeight * (1 + float(lines.size() - 1) * style.lineSpacing);
}

// The size of the letters; `lines` are wrapped for it.
float Fonts::Parts::Fit(const TextStyle& style, Vec2 box) {
  for (float size = style.size;; size = std::max(size - 1, style.bestFitMin)) {
    Wrap(style.wrap && !style.displayOrder && size > 0 ? box.x / size : 0);
    bool fits = !wordsBroken && (box.x <= 0 || Widest() * size <= box.x * 1.001f) &&
                (box.y <= 0 || Height(style, size) <= box.y * 1.001f);
    if (!fits && style.bestFitMin > 0 && size > style.bestFitMin) continue;
    if (style.wrap && !style.displayOrder && size > 0) Balance(style, box.x / size);
    return size;
  }
}

// False when the atlas was full.
bool Fonts::Parts::EmitLine(const Line& line, const TextStyle& style, float size, Vec2 pen, TextLayout& layout) {
  size_t count = line.end - line.begin;
  order.resize(count);
  for (size_t i = 0; i < count; ++i) order[i] = FriBidiStrIndex(i);
  if (!levels.empty() && count) {
    FriBidiLevel base = levels[line.end - 1];
    for (size_t i = line.begin; i < line.end; ++i) base = std::min(base, levels[i]);
    (void)!fribidi_reorder_line(0, &types[line.begin], int(count), 0,
                                FriBidiParType(base & 1 ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR), &levels[line.begin],
                                nullptr, order.data());
  }
  float unit = 1 / scale;
  for (FriBidiStrIndex index : order) {
    const Character& character = characters[line.begin + size_t(index)];
    for (uint32_t i = 0; i < character.glyphs; ++i) {
      const Shaped& shaped = glyphs[character.firstGlyph + i];
      const AtlasLetter* letter =
          faces.Letter(atlas, character.face, shaped.glyph, size * scale, style.outline * scale);
      if (!letter) return false;
      if (letter->width > 0) {
        // Whole pixels from the pen keep edges sharp.
        float x = std::round((pen.x + shaped.x * size) * scale) + letter->left;
        float y = std::round((pen.y + shaped.y * size) * scale) + letter->top - letter->height;
        Colour outline = style.outlineColour;
        outline.a *= style.colour.a;
        uint32_t colour = PackColour(style.outline > 0 ? outline : style.colour);
        if (style.outline <= 0 && character.colour) {
          auto alpha = uint32_t(Clamp01(style.colour.a) * 256);
          colour = (character.colour & 0xffffff) | ((character.colour >> 24) * alpha >> 8) << 24;
        }
        layout.glyphs.push_back(
            {{x * unit, y * unit, letter->width * unit, letter->height * unit}, letter->uv, colour, character.at});
      }
      pen.x += shaped.advance * size;
    }
  }
  return true;
}

bool Fonts::Parts::Emit(const TextStyle& style, Vec2 box, TextLayout& layout) {
  layout.glyphs.clear();
  float size = layout.fontSize, height = layout.size.y;
  Vec2 room{box.x > 0 ? box.x : layout.size.x, box.y > 0 ? box.y : height};
  float top = style.alignY == AlignY::Top ? room.y : style.alignY == AlignY::Middle ? (room.y + height) / 2 : height;
  TextStyle pass = style;
  for (int outline = style.outline > 0 ? 1 : 0; outline >= 0; --outline) {
    if (!outline) pass.outline = 0;
    float y = top - kAscent * size;
    for (const Line& line : lines) {
      float spare = room.x - line.width * size;
      float x = style.alignX == AlignX::Left ? 0 : style.alignX == AlignX::Centre ? spare / 2 : spare;
      if (!EmitLine(line, pass, size, {x, y}, layout)) return false;
      y -= size * kLineHeight * style.lineSpacing;
    }
  }
  return true;
}

Fonts::Fonts(std::string folder) : parts_(std::make_unique<Parts>(std::move(folder))) { init_linebreak(); }
Fonts::~Fonts() = default;

void Fonts::LayOut(std::string_view text, const TextStyle& style, Vec2 box, TextLayout& layout) {
  Parts& p = *parts_;
  p.Prepare(text, style);
  layout.fontSize = p.Fit(style, box);
  layout.size = {p.Widest() * layout.fontSize, p.Height(style, layout.fontSize)};
  layout.characters = uint32_t(p.characters.size());
  layout.lineStarts.clear();
  for (const Line& line : p.lines) {
    layout.lineStarts.push_back(line.begin < p.characters.size() ? p.characters[line.begin].at : uint32_t(text.size()));
  }
  if (p.Emit(style, box, layout)) return;
  p.atlas.Restart();
  p.Emit(style, box, layout);  // a text that fills the atlas all alone stays incomplete
}

Vec2 Fonts::Measure(std::string_view text, const TextStyle& style, float maxWidth) {
  Parts& p = *parts_;
  p.Prepare(text, style);
  const float width = maxWidth > 0 && style.wrap && !style.displayOrder ? maxWidth / style.size : 0;
  p.Wrap(width);
  p.Balance(style, width);
  return {p.Widest() * style.size, p.Height(style, style.size)};
}

const std::shared_ptr<Texture>& Fonts::Atlas() const { return parts_->atlas.texture; }
uint32_t Fonts::Generation() const { return parts_->atlas.generation; }

float Fonts::PixelScale() const { return parts_->scale; }

void Fonts::SetPixelScale(float scale) {
  if (scale <= 0 || scale == parts_->scale) return;
  parts_->scale = scale;
  parts_->atlas.Restart();  // layouts made for another scale are due again
}

}  // namespace engine
