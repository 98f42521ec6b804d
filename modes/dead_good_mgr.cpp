#include "modes/dead_good_mgr.h"

#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/updater.h"
#include "engine/numbers.h"
#include "maps/room_map.h"
#include "modes/food_base.h"

using engine::Vec3;

namespace {
constexpr int kEvery = 3;      // frames
constexpr int kOnCentre = 30;  // percent
constexpr const char* kEquip = "1010101";
}  // namespace

DeadGoodMgr::DeadGoodMgr() { Vyx::Util::Updater::AddUpdate({this, &DeadGoodMgr::Step}); }

void DeadGoodMgr::StartDrop(Vec3 position, std::vector<BattleDropData> goodslist, int radius, engine::Object* parent) {
  if (goodslist.empty()) return;
  Spray spray{.position = position, .goodslist = std::move(goodslist), .parent = parent};
  spray.cells = GameLogic::Map().GetNearEmptyList(position, spray.centre, radius);
  sprays_.push_back(std::move(spray));
}

void DeadGoodMgr::Step(float) {
  for (Spray& spray : sprays_) {
    if (spray.frame++ % kEvery == 0) Drop(spray, spray.goodslist[spray.next++]);
  }
  std::erase_if(sprays_, [](const Spray& spray) { return spray.next >= spray.goodslist.size(); });
}

void DeadGoodMgr::Drop(const Spray& spray, const BattleDropData& one) {
  std::string id = one.type == FoodType::eEquip ? kEquip : engine::ToText(int(one.childtype));
  engine::Object* object = GameLogic::EffectGet("Game/Food/" + id);
  auto* food = object ? object->Get<FoodBase>() : nullptr;
  if (!food) return;
  object->SetParent(spray.parent.get());
  object->SetLocalScale({1, 1, 1});
  food->Init(one);
  food->SetEndPosition(spray.position, GetRandomEndPosition(spray.cells, spray.centre));
}

// Somewhere in the cell, and a little away from the walls.
Vec3 DeadGoodMgr::GetRandomEndPosition(const std::vector<Cell>& cells, Cell centre) {
  const RoomMap& map = GameLogic::Map();
  Cell cell = centre;
  if (int r = GameLogic::Random(0, 100); (r >= kOnCentre || !map.IsEmpty(centre)) && !cells.empty()) {
    cell = cells[size_t(GameLogic::Random(0, int(cells.size())))];
  }
  Vec3 place = map.GetWorldPosition(cell);
  place.x += GameLogic::Random(-0.45f, 0.45f);
  place.z += GameLogic::Random(-0.45f, 0.45f);
  if (cell.x == 0) place.x += 0.15f;
  if (cell.x == map.Width() - 1) place.x -= 0.15f;
  if (cell.y == 0) place.z -= 0.2f;
  if (cell.y == map.Height() - 1) place.z += 0.2f;
  return place;
}
