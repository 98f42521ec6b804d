// What the rules beside the tables ask of later rooms. How doors work: core/doors.h.
#pragma once

#include <cstdint>

#include "core/doors.h"

class EntityBase;

namespace TableTool {

// What the player has reached; save/ answers.
class Player {
 public:
  virtual int GetLevel() const { return 1; }
  virtual int64_t GetExp() const { return 0; }
  virtual int Stage_GetStage() const { return 1; }  // the highest open chapter
  virtual int overopencount() const { return 0; }   // runs since the last question for a rating
};

// A modifier applied to a body in battle; battle/ answers.
class Bodies {
 public:
  virtual void ExcuteAttributes(EntityBase&, std::string_view /*goodType*/, int64_t /*value*/, bool /*percent*/) {}
};

}  // namespace TableTool
