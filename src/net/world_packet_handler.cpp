#include "net/world_packet_handler.h"

#include "engine/log.h"
#include "net/connection_manager.h"
#include "net/error_code.h"
#include "net/upward_calls.h"

namespace Tavi {

void WorldPacketHandler::OnClose(bool silently) {
  auto& above = UpwardCalls::Current();
  above.ActionWhenClosedSocket();
  bool changingWorld = above.IsChangingWorld();
  // Entering a world can't be resumed halfway, so a connection that breaks meanwhile isn't restored.
  PacketHandler::OnClose(silently || changingWorld);
  if (silently || !changingWorld) return;
  Engine::Log::Error("PacketHandlerWorld.OnClose: changing world");
  ConnectionManager::Instance().CloseAll();
  above.ShowNetworkError(int(ErrorCode::World_Disconnect));
}

}  // namespace Tavi
