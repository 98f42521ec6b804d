// Vectors, rotations, colours and matrices of the whole project.
// y is up, left-handed, degrees; yaw 0 looks along +z and 90 along +x. Everything is zero at start.
#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

constexpr float kPi = 3.14159265358979f;
constexpr float kDegToRad = kPi / 180;
constexpr float kRadToDeg = 180 / kPi;

struct Vec2 {
  float x = 0, y = 0;

  constexpr bool operator==(const Vec2&) const = default;
  constexpr Vec2 operator+(Vec2 b) const { return {x + b.x, y + b.y}; }
  constexpr Vec2 operator-(Vec2 b) const { return {x - b.x, y - b.y}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2 operator*(float k) const { return {x * k, y * k}; }
  constexpr Vec2 operator/(float k) const { return {x / k, y / k}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr bool operator==(const Vec3&) const = default;
  constexpr Vec3 operator+(Vec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
  constexpr Vec3 operator-(Vec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  constexpr Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
  constexpr Vec3 operator/(float k) const { return {x / k, y / k, z / k}; }
  constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  constexpr Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  constexpr float SquareLength() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(SquareLength()); }
  // Zero stays zero.
  Vec3 Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vec3{};
  }
};

enum class Axis { X, Y, Z };
constexpr const char* EnumNames(Axis) { return "X|Y|Z"; }
constexpr Vec3 With(Vec3 v, Axis axis, float value) {
  return {axis == Axis::X ? value : v.x, axis == Axis::Y ? value : v.y, axis == Axis::Z ? value : v.z};
}

constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
constexpr Vec3 Scale(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr float Clamp01(float t) { return t < 0 ? 0 : t > 1 ? 1 : t; }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }

struct Vec4 {
  float x = 0, y = 0, z = 0, w = 0;
  constexpr bool operator==(const Vec4&) const = default;
};

// Red, green, blue, alpha from 0 to 1.
struct Colour {
  float r = 0, g = 0, b = 0, a = 0;

  constexpr bool operator==(const Colour&) const = default;
  constexpr Colour operator*(Colour c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
  constexpr Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  static constexpr Colour White() { return {1, 1, 1, 1}; }
  // 0xRRGGBB, opaque.
  static constexpr Colour Hex(uint32_t rgb) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
  }
};
constexpr Colour Lerp(Colour a, Colour b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// r | g << 8 | b << 16 | a << 24, as pixels and vertices hold it.
constexpr uint32_t PackColour(Colour c) {
  auto byte = [](float v) { return uint32_t(Clamp01(v) * 255 + 0.5f); };
  return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

// Lower left corner and size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr bool operator==(const Rect&) const = default;
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Top(); }
};

// A rotation. The default turns nothing.
struct Quat {
  float x = 0, y = 0, z = 0, w = 1;

  constexpr bool operator==(const Quat&) const = default;
  constexpr Quat operator*(Quat b) const {
    return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
            w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
  }
  constexpr Vec3 operator*(Vec3 v) const {
    Vec3 q{x, y, z};
    Vec3 t = Cross(q, v) * 2;
    return v + t * w + Cross(q, t);
  }
  constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
  Quat Normalized() const;

  // Angles in degrees about x, y and z; z turns first, then x, then y.
  static Quat Euler(Vec3 degrees);
  Vec3 ToEuler() const;  // each from 0 to 360
  static Quat AngleAxis(float degrees, Vec3 axis);
  // Looks along `forward`; a zero vector turns nothing.
  static Quat Look(Vec3 forward, Vec3 up = {0, 1, 0});
};
Quat Slerp(Quat a, Quat b, float t);

// An affine placement: three columns for the axes, one for the position.
struct Mat4 {
  Vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, position;

  static Mat4 Place(Vec3 position, Quat rotation, Vec3 scale);
  constexpr Vec3 Direction(Vec3 v) const { return right * v.x + up * v.y + forward * v.z; }
  constexpr Vec3 Point(Vec3 v) const { return Direction(v) + position; }
  constexpr Mat4 operator*(const Mat4& b) const {
    return {Direction(b.right), Direction(b.up), Direction(b.forward), Point(b.position)};
  }
  // A flattened axis cannot be undone and stays flat.
  Mat4 Inverse() const;
};

}  // namespace engine
