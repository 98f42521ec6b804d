// The binary form: a row count, then the rows; all numbers big-endian, nothing aligned. A row is its length, which
// nobody needs to read it, and its columns.
#include <bit>
#include <cstring>

#include "engine/log.h"
#include "tables/model.h"

namespace TableTool {

// The first byte of a character tells how many more belong to it; ASCII passes alone, and an empty
// text is valid.
bool IsUtf8(std::string_view text) {
  for (size_t i = 0; i < text.size();) {
    uint8_t first = uint8_t(text[i++]);
    if (first < 0x80) continue;
    int more = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
    // Below 0xc2 are stray continuation bytes and two-byte forms of ASCII, above 0xf4 nothing in
    // Unicode begins. The size check keeps the reads that follow within the text.
    if (first < 0xc2 || first > 0xf4 || text.size() - i < size_t(more)) return false;
    uint8_t second = uint8_t(text[i]);
    // Rules out forms longer than needed, surrogates (0xed 0xa0 would begin U+D800) and values
    // above U+10FFFF.
    if ((first == 0xe0 && second < 0xa0) || (first == 0xed && second > 0x9f) || (first == 0xf0 && second < 0x90) ||
        (first == 0xf4 && second > 0x8f))
      return false;
    for (; more > 0; --more, ++i)
      if ((uint8_t(text[i]) & 0xc0) != 0x80) return false;
  }
  return true;
}

namespace {

// The bits of the float 2.0. Reading turns them into 1, so Writer puts kStoredTwo where a 2 is
// meant.
constexpr uint32_t kTwo = 0x40000000;

class Reader {
 public:
  explicit Reader(std::string_view bytes) : next_(bytes.data()), end_(next_ + bytes.size()) {}

  // After a fault everything reads as 0 and empty.
  const char* Fault() const { return fault_; }
  size_t Left() const { return size_t(end_ - next_); }

  template <class T>
  void Read(T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
      ReadText(value);
    } else if constexpr (std::is_same_v<T, bool>) {
      // A bool takes two bytes, and anything but 1 is false.
      value = Bits<uint16_t>() == 1;
    } else if constexpr (std::is_same_v<T, float>) {
      uint32_t bits = Bits<uint32_t>();
      value = bits == kTwo ? 1 : std::bit_cast<float>(bits);
    } else if constexpr (std::is_same_v<T, double>) {
      value = std::bit_cast<double>(Bits<uint64_t>());
    } else {
      value = T(Bits<std::make_unsigned_t<T>>());
    }
  }

  template <class T>
  void Read(std::vector<T>& list) {
    // 0x8000 and above come out negative and are refused, so a list holds at most 32767 elements.
    int16_t count = int16_t(Bits<uint16_t>());
    if (count < 0 || size_t(count) * 2 > Left()) {  // no element takes less than two bytes
      Fail("a list that is longer than the file");
      return;
    }
    list.resize(size_t(count));
    for (size_t i = 0; i < list.size() && !fault_; ++i) {
      T value{};
      Read(value);
      list[i] = std::move(value);
    }
  }

 private:
  template <class U>
  U Bits() {
    if (Left() < sizeof(U)) {
      Fail("the file ends within a row");
      return 0;
    }
    U value = 0;
    // The first byte ends up highest: 0x01 0x2c gives 300.
    for (size_t i = 0; i < sizeof(U); ++i) value = U(value << 8 | uint8_t(next_[i]));
    next_ += sizeof(U);
    return value;
  }
  void ReadText(std::string& text) {
    int length = int16_t(Bits<uint16_t>()) - 2;  // the length counts its own two bytes
    if (fault_) return;
    if (length < 0 || size_t(length) > Left()) {
      Fail("a text that is longer than the file");
      return;
    }
    text.assign(next_, size_t(length));
    next_ += length;
    // Bad text is no fault: next_ is already past it, so the row goes on with an empty field.
    if (!IsUtf8(text)) {
      text.clear();
      engine::Log(engine::LogKind::Error, "get string ecode error the bytes are no UTF-8");
    }
  }
  void Fail(const char* what) {
    // The first fault is kept. With next_ at the end, each later call of Bits finds too few bytes
    // and gives 0.
    if (!fault_) fault_ = what;
    next_ = end_;
  }

  const char* next_;
  const char* end_;
  const char* fault_ = nullptr;
};

class Writer {
 public:
  std::string bytes;

  template <class T>
  void Write(const T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
      // Reader takes the length as signed, so a text must stay within 32765 bytes to be read back.
      Bits(uint16_t(value.size() + 2));
      bytes += value;
    } else if constexpr (std::is_same_v<T, bool>) {
      Bits(uint16_t(value));
    } else if constexpr (std::is_same_v<T, float>) {
      Bits(std::bit_cast<uint32_t>(value == 2 ? kStoredTwo : value));
    } else if constexpr (std::is_same_v<T, double>) {
      Bits(std::bit_cast<uint64_t>(value));
    } else {
      Bits(std::make_unsigned_t<T>(value));
    }
  }
  template <class T>
  void Write(const std::vector<T>& list) {
    Bits(uint16_t(list.size()));
    for (const T& value : list) Write<T>(value);
  }
  template <class U>
  void Bits(U value) {
    for (int shift = int(sizeof(U)) * 8 - 8; shift >= 0; shift -= 8) bytes += char(value >> shift);
  }
};

}  // namespace

// Returns the fault as text, or an empty one when all rows were read. A row is taken only when
// complete, but those before a fault have been taken by then.
std::string ReadBinary(std::string_view bytes, TableModel& table) {
  Reader reader(bytes);
  int32_t count = 0;
  reader.Read(count);
  // A row takes two bytes and two more for each column, so that a wild count takes no memory.
  size_t most = reader.Left() / (2 + 2 * table.Columns().size());
  // With three columns a row needs at least 8 bytes, so 80 bytes left allow 10 rows even if count
  // says 1000.
  table.Start(std::min(size_t(std::max(count, 0)), most));
  if (count < 0) return "a negative number of rows";
  for (int32_t i = 0; i < count; ++i) {
    if (size_t(i) == most) return "the file ends within a row";
    int16_t length = 0;
    reader.Read(length);
    for (const Column& column : table.Columns())
      column.Field(table.NextRow(), [&](auto& field) { reader.Read(field); });
    if (reader.Fault()) return reader.Fault();
    table.TakeRow();
  }
  // A file too short for the count itself gets here with no rows and the fault set.
  return reader.Fault() ? reader.Fault() : "";
}

std::string WriteBinary(const TableModel& table) {
  Writer writer;
  writer.Write(int32_t(table.Size()));
  for (size_t i = 0; i < table.Size(); ++i) {
    size_t start = writer.bytes.size();
    // Holds the place of the length, which is known only after the columns are written and
    // includes these two bytes.
    writer.Bits(uint16_t(0));
    for (const Column& column : table.Columns())
      column.Field(table.Row(i), [&](const auto& field) { writer.Write(field); });
    size_t length = writer.bytes.size() - start;
    writer.bytes[start] = char(length >> 8);
    writer.bytes[start + 1] = char(length);
  }
  return std::move(writer.bytes);
}

}  // namespace TableTool
