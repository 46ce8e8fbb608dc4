#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "net/packet_lists.h"
#include "net/schema/housing.h"
#include "rules/house/house_model.h"
#include "server/accounts.h"
#include "server/purse.h"

namespace Server {

class LocalServer;

// A player's furniture that stands in any room.
struct PlacedFurniture : Engine::Record {
  FIELDS(Engine::Record, serials)
  std::vector<std::int64_t> serials;
};

// A room as its owner has arranged it: their house, or a floor of a building. It refuses changes that a client
// shouldn't offer.
class RoomPlan : public Engine::Record {
 public:
  FIELDS(Engine::Record, bought, hidden, furniture)
  using Group = Game::TypeDesign::HouseGroupType;

  // The three lists that all packets about rooms have.
  struct Lists {
    flatbuffers::Offset<flatbuffers::Vector<const Packet::CellInfo*>> bought, hidden;
    flatbuffers::Offset<flatbuffers::Vector<const Packet::FurniturePosInfo*>> furniture;
  };
  Lists Write(flatbuffers::FlatBufferBuilder& builder) const;

  // These take the requests for houses as well as for floors. If one returns false, nothing has changed.
  template <class T>
  bool Furnish(Account& owner, Group group, const T& request) {
    return Furnish(owner, group, Serials(request.FurnitureRemoveList()), Structs(request.FurnitureNewList()));
  }
  template <class T>
  bool BuyCells(Account& owner, Group group, const T& request) {
    return BuyCells(owner, group, request.BuyType(), Structs(request.CellList()),
                    Serials(request.FurnitureRemoveList()));
  }
  template <class T>
  bool SetCells(Account& owner, Group group, const T& request) {
    return SetCells(owner, group, Structs(request.OnCellList()), Structs(request.OffCellList()),
                    Serials(request.FurnitureRemoveList()));
  }

  // Places a piece without checking that the owner has it, and that it fits.
  void Place(Account& owner, const Packet::FurniturePosInfo& piece);
  // Removes pieces, which the owner can then place elsewhere.
  void TakeBack(Account& owner, const std::vector<std::int64_t>& serials);
  void TakeBackAll(Account& owner);

 private:
  struct Cell : Engine::Record {
    FIELDS(Engine::Record, x, y)
    int x = 0, y = 0;
    bool operator==(const Cell& other) const { return x == other.x && y == other.y; }
  };
  struct Piece : Engine::Record {
    FIELDS(Engine::Record, id, serial, x, y, z, direction)
    int id = 0;
    std::int64_t serial = 0;
    int x = 0, y = 0, z = 0, direction = 0;
  };
  using SerialList = std::vector<std::int64_t>;
  using CellList = std::vector<Packet::CellInfo>;
  using PieceList = std::vector<Packet::FurniturePosInfo>;

  static SerialList Serials(const flatbuffers::Vector<std::int64_t>* list) {
    return list ? SerialList(list->begin(), list->end()) : SerialList();
  }
  template <class T>
  static std::vector<T> Structs(const flatbuffers::Vector<const T*>* list) {
    std::vector<T> all;
    Tavi::ForEach(list, [&](auto* entry) { all.push_back(*entry); });
    std::ranges::reverse(all);  // clients send them in reverse order
    return all;
  }
  bool Furnish(Account& owner, Group group, const SerialList& removed, const PieceList& placed);
  bool BuyCells(Account& owner, Group group, int costType, const CellList& cells, const SerialList& removed);
  bool SetCells(Account& owner, Group group, const CellList& on, const CellList& off, const SerialList& removed);
  std::unique_ptr<Game::HouseModel> Grid(Group group) const;

  std::vector<Cell> bought, hidden;
  std::vector<Piece> furniture;
};

// Gives the land to a new owner, and tells everybody in the city and in its building.
void GiveLand(LocalServer& server, int landId, Account& owner);

// Buys furniture, and returns the new pieces. Buys nothing if the player can't pay for all of it.
std::vector<Packet::FurnitureInventoryInfo> BuyFurniture(Account& account, const flatbuffers::Vector<int>* goods);

}  // namespace Server
