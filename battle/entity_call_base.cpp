#include "battle/entity_call_base.h"

void EntityBabyBase::UpdateAttributes() {
  RemoveAlreadyAddAttributes();
  if (!Parent()) return;
  for (const std::string& modifier : Parent()->m_EntityData->mBabyAttributes) {
    m_EntityData->mSelfAttributes.push_back(modifier);
    m_EntityData->ExcuteAttributes(modifier);
  }
}

void EntityBabyBase::RemoveAlreadyAddAttributes() {
  for (const std::string& modifier : std::exchange(m_EntityData->mSelfAttributes, {})) {
    auto data = TableTool::Goods_goods::GetGoodData(modifier);
    m_EntityData->ExcuteAttributes(data.goodType, engine::Times(data.value, -1));
  }
}

void EntityBabyBase::UpdateSkillIds() {
  if (!Parent()) return;
  for (int id : Parent()->m_EntityData->mBabySkillIds) AddSkill(id);
}
