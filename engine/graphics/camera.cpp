/*
 * Turns a camera's place and size into the view that drawing uses, and answers where a world
 * position lands on the screen. The position questions go through GetView with the proportions of
 * the Screen or, without one, 720 to 1280. Layer names become bit masks at each question, so
 * changed names count at once.
 */
#include "engine/graphics/camera.h"

#include "engine/graphics/graphics.h"
#include "engine/graphics/view_list.h"
#include "engine/layers.h"
#include "engine/parts.h"
#include "engine/screen.h"

namespace engine {
namespace {

uint32_t MaskOf(std::string_view names) {
  uint32_t mask = 0;
  while (!names.empty() && engine::Layers::Exists()) {
    mask |= engine::Layers::Get().Mask({TakePart(names, ' ')});
  }
  return mask;
}

float ScreenAspect() {
  return Screen::Exists() ? float(Screen::Get().Width()) / float(Screen::Get().Height()) : 720.f / 1280;
}

}  // namespace

void Camera::Created() {
  if (Graphics::Exists()) Graphics::Get().Add(*this);
}

View Camera::GetView(float aspect) const {
  Object& object = GetObject();
  // Its own scale does not matter: a shaken or stretched rig must not distort the picture.
  Quat back = object.Rotation().Inverse();
  Mat4 toView = Mat4::Place({}, back, {1, 1, 1});
  // Turned first, then negated: this puts the camera itself at the origin. With size 6 and nearer
  // 2, half the height is 3, and at an aspect of 0.5625 half the width is 1.6875.
  toView.position = -toView.Direction(object.Position());
  float seen = size / nearer;
  return {toView, {seen * aspect, seen}};
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
  View view = GetView(ScreenAspect());
  Vec3 seen = view.toView.Point(world);
  // Maps -half to half onto 0 to 1: with a half of 3, 1.5 gives 0.75.
  return {(seen.x / view.half.x + 1) / 2, (seen.y / view.half.y + 1) / 2, seen.z};
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
  Vec3 viewport = WorldToViewport(world);
  return {viewport.x * float(Screen::Get().Width()), viewport.y * float(Screen::Get().Height()), viewport.z};
}

// A layer in both lists is hidden. Named layers without a Layers service give an empty mask, so
// nothing is shown.
uint32_t Camera::Layers() const { return (layers.empty() ? kAllLayers : MaskOf(layers)) & ~MaskOf(hides); }

bool Camera::Sees(const Object& object, float radius) const {
  if (!Shows(object)) return false;
  View view = GetView(ScreenAspect());
  Vec3 seen = view.toView.Point(object.Position());
  // The radius moves the picture's edges outwards; depth is not looked at.
  return std::fabs(seen.x) <= view.half.x + radius && std::fabs(seen.y) <= view.half.y + radius;
}

}  // namespace engine
