// Players see each other come, walk, act and go.
#include <map>

#include "net/packet_extension.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/looks.h"
#include "server/room.h"

namespace Server {

using Packet::CharacterActionType;
using Tavi::PacketBuilder;

namespace {

// Where a player stands, and what they are doing.
struct Standing {
  Packet::Vector3 position{};
  Packet::Vector4 rotation{0, 0, 0, 1};
  Packet::MoveState state = Packet::MoveState::Ground;
  float animationSpeed = 0;
  CharacterActionType action = CharacterActionType::None;
  std::int64_t actionTarget = 0;
};

class Presence {
 public:
  explicit Presence(Room& world) : world(world) {}

  void Enter(Session& session) {
    for (auto* other : world.Others(session)) {
      SendMoveIn(*other, session);
      SendMoveIn(session, *other);
    }
  }

  void Place(Session& session, const Packet::UserInitPositionClientNotify& start) {
    auto& standing = standings[session.UserIndex()] = {};
    if (start.Position()) standing.position = *start.Position();
    if (start.Rotation()) standing.rotation = *start.Rotation();
  }

  void Move(Session& session, const Packet::MoveClientNotify& move) {
    if (!move.Position() || !move.Rotation() || !move.Velocity()) return;
    auto& standing = standings[session.UserIndex()];
    standing.position = *move.Position();
    standing.rotation = *move.Rotation();
    standing.state = move.State();
    standing.animationSpeed = move.AnimSpeedRate();
    ToOthers(session, [&](PacketBuilder& builder) {
      return Packet::CreateMoveServerNotify(builder, session.UserIndex(), move.TimeMsec(), move.Position(),
                                            move.IsStop(), move.Velocity(), move.Rotation(), move.AnimSpeedRate(),
                                            move.State());
    });
  }

  void Act(Session& session, const Packet::CharacterActionClient& request) {
    auto& standing = standings[session.UserIndex()];
    standing.action = request.Type();
    standing.actionTarget = request.TargetIndex();
    session.Send([](PacketBuilder& builder) { return Packet::CreateCharacterActionServer(builder, true); });
    ToOthers(session, [&](PacketBuilder& builder) {
      return Packet::CreateCharacterActionServerNotify(builder, session.UserIndex(), request.Type(),
                                                       request.TargetIndex());
    });
  }

  void Leave(Session& session) {
    ToOthers(session,
             [&](PacketBuilder& builder) { return Packet::CreateMoveOutServerNotify(builder, session.UserIndex()); });
  }

 private:
  template <class F>
  void ToOthers(Session& session, const F& build) {
    for (auto* other : world.Others(session)) other->Send(build);
  }

  void SendMoveIn(Session& to, const Session& who) {
    auto& standing = standings[who.UserIndex()];
    to.Send([&](PacketBuilder& builder) {
      auto name = builder.CreateString(who.Owner()->name);
      auto looks = builder.CreateVectorOfStructs(who.Owner()->Of<Looks>().Worn());
      Packet::MoveInServerNotifyBuilder packet(builder);
      packet.add_UserIndex(who.UserIndex());
      packet.add_Name(name);
      packet.add_AppearanceList(looks);
      packet.add_Position(&standing.position);
      packet.add_Rotation(&standing.rotation);
      packet.add_State(standing.state);
      packet.add_AnimSpeedRate(standing.animationSpeed);
      packet.add_ActionType(standing.action);
      packet.add_ActionTargetIndex(standing.actionTarget);
      return packet.Finish();
    });
  }

  Room& world;
  std::map<int, Standing> standings;
};

}  // namespace

void AddPresence(LocalServer& server) {
  auto& world = server.World();
  auto presence = std::make_shared<Presence>(world);
  world.On<Packet::UserInitPositionClientNotify>(
      [presence](Session& session, auto& start) { presence->Place(session, start); });
  world.On<Packet::MoveClientNotify>([presence](Session& session, auto& move) { presence->Move(session, move); });
  world.On<Packet::CharacterActionClient>(
      [presence](Session& session, auto& request) { presence->Act(session, request); });
  world.OnEnter([presence](Session& session) { presence->Enter(session); });
  world.OnLeave([presence](Session& session) { presence->Leave(session); });
}

}  // namespace Server
