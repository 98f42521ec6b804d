// The game server's binary form. A record lists its fields once, as Columns; that list writes it, reads it, and gives
// it its JSON form too:
//
//   struct CMaterialItem {
//     uint32_t m_nEquipID = 0, m_nMaterial = 0;
//     template <class C> void Columns(C& c) { c("m_nEquipID", m_nEquipID)("m_nMaterial", m_nMaterial); }
//   };
//
// A field's type is its form: numbers with the lowest byte first, without gaps; a text as its length in 16 bits and its
// bytes in UTF-8; a list as its length in 16 bits and its items. Truth values are marks of this device and stay here.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace GameProtocol {

constexpr uint8_t MSG_HEADER_TAG = 13;
constexpr size_t kMostItems = 0xffff;  // of a list, and bytes of a text

class CustomBinaryWriter {
 public:
  std::string bytes;

  template <class T>
  CustomBinaryWriter& operator()(std::string_view, const T& value) {
    Write(value);
    return *this;
  }
  template <class T>
  void Write(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      // not sent
    } else if constexpr (std::is_integral_v<T>) {
      auto bits = std::make_unsigned_t<T>(value);
      for (size_t i = 0; i < sizeof(T); ++i) bytes += char(uint64_t(bits) >> (8 * i));
    } else if constexpr (std::is_same_v<T, std::string>) {
      size_t length = std::min(value.size(), kMostItems);
      while (length < value.size() && length && (value[length] & 0xc0) == 0x80) --length;  // no half letter
      Write(uint16_t(length));
      bytes.append(value, 0, length);
    } else if constexpr (requires { value.begin(); }) {
      size_t count = std::min(value.size(), kMostItems);
      Write(uint16_t(count));
      for (size_t i = 0; i < count; ++i) Write(value[i]);
    } else {
      const_cast<T&>(value).Columns(*this);  // a column list names its fields for readers and writers alike
    }
  }
};

// Reads until something does not fit. What was read by then stays, and so does what the rest held before.
class CustomBinaryReader {
 public:
  explicit CustomBinaryReader(std::string_view bytes) : rest_(bytes) {}

  bool Good() const { return good_; }  // nothing was missing so far
  size_t Left() const { return rest_.size(); }

  template <class T>
  CustomBinaryReader& operator()(std::string_view, T& value) {
    Read(value);
    return *this;
  }
  template <class T>
  bool Read(T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      // not sent
    } else if constexpr (std::is_integral_v<T>) {
      if (!Has(sizeof(T))) return false;
      uint64_t bits = 0;
      for (size_t i = 0; i < sizeof(T); ++i) bits |= uint64_t(uint8_t(rest_[i])) << (8 * i);
      value = T(bits);
      rest_.remove_prefix(sizeof(T));
    } else if constexpr (std::is_same_v<T, std::string>) {
      uint16_t length = 0;
      if (!Read(length) || !Has(length)) return false;
      value = rest_.substr(0, length);
      rest_.remove_prefix(length);
    } else if constexpr (requires { value.begin(); }) {
      uint16_t count = 0;
      if (!Read(count)) return false;
      value.clear();
      for (typename T::value_type item{}; count > 0 && Read(item); --count) value.push_back(std::exchange(item, {}));
    } else {
      if (good_) value.Columns(*this);
      if constexpr (requires { value.Received(); }) value.Received();
    }
    return good_;
  }

 private:
  bool Has(size_t count) { return good_ = good_ && rest_.size() >= count; }

  std::string_view rest_;
  bool good_ = true;
};

// Tag, type, length and body.
template <class T>
std::string BuildPacket(uint16_t type, const T& body) {
  constexpr size_t kLengthAt = 3, kBodyAt = 5;
  CustomBinaryWriter frame;
  frame.Write(MSG_HEADER_TAG);
  frame.Write(type);
  frame.Write(uint16_t(0));
  frame.Write(body);
  size_t length = frame.bytes.size() - kBodyAt;
  frame.bytes[kLengthAt] = char(length);
  frame.bytes[kLengthAt + 1] = char(length >> 8);
  return std::move(frame.bytes);
}

}  // namespace GameProtocol
