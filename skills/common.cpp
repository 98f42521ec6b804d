/*
 * Looks up an effect's row and hangs the effect on the node it names, or on the entity's own
 * object if there is no such node.
 */
#include "skills/common.h"

#include "battle/entity_base.h"
#include "core/game_tools.h"
#include "tables/general.h"
#include "tables/registry.h"

engine::Object* skills::AttachEffect(EntityBase& entity, int fxId) {
  auto* row = Tables().Fx_fx().GetBeanById(fxId);
  engine::Object* effect = row ? GameLogic::EffectGet(row->Path) : nullptr;
  if (!effect) return nullptr;
  engine::Object* node = entity.GetKetNode(row->Node);
  GameTools::SetParentNormal(*effect, node ? *node : entity.GetObject());
  return effect;
}
