/*
 * Ties a packet handler to the world connection, with its own closing.
 */
#pragma once
#include "net/packet_handler.h"

namespace Tavi {

class WorldPacketHandler : public PacketHandler {
 public:
  WorldPacketHandler() : PacketHandler(ConnectionType::World) {}
  void OnClose(bool silently) override;
};

}  // namespace Tavi
