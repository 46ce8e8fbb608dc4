// Builds and reads packets. A packet is a root table with a body, and a code that says which table the body is. The
// code follows from the name of the body's table, so neither senders nor receivers have to give it.
#pragma once
#include <flatbuffers/flatbuffers.h>

#include <functional>
#include <memory>
#include <vector>

#include "net/payload.h"

namespace Tavi {

using PacketBuilder = flatbuffers::FlatBufferBuilder;

// Thrown if received bytes aren't a valid packet.
class DamagedPacket : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

int FindPacketCode(const char* tableName);
const char* PacketName(int code);

template <class T>
int PacketCodeOf() {
  static const int code = FindPacketCode(T::GetFullyQualifiedName());
  return code;
}

// Builds the packet around a body that has just been built.
std::vector<std::uint8_t> FinishPacket(PacketBuilder& builder, int code, flatbuffers::Offset<void> body);

// Only checks and reads the root. Throws DamagedPacket if that is invalid.
int ReadPacketCode(const Payload& payload);

namespace Detail {
// Finds the body inside the payload. Throws DamagedPacket if it has another code or is invalid.
const void* FindBody(const Payload& payload, int code, bool (*verify)(flatbuffers::Verifier&, const void* body));
}  // namespace Detail

// The packet's body, with all its fields verified. It isn't copied, so keeping it keeps the whole frame in memory.
template <class T>
std::shared_ptr<const T> Body(const Payload& payload) {
  auto verify = [](flatbuffers::Verifier& verifier, const void* body) {
    return verifier.VerifyTable(static_cast<const T*>(body));
  };
  return {payload.Frame(), static_cast<const T*>(Detail::FindBody(payload, PacketCodeOf<T>(), verify))};
}

template <class F>
struct BuiltBody;
template <class T>
struct BuiltBody<flatbuffers::Offset<T>> {
  using Table = T;
};
template <class F>
using BodyBuiltBy = typename BuiltBody<std::invoke_result_t<F, PacketBuilder&>>::Table;

// `build` returns the body: `[](PacketBuilder& builder) { return CreateMove(builder, ...); }`.
template <class F>
std::vector<std::uint8_t> BuildPacket(const F& build) {
  PacketBuilder builder;
  auto body = build(builder);
  return FinishPacket(builder, PacketCodeOf<BodyBuiltBy<F>>(), body.Union());
}

}  // namespace Tavi
