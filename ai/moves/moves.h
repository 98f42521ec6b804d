// The steps that move an entity, by number. Each file here holds a family of them and lists it at its end.
#pragma once

#include <array>
#include <memory>
#include <vector>

class ActionBase;
class AIBase;

using MoveArgs = std::array<float, 4>;  // as the script gives them, then 0

inline constexpr int kBombRun = 1;                                           // has no number of its own
inline constexpr int kBabyNormal = 2, kBabyMoveParent = 3, kBabyGround = 4;  // of pets

struct MoveRow {
  int id;
  std::shared_ptr<ActionBase> (*make)(AIBase& ai, const MoveArgs& args);
};
using MoveRows = std::vector<MoveRow>;
MoveRows Walks();
MoveRows PathWalks();
MoveRows Charges();
MoveRows Jumps();
MoveRows Hidings();
MoveRows Volleys();

std::shared_ptr<ActionBase> MakeMove(int id, AIBase& ai, const MoveArgs& args);  // none, and a report, for no such step

template <class T>
std::shared_ptr<ActionBase> NewMove(AIBase& ai, const MoveArgs& args) {
  return std::make_shared<T>(ai, args);
}
