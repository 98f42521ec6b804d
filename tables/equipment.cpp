/*
 * Answers which items there are and what they give, from the rows of the item table. Init sorts
 * ids into lists by quality and into one of upgrade materials; the random draws read those lists,
 * so it has to run before them, while the other queries go to the rows directly. Values take one
 * path: AttributesAt reads the base attributes and adds the growth of the level, then the screen
 * versions put the hero's bonus on top and reword what pets give. An unknown id gives an empty
 * list or 0.
 */
#include "tables/equipment.h"

#include "core/attribute_doors.h"
#include "core/chance.h"
#include "core/const_string.h"
#include "core/math_vyx.h"
#include "core/screen_doors.h"
#include "core/text.h"

namespace TableTool {

using GoodData = Goods_goods::GoodData;
using GoodShowData = Goods_goods::GoodShowData;
using Vyx::Util::Utils::FormatString;

namespace {

int Draw(const std::vector<int>& ids) { return ids.empty() ? 0 : ids[size_t(GameLogic::Random(0, int(ids.size())))]; }

std::vector<GoodData> AttributesAt(const Equip_equip& row, int level) {
  std::vector<GoodData> attributes;
  for (size_t i = 0; i < row.Attributes.size(); ++i) {
    GoodData& data = attributes.emplace_back(Goods_goods::GetGoodData(row.Attributes[i]));
    // AttributesUp may be shorter than Attributes; an attribute without an entry there keeps its
    // base value at every level.
    int64_t growth = i < row.AttributesUp.size() ? row.AttributesUp[i] : 0;
    // Percents are held in hundredths of a percent but grow by whole percents, hence the 100: at
    // level 3 a growth of 5 adds 10 to a plain value and 1000 to a percent.
    data.value += (level - 1) * growth * (data.percent ? 100 : 1);
  }
  return attributes;
}

// The bonus is a fraction on top of the whole value: 200 with 0.5 becomes 300.
int64_t WithBonus(int64_t value, float up) { return engine::ToLong(float(value) * (up + 1)); }

// What a pet item gives goes to the pet, unless it is marked as the pet's own anyway: the name says so.
void NamePet(const Equip_equip& row, std::string_view type, GoodShowData& show) {
  if (row.IsBaby() && type.find(ConstString::EquipBabyAttribute) == type.npos)
    show.goodType = core::Ask<core::Texts>().GetLanguageByTID("Attr_BabyParentContent", {show.goodType});
}

}  // namespace

void Equip_equipModel::Init() {
  for (const Equip_equip& row : GetAllBeans()) {
    // Init only appends, so running it again on the same model would enter each id twice.
    if (!row.Overlying) mQualities_[row.Quality].push_back(row.Id);
    // Tickets and seals are counted too, but no monster drops them as experience.
    if (row.Overlying && row.PropType != eConsumables) mEquipExps_.push_back(row.Id);
  }
}

const std::vector<int>* Equip_equipModel::GetQuality(int quality) const {
  auto found = mQualities_.find(quality);
  // The pointer leads into the model's own map, so callers neither own nor free it. A quality gets
  // its list with its first item, so a list that is found is never empty.
  return found == mQualities_.end() ? nullptr : &found->second;
}
int Equip_equipModel::RandomByQuality(int quality) const {
  const std::vector<int>* ids = GetQuality(quality);
  return ids ? Draw(*ids) : 0;
}
int Equip_equipModel::RandomEquipExp() const { return Draw(mEquipExps_); }

std::vector<GoodData> Equip_equipModel::GetEquipAttributes(int equipId, int level) const {
  const Equip_equip* row = GetBeanById(equipId);
  return row ? AttributesAt(*row, level) : std::vector<GoodData>();
}

float Equip_equipModel::GetUpPercent(int equipId) const {
  const Equip_equip* row = GetBeanById(equipId);
  return row ? core::Ask<core::Attributes>().SelfAttributeShow()->GetUpPercent(row->Position) : 0;
}

std::vector<GoodShowData> Equip_equipModel::GetEquipShowAttrs(int equipId, int level, float up) const {
  std::vector<GoodShowData> shown;
  const Equip_equip* row = GetBeanById(equipId);
  if (!row) return shown;
  // The level is limited before the growth is worked out, and the bonus comes last, so it raises
  // base and growth alike.
  for (GoodData& data : AttributesAt(*row, Vyx::Util::MathVyx::Clamp(level, 0, row->MaxLevel))) {
    data.value = WithBonus(data.value, up);
    NamePet(*row, data.goodType, shown.emplace_back(Goods_goods::GetGoodShowData(data)));
  }
  return shown;
}

std::vector<std::string> Equip_equipModel::GetEquipAttributesNext(int equipId, int level, float up) const {
  std::vector<std::string> texts;
  const Equip_equip* row = GetBeanById(equipId);
  if (!row) return texts;
  std::vector<GoodData> now = AttributesAt(*row, level), next = AttributesAt(*row, level + 1);
  for (size_t i = 0; i < now.size(); ++i) {
    bool percent = now[i].percent;
    // For plain values both levels get the bonus before they are subtracted, so the text matches
    // the step between the two totals: 100 and 120 with 0.5 become 150 and 180, which gives "+
    // 30".
    int64_t more =
        percent ? (next[i].value - now[i].value) / 100 : WithBonus(next[i].value, up) - WithBonus(now[i].value, up);
    texts.push_back(more ? FormatString(percent ? "+ {0}%" : "+ {0}", more) : "");
  }
  return texts;
}

std::vector<int> Equip_equipModel::GetSkills(int equipId) const {
  std::vector<int> skills;
  // An entry that parses as a whole number is a skill id. GetEquipAddAttributes makes the same
  // test the other way round, so each entry lands in exactly one of the two lists; change both
  // together, and GetEquipShowAddAttributes with them.
  if (const Equip_equip* row = GetBeanById(equipId))
    for (const std::string& text : row->AdditionSkills)
      if (auto skill = engine::ParseNumber<int>(text)) skills.push_back(*skill);
  return skills;
}

std::vector<std::string> Equip_equipModel::GetEquipAddAttributes(int equipId) const {
  std::vector<std::string> modifiers;
  if (const Equip_equip* row = GetBeanById(equipId))
    for (const std::string& text : row->AdditionSkills)
      if (!engine::ParseNumber<int>(text)) modifiers.push_back(text);
  return modifiers;
}

std::vector<std::string> Equip_equipModel::GetEquipShowAddAttributes(int equipId) const {
  std::vector<std::string> texts;
  const Equip_equip* row = GetBeanById(equipId);
  if (!row) return texts;
  for (const std::string& text : row->AdditionSkills) {
    if (auto skill = engine::ParseNumber<int>(text)) {
      // The text id is built from the skill id, so skill 1200 looks up "技能描述1200".
      texts.push_back(core::Ask<core::Texts>().GetLanguageByTID(FormatString("技能描述{0}", *skill)));
    } else {
      GoodShowData show = Goods_goods::GetGoodShowData(text);
      NamePet(*row, text, show);
      texts.push_back(show.ToString());
    }
  }
  return texts;
}

std::vector<int> Equip_equipModel::GetListByPosition(int position) const {
  std::vector<int> ids;
  for (const Equip_equip& row : GetAllBeans())
    if (row.Position == position) ids.push_back(row.Id);
  return ids;
}

int Equip_equipModel::GetAttributeAllCount(int equipId) const {
  const Equip_equip* row = GetBeanById(equipId);
  return row ? int(row->Attributes.size() + row->Skills.size()) : 0;
}

std::vector<int> Equip_equipModel::GetFiches(int PropType, int Quality) const {
  std::vector<int> ids;
  for (const Equip_equip& row : GetAllBeans())
    if (row.PropType == PropType && row.Quality == Quality) ids.push_back(row.Id);
  return ids;
}

}  // namespace TableTool
