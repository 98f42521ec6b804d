// Scene objects and their components.
//
// An object has a place in the world, a parent and children; what it does comes from its components. The scene owns
// objects, objects own components, everybody else holds a Ref.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/class_info.h"
#include "engine/live.h"
#include "engine/math.h"

namespace engine {

class Collider;
class Object;
class RectTransform;
class Scene;
struct Contact;

// Public hooks are called by the frame loop in the order that scene.h describes. Override only what is needed:
// a class pays for no step that it does not write.
class Component : public Live {
 public:
  Component();
  ~Component() override;

  // --- hooks ---
  virtual void Created() {}    // once, when first active; public fields are filled
  virtual void Activated() {}  // at every change of Active()
  virtual void Deactivated() {}
  virtual void FirstRun() {}  // once, before the first step; never inside the call that created it
  virtual void FixedStep() {}
  virtual void FrameStep() {}
  virtual void MotionStep() {}  // where clips move their objects, after the routines; first run or not
  virtual void AfterFrameStep() {}
  virtual void Destroyed() {}
  virtual void RectChanged() {}    // the rectangle of this interface object has another size
  virtual void FieldsChanged() {}  // public fields were written from outside (a clip, a tween, a tool)
  // Something touches a collider of this very object; see physics.h.
  virtual void TriggerBegin(const Contact&) {}
  virtual void TriggerEnd(const Contact&) {}
  virtual void CollisionBegin(const Contact&) {}
  virtual void CollisionEnd(const Contact&) {}
  virtual void AppPaused(bool) {}
  virtual void AppQuitting() {}
  void Fields(engine::Fields&) {}  // hidden by the classes that have public fields: see fields.h

  Object& GetObject() const { return *object_; }
  const ClassInfo& Class() const { return *class_; }
  std::string_view Name() const;  // the object's

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Enabled, on an object that is active in its whole chain.
  bool Active() const { return active_; }
  // Marked for the destroy step of this frame, or gone.
  bool Doomed() const;

  template <class T>
  T* Get() const;  // another component of the same object
  template <class T>
  Ref<T> Self() {
    return static_cast<T*>(this);
  }

 private:
  friend class Object;
  friend class RectTransform;
  friend class Scene;
  friend void Destroy(Component*);
  friend void DestroyNow(Object*);
  friend Object& Clone(Object&, Object*);
  void Follow();  // recomputes Active() and calls the hooks
  bool enabled_ = true;
  bool created_ = false;
  bool active_ = false;
  bool firstRunDone_ = false;
  bool doomed_ = false;
  Keep<Object> object_;
  const ClassInfo* class_ = nullptr;
  int steps_[kStepKinds] = {-1, -1, -1, -1};  // places in the scene's lists
};

class Object final : public Live {
  // Each picture and each move goes through thousands of objects, and mostly waits for their memory: what is asked
  // then lies side by side.
  bool active_ = false;
  bool activeSelf_ = true;
  bool doomed_ = false;
  bool draws_ = false, drawsBelow_ = false;
  mutable bool placeDirty_ = false;
  int layer_ = 0;
  uint32_t placeVersion_ = 0;
  std::vector<Own<Object>> children_;
  std::vector<Own<Component>> components_;
  RectTransform* rect_ = nullptr;
  Collider* collider_ = nullptr;  // the first of the active ones
  Object* parent_ = nullptr;
  mutable Mat4 world_;
  Vec3 localPosition_;
  Quat localRotation_;
  Vec3 localScale_{1, 1, 1};

 public:
  // A new empty object, active, in the scene; without a parent it stands at the root.
  static Object& Make(std::string name, Object* parent = nullptr);

  uint64_t Id() const { return id_; }  // never used again in this process
  std::string name;                    // free text; code finds objects by it
  std::string tag;

  // --- tree ---
  Object* Parent() const;
  const std::vector<Own<Object>>& Children() const { return children_; }
  Object* Child(size_t i) const { return i < children_.size() ? children_[i].get() : nullptr; }
  Object* Find(std::string_view nameOrPath) const;      // a direct child, or "A/B/C"
  Object* FindDeep(std::string_view nameOrPath) const;  // the same, else below each child; the first match wins
  std::vector<Object*> Descendants() const;             // a child, what is below it, the next child
  enum class Placement { KeepWorld, KeepLocal };
  void SetParent(Object* parent, Placement placement = Placement::KeepWorld);  // becomes the last child
  size_t Order() const;                                                        // among its siblings
  void SetOrder(size_t order);
  void SetFirst() { SetOrder(0); }
  void SetLast() { SetOrder(size_t(-1)); }
  bool IsBelow(const Object& other) const;

  // --- activity ---
  bool ActiveSelf() const { return activeSelf_; }
  bool Active() const { return active_; }  // in the whole chain
  void SetActive(bool active);
  uint32_t Activation() const { return activation_; }  // another number after every change of Active()

  // --- physics and camera layer, 0 to 31 ---
  int Layer() const { return layer_; }
  void SetLayer(int layer);
  void SetLayerBelow(int layer);  // with all descendants

  // --- place ---
  Vec3 LocalPosition() const {
    if (rect_) SettleRect();
    return localPosition_;
  }
  Quat LocalRotation() const { return localRotation_; }
  Vec3 LocalScale() const { return localScale_; }
  Vec3 LocalEuler() const { return localRotation_.ToEuler(); }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalScale(Vec3 scale);
  void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Quat::Euler(degrees)); }

  const Mat4& World() const;  // from local to world
  Vec3 Position() const { return World().position; }
  Quat Rotation() const;
  Vec3 Scale() const;  // lengths of the world axes
  Vec3 Euler() const { return Rotation().ToEuler(); }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetEuler(Vec3 degrees) { SetRotation(Quat::Euler(degrees)); }
  Vec3 Forward() const { return Rotation() * Vec3{0, 0, 1}; }
  Vec3 Up() const { return Rotation() * Vec3{0, 1, 0}; }
  Vec3 Right() const { return Rotation() * Vec3{1, 0, 0}; }
  Vec3 ToWorld(Vec3 local) const { return World().Point(local); }
  Vec3 ToLocal(Vec3 world) const { return World().Inverse().Point(world); }
  void MoveAlongOwnAxes(Vec3 by) { SetPosition(Position() + Rotation() * by); }
  void LookAt(Vec3 point) { SetRotation(Quat::Look(point - Position())); }
  void RotateAbout(Vec3 axis, float degrees) { SetRotation(Quat::AngleAxis(degrees, axis) * Rotation()); }
  uint32_t PlaceVersion() const { return placeVersion_; }  // changes when World() does

  // The rectangle of an interface object, or none.
  RectTransform* GetRect() const { return rect_; }

  // --- components ---
  template <class T>
  T& Add() {
    return static_cast<T&>(AddOf(ClassOf<T>()));
  }
  Component& AddOf(const ClassInfo& info);
  // The first component that is a T or derives from it.
  template <class T>
  T* Get() const {
    for (auto& component : components_) {
      if (T* found = Cast<T>(component.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  // On this object and everything below it, depth first.
  enum class Which { All, OnlyActive };
  template <class T>
  T* GetBelow(Which which = Which::All) const;
  template <class T>
  std::vector<T*> GetAllBelow(Which which = Which::All) const;
  const std::vector<Own<Component>>& Components() const { return components_; }
  // False as long as it has never had a component that can be seen; the second also speaks for all below.
  bool Draws() const { return draws_; }
  bool DrawsBelow() const { return drawsBelow_; }

  // --- end ---
  bool Doomed() const;  // marked for the destroy step, itself or above it; or gone
  // Survives scene loads: only an explicit destroy ends it.
  void KeepAcrossScenes() {}

 private:
  friend class Collider;
  friend class Component;
  friend class Scene;
  friend class RectTransform;
  friend class TemplateLoader;
  friend Object& Clone(Object&, Object*);
  friend void Destroy(Object*);
  friend void Destroy(Component*);
  friend void DestroyNow(Object*);

  Object();
  void Ended() override;
  void Moved();                     // the place changed: everything below follows
  void PlaceByRect(Vec3 position);  // the rectangle has worked out where this stands
  void SettleRect() const;          // runs the layouts that have a say in it
  void RemoveComponent(Component& component);
  Own<Object> TakeOut();  // out of its parent's list
  void Attach(Own<Object> child);
  void SetDrawsBelow();
  void Follow();  // recomputes Active() here and below and calls the hooks
  struct Copies;
  static Own<Object> CopyTree(const Object& original, Copies& copies);
  static Own<Object> Copy(const Object& original);  // with all field values, still outside of any scene

  uint64_t id_;
  Scene* scene_ = nullptr;  // none for templates
  uint32_t activation_ = 0;
};

// Ends the object with everything below it, or one component, in the destroy step of this frame. Until then it lives
// and works; anything may destroy anything, itself included, in the middle of its own callback.
void Destroy(Object* object);
void Destroy(Component* component);
// The same before the call returns.
void DestroyNow(Object* object);
// Detached at once, destroyed in the destroy step.
void DestroyChildren(Object& object);

// A deep copy with all field values; references inside the tree point into the copy. It has the original's own
// active state and name. A live object is as good an original as a template.
Object& Clone(Object& original, Object* parent = nullptr);

inline std::string_view Component::Name() const { return object_->name; }
template <class T>
T* Component::Get() const {
  return object_->Get<T>();
}
template <class T>
T* GetComponent(Object& object) {
  return object.Get<T>();
}

template <class T>
T* Object::GetBelow(Which which) const {
  if (which == Which::OnlyActive && !active_) return nullptr;
  if (T* found = Get<T>()) return found;
  for (auto& child : children_) {
    if (T* found = child->GetBelow<T>(which)) return found;
  }
  return nullptr;
}
template <class T>
std::vector<T*> Object::GetAllBelow(Which which) const {
  std::vector<T*> found;
  auto visit = [&](auto& self, const Object& object) -> void {
    if (which == Which::OnlyActive && !object.active_) return;
    for (auto& component : object.components_) {
      if (T* match = Cast<T>(component.get())) found.push_back(match);
    }
    for (auto& child : object.children_) self(self, *child);
  };
  visit(visit, *this);
  return found;
}

}  // namespace engine

#include "engine/class_of.h"
