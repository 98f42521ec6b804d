/*
 * Keeps the tree of objects and takes their components through creation, activity and end. Attach
 * and Follow are the centre: a new place in the tree settles the scene, marks the world matrix as
 * out of date and recomputes activity, and a change of activity runs down through components and
 * children and calls their hooks. World matrices are worked out when asked for, not when something
 * moves. Destroy only marks and queues, while DestroyNow runs the hooks and lets go before it
 * returns. Hooks may change the tree under the code that calls them, hence the Keeps and the loops
 * by index.
 */
#include "engine/object.h"

#include "engine/collider.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/ui/rect_transform.h"

namespace engine {
namespace {

// The last id given out. The first object gets 1, and a larger id means an object made later;
// physics sorts bodies by it.
uint64_t lastId = 0;

// Calls one hook. The component is kept while it runs, so it may end itself; what it throws ends only this call.
template <class F>
void Call(Component& component, const char* hook, F&& work) {
  Keep<Component> keep(&component);
  try {
    work(component);
  } catch (...) {
    ReportCurrentException(component.Class().shortName + "::" + hook);
  }
}

}  // namespace

// --- components ---

Component::Component() = default;
Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (created_) Follow();
}

bool Component::Doomed() const { return doomed_ || !Alive() || object_->Doomed(); }

// Created waits for the first time the object is active in a scene, but not for the component to
// be enabled. created_ and active_ are set before their hooks run, so a hook that leads back here
// does not set off the same hook again.
void Component::Follow() {
  Scene* scene = object_->scene_;
  bool shown = object_->active_ && scene;
  if (shown && !created_) {
    created_ = true;
    Call(*this, "Created", [](Component& self) { self.Created(); });
    // Created may have ended this component or switched its object off, so both are looked at
    // again, and enabled_ is read only after it.
    if (!Alive()) return;
    shown = object_->active_;
  }
  bool active = shown && enabled_ && created_;
  if (active == active_) return;
  active_ = active;
  if (active) {
    // The scene hears of the change before the hook does, in both directions, and active_ already
    // has its new value for both.
    scene->Join(*this);
    Call(*this, "Activated", [](Component& self) { self.Activated(); });
  } else {
    scene->Leave(*this);
    Call(*this, "Deactivated", [](Component& self) { self.Deactivated(); });
  }
}

// --- tree ---

Object::Object() : id_(++lastId) {}

Object& Object::Make(std::string name, Object* parent) {
  Own<Object> made(new Object);
  Object& object = *made;
  object.name = std::move(name);
  (parent ? parent : Scene::Get().root_.get())->Attach(std::move(made));
  return object;
}

// Takes the path one name at a time. For "A/B" every child named A is searched for B until one has
// it, so a second A still gets its turn when the first has no B. A name that itself contains a
// slash is never matched.
Object* Object::Find(std::string_view path) const {
  size_t slash = path.find('/');
  std::string_view first = path.substr(0, slash);
  for (auto& child : children_) {
    if (child->name != first) continue;
    if (slash == path.npos) return child.get();
    if (Object* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

// The whole path is tried from here before going down. After that it is depth first: a match far
// below the first child beats a direct child of the second.
Object* Object::FindDeep(std::string_view path) const {
  if (Object* found = Find(path)) return found;
  for (auto& child : children_) {
    if (Object* found = child->FindDeep(path)) return found;
  }
  return nullptr;
}

Object* FindBelow(Object& root, std::string_view path) { return root.FindDeep(path); }

std::vector<Object*> Object::Descendants() const {
  std::vector<Object*> all;
  auto visit = [&](auto& self, const Object& object) -> void {
    for (auto& child : object.children_) {
      all.push_back(child.get());
      self(self, *child);
    }
  };
  visit(visit, *this);
  return all;
}

// An object is not below itself, so SetParent has to ask about that case separately.
bool Object::IsBelow(const Object& other) const {
  for (const Object* above = parent_; above; above = above->parent_) {
    if (above == &other) return true;
  }
  return false;
}

// What stands directly under the scene's root answers that it has no parent, although parent_ does
// point to the root.
Object* Object::Parent() const { return scene_ && parent_ == scene_->root_.get() ? nullptr : parent_; }

// Needs a parent, whose list it searches at once. The layout is told while parent_ still says
// where the object stood. Scene and activity stay as they were until Attach compares them, so a
// move from one active parent to another calls no activity hooks. Whoever drops the result lets go
// of the object.
Own<Object> Object::TakeOut() {
  if (rect_) rect_->LayoutChanged();
  auto& list = parent_->children_;
  auto place = std::find_if(list.begin(), list.end(), [&](auto& child) { return child.get() == this; });
  Own<Object> taken = std::move(*place);
  list.erase(place);
  parent_ = nullptr;
  return taken;
}

// Whoever says so has said it to everybody above.
void Object::SetDrawsBelow() {
  for (Object* object = this; object && !object->drawsBelow_; object = object->parent_) object->drawsBelow_ = true;
}

void Object::Attach(Own<Object> child) {
  Object& object = *child;
  object.parent_ = this;
  children_.push_back(std::move(child));
  if (object.drawsBelow_) SetDrawsBelow();
  auto adopt = [](auto& self, Object& one, Scene* scene) -> void {
    one.scene_ = scene;
    for (auto& below : one.children_) self(self, *below, scene);
  };
  // One tree has one scene throughout, so when the top already has the right one nothing below
  // needs a visit. It must be set before Follow, which reads it here and in the components.
  if (object.scene_ != scene_) adopt(adopt, object, scene_);
  object.Moved();
  if (object.rect_) object.rect_->ParentChanged();
  object.Follow();
}

void Object::SetParent(Object* parent, Placement placement) {
  if (!parent) parent = scene_ ? scene_->root_.get() : nullptr;
  // A parent from its own subtree would close a ring that belongs to nobody, so such a call
  // changes nothing.
  if (!parent || parent == this || parent->IsBelow(*this)) return;
  // Read before the move; afterwards they would follow from the new parent.
  Vec3 position = Position(), scale = Scale();
  Quat rotation = Rotation();
  // Attach may call hooks that end this very object.
  Keep<Object> keep(this);
  parent->Attach(TakeOut());
  if (placement == Placement::KeepLocal || !Alive()) return;
  SetRotation(rotation);
  Vec3 above = parent->Scale();
  // Divides by the new parent's scale: a world scale of 6 under a parent scaled 2 becomes 3. An
  // axis that the parent has flattened to 0 cannot be made up for and gets 0.
  SetLocalScale({above.x ? scale.x / above.x : 0, above.y ? scale.y / above.y : 0, above.z ? scale.z / above.z : 0});
  SetPosition(position);
}

size_t Object::Order() const {
  auto& list = parent_->children_;
  return size_t(std::find_if(list.begin(), list.end(), [&](auto& child) { return child.get() == this; }) -
                list.begin());
}

void Object::SetOrder(size_t order) {
  auto& list = parent_->children_;
  // An order past the end means the last place, which is how SetLast can pass size_t(-1).
  size_t from = Order(), to = std::min(order, list.size() - 1);
  // Those in between close up and keep their order: moving B from 1 to 3 in A B C D gives A C D B.
  if (from < to) std::rotate(list.begin() + long(from), list.begin() + long(from) + 1, list.begin() + long(to) + 1);
  if (to < from) std::rotate(list.begin() + long(to), list.begin() + long(from), list.begin() + long(from) + 1);
  if (rect_) rect_->LayoutChanged();
}

void Object::SetLayer(int layer) {
  layer_ = layer;
  // Physics files colliders by layer, so a new layer has to reach them just as a new place does.
  Collider::PlaceChanged(collider_);
}

void Object::SetLayerBelow(int layer) {
  SetLayer(layer);
  for (auto& child : children_) child->SetLayerBelow(layer);
}

// --- activity ---

void Object::SetActive(bool active) {
  if (activeSelf_ == active) return;
  activeSelf_ = active;
  Follow();
}

void Object::Follow() {
  // active_ is set before anything below is asked, because components and children read it. When
  // the answer stays the same the walk ends here. Components hear before children, on the way on
  // as well as off, and each recomputes from the state of that moment: if a hook switches this
  // object off again, the rest of the walk finds nothing to switch on.
  bool active = activeSelf_ && scene_ && (parent_ ? parent_->active_ : true) && Alive();
  bool changed = active != active_;
  active_ = active;
  if (!changed) return;
  ++activation_;
  Keep<Object> keep(this);
  // By index: a hook may add, remove or switch off anything.
  for (size_t i = 0; i < components_.size(); ++i) components_[i]->Follow();
  for (size_t i = 0; i < children_.size(); ++i) children_[i]->Follow();
}

// --- place ---

void Object::Moved() {
  // Below a marked object everything is marked already, since World() clears the parent before the
  // child. So moves that follow each other before anybody asks cost one walk and raise the version
  // once.
  if (placeDirty_) return;
  placeDirty_ = true;
  ++placeVersion_;
  Collider::PlaceChanged(collider_);
  for (auto& child : children_) child->Moved();
}

void Object::SettleRect() const { rect_->Size(); }

const Mat4& Object::World() const {
  // The layout may still shift this object through PlaceByRect, which sets the mark, so it runs
  // before the mark is read.
  if (rect_) SettleRect();
  if (placeDirty_) {
    Mat4 local = Mat4::Place(localPosition_, localRotation_, localScale_);
    world_ = parent_ ? parent_->World() * local : local;
    placeDirty_ = false;
  }
  return world_;
}

void Object::SetLocalPosition(Vec3 position) {
  if (position == localPosition_) return;
  localPosition_ = position;
  Moved();
  if (rect_) rect_->PlacedByHand();
}

// The layout's own way in: it leaves out PlacedByHand, which would tell the rectangle that
// somebody else had moved it.
void Object::PlaceByRect(Vec3 position) {
  if (position == localPosition_) return;
  localPosition_ = position;
  Moved();
}

void Object::SetLocalRotation(Quat rotation) {
  if (rotation == localRotation_) return;
  localRotation_ = rotation;
  Moved();
}

void Object::SetLocalScale(Vec3 scale) {
  if (scale == localScale_) return;
  localScale_ = scale;
  Moved();
}

// Multiplied up the chain instead of read from the matrix, so scales have no part in it.
// Normalizing at each level keeps rounding errors from growing.
Quat Object::Rotation() const { return parent_ ? (parent_->Rotation() * localRotation_).Normalized() : localRotation_; }

Vec3 Object::Scale() const {
  const Mat4& world = World();
  return {world.right.Length(), world.up.Length(), world.forward.Length()};
}

void Object::SetPosition(Vec3 position) {
  SetLocalPosition(parent_ ? parent_->World().Inverse().Point(position) : position);
}

void Object::SetRotation(Quat rotation) {
  SetLocalRotation(parent_ ? (parent_->Rotation().Inverse() * rotation).Normalized() : rotation);
}

// --- components of an object ---

Component& Object::AddOf(const ClassInfo& info) {
  Own<Component> made(info.make());
  Component& component = *made;
  // Set before the component is listed or any hook runs, for GetObject() and Class() follow these
  // pointers unchecked.
  component.object_ = this;
  component.class_ = &info;
  components_.push_back(std::move(made));
  if (info.draws) {
    draws_ = true;
    SetDrawsBelow();
  }
  if (auto* rect = Cast<RectTransform>(&component)) {
    rect_ = rect;
    if (parent_) rect->ParentChanged();
  }
  // On an active object Created and Activated run before this returns; otherwise they wait for the
  // object's own Follow.
  if (active_) component.Follow();
  return component;
}

// Deactivated comes first, by way of Follow, then Destroyed if it was ever created, and only then
// does it leave the list. The Keep holds it past the erase, which drops its owner.
void Object::RemoveComponent(Component& component) {
  Keep<Component> keep(&component);
  component.enabled_ = false;
  component.Follow();
  if (component.created_) Call(component, "Destroyed", [](Component& ending) { ending.Destroyed(); });
  component.created_ = false;
  if (static_cast<Component*>(rect_) == &component) rect_ = nullptr;
  std::erase_if(components_, [&](auto& one) { return one.get() == &component; });
}

// --- end ---

bool Object::Doomed() const {
  // Destroy marks only the object it is given, so everything above has to be asked as well.
  for (const Object* object = this; object; object = object->parent_) {
    if (object->doomed_ || !object->Alive()) return true;
  }
  return false;
}

// The owner has let go: hooks first, while everything below still stands, then the parts. The place stays readable.
void Object::Ended() {
  // Both need the chain of parents, so they are worked out before it is cut. Afterwards World()
  // finds a matrix that is up to date, and Rotation(), without a parent, answers the local
  // rotation, which now holds the one in the world.
  World();
  localRotation_ = Rotation();
  parent_ = nullptr;
  rect_ = nullptr;
  children_.clear();
  components_.clear();
}

void Destroy(Object* object) {
  // The mark also keeps an object from being queued twice.
  if (!object || !object->Alive() || object->doomed_) return;
  object->doomed_ = true;
  if (object->rect_) object->rect_->LayoutChanged();  // it has left the layout from here on
  if (object->scene_) object->scene_->doomedObjects_.push_back(object);
}

void Destroy(Component* component) {
  if (!component || !component->Alive() || component->doomed_) return;
  component->doomed_ = true;
  if (Scene* scene = component->GetObject().scene_) scene->doomedComponents_.push_back(component);
}

void DestroyNow(Object* object) {
  // A mark left by Destroy does not stop this. The whole subtree is switched off first, then
  // Destroyed runs from the top down while the tree still stands, and only then is the object
  // taken out.
  if (!object || !object->Alive()) return;
  Keep<Object> keep(object);
  object->doomed_ = true;
  object->activeSelf_ = false;
  object->Follow();
  auto farewell = [](auto& self, Object& one) -> void {
    for (size_t i = 0; i < one.components_.size(); ++i) {
      Component& component = *one.components_[i];
      if (!component.created_) continue;
      // Cleared before the hook, so a hook that calls DestroyNow again brings no second Destroyed.
      component.created_ = false;
      Call(component, "Destroyed", [](Component& ending) { ending.Destroyed(); });
    }
    for (size_t i = 0; i < one.children_.size(); ++i) self(self, *one.children_[i]);
  };
  farewell(farewell, *object);
  // There is no parent any more if a hook has already called DestroyNow on this object.
  if (object->parent_) object->TakeOut();  // and let go
}

void DestroyChildren(Object& object) {
  while (!object.Children().empty()) {
    Object* child = object.Children().front().get();
    child->SetParent(nullptr);
    Destroy(child);
  }
}

// --- copies ---

struct Object::Copies {
  // From each original to its copy. It is complete before the first field is copied, so a
  // reference may point to something that comes later in the tree.
  CloneMap map;
  std::vector<std::pair<Component*, Component*>> components;  // original, copy
};

Own<Object> Object::CopyTree(const Object& original, Copies& copies) {
  Own<Object> made(new Object);
  Object& copy = *made;
  copy.name = original.name;
  copy.tag = original.tag;
  copy.layer_ = original.layer_;
  copy.activeSelf_ = original.activeSelf_;
  copy.localPosition_ = original.localPosition_;
  copy.localRotation_ = original.localRotation_;
  copy.localScale_ = original.localScale_;
  // The children are put in without Attach, and Moved stops at a marked object. So each copy must
  // start out marked, or those below would keep a wrong matrix.
  copy.placeDirty_ = true;
  copies.map[&original] = &copy;
  copy.components_.reserve(original.components_.size());
  for (auto& component : original.components_) {
    if (component->doomed_) continue;
    // The copy is not active, so no hook runs here.
    Component& twin = copy.AddOf(component->Class());
    twin.enabled_ = component->enabled_;
    copies.map[component.get()] = &twin;
    copies.components.emplace_back(component.get(), &twin);
  }
  copy.children_.reserve(original.children_.size());
  for (auto& child : original.children_) {
    if (child->doomed_) continue;
    copy.children_.push_back(CopyTree(*child, copies));
    copy.children_.back()->parent_ = &copy;
    // AddOf passes this flag up only as far as parent_ reaches, and the child had no parent yet
    // while it was being built.
    copy.drawsBelow_ |= copy.children_.back()->drawsBelow_;
  }
  return made;
}

Own<Object> Object::Copy(const Object& original) {
  Copies copies;
  Own<Object> made = CopyTree(original, copies);
  for (auto [from, to] : copies.components) CopyFields(to, from, from->Class().Fields(), copies.map);
  return made;
}

// Attaching comes last because it is what calls Created and Activated; by then all fields are
// filled and references point into the copy.
Object& Clone(Object& original, Object* parent) {
  Own<Object> made = Object::Copy(original);
  Object& copy = *made;
  (parent ? parent : Scene::Get().root_.get())->Attach(std::move(made));
  return copy;
}

}  // namespace engine
