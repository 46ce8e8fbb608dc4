#include "engine/maths.h"

#include <numbers>

namespace Engine {

namespace {

// C libraries differ in the last bit of sines and the like. Results in double precision agree after rounding.
constexpr double RadiansPerDegree = std::numbers::pi / 180;

float ArcCosine(float v) { return float(std::acos(double(v)) / RadiansPerDegree); }

// Converts to degrees in [0, 360). Angles that only differ from 0 by rounding errors become 0.
float Degrees(double radians) {
  float degrees = Repeat(float(radians / RadiansPerDegree), 360);
  return degrees < 1e-5f || degrees > 359.99998f ? 0 : degrees;
}

struct HalfTurn {
  explicit HalfTurn(float degrees)
      : sine(float(std::sin(degrees * RadiansPerDegree / 2))),
        cosine(float(std::cos(degrees * RadiansPerDegree / 2))) {}
  float sine, cosine;
};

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

float Repeat(float v, float length) {
  float rest = v - std::floor(v / length) * length;
  return rest > 0 && rest < length ? rest : 0;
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
  return lengths < 1e-15f ? 0 : ArcCosine(std::clamp(Dot(a, b) / lengths, -1.f, 1.f));
}

float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis) {
  return Angle(from, to) * (Dot(axis, Cross(from, to)) < 0 ? -1 : 1);
}

Quaternion Quaternion::Normalized() const {
  float length = std::sqrt(DotOf(*this, *this));
  return length < 1e-9f ? Quaternion() : Quaternion{x / length, y / length, z / length, w / length};
}

Quaternion Quaternion::FromEuler(const Vector3& degrees) {
  HalfTurn x(degrees.x), y(degrees.y), z(degrees.z);
  return Quaternion{0, y.sine, 0, y.cosine} * Quaternion{x.sine, 0, 0, x.cosine} * Quaternion{0, 0, z.sine, z.cosine};
}

Vector3 Quaternion::Euler() const {
  // With half the angles p (pitch), t (turn about y) and r (roll):
  //   w + x = (cos p + sin p) cos(t - r)    y - z = (cos p + sin p) sin(t - r)
  //   w - x = (cos p - sin p) cos(t + r)    y + z = (cos p - sin p) sin(t + r)
  // These stay exact close to straight up or down.
  double a = double(w) + x, b = double(y) - z, c = double(w) - x, d = double(y) + z;
  double down = std::hypot(a, b), up = std::hypot(c, d);
  double difference = std::atan2(b, a), sum = std::atan2(d, c);
  if (up < 1e-6) sum = difference;  // straight up or down, roll counts as yaw
  if (down < 1e-6) difference = sum;
  return {Degrees(2 * std::atan2(down - up, down + up)), Degrees(sum + difference), Degrees(sum - difference)};
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
  Vector3 unit = axis.Normalized();
  if (unit.SquaredLength() == 0) return {};
  HalfTurn half(degrees);
  return {unit.x * half.sine, unit.y * half.sine, unit.z * half.sine, half.cosine};
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to) {
  Vector3 a = from.Normalized(), b = to.Normalized();
  float w = (a + b).SquaredLength() / 2;  // 1 + the cosine, exact near opposite directions too
  if (w < 1e-7f) return AngleAxis(180, Cross(a, std::fabs(a.x) < 0.9f ? Vector3::Right() : Vector3::Up()));
  Vector3 cross = Cross(a, b);
  return Quaternion{cross.x, cross.y, cross.z, w}.Normalized();
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
  Vector3 z = forward.Normalized();
  if (z.SquaredLength() == 0) return {};
  Vector3 x = Cross(up, z).Normalized();
  if (x.SquaredLength() == 0) return FromTo(Vector3::Forward(), z);
  Vector3 y = Cross(z, x);
  // Converts the rotation matrix with the columns x, y and z. Begins with a component of q that isn't close to 0.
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
  return dot > 0.999999f ? 0 : ArcCosine(dot) * 2;
}

Quaternion SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t) {
  float dot = DotOf(a, b), sign = dot < 0 ? -1 : 1;
  dot = std::min(std::fabs(dot), 1.f);
  if (dot > 0.9995f) return Mix(a, 1 - t, b, t * sign).Normalized();
  double angle = std::acos(double(dot)), sine = std::sin(angle);
  return Mix(a, float(std::sin((1 - t) * angle) / sine), b, float(std::sin(t * angle) / sine) * sign);
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }

Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t) {
  t = Clamp01(t);
  return Mix(a, 1 - t, b, DotOf(a, b) < 0 ? -t : t).Normalized();
}

Color Lerp(const Color& a, const Color& b, float t) {
  t = Clamp01(t);
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

}  // namespace Engine
