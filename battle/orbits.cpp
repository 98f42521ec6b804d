/*
 * Turns things around an owner by a fixed angle each frame. Hung objects are children of a pivot
 * for their kind, so turning the pivot carries them along, and Arrange only spaces them under it.
 * Companions are not moved here: a ring holds just an angle and a list, from which
 * GetRotateFollowPosition works out a place on request.
 */
#include "battle/orbits.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/heading.h"
#include "tables/characters.h"

using engine::Object;
using engine::Vec3;

namespace {

struct Kind {
  const char* name;
  float rotate;    // degrees a frame
  float allangle;  // over which they are spread
  float radius;    // of the two in a pair; 0: no pairs
};
// The position in this table is the kind that the header's methods pass, and also the index into
// groups_; the three must stay in step.
constexpr Kind kKinds[] = {
    {"RotateAttribute", -5, 180, 3.5f}, {"RotateSword", 4, 180, 0.3f}, {"RotateShield", 1, 360, 0}};
constexpr float kFollowRotate = 3, kFollowRange = 3;

// The sign is kept: -359 turned by -5 gives -4, which is the same direction as 356.
float Turned(float angle, float by) { return std::fmod(angle + by, 360.f); }

}  // namespace

void Orbits::Begin() {
  // A second registration would turn everything twice a frame.
  if (turning_.Empty()) turning_.EachFrame({this, &Orbits::OnUpdate});
}
void Orbits::OnUpdate(float) {
  for (size_t kind = 0; kind < groups_.size(); ++kind) {
    Group& group = groups_[kind];
    if (!group.pivot) continue;
    group.angle = Turned(group.angle, kKinds[kind].rotate);
    group.pivot->SetLocalEuler({0, group.angle, 0});
  }
  for (auto& [id, ring] : rings_) ring.angle = Turned(ring.angle, kFollowRotate);
}

// --- objects ---

void Orbits::Add(size_t kind, Object& o) {
  Group& group = groups_[kind];
  if (!group.pivot) group.pivot = &Object::Make(kKinds[kind].name, &owner_.GetObject());
  Begin();
  group.objects.push_back(&o);
  o.SetParent(group.pivot.get(), Object::Placement::KeepLocal);
  o.SetLocalScale({1, 1, 1});
  o.SetLocalPosition({});
  Arrange(kind);
}
void Orbits::Remove(size_t kind, Object* o) {
  // What this kind does not hold is not given to the pool, so removing twice does nothing more.
  if (!o || std::erase(groups_[kind].objects, o) == 0) return;
  GameLogic::EffectCache(o);
  Arrange(kind);
}
void Orbits::Arrange(size_t kind) {
  auto& objects = groups_[kind].objects;
  std::erase(objects, nullptr);  // gone by themselves
  for (size_t i = 0; i < objects.size(); ++i) {
    // Four swords stand at 0, 45, 90 and 135 degrees, and their opposite halves fill the other
    // side. Three shields, which are single, stand at 0, 120 and 240.
    objects[i]->SetLocalEuler({0, float(i) * kKinds[kind].allangle / float(objects.size()), 0});
    for (int side : {0, 1}) {
      Object* ball = kKinds[kind].radius > 0 ? objects[i]->Find(side ? "1" : "0") : nullptr;
      if (ball)
        ball->SetLocalPosition(With(ball->LocalPosition(), engine::Axis::X, kKinds[kind].radius * float(1 - 2 * side)));
    }
  }
}

// --- companions ---

void Orbits::AddRotateFollow(EntityBase& entity) {
  Begin();
  auto& followers = rings_[entity.m_Data->CharID].followers;
  if (std::find(followers.begin(), followers.end(), &entity) == followers.end()) followers.push_back(&entity);
}
void Orbits::RemoveRotateFollow(EntityBase& entity) {
  auto ring = rings_.find(entity.m_Data->CharID);
  // The ring stays even when it is empty, and its angle goes on turning.
  if (ring != rings_.end()) std::erase(ring->second.followers, &entity);
}
Vec3 Orbits::GetRotateFollowPosition(const EntityBase& entity) const {
  auto found = rings_.find(entity.m_Data->CharID);
  if (found == rings_.end() || found->second.followers.empty()) return owner_.position();
  const Ring& ring = found->second;
  auto place = std::find(ring.followers.begin(), ring.followers.end(), &entity);
  size_t index = place == ring.followers.end() ? 0 : size_t(place - ring.followers.begin());
  // With three followers and a ring angle of 30, the one at index 2 stands at 270 degrees. An
  // entity that is not in the list gets the first place.
  float angle = ring.angle + 360 / float(ring.followers.size()) * float(index);
  return owner_.position() + Vyx::Util::Utils::GetDirection(angle) * kFollowRange;
}
