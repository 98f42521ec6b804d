/*
 * Lines up a mark and a strike for each count on timed sequences when it is built. With 4 strikes
 * and a delay of 0.15, marks start at 0, 0.15, 0.3 and 0.45 seconds, and each strike follows its
 * mark by 1.4.
 */
#include "weapons/thunder.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "engine/tween.h"
#include "maps/room_map.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;
using engine::Vec3;

namespace ThunderContinueMgr {

ThunderContinueReceive::ThunderContinueReceive(const ThunderContinueData& data) : data_(data) {
  constexpr float kWarned = 1.4f;  // seconds from the mark to the strike
  for (int i = 0; i < data.count; ++i) {
    // Shared by both calls: Mark chooses the place, and the strike reads it long after the
    // constructor has returned.
    auto place = std::make_shared<Vec3>();
    seqs_.Get()
        .Wait(data.delay * float(i))
        .Call([this, i, place] { Mark(i, *place); })
        .Wait(kWarned)
        .Call([this, place] {
          if (data_.entity) GameLogic::CreateBullet(data_.entity.get(), data_.bulletid, *place, 0);
        });
  }
}

// The strikes go through the quarters of the room in turn, and not onto who calls them.
void ThunderContinueReceive::Mark(int index, Vec3& place) {
  constexpr float kNear = 2;
  constexpr int kQuarters = 4, kTries = 20;
  if (!data_.entity) return;
  Vec3 caller = data_.entity->position();
  place = GameLogic::Map().RandomPosition(index % kQuarters);
  // The tries are bounded, so in a tight room the last place is taken even if it is near the
  // caller.
  for (int i = 0; i < kTries && (place - caller).Length() < kNear; ++i) {
    place = GameLogic::Map().RandomPosition(index % kQuarters);
  }
  Object* mark = GameLogic::EffectGet("Game/PrevEffect/BulletPrev_1083");
  if (!mark) return;
  marks_.push_back(mark);
  mark->SetPosition(caller);
  mark->SetLocalScale(Vec3{1, 1, 1} * data_.prev_scale);
  Play(MoveTo(*mark, place, data_.delay));
}

void ThunderContinueReceive::Deinit() {
  // The sequences go first, since they could still add marks. Tweens are killed before a mark is
  // handed back, so that none goes on moving it. A second call finds the list empty.
  seqs_.Clear();
  for (auto& mark : std::exchange(marks_, {})) {
    if (!mark) continue;
    engine::Sequence::KillTweens(*mark);
    GameLogic::EffectCache(mark.get());
  }
}

}  // namespace ThunderContinueMgr
