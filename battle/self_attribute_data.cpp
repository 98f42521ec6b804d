/*
 * Gathers the hero's numbers from its character, fixed bonuses, worn cards and equipment. Build
 * makes attribute anew, then InitCards sorts each text of a card into a bonus of the run, a change
 * of attribute or a modifier kept for level-ups. Equipment comes last, as it reads the percentages
 * that the cards have raised.
 */
#include "battle/self_attribute_data.h"

#include <array>

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/ask.h"
#include "core/const_string.h"
#include "core/run_doors.h"
#include "save/cards.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/heroes.h"
#include "tables/registry.h"
#include "tables/skills.h"

namespace GoodsType = ConstString::GoodsType;
using TableTool::Goods_goods;

namespace {
constexpr int kHealth = 600, kBeginnersHealth = 9999;
}

void SelfAttributeData::Init() {
  // Who still learns shall not die in the first rooms, nor who has nothing to choose from yet.
  const bool ownsNothing = LocalSave::GetHaveEquips(true).size() <= 1 && !LocalSave::KnowsHowToPlay();
  const bool beginner = ownsNothing || core::Ask<battle::Guide>().GetNeedGuide();
  Build(0, beginner ? kBeginnersHealth : kHealth);
}
// Nobody's numbers fall with the second thing that they find.
void SelfAttributeData::InitShown(int hero) { Build(hero, kHealth); }

void SelfAttributeData::Build(int hero, int moreHealth) {
  // A new set replaces the old one, so health and attack from an earlier build cannot add up with
  // those given here.
  attribute = EntityAttributeBase(hero ? hero : LocalSave::mHeroData().Current().heroID);
  attribute.Excute(GoodsType::HPMax, moreHealth);
  attribute.Excute(GoodsType::Attack, 150);
  InitCards();
  LocalSave::Equip_Attribute2(*this);  // after the cards: they raise what equipment gives
}

void SelfAttributeData::InitCards() {
  levelups.clear();
  const auto& table = Tables().Skill_slotout();
  for (const LocalSave::CardOne* card : LocalSave::GetWearCards()) {
    for (std::string& text : table.GetAttributes(card->CardID, card->level)) {
      Goods_goods::GoodData data = Goods_goods::GetGoodData(text);
      // The order decides. A bonus of the run is taken first, then attribute may take the text,
      // and only what both refuse is searched for the level-up mark. A text without that mark has
      // no effect here.
      if (Excute(data.goodType, data.value) || attribute.Excute(data)) continue;
      if (text.find(ConstString::LevelUpAttribute) != text.npos) levelups.push_back(std::move(text));
    }
  }
}

bool SelfAttributeData::Excute(std::string_view name, int64_t value) {
  using Self = SelfAttributeData;
  static constexpr struct {
    std::string_view name;
    // Places not filled stay null and are skipped below. An entry without any target raises
    // nothing, yet its name counts as known: Excute returns true and InitCards does not offer it
    // to attribute.
    std::array<ValueFloatBase Self::*, 4> raised{};
  } kNames[] = {
      {GoodsType::Global_UP_Weapon, {&Self::Up_Weapon}},
      {GoodsType::Global_UP_Hero, {&Self::Up_Hero}},
      {GoodsType::Global_UP_Armor, {&Self::Up_Armor}},
      {GoodsType::Global_UP_Pet, {&Self::Up_Pet}},
      {GoodsType::Global_UP_Ornament, {&Self::Up_Ornament}},
      {GoodsType::Global_UP_EquipAll, {&Self::Up_Weapon, &Self::Up_Armor, &Self::Up_Ornament, &Self::Up_Pet}},
      {GoodsType::Global_InGameGold, {&Self::InGameGold}},
      {GoodsType::Global_InGameExp, {&Self::InGameExp}},
      {GoodsType::Global_HarvestLevel},  // read from the card where it counts
  };
  for (auto& entry : kNames) {
    if (entry.name != name) continue;
    for (auto raised : entry.raised) {
      // One name may raise several: Global_UP_EquipAll with 10 adds 10 percent each to weapon,
      // armor, ornament and pet, while Up_Hero stays as it was.
      if (raised) (this->*raised).UpdateValuePercent(value);
    }
    return true;
  }
  return false;
}

void SelfAttributeData::ClearBattle() {
  // Only the bonuses of the run go back to their start; attribute and levelups stay until the next
  // Build.
  InGameGold = InGameExp = Up_Weapon = Up_Hero = Up_Armor = Up_Pet = Up_Ornament = {};
}

float SelfAttributeData::GetUpPercent(int position) const {
  // Positions without a case, such as 3 and 4, get 0, so they have no bonus.
  switch (position) {
    case 0:
      return Up_Hero.Value();
    case 1:
      return Up_Weapon.Value();
    case 2:
      return Up_Armor.Value();
    case 5:
      return Up_Ornament.Value();
    case 6:
      return Up_Pet.Value();
    default:
      return 0;
  }
}

EntityAttributeBase::Numbers SelfAttributeData::Numbers(std::string_view name) const {
  // A name that is not found gives default Numbers, so Value, ValueCount and ValuePercent need no
  // test of their own.
  const auto* entry = EntityAttributeBase::Find(name);
  return entry ? entry->read(attribute) : EntityAttributeBase::Numbers{};
}

void SelfAttributeData::Attribute2LevelUp(EntityData& hero) const {
  // Each call applies the whole list once, so it belongs to one level gained; two levels need two
  // calls.
  for (const std::string& modifier : levelups) hero.ExcuteAttributes(modifier);
}

void SelfAttributeData::InitBabies() {
  if (!GameLogic::InGame() || !GameLogic::Self()) return;
  for (auto& pet : LocalSave::Equip_get_equip_babies()) GameLogic::Self()->AddSkillBaby(pet->EquipID, {.pet = pet});
}
