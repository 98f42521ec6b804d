// What a sensible player does between two runs with all that it has won, by the functions that the windows ask: it takes
// the boxes along the road, those of the day and the gifts of the campaigns, lets heroes join, opens boxes for diamonds,
// fuses and wears its best, draws a talent card when that leaves half of the gold, and raises what it wears and its hero.
// With videos it takes each offer of the shop once.
#pragma once

#include <algorithm>
#include <string>

#include "save/growth.h"
#include "save/heroes.h"
#include "save/local_save.h"
#include "save/shop_boxes.h"
#include "save/stage.h"
#include "tables/drops.h"
#include "tables/registry.h"

class Spender {
 public:
  struct Bought {
    int chests = 0, fused = 0, equips = 0, cards = 0, heroes = 0;
    std::string Text() const {
      return std::to_string(chests) + " boxes, " + std::to_string(fused) + " fused, " + std::to_string(equips) +
             " levels, " + std::to_string(cards) + " cards, " + std::to_string(heroes) + " of hero";
    }
  };

  static Bought Spend(bool videos = false) {
    Bought bought;
    TakeRoadBoxes();
    TakeGifts();
    TakeTasks(videos);
    if (videos) TakeOffers(bought);
    for (auto& [id, hero] : LocalSave::mHeroData().mList) LocalSave::UnlockHero(id);
    OpenBoxes(bought);
    while (Fuse()) ++bought.fused;
    WearBest();
    if (2 * LocalSave::CardPrice()[0].count <= LocalSave::GetGold()) bought.cards += LocalSave::DrawCard() != nullptr;
    while (RaiseCheapest()) ++bought.equips;
    while (LocalSave::RaiseHero(LocalSave::mHeroData().currentHeroId)) ++bought.heroes;
    return bought;
  }

  // What it wears, as quality and level, and what it has left.
  static std::string Owned() {
    std::string text = "wears";
    for (const auto& one : LocalSave::GetHaveEquips(true)) {
      if (one->IsWear()) text += " " + std::to_string(one->Quality()) + ":" + std::to_string(one->Level);
    }
    text += ", cards";
    for (const auto& one : LocalSave::GetHaveSouldCardes(true)) {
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

  // All that the explore page gives for nothing, and one gift more for every twenty keys.
  static void TakeGifts() {
    LocalSave::ActivityData& campaigns = LocalSave::mActivity();
    campaigns.DrawDownload();
    while (campaigns.DrawLogin()) {
    }
    for (size_t i = 0; i < LocalSave::Campaigns().ChanllengeRewards.size(); ++i) campaigns.DrawChapter(i);
  }

  // It hands in what is done, and opens the boxes of the day. The game was closed since the last run.
  static void TakeTasks(bool videos) {
    LocalSave::DailyTasks& day = LocalSave::mDailyTasks();
    for (size_t place = 0; place < day.tasks.size(); ++place) day.Claim(place);
    for (size_t box = 0; box < day.boxes.size(); ++box) {
      day.OpenBox(box, false);
      if (videos) day.OpenBox(box, true);
    }
    day.Init();
  }

  static void TakeOffers(Bought& bought) {
    for (auto type : {LocalSave::BoxChoose_DiamondNormal, LocalSave::BoxChoose_DiamondLarge, LocalSave::BoxChoose_FicheNormal,
                      LocalSave::BoxChoose_FicheLarge}) {
      bought.chests += LocalSave::OpenBox(type, false, {LocalSave::BoxPay::Free}).has_value();
    }
    LocalSave::Give({LocalSave::Diamonds(30), LocalSave::Coins(3000)});
  }

  // Cards first, while places for them are empty; then the large chest is worth its price: its pieces are a quality better.
  static void OpenBoxes(Bought& bought) {
    auto open = [&](LocalSave::TimeBoxType type) {
      bool opened = LocalSave::OpenBox(type, false, LocalSave::NextBox(type, false, 0, false)).has_value();
      return bought.chests += opened, opened;
    };
    auto& worn = LocalSave::Player::Get().equips.fichewears;
    while (std::ranges::count(worn, "") > 0 && open(LocalSave::BoxChoose_FicheNormal)) WearBest();
    if (std::ranges::count(worn, "") > 0) return;
    while (open(LocalSave::BoxChoose_DiamondLarge)) {
    }
  }

  // The piece with the most levels lives on.
  static bool Fuse() {
    auto pieces = LocalSave::GetHaveEquips(true);
    for (const EquipRef& one : pieces) {
      if (one->BreakNeed() < 2 || !one->CanCombine()) continue;
      std::vector<EquipRef> same;
      std::ranges::copy_if(pieces, std::back_inserter(same), [&](auto& other) { return other->EquipID == one->EquipID; });
      std::ranges::stable_sort(same, std::greater(), [](auto& one) { return std::pair(one->Level, one->IsWear()); });
      std::vector<std::string> ids;
      for (int i = 0; i < one->BreakNeed(); ++i) ids.push_back(same[size_t(i)]->UniqueID);
      if (LocalSave::Fuse(ids, false)) return true;
    }
    return false;
  }

  // Two qualities are worth raising another piece from its first level on.
  static bool Better(const EquipRef& one, const EquipRef& worn) {
    if (!worn || one->Quality() > worn->Quality() + 1) return true;
    return one->Quality() >= worn->Quality() - 1 && one->Quality() * 10 + one->Level > worn->Quality() * 10 + worn->Level;
  }

  static void WearBest() {
    auto& worn = LocalSave::Player::Get().equips;
    for (int slot = 0; slot < int(LocalSave::EquipPositions.size()); ++slot) {
      for (const EquipRef& one : LocalSave::GetHaveEquips(false)) {
        if (one->Position() != LocalSave::EquipPositions[size_t(slot)] || !LocalSave::Equip_GetCanWear(*one, slot)) continue;
        if (Better(one, LocalSave::GetEquipByUniqueID(worn.wears[size_t(slot)]))) LocalSave::EquipWear(*one, slot);
      }
    }
    for (const EquipRef& one : LocalSave::GetHaveSouldCardes(false)) {
      auto slot = LocalSave::Fiche_GetCanWearIndex(*one);
      if (slot && Better(one, LocalSave::GetEquipByUniqueID(worn.fichewears[size_t(*slot)]))) LocalSave::FicheWear(*one, *slot);
    }
  }

  static bool RaiseCheapest() {
    EquipRef piece;
    for (const EquipRef& one : LocalSave::GetProps(TableTool::eAll, true)) {
      if (!one->IsWear() || LocalSave::CanRaiseEquip(*one) != LocalSave::Refusal::None) continue;
      if (!piece || one->NeedGold() < piece->NeedGold()) piece = one;
    }
    return piece && LocalSave::RaiseEquip(piece->UniqueID);
  }
};
