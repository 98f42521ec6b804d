/*
 * Turns what the game wants to show into an atlas and a sprite name, and lets ResourceManager find
 * the picture. Skills go through the icon in their table row, currencies through a fixed list,
 * maps through the style of the current room, and pictures with words through the language that is
 * set. Nothing is kept here between calls.
 */
#include "media/sprite_manager.h"

#include "core/report.h"
#include "core/run_doors.h"
#include "media/language_manager.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tables/skills.h"

using namespace TableTool;

namespace SpriteManager {
namespace {

Picture OfSkill(const char* atlas, int skillid) {
  const Skill_skill* row = Tables().Skill_skill().GetBeanById(skillid);
  return row ? ResourceManager::GetSprite(atlas, engine::ToText(row->SkillIcon)) : nullptr;
}

struct Currency {
  CurrencyType type;
  const char* name;
  bool drawn = true;  // as the sprite "Currency_" + name
};
constexpr Currency kCurrencies[] = {
    {Gold, "Gold"},
    {Diamond, "Diamond"},
    {Key, "Key"},
    {Reborn, "Reborn", false},
    {DiamondBoxNormal, "DiamondBoxNormal"},
    {DiamondBoxLarge, "DiamondBoxLarge"},
    {FicheBoxNormal, "FicheBoxNormal"},
    {FicheBoxLarge, "FicheBoxLarge"},
    {CurrencyType(103), "Equip_Random_Quality_3"},
    {CurrencyType(104), "Equip_Random_Quality_4"},
    {CurrencyType(105), "Equip_Random_Quality_5"},
    {CurrencyType(106), "Equip_Random_Quality_6"},
    {CurrencyType(107), "Equip_Random_Quality_7"},
    {EquipExp_Random, "EquipExp_Random"},
};

}  // namespace

Picture GetSkillIconByID(int skillid) { return OfSkill("skillicon", skillid); }
Picture GetHeroSkillIcon(int skillid) { return OfSkill("heroSkillicon", skillid); }

Picture GetUICommonCurrency(CurrencyType type) {
  // Starts as the number, so that a kind missing from the list is reported by it. One that is
  // listed but not drawn, such as Reborn, is reported by its name. Both end with the gold picture.
  std::string name = engine::ToText(int(type));
  for (const Currency& one : kCurrencies) {
    if (one.type != type) continue;
    if (one.drawn) return GetUICommon(std::string("Currency_") + one.name);
    name = one.name;
  }
  core::Reported("SpriteManager", "GetUICommonCurrency[{0}] is not in ConstString.PropPath", name);
  return GetUICommon("Currency_Gold");
}

std::string GetStylePrefix() {
  const core::RunState& run = core::Ask<core::RunState>();
  // Without rooms there is no id to look up, so a fixed style keeps GetMap's atlas name complete.
  if (!run.HasRooms()) return "0101";
  return Tables().Stage_Level_stagechapter().GetStyleString(run.GetCurrentRoomID());
}

Picture GetMap(const Name& name) { return ResourceManager::GetSprite("map" + GetStylePrefix(), name); }

Picture DynamicGetSprite(SpriteType type, const Name& name) {
  std::string language = LanguageManager::Get().GetLanguageString();
  if (language != "CN_s" && language != "CN_t") language = "EN";
  std::string atlas = "dynamicui";
  if (type == SpriteType::CardUI) {
    // For 1010203 the remainder is 203 and the quotient 2, so the atlas is dynamicui_2card. A name
    // that is no number counts as 0.
    atlas += "_" + engine::ToText(engine::ParseNumber(name, 0) % 10000 / 100) + "card";
  }
  return ResourceManager::GetSprite(atlas, name + "_" + language);
}

}  // namespace SpriteManager
