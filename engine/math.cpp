/*
 * Converts between quaternions, Euler angles and directions, blends rotations, and builds and
 * inverts affine matrices. Angles come in and go out in degrees and are halved on the way in,
 * because a quaternion holds the sine and cosine of half the turn.
 */
#include "engine/math.h"

namespace engine {

Quat Quat::Normalized() const {
  float length = std::sqrt(x * x + y * y + z * z + w * w);
  return length > 0 ? Quat{x / length, y / length, z / length, w / length} : Quat{};
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
  axis = axis.Normalized();
  float half = degrees * kDegToRad / 2;
  Vec3 v = axis * std::sin(half);
  return {v.x, v.y, v.z, std::cos(half)};
}

Quat Quat::Euler(Vec3 degrees) {
  Vec3 half = degrees * (kDegToRad / 2);
  Quat aboutX{std::sin(half.x), 0, 0, std::cos(half.x)};
  Quat aboutY{0, std::sin(half.y), 0, std::cos(half.y)};
  Quat aboutZ{0, 0, std::sin(half.z), std::cos(half.z)};
  // The rightmost factor acts first. ToEuler relies on this order, so the two must change
  // together.
  return aboutY * aboutX * aboutZ;
}

Vec3 Quat::ToEuler() const {
  Vec3 forward = *this * Vec3{0, 0, 1};
  Vec3 degrees;
  // Roll leaves the forward axis alone, so it becomes (sin yaw cos pitch, -sin pitch, cos yaw cos
  // pitch) and yields both angles.
  float sinPitch = -forward.y;
  if (std::fabs(sinPitch) > 0.99999f) {  // looking straight up or down: all of the turn counts as yaw
    Vec3 right = *this * Vec3{1, 0, 0};
    degrees = {sinPitch > 0 ? 90.f : -90.f, std::atan2(-right.z, right.x) * kRadToDeg, 0};
  } else {
    Vec3 right = *this * Vec3{1, 0, 0};
    Vec3 up = *this * Vec3{0, 1, 0};
    degrees = {std::asin(sinPitch) * kRadToDeg, std::atan2(forward.x, forward.z) * kRadToDeg,
               std::atan2(right.y, up.y) * kRadToDeg};
  }
  // Turns -90 into 270; adding zero turns -0 into plain 0.
  auto positive = [](float angle) { return angle < 0 ? angle + 360 : angle + 0.f; };
  return {positive(degrees.x), positive(degrees.y), positive(degrees.z)};
}

Quat Quat::Look(Vec3 forward, Vec3 up) {
  forward = forward.Normalized();
  if (forward == Vec3{}) return {};
  Vec3 right = Cross(up, forward).Normalized();
  // When up is parallel to forward their cross product vanishes. This substitute makes right +x,
  // whether looking straight up or down.
  if (right == Vec3{}) right = Cross(Vec3{0, 0, forward.y > 0 ? -1.f : 1.f}, forward).Normalized();
  up = Cross(forward, right);
  // From the matrix with these three columns, through its largest diagonal element.
  float trace = right.x + up.y + forward.z;
  Quat q;
  // A half turn about y has trace -1, which would make s zero here; up.y is then largest and gives
  // s = 4 and {0, 1, 0, 0}.
  if (trace > 0) {
    float s = std::sqrt(trace + 1) * 2;
    q = {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
  } else if (right.x > up.y && right.x > forward.z) {
    float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
    q = {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
  } else if (up.y > forward.z) {
    float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
    q = {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
  } else {
    float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
    q = {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
  }
  return q.Normalized();
}

Quat Slerp(Quat a, Quat b, float t) {
  float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  // A quaternion and its negative are the same rotation; flipping one takes the shorter way round.
  if (cosine < 0) {
    b = {-b.x, -b.y, -b.z, -b.w};
    cosine = -cosine;
  }
  float fromA = 1 - t, fromB = t;
  // Close to parallel the sine nears zero, so the linear weights stay and normalising corrects the
  // length.
  if (cosine < 0.9995f) {
    float angle = std::acos(cosine), sine = std::sin(angle);
    fromA = std::sin((1 - t) * angle) / sine;
    fromB = std::sin(t * angle) / sine;
  }
  return Quat{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
              a.w * fromA + b.w * fromB}
      .Normalized();
}

Mat4 Mat4::Place(Vec3 position, Quat rotation, Vec3 scale) {
  return {rotation * Vec3{scale.x, 0, 0}, rotation * Vec3{0, scale.y, 0}, rotation * Vec3{0, 0, scale.z}, position};
}

Mat4 Mat4::Inverse() const {
  float determinant = Dot(right, Cross(up, forward));
  // The empty columns must be spelled out, since a default Mat4 is the identity.
  if (determinant == 0) return {{}, {}, {}, {}};
  Vec3 rowX = Cross(up, forward) / determinant;
  Vec3 rowY = Cross(forward, right) / determinant;
  Vec3 rowZ = Cross(right, up) / determinant;
  // The rows are stored here as columns. With right = {2, 0, 0} and position x = 6, the inverse
  // has right.x = 0.5 and position x = -3.
  Mat4 inverse{{rowX.x, rowY.x, rowZ.x}, {rowX.y, rowY.y, rowZ.y}, {rowX.z, rowY.z, rowZ.z}, {}};
  inverse.position = -inverse.Direction(position);
  return inverse;
}

}  // namespace engine
