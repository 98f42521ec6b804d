/*
 * Rewrites right-to-left texts for places that draw characters as they stand, and cuts texts at
 * given line starts. Joining and reordering take the same path: Letters splits the text into
 * characters with a label beside each, FriBidi changes them in place, and Writer turns them back
 * into UTF-8 with labels. BreakLines skips that path and copies the original bytes, watching only
 * labels and line ends. Labels are held as views into the caller's text, so that text must outlive
 * the work.
 */
#include "engine/text/right_to_left.h"

#include <fribidi.h>

#include "engine/text/characters.h"

namespace engine {
namespace {

// A text without its colour labels, and the label that holds for each character.
struct Letters {
  std::vector<FriBidiChar> codes;
  std::vector<std::string_view> labels;
  std::vector<FriBidiCharType> types;
  std::vector<FriBidiLevel> levels;

  // With `marks` false the Arabic vowel signs, U+064B to U+065F and U+0670, are left out.
  explicit Letters(std::string_view text, bool marks = true) {
    ColourLabels colours;
    for (size_t at = 0; at < text.size();) {
      if (colours.Take(text, at)) continue;
      char32_t code = NextCharacter(text, at);
      if (!marks && ((code >= 0x64b && code < 0x660) || code == 0x670)) continue;
      codes.push_back(code);
      labels.push_back(colours.Open().empty() ? std::string_view() : colours.Open().back().text);
    }
    types.resize(codes.size());
    // Level 1 means right to left. JoinLetters shapes with these values as they are;
    // ToDisplayOrder first replaces them line by line.
    levels.resize(codes.size(), 1);
    fribidi_get_bidi_types(codes.data(), int(codes.size()), types.data());
  }

  // Gives the letters their joined forms.
  void Join(FriBidiFlags flags) {
    auto count = int(codes.size());
    std::vector<FriBidiJoiningType> joining(codes.size());
    fribidi_get_joining_types(codes.data(), count, joining.data());
    // Turns the joining types into the form each letter takes beside its neighbours, which
    // fribidi_shape then needs. The count of codes stays the same, so labels and levels still
    // match by index.
    fribidi_join_arabic(types.data(), count, levels.data(), joining.data());
    fribidi_shape(flags, levels.data(), count, joining.data(), codes.data());
  }
};

// Writes characters and the labels around them.
class Writer {
 public:
  void Add(FriBidiChar code, std::string_view label) {
    if (code == FRIBIDI_CHAR_FILL) return;  // has become one letter with its neighbour
    // Only the innermost label is written, so nested colours come out side by side: red a, green b
    // inside it, then red c gives three closed pairs.
    if (label != label_) {
      End();
      text += label;
      label_ = label;
    }
    AppendCharacter(text, code);
  }
  void End() {
    if (!label_.empty()) text += "</color>";
    label_ = {};
  }
  std::string text;

 private:
  std::string_view label_;
};

}  // namespace

// `at` must lie inside the text. A closing label with nothing open is still taken, and so vanishes
// from the text.
bool ColourLabels::Take(std::string_view text, size_t& at) {
  if (text[at] != '<') return false;
  std::string_view rest = text.substr(at);
  auto startsWith = [&](std::string_view small) {
    if (rest.size() < small.size()) return false;
    for (size_t i = 0; i < small.size(); ++i) {
      char c = rest[i] >= 'A' && rest[i] <= 'Z' ? char(rest[i] + 32) : rest[i];
      if (c != small[i]) return false;
    }
    return true;
  };
  if (startsWith("</color>")) {
    if (!open_.empty()) open_.pop_back();
    at += 8;
    return true;
  }
  if (!startsWith("<color=#")) return false;
  uint32_t value = 0;
  size_t digits = 0;
  for (; digits < 8 && 8 + digits < rest.size(); ++digits) {
    char c = rest[8 + digits];
    int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
    if (digit < 0) break;
    value = value << 4 | uint32_t(digit);
  }
  // Any other count of digits, or a missing '>', leaves `at` alone, and the label stays in the
  // text as plain characters.
  if ((digits != 6 && digits != 8) || 8 + digits >= rest.size() || rest[8 + digits] != '>') return false;
  if (digits == 6) value = value << 8 | 0xff;
  // Turns the bytes round so that red is lowest and alpha highest: #FF8000 is first 0xFF8000FF,
  // then 0xFF0080FF.
  value = value >> 24 | (value >> 8 & 0xff00) | (value << 8 & 0xff0000) | value << 24;
  open_.push_back({rest.substr(0, 9 + digits), value});
  at += 9 + digits;
  return true;
}

bool IsRightToLeft(std::string_view text) {
  for (size_t at = 0; at < text.size();) {
    char32_t code = NextCharacter(text, at);
    if ((code >= 0x600 && code <= 0x6ff) || (code >= 0xfe70 && code <= 0xfeff)) return true;
  }
  return false;
}

std::string ToDisplayOrder(std::string_view text) {
  if (!IsRightToLeft(text)) return std::string(text);
  Letters letters(text);
  auto& [codes, labels, types, levels] = letters;
  std::vector<FriBidiBracketType> brackets(codes.size());
  fribidi_get_bracket_types(codes.data(), int(codes.size()), types.data(), brackets.data());
  // One direction for the whole text: where it was wrapped, a line may begin with a foreign word.
  FriBidiParType base = fribidi_get_par_direction(types.data(), int(codes.size()));
  // The line end itself is not part of a line: "a\n\nb" gives (0, 1), (2, 0) and (3, 1).
  auto forEachLine = [&](auto&& work) {
    for (size_t begin = 0, end; begin < codes.size(); begin = end + 1) {
      end = size_t(std::find(codes.begin() + long(begin), codes.end(), U'\n') - codes.begin());
      work(begin, int(end - begin));
    }
  };
  forEachLine([&](size_t begin, int count) {
    // A copy, because the call writes the direction it settled on back through the pointer, and
    // `base` must stay the same for the later lines.
    FriBidiParType own = base;
    if (count) (void)!fribidi_get_par_embedding_levels_ex(&types[begin], &brackets[begin], count, &own, &levels[begin]);
  });
  // Comes after the levels, which decide what brackets are mirrored, and before the reordering,
  // since joining looks at neighbours in logical order.
  letters.Join(FRIBIDI_FLAGS_ARABIC | FRIBIDI_FLAG_SHAPE_MIRRORING);
  Writer writer;
  forEachLine([&](size_t begin, int count) {
    std::vector<FriBidiStrIndex> order(size_t(count), 0);
    // FriBidi permutes this list along with the line, so it must start as 0, 1, 2 and so on.
    // Afterwards each place holds the logical index of the character seen there, and its label is
    // found by the same index.
    for (int i = 0; i < count; ++i) order[size_t(i)] = i;
    if (count) {
      (void)!fribidi_reorder_line(FRIBIDI_FLAG_REORDER_NSM, &types[begin], count, 0, base, &levels[begin], nullptr,
                                  order.data());
    }
    for (FriBidiStrIndex i : order) writer.Add(codes[begin + size_t(i)], labels[begin + size_t(i)]);
    writer.End();
    if (begin + size_t(count) < codes.size()) writer.text += '\n';
  });
  return std::move(writer.text);
}

std::string JoinLetters(std::string_view text) {
  if (!IsRightToLeft(text)) return std::string(text);
  Letters letters(text, false);
  // No mirroring here: every level is still 1, so all brackets would be turned.
  letters.Join(FRIBIDI_FLAGS_ARABIC);
  Writer writer;
  for (size_t i = 0; i < letters.codes.size(); ++i) writer.Add(letters.codes[i], letters.labels[i]);
  writer.End();
  return std::move(writer.text);
}

std::string BreakLines(std::string_view text, std::span<const uint32_t> lineStarts) {
  std::string broken;
  ColourLabels colours;
  // Closes every open label before the line end and opens them again behind it, outermost first.
  auto endLine = [&](std::string_view sign) {
    for (size_t i = 0; i < colours.Open().size(); ++i) broken += "</color>";
    broken += sign;
    for (const ColourLabels::Label& label : colours.Open()) broken += label.text;
  };
  bool fresh = true;  // nothing stands in this line yet
  size_t line = 0;
  for (size_t at = 0; at < text.size();) {
    size_t begin = at;
    if (colours.Take(text, at)) {
      broken += text.substr(begin, at - begin);
      continue;
    }
    while (line < lineStarts.size() && lineStarts[line] < at) ++line;
    // `lineStarts` are ascending byte offsets. With starts 15 and 18, "<color=#ff0000>ab
    // cd</color>" becomes "<color=#ff0000>ab </color>\n<color=#ff0000>cd</color>"; the start at 15
    // adds nothing, as the line is still fresh.
    if (line < lineStarts.size() && lineStarts[line] == at && !fresh) endLine("\n");
    std::string_view sign = text.substr(at).starts_with("\r\n") ? "\r\n" : "\n";
    fresh = text.substr(at).starts_with(sign);
    if (fresh) {
      endLine(sign);
      at += sign.size();
    } else {
      // Only moves `at` past the whole character, so no break can split it; the bytes are copied
      // unchanged, even broken ones.
      NextCharacter(text, at);
      broken += text.substr(begin, at - begin);
    }
  }
  return broken;
}

}  // namespace engine
