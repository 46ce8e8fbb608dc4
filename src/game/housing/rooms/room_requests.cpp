/*
 * Writes the lists of furniture serials and cell positions that room requests carry into a packet
 * under construction.
 */
#include "game/housing/rooms/room_requests.h"

namespace Game::RoomRequests {

Serials WriteSerials(Tavi::PacketBuilder& builder, const Furnitures& furnitures) {
  std::vector<std::int64_t> serials;
  for (auto& item : furnitures) serials.push_back(item->Serial);
  return builder.CreateVector(serials);
}

// Each coordinate is narrowed to 8 bits, so it must lie between -128 and 127.
CellList WriteCells(Tavi::PacketBuilder& builder, const HouseModel::Cells& cells) {
  std::vector<Packet::CellInfo> list;
  for (auto* cell : cells) list.emplace_back(std::int8_t(cell->position.x), std::int8_t(cell->position.y));
  return Tavi::CreateStructList(builder, list);
}

}  // namespace Game::RoomRequests
