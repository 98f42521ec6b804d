// What the hero learns in a run: the pool that level-ups draw from, the choice, and the super skill.
#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/game_mode.h"
#include "core/report.h"
#include "save/battle_in.h"
#include "save/equips.h"
#include "skills/classes.h"
#include "tables/equipment.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "tables/shop.h"
#include "tables/skills.h"
#include "ui/scroll_circle.h"

using core::Ask;
using TableTool::Skill_slotin;

namespace {

constexpr int kLevelUpEffect = 3000012;

// What the worn weapon does already, by its kind.
int ExcludedSkill(int weapon) {
  // A weapon without a row counts as kind 0 and ends in the default, where 0 stands for no skill.
  auto* row = Tables().Equip_equip().GetBeanById(weapon);
  switch (row ? row->Type : 0) {
    case 101:
      return 1000036;
    case 102:
      return 1000033;
    case 103:
      return 1000032;
    case 104:
      return 1000031;
    default:
      return 0;
  }
}

bool Has(const std::vector<int>& list, int id) { return std::find(list.begin(), list.end(), id) != list.end(); }

// Takes nine rows out of the pool, or all; `weight` is that of the whole pool.
std::vector<const Skill_slotin*> DrawNine(std::vector<const Skill_slotin*>& pool, int weight) {
  std::vector<const Skill_slotin*> taken;
  for (int i = 0; i < 9; ++i) {
    // A row's chance is its share of the weight. With weights 5, 3, 2 and a place of 6, the first
    // row leaves 1, which is below 3, so the second is taken and 7 remains for the next draw. Once
    // the pool is empty the remaining rounds add nothing.
    int place = GameLogic::Random(0, weight);
    for (auto row = pool.begin(); row != pool.end(); ++row) {
      if (place < (*row)->Weight) {
        weight -= (*row)->Weight;
        taken.push_back(*row);
        pool.erase(row);
        break;
      }
      place -= (*row)->Weight;
    }
  }
  return taken;
}

std::vector<int> Ids(const std::vector<const Skill_slotin*>& rows) {
  std::vector<int> ids;
  for (const Skill_slotin* row : rows) ids.push_back(row->SkillID);
  return ids;
}

}  // namespace

// --- the pool ---

void EntityHero::InitSkillList() {
  // In another form it learns again what it knew.
  knownSkills_ = std::exchange(mLearnSkillList_, {});
  knownExtraSkills_ = std::exchange(mExtraLearnSkillList_, {});
  mSkillList_.clear();
  // WeightAll_ must stay the sum of the weights in mSkillList_, or the draws go wrong; whoever
  // adds or removes a row changes both.
  WeightAll_ = 0;
  int excluded = ExcludedSkill(LocalSave::Equip_GetWeapon()), stage = BattleModuleData::Get().Level_CurrentStage();
  for (const Skill_slotin& row : Tables().Skill_slotin().GetAllBeans()) {
    if (row.SkillID == excluded || Has(equipskills_, row.SkillID)) continue;
    // A row without weight could never be drawn by DrawNine, yet GetRandomSkill, which ignores
    // weights, could still return it.
    if (row.UnlockStage > stage || row.Weight < 1) continue;
    mSkillList_.push_back(&row);
    WeightAll_ += row.Weight;
  }
}

std::vector<int> EntityHero::GetSkill9() {
  auto taken = DrawNine(mSkillList_, WeightAll_);
  // An offer is not a choice: the nine go back into the pool, which keeps WeightAll_ true. Only
  // their order changes, and that does not alter the odds. OnLearned is what takes a skill out for
  // good.
  mSkillList_.insert(mSkillList_.end(), taken.begin(), taken.end());
  return Ids(taken);
}

std::vector<int> EntityHero::GetFirstSkill9() {
  // This pool is its own, so mSkillList_ and its weight stay as they are. The weights come from
  // the Skill_slotin rows, and a first skill without such a row is passed over.
  std::vector<const Skill_slotin*> pool;
  int weight = 0;
  for (const TableTool::Skill_slotfirst& first : Tables().Skill_slotfirst().GetAllBeans()) {
    auto* row = Tables().Skill_slotin().GetBeanById(first.SkillID);
    if (!row) continue;
    pool.push_back(row);
    weight += row->Weight;
  }
  std::vector<int> ids = Ids(DrawNine(pool, weight));
  if (ids.size() != 9) core::Reported("EntityHero_Skill", "GetFirstSkill9 count = {0}", ids.size());
  return ids;
}

int EntityHero::GetRandomSkill() const {
  // Each skill in the pool has the same chance here; 0 means that the pool is empty.
  if (mSkillList_.empty()) return 0;
  return mSkillList_[size_t(GameLogic::Random(0, int(mSkillList_.size())))]->SkillID;
}

// --- learning ---

void EntityHero::LearnSkill(int skillid) {
  int64_t places = m_EntityData->attribute.ExtraSkill.Value();
  // Extra places fill first: with two of them, the first two skills learned in this mode go to the
  // extra list and the third to the usual one.
  if (BattleModuleData::Get().GetMode() == GameMode::eLevel && int64_t(mExtraLearnSkillList_.size()) < places) {
    return LearnExtraSkill(skillid);
  }
  mLearnSkillList_.push_back(skillid);
  InstallLearned(skillid);
}
void EntityHero::LearnExtraSkill(int skillid) {
  mExtraLearnSkillList_.push_back(skillid);
  InstallLearned(skillid);
}
void EntityHero::InstallLearned(int skillid) {
  if (!bSettles) Ask<battle::Match>().Send(battle::Match::eLearnSkill, skillid);  // known already, in another form
  BattleInInitSkill(skillid);
}
void EntityHero::OnLearned(int skillid) {
  auto row = std::find_if(mSkillList_.begin(), mSkillList_.end(), [&](auto* one) { return one->SkillID == skillid; });
  // Skills from elsewhere may not be in the pool; leaving here keeps the weight untouched for
  // them.
  if (row == mSkillList_.end()) return;
  // Must come before the erase, which makes the iterator invalid.
  WeightAll_ -= (*row)->Weight;
  mSkillList_.erase(row);
}

// --- another form ---

// Its numbers are new and its skills are those of the run's record: potions and food, and what it has learned in other
// ways, come back here. Heals and gold do not come twice.
void EntityHero::OnNewForm() {
  EntityAttributeBase& attribute = m_EntityData->attribute;
  auto& tables = Tables();
  for (int id : LocalSave::BattleIn_GetPotions()) {
    auto* potion = tables.Shop_item().GetBeanById(id);
    for (const std::string& modifier : potion ? potion->EffectArgs : std::vector<std::string>())
      attribute.Excute(modifier);
  }
  for (int id : LocalSave::BattleIn_GetGoods()) {
    auto* food = tables.Goods_food().GetBeanById(id);
    if (!food) continue;
    for (const auto& change : food->DealGoodsData()) attribute.Excute(change);
  }
  // The exchange empties the member and the loop walks the old list, so calling this again does
  // not learn the same skills twice. Those that the new form has already are passed over.
  for (int id : std::exchange(knownSkills_, {})) {
    if (!Has(GetSkillList(), id)) LearnSkill(id);
  }
  for (int id : std::exchange(knownExtraSkills_, {})) {
    if (!Has(GetSkillList(), id)) LearnExtraSkill(id);
  }
}

// --- level-ups ---

bool EntityHero::ExcuteLevelUpAttributes(std::string_view name, int64_t value) {
  // Only noted here; OnLevelUpEvent applies the whole list at each level gained.
  mLevelUps_.push_back({std::string(name), value});
  return true;
}
void EntityHero::LevelUp() {
  GameLogic::CameraShake(GameLogic::CameraShakeType::Crit);
  PlayEffect(kLevelUpEffect);
  if (auto* words = m_HPSlider ? m_HPSlider->GetObject().FindDeep("LevelUp") : nullptr) {
    words->SetActive(false);  // from its beginning
    words->SetActive(true);
  }
  OnLevelUp(m_EntityData->Level);
}
void EntityHero::OnLevelUpEvent(int) {
  // Walks a copy: were one of these attributes to add to mLevelUps_ on the way, a loop over the
  // member itself could break.
  auto gains = mLevelUps_;
  for (const LevelUpData& gain : gains) m_EntityData->ExcuteAttributes(gain.name, gain.value);
}
void EntityHero::SetLevel(float exp, int level) {
  // Read before the data takes the new level. Going from 3 to 5 applies the gains twice, for 4 and
  // 5; an equal or lower level applies none.
  int before = m_EntityData->Level;
  m_EntityData->SetCurrentExpLevel(exp, level);
  for (int gained = before + 1; gained <= level; ++gained) OnLevelUpEvent(gained);
}

// --- the super skill ---

void EntityHero::InitSuperSkill(int skillid) {
  // The old skill must end first, because ending it also clears the double click that is set
  // below.
  EndSuperSkill();
  mSuperSkill_ = MakeSuperSkill(skillid);
  if (!mSuperSkill_) return;  // its button stays hidden
  Ask<battle::Stage>().SetDoubleClick({this, &EntityHero::OnDoubleClick});
  ScrollCircle::SuperSkillBase = mSuperSkill_.get();
  mSuperSkill_->Init(*this);
}
void EntityHero::EndSuperSkill() {
  // The member is empty before DeInit runs, so a double click or a second end during it finds no
  // skill; the local keeps the object alive until then.
  auto skill = std::exchange(mSuperSkill_, nullptr);
  if (!skill) return;
  Ask<battle::Stage>().SetDoubleClick(nullptr);
  skill->DeInit();
}
void EntityHero::OnDoubleClick() {
  if (mSuperSkill_) mSuperSkill_->UseSkill();
}
