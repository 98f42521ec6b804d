// Texts as characters. Only the folder text/ uses this.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The character at `at`, which moves on. Broken bytes become U+FFFD, one each.
inline char32_t NextCharacter(std::string_view text, size_t& at) {
  auto first = uint8_t(text[at++]);
  if (first < 0x80) return first;
  int more = first >= 0xf0 && first < 0xf5   ? 3
             : first >= 0xe0 && first < 0xf0 ? 2
             : first >= 0xc2 && first < 0xe0 ? 1
                                             : 0;
  if (!more || at + size_t(more) > text.size()) return 0xfffd;
  char32_t code = first & (0x3f >> more);
  for (int i = 0; i < more; ++i) {
    auto next = uint8_t(text[at + size_t(i)]);
    if ((next & 0xc0) != 0x80) return 0xfffd;
    code = code << 6 | (next & 0x3f);
  }
  at += size_t(more);
  return code;
}

inline void AppendCharacter(std::string& text, char32_t code) {
  if (code < 0x80) {
    text += char(code);
    return;
  }
  int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
  text += char((0xff00 >> (more + 1) & 0xff) | code >> 6 * more);
  while (more--) text += char(0x80 | (code >> 6 * more & 0x3f));
}

inline bool IsRightToLeftLetter(char32_t c) {
  return (c >= 0x590 && c < 0x900) || (c >= 0xfb1d && c < 0xfe00) || (c >= 0xfe70 && c < 0xff00) || c == 0x200f;
}

// The colour labels that hold at one place of a text: <color=#RRGGBB[AA]> up to </color>, whatever their letter case.
class ColourLabels {
 public:
  struct Label {
    std::string_view text;
    uint32_t colour;
  };
  // Takes the label that begins at `at`, which moves on behind it. False when there is none.
  bool Take(std::string_view text, size_t& at);
  void Clear() { open_.clear(); }
  const std::vector<Label>& Open() const { return open_; }  // the last one is seen

 private:
  std::vector<Label> open_;
};

}  // namespace engine
