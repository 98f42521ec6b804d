// The pictures of the game by what they show: each kind has its atlas, and its rule for a sprite's name.
// None where there is no such picture.
#pragma once

#include <string>

#include "engine/numbers.h"
#include "media/resource_manager.h"
#include "tables/reward.h"

namespace SpriteManager {

using Picture = std::shared_ptr<engine::Sprite>;

// Sprites are called by name, or by an id written out.
struct Name : std::string {
  Name(int id) : std::string(engine::ToText(id)) {}
  template <class Text>
  requires std::constructible_from<std::string, const Text&> Name(const Text& name) : std::string(name) {}
};

inline Picture GetUICommon(const Name& name) { return ResourceManager::GetSprite("uicommon", name); }
inline Picture GetMain(const Name& name) { return ResourceManager::GetSprite("mainui", name); }
inline Picture GetBattle(const Name& name) { return ResourceManager::GetSprite("battleuis", name); }
inline Picture GetSkillIcon(const Name& icon) { return ResourceManager::GetSprite("skillicon", icon); }
inline Picture GetCard(const Name& name) { return ResourceManager::GetSprite("cardui", name); }
inline Picture GetCharUI(const Name& name) { return ResourceManager::GetSprite("charui", name); }
inline Picture GetBookUI(const Name& name) { return ResourceManager::GetSprite("bookui", name); }
inline Picture GetEquip(const Name& name) { return ResourceManager::GetSprite("equips", name); }
inline Picture GetHeroIcon(const Name& name) { return ResourceManager::GetSprite("heroicon", name); }
inline Picture GetHumanIcon(const Name& name) { return ResourceManager::GetSprite("humanicon", name); }
inline Picture GetSuperIcon(const Name& name) { return ResourceManager::GetSprite("supericon", name); }

// By the icon of a skill's row.
Picture GetSkillIconByID(int skillid);
Picture GetHeroSkillIcon(int skillid);

Picture GetUICommonCurrency(TableTool::CurrencyType type);  // gold where a kind has none

// The map that is being played has a style of four digits, and pictures of its own.
std::string GetStylePrefix();
Picture GetMap(const Name& name);

// Pictures with words on them, one for each language that has any: English for the others. A card's atlas follows from
// the equipment id that it is named by.
enum class SpriteType { MainUI, CardUI };
Picture DynamicGetSprite(SpriteType type, const Name& name);

}  // namespace SpriteManager
