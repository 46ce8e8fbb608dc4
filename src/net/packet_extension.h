// Converts between the packets' vectors and the engine's.
#pragma once
#include <cmath>

#include "engine/maths.h"
#include "net/schema/types.h"

namespace Tavi::PacketExtension {

inline Packet::Vector3 CreatePacketVector3(Engine::Vector3 value) { return {value.x, value.y, value.z}; }
inline Packet::Vector4 CreatePacketVector4(Engine::Quaternion value) { return {value.x, value.y, value.z, value.w}; }
inline Engine::Vector3 ToVector3(const Packet::Vector3& value) { return {value.X(), value.Y(), value.Z()}; }
inline Engine::Quaternion ToQuaternion(const Packet::Vector4& value) {
  return {value.X(), value.Y(), value.Z(), value.W()};
}

// Other clients may send NaN or infinite values.
inline bool IsFinite(const Packet::Vector3& value) { return std::isfinite(value.X() + value.Y() + value.Z()); }
inline bool IsFinite(const Packet::Vector4& value) {
  return std::isfinite(value.X() + value.Y() + value.Z() + value.W());
}
// Values that aren't finite are read as zero, and so are vectors that a packet leaves out.
inline float Read(float value) { return std::isfinite(value) ? value : 0; }
inline Engine::Vector3 Read(const Packet::Vector3* value) {
  return value && IsFinite(*value) ? ToVector3(*value) : Engine::Vector3();
}

}  // namespace Tavi::PacketExtension
