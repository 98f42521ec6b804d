/*
 * Answers what one piece of equipment is, costs, gives and is called, by looking up its EquipID
 * and Level in the tables. Most answers start from data(), fetched anew at each call, so a changed
 * id or level shows at once. Costs come from the Equip_Upgrade row of the current level. EquipWear
 * passes the attributes to the hero, while GetBabyAttributes picks out those meant for a pet. The
 * texts are found through keys built from the id or the quality.
 */
#include "save/equip_one.h"

#include "core/attribute_doors.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "save/equips.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "tables/equipment.h"
#include "tables/general.h"
#include "tables/model.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

using engine::Colour;
using TableTool::DropData;
using TableTool::Equip_equip, TableTool::Equip_Upgrade, TableTool::Goods_goods;
using GoodData = Goods_goods::GoodData;
using Vyx::Util::Utils::FormatString;

constexpr int kPet = 6, kGolden = 5;
constexpr std::string_view kOfPet = "EquipBaby:";

// Reads one column of a row that may be missing. An id unknown to the table thus gives 0, or the
// given default, instead of a null access.
template <class T>
T Of(const Equip_equip* row, T Equip_equip::*column, T otherwise = {}) {
  return row ? row->*column : otherwise;
}

std::string Text(std::string_view format, int number) {
  return core::Ask<core::Texts>().GetLanguageByTID(FormatString(format, number));
}

// The first id of a row of qualities: 1010203 belongs to 1010201.
int FirstOf(int id) { return id - id % 100 + 1; }

}  // namespace

Colour QualityColors(int quality) {
  static constexpr Colour colours[] = {Colour::Hex(0xE2E2E2), Colour::Hex(0xE2E2E2), Colour::Hex(0x69D963),
                                       Colour::Hex(0x3ABFE3), Colour::Hex(0xD76CFF), Colour::Hex(0xD76CFF),
                                       Colour::Hex(0xFEE411), Colour::Hex(0xFFEB0E)};
  // Qualities outside 0 to 7 take the nearest end, so the range must match the eight colours
  // above.
  return colours[std::clamp(quality, 0, 7)];
}

const Equip_equip* EquipOne::data() const { return Tables().Equip_equip().GetBeanById(EquipID); }

bool EquipOne::Overlying() const { return Of(data(), &Equip_equip::Overlying) != 0; }
TableTool::EquipType EquipOne::PropType() const {
  // Without a row the type is eAll, not 0 as for the other columns.
  return TableTool::EquipType(Of(data(), &Equip_equip::PropType, int(TableTool::eAll)));
}
int EquipOne::Position() const { return Of(data(), &Equip_equip::Position); }
int EquipOne::Quality() const { return Of(data(), &Equip_equip::Quality); }
// The next quality is the next id: 1010203 can rise only if the table has 1010204.
bool EquipOne::QualityCanUp() const { return Tables().Equip_equip().GetBeanById(EquipID + 1) != nullptr; }
Colour EquipOne::qualityColor() const { return QualityColors(Quality()); }
// Things marked Overlying keep their own id; for the others all qualities share the first id of
// their hundred.
int EquipOne::IdBase() const { return Overlying() ? EquipID : FirstOf(EquipID); }
int EquipOne::EquipIcon() const { return Of(data(), &Equip_equip::EquipIcon); }
int EquipOne::IconBase() const { return Overlying() ? EquipIcon() : FirstOf(EquipIcon()); }
std::string EquipOne::TypeIcon() const { return Overlying() ? "" : FormatString("equip_type_{0}", Position()); }
// A fiche can have the pet position too, and is no pet.
bool EquipOne::IsBaby() const { return Position() == kPet && PropType() != TableTool::eFiche; }
bool EquipOne::ShowQualityGoldImage() const { return !Overlying() && Quality() == kGolden; }

int EquipOne::CurrentMaxLevel() const { return Of(data(), &Equip_equip::MaxLevel); }
int EquipOne::NeedMatID() const { return Of(data(), &Equip_equip::UpgradeNeed); }
int EquipOne::BreakNeed() const { return Of(data(), &Equip_equip::BreakNeed); }

const Equip_Upgrade* EquipOne::Upgrade(const char* asking) const {
  auto* row = Tables().Equip_Upgrade().GetBeanById(Level);
  if (!row) core::Reported("LocalSave_Equip", "{0} level:{1} is not in excel.", asking, Level);
  return row;
}
int EquipOne::NeedMatCount() const {
  auto* row = Upgrade("NeedMatCount");
  // A level without a row asks for 9999, so any smaller stock falls short. NeedGold answers 0 in
  // the same case.
  return row ? row->UpMaterials : 9999;
}
int EquipOne::NeedGold() const {
  auto* row = Upgrade("NeedGold");
  return row ? row->UpCoins : 0;
}
int EquipOne::HaveMatCount() const {
  EquipRef material = GetPropByID(NeedMatID());
  return material ? material->Count : 0;
}
std::string EquipOne::NeedMatUniqueID() const {
  EquipRef material = GetPropByID(NeedMatID());
  return material ? material->UniqueID : "";
}
bool EquipOne::GoldEnough() const { return GetGold() >= NeedGold(); }
// Gold is not part of this; GoldEnough answers for it separately.
bool EquipOne::CanLevelUp() const { return data() && !Overlying() && !IsMax() && CountEnough(); }
bool EquipOne::CanCombine() const { return Equip_can_combine(*this); }

// Adds to the list what raising this piece to its level has cost, in gold and material.
void EquipOne::CombineReturn(std::vector<DropData>& list) const {
  int64_t coins = 0, materials = 0;
  for (const Equip_Upgrade& row : Tables().Equip_Upgrade().GetAllBeans()) {
    // Each row holds the price of leaving its level: level 4 gives back rows 1, 2 and 3, and level
    // 1 gives back nothing.
    if (row.LevelId < 1 || row.LevelId >= Level) continue;
    coins += row.UpCoins;
    materials += row.UpMaterials;
  }
  auto add = [&](TableTool::PropType type, int id, int64_t count) {
    if (count <= 0) return;
    // Joins an entry of the same type and id, so several pieces can share one list: 300 gold and
    // then 200 make a single entry of 500.
    auto found = std::find_if(list.begin(), list.end(), [&](auto& one) { return one.type == type && one.id == id; });
    // The insertion may move the list's storage, so the iterator has to be taken anew from
    // emplace.
    if (found == list.end()) found = list.emplace(found, type, id, 0);
    found->count = engine::ToInt(double(found->count + count));
  };
  add(TableTool::PropType::eCurrency, TableTool::Gold, coins);
  add(TableTool::PropType::eEquip, NeedMatID(), materials);
}

void EquipOne::EquipWear(core::AttributeSet& hero) const {
  auto& table = Tables().Equip_equip();
  // Read once before anything is applied, so this piece's own attributes don't change its factor.
  // An answer of 0.5 makes the factor 1.5 and turns a value of 200 into 300.
  float factor = 1 + hero.GetUpPercent(Position());
  for (const GoodData& one : table.GetEquipAttributes(EquipID, Level)) {
    hero.Excute(one.goodType, engine::ToLong(factor * float(one.value)), one.percent);
  }
  // The additional attributes go in as the table has them, without the factor.
  for (const std::string& text : table.GetEquipAddAttributes(EquipID)) {
    GoodData one = Goods_goods::GetGoodData(text);
    hero.Excute(one.goodType, one.value, one.percent);
  }
}

std::vector<int> EquipOne::GetSkills() const { return Tables().Equip_equip().GetSkills(EquipID); }

// Takes both kinds of attributes, as EquipWear does, but keeps only those marked for the pet and
// returns them without the mark: "EquipBaby:X" becomes "X".
std::vector<GoodData> EquipOne::GetBabyAttributes() const {
  auto& table = Tables().Equip_equip();
  auto all = table.GetEquipAttributes(EquipID, Level);
  for (const std::string& text : table.GetEquipAddAttributes(EquipID)) all.push_back(Goods_goods::GetGoodData(text));
  std::erase_if(all, [](GoodData& one) {
    size_t mark = one.goodType.find(kOfPet);
    if (mark != std::string::npos) one.goodType.erase(mark, kOfPet.size());
    return mark == std::string::npos;
  });
  return all;
}

std::string EquipOne::GetAttName(int index) const {
  // Level 1 is enough here, since only the type is used and not the value.
  auto all = Tables().Equip_equip().GetEquipAttributes(EquipID, 1);
  if (index < 0 || size_t(index) >= all.size()) return {};
  return core::Ask<core::Texts>().GetLanguageByTID("Attr_" + all[size_t(index)].goodType);
}

std::string EquipOne::GetCurrentAttributeString(int index) const {
  auto all = Tables().Equip_equip().GetEquipAttributes(EquipID, Level);
  if (index < 0 || size_t(index) >= all.size()) return {};
  const GoodData& one = all[size_t(index)];
  const char* sign = one.value < 0 ? "-" : "+";
  // The sign is written separately, so the number itself must be without one. Percentages are kept
  // in hundredths: 750 stands for 7.5 percent.
  int64_t size = std::abs(one.value);
  return one.percent ? FormatString("{0}{1}%", sign, float(size) / 100) : FormatString("{0}{1}", sign, size);
}

// The key uses IdBase, so 1010201 and 1010203 have the same name unless they are marked Overlying;
// NameString adds the quality.
std::string EquipOne::NameOnlyString() const { return Text("装备名称{0}", IdBase()); }
std::string EquipOne::NameString() const {
  if (Overlying() || Quality() < 1) return NameOnlyString();
  return core::Ask<core::Texts>().GetLanguageByTID("equip_name_quality", {QualityString(), NameOnlyString()});
}
std::string EquipOne::QualityString() const { return Quality() < 1 ? "" : Text("equip_quality_{0}", Quality()); }
std::string EquipOne::InfoString() const { return Text("装备描述{0}", IdBase()); }
std::string EquipOne::SpecialInfoString() const {  // few things have one
  constexpr std::string_view kSpecial = "装备特性描述{0}";
  auto& texts = Tables().Language_lauguage();
  // The language table is asked first, so a thing without such a text gives an empty string and no
  // lookup of a missing key.
  return texts.GetBeanById(FormatString(kSpecial, IdBase())) ? Text(kSpecial, IdBase()) : "";
}
std::string EquipOne::ToString() const {
  return FormatString("UniqueID:{0} EquipID:{1} Level:{2}", UniqueID, EquipID, Level);
}

}  // namespace LocalSave
