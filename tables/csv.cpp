/*
 * Turns comma-separated text into the rows of a table, and single fields back into text. Reading
 * takes two passes: the first splits the files into lines, matches their headers to columns and
 * multiplies lines whose key counts through a range; the second fills in formulas from left to
 * right and stores the cells. Mistakes are collected while reading goes on, so one run can report
 * many of them. Lines that change a row find it among the keys taken before them, so the order of
 * files and lines matters.
 */
#include "tables/csv.h"

#include <climits>
#include <map>

#include "engine/json.h"
#include "engine/numbers.h"
#include "engine/parts.h"

namespace TableTool {
namespace {

constexpr size_t kLongest = SHRT_MAX - 2;  // what the binary form can hold: bytes of a text, elements of a list

struct Line {
  std::string place;  // "file:line"
  std::vector<std::string> cells;
};

// Cells may be quoted, with "" for a quote; quoted ones may hold commas and line breaks, and so may formulas.
std::vector<Line> SplitLines(const CsvFile& file, bool formulas, std::vector<std::string>& mistakes) {
  std::vector<Line> lines;
  std::string_view text = file.text;
  // This is the UTF-8 byte order mark. Left in, it would become part of the first column's name,
  // and the header would not match.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  int number = 1;
  for (size_t at = 0; at < text.size();) {
    if (text[at] == '#' || text[at] == '\n' || text[at] == '\r') {
      // When no line break follows, find answers npos, and the smaller size - 1 takes the position
      // to the end of the text.
      at = std::min(text.find('\n', at), text.size() - 1) + 1;
      ++number;
      continue;
    }
    Line line{file.name + ":" + std::to_string(number), {""}};
    bool quoted = false, braces = false;
    for (; at < text.size() && (quoted || text[at] != '\n'); ++at) {
      char c = text[at];
      // The place was noted before the cells, so a record with quoted line breaks is reported at
      // the line where it begins.
      if (c == '\n') ++number;
      // A comma between braces stays in its cell, so {a,b} is one cell. Nesting is not counted:
      // the first closing brace ends it.
      if (formulas && (c == '{' || c == '}')) braces = c == '{';
      if (c == '"' && quoted && at + 1 < text.size() && text[at + 1] == '"') {
        line.cells.back() += text[++at];
      } else if (c == '"') {
        quoted = !quoted;
      } else if (c == ',' && !quoted && !braces) {
        line.cells.emplace_back();
      } else if (c != '\r' || quoted) {
        line.cells.back() += c;
      }
    }
    if (quoted) mistakes.push_back(line.place + ": a quote is never closed");
    ++at;
    ++number;
    lines.push_back(std::move(line));
  }
  return lines;
}

// The rows that a key stands for.
struct Range {
  int first = 0, last = 0;
  size_t open = 0, dots = 0, close = std::string::npos;  // where it stands in the cell

  // For "A{1..12:D3}" this finds 1 and 12, and Formula then makes "A{n:D3}" of it. A key without a
  // complete range leaves close at npos and stands for one row with n = 0.
  explicit Range(const std::string& key) {
    dots = key.find("..");
    if (dots == key.npos) return;
    open = key.rfind('{', dots);
    size_t end = key.find('}', dots);
    if (open == key.npos || end == key.npos) return;
    auto from = engine::ParseNumber<int>(key.substr(open + 1, dots - open - 1));
    auto to = engine::ParseNumber<int>(key.substr(dots + 2, std::min(end, key.find(':', dots)) - dots - 2));
    // The difference is taken in 64 bits, because a span such as -2000000000..2000000000 would
    // overflow an int before it could be refused.
    if (!from || !to || *to < *from || int64_t(*to) - *from > 100000)
      throw FormulaError("\"" + key + "\" counts wrongly");
    first = *from;
    last = *to;
    close = end;
  }
  explicit operator bool() const { return close != std::string::npos; }
  // The key of one of its rows, as a formula: {n} or {n:D3}.
  std::string Formula(const std::string& key) const {
    size_t colon = key.find(':', dots);
    std::string form = colon < close ? key.substr(colon, close - colon) : "";
    return key.substr(0, open) + "{n" + form + "}" + key.substr(close + 1);
  }
};

template <class T>
std::string SetValue(T& value, std::string_view text) {
  if constexpr (std::is_same_v<T, std::string>) {
    if (text.size() > kLongest) return "is too long";
    value = text;
  } else if constexpr (std::is_same_v<T, bool>) {
    if (text != "0" && text != "1") return "is neither 0 nor 1";
    value = text == "1";
  } else {
    // A 16-bit field is parsed as an int first, so that the comparison below refuses 40000 instead
    // of storing it as -25536.
    auto number = engine::ParseNumber<std::conditional_t<std::is_same_v<T, int16_t>, int, T>>(text);
    if (!number || T(*number) != *number) return std::is_integral_v<T> ? "is no whole number" : "is no number";
    value = T(*number);
  }
  return "";
}

}  // namespace

std::string SetCell(const Column& column, void* row, std::string_view text) {
  std::string fault;
  auto set = [&]<class T>(T& field) {
    if constexpr (requires { typename T::value_type; } && !std::is_same_v<T, std::string>) {
      field.clear();
      // "2x5|7" becomes 5, 5, 7. An empty text never enters the loop and leaves the list empty.
      while (!text.empty() && fault.empty()) {
        size_t bar = std::min(text.find('|'), text.size());
        std::string_view element = engine::Trimmed(text.substr(0, bar), " ");
        size_t x = element.find_first_not_of("0123456789");
        int times = 1;
        if (x != element.npos && x > 0 && element[x] == 'x') {  // 3x5 is 5|5|5
          times = engine::ParseNumber<int>(element.substr(0, x), 0);
          element.remove_prefix(x + 1);
        }
        typename T::value_type value{};
        fault = times <= 1000 ? SetValue(value, element) : "repeats an element wrongly";
        if (fault.empty()) field.insert(field.end(), size_t(times), value);
        if (bar == text.size()) break;
        text.remove_prefix(bar + 1);
        if (text.empty()) field.emplace_back();  // what ends in | has an empty last element
      }
      if (field.size() > kLongest) fault = "has too many elements";
      if ((column.as == As::Ten && field.size() > 10) || (column.as == As::Two && field.size() > 2))
        fault = "has too many elements";
    } else if constexpr (std::is_same_v<T, std::string>) {
      fault = SetValue(field, text);
    } else if (!engine::Trimmed(text, " ").empty()) {
      fault = SetValue(field, engine::Trimmed(text, " "));
    }
  };
  if (column.as != As::Unkept) column.Field(row, set);
  return fault;
}

std::string CellText(const Column& column, const void* row) {
  std::string text;
  auto add = [&]<class T>(const T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
      text += value;
    } else if constexpr (std::is_floating_point_v<T>) {
      text += engine::ToExactText(value);
    } else {
      text += engine::ToText(int64_t(value));
    }
  };
  if (column.as == As::Unkept) return text;
  column.Field(row, [&]<class T>(const T& field) {
    if constexpr (requires { typename T::value_type; } && !std::is_same_v<T, std::string>) {
      // Bars stand only between elements, so a list of "a" and an empty text gives "a|", which
      // SetCell reads back as the same two.
      for (size_t i = 0; i < field.size(); ++i) {
        if (i) text += '|';
        add.template operator()<typename T::value_type>(field[i]);
      }
    } else {
      add(field);
    }
  });
  return text;
}

std::vector<std::string> ReadCsv(const std::vector<CsvFile>& files, const Formulas* formulas, TableModel& table,
                                 std::vector<std::string>* notes) {
  std::vector<std::string> mistakes;
  struct Row {
    const std::vector<const Column*>* columns;
    Line line;
    int n;
  };
  std::vector<Row> rows;
  // Sized once and never grown, because the rows keep pointers to its elements.
  std::vector<std::vector<const Column*>> headers(files.size());
  const Column& key = table.Columns().front();
  for (size_t f = 0; f < files.size(); ++f) {
    std::vector<Line> lines = SplitLines(files[f], formulas, mistakes);
    if (lines.empty()) continue;
    for (const std::string& name : lines[0].cells) {
      const Column* found = nullptr;
      for (const Column& column : table.Columns())
        if (column.name == engine::Trimmed(name, " ") && column.as != As::Unkept) found = &column;
      if (!found) mistakes.push_back(lines[0].place + ": there is no column " + name);
      // An unknown name still takes its place, as null, so that the cells after it stay under
      // their own columns.
      headers[f].push_back(found);
    }
    if (headers[f].front() != &key) {
      mistakes.push_back(lines[0].place + ": the first column must be the key, " + key.name);
      continue;
    }
    for (size_t i = 1; i < lines.size(); ++i) {
      Line& line = lines[i];
      if (line.cells.size() > headers[f].size()) mistakes.push_back(line.place + ": more cells than columns");
      // Short lines get empty cells at the end, since the second pass finds a cell's column by its
      // position.
      line.cells.resize(headers[f].size());
      try {
        Range range(formulas ? line.cells[0] : "");
        if (range) line.cells[0] = range.Formula(line.cells[0]);
        // Each row of a range gets its own copy of the line, because its formulas are filled in
        // with a different n. The last row takes the line itself.
        for (int n = range.first; n < range.last; ++n) rows.push_back({&headers[f], line, n});
        rows.push_back({&headers[f], std::move(line), range.last});
      } catch (const FormulaError& error) {
        mistakes.push_back(line.place + ": " + error.what());
      }
    }
  }

  table.Start(rows.size());
  std::map<std::string, size_t> keys;  // to the place of their rows
  // A line that stands for many rows says a mistake once.
  auto tell = [](std::vector<std::string>& list, const std::string& place, const std::string& what) {
    // Only the latest message is compared. A place ends in the column's name, so another column of
    // the same line still gets its own message.
    if (list.empty() || !list.back().starts_with(place)) list.push_back(place + what);
  };
  for (Row& row : rows) {
    std::vector<std::string>& cells = row.line.cells;
    // "+12" changes what it fills in of the row 12 above.
    void* target = table.NextRow();
    try {
      // Every name in a key answers the counter, because there are no cells to its left.
      if (formulas) cells[0] = formulas->Fill(cells[0], [&](const std::string&) { return double(row.n); });
    } catch (const FormulaError& error) {
      tell(mistakes, row.line.place + ": " + key.name + " ", error.what());
    }
    bool more = formulas && cells[0].starts_with('+');
    if (more) {
      // Taking off the + also gives the loop below the plain key, which it writes into the found
      // row once more.
      auto above = keys.find(cells[0].erase(0, 1));
      if (above == keys.end()) {
        mistakes.push_back(row.line.place + ": there is no row " + cells[0] + " above");
        continue;
      }
      target = const_cast<void*>(table.Row(above->second));
    }
    size_t at = 0;
    auto names = [&](const std::string& name) {
      if (name == "n") return double(row.n);
      // Cells to the left already hold their results, so formulas can build on one another. A
      // blank one has no number: neither the column's default nor, on a + line, the value of the
      // row above is used.
      for (size_t i = 0; i < at; ++i)
        if ((*row.columns)[i] && name == (*row.columns)[i]->name)
          if (auto value = engine::ParseNumber<double>(cells[i])) return *value;
      throw FormulaError("there is no number " + name);
    };
    for (; at < cells.size(); ++at) {
      const Column* column = (*row.columns)[at];
      if (!column || (more && cells[at].empty())) continue;
      std::string place = row.line.place + ": " + column->name + " ";
      try {
        if (formulas && cells[at].find('{') != std::string::npos) cells[at] = formulas->Fill(cells[at], names);
        std::string fault = IsUtf8(cells[at]) ? SetCell(*column, target, cells[at]) : "is no UTF-8 text";
        if (!fault.empty()) tell(mistakes, place, "\"" + cells[at] + "\" " + fault);
      } catch (const FormulaError& error) {
        tell(mistakes, place, error.what());
      }
      // With the added bars one search finds a whole element: "1|2|3" matches and "12" does not.
      if (notes && column->kind == Kind::Float && ("|" + cells[at] + "|").find("|2|") != std::string::npos)
        tell(*notes, place, "2 is stored as the next number above it");
    }
    if (more) continue;
    // Before TakeRow the size is the index of this very row, which is what a later + line needs to
    // find it.
    if (!keys.emplace(cells[0], table.Size()).second) mistakes.push_back(row.line.place + ": a second row " + cells[0]);
    table.TakeRow();
  }
  return mistakes;
}

}  // namespace TableTool
