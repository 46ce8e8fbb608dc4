// Feeds damaged packets to the game's packet handler. If a packet passes the verifier, all its fields must be readable.
#include <flatbuffers/idl.h>

#include <algorithm>
#include <stdexcept>

#include "engine/app.h"
#include "engine/files.h"
#include "engine/log.h"
#include "net/packet_handler.h"
#include "net/schema/packet.h"

using namespace Tavi;

namespace {

// Hands each input to a PacketHandler as a packet, and prints every listed notification that gets
// through as text, which makes the printer visit its fields. The constructor parses the schema,
// takes the deprecated fields out of it and subscribes to the notifications, all before the first
// packet is read. Read then passes a payload to the handler, which calls the subscribed function
// if the packet is accepted. A refusal by DamagedPacket is a normal outcome.
class Reader {
 public:
  Reader() {
    Engine::Log::SetEnabled(false);
    // The include folders end with a null pointer. The paths are relative, so the fuzzer must
    // start in the folder that contains src.
    const char* folders[] = {"src/net/schema", nullptr};
    if (!schema.Parse(Engine::ReadFile("src/net/schema/packet.fbs").value().c_str(), folders))
      throw std::runtime_error(schema.error_);
    // The verifier checks the bounds of strings but not their encoding, so a packet with invalid
    // UTF-8 can pass and must still be printable.
    schema.opts.allow_non_utf8 = true;
    // Deprecated fields are hidden from the printer, which would read them. The game doesn't, so they aren't verified.
    for (auto* table : schema.structs_.vec) {
      auto& fields = table->fields.vec;
      // Moves deprecated fields to the end and keeps the order of the others.
      auto unread = std::stable_partition(fields.begin(), fields.end(), [](auto* field) { return !field->deprecated; });
      // The schema deletes the fields in its list when it is destroyed. Those erased from the list
      // need another owner, so reserved takes them over first.
      for (auto field = unread; field != fields.end(); ++field) reserved.emplace_back(*field);
      fields.erase(unread, fields.end());
    }
    // Only the types listed here are printed, so a new notification has to be added to have its
    // fields read.
    Take<Packet::UserContentsInitServerNotify, Packet::CharacterActionServerNotify, Packet::MoveInServerNotify,
         Packet::MoveOutServerNotify, Packet::MoveServerNotify, Packet::ServerMoveServerNotify,
         Packet::BasketballInitServerNotify, Packet::BasketballPlayResetServerNotify,
         Packet::BasketballGoalServerNotify, Packet::BasketballTimeOverServerNotify, Packet::BasketballEndServerNotify,
         Packet::BasketballAttackTimeClearServerNotify, Packet::BasketballBallClearServerNotify,
         Packet::BasketballErrorServerNotify, Packet::BasketballPoseChangeServerNotify,
         Packet::BasketballShootServerNotify, Packet::BasketballShootFakeServerNotify,
         Packet::BasketballCatchLooseBallServerNotify, Packet::BasketballCatchLooseBallDivingServerNotify,
         Packet::BasketballBlockingServerNotify, Packet::BasketballReboundServerNotify,
         Packet::BasketballReboundResultServerNotify, Packet::BasketballPassServerNotify,
         Packet::BasketballStealServerNotify, Packet::BasketballKnockBackServerNotify,
         Packet::BasketballPenetrationServerNotify, Packet::BasketballPenetrationMoveServerNotify,
         Packet::BasketballAnkleBreakServerNotify, Packet::BasketballScreenServerNotify,
         Packet::BasketballScreenFailServerNotify, Packet::BasketballScreenCollisionServerNotify,
         Packet::BasketballPivotRotationServerNotify, Packet::BasketballPostupAttackServerNotify,
         Packet::BasketballPostupDefendServerNotify, Packet::BasketballPostupActionServerNotify,
         Packet::BasketballBoxoutServerNotify, Packet::BasketballInterceptServerNotify,
         Packet::BasketballPassRequestServerNotify, Packet::BasketballMarkServer, Packet::BasketballMarkServerNotify,
         Packet::ContentsAISettingServerNotify, Packet::BasketballMatchingPositionChangeServerNotify,
         Packet::BasketballMatchingReadyServerNotify, Packet::BasketballMatchingReadyOutServerNotify,
         Packet::BasketballMatchingDoneServerNotify, Packet::BasketballMatchingResponseServerNotify,
         Packet::RankingUserServerNotify, Packet::BetaEventPointContentsGetServerNotify,
         Packet::CharacterAppearanceChangeServerNotify, Packet::CharacterStyleChangeServerNotify,
         Packet::RacingInitServerNotify, Packet::HouseChangeWarpRequestServerNotify,
         Packet::HouseChangeWarpServerNotify, Packet::LandUpdateListServerNotify,
         Packet::BuildingOwnedChangeServerNotify, Packet::BuildingChangeWarpRequestServerNotify,
         Packet::UserChatNotifyServer>();
  }

  // The try block spans the whole body. Any other exception leaves Read and ends the run as a
  // finding.
  void Read(const Payload& payload) try {
    std::optional<int> code;
    handler.IsReconnectPacket(payload);
    handler.OnPacket(payload, code);
  } catch (const DamagedPacket&) {
  }

 private:
  template <class... T>
  void Take() {
    (OnPush<T>([this](const std::shared_ptr<const T>& packet) {
       // The text itself is dropped, since producing it is what reads the fields. The qualified
       // name tells the printer which table of the schema to follow.
       std::string text;
       flatbuffers::GenerateTextFromTable(schema, packet.get(), T::GetFullyQualifiedName(), &text);
     }),
     ...);
  }

  Engine::App app;
  flatbuffers::Parser schema;
  std::vector<std::unique_ptr<flatbuffers::FieldDef>> reserved;
  PacketHandler handler{ConnectionType::World};
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  // Built at the first input and kept, so the schema is parsed only once.
  static Reader reader;
  // The input belongs to the fuzzer and is valid only during this call, so the payload gets a copy
  // that it owns.
  reader.Read({std::make_shared<const std::vector<std::uint8_t>>(data, data + size), 0});
  return 0;
}
