/*
 * Holds what the weighted pickers need outside their templates: texts, the error for a pick
 * without candidates, and the draw that limits repeats.
 */
#include "core/weight_random.h"

#include <stdexcept>

#include "core/text.h"
#include "engine/class_info.h"

namespace Vyx::Util {

std::string AttackCallData::ToString() const {
  return Utils::FormatString("AttackCallData id:{0}, weight:{1}", id, weight);
}
std::string DeadCallData::ToString() const {
  return Utils::FormatString("DeadCallData id:{0}, weight:{1}", id, weight);
}

void NothingToPick(const std::type_info* record) {
  std::string kind = record ? "<" + engine::ReadableName(*record) + ">" : "";
  throw std::runtime_error("WeightRandom" + kind + ".GetRandom Weight Random Error!!!");
}

std::string WeightRandom::ToString() const {
  std::string text;
  for (auto& entry : List()) text += Utils::FormatString("{0}:{1} ", entry.id, entry.weight);
  return text;
}

WeightRandomCount::WeightRandomCount(int maxcontinuecount, int maxcount) : WeightRandomCount(maxcontinuecount) {
  for (int id = 0; id < maxcount; ++id) Add(id, 1);
}

int WeightRandomCount::GetRandom() {
  size_t index;
  // With a limit of 2, a third draw of the same entry in a row is thrown away and drawn again,
  // which takes another random number.
  do {
    index = PickIndex();
    // The only entry that can be drawn is taken however often it came.
  } while (index == last_ && streak_ >= maxcontinuecount_ && List()[index].weight != GetAllWeight());
  // `last_` starts as size_t(-1), which matches no index, so the first draw begins a streak of 1.
  streak_ = index == last_ ? streak_ + 1 : 1;
  last_ = index;
  return List()[index].id;
}

}  // namespace Vyx::Util
