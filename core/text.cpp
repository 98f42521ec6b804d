/*
 * Fills the numbered items of a format with typed arguments, and turns bytes into hexadecimal text
 * and back. FormatList hands the format to AppendFormat, which finds each item and lets its
 * Argument write itself through AppendTo. Faults travel up as return values, false from AppendTo
 * and a message from AppendFormat; FormatList reports the message and returns the bare format.
 */
#include "core/text.h"

#include <charconv>

#include "core/chance.h"
#include "core/error_reports.h"
#include "engine/numbers.h"
#include "engine/random.h"

namespace core {
namespace {

// Whole numbers with at least `width` digits.
void AppendDigits(std::string& out, bool negative, uint64_t magnitude, int base, size_t width) {
  // 20 characters hold the largest 64-bit number in decimal; a base below 10 would need more.
  char digits[20];
  auto end = std::to_chars(digits, digits + sizeof(digits), magnitude, base).ptr;
  if (negative) out += '-';
  size_t length = size_t(end - digits);
  if (length < width) out.append(width - length, '0');
  for (char* c = digits; c != end; ++c) out += *c >= 'a' ? char(*c - 'a' + 'A') : *c;
}

}  // namespace

bool Argument::AppendTo(std::string& out, std::string_view form) const {
  if (kind_ == Kind::Text || kind_ == Kind::Bool) {
    out += kind_ == Kind::Text ? text_ : whole_ ? "True" : "False";
    return true;
  }
  if (kind_ == Kind::Float || kind_ == Kind::Double) {
    // The number is appended even when a form was given and false comes back, so after a failure
    // `out` is not as it was.
    out += kind_ == Kind::Float ? engine::ToText(float(real_)) : engine::ToText(real_);
    return form.empty();
  }
  bool negative = kind_ == Kind::Signed && whole_ < 0;
  uint64_t bits = uint64_t(whole_);
  // Negating as unsigned also works for the lowest int64_t, whose magnitude no int64_t can hold.
  if (form.empty()) return AppendDigits(out, negative, negative ? 0 - bits : bits, 10, 1), true;

  auto width = form.size() == 1 ? 1 : engine::ParseNumber<uint32_t>(form.substr(1));
  if (!width || *width > 99) return false;
  if (form[0] == 'D') return AppendDigits(out, negative, negative ? 0 - bits : bits, 10, *width), true;
  if (form[0] != 'X') return false;
  // An int8_t of -1 is kept as 64 one bits; masked to its own 8, "X2" gives FF. Eight-byte values
  // skip this, since a shift by 64 is undefined.
  if (size_ < 8) bits &= (uint64_t(1) << 8 * size_) - 1;  // a negative number in its own width
  return AppendDigits(out, false, bits, 16, *width), true;
}

std::string AppendFormat(std::string& out, std::string_view format, std::span<const Argument> arguments) {
  for (size_t i = 0; i < format.size(); ++i) {
    char c = format[i];
    if (c != '{' && c != '}') {
      out += c;
    } else if (i + 1 < format.size() && format[i + 1] == c) {
      out += c;
      ++i;
    } else {
      size_t end = format.find('}', i);
      if (c == '}' || end == format.npos) return "brace without its partner";
      std::string_view item = format.substr(i + 1, end - i - 1);
      // Without a colon this is the item's length, which leaves `form` empty. For "0:D2" it is 1,
      // so the index is 0 and the form D2.
      size_t colon = std::min(item.find(':'), item.size());
      auto index = engine::ParseNumber<uint32_t>(item.substr(0, colon));
      if (!index) return "no item: " + std::string(item);
      if (*index >= arguments.size()) return "no argument " + std::to_string(*index);
      std::string_view form = item.substr(std::min(colon + 1, item.size()));
      if (!arguments[*index].AppendTo(out, form)) return "unknown form: " + std::string(item);
      i = end;
    }
  }
  return {};
}

}  // namespace core

namespace Vyx::Util::Utils {

std::string FormatList(std::string_view format, std::initializer_list<core::Argument> arguments) {
  std::string text;
  text.reserve(format.size() + 8 * arguments.size());
  std::string fault = core::AppendFormat(text, format, {arguments.begin(), arguments.size()});
  if (fault.empty()) return text;
  text = format;
  SdkManager::Bugly_Report("Utils.FormatString", "mFormatStringBudier try failure!!! string :" + text, fault);
  return text;
}

std::string CutString(const std::string& text, int maxlength) {
  // Where each character begins: every byte that does not continue one.
  std::vector<size_t> starts;
  for (size_t i = 0; i < text.size(); ++i) {
    if ((text[i] & 0xC0) != 0x80) starts.push_back(i);
  }
  size_t most = size_t(std::max(maxlength, 0));
  if (starts.size() <= most) return text;
  // With a limit of 5, "abcdefgh" is cut at starts[2] and becomes "ab...". Below 3 there is no
  // room for the dots, so the text is just cut.
  return most < 3 ? text.substr(0, starts[most]) : text.substr(0, starts[most - 3]) + "...";
}

std::string GenerateUUID() {
  // Adding 100'000 and dropping the first digit keeps leading zeros: 42 becomes 100042, then
  // 00042.
  return engine::RandomId() + std::to_string(100'000 + GameLogic::Random(0, 100'000)).substr(1);
}

std::string ToHexString(std::span<const uint8_t> bytes) {
  std::string text;
  for (uint8_t byte : bytes) core::Argument(byte).AppendTo(text, "X2");
  return text;
}

std::vector<uint8_t> strToHexByte(std::string_view text) {
  std::string digits;
  std::copy_if(text.begin(), text.end(), std::back_inserter(digits), [](char c) { return c != ' '; });
  // "ABC" becomes "AB0C" and so the bytes AB and 0C.
  if (digits.size() % 2) digits.insert(digits.size() - 1, "0");
  std::vector<uint8_t> bytes(digits.size() / 2);
  for (size_t i = 0; i < bytes.size(); ++i) {
    const char* pair = digits.data() + 2 * i;
    // Both characters must be read: "1G" stops after one, and the result is empty, as it also is
    // for an empty text.
    if (std::from_chars(pair, pair + 2, bytes[i], 16).ptr != pair + 2) return {};
  }
  return bytes;
}

}  // namespace Vyx::Util::Utils
