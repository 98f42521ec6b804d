/*
 * Books what the player has won into the save and keeps the hero's power number current. Drops are
 * split by type: currencies go through one switch to their Modify functions, equipment becomes an
 * EquipOne record and is handed to AddEquipInternal. The power is a weighted sum of hero
 * attributes. InitPower stores a first value in Player and UpdateAttribute compares with it, so
 * InitPower has to come first.
 */
#include "save/rewards.h"

#include "core/attribute_doors.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "engine/numbers.h"
#include "net/equipment_item.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

using core::Ask, core::Reported;
using TableTool::DropData, TableTool::PropType;

constexpr const char* kTag = "LocalSave_UserInfo";

EquipOne NewEquip(const DropData& drop) {
  EquipOne one;
  one.UniqueID = Vyx::Util::Utils::GenerateUUID();
  one.EquipID = drop.id;
  one.Count = drop.count;
  return one;
}

// False means that the id is no known currency: AddProps passes over such a drop silently,
// Modify_drop reports it.
bool AddCurrency(int id, int count) {
  switch (id) {
    case TableTool::Gold:
      Modify_Gold(count, true);
      return true;
    case TableTool::Diamond:
      Modify_Diamond(count, true);
      return true;
    case TableTool::Key:
      Modify_Key(count, true);
      return true;
    case TableTool::Reborn:
      Modify_RebornCount(count);
      return true;
    default:
      return false;
  }
}

int64_t CurrentPower() { return UpdatePower(*Ask<core::Attributes>().SelfAttributeShow()); }

}  // namespace

void AddProp(const GameProtocol::CEquipmentItem& item) {
  EquipOne one;
  // The id from the server is kept, while NewEquip makes a fresh one for each drop.
  one.UniqueID = item.m_nUniqueID;
  one.EquipID = engine::ToInt(item.m_nEquipID);
  one.Level = engine::ToInt(item.m_nLevel);
  one.Count = engine::ToInt(item.m_nFragment);
  AddEquipInternal(std::move(one));
}

void AddProp(const DropData& drop) { AddEquipInternal(NewEquip(drop)); }

void AddProps(const TableTool::Drops& drops) {
  for (const DropData& drop : drops) {
    if (drop.type == PropType::eCurrency) {
      AddCurrency(drop.id, drop.count);
    } else if (drop.type == PropType::eEquip) {
      EquipOne one = NewEquip(drop);
      if (one.Overlying()) AddEquipInternal(std::move(one));
    }
  }
}

void Modify_drop(std::string_view text) {
  auto drop = TableTool::Drop_DropModel::GetDropOne(text);
  // The conditions run in order, so a text causes one report at most, and the save is touched only
  // once type 0 and other types are ruled out.
  if (drop.type == 0) {
    Reported(kTag, "Modify_drop : {0} is error.", text);
  } else if (PropType(drop.type) != PropType::eCurrency) {
    Reported(kTag, "Modify_drop other : {0} is not a valid type.", text);
  } else if (!AddCurrency(drop.id, drop.count())) {
    Reported(kTag, "Modify_drop currency : {0} is not a valid currency type.", text);
  }
}
void Modify_drop(const std::vector<std::string>& texts) {
  for (const std::string& text : texts) Modify_drop(text);
}

void ExcuteModeChest(int dropid) {
  Ask<BoxOpen>().Show(TableTool::LocalModelManager::Get().Drop_Drop().GetDropList(dropid, 1));
}

// --- power ---

int64_t UpdatePower(const core::AttributeSet& hero) {
  // An attack of 200 and 1000 HP give 4 * 200 + 1000 - 1200 = 600; a weak hero can start below
  // zero here.
  int64_t power = 4 * hero.Value("AttackValue") + hero.Value("HPValue") - 1200;
  for (const char* name : {"MoveSpeed", "Att_Fire_Add", "Att_Poison_Add", "BodyHittedCount", "TrapDefCount"})
    power += 2 * hero.Value(name);
  // A value of 500 adds 10 * (500 / 100) = 50.
  for (const char* name : {"AttackSpeed", "CritRate", "CritValue", "Attack_Value", "Damage_Resistance",
                           "Att_Fire_AddPercent", "Att_Poison_AddPercent", "BodyHitted", "TrapDef", "BulletDef"})
    power += 10 * (hero.ValuePercent(name) / 100);
  for (const char* name : {"HitVampirePercent", "KillVampirePercent"}) power += 10 * (hero.ValueCount(name) / 100);
  return power;
}

void InitPower() { Player::Get().originalPower = int(CurrentPower()); }

void UpdateAttribute() {
  // A reference into Player: the window must get the old value before the last line overwrites it.
  int& before = Player::Get().originalPower;
  int power = int(CurrentPower());
  if (power != before) Ask<core::Screens>().ShowPowerUpdate(before, power);
  before = power;
}

}  // namespace LocalSave
