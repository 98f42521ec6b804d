/*
 * Checks the store of equipment: what is worn where, levels and fusing, the attributes a piece
 * gives, and what a login may change. The fixture fills the tables before Start makes the player,
 * and Get adds pieces under names the tests know. A worn piece is noted twice, as a name in the
 * list of slots and as WearIndex in the piece, and both have to agree. SetEquips takes over the
 * server's row numbers for things already there, while Equip_Set replaces the things themselves.
 */
#include "save/equips.h"

#include "core/attribute_doors.h"
#include "net/equipment_item.h"
#include "tables/equipment.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

using GameProtocol::CEquipmentItem;
using TableTool::Equip_equip, TableTool::Equip_Upgrade;

// The last digit is the quality: kRing + 1 is the same ring one quality higher, and both share the
// base id. kOtherRing fits the same slots but has another base.
constexpr int kWeapon = 1010201, kRing = 5010101, kOtherRing = 5020101, kMaterial = 30101, kTalent = 2010105;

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
    Equip_equip talent = piece(kTalent, 1, 5);
    talent.PropType = int(TableTool::eFiche);
    // There is no kRing + 2 and no second quality of kOtherRing, so fusing must end at these rows.
    Fill<Equip_equip>(tables.Equip_equip(), {piece(kWeapon, 1, 1), piece(kWeapon + 1, 1, 2), piece(kRing, 5, 1),
                                             piece(kRing + 1, 5, 2), piece(kOtherRing, 5, 1), material, talent});
    // Going on from level 1 costs 2 materials and 100 gold, from level 2 it costs 3 and 200.
    // Higher levels have no price.
    Fill<Equip_Upgrade>(tables.Equip_Upgrade(), {{{}, 1, 2, 100}, {{}, 2, 3, 200}});
    Start();
  }

  // Pieces that do not stack are found again by the name given here. A material may join a stack
  // that is already there, whose name then differs, so the result is of no use for a second
  // helping.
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
      // Looks at both notes of what is worn; a piece whose WearIndex names another slot fails
      // here, whichever test asked.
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
  // The file keeps things under their names, yet they have to come back in the order in which they
  // were added. The materials are one stack of 5 + 7, which makes three entries with the weapon
  // and the ring.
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
  // Rings have slots 2 and 3, and the first free one is offered. With this ring in slot 2, slot 3
  // comes next.
  EXPECT_EQ(Equip_GetCanWearIndex(*ring), 2);
  EquipWear(*ring, 2);
  EXPECT_EQ(Equip_GetCanWearIndex(*ring), 3);
  // Two qualities of one ring cannot be worn side by side. In slot 2 the better one would take the
  // other's place, so that is allowed.
  EXPECT_FALSE(Equip_GetCanWear(*better, 3)) << "the same piece in another quality";
  EXPECT_TRUE(Equip_GetCanWear(*better, 2));
  EXPECT_EQ(Equip_GetCanWearCount(), 2) << "it may be worn there all the same";

  EquipWear(*ring, 3);
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, kRing, 0, 0})) << "in one slot only";
  EquipWear(*other, 3);
  EXPECT_EQ(ring->WearIndex, -1);
  EXPECT_EQ(redraws, 3);
  // Slot 17 does not exist and the stranger is not in the store. Both calls must leave the slots
  // alone and ask for no redraw, so the count stays at the three from before.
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
  // The next level asks for 3 materials and there were never more than 2.
  EXPECT_FALSE(weapon->CanLevelUp());
  weapon->Level = 9;
  EXPECT_EQ(weapon->NeedMatCount(), 9999) << "a level without a price";
  EXPECT_EQ(reports.Take().size(), 1u);

  Get(kRing);
  EXPECT_EQ(Equip_can_combine_count(), 0);
  Get(kRing);
  EquipRef third = Get(kRing);
  // Three rings of one id make one fusing, so the count is 1 and not 3.
  EXPECT_EQ(Equip_can_combine_count(), 1);
  EXPECT_TRUE(third->CanCombine());
  third->QualityUp();
  EXPECT_EQ(third->Quality(), 2);
  EXPECT_EQ(third->IdBase(), kRing);
  EXPECT_FALSE(third->QualityCanUp());

  // The weapon and three rings make 4, and materials are not among them. Without what is worn the
  // weapon drops out.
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
  // At level 3 each value has grown twice: Attack is 100 + 2 * 20 = 140, and the slot's bonus of
  // one half makes it 210. Percents are handed over in hundredths, so 5 + 2 * 1 = 7% becomes 700
  // and then 1050. The additional skills get neither levels nor bonus, and a bare number such as
  // 1003 is a skill, not an attribute.
  EXPECT_EQ(hero.log, "Attack210 Crit%1050 EquipBaby:HP%600 EquipBaby:Speed7 HP50 ");
  EXPECT_EQ(Equip_GetSkills(), (std::vector{1003}));
  // The texts show the piece's own value, without the bonus of the slot.
  EXPECT_EQ(weapon->GetCurrentAttributeString(0), "+140");
  EXPECT_EQ(weapon->GetCurrentAttributeString(1), "+7%");
  EXPECT_EQ(weapon->GetCurrentAttributeString(9), "");
  auto pet = weapon->GetBabyAttributes();
  ASSERT_EQ(pet.size(), 2u);
  EXPECT_EQ(pet[0].ToString() + pet[1].ToString(), "GoodData:HP% 400GoodData:Speed 7");

  std::vector<TableTool::DropData> refund{{TableTool::PropType::eCurrency, TableTool::Gold, 1}};
  weapon->CombineReturn(refund);
  weapon->Level = 1;
  weapon->CombineReturn(refund);
  ASSERT_EQ(refund.size(), 2u);
  // Levels 1 and 2 had cost 100 + 200 gold and 2 + 3 materials. The gold joins the entry that was
  // there, 1 + 300, and a piece of level 1 adds nothing.
  EXPECT_EQ(refund[0].ToString() + refund[1].ToString(), "1:301!30101:5!");
}

// A login set a raised piece back to level 1, and what had been fused or used up was there again.
TEST_F(EquipsTest, FromTheServerComeOnlyNames) {
  EquipRef ring = Get(kRing), fused = Get(kRing);
  Get(kMaterial, 5);
  EquipLevelUp(*ring);
  std::vector<CEquipmentItem> told{Item(70, kRing), Item(71, kRing), Item(72, kMaterial, 1, 99), Item(73, kOtherRing),
                                   Item(74, kWeapon)};
  // Two items carry names known here, and one of those pieces is removed before the login. The
  // others have names of the server's own and can be matched by kind alone.
  told[0].m_nUniqueID = fused->UniqueID, told[1].m_nUniqueID = ring->UniqueID;
  Equip_Remove(fused->UniqueID);
  requests.empty = false;
  SetEquips(told);
  // While requests are still open, a weapon without a row number might be on its way to the
  // server, so no row is given to it by kind.
  EXPECT_EQ(GetPropByID(kWeapon)->RowID, 0u) << "one that the server does not know yet could be meant";
  requests.empty = true;
  for (int login : {1, 2}) {
    SetEquips(told);
    // Rows 70 and 73 bring nothing back. The ring keeps level 2 although the server says 1, and
    // the stack keeps 5 although it says 99. The second login must find the same things and add
    // none.
    ASSERT_EQ(player->equips.list.size(), 3u) << login;
    EXPECT_EQ(ring->RowID, 71u);
    EXPECT_EQ(ring->Level, 2);
    EXPECT_EQ(GetPropByID(kMaterial)->RowID, 72u);
    EXPECT_EQ(GetPropByID(kMaterial)->Count, 5);
    EXPECT_EQ(GetPropByID(kWeapon)->RowID, 74u) << "the weapon that a new player begins with";
  }
}

TEST_F(EquipsTest, AnotherAccountsThingsTakeThePlaceOfAll) {
  Get(kRing);
  Get(kMaterial, 5);
  std::vector<CEquipmentItem> theirs{Item(70, kWeapon), Item(71, kMaterial, 1, 9), Item(72, 999), Item(73, kOtherRing)};
  Equip_Set(theirs);
  EXPECT_EQ(player->equips.list.size(), 3u) << "999 has no row";
  EXPECT_EQ(GetPropByID(kRing), nullptr);
  EXPECT_EQ(GetPropByID(kMaterial)->Count, 9);
  EquipWear(*GetPropByID(kOtherRing), 3);
  theirs.push_back(Item(74, kRing));
  // The names are the same as before, so the ring stays in slot 3 although the whole list was
  // replaced.
  Equip_Set(theirs);
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, kOtherRing, 0, 0})) << "the same things stay worn";
  EXPECT_EQ(player->equips.list.size(), 4u);
  Equip_Set({});
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, 0, 0, 0})) << "it begins anew";
  EXPECT_EQ(GetPropByID(kWeapon)->RowID, 0u);
  EXPECT_EQ(player->equips.list.size(), 1u);
}

// A login with things but no worn weapon left the hero with bare hands, at every later login too; so did a card
// in the weapon's slot.
TEST_F(EquipsTest, AfterALoginTheHeroHoldsItsBestWeapon) {
  // The talent belongs to the weapon's position and has the higher quality, but it is no weapon.
  // It must not keep the hero from getting one.
  std::vector<CEquipmentItem> rings{Item(71, kRing), Item(72, kTalent)};
  Equip_Set(rings);
  EXPECT_EQ(Worn()[0], kWeapon) << "none came along: the first one";
  std::vector<CEquipmentItem> weapons{Item(81, kWeapon, 2), Item(82, kTalent), Item(83, kWeapon, 5)};
  Equip_Set(weapons);
  EXPECT_EQ(Worn()[0], kWeapon);
  // Of two weapons with the same id the higher level wins.
  EXPECT_EQ(GetEquipByUniqueID(player->equips.wears[0])->Level, 5);
  // Puts the talent into the weapon's slot on purpose, so that loading has to move the weapon of
  // level 5 back there.
  EquipWear(*GetPropByID(kTalent), 0);  // as older games have saved it
  Restart();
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
  // The list of slots decides and the numbers in the pieces give way: a moves from 4 to slot 0 and
  // c from 77 to slot 4. A second mention of a, the null and the unknown name leave their slots
  // empty, and entries after the sixth are dropped. The thing without a row keeps slot 5.
  EXPECT_EQ(Worn(), (std::vector{kWeapon, 0, 0, 0, kRing, 424242}));
  // The two rings and the weapon count, one of them under an empty name; the thing without a row
  // is not shown.
  EXPECT_EQ(GetHaveEquips(true).size(), 3u);
  EXPECT_EQ(GetProps(TableTool::eAll, true).size(), 0u);
  Restart();
  EXPECT_EQ(player->equips.list.size(), 4u) << "what has no row is kept all the same";
}

}  // namespace
}  // namespace LocalSave
