// Vectors, rotations and colours. Coordinates are left-handed, with x to the right, y up and z forward. Angles are in
// degrees. Numbers have single precision, and sums keep their written order, so that all phones get the same bits.
#pragma once
#include <algorithm>
#include <cmath>

namespace Engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegToRad = Pi / 180;
inline constexpr float RadToDeg = 180 / Pi;

inline float Clamp01(float t) { return std::clamp(t, 0.f, 1.f); }
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
// Where v lies between a and b, clamped to 0..1; 0 when they are equal.
inline float InverseLerp(float a, float b, float v) { return a == b ? 0 : Clamp01((v - a) / (b - a)); }
float MoveTowards(float from, float to, float maxDelta);
// Rounds to the nearest whole number, and ties to the even one.
int RoundToInt(float v);
// The remainder of v / length. It lies in [0, length), even if v is negative.
float Repeat(float v, float length);

// Two vectors or colours are equal if the square of their distance is below this.
inline constexpr float EqualSquared = 9.9999994e-11f;

struct Vector2 {
  float x = 0, y = 0;

  constexpr Vector2() = default;
  constexpr Vector2(float x, float y) : x(x), y(y) {}

  constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
  constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
  constexpr Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
  constexpr Vector2 operator/(Vector2 b) const { return {x / b.x, y / b.y}; }
  constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
  constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
  constexpr Vector2 operator-() const { return {-x, -y}; }
  Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  Vector2& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(Vector2 b) const { return (*this - b).SquaredLength() < EqualSquared; }
  float operator[](int axis) const { return axis ? y : x; }
  float& operator[](int axis) { return axis ? y : x; }

  constexpr float SquaredLength() const { return x * x + y * y; }
  float Length() const { return std::sqrt(SquaredLength()); }
  // A length of 1e-5 or less gives zero.
  Vector2 Normalized() const;
};
constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
Vector2 Lerp(Vector2 a, Vector2 b, float t);

struct Vector3 {
  float x = 0, y = 0, z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  constexpr Vector2 XY() const { return {x, y}; }

  constexpr Vector3 operator+(const Vector3& b) const { return {x + b.x, y + b.y, z + b.z}; }
  constexpr Vector3 operator-(const Vector3& b) const { return {x - b.x, y - b.y, z - b.z}; }
  constexpr Vector3 operator*(const Vector3& b) const { return {x * b.x, y * b.y, z * b.z}; }
  constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
  Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
  Vector3& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(const Vector3& b) const { return (*this - b).SquaredLength() < EqualSquared; }
  float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
  float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }

  constexpr float SquaredLength() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(SquaredLength()); }
  // A length of 1e-5 or less gives zero.
  Vector3 Normalized() const;

  static constexpr Vector3 Zero() { return {}; }
  static constexpr Vector3 One() { return {1, 1, 1}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Right() { return {1, 0, 0}; }
  static constexpr Vector3 Forward() { return {0, 0, 1}; }
};
constexpr Vector3 operator*(float s, const Vector3& v) { return v * s; }
constexpr float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
Vector3 Lerp(const Vector3& a, const Vector3& b, float t);
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxDistance);
// From 0 to 180, without a direction. 0 if one of the vectors is almost zero.
float Angle(const Vector3& a, const Vector3& b);
// From -180 to 180 about `axis`. If that is up, turning from +z to +x is positive.
float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis);

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  // Applies b first.
  constexpr Quaternion operator*(const Quaternion& b) const {
    return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
            w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
  }
  constexpr Vector3 operator*(const Vector3& v) const {
    Vector3 q{x, y, z}, t = Cross(q, v) * 2;
    return v + t * w + Cross(q, t);
  }
  constexpr bool operator==(const Quaternion& b) const { return x * b.x + y * b.y + z * b.z + w * b.w > 0.999999f; }

  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  Quaternion Normalized() const;
  // The angles of turns about z, then x, then y, each in [0, 360).
  Vector3 Euler() const;

  static constexpr Quaternion Identity() { return {}; }
  static Quaternion FromEuler(const Vector3& degrees);
  static Quaternion FromEuler(float x, float y, float z) { return FromEuler(Vector3{x, y, z}); }
  static Quaternion AngleAxis(float degrees, const Vector3& axis);
  static Quaternion FromTo(const Vector3& from, const Vector3& to);
  // A zero `forward` gives the identity. If `forward` is parallel to `up`, the roll is arbitrary, but always the same.
  static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up());
};
float Angle(const Quaternion& a, const Quaternion& b);
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
Quaternion SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t);
// Linear interpolation, with a normalised result.
Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t);

struct Color {
  float r = 0, g = 0, b = 0, a = 1;

  constexpr Color() = default;
  constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

  constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr bool operator==(const Color& o) const {
    float dr = r - o.r, dg = g - o.g, db = b - o.b, da = a - o.a;
    return dr * dr + dg * dg + db * db + da * da < EqualSquared;
  }
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

  // 0xRRGGBB.
  static constexpr Color FromHex(unsigned rgb, float a = 1) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, a};
  }
  static constexpr Color White() { return {1, 1, 1, 1}; }
  static constexpr Color Black() { return {0, 0, 0, 1}; }
  static constexpr Color Clear() { return {0, 0, 0, 0}; }
};
Color Lerp(const Color& a, const Color& b, float t);

struct Rect {
  Vector2 min, size;

  constexpr Vector2 Max() const { return min + size; }
  constexpr Vector2 Center() const { return min + size * 0.5f; }
  // The lower edges belong to the rectangle, the upper ones don't.
  constexpr bool Contains(Vector2 p) const {
    return p.x >= min.x && p.y >= min.y && p.x < min.x + size.x && p.y < min.y + size.y;
  }
  // Rectangles that only touch don't overlap.
  constexpr bool Overlaps(const Rect& o) const {
    return o.Max().x > min.x && o.min.x < Max().x && o.Max().y > min.y && o.min.y < Max().y;
  }
  constexpr bool operator==(const Rect& o) const { return min == o.min && size == o.size; }
};

struct Bounds {
  Vector3 min, max;

  constexpr Vector3 Center() const { return (min + max) * 0.5f; }
  constexpr Vector3 Size() const { return max - min; }
};

struct Ray {
  Vector3 origin, direction;

  constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Pose {
  Vector3 position;
  Quaternion rotation;
};

}  // namespace Engine
