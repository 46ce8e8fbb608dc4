#include "engine/maths.h"

namespace Engine {

namespace {

// Into [0, 360), with what is left of rounding put to 0.
float Degrees(float radians) {
  float degrees = radians * RadToDeg;
  if (degrees < 0) degrees += 360;
  return degrees >= 360 || std::fabs(degrees) < 1e-5f ? 0 : degrees;
}

float DotOf(const Quaternion& a, const Quaternion& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

Quaternion Mix(const Quaternion& a, float p, const Quaternion& b, float q) {
  return {a.x * p + b.x * q, a.y * p + b.y * q, a.z * p + b.z * q, a.w * p + b.w * q};
}

}  // namespace

float MoveTowards(float from, float to, float maxDelta) {
  if (std::fabs(to - from) <= maxDelta) return to;
  return from + std::copysign(maxDelta, to - from);
}

int RoundToInt(float v) { return int(std::nearbyint(v)); }

float Repeat(float v, float length) { return std::clamp(v - std::floor(v / length) * length, 0.f, length); }

float DeltaAngle(float from, float to) {
  float delta = Repeat(to - from, 360);
  return delta > 180 ? delta - 360 : delta;
}

Vector2 Vector2::Normalized() const {
  float length = Length();
  return length > 1e-5f ? *this / length : Vector2();
}

Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }

Vector3 Vector3::Normalized() const {
  float length = Length();
  return length > 1e-5f ? *this / length : Vector3();
}

Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * Clamp01(t); }

Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxDistance) {
  Vector3 way = to - from;
  float length = way.Length();
  return length <= maxDistance || length == 0 ? to : from + way / length * maxDistance;
}

float Angle(const Vector3& a, const Vector3& b) {
  float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
  return lengths < 1e-15f ? 0 : std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * RadToDeg;
}

float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis) {
  return Angle(from, to) * (Dot(axis, Cross(from, to)) < 0 ? -1 : 1);
}

Vector3 ProjectOnPlane(const Vector3& v, const Vector3& normal) {
  float squared = normal.SquaredLength();
  return squared < 1e-12f ? v : v - normal * (Dot(v, normal) / squared);
}

Quaternion Quaternion::Normalized() const {
  float length = std::sqrt(DotOf(*this, *this));
  return length < 1e-9f ? Quaternion() : Quaternion{x / length, y / length, z / length, w / length};
}

Quaternion Quaternion::FromEuler(const Vector3& degrees) {
  Vector3 half = degrees * (0.5f * DegToRad);
  Quaternion aboutX{std::sin(half.x), 0, 0, std::cos(half.x)};
  Quaternion aboutY{0, std::sin(half.y), 0, std::cos(half.y)};
  Quaternion aboutZ{0, 0, std::sin(half.z), std::cos(half.z)};
  return aboutY * aboutX * aboutZ;
}

Vector3 Quaternion::Euler() const {
  float sinX = 2 * (w * x - y * z);
  if (std::fabs(sinX) > 0.999999f) {  // looking straight up or down: all turning is about y
    float turn = 2 * std::atan2(y, w);
    return {Degrees(std::copysign(Pi / 2, sinX)), Degrees(std::remainder(turn, 2 * Pi)), 0};
  }
  return {Degrees(std::asin(sinX)), Degrees(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
          Degrees(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
  Vector3 unit = axis.Normalized();
  if (unit.SquaredLength() == 0) return {};
  float half = degrees * 0.5f * DegToRad, sine = std::sin(half);
  return {unit.x * sine, unit.y * sine, unit.z * sine, std::cos(half)};
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to) {
  Vector3 a = from.Normalized(), b = to.Normalized();
  float dot = Dot(a, b);
  if (dot < -0.999999f) {
    Vector3 axis = Cross(a, std::fabs(a.x) < 0.9f ? Vector3::Right() : Vector3::Up());
    return AngleAxis(180, axis);
  }
  Vector3 cross = Cross(a, b);
  return Quaternion{cross.x, cross.y, cross.z, 1 + dot}.Normalized();
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
  Vector3 z = forward.Normalized();
  if (z.SquaredLength() == 0) return {};
  Vector3 x = Cross(up, z).Normalized();
  if (x.SquaredLength() == 0) return FromTo(Vector3::Forward(), z);
  Vector3 y = Cross(z, x);
  // From the rotation matrix with the columns x, y, z, by its largest part.
  float trace = x.x + y.y + z.z;
  Quaternion q;
  if (trace > 0)
    q = {y.z - z.y, z.x - x.z, x.y - y.x, 1 + trace};
  else if (x.x >= y.y && x.x >= z.z)
    q = {1 + x.x - y.y - z.z, x.y + y.x, z.x + x.z, y.z - z.y};
  else if (y.y > z.z)
    q = {x.y + y.x, 1 + y.y - x.x - z.z, y.z + z.y, z.x - x.z};
  else
    q = {z.x + x.z, y.z + z.y, 1 + z.z - x.x - y.y, x.y - y.x};
  return q.Normalized();
}

float Angle(const Quaternion& a, const Quaternion& b) {
  float dot = std::min(std::fabs(DotOf(a, b)), 1.f);
  return dot > 0.999999f ? 0 : std::acos(dot) * 2 * RadToDeg;
}

Quaternion SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t) {
  float dot = DotOf(a, b), sign = dot < 0 ? -1 : 1;
  dot = std::min(std::fabs(dot), 1.f);
  if (dot > 0.9995f) return Mix(a, 1 - t, b, t * sign).Normalized();
  float angle = std::acos(dot), sine = std::sin(angle);
  return Mix(a, std::sin((1 - t) * angle) / sine, b, std::sin(t * angle) / sine * sign);
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }

Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t) {
  t = Clamp01(t);
  return Mix(a, 1 - t, b, DotOf(a, b) < 0 ? -t : t).Normalized();
}

Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees) {
  float angle = Angle(from, to);
  return angle == 0 ? to : SlerpUnclamped(from, to, std::min(1.f, maxDegrees / angle));
}

Color Lerp(const Color& a, const Color& b, float t) {
  t = Clamp01(t);
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

}  // namespace Engine
