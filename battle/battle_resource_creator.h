// A few battle objects that are made anew at each request. None when the template is missing.
#pragma once

#include "engine/object.h"

namespace BattleResourceCreator {

engine::Object* Get3097Base(engine::Object* parent = nullptr);  // stands on the ground below its parent
engine::Object* GetFootCircle(engine::Object* parent = nullptr);
engine::Object* GetFoodEquipEffect_Equip(engine::Object* parent = nullptr);
engine::Object* GetFoodEquipEffect_EquipExp(engine::Object* parent = nullptr);

}  // namespace BattleResourceCreator
