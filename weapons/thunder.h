// Lightning that a monster calls down all over the room, strike after strike. A mark slides from the monster to where
// each one will fall. The arcs that jump between bodies: battle/line_ctrl.h.
//
//   thunder_ = ThunderContinueMgr::GetThunderContinue({&entity, 5106, 4, 0.15f});
//
// Ended, or let go, it takes back its marks and all strikes that have not fallen yet.
#pragma once

#include <vector>

#include "core/sequence_pool.h"
#include "engine/object.h"

class EntityBase;

namespace ThunderContinueMgr {

struct ThunderContinueData {
  engine::Ref<EntityBase> entity;  // who calls: strikes are its bullets
  int bulletid = 0;
  int count = 0;
  float delay = 0;       // seconds between two, and until a mark has arrived
  float prev_scale = 1;  // of the marks
};

class ThunderContinueReceive : public engine::Live {
 public:
  explicit ThunderContinueReceive(const ThunderContinueData& data);
  ~ThunderContinueReceive() override { Deinit(); }
  void Deinit();

 private:
  void Mark(int index, engine::Vec3& place);
  ThunderContinueData data_;
  Vyx::Util::SequencePool seqs_;
  std::vector<engine::Ref<engine::Object>> marks_;
};

inline engine::Own<ThunderContinueReceive> GetThunderContinue(const ThunderContinueData& data) {
  return engine::MakeOwn<ThunderContinueReceive>(data);
}

}  // namespace ThunderContinueMgr
