// Packets as bytes: one table with a code, and the body that the code names. Which code a body has follows from its
// table's name, so that neither senders nor receivers have to say it.
#pragma once
#include <flatbuffers/flatbuffers.h>

#include <functional>
#include <memory>
#include <vector>

#include "net/payload.h"

namespace Tavi {

using PacketBuilder = flatbuffers::FlatBufferBuilder;

// What comes from outside is not what it should be.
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

// The packet whose body has been built last.
std::vector<std::uint8_t> FinishPacket(PacketBuilder& builder, int code, flatbuffers::Offset<void> body);

// Reads no further than the root. Throws DamagedPacket when not even that is sound.
int ReadPacketCode(const Payload& payload);

namespace Detail {
// Where the body of this code lies, inside the payload; throws when there is none.
const void* FindBody(const Payload& payload, int code, bool (*verify)(flatbuffers::Verifier&, const void* body));
}  // namespace Detail

// The body, verified to its last field, on the frame's own bytes: whoever keeps it keeps the frame.
template <class T>
std::shared_ptr<const T> Body(const Payload& payload) {
  auto verify = [](flatbuffers::Verifier& verifier, const void* body) {
    return verifier.VerifyTable(static_cast<const T*>(body));
  };
  return {payload.Frame(), static_cast<const T*>(Detail::FindBody(payload, PacketCodeOf<T>(), verify))};
}

// A packet from a function that builds its body: `[](PacketBuilder& builder) { return CreateMove(builder, ...); }`.
template <class F>
struct BuiltBody;
template <class T>
struct BuiltBody<flatbuffers::Offset<T>> {
  using Table = T;
};
template <class F>
using BodyBuiltBy = typename BuiltBody<std::invoke_result_t<F, PacketBuilder&>>::Table;

template <class F>
std::vector<std::uint8_t> BuildPacket(const F& build) {
  PacketBuilder builder;
  auto body = build(builder);
  return FinishPacket(builder, PacketCodeOf<BodyBuiltBy<F>>(), body.Union());
}

}  // namespace Tavi
