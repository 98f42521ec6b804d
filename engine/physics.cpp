/*
 * Finds out which colliders touch, pushes bodies out of walls and answers casts. Active colliders
 * lie in one list per layer, with their shapes and flat bounds kept beside them; a change only
 * marks an entry, and the next question refreshes it. A step gathers the touching pairs, moves the
 * bodies out of walls, which may add pairs, and then compares the sorted pairs with those of the
 * step before to call the begin and end hooks. Casts search the same lists and borrow their result
 * memory from a store of used ones.
 */
#include "engine/physics.h"

#include <bit>

#include "engine/log.h"

namespace engine {
namespace {

// Bodies that move further than this within one step were put there; shorter ways are walked, in pieces so short that
// no wall is skipped.
constexpr float kLongestWalk = 1, kPiece = 0.25f;

// A box seen from above. Height is left to the exact test, so things on different floors do meet
// here, and so do boxes that share no more than an edge.
struct Bounds {
  float minX, minZ, maxX, maxZ;
  bool Meets(const Bounds& o) const {
    return (minX <= o.maxX) & (maxX >= o.minX) & (minZ <= o.maxZ) & (maxZ >= o.minZ);
  }
};

Bounds BoundsOf(const Convex& shape) {
  Vec3 extent = shape.Extent();
  return {shape.centre.x - extent.x, shape.centre.z - extent.z, shape.centre.x + extent.x, shape.centre.z + extent.z};
}

// The active colliders of one layer. Their shapes are looked at again once something has changed and somebody asks.
struct Listed {
  // The four lists run in parallel: index i is the same collider in each, and it is that
  // collider's place_.
  std::vector<Bounds> bounds;
  std::vector<Convex> shapes;
  std::vector<Collider*> colliders;
  std::vector<uint8_t> stale;
  bool anyStale = false;

  // Has to run before bounds or shapes are read: a new entry is stale from the start, and its
  // shape is filled in only here.
  void Refresh() {
    if (!anyStale) return;
    anyStale = false;
    for (size_t i = 0; i < stale.size(); ++i) {
      if (!stale[i]) continue;
      stale[i] = false;
      shapes[i] = colliders[i]->Shape();
      bounds[i] = BoundsOf(shapes[i]);
    }
  }
  template <class F>
  void ForEachNear(const Bounds& area, F&& call) {
    for (size_t i = 0, count = bounds.size(); i < count; ++i) {
      if (bounds[i].Meets(area)) call(i);
    }
  }
};

// Two colliders that touch, the one that became active first in front.
struct Pair {
  // Copied from the colliders, so that a pair can be sorted, compared and recognised even after
  // one of them has ended or been switched off and on. The comparisons use nothing else.
  uint64_t firstSession, secondSession;
  Ref<Collider> first, second;
  bool operator<(const Pair& o) const {
    return firstSession != o.firstSession ? firstSession < o.firstSession : secondSession < o.secondSession;
  }
  bool operator==(const Pair& o) const { return firstSession == o.firstSession && secondSession == o.secondSession; }
};

struct Pushed {
  Body* body;
  Collider* collider;
};

// The nearest body counts, starting with the collider's own object, so a body inside another one's
// tree keeps its own colliders.
Body* BodyOf(const Collider& collider) {
  for (Object* object = &collider.GetObject(); object; object = object->Parent()) {
    if (Body* body = object->Get<Body>()) return body;
  }
  return nullptr;
}

Vec3 PointBetween(const Convex& a, const Convex& b) {
  Gap gap = Between(a, b);
  if (!(gap.normal == Vec3{})) return gap.point;
  // Deep in each other: the middle of what they share, as far as the boxes around them tell.
  Vec3 ofA = a.Extent(), ofB = b.Extent();
  auto middle = [](float a, float reachA, float b, float reachB) {
    // The middle of the overlap on one axis: for centres 0 and 1.5 with a reach of 1 each, they
    // share 0.5 to 1, which gives 0.75.
    return (std::max(a - reachA, b - reachB) + std::min(a + reachA, b + reachB)) / 2;
  };
  return {middle(a.centre.x, ofA.x, b.centre.x, ofB.x), middle(a.centre.y, ofA.y, b.centre.y, ofB.y),
          middle(a.centre.z, ofA.z, b.centre.z, ofB.z)};
}

}  // namespace

struct Physics::Parts {
  std::array<Listed, 32> layers;
  // Emptied lists that Hits has handed back, kept for their memory.
  std::vector<std::vector<Hit>> spareHits;
  uint64_t sessions = 0, steps = 0;
  // The pairs of this step and of the one before.
  std::vector<Pair> touching, before;
  std::vector<Pushed> pushed;

  void Add(Collider& collider) {
    collider.session_ = ++sessions;
    // Keeps the index within the 32 lists. The number is remembered because the object's layer may
    // change while the collider still lies in the old list.
    collider.listed_ = collider.GetObject().Layer() & 31;
    Listed& list = layers[size_t(collider.listed_)];
    collider.place_ = int(list.colliders.size());
    list.colliders.push_back(&collider);
    list.shapes.emplace_back();
    list.bounds.emplace_back();
    list.stale.push_back(true);
    list.anyStale = true;
  }
  void Remove(Collider& collider) {
    Listed& list = layers[size_t(collider.listed_)];
    auto close = [place = size_t(collider.place_)](auto& all) {
      all[place] = all.back();
      all.pop_back();
    };
    // The last entry fills the gap: when A leaves A B C, C gets place 0. If the leaving one is
    // itself the last, this writes back its own place, and the end of the method sets it to -1.
    // The order in a list therefore says nothing about who came first; the session does.
    list.colliders.back()->place_ = collider.place_;
    close(list.colliders);
    close(list.shapes);
    close(list.bounds);
    close(list.stale);
    collider.listed_ = collider.place_ = -1;
  }
  void Changed(Collider& collider) {
    if ((collider.GetObject().Layer() & 31) != collider.listed_) {
      // Add gives out a new session, and with it a contact that goes on would look like one that
      // ended and another that began. So the old number is put back.
      uint64_t session = collider.session_;
      Remove(collider);
      Add(collider);
      collider.session_ = session;
      return;
    }
    Listed& list = layers[size_t(collider.listed_)];
    list.stale[size_t(collider.place_)] = true;
    list.anyStale = true;
  }
  // Only for a listed collider. The reference points into the list and is good until a collider
  // joins or leaves that layer.
  Convex& ShapeOf(Collider& collider) {
    Listed& list = layers[size_t(collider.listed_)];
    list.Refresh();
    return list.shapes[size_t(collider.place_)];
  }

  // --- one step ---
  void Touched(Collider& a, Collider& b) {
    // The lower session goes in front, so the same two colliders give equal pairs whichever of
    // them was found first.
    if (a.session_ < b.session_) {
      touching.push_back({a.session_, b.session_, &a, &b});
    } else {
      touching.push_back({b.session_, a.session_, &b, &a});
    }
  }
  void FindTouching();
  void PushOut();
  Vec3 PushOut(std::span<const Pushed> parts, Vec3 offset);
  void Tell(const Pair& pair, bool begins);
  void Tell(Collider& own, Collider& other, std::span<const Vec3> points, bool trigger, bool begins);
};

Physics::Physics() : parts_(std::make_unique<Parts>()) {}
Physics::~Physics() = default;

Hits::Hits() {
  // Taken out of the store, so a cast made while the hits of another are still being read gets a
  // list of its own.
  auto& spare = Physics::Get().parts_->spareHits;
  if (spare.empty()) return;
  list_ = std::move(spare.back());
  spare.pop_back();
}

Hits::~Hits() {
  // A list without memory has nothing to give back, and at the end of the program physics may be
  // gone before the last hits.
  if (!list_.capacity() || !Physics::Exists()) return;
  list_.clear();
  Physics::Get().parts_->spareHits.push_back(std::move(list_));
}

// --- what colliders tell physics ---

void Collider::Activated() {
  if (!Physics::Exists()) return;
  // Becomes the head of the object's chain of active colliders, with the former head behind it.
  next_ = std::exchange(GetObject().collider_, this);
  Physics::Get().parts_->Add(*this);
}

void Collider::Deactivated() {
  // A place below 0 means that it was never listed, so there is nothing to undo.
  if (place_ < 0 || !Physics::Exists()) return;
  // `at` is the link that leads to a collider, not the collider itself, so the head and one
  // further back are unhooked in the same way.
  Collider** at = &GetObject().collider_;
  while (*at != this) at = &(*at)->next_;
  *at = next_;
  Physics::Get().parts_->Remove(*this);
}

void Collider::Changed() {
  // An unlisted collider needs no mark, since Add lists it as stale.
  if (place_ >= 0 && Physics::Exists()) Physics::Get().parts_->Changed(*this);
}

// --- casts ---

Hits Physics::Cast(const Convex& shape, Vec3 direction, float length, uint32_t layers, bool ray) {
  direction = direction.Normalized();
  length = std::max(length, 0.f);
  Vec3 extent = shape.Extent(), way = direction * length, from = shape.centre, to = from + way;
  Bounds area{std::min(from.x, to.x) - extent.x, std::min(from.z, to.z) - extent.z, std::max(from.x, to.x) + extent.x,
              std::max(from.z, to.z) + extent.z};
  // Beside the way, seen from above.
  float sideX = direction.z, sideZ = -direction.x, reach = std::fabs(sideX) * extent.x + std::fabs(sideZ) * extent.z;
  Hits hits;
  // Clearing the lowest set bit each time visits each layer of the mask once: binary 1010 gives
  // layer 1, then 3.
  for (uint32_t rest = layers; rest; rest &= rest - 1) {
    Listed& list = parts_->layers[size_t(std::countr_zero(rest))];
    list.Refresh();
    list.ForEachNear(area, [&](size_t i) {
      const Bounds& b = list.bounds[i];
      // The area around a slanting way is mostly empty, so a box must also reach the strip that
      // the shape passes over. For a way along z only x counts: with a shape reaching 1 and a box
      // 2 wide whose middle is 3 aside, 3 > 1 + 1 rules it out before the costlier Sweep.
      float aside = sideX * ((b.minX + b.maxX) / 2 - from.x) + sideZ * ((b.minZ + b.maxZ) / 2 - from.z);
      float wide = std::fabs(sideX) * (b.maxX - b.minX) / 2 + std::fabs(sideZ) * (b.maxZ - b.minZ) / 2;
      if (std::fabs(aside) > wide + reach) return;
      Gap gap;
      Meeting meeting = Sweep(shape, direction, length, list.shapes[i], gap);
      // A ray leaves out what it meets at its very start; a swept shape reports it.
      if (meeting == Meeting::None || (ray && meeting == Meeting::AtStart)) return;
      Collider* collider = list.colliders[i];
      hits.list_.push_back({gap.distance, gap.point, gap.normal, collider, &collider->GetObject()});
    });
  }
  // Nearest first; hits at the same distance come in no set order.
  std::sort(hits.list_.begin(), hits.list_.end(), [](const Hit& a, const Hit& b) { return a.distance < b.distance; });
  return hits;
}

Hits Physics::Ray(Vec3 origin, Vec3 direction, float length, uint32_t layers) {
  // A ray is the sweep of a sphere without size.
  return Cast(Convex::Sphere(origin, 0), direction, length, layers, true);
}
Hits Physics::SweepBox(Vec3 centre, Vec3 halfSize, Quat rotation, Vec3 direction, float length, uint32_t layers) {
  return Cast(Convex::Box(centre, halfSize, rotation), direction, length, layers, false);
}
Hits Physics::SweepSphere(Vec3 centre, float radius, Vec3 direction, float length, uint32_t layers) {
  return Cast(Convex::Sphere(centre, radius), direction, length, layers, false);
}
Hits Physics::SweepCapsule(Vec3 end, Vec3 otherEnd, float radius, Vec3 direction, float length, uint32_t layers) {
  return Cast(Convex::Capsule(end, otherEnd, radius), direction, length, layers, false);
}

// --- contacts ---

void Physics::Step() {
  Parts& parts = *parts_;
  ++parts.steps;
  std::swap(parts.touching, parts.before);
  parts.touching.clear();
  parts.FindTouching();  // before pushing, else contacts with walls would be lost
  parts.PushOut();
  // The same pair may come from FindTouching and again from several rounds of pushing. Sorting
  // brings the copies together for unique, and the walk below needs both lists sorted.
  std::sort(parts.touching.begin(), parts.touching.end());
  parts.touching.erase(std::unique(parts.touching.begin(), parts.touching.end()), parts.touching.end());

  // Hooks may do anything but run a step; both lists stay as they are.
  auto now = parts.touching.begin(), old = parts.before.begin();
  // A pair found only now begins, one found only before ends, and one in both goes on without a
  // call. With 1-2 and 1-4 now, 1-2 and 1-3 before, 1-3 ends and then 1-4 begins.
  while (now != parts.touching.end() || old != parts.before.end()) {
    if (old == parts.before.end() || (now != parts.touching.end() && *now < *old)) {
      parts.Tell(*now++, true);
    } else if (now == parts.touching.end() || *old < *now) {
      parts.Tell(*old++, false);
    } else {
      ++now, ++old;
    }
  }
}

void Physics::Parts::FindTouching() {
  for (size_t layer = 0; layer < 32; ++layer) {
    Listed& list = layers[layer];
    if (list.colliders.empty()) continue;
    list.Refresh();
    // The two shifts clear the bits below this layer, so two layers are compared once, from the
    // lower one; for layer 3, bits 0 to 2 go.
    for (uint32_t rest = Layers::Get().Touching(int(layer)) >> layer << layer; rest; rest &= rest - 1) {
      Listed& partner = layers[size_t(std::countr_zero(rest))];
      partner.Refresh();
      bool swap = partner.colliders.size() < list.colliders.size();
      Listed &few = swap ? partner : list, &many = swap ? list : partner;
      for (size_t i = 0; i < few.colliders.size(); ++i) {
        many.ForEachNear(few.bounds[i], [&](size_t k) {
          // Within a single layer each collider would meet itself and each pair would come up
          // twice.
          if (&few == &many && k <= i) return;
          Collider &a = *few.colliders[i], &b = *many.colliders[k];
          if (!Overlap(few.shapes[i], many.shapes[k])) return;
          Body* body = BodyOf(a);
          // Parts of one object or of one body do not touch each other. Two colliders that both
          // have no body do.
          if (&a.GetObject() != &b.GetObject() && (!body || body != BodyOf(b))) Touched(a, b);
        });
      }
    }
  }
}

void Physics::Parts::PushOut() {
  pushed.clear();
  for (size_t layer = 0; layer < 32; ++layer) {
    if (!Layers::Get().PushedOutOf(int(layer))) continue;
    for (Collider* collider : layers[layer].colliders) {
      if (collider->trigger_) continue;
      if (Body* body = BodyOf(*collider)) pushed.push_back({body, collider});
    }
  }
  // Brings the colliders of one body together for the loop below. Ids and sessions give an order
  // that does not depend on places in the lists, which change whenever a collider leaves.
  std::sort(pushed.begin(), pushed.end(), [](const Pushed& a, const Pushed& b) {
    uint64_t left = a.body->GetObject().Id(), right = b.body->GetObject().Id();
    return left != right ? left < right : a.collider->session_ < b.collider->session_;
  });
  for (size_t begin = 0, end; begin < pushed.size(); begin = end) {
    Body& body = *pushed[begin].body;
    for (end = begin + 1; end < pushed.size() && pushed[end].body == &body;) ++end;
    std::span<const Pushed> colliders(&pushed[begin], end - begin);
    Vec3 place = body.GetObject().Position(), walked, out;
    if (!body.frozen) {
      // last_ means something only if the body took part in the step just before; otherwise it
      // counts as not having walked.
      if (body.lastStep_ + 1 == steps) walked = place - body.last_;
      float way = walked.Length();
      // A walk of 0.6 makes 3 pieces, tried at 2/3 and 1/3 of the way back and then at the end,
      // each starting with the push gathered so far. So a thin wall in between is met although the
      // end lies behind it. A way longer than kLongestWalk is looked at only where it ends.
      int pieces = way > kLongestWalk ? 1 : std::max(1, int(std::ceil(way / kPiece)));
      for (int ahead = pieces - 1; ahead >= 0; --ahead) {
        Vec3 offset = out - walked * (float(ahead) / float(pieces));
        out += PushOut(colliders, offset);
      }
      // A free body is not written to: going through the parent's inverse could shift it by a
      // rounding error.
      if (!(out == Vec3{})) body.GetObject().SetPosition(place + out);
    }
    // Kept for frozen bodies too, so that once released they are measured from where they last
    // stood.
    body.last_ = place + out;
    body.lastStep_ = steps;
  }
}

// How far a body whose colliders stand `offset` away from their places has to move to be free.
Vec3 Physics::Parts::PushOut(std::span<const Pushed> colliders, Vec3 offset) {
  Vec3 out;
  // The deepest first: what stands in one straight wall made of many stones then leaves it straight.
  for (int round = 0; round < 8; ++round) {
    // Each round takes the longest way out of any wall and looks again from there, until no wall
    // is left. After eight rounds the sum is taken as it is, so a body jammed between walls cannot
    // hold up the step.
    Vec3 furthest;
    for (const Pushed& part : colliders) {
      // A copy, because it is shifted to the place being tried while the listed shape stays where
      // the collider is.
      Convex shape = ShapeOf(*part.collider);
      shape.centre += offset + out;
      Bounds area = BoundsOf(shape);
      uint32_t walls = Layers::Get().PushedOutOf(part.collider->listed_);
      for (; walls; walls &= walls - 1) {
        Listed& list = layers[size_t(std::countr_zero(walls))];
        list.Refresh();
        list.ForEachNear(area, [&](size_t i) {
          Collider& wall = *list.colliders[i];
          if (wall.trigger_ || !Overlap(shape, list.shapes[i]) || BodyOf(wall) == part.body) return;
          // Noted here as well, because a wall met on the way may no longer be touched at the end,
          // where FindTouching looked.
          Touched(*part.collider, wall);
          Vec3 way = WayOut(shape, list.shapes[i]);
          if (way.SquareLength() > furthest.SquareLength()) furthest = way;
        });
      }
    }
    if (furthest == Vec3{}) break;
    out += furthest;
  }
  return out;
}

void Physics::Parts::Tell(const Pair& pair, bool begins) {
  Keep<Collider> first(pair.first), second(pair.second);
  // The session has to match too: a collider switched off and on again is listed once more but
  // under a new number, and the old pair is not its own.
  auto still = [&] {  // whoever was switched off meanwhile has no contacts any more
    return first && second && first->Alive() && second->Alive() && first->place_ >= 0 && second->place_ >= 0 &&
           first->session_ == pair.firstSession && second->session_ == pair.secondSession;
  };
  if (!still()) return;
  bool trigger = first->trigger_ || second->trigger_;
  Vec3 point;
  // Taken from the shapes as they stand now, after the pushing.
  if (!trigger) point = PointBetween(ShapeOf(*first), ShapeOf(*second));
  // Triggers get an empty span. Otherwise it points to the local variable above, so a hook that
  // wants the point for later has to copy it.
  std::span<const Vec3> points(&point, trigger ? 0 : 1);
  Tell(*first, *second, points, trigger, begins);
  // Asked again, since the hooks of the first side may have ended or switched off either collider.
  if (still()) Tell(*second, *first, points, trigger, begins);
}

void Physics::Parts::Tell(Collider& own, Collider& other, std::span<const Vec3> points, bool trigger, bool begins) {
  Contact contact{own, other, other.GetObject(), points};
  Keep<Object> object(&own.GetObject());
  // The size is read anew each time because a hook may add or remove components, and the Keep
  // holds the one whose hook is running. What a hook throws is reported, and the next component is
  // still told.
  for (size_t i = 0; i < object->Components().size(); ++i) {
    Keep<Component> component(object->Components()[i].get());
    try {
      if (trigger) {
        begins ? component->TriggerBegin(contact) : component->TriggerEnd(contact);
      } else {
        begins ? component->CollisionBegin(contact) : component->CollisionEnd(contact);
      }
    } catch (...) {
      ReportCurrentException(component->Class().shortName + "::" + (trigger ? "Trigger" : "Collision") +
                             (begins ? "Begin" : "End"));
    }
  }
}

}  // namespace engine
