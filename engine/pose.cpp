/*
 * Blends clips into the scene as weighted distances from a rest state. The order is Rest, which
 * takes over what others have changed, then Add for each clip, which sums, then Apply, which
 * writes. Placement goes through an Offset to the Joint of the object, which poses share and which
 * sums the offsets of them all; other floats, in component fields or materials, are kept as a
 * Number by each pose alone. LinksOf finds the targets of a clip once, and they are kept until
 * Leave.
 */
#include "engine/pose.h"

#include <unordered_map>

#include "engine/clock.h"
#include "engine/graphics/renderer.h"
#include "engine/ui/rect_transform.h"

namespace engine {
namespace {

using Channel = Clip::Channel;

float& Along(Vec3& v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }

struct Part {
  std::string_view name;
  int place;
};
constexpr Part kParts[] = {{"x", 0}, {"y", 1}, {"z", 2}, {"w", 3}, {"r", 0}, {"g", 1}, {"b", 2}, {"a", 3}};

// Takes ".r" off a name; 0 when there is none.
int TakePlace(std::string_view& name) {
  size_t dot = name.rfind('.');
  for (auto& [part, place] : kParts) {
    if (dot != name.npos && name.substr(dot + 1) == part) return name.remove_suffix(name.size() - dot), place;
  }
  return 0;
}

// The numbers that a field consists of.
float* NumbersIn(const Field& field, Component& component, int* count) {
  const std::pair<const FieldKind*, int> kKinds[] = {{&FieldKindOf<float>::Get(), 1},
                                                     {&FieldKindOf<Vec2>::Get(), 2},
                                                     {&FieldKindOf<Vec3>::Get(), 3},
                                                     {&FieldKindOf<Vec4>::Get(), 4},
                                                     {&FieldKindOf<Colour>::Get(), 4}};
  for (auto& [kind, numbers] : kKinds) {
    if (field.kind == kind) return *count = numbers, static_cast<float*>(field.In(&component));
  }
  return nullptr;
}

}  // namespace

// How a part rests, for all poses that move it.
class Joint {
 public:
  // One joint serves all poses that move the object, since a second one would take an already
  // moved state for its rest. The map holds it weakly, so it goes with the last offset that uses
  // it.
  static std::shared_ptr<Joint> Of(Object& object) {
    std::weak_ptr<Joint>& known = All()[object.Id()];
    std::shared_ptr<Joint> joint = known.lock();
    if (!joint) known = joint = std::make_shared<Joint>(object);
    return joint;
  }
  explicit Joint(Object& object) : object(&object), id_(object.Id()) {
    restPosition_ = position_ = object.LocalPosition();
    restRotation_ = rotation_ = object.LocalRotation();
    restScale_ = scale_ = object.LocalScale();
    restShown_ = shown_ = object.ActiveSelf();
    hangs_ = Hangs();
  }
  ~Joint() { All().erase(id_); }

  void AdoptRest();
  void Write();
  bool RestsShown() const { return restShown_; }

  Ref<Object> object;
  std::vector<Pose::Offset*> offsets;

 private:
  Vec3 Hangs() const;
  static std::unordered_map<uint64_t, std::weak_ptr<Joint>>& All() {
    // Never destroyed, so that a joint which dies at the end of the program still finds it.
    static auto& all = *new std::unordered_map<uint64_t, std::weak_ptr<Joint>>;  // by the object's id
    return all;
  }
  uint64_t id_;
  int64_t written_ = 0;  // in which frame
  // At rest, and as written last.
  Vec3 restPosition_, position_, restScale_, scale_, hangs_;
  Quat restRotation_, rotation_;
  bool restShown_, shown_;
};

// Where a part of the interface hangs on what is around it: it moves when that becomes larger.
Vec3 Joint::Hangs() const {
  const RectTransform* rect = object->GetRect();
  return rect ? object->LocalPosition() - Vec3{rect->AnchoredPosition().x, rect->AnchoredPosition().y, 0} : Vec3{};
}

// Somebody may have moved the part while no clip did.
void Joint::AdoptRest() {
  // A joint written in this frame or the one before is left alone: after a write in frame 10 this
  // returns in frame 11 and goes on from frame 12.
  if (!object || written_ + 1 >= Clock::Get().Frame()) return;
  // Only the distance since the last write counts: rest 1, written 3, found at 4 gives rest 2.
  restPosition_ += object->LocalPosition() - position_;
  position_ = object->LocalPosition();
  // The rest position already holds this change; without renewing it here, Write would add it
  // again.
  hangs_ = Hangs();
  if (!(object->LocalRotation() == rotation_)) {
    // The last rotation was rest * turn, so the new rest times the same turn gives the rotation
    // that was found.
    restRotation_ = (object->LocalRotation() * rotation_.Inverse() * restRotation_).Normalized();
    rotation_ = object->LocalRotation();
  }
  Vec3 scale = object->LocalScale();
  for (int i = 0; i < 3; ++i) {
    float now = Along(scale, i), last = Along(scale_, i);
    // Scale goes by ratio: rest 2, last 4, now 6 gives 3. Near 0 a ratio is of no use, and the
    // found value becomes the rest.
    if (now != last) Along(restScale_, i) = std::fabs(last) > 1e-3f ? Along(restScale_, i) * now / last : now;
  }
  scale_ = scale;
  if (object->ActiveSelf() != shown_) restShown_ = shown_ = object->ActiveSelf();
}

void Joint::Write() {
  if (!object) return;
  Pose::Offset all;
  for (Pose::Offset* one : offsets) {
    for (int i = 0; i < 3; ++i) all.axes[i] |= one->axes[i];
    all.turns |= one->turns;
    all.scales |= one->scales;
    all.switches |= one->switches;
    all.move += one->move;
    all.turn += one->turn;
    all.grow += one->grow;
    all.shown += one->shown;
  }
  written_ = Clock::Get().Frame();
  // If what is around the part shifts it by 50 while its anchored position stays, the rest shifts
  // by 50 too.
  Vec3 hung = std::exchange(hangs_, Hangs());
  restPosition_ += hangs_ - hung;
  // What no clip moves belongs to others: they may move it meanwhile.
  Vec3 position = object->LocalPosition();
  for (int i = 0; i < 3; ++i) {
    if (all.axes[i]) {
      Along(position, i) = Along(restPosition_, i) + Along(all.move, i);
    } else {
      Along(restPosition_, i) = Along(position, i);
    }
  }
  object->SetLocalPosition(position_ = position);
  if (all.turns) {
    object->SetLocalRotation(rotation_ = restRotation_ * Quat::Euler(all.turn));
  } else {
    restRotation_ = rotation_ = object->LocalRotation();
  }
  if (all.scales) {
    object->SetLocalScale(scale_ = Scale(restScale_, Vec3{1, 1, 1} + all.grow));
  } else {
    restScale_ = scale_ = object->LocalScale();
  }
  if (!all.switches) {
    restShown_ = shown_ = object->ActiveSelf();
  } else {
    // At rest shown, with a clip that hides at weight 0.6, 1 - 0.6 = 0.4 hides the part.
    shown_ = float(restShown_) + all.shown >= 0.5f;
    object->SetActive(shown_);
  }
}

// --- what a clip moves ---

Pose::Offset* Pose::OffsetOf(Object& object) {
  for (Offset& known : offsets_) {
    if (known.joint->object == &object) return &known;
  }
  Offset& made = offsets_.emplace_back();
  made.joint = Joint::Of(object);
  // Joints and links keep pointers to these elements, so offsets_ must not move them when it
  // grows, and Leave must take them out of the joint.
  made.joint->offsets.push_back(&made);
  return &made;
}

// For a track field Lamp.tint.g, TakePlace leaves Lamp.tint and place 1, and the component with
// the short name Lamp gives the address of the second float of its tint. Null when nothing fits.
Pose::Number* Pose::NumberOf(Object& object, const Clip::Track& track) {
  Number number;
  std::string_view name = track.field;
  if (track.channel == Channel::Material) {
    number.component = object.Get<Renderer>();
    number.place = TakePlace(name);
    number.property = name;
  } else {
    int place = TakePlace(name);
    size_t dot = std::min(name.find('.'), name.size());
    for (auto& component : object.Components()) {
      const FieldList& fields = component->Class().Fields();
      const Field* field = nullptr;
      if (track.channel == Channel::Alpha) {
        field = fields.Find("alpha");
        if (!field && (field = fields.Find("colour"))) place = 3;
      } else if (dot < name.size() && component->Class().shortName == name.substr(0, dot)) {
        field = fields.Find(name.substr(dot + 1));
      }
      int count = 0;
      float* found = field ? NumbersIn(*field, *component, &count) : nullptr;
      if (!found || place >= count) continue;
      number.component = component.get();
      number.field = found + place;
      break;
    }
  }
  if (!number.component) return nullptr;
  // Tracks on the same float share one Number, so that their sums add up; two would overwrite each
  // other.
  for (Number& known : numbers_) {
    if (known.component == number.component && known.field == number.field && known.property == number.property &&
        known.place == number.place) {
      return &known;
    }
  }
  number.rest = number.last = Get(number);
  return &numbers_.emplace_back(std::move(number));
}

const std::vector<Pose::Link>& Pose::LinksOf(Object& root, const std::shared_ptr<Clip>& clip) {
  // The root is not part of the key: until Leave, a pose must get the same root each time.
  for (const Links& known : links_) {
    if (known.clip == clip) return known.links;
  }
  Links made{clip, {}};
  for (const Clip::Track& track : clip->tracks) {
    // A track without a target keeps an empty link, since Add pairs links and tracks by index.
    Link& link = made.links.emplace_back();
    Object* object = track.part.empty() ? &root : root.FindDeep(track.part);
    if (!object) continue;
    if (track.channel >= Channel::Alpha) {
      link.number = NumberOf(*object, track);
      continue;
    }
    link.offset = OffsetOf(*object);
    // This and the comparisons in Add rest on the order of the channels: X to Z from 0, Pitch to
    // Roll, ScaleX to ScaleZ, Shown, then Alpha and later ones.
    if (track.channel <= Channel::Z) link.offset->axes[int(track.channel)] = true;
    link.offset->turns |= track.channel >= Channel::Pitch && track.channel <= Channel::Roll;
    link.offset->scales |= track.channel >= Channel::ScaleX && track.channel <= Channel::ScaleZ;
    link.offset->switches |= track.channel == Channel::Shown;
  }
  return links_.emplace_back(std::move(made)).links;
}

// --- numbers ---

float Pose::Get(const Number& number) {
  if (number.field) return *number.field;
  Vec4 value = static_cast<Renderer&>(*number.component).OwnMaterial().GetVector(number.property);
  return (&value.x)[number.place];
}

void Pose::Set(Number& number, float value) {
  if (number.field) {
    if (*number.field == value) return;
    *number.field = value;
    number.component->FieldsChanged();
    return;
  }
  Material& material = static_cast<Renderer&>(*number.component).OwnMaterial();
  Vec4 all = material.GetVector(number.property);
  (&all.x)[number.place] = value;
  material.SetVector(number.property, all);
}

// --- pictures ---

void Pose::Rest() {
  bool lost = false;
  for (Offset& offset : offsets_) {
    offset.joint->AdoptRest();
    lost |= !offset.joint->object;
  }
  for (Number& number : numbers_) {
    lost |= !number.component;
    float now = number.component ? Get(number) : number.last;
    // A value other than the one written last came from elsewhere and becomes the rest.
    if (now != number.last) number.rest = number.last = now;
  }
  if (lost) Leave();  // something may stand in its place now: all parts are looked for again
}

void Pose::Add(Object& root, const std::shared_ptr<Clip>& clip, float time, float weight) {
  const std::vector<Link>& links = LinksOf(root, clip);
  for (size_t i = 0; i < links.size(); ++i) {
    auto [offset, number] = links[i];
    if (!offset && !number) continue;
    const Clip::Track& track = clip->tracks[i];
    float value = track.curve.At(time);
    if (number) {
      // Rest 2, value 4 and weight 0.5 add 1, so Apply writes 3.
      number->sum += (value - number->rest) * weight;
      continue;
    }
    if (std::exchange(offset->still, false)) {
      offset->move = offset->turn = offset->grow = {};
      offset->shown = 0;
    }
    int channel = int(track.channel);
    if (track.channel <= Channel::Z) {
      Along(offset->move, channel) += value * weight;
    } else if (track.channel <= Channel::Roll) {
      Along(offset->turn, channel - int(Channel::Pitch)) += value * weight;
    } else if (track.channel <= Channel::ScaleZ) {
      // A value of 1 is no change: two clips at 1.5 and 1.2 with full weight give 1.7 times the
      // rest.
      Along(offset->grow, channel - int(Channel::ScaleX)) += (value - 1) * weight;
    } else {
      offset->shown += (value - float(offset->joint->RestsShown())) * weight;
    }
  }
}

void Pose::Apply() {
  for (Number& number : numbers_) {
    float sum = std::exchange(number.sum, 0.f);
    if (!number.component) continue;
    number.last = number.rest + sum;
    Set(number, number.last);
  }
  // By index: switching parts on runs code of others.
  for (size_t i = 0; i < offsets_.size(); ++i) {
    Offset& offset = offsets_[i];
    // The offset is not cleared after use, as the Write of another pose sums it too. It is only
    // marked still: the next Add clears it, and if none comes, the next Apply does, which takes
    // this pose's share off the part.
    if (std::exchange(offset.still, true)) {
      offset.move = offset.turn = offset.grow = {};
      offset.shown = 0;
    }
    offset.joint->Write();
  }
}

// Nothing of this pose stays behind.
void Pose::Leave() {
  for (Offset& offset : offsets_) {
    offset.move = offset.turn = offset.grow = {};
    offset.shown = 0;
    // Written while the offset is still in the joint's list, because its flags tell Write what to
    // bring back to rest. Taken out first, axes that no other pose moves would be adopted where
    // they stand.
    offset.joint->Write();
    std::erase(offset.joint->offsets, &offset);
  }
  links_.clear();
  numbers_.clear();
  offsets_.clear();
}

Pose::~Pose() { Leave(); }

}  // namespace engine
