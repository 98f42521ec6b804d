// What a sensible player does between two runs with all that it has won, by the rules of the save stores: it takes the
// boxes along the road, opens chests for diamonds, fuses and wears its best pieces, and buys whatever is cheapest:
// levels of what it wears, talent cards, levels of its hero.
#pragma once

#include <algorithm>
#include <string>

#include "save/growth.h"
#include "save/heroes.h"
#include "save/local_save.h"
#include "save/stage.h"
#include "save/timed_boxes.h"
#include "save/user_info.h"
#include "tables/drops.h"
#include "tables/registry.h"

class Spender {
 public:
  struct Bought {
    int chests = 0, fused = 0, equips = 0, cards = 0, heroes = 0;
    std::string Text() const {
      return std::to_string(chests) + " chests, " + std::to_string(fused) + " fused, " + std::to_string(equips) +
             " levels, " + std::to_string(cards) + " cards, " + std::to_string(heroes) + " of hero";
    }
  };

  static Bought Spend() {
    Bought bought;
    TakeRoadBoxes();
    OpenChests(bought);
    while (Fuse()) ++bought.fused;
    WearBest();
    while (BuyCheapest(bought)) {
    }
    while (RaiseHero()) ++bought.heroes;
    return bought;
  }

  // What it wears, as quality and level, and what it has left.
  static std::string Owned() {
    std::string text = "wears";
    for (const auto& one : LocalSave::GetHaveEquips(true)) {
      if (one->IsWear()) text += " " + std::to_string(one->Quality()) + ":" + std::to_string(one->Level);
    }
    text += ", left " + std::to_string(LocalSave::GetGold()) + " gold " + std::to_string(LocalSave::GetDiamond()) + " diamonds";
    for (int scroll = 30101; scroll <= 30105; ++scroll) {
      auto prop = LocalSave::GetPropByID(scroll);
      text += " " + std::to_string(prop ? prop->Count : 0);
    }
    return text + ", hero " + std::to_string(LocalSave::mHeroData().GetHero(0)->currentLevel);
  }

 private:
  using EquipRef = LocalSave::EquipRef;
  static auto& Tables() { return TableTool::LocalModelManager::Get(); }

  static void TakeRoadBoxes() {
    while (LocalSave::Stage_OpenLayerBox(LocalSave::Stage_GetNextID(), 1)) {
    }
  }

  // The large one is worth its price: its pieces are a quality better.
  static void OpenChests(Bought& bought) {
    auto open = [&](int drop) { LocalSave::Give(Tables().Drop_Drop().GetDropList(drop, 1)), ++bought.chests; };
    int chapter = LocalSave::Stage_GetStage();
    const auto* large = Tables().Box_SilverBox().GetBeanById(chapter);
    const auto* normal = Tables().Box_SilverNormalBox().GetBeanById(chapter);
    if (!large || !normal) return;
    if (LocalSave::IsBoxOpenFree(LocalSave::BoxChoose_DiamondNormal)) open(normal->SingleDrop);
    if (LocalSave::IsBoxOpenFree(LocalSave::BoxChoose_DiamondLarge)) open(large->SingleDrop);
    while (!large->Price1.empty() && LocalSave::Pay({LocalSave::Diamonds(large->Price1[0])})) open(large->SingleDrop);
  }

  // The piece with the most levels lives on.
  static bool Fuse() {
    auto pieces = LocalSave::GetHaveEquips(true);
    for (const EquipRef& one : pieces) {
      if (one->BreakNeed() < 2 || !one->CanCombine()) continue;
      std::vector<EquipRef> same;
      for (const EquipRef& other : pieces) {
        if (other->EquipID == one->EquipID) same.push_back(other);
      }
      std::stable_sort(same.begin(), same.end(), [](auto& a, auto& b) {
        return std::pair(a->Level, a->IsWear()) > std::pair(b->Level, b->IsWear());
      });
      std::vector<std::string> names;
      for (int i = 0; i < one->BreakNeed(); ++i) names.push_back(same[size_t(i)]->UniqueID);
      if (LocalSave::Fuse(names, false)) return true;
    }
    return false;
  }

  static int Worth(const EquipRef& one) { return one ? one->Quality() * 20 + one->Level : -1; }

  static void WearBest() {
    for (int slot = 0; slot < int(LocalSave::EquipPositions.size()); ++slot) {
      auto worn = [&] { return LocalSave::GetEquipByUniqueID(LocalSave::Player::Get().equips.wears[size_t(slot)]); };
      for (const EquipRef& one : LocalSave::GetHaveEquips(false)) {
        if (one->Position() != LocalSave::EquipPositions[size_t(slot)] || !LocalSave::Equip_GetCanWear(*one, slot)) continue;
        if (Worth(one) <= Worth(worn())) continue;
        if (worn()) LocalSave::EquipUnwear(worn()->UniqueID);
        LocalSave::EquipWear(*one, slot);
      }
    }
  }

  static bool BuyCheapest(Bought& bought) {
    EquipRef piece;
    for (const EquipRef& one : LocalSave::GetHaveEquips(true)) {
      if (one->IsWear() && one->CanLevelUp() && (!piece || one->NeedGold() < piece->NeedGold())) piece = one;
    }
    LocalSave::Refusal card = LocalSave::CanDrawCard();
    bool waits = card == LocalSave::Refusal::Highest || card == LocalSave::Refusal::Level;
    if (piece && (waits || piece->NeedGold() <= LocalSave::CardPrice()[0].count)) {
      return LocalSave::RaiseEquip(piece->UniqueID) && ++bought.equips;
    }
    return LocalSave::DrawCard() && ++bought.cards;
  }

  static bool RaiseHero() { return LocalSave::RaiseHero(LocalSave::mHeroData().Current().heroID); }
};
