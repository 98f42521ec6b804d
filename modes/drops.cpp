/*
 * Decides what a monster leaves behind. Make chooses a kind of drop for it; the default one rolls
 * equipment when the monster dies, through the static methods of DropManager, and the gold one
 * adds pieces that it lets go as health is lost. The results are plain lists of drop data, which
 * say nothing about where the pieces land.
 */
#include "modes/drops.h"

#include <algorithm>

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/self_attribute_data.h"
#include "core/ask.h"
#include "core/chance.h"
#include "engine/numbers.h"
#include "save/doors.h"
#include "save/drop_chain.h"
#include "save/equips.h"
#include "save/extra.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/drops.h"
#include "tables/equipment.h"
#include "tables/registry.h"

using LocalSave::Tours;
using TableTool::Soldier_soldier;
using List = std::vector<BattleDropData>;

namespace {

constexpr int kUpgradeStone = 30105, kEquipChance = 5;  // percent

// An item without a row is no drop.
void Add(List& list, int equip, int count) {
  if (!Tables().Equip_equip().GetBeanById(equip)) return;
  // The gold type only fills the field: DeadGoodMgr picks the object for equipment without looking
  // at it.
  list.push_back({.type = FoodType::eEquip,
                  .childtype = FoodOneType::eGold01,
                  .equip = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(equip, count))});
}
void Add(List& list, List more) {
  list.insert(list.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

// The bounds belong to the larger piece: 9 is eGold01, 10 is eGold02, 1000 is eGold04. The piece
// decides how it looks, the amount travels beside it.
FoodOneType PieceOf(int gold) {
  return gold < 10     ? FoodOneType::eGold01
         : gold < 100  ? FoodOneType::eGold02
         : gold < 1000 ? FoodOneType::eGold03
                       : FoodOneType::eGold04;
}

class DropDefault : public battle::DropBase {
 public:
  // Keeps a pointer, not a copy, so the row has to outlive this object.
  void Init(const Soldier_soldier& row, int64_t) override { m_Data = &row; }
  List GetDropDead() override {
    List list;
    DropManager::GetRandomEquipExp(list, *m_Data);
    DropManager::Modfy_GetRandomEquip(list, *m_Data);
    return list;
  }

 protected:
  const Soldier_soldier* m_Data = nullptr;
};

// Gold falls out of it as its health falls.
class DropGold : public DropDefault {
 public:
  void Init(const Soldier_soldier& row, int64_t maxHP) override {
    DropDefault::Init(row, maxHP);
    // All gold is drawn once, at the start; hits only decide when each piece comes out. What is
    // still in the list stays there until a later hit.
    mList_ = DropManager::GetRandomGoldHitted(row.GoldDropGold1);
    listcount_ = allcount_ = int(mList_.size());
    MaxHP_ = currentHP_ = maxHP;
  }
  // `change` is negative for damage. With 10 pieces and 1000 health, a hit of -500 leaves 5
  // covered and releases 5; the next -500 covers none and releases the other 5.
  List GetHittedList(int64_t change) override {
    currentHP_ += change;
    int covered = engine::ToInt(float(currentHP_) / float(MaxHP_) * float(listcount_));
    // Healing raises what is covered, and the difference turns negative: nothing is released then.
    // The upper bound matters after that, when more may be covered than the list still holds.
    int released = std::clamp(allcount_ - covered, 0, int(mList_.size()));
    allcount_ = covered;
    List list(mList_.begin(), mList_.begin() + released);
    mList_.erase(mList_.begin(), mList_.begin() + released);
    return list;
  }

 private:
  List mList_;                        // not released yet
  int listcount_ = 0, allcount_ = 0;  // at first; what its health still covers
  int64_t MaxHP_ = 1, currentHP_ = 1;
};

}  // namespace

engine::Own<battle::DropBase> DropManager::Make(Rule rule) const {
  switch (rule) {
    case Rule::DropGold:
      return engine::MakeOwn<::DropGold>();
    case Rule::DropChallenge101:
      return engine::MakeOwn<battle::DropBase>();
    default:
      return engine::MakeOwn<::DropDefault>();
  }
}

void DropManager::GetRandomEquipExp(List& list, const Soldier_soldier& row) {
  if (!LocalSave::SaveExtra().Get_EquipExp_Drop()) return;
  auto* character = Tables().Character_Char().GetBeanById(row.CharID);
  // A monster without a character row is asked for as type 0.
  for (int count : Tables().Stage_Level_stagechapter().GetEquipExpDrop(character ? character->TypeID : 0)) {
    if (count <= 0) continue;
    int id = Tables().Equip_equip().RandomEquipExp();
    // Checked after the roll, and not rolled again: a scroll that may not drop yet leaves this
    // count without one.
    if (LocalSave::Get_EquipExp_CanDrop(id)) Add(list, id, count);
  }
}

void DropManager::Modfy_GetRandomEquip(List& list, const Soldier_soldier& row) {
  // The first piece of a run comes soon, until the player has learned what to do with it. Scrolls cannot be worn:
  // whoever found one first came home from the tutorial without anything to learn on.
  const auto& found = BattleModuleData::Get().GetEquips();
  // Also true for an empty list, so it covers both nothing found yet and only things that stack.
  // The return skips the other rolls: this monster gives its draw of equipment for certain, and no
  // stones.
  if (std::ranges::all_of(found, &LocalSave::EquipOne::Overlying) &&
      core::Ask<Tours>().Process(Tours::Equipment) == Tours::Idle) {
    return Add(list, Modfy_GetDropList(row.CharID));
  }
  // Doubles the chances of the row: 3 becomes 6 percent, and 9 with a bonus of 0.5.
  float more = 2 * (1 + GameLogic::SelfAttribute().attribute.Monster_HPDrop.Value());
  // Three separate rolls, so up to three stones may fall.
  for (int chance : {row.HPDrop1, row.HPDrop2, row.HPDrop3}) {
    if (GameLogic::Random(0.f, 100.f) < float(chance) * more) Add(list, kUpgradeStone, 1);
  }
  // Bosses are certain to give a draw, the others in 5 of 100 cases.
  if (int r = GameLogic::Random(0, 100); row.CharID >= TableTool::kFirstBoss || r < kEquipChance) {
    Add(list, Modfy_GetDropList(row.CharID));
  }
}

List DropManager::Modfy_GetDropList(int id) {
  List list;
  // Add leaves out items without a row, so the draw may come back shorter, or empty.
  for (const TableTool::DropData& one : LocalSave::mFakeStageDrop().Modfy_GetDropList(id)) Add(list, one.id, one.count);
  return list;
}

List DropManager::GetRandomGoldHitted(int golddropid) {
  List list;
  for (int gold : Tables().Drop_Gold().GetDropList(golddropid)) {
    // One entry for each amount in the table, so each becomes a piece of its own.
    list.push_back({.type = FoodType::eGold, .childtype = PieceOf(gold), .amount = gold});
  }
  return list;
}
