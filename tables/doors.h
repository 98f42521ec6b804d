// What the rules beside the tables ask of later rooms. How doors work: core/ask.h.
#pragma once

#include <cstdint>

class EntityBase;

namespace TableTool {

// How likely the mystic shop is to show up in the next room. The player keeps it from run to run.
struct MysticShopData {
  int stage = 1;  // the chapter that `rate` belongs to
  int rate = 0;   // in ten-thousandths

  template <class C>
  void Columns(C& c) {
    c("stage", stage)("rate", rate);
  }
};

// What the player has reached; save/ answers.
class Player {
 public:
  virtual uint64_t GetServerUserID() const { return 0; }  // 0 before the first login
  virtual int GetLevel() const { return 1; }
  virtual int64_t GetExp() const { return 0; }
  virtual int Stage_GetStage() const { return 1; }  // the highest open chapter
  virtual int MaxLevel() const { return 0; }        // the best room, counted over all chapters
  virtual MysticShopData GetMysticShop() const { return {}; }
  virtual void SetMysticShop(const MysticShopData&) {}
};

// A modifier applied to a body in battle; battle/ answers.
class Bodies {
 public:
  virtual void ExcuteAttributes(EntityBase&, std::string_view /*goodType*/, int64_t /*value*/, bool /*percent*/) {}
};

}  // namespace TableTool
