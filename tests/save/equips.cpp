#include "save/equips.h"

#include "core/attribute_doors.h"
#include "net/equipment_item.h"
#include "tables/equipment.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

using GameProtocol::CEquipmentItem;
using TableTool::Equip_equip, TableTool::Equip_Upgrade;

constexpr int kWeapon = 1010201, kRing = 5010101, kOtherRing = 5020101, kMaterial = 30101;

struct EquipsTest : PlayerTest {
  struct : core::Answers<Requests> {
    bool empty = true;
    bool IsEmpty() override { return empty; }
  } requests;

  EquipsTest() {
    auto piece = [](int id, int position, int quality) {
      Equip_equip row;
      row.Id = id;
      row.Position = position;
      row.Quality = quality;
      row.EquipIcon = id;
      row.BreakNeed = 3;
      row.MaxLevel = 10;
      row.UpgradeNeed = kMaterial;
      return row;
    };
    Equip_equip material;
    material.Id = kMaterial;
    material.PropType = int(TableTool::eMaterial);
    material.Overlying = 1;
    Fill<Equip_equip>(tables.Equip_equip(), {piece(kWeapon, 1, 1), piece(kWeapon + 1, 1, 2), piece(kRing, 5, 1),
                                             piece(kRing + 1, 5, 2), piece(kOtherRing, 5, 1), material});
    Fill<Equip_Upgrade>(tables.Equip_Upgrade(), {{{}, 1, 2, 100}, {{}, 2, 3, 200}});
    Start();
  }

  EquipRef Get(int equipID, int count = 1) {
    EquipOne one = GetNewEquipByID(equipID, count);
    one.UniqueID = "id" + std::to_string(++made);
    AddEquipInternal(one);
    return GetEquipByUniqueID(one.UniqueID);
  }
  static CEquipmentItem Item(uint64_t row, int equip, int level = 1, int count = 1) {
    return {"server" + std::to_string(row), row, uint32_t(equip), uint32_t(level), uint32_t(count)};
  }
  // What is worn, by equip id.
  std::vector<int> Worn() {
    std::vector<int> ids;
    for (auto& id : player->equips.wears) {
      EquipRef one = GetEquipByUniqueID(id);
      ids.push_back(one ? one->EquipID : 0);
      if (one) {
        EXPECT_EQ(one->WearIndex, int(ids.size()) - 1);
      }
    }
    return ids;
  }
  int made = 0;
};

TEST_F(EquipsTest, ANewPlayerWearsTheStartingWeaponAndKeepsEverythingInOrder) {
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, 0, 0, 0}));
  EXPECT_FALSE(GetPropByID(kWeapon)->bNew);
  EquipRef ring = Get(kRing);
  Get(kMaterial, 5);
  Get(kMaterial, 7);
  EquipWear(*ring, 3);
  Restart();
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, kRing, 0, 0}));
  ASSERT_EQ(player->equips.list.size(), 3u);
  EXPECT_EQ(player->equips.list[1]->UniqueID, "id1");
  EXPECT_EQ(GetPropByID(kMaterial)->Count, 12);
  EXPECT_TRUE(Get_EquipExp_CanDrop(kMaterial));
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(EquipsTest, WearingFollowsTheSlots) {
  EquipRef ring = Get(kRing), better = Get(kRing + 1), other = Get(kOtherRing);
  int redraws = 0;
  Equip_AddUpdateAction([&] { ++redraws; });
  EXPECT_EQ(Equip_GetCanWearIndex(*GetPropByID(kWeapon)), 0) << "its only slot, though taken";
  EXPECT_EQ(Equip_GetCanWearIndex(*ring), 2);
  EquipWear(*ring, 2);
  EXPECT_EQ(Equip_GetCanWearIndex(*ring), 3);
  EXPECT_FALSE(Equip_GetCanWear(*better, 3)) << "the same piece in another quality";
  EXPECT_TRUE(Equip_GetCanWear(*better, 2));
  EXPECT_EQ(Equip_GetCanWearCount(), 2);

  EquipWear(*ring, 3);
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, kRing, 0, 0})) << "in one slot only";
  EquipWear(*other, 3);
  EXPECT_EQ(ring->WearIndex, -1);
  EXPECT_EQ(redraws, 3);
  EquipWear(*other, 17);
  EquipOne stranger;
  EquipWear(stranger, 2);
  EXPECT_EQ(reports.Take().size(), 1u);
  EXPECT_EQ(redraws, 3);
  Equip_Remove(other->UniqueID);
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, 0, 0, 0}));
  EXPECT_EQ(other->EquipID, kOtherRing) << "whoever shows it can still read it";
}

TEST_F(EquipsTest, ListsLevelsAndFusing) {
  EquipRef weapon = GetPropByID(kWeapon);
  EXPECT_FALSE(weapon->CanLevelUp());
  EquipRef material = Get(kMaterial, 2);
  EXPECT_TRUE(weapon->CanLevelUp());
  EXPECT_EQ(Equip_GetCanUpCount(), 1);
  EXPECT_EQ(weapon->NeedGold(), 100);
  EquipLevelUp(*weapon);
  EXPECT_EQ(weapon->NeedMatCount(), 3);
  EXPECT_FALSE(weapon->CanLevelUp());
  weapon->Level = 9;
  EXPECT_EQ(weapon->NeedMatCount(), 9999) << "a level without a price";
  EXPECT_EQ(reports.Take().size(), 1u);

  Get(kRing);
  EXPECT_EQ(Equip_can_combine_count(), 0);
  Get(kRing);
  EquipRef third = Get(kRing);
  EXPECT_EQ(Equip_can_combine_count(), 1);
  EXPECT_TRUE(third->CanCombine());
  third->QualityUp();
  EXPECT_EQ(third->Quality(), 2);
  EXPECT_EQ(third->IdBase(), kRing);
  EXPECT_FALSE(third->QualityCanUp());

  EXPECT_EQ(GetHaveEquips(true).size(), 4u);
  EXPECT_EQ(GetHaveEquips(false).size(), 3u);
  Equip_Remove(material->UniqueID);
  EXPECT_EQ(material->Count, 0);
  EXPECT_TRUE(GetHaveEquipsMaterials().empty());
  EXPECT_NE(GetPropByID(kMaterial), nullptr) << "an empty stack stays";
}

TEST_F(EquipsTest, AttributesTextsAndTheRefundOfLevels) {
  Equip_equip row;
  row.Id = kWeapon;
  row.Position = 1;
  row.UpgradeNeed = kMaterial;
  row.Attributes = {"Attack + 100", "Crit% + 5", "EquipBaby:HP% + 2"};
  row.AttributesUp = {20, 1, 1};
  row.AdditionSkills = {"1003", "EquipBaby:Speed + 7", "HP + 50"};
  Equip_equip material;
  material.Id = kMaterial;
  material.Overlying = 1;
  Fill<Equip_equip>(tables.Equip_equip(), {row, material});
  struct : core::AttributeSet {
    std::string log;
    float GetUpPercent(int position) const override { return position == 1 ? 0.5f : 0; }
    bool Excute(std::string_view type, int64_t value, bool) override {
      log += std::string(type) + std::to_string(value) + " ";
      return true;
    }
  } hero;
  EquipRef weapon = GetPropByID(kWeapon);
  weapon->Level = 3;
  Equip_Attribute2(hero);
  EXPECT_EQ(hero.log, "Attack210 Crit%1050 EquipBaby:HP%600 EquipBaby:Speed7 HP50 ");
  EXPECT_EQ(Equip_GetSkills(), (std::vector{1003}));
  EXPECT_EQ(weapon->GetCurrentAttributeString(0), "+140");
  EXPECT_EQ(weapon->GetCurrentAttributeString(1), "+7%");
  EXPECT_EQ(weapon->GetCurrentAttributeString(9), "");
  auto pet = weapon->GetBabyAttributes();
  ASSERT_EQ(pet.size(), 2u);
  EXPECT_EQ(pet[0].ToString() + pet[1].ToString(), "GoodData:HP% 400GoodData:Speed 7");

  std::vector<TableTool::DropData> refund{{TableTool::PropType::eCurrency, TableTool::Gold, 1}};
  weapon->CombineReturn(refund);
  EXPECT_EQ(refund.size(), 1u) << "no material, no refund";
  Get(kMaterial, 0);
  weapon->CombineReturn(refund);
  weapon->Level = 1;
  weapon->CombineReturn(refund);
  ASSERT_EQ(refund.size(), 2u);
  EXPECT_EQ(refund[0].ToString() + refund[1].ToString(), "1:301!30101:5!");
}

TEST_F(EquipsTest, TheServersListReplacesTheLocalOne) {
  std::vector<CEquipmentItem> first{Item(70, kWeapon, 2)};
  Equip_Set(first, false);
  ASSERT_EQ(player->equips.list.size(), 1u);
  EXPECT_EQ(player->equips.list[0]->RowID, 70u);
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, 0, 0, 0})) << "the starting weapon came back with a name";

  Get(kRing);  // the server does not know it yet: its request still waits
  requests.empty = false;
  std::vector<CEquipmentItem> next{Item(70, kWeapon, 3), Item(71, kMaterial, 1, 9), Item(72, 999)};
  Equip_Set(next, false);
  EXPECT_EQ(GetPropByID(kWeapon)->Level, 3);
  EXPECT_EQ(GetPropByID(kMaterial)->Count, 9);
  EXPECT_EQ(GetPropByID(999), nullptr) << "no such row";
  EXPECT_NE(GetPropByID(kRing), nullptr);
  check_invalid();
  EXPECT_EQ(GetPropByID(kRing), nullptr) << "and now will never know it";

  Equip_Set({}, false);
  EXPECT_EQ(player->equips.list.size(), 2u) << "an empty list is no list";
  Equip_Set({}, true);
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, 0, 0, 0})) << "another account begins anew";
  EXPECT_EQ(GetPropByID(kWeapon)->RowID, 0u);
  EXPECT_EQ(GetPropByID(kMaterial)->Count, 0);

  Get(kRing);
  std::vector<CEquipmentItem> others{Item(80, kWeapon), Item(81, kMaterial, 1, 2)};
  Equip_Set(others, true);
  EXPECT_EQ(GetPropByID(kRing), nullptr) << "it was the last player's, whatever waits for this one";
}

// A login answered before the sword had reached the server took it off, and away.
TEST_F(EquipsTest, WhatWaitsForTheServerStaysWorn) {
  constexpr int kSword = kWeapon + 1;
  requests.empty = false;
  Get(kSword);
  EquipWear(*GetPropByID(kSword), 0);
  std::vector<CEquipmentItem> first{Item(70, kWeapon)};
  Equip_Set(first, false);
  EXPECT_EQ(Worn()[0], kSword);
  EXPECT_EQ(GetPropByID(kWeapon)->RowID, 70u);
  CEquipmentItem told = Item(71, kSword, 4);
  told.m_nUniqueID = GetPropByID(kSword)->UniqueID;
  first.push_back(told);
  Equip_Set(first, false);
  EXPECT_EQ(Worn()[0], kSword) << "the same sword, by its own name";
  EXPECT_EQ(GetPropByID(kSword)->RowID, 71u);
  EXPECT_EQ(player->equips.list.size(), 2u);
}

// A login with things but no worn weapon left the hero with bare hands, at every later login too.
TEST_F(EquipsTest, AfterALoginTheHeroHoldsItsBestWeapon) {
  std::vector<CEquipmentItem> rings{Item(71, kRing), Item(72, kRing)};
  Equip_Set(rings, true);
  EXPECT_EQ(Worn()[0], kWeapon) << "none came along: the first one";
  std::vector<CEquipmentItem> weapons{Item(81, kWeapon, 2), Item(82, kRing), Item(83, kWeapon, 5)};
  Equip_Set(weapons, true);
  EXPECT_EQ(Worn()[0], kWeapon);
  EXPECT_EQ(GetEquipByUniqueID(player->equips.wears[0])->Level, 5);
}

TEST_F(EquipsTest, ADamagedStoreGivesWhatMakesSense) {
  player.reset();
  std::string file = R"({"list":{"a":{"EquipID":1010201,"WearIndex":4},"b":{"EquipID":424242,"Count":1},
      "c":{"EquipID":5010101,"WearIndex":77},"":{"EquipID":5010101}},"wears":["a","a",null,"gone","c","b","a","b"]})";
  ASSERT_FALSE(engine::WriteFile(utils.GetFullPath("localequip.txt"), file));
  Start();
  EXPECT_EQ(reports.Take().size(), 1u) << "of the thing without a row";
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, 0, kRing, 424242}));
  EXPECT_EQ(GetHaveEquips(true).size(), 3u);
  EXPECT_EQ(GetProps(TableTool::eAll, true).size(), 0u);
  Restart();
  EXPECT_EQ(player->equips.list.size(), 4u) << "what has no row is kept all the same";
}

}  // namespace
}  // namespace LocalSave
