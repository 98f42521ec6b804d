// The JSON form: {"_BeanList": [{"Id": 1, …}, …]}. What a column accepts is told by its As.
#include <cmath>

#include "engine/json.h"
#include "engine/numbers.h"
#include "tables/model.h"

namespace TableTool {
namespace {

using engine::Json;

// Texts come back without quotes, fractions through ToText, and the rest as JSON writes it, such
// as 12, true or null. It feeds text columns and number parsing as well as the error messages.
std::string TextForm(const Json& value) {
  if (value.IsText()) return value.Text();
  return value.IsNumber() && !value.IsInteger() ? engine::ToText(value.Number()) : engine::WriteJson(value);
}

// --- one scalar; false when the value does not do ---

template <class T>
bool Parse(const std::string& text, T& field) {
  // A short is parsed as an int first, and the conversion by To then has its own say in whether
  // the value does.
  auto number = engine::ParseNumber<std::conditional_t<std::is_same_v<T, int16_t>, int, T>>(text);
  return number && Json(*number).To(field);
}

// Parsed has to be tested first, because the later branches let null and truth values through as 0
// and 1. For the other forms fractions are rounded: 2.5 reads as 2 and 3.5 as 4.
template <class T>
requires std::is_integral_v<T>
bool Read(const Json& value, As as, T& field) {
  if (as == As::Parsed) return !value.IsNull() && Parse(TextForm(value), field);
  if (value.IsText()) return Parse(value.Text(), field);
  if (value.IsNull() || value.IsBool()) {
    field = value.Bool();
    return true;
  }
  // Halves go to the even neighbour.
  return value.IsInteger() ? value.To(field) : value.IsNumber() && Json(std::nearbyint(value.Number())).To(field);
}

bool Read(const Json& value, As, bool& field) { return value.To(field); }

template <class T>
requires std::is_floating_point_v<T>
bool Read(const Json& value, As as, T& field) {
  if (as == As::Double && (value.IsNull() || value.IsBool())) {
    field = value.Bool();
    return true;
  }
  return value.IsText() ? Parse(value.Text(), field) : value.To(field);
}

bool Read(const Json& value, As as, std::string& field) {
  // This form cannot fail, so it comes before the test that turns null, lists and objects away.
  if (as == As::TextOrNone) {
    field = value.Text();
    return true;
  }
  if (as == As::TextOrBlank && value.IsNull()) {
    field = " ";
    return true;
  }
  if (value.IsNull() || value.IsList() || value.IsObject()) return false;
  field = TextForm(value);
  return true;
}

template <class T>
bool Read(const Json& value, As as, std::vector<T>& list) {
  size_t fixed = as == As::Ten ? 10 : as == As::Two ? 2 : 0;
  if (!value.IsList() || (fixed && value.Items().size() > fixed)) return false;
  // The list gets its full length before reading, so [1, 2] in a column of Ten becomes 1, 2 and
  // eight zeros.
  list.assign(fixed ? fixed : value.Items().size(), T());
  for (size_t i = 0; i < value.Items().size(); ++i) {
    // Read needs a real T&, which an element of std::vector<bool> cannot give, hence the local.
    // Double lets null and truth values count as numbers in float lists too.
    T element{};
    if (!Read(value.Items()[i], std::is_same_v<T, std::string> ? As::Usual : As::Double, element)) return false;
    list[i] = std::move(element);
  }
  return true;
}

}  // namespace

std::string ReadJson(std::string_view text, TableModel& table) {
  // Clears the table first, so that text which is no JSON or has no row list leaves it empty.
  table.Start(0);
  std::string error;
  auto json = engine::ParseJson(text, &error);
  if (!json) return error;
  const Json& rows = (*json)["_BeanList"];
  if (!rows.IsList()) return "there is no list \"_BeanList\"";
  table.Start(rows.Items().size());
  for (const Json& row : rows.Items()) {
    for (const Column& column : table.Columns()) {
      const Json* value = row.Find(column.json);
      // The field keeps the default that its record was built with.
      if (!value && column.as == As::IfGiven) continue;
      bool isKey = &column == &table.Columns().front();
      // A text key must be a JSON text, although other text columns also take numbers. An unkept
      // column must hold a truth value.
      bool good = value && (column.as != As::Unkept || value->IsBool()) &&
                  (!isKey || column.kind != Kind::Text || value->IsText());
      // An unkept column has the offset of the record itself, so writing through it would
      // overwrite the first bytes of the row.
      if (good && column.as != As::Unkept)
        column.Field(table.NextRow(), [&](auto& field) { good = Read(*value, column.as, field); });
      if (!good)
        return "row " + std::to_string(table.Size() + 1) + ", " + column.json +
               (value ? ": " + TextForm(*value).substr(0, 40) + " does not do" : " is missing");
    }
    // A row counts once all its columns are read; one that fails halfway stays outside Size().
    table.TakeRow();
  }
  return "";
}

std::string WriteJson(const TableModel& table) {
  // One row a line, so that changes can be read.
  std::string text = "{\"_BeanList\": [";
  for (size_t i = 0; i < table.Size(); ++i) {
    Json::Object row;
    for (const Column& column : table.Columns()) {
      // ReadJson insists on a truth value here, so one is written although no field holds it.
      if (column.as == As::Unkept) {
        row.emplace_back(column.json, false);
      } else {
        column.Field(table.Row(i), [&](const auto& field) { row.emplace_back(column.json, engine::JsonFrom(field)); });
      }
    }
    text += (i ? ",\n" : "\n") + engine::WriteJson(Json(std::move(row)));
  }
  return text + "\n]}\n";
}

}  // namespace TableTool
