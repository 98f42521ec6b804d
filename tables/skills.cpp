/*
 * Lists the skills that a chapter adds, the first of each icon in the order of the table, and
 * turns a talent's base values and growth into modifier texts for a level.
 */
#include "tables/skills.h"

#include <algorithm>
#include <cmath>

#include "core/math_vyx.h"
#include "core/report.h"
#include "core/text.h"
#include "tables/goods.h"
#include "tables/registry.h"

namespace TableTool {

using Vyx::Util::Utils::FormatString;

std::vector<int> Skill_slotinModel::GetSkillsByStage(int stage) const {
  std::vector<int> skills;
  for (const Skill_slotin& row : GetAllBeans())
    if (row.UnlockStage == stage && !is_have_same_skill(skills, row.SkillID)) skills.push_back(row.SkillID);
  return skills;
}

bool Skill_slotinModel::is_have_same_skill(const std::vector<int>& skills, int skillid) {
  auto& rows = Tables().Skill_skill();
  const Skill_skill* skill = rows.GetBeanById(skillid);
  // An id without a row is the same as no other, so GetSkillsByStage keeps it.
  return skill && std::any_of(skills.begin(), skills.end(), [&](int id) {
           const Skill_skill* other = rows.GetBeanById(id);
           return other && other->SkillIcon == skill->SkillIcon;
         });
}

std::vector<std::string> Skill_slotoutModel::GetAttributes(int card, int level) const {
  std::vector<std::string> lines;
  const Skill_slotout* row = GetBeanById(card);
  if (!row) return lines;
  // Growth i belongs to base i, so lists of unequal length give nothing.
  if (row->AddAttributes.size() != row->BaseAttributes.size()) {
    core::Reported("Skill_slotoutModel_Extra", "GetAttributes[{0}] attributes is error.", card);
    return lines;
  }
  int more = level - 1;
  for (size_t i = 0; i < row->BaseAttributes.size(); ++i) {
    Goods_goods::GoodData data = Goods_goods::GetGoodData(row->BaseAttributes[i]);
    float growth = row->AddAttributes[i];
    if (data.percent) {
      // The value of a percent is in hundredths: 500 with a growth of 2 gives (2 * 2 * 100 + 500)
      // / 100 = 9 at level 3.
      float total = (growth * float(more) * 100 + float(data.value)) / 100;
      lines.push_back(FormatString("{0} {1} {2}", data.goodType, total < 0 ? "-" : "+", std::fabs(total)));
    } else {
      // Growth is made whole before it is multiplied: 10 with a growth of 5 gives 25 at level 4.
      int64_t total = data.value + more * engine::ToLong(growth);
      lines.push_back(
          FormatString("{0} {1} {2}", data.goodType, total < 0 ? "-" : "+", Vyx::Util::MathVyx::Abs(total)));
    }
  }
  return lines;
}

}  // namespace TableTool
