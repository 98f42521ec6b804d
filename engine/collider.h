// Shapes that casts hit and that touch each other. An object may have several; all values may be changed at any time
// and count at once. Sizes follow the object's scale in the world: boxes along each axis, radii by the largest.
#pragma once

#include "engine/object.h"

namespace engine {

class Collider : public Component {
 public:
  bool Trigger() const { return trigger_; }
  Vec3 Centre() const { return centre_; }  // in the object's space
  void SetTrigger(bool trigger) { trigger_ = trigger; }
  void SetCentre(Vec3 centre) { Set(centre_, centre); }

  // A solid core in the world and the radius around it.
  struct Shape {
    Vec3 centre;
    Vec3 axes[3];  // from the centre of the core to the middle of its sides; unused ones are zero
    float radius = 0;
  };
  virtual Shape WorldShape() const = 0;

  static void Fields(engine::Fields<Collider>& f) { f("trigger", &Collider::trigger_)("centre", &Collider::centre_); }
  void Activated() override;
  void Deactivated() override;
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
  bool trigger_ = false;
  Vec3 centre_;
  int place_ = -1;        // in the list of physics
  uint32_t session_ = 0;  // of being active; contacts do not outlast it
};

class BoxCollider : public Collider {
 public:
  Vec3 Size() const { return size_; }
  void SetSize(Vec3 size) { Set(size_, size); }

  Shape WorldShape() const override;
  static void Fields(engine::Fields<BoxCollider>& f) { f.Base<Collider>()("size", &BoxCollider::size_); }

 private:
  Vec3 size_{1, 1, 1};
};

class SphereCollider : public Collider {
 public:
  float Radius() const { return radius_; }
  void SetRadius(float radius) { Set(radius_, radius); }

  Shape WorldShape() const override;
  static void Fields(engine::Fields<SphereCollider>& f) { f.Base<Collider>()("radius", &SphereCollider::radius_); }

 private:
  float radius_ = 0.5f;
};

enum class Axis { X, Y, Z };
constexpr const char* EnumNames(Axis) { return "X|Y|Z"; }

class CapsuleCollider : public Collider {
 public:
  float Radius() const { return radius_; }
  float Height() const { return height_; }  // with both caps
  Axis Along() const { return axis_; }
  void SetRadius(float radius) { Set(radius_, radius); }
  void SetHeight(float height) { Set(height_, height); }
  void SetAlong(Axis axis) { Set(axis_, axis); }

  Shape WorldShape() const override;
  static void Fields(engine::Fields<CapsuleCollider>& f) {
    f.Base<Collider>()("radius", &CapsuleCollider::radius_)("height", &CapsuleCollider::height_)(
        "axis", &CapsuleCollider::axis_);
  }

 private:
  float radius_ = 0.5f, height_ = 2;
  Axis axis_ = Axis::Y;
};

// What walls push: the object of a Body moves when a collider on it or below it is pushed out. Without one nothing
// does.
class Body : public Component {
 public:
  bool frozen = false;  // never pushed
  static void Fields(engine::Fields<Body>& f) { f("frozen", &Body::frozen); }
};

}  // namespace engine
