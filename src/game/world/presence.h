// How players see each other: requests and pushes of the world connection.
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

// Loads the player's data into the models.
Engine::Observable<Engine::Unit> UserInfoClient();

enum class ServerMoveResult { Success = 1, ServerUserFull, AccessDenied };
struct ServerMove {
  ServerMoveResult result;
  std::optional<Tavi::ConnectionInfo> connection;
};
Engine::Observable<ServerMove> ServerMoveClient(Packet::ServerTypeEnum worldType, int index);

// Asks the server whether the player may do this. If so, the player's character does it, and the result is true.
Engine::Observable<bool> CharacterActionClient(Packet::CharacterActionType type, Engine::SceneObject* target,
                                               std::int64_t targetId, bool blocksInput = true);
// For game masters.
Engine::Observable<Engine::Unit> GMCommandClient(Packet::GmCommandType type);

void UserInitPositionClientNotify(const Engine::Vector3& position, const Engine::Quaternion& rotation);
void MoveClientNotify(const CharacterMovementBase& movement, bool isStop);

}  // namespace PacketHandlerWorld

// Called once, when the app starts.
void HandlePresence();

}  // namespace Game
