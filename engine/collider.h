// Shapes that casts hit and that touch each other. An object may have several; all values may be changed at any time
// and count at once. Sizes follow the object's scale in the world: boxes along each axis, radii by the largest.
#pragma once

#include "engine/convex.h"
#include "engine/object.h"

namespace engine {

class Collider : public Component {
 public:
  bool Trigger() const { return trigger_; }
  Vec3 Centre() const { return centre_; }  // in the object's space
  void SetTrigger(bool trigger) { trigger_ = trigger; }
  void SetCentre(Vec3 centre) { Set(centre_, centre); }

  virtual Convex Shape() const = 0;  // in the world

  void Fields(engine::Fields& f) { f("trigger", trigger_)("centre", centre_); }
  void Activated() final;
  void Deactivated() final;
  void FieldsChanged() override { Changed(); }

 protected:
  template <class T>
  void Set(T& field, T value) {
    if (field == value) return;
    field = value;
    Changed();
  }
  void Changed();  // physics looks at the shape again before the next cast

 private:
  friend class Object;
  friend class Physics;
  static void PlaceChanged(Collider* first) {  // or the layer, of the object of these
    for (; first; first = first->next_) first->Changed();
  }

  bool trigger_ = false;
  Vec3 centre_;
  Collider* next_ = nullptr;      // the next active one of the same object
  int listed_ = -1, place_ = -1;  // the layer under which physics lists it, and where
  uint64_t session_ = 0;          // a new number at each activation: contacts do not outlast it
};

class BoxCollider : public Collider {
 public:
  Vec3 Size() const { return size_; }
  void SetSize(Vec3 size) { Set(size_, size); }

  Convex Shape() const override;
  void Fields(engine::Fields& f) { Collider::Fields(f), f("size", size_); }

 private:
  Vec3 size_{1, 1, 1};
};

class SphereCollider : public Collider {
 public:
  float Radius() const { return radius_; }
  void SetRadius(float radius) { Set(radius_, radius); }

  Convex Shape() const override;
  void Fields(engine::Fields& f) { Collider::Fields(f), f("radius", radius_); }

 private:
  float radius_ = 0.5f;
};

class CapsuleCollider : public Collider {
 public:
  float Radius() const { return radius_; }
  float Height() const { return height_; }  // with both caps
  Axis Along() const { return axis_; }
  void SetRadius(float radius) { Set(radius_, radius); }
  void SetHeight(float height) { Set(height_, height); }
  void SetAlong(Axis axis) { Set(axis_, axis); }

  Convex Shape() const override;
  void Fields(engine::Fields& f) { Collider::Fields(f), f("radius", radius_)("height", height_)("axis", axis_); }

 private:
  float radius_ = 0.5f, height_ = 2;
  Axis axis_ = Axis::Y;
};

// What walls push: the object of a Body moves when a collider on it or below it is pushed out. Without one nothing
// does.
class Body : public Component {
 public:
  bool frozen = false;  // never pushed
  void Fields(engine::Fields& f) { f(FIELDS(frozen)); }

 private:
  friend class Physics;
  Vec3 last_;  // where the last fixed step left it
  uint64_t lastStep_ = 0;
};

}  // namespace engine
