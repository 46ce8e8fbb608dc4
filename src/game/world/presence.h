// How players appear to each other: requests, notices and pushes of the world connection.
#pragma once
#include <cstdint>
#include <optional>

#include "engine/maths.h"
#include "engine/observable.h"
#include "net/connection_info.h"
#include "net/schema/types.h"

namespace Engine {
class SceneObject;
}

namespace Game {

class CharacterMovementBase;

namespace PacketHandlerWorld {

// Fills the player's data.
Engine::Observable<Engine::Unit> UserInfoClient();

enum class ServerMoveResult { Success = 1, ServerUserFull, AccessDenied };
struct ServerMove {
  ServerMoveResult result;
  std::optional<Tavi::ConnectionInfo> connection;
};
Engine::Observable<ServerMove> ServerMoveClient(Packet::ServerTypeEnum worldType, int index);

// What the player wants to do. True when the server agreed; then the player's character does it.
Engine::Observable<bool> CharacterActionClient(Packet::CharacterActionType type, Engine::SceneObject* target,
                                               std::int64_t targetId);
// For game masters.
Engine::Observable<Engine::Unit> GMCommandClient(Packet::GmCommandType type);

void UserInitPositionClientNotify(const Engine::Vector3& position, const Engine::Quaternion& rotation);
void MoveClientNotify(const CharacterMovementBase& movement, bool isStop);

}  // namespace PacketHandlerWorld

// Once, at the app's start.
void HandlePresence();

}  // namespace Game
