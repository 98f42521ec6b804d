// Those whom a behaviour summons, within the limits that its script gives, and those into which an entity splits.
#include "ai/ai_base.h"
#include "battle/doors.h"
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/math_vyx.h"
#include "maps/room_map.h"
#include "tables/characters.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Vec3;

namespace {

constexpr int kSummonEffect = 3100008, kSplitEffect = 3100009;

}  // namespace

// --- limits ---

int AIBase::CallData::GetCallCount() const {
  // The tightest of three limits: with 3 at a time, 10 in all of which 9 are used up, and 4 alive
  // at once of which 2 live, it is min(3, 1, 2) = 1.
  return std::min({perCount, MaxCount - CurAllCount, MaxAliveCount - CurAliveCount});
}
void AIBase::InitCallData(int callid, int alivecount, int count, int percount, int radiusmin, int radiusmax) {
  CallData& data = mCallList[callid];
  // New limits keep the running counts: mCallList[callid] finds the old entry or makes an empty
  // one, and its counts are read before the assignment overwrites them.
  data = {callid, alivecount, count, percount, radiusmin, radiusmax, data.CurAliveCount, data.CurAllCount};
}
bool AIBase::GetCanCall(int callid) const {
  auto found = mCallList.find(callid);
  return found != mCallList.end() && found->second.GetCanCall();
}
int AIBase::GetAliveCount(int callid) const {
  auto found = mCallList.find(callid);
  return found == mCallList.end() ? 0 : found->second.CurAliveCount;
}
void AIBase::AddCallCount(int callid) {
  auto found = mCallList.find(callid);
  if (found != mCallList.end()) ++found->second.CurAliveCount, ++found->second.CurAllCount;
}
void AIBase::RemoveCall(int id, Vec3 place) {
  auto found = mCallList.find(id);
  // Only the living count goes down. CurAllCount stays, so MaxCount also counts those who are
  // gone.
  if (found != mCallList.end()) --found->second.CurAliveCount;
  if (IsCallStand(id)) GameLogic::Map().CallPositionRecover(place);
}
bool AIBase::IsCallStand(int callid) {
  auto* row = FindCharacter(callid);
  return row && row->Speed == 0;
}

// --- summoning ---

// A place is kept for one that will stand there for good.
Vec3 AIBase::GetCallPlace(const CallData& data) {
  RoomMap& map = GameLogic::Map();
  Vec3 here = m_Entity->position(), place;
  if (!IsCallStand(data.CallID)) return map.RandomItemSides(here, data.radiusmin, data.radiusmax);
  if (map.RandomCallSide(here, data.radiusmin, data.radiusmax, place)) return place;
  return GetNearestEmpty({});  // the middle of the room
}
Vec3 AIBase::GetNearestEmpty(Vec3 place) {
  constexpr int kFar = 20;
  RoomMap& map = GameLogic::Map();
  Cell centre = map.GetRoomXY(place), found;
  if (map.IsEmpty(centre)) return place;
  // Looks further out step by step, so the first hit is near; after 20 steps without one it
  // settles for the place asked for.
  for (int size = 1; size <= kFar; ++size) {
    if (map.GetNearestEmpty(centre, size, found)) return map.GetWorldPosition(found);
  }
  return place;
}
void AIBase::Call(int callid) {
  auto found = mCallList.find(callid);
  if (found == mCallList.end()) return;
  // Read once, since AddCallCount in the loop changes what GetCallCount would answer.
  for (int left = found->second.GetCallCount(); left > 0; --left) {
    CallOneInternal(callid, GetCallPlace(found->second), true);
    AddCallCount(callid);
  }
}
void AIBase::Sow(int callid, int bulletid, Vec3 place) {
  // Counted when the shot leaves, not when it lands, so that another summons meanwhile respects
  // the limits. CallOne therefore adds nothing to the counts.
  AddCallCount(callid);
  m_Entity->SetCallID(callid, place);
  seed_ = {callid, bulletid, place};
}
// A stun may come before the shot: then nobody does.
void AIBase::ForgetLostSeed() {
  if (seed_.callid == 0 || !GameLogic::Release()) return;
  for (auto& shot : GameLogic::Release()->Bullet().All()) {
    // The shot is still under way, so the summons may yet come.
    if (shot && shot->BulletID == seed_.bulletid && shot->GetEntity() == m_Entity) return;
  }
  // Cleared before the count and the place are given back, so this cannot happen twice for one
  // seed.
  auto lost = std::exchange(seed_, {});
  RemoveCall(lost.callid, lost.place);
}
void AIBase::CallOne(Vec3 position, bool showcalleffect) {
  seed_ = {};
  CallOneInternal(m_Entity->CallID, position, showcalleffect);
}

void AIBase::CallOneInternal(int callid, Vec3 position, bool showcalleffect) {
  position.y = 0;
  auto* made =
      dynamic_cast<EntityCallBase*>(core::Ask<battle::Newcomers>().CreateEntityCall(callid, position.x, position.z));
  if (showcalleffect) GameLogic::PlayEffect(kSummonEffect, position);
  if (made) made->SetParent(m_Entity);
}

// For one that is shot to its place: an empty one.
Vec3 AIBase::GetRandomCall(int callid) {
  constexpr int kTries = 100;
  RoomMap& map = GameLogic::Map();
  for (int i = 0; i < kTries; ++i) {
    Vec3 place = GetCallPlace(mCallList[callid]);
    if (map.IsEmpty(map.GetRoomXY(place))) return {place.x, 0, place.z};
    // A kept place that turns out not to be empty goes back before the next try, or up to 100 of
    // them would stay taken.
    if (IsCallStand(callid)) map.CallPositionRecover(place);
  }
  return map.RandomPosition();
}

// --- splitting ---

void AIBase::Divide(int entityid, int count) {
  EntityBase& entity = *m_Entity;
  Vec3 place = entity.position();
  entity.SetDivideID(std::to_string(entity.GetObject().Id()));  // unless it has one
  // Read back after setting: a piece of a piece keeps the id it was given, so all that came from
  // one ancestor share it.
  std::string divideID = entity.GetDivideID();
  GameLogic::PlayEffect(kSplitEffect, place);
  // The whole is taken out before its pieces are made; its place was copied above.
  if (GameLogic::Release()) GameLogic::Release()->Entity().Remove(entity);
  for (int i = 0; i < count; ++i) {
    EntityBase* child = core::Ask<battle::Newcomers>().CreateDivideEntity(entityid, place.x, place.z);
    if (!child) continue;
    child->SetDivideID(divideID);
    if (count < 2) continue;
    // Spreads the pieces evenly: three go to -180, -60 and 60 degrees. A single one skips this and
    // gets no push.
    float angle = -180 + float(i) * 360 / float(count);
    child->DivideAction(Vyx::Util::MathVyx::Cos(angle), Vyx::Util::MathVyx::Sin(angle));
  }
}
