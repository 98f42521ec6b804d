/*
 * Controls the colliders of one entity: its own box, sphere or capsule, and copies on three child
 * objects, one each for the outer wall, stone and water. Init finds the former and builds the
 * latter, so it comes before the other calls. Because each kind of obstacle has its own object,
 * SetFlyOne can switch off one kind and leave the others as they are. RemoveColliders destroys the
 * children and leaves the entity's own colliders in place.
 */
#include "battle/entity_hit_ctrl.h"

#include "battle/entity_base.h"
#include "battle/layer_manager.h"

using engine::BoxCollider;
using engine::CapsuleCollider;
using engine::Collider;
using engine::Object;
using engine::SphereCollider;

void EntityHitCtrl::Init(EntityBase& entity) {
  Object& object = entity.GetObject();
  box_ = object.Get<BoxCollider>();
  sphere_ = object.Get<SphereCollider>();
  capsule_ = object.Get<CapsuleCollider>();
  if (box_) boxSize_ = box_->Size();
  if (sphere_) sphereRadius_ = sphere_->Radius();
  if (capsule_) capsuleRadius_ = capsule_->Radius();

  const LayerManager& layers = LayerManager::Get();
  int numbers[] = {layers.Entity2MapOutWall, layers.Entity2Stone, layers.Entity2Water};
  std::string_view names[] = {Entity2MapOutWall, Entity2Stone, Entity2Water};
  for (size_t i = 0; i < 3; ++i) {
    Object& made = Object::Make(std::string(names[i]), &object);
    made.SetLocalPosition({});
    made.SetLocalRotation({});
    made.SetLocalScale({1, 1, 1});
    // A negative number leaves the child on the layer it was made with.
    if (numbers[i] >= 0) made.SetLayer(numbers[i]);
    Copy(made);
    obstacles_[i] = &made;
  }
}

// The entity's collider, its middle at the height of the object.
Collider* EntityHitCtrl::Copy(Object& object) const {
  auto flat = [](engine::Vec3 centre) { return With(centre, engine::Axis::Y, 0); };
  // One shape is copied, looked for in the order box, sphere, capsule; with none of them the child
  // gets no collider.
  if (box_) {
    auto& copy = object.Add<BoxCollider>();
    copy.SetCentre(flat(box_->Centre()));
    copy.SetSize(box_->Size());
    return &copy;
  }
  if (sphere_) {
    auto& copy = object.Add<SphereCollider>();
    copy.SetCentre(flat(sphere_->Centre()));
    copy.SetRadius(sphere_->Radius());
    return &copy;
  }
  if (!capsule_) return nullptr;
  auto& copy = object.Add<CapsuleCollider>();
  copy.SetCentre(flat(capsule_->Centre()));
  copy.SetRadius(capsule_->Radius());
  copy.SetHeight(capsule_->Height());
  copy.SetAlong(capsule_->Along());
  return &copy;
}

void EntityHitCtrl::RemoveColliders() {
  for (auto& object : obstacles_) Destroy(std::exchange(object, nullptr).get());
}

template <class F>
void EntityHitCtrl::EachOwn(F&& call) const {
  for (Collider* own : std::initializer_list<Collider*>{box_.get(), sphere_.get(), capsule_.get()}) {
    if (own) call(*own);
  }
}

void EntityHitCtrl::SetCollider(bool enable) {
  enable_ = enable;
  EachOwn([&](Collider& own) { own.SetEnabled(enable); });
  for (auto& object : obstacles_) {
    if (Collider* collider = object ? object->Get<Collider>() : nullptr) collider->SetEnabled(enable);
  }
}

void EntityHitCtrl::SetFlyOne(std::string_view name, bool fly) {
  for (auto& object : obstacles_) {
    if (!object || object->name != name) continue;
    if (auto* collider = object->Get<Collider>()) collider->SetEnabled(!fly);
  }
}

void EntityHitCtrl::SetTrigger(bool value) {
  // Calls are counted: after two with true and one with false the colliders are still triggers.
  // The copies on the children are not touched.
  triggerCount_ += value ? 1 : -1;
  EachOwn([&](Collider& own) { own.SetTrigger(triggerCount_ > 0); });
}
bool EntityHitCtrl::GetTrigger() const {
  const Collider* own = box_ ? box_.get() : capsule_ ? static_cast<Collider*>(capsule_.get()) : sphere_.get();
  // With no collider of its own the entity counts as a trigger.
  return !own || own->Trigger();
}

void EntityHitCtrl::SetBodyScale(float scale) {
  // Scales multiply, so 1.5 and then 2 make 3, and 0.5 undoes a 2. The sizes are worked out from
  // those stored in Init, because starting from the present ones would count earlier scales twice.
  scale_ *= scale;
  if (box_) box_->SetSize(boxSize_ * scale_);
  if (sphere_) sphere_->SetRadius(sphereRadius_ * scale_);
  if (capsule_) capsule_->SetRadius(capsuleRadius_ * scale_);
}
void EntityHitCtrl::SetCollidersScale(float scale) {
  SetBodyScale(scale);
  for (auto& object : obstacles_) {
    if (object) object->SetLocalScale({scale, scale, scale});
  }
}
