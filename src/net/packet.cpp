/*
 * Wraps bodies into packets for sending, and checks received bytes before anything reads them.
 * FinishPacket puts a built body and its code into a root. On the way back, ReadRoot verifies the
 * root, and FindBody then compares the code and verifies the body with the function that its
 * caller passes in. Damaged input ends in DamagedPacket, an unknown table name in a logic_error.
 */
#include "net/packet.h"

#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

#include "net/schema/packet.h"

namespace Tavi {

namespace {

// Verifies the root without its body, whose type isn't known yet.
struct Root : private flatbuffers::Table {
  // VerifyOffset also accepts a root that has no body, so FindBody has to test for null itself.
  bool Verify(flatbuffers::Verifier& verifier) const {
    return VerifyTableStart(verifier) && VerifyField<std::uint8_t>(verifier, Packet::PacketBase::VT_BODY_TYPE, 1) &&
           VerifyOffset(verifier, Packet::PacketBase::VT_BODY) && verifier.EndTable();
  }
};

const Packet::PacketBase& ReadRoot(flatbuffers::Verifier& verifier, std::span<const std::uint8_t> bytes) {
  if (!verifier.VerifyBuffer<Root>(nullptr)) throw DamagedPacket("a packet without a sound root");
  return *flatbuffers::GetRoot<Packet::PacketBase>(bytes.data());
}

}  // namespace

int FindPacketCode(const char* tableName) {
  static const auto codes = [] {
    std::unordered_map<std::string_view, int> all;
    // The keys are views, not copies. They stay valid because the generated names are static
    // strings.
    for (int code = 0; code <= int(Packet::PacketCode::MAX); ++code) all[PacketName(code)] = code;
    return all;
  }();
  std::string_view name(tableName);
  // Cuts off the namespace: "A.MoveClient" becomes "MoveClient". Without a dot, `rfind` gives
  // npos, and npos + 1 wraps to 0, which keeps the whole name.
  auto found = codes.find(name.substr(name.rfind('.') + 1));
  if (found == codes.end()) throw std::logic_error(std::string(name) + " is not the body of a packet");
  return found->second;
}

const char* PacketName(int code) { return Packet::EnumNamePacketCode(Packet::PacketCode(code)); }

std::vector<std::uint8_t> FinishPacket(PacketBuilder& builder, int code, flatbuffers::Offset<void> body) {
  builder.Finish(Packet::CreatePacketBase(builder, Packet::PacketCode(code), body));
  // The bytes are copied because the builder owns its buffer and frees it.
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

int ReadPacketCode(const Payload& payload) {
  auto bytes = payload.Bytes();
  flatbuffers::Verifier verifier(bytes.data(), bytes.size());
  return int(ReadRoot(verifier, bytes).Body_type());
}

const void* Detail::FindBody(const Payload& payload, int code,
                             bool (*verify)(flatbuffers::Verifier&, const void* body)) {
  auto bytes = payload.Bytes();
  flatbuffers::Verifier verifier(bytes.data(), bytes.size());
  auto& root = ReadRoot(verifier, bytes);
  // The code has to match first, since `verify` reads the body as one particular table.
  if (int(root.Body_type()) != code || !root.Body())
    throw DamagedPacket(std::string("a packet without the body ") + PacketName(code));
  if (!verify(verifier, root.Body())) throw DamagedPacket(std::string("a damaged ") + PacketName(code));
  return root.Body();
}

}  // namespace Tavi
