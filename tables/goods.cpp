/*
 * Parses modifier texts such as "Attack + 100" into GoodData, applies them to an entity through
 * Bodies, and turns them back into text for the screens. GetGoods walks the list from
 * DealGoodsData, for which ReadOnce parses the texts of the row on first use and keeps the result
 * in the row itself.
 */
#include "tables/goods.h"

#include <cmath>

#include "core/math_vyx.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "core/text.h"
#include "tables/doors.h"

namespace TableTool {

using GoodData = Goods_goods::GoodData;
using Vyx::Util::Utils::FormatString;

namespace {

const std::vector<GoodData>& ReadOnce(const std::vector<std::string>& texts, std::vector<GoodData>& list) {
  // An empty list stands for "not read yet". Even a bad text adds an entry, so a row with texts is
  // parsed once, and texts changed after that no longer reach the list.
  if (list.empty())
    for (const std::string& text : texts) list.push_back(Goods_goods::GetGoodData(text));
  return list;
}

void Report(std::string_view text) {
  core::Reported("Goods_goods_Extra", "GetGoodData(string str)[{0}] is invalid, is a blank missing or one too many?",
                 text);
}

}  // namespace

std::string GoodData::ToString() const { return FormatString("GoodData:{0} {1}", goodType, value); }

int Goods_goods::GetSymbol(std::string_view sign) { return sign == "+" ? 1 : sign == "-" ? -1 : 0; }

GoodData Goods_goods::GetGoodData(std::string_view text) {
  std::string_view tokens[3];
  size_t count = 0;
  // The count ends as the number of blanks, not of tokens: "Attack + 100" gives 2. Tokens after
  // the third still raise it but are not stored, so the array is not overrun.
  for (std::string_view rest = text;; ++count) {
    size_t blank = rest.find(' ');
    if (count < 3) tokens[count] = rest.substr(0, blank);
    if (blank == rest.npos) break;
    rest.remove_prefix(blank + 1);
  }
  auto number = engine::ParseNumber<float>(tokens[2]);
  if (count != 2 || !number) Report(text);
  if (!number) return {};

  GoodData data;
  data.goodType = tokens[0];
  data.percent = tokens[0].find('%') != tokens[0].npos;
  // In 32-bit floats, so that 0.29 percent are 29 and not 28.
  int64_t magnitude = engine::ToLong(data.percent ? *number * 100 : *number);
  // Unsigned multiplication wraps where signed would be undefined: -1 times 100 comes back as
  // -100. A sign other than "+" and "-" makes the value 0.
  data.value = int64_t(uint64_t(GetSymbol(tokens[1])) * uint64_t(magnitude));
  return data;
}

Goods_goods::GoodShowData Goods_goods::GetGoodShowData(const GoodData& data) {
  GoodShowData show;
  show.iconname = "Attr_" + data.goodType;
  show.goodType = core::Ask<core::Texts>().GetLanguageByTID(show.iconname);
  show.symbol = data.value >= 1 ? "+" : "-";
  int64_t magnitude = Vyx::Util::MathVyx::Abs(data.value);
  // The sign is already in symbol, so this takes the magnitude: 750 hundredths become "7.5%".
  show.value = data.percent ? engine::ToText(float(magnitude) / 100) + "%" : engine::ToText(magnitude);
  return show;
}

std::string Goods_goods::GoodDataToString(const GoodData& data) {
  float magnitude = std::fabs(float(data.value));
  return FormatString("{0} {1} {2}", data.goodType, data.value >= 1 ? "+" : "-", magnitude);
}

void Goods_goods::GetAttribute(EntityBase& entity, const GoodData& data) {
  core::Ask<Bodies>().ExcuteAttributes(entity, data.goodType, data.value, data.percent);
}

const std::vector<GoodData>& Goods_goods::DealGoodsData() const { return ReadOnce(Args, list_); }
const std::vector<GoodData>& Goods_food::DealGoodsData() const { return ReadOnce(Values, list_); }

void Goods_goods::GetGoods(EntityBase& entity) const {
  for (const GoodData& data : DealGoodsData()) GetAttribute(entity, data);
}
void Goods_food::GetGoods(EntityBase& entity) const {
  for (const GoodData& data : DealGoodsData()) Goods_goods::GetAttribute(entity, data);
}

}  // namespace TableTool
