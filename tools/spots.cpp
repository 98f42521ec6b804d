// Stands still in every room of a chapter, a quarter of a minute at a time, in spots that a player would choose, while
// nobody can die. Who is never hit there could stay for ever:
//
//   spots PACKED 2          a line for each drawing: of so many spots so many were safe, and where
#include <unistd.h>

#include <cstdio>

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/numbers.h"
#include "engine/random.h"
#include "maps/room_map.h"
#include "player/drawings.h"
#include "player/player.h"
#include "save/equips.h"
#include "save/stage.h"

namespace {

constexpr int kSpots = 8, kStay = 15 * 60, kFirst = 60;  // frames

// Called once a frame. Frame 1 of a room chooses the spots, frames from 60 on count for the
// current spot, and Take turns the counts into words and empties the list for the next room. Room
// 0 and every fifth room are not measured.
class Stander {
 public:
  void Stand(const TestPlayer::Room& room, int frame) {
    EntityBase* hero = GameLogic::Self();
    if (!hero || hero->GetIsDead()) return;
    EntityData& data = *hero->m_EntityData;
    // Must be read before the refill below: each call leaves health full, so whatever is missing
    // was lost since the last call.
    bool hurt = data.CurrentHP < data.MaxHP;
    data.CurrentHP = data.MaxHP;
    if (room.id == 0 || room.id % 5 == 0) return Grow(data);
    if (frame < kFirst) {
      if (frame == 1) Choose(*hero), Shrink(data);
      return;
    }
    // Frames 60 to 959 give index 0, frame 960 gives 1. Past the last spot the hero grows strong,
    // so that the fight can end.
    size_t index = size_t(frame - kFirst) / kStay;
    if (index >= spots_.size()) return Grow(data);
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
      if (!one || one->GetIsDead()) continue;
      // Monsters are refilled too, so that they live on to attack at the later spots.
      one->m_EntityData->CurrentHP = one->m_EntityData->MaxHP;
      spots_[index].sees += GameLogic::GetCanHit(*hero, one.get());
    }
    spots_[index].hits += hurt;
    hero->SetPosition(spots_[index].place);
  }
  std::string Take() {
    std::string text;
    int safe = 0;
    for (auto& spot : spots_) {
      // Going unhit proves little where hardly a monster could hit. The count adds up over
      // monsters and frames: 225 are needed, from one monster in 225 frames or three in 75.
      if (spot.hits > 0 || spot.sees < kStay / 4) continue;
      Cell cell = GameLogic::Map().GetRoomXY(spot.place);
      text += " (" + std::to_string(cell.x) + "," + std::to_string(cell.y) + ")", ++safe;
    }
    spots_.clear();
    return std::to_string(safe) + " safe of " + std::to_string(kSpots) + text;
  }
  bool Any() const { return !spots_.empty(); }

 private:
  struct Spot {
    engine::Vec3 place;
    int hits = 0, sees = 0;
  };
  void Grow(EntityData& data) {
    // The flag makes repeated calls harmless: the bonus is added once, and Shrink takes the same
    // amount off only while it is there.
    if (!std::exchange(strong_, true)) data.ExcuteAttributes("Attack", 1'000'000);
  }
  void Shrink(EntityData& data) {
    if (std::exchange(strong_, false)) data.ExcuteAttributes("Attack", -1'000'000);
  }
  void Choose(const EntityBase& hero) {
    const RoomMap& map = GameLogic::Map();
    std::vector<Cell> free;
    map.GetRects().ForEach([&](Cell c) {
      if (map.IsEmpty(c) && c.y > 2 && map.HasWayOut(c)) free.push_back(c);
    });
    spots_ = {{hero.position()}};
    for (size_t i = 1; i < kSpots && !free.empty(); ++i) {
      // Spreads the picks without chance, each about 2/13 of the list further on. With 100 free
      // cells, i = 1 gives 791900 / 13 % 100 = 15, i = 2 gives 30, and i = 7 has wrapped round to
      // 7. Short lists can repeat a cell.
      spots_.push_back({map.GetWorldPosition(free[i * 7919 * free.size() / 13 % free.size()])});
    }
  }
  std::vector<Spot> spots_;
  bool strong_ = false;
};

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) return std::fprintf(stderr, "usage: spots PACKED CHAPTER\n"), 2;
  int chapter = engine::ParseNumber(std::string_view(arguments[2]), 1);
  for (int run = 0; run < 2; ++run) {
    Driver play({arguments[1], {}, false, 720, 1280});
    engine::Random::Get().Seed(uint64_t(run) * 7919 + 1);
    play.Frames(5);
    LocalSave::mStage().CurrentStage = 6;
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
    Drawings drawn(chapter, run * 2);  // not mirrored
    TestPlayer player(play, TestPlayer::Good, unsigned(run) + 1);
    Stander stander;
    bool grown = false;
    player.onFrame = [&](const TestPlayer::Room& room, int frame) {
      // Once a run, as soon as there is a hero: with this much health, the damage of one frame
      // hardly kills before Stand refills it.
      if (EntityBase* hero = GameLogic::Self(); hero && !std::exchange(grown, true)) {
        hero->m_EntityData->ExcuteAttributes("HPMax", 10'000'000);
      }
      stander.Stand(room, frame);
    };
    player.PlayRun(chapter, [&](const TestPlayer::Room& room) {
      if (stander.Any())
        std::printf("%s: %s %s\n", drawn.Name(room.map).c_str(), stander.Take().c_str(), room.end.c_str());
      std::fflush(stdout);
    });
  }
  return 0;
}
