/*
 * Keeps a list of running sprays and lets their goods out over the frames. StartDrop adds a spray
 * with its landing cells, Step advances all of them from the updater, and Drop takes the next
 * piece, fetches its object and sends it on its way. DropAll empties the same list at once.
 */
#include "modes/dead_good_mgr.h"

#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/updater.h"
#include "engine/numbers.h"
#include "maps/room_map.h"
#include "media/sound_manager.h"
#include "modes/food_base.h"

using engine::Vec3;

namespace {

constexpr int kEvery = 3;      // frames
constexpr int kOnCentre = 30;  // percent
constexpr int kSound = 5000009;
constexpr const char* kEquip = "1010101";

// A bow below the boss, three cells wide; many things lie in several. Above it where the room ends, and never where
// nobody could walk.
Vec3 PlaceInFan(Vec3 from, size_t index, size_t count) {
  constexpr size_t kInBow = 6;
  constexpr float kHalf = 1.5f, kNear = 0.6f, kDeep = 0.9f, kNext = 0.8f;
  const RoomMap& map = GameLogic::Map();
  // Six to a bow. Of 8 things, index 7 lies in bow 1, which begins at 6 and holds 2.
  size_t bow = index / kInBow, first = bow * kInBow, inBow = std::min(kInBow, count - first);
  // Runs from -1 to 1 across the bow. A single piece gets the middle, which also avoids dividing
  // by 0.
  float along = inBow > 1 ? 2 * float(index - first) / float(inBow - 1) - 1 : 0;
  // In the first bow the middle lies 1.5 below and the ends 1.5 aside and 0.6 below; the ends of
  // the second lie 1.9 aside and 1.4 below.
  Vec3 way{along * (kHalf + kNext / 2 * float(bow)), 0, -(kNear + kDeep * (1 - along * along) + kNext * float(bow))};
  if (map.ToOuterWall(from, {0, 0, -1}) < kNear + kDeep) way.z = -way.z;
  return map.GetFree(from + way);
}

}  // namespace

DeadGoodMgr::DeadGoodMgr() { Vyx::Util::Updater::AddUpdate({this, &DeadGoodMgr::Step}); }

void DeadGoodMgr::StartDrop(Spray spray, int radius) {
  // Step drops a piece before it looks whether any are left, so an empty list must not get in.
  if (spray.goodslist.empty()) return;
  Running& running = running_.emplace_back(Running{std::move(spray)});
  running.cells = GameLogic::Map().GetNearEmptyList(running.position, running.centre, radius);
}

void DeadGoodMgr::Step(float) {
  for (Running& spray : running_) {
    // While the body exists its frame count rests too, so the sound comes with the first piece.
    // Afterwards the last position stays.
    if (spray.body) {
      spray.position = spray.body->Position();
      continue;
    }
    if (spray.frame == 0) SoundManager::Get().PlayBattleSpecial(kSound, spray.position);
    // Pieces come at frames 0, 3, 6 and so on.
    if (spray.frame++ % kEvery == 0) Drop(spray);
    while (spray.fan && spray.next < spray.goodslist.size()) Drop(spray);
  }
  std::erase_if(running_, [](const Running& spray) { return spray.next >= spray.goodslist.size(); });
}

void DeadGoodMgr::DropAll() {
  for (Running& spray : running_) {
    while (spray.next < spray.goodslist.size()) Drop(spray);
  }
  running_.clear();
}

void DeadGoodMgr::Drop(Running& spray) {
  // Counted before anything can fail: a piece without an object is lost, but the loops that wait
  // for the end of the list still finish.
  const size_t index = spray.next++;
  const BattleDropData& one = spray.goodslist[index];
  std::string id = one.type == FoodType::eEquip ? kEquip : engine::ToText(int(one.childtype));
  engine::Object* object = GameLogic::EffectGet("Game/Food/" + id);
  auto* food = object ? object->Get<FoodBase>() : nullptr;
  if (!food) return;
  object->SetParent(spray.parent.get());
  object->SetLocalScale({1, 1, 1});
  // Init before SetEndPosition: it puts the piece at rest, and would cancel a flight already
  // begun.
  food->Init(one);
  food->SetEndPosition(spray.position, spray.fan ? PlaceInFan(spray.position, index, spray.goodslist.size())
                                                 : GetRandomEndPosition(spray.cells, spray.centre));
}

// Somewhere in the cell, and a little away from the walls.
Vec3 DeadGoodMgr::GetRandomEndPosition(const std::vector<Cell>& cells, Cell centre) {
  const RoomMap& map = GameLogic::Map();
  Cell cell = centre;
  // About three in ten land on the centre if it is empty. The rest take one of the cells near it,
  // or the centre after all when there are none.
  if (int r = GameLogic::Random(0, 100); (r >= kOnCentre || !map.IsEmpty(centre)) && !cells.empty()) {
    cell = cells[size_t(GameLogic::Random(0, int(cells.size())))];
  }
  Vec3 place = map.GetWorldPosition(cell);
  place.x += GameLogic::Random(-0.45f, 0.45f);
  place.z += GameLogic::Random(-0.45f, 0.45f);
  if (cell.x == 0) place.x += 0.15f;
  if (cell.x == map.Width() - 1) place.x -= 0.15f;
  // The first row lies at the far end of z, so away from its wall means a smaller z, unlike the
  // first column.
  if (cell.y == 0) place.z -= 0.2f;
  if (cell.y == map.Height() - 1) place.z += 0.2f;
  return place;
}
