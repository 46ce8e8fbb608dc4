// Players' houses. Each has some furniture from the start.
#include "server/features/homes.h"

#include <algorithm>
#include <stdexcept>

#include "net/schema/connection.h"
#include "server/door.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

// ---------- rooms ----------

RoomPlan::Lists RoomPlan::Write(flatbuffers::FlatBufferBuilder& builder) const {
  // The packet structs take coordinates as single bytes, while the room keeps them as `int`, so
  // each value is narrowed here.
  auto write = [&](const std::vector<Cell>& cells) {
    CellList list;
    for (auto& cell : cells) list.emplace_back(std::int8_t(cell.x), std::int8_t(cell.y));
    return Tavi::CreateStructs(builder, list);
  };
  PieceList pieces;
  for (auto& piece : furniture)
    pieces.emplace_back(piece.id, piece.serial, std::int8_t(piece.x), std::int8_t(piece.y), std::int8_t(piece.z),
                        std::int8_t(piece.direction));
  // FlatBuffers can't build a vector while a table is open. So all three lists are finished here,
  // and callers get offsets to put into whichever packet they create next.
  auto boughtList = write(bought), hiddenList = write(hidden);
  return {boughtList, hiddenList, builder.CreateVectorOfStructs(pieces)};
}

// Builds a fresh model from the saved cells at every call. It shows `bought` and `hidden` as they
// are at that moment, and changes made to the model aren't saved in the room.
std::unique_ptr<Game::HouseModel> RoomPlan::Grid(Group group) const {
  auto positions = [](const std::vector<Cell>& cells) {
    Game::HouseModel::Positions list;
    for (auto& cell : cells) list.push_back({cell.x, cell.y});
    return list;
  };
  using namespace Game::DesignManager;
  // The model takes the hidden cells before the bought ones, unlike the packets. Both have the
  // same type, so the compiler wouldn't notice a swap.
  return std::make_unique<Game::HouseModel>(GetHouseSizeDesign(group), GetHouseExpansionDesign(group),
                                            positions(hidden), positions(bought));
}

// ---------- furniture ----------

void RoomPlan::Place(Account& owner, const Packet::FurniturePosInfo& piece) {
  // The empty braces at the front stand for the `Engine::Record` base, which comes first when such
  // a struct is filled from a list.
  furniture.push_back({{},
                       piece.FurnitureIndex(),
                       piece.FurnitureSerialIndex(),
                       piece.PosX(),
                       piece.PosY(),
                       piece.PosZ(),
                       piece.Direction()});
  // The serial is kept twice: in this room, and in the account's list for all rooms. `Furnish`
  // uses the second one to stop a piece from standing in two places, so both must change together.
  owner.Of<PlacedFurniture>().serials.push_back(piece.FurnitureSerialIndex());
}

// A serial leaves the account's list only if this room really had the piece. Serials of pieces in
// other rooms, or unknown ones, are ignored.
void RoomPlan::TakeBack(Account& owner, const SerialList& serials) {
  auto& placed = owner.Of<PlacedFurniture>().serials;
  for (auto serial : serials)
    if (std::erase_if(furniture, [=](auto& piece) { return piece.serial == serial; })) std::erase(placed, serial);
}

void RoomPlan::TakeBackAll(Account& owner) {
  // The serials are copied first, because `TakeBack` erases from `furniture` while it goes through
  // its list.
  SerialList all;
  for (auto& piece : furniture) all.push_back(piece.serial);
  TakeBack(owner, all);
}

// Changes the room and the account's list directly, and puts both copies back if anything is
// refused.
bool RoomPlan::Furnish(Account& owner, Group group, const SerialList& removed, const PieceList& placed) {
  auto before = furniture;
  auto& elsewhere = owner.Of<PlacedFurniture>().serials;
  auto placedBefore = elsewhere;
  // Removing comes first, so that a piece can be moved within the room: its serial is in both
  // lists of the request, and is free again when the loop below checks it.
  TakeBack(owner, removed);
  // A room that was furnished under a higher limit keeps what it has, but gets nothing more.
  int limit = std::max(Grid(group)->GetFurnitureLimit(), int(before.size()));
  // With a limit of 30 and 35 pieces in the room, 35 counts. Removing 3 and placing 3 gives 32 + 3
  // = 35, which is allowed; placing 4 would give 36.
  bool isAllowed = int(furniture.size() + placed.size()) <= limit;
  for (auto& piece : placed) {
    auto serial = piece.FurnitureSerialIndex();
    // The serial must belong to the item that the client names, and must not stand anywhere yet.
    // As `Place` adds to `elsewhere`, this also refuses a serial that comes twice in one request.
    isAllowed &=
        serial && owner.Of<Purse>().ItemOf(serial) == piece.FurnitureIndex() && !std::ranges::count(elsewhere, serial);
    if (isAllowed) Place(owner, piece);
  }
  if (isAllowed) return true;
  furniture = before;
  elsewhere = placedBefore;
  return false;
}

std::vector<Packet::FurnitureInventoryInfo> BuyFurniture(Account& account, const flatbuffers::Vector<int>* goods) {
  std::vector<Game::ItemWithCountDesign> prices;
  std::vector<int> items;
  // A packet may leave the list out, and then the pointer is null.
  if (!goods) return {};
  for (int id : *goods)
    for (auto& design : Game::DesignManager::GetFurnitureShopDesigns())
      if (design->Id == id && design->IsDisplay) {
        // An id that is listed twice adds two prices and two items, so it is paid for and given
        // twice.
        prices.push_back(design->Price);
        items.push_back(design->ItemId);
      }
  auto& purse = account.Of<Purse>();
  // The counts differ if an id isn't in the shop or isn't on display. This is checked before
  // `Pay`, so a bad list costs nothing.
  if (items.size() != goods->size() || !purse.Pay(prices)) return {};
  std::vector<Packet::FurnitureInventoryInfo> bought;
  for (int item : items) {
    purse.Give(item);
    bought.emplace_back(item, purse.SerialOf(item));
  }
  return bought;
}

// ---------- cells ----------

// Each cell must touch the room, or another new cell that does. They can come in any order, hence the rounds.
bool RoomPlan::BuyCells(Account& owner, Group group, int costType, const CellList& cells, const SerialList& removed) {
  using MainType = Purse::MainType;
  auto grid = Grid(group);
  auto type = MainType(costType);
  auto price = grid->GetRequiredExpansionPrice(type, int(cells.size()));
  // If A touches the room, B touches A, and C touches B, the order C, B, A needs three rounds: the
  // first adds A, the second B, the third C. A cell that can't be reached leaves the count short,
  // and the whole purchase is refused.
  for (std::size_t round = 0; round < cells.size(); ++round)
    for (auto& info : cells)
      if (auto* cell = grid->TryGetCell({info.PosX(), info.PosY()}); grid->CanBuy(cell)) grid->cellsToExpand.Add(*cell);
  // `costType` is a plain number from the client, so anything but these two currencies is refused
  // here.
  bool isForSale =
      !Game::DesignManager::GetHouseExpansionDesign(group).empty() && (type == MainType::Gold || type == MainType::Gem);
  bool isAllowed = isForSale && !cells.empty() && grid->cellsToExpand.Get().size() == cells.size();
  // Paying is the last condition, so a refused request takes no money, and after it nothing can
  // fail by returning false.
  if (!isAllowed || !owner.Of<Purse>().Pay(std::vector{price})) return false;
  for (auto& info : cells) bought.push_back({{}, info.PosX(), info.PosY()});
  TakeBack(owner, removed);
  return true;
}

bool RoomPlan::SetCells(Account& owner, Group group, const CellList& on, const CellList& off,
                        const SerialList& removed) {
  auto before = hidden;
  // Showing comes before hiding, so a cell in both lists ends up hidden.
  for (auto& info : on) std::erase(hidden, Cell{{}, info.PosX(), info.PosY()});
  // Only bought cells can be hidden. Others are skipped without refusing the request.
  for (auto& info : off)
    if (Cell cell{{}, info.PosX(), info.PosY()}; std::ranges::count(bought, cell)) hidden.push_back(cell);
  // `Grid` reads the new `hidden`, so this tests the room as it would become. The furniture hasn't
  // been touched yet, so restoring `hidden` is enough.
  if (!Grid(group)->IsInOnePiece()) {
    hidden = before;
    return false;
  }
  TakeBack(owner, removed);
  return true;
}

// ---------- houses ----------

namespace {

constexpr auto houseGroup = RoomPlan::Group::House;

struct Home : Engine::Record {
  FIELDS(Engine::Record, isFurnished, room)
  bool isFurnished = false;
  RoomPlan room;
};

void FurnishForAStart(Account& account, Home& home) {
  struct First {
    int furniture, x, z, direction;
  };
  // The height is left out because all of these stand at 0: the first row is piece 711001 at x -7,
  // y 0, z 7, with direction 4.
  constexpr First inTheRoom[] = {
      {711001, -7, 7, 4}, {712003, 5, 7, 4}, {713001, 5, 2, 0}, {715002, 8, 8, 0}, {733001, -2, 8, 0}};
  // These are given but not placed, so `Tell` lists them as free. An id that is here twice gives
  // two pieces.
  constexpr int inTheBag[] = {712001, 712001, 732001, 731001, 731002, 714001};
  auto& purse = account.Of<Purse>();
  for (auto& piece : inTheRoom) {
    // The piece must be in the purse before it can be asked for its serial.
    purse.Give(piece.furniture);
    home.room.Place(account, {piece.furniture, purse.SerialOf(piece.furniture), std::int8_t(piece.x), 0,
                              std::int8_t(piece.z), std::int8_t(piece.direction)});
  }
  for (int item : inTheBag) purse.Give(item);
}

// All code here reaches a house through this function, so the starting furniture is there
// whichever request comes first.
RoomPlan& HouseOf(Account& account) {
  auto& home = account.Of<Home>();
  // The flag, not an empty room, decides this: a player who clears the house doesn't get the
  // furniture again.
  if (!std::exchange(home.isFurnished, true)) FurnishForAStart(account, home);
  return home.room;
}

// Tells the client which furniture isn't placed in any room.
LocalServer::InfoFields Tell(Account& account, PacketBuilder& builder) {
  // Called for its effect: the starting furniture must be in the purse and in the placed list
  // before they are read below.
  HouseOf(account);
  auto& placed = account.Of<PlacedFurniture>().serials;
  std::vector<Packet::FurnitureInventoryInfo> list;
  for (auto type : {Purse::MainType::Furniture, Purse::MainType::WallAndFloor})
    for (auto& piece : account.Of<Purse>().Things(type))
      if (!std::ranges::count(placed, piece.serial)) list.emplace_back(piece.id, piece.serial);
  auto furniture = builder.CreateVectorOfStructs(list);
  // The offset is captured by value, since the function runs after this one has returned, when the
  // user info table is open.
  return [=](Packet::UserInfoServerBuilder& info) { info.add_FurnitureInventoryList(furniture); };
}

// Throwing leaves the handler before it sends its normal reply.
void Require(bool isAllowed) {
  if (!isAllowed) throw std::runtime_error("the house can't be changed like that");
}

// Sends the whole layout after the cells have changed, since the replies to those requests carry
// no data.
void SendChange(Session& session) {
  session.Send([&](PacketBuilder& builder) {
    auto lists = HouseOf(*session.Owner()).Write(builder);
    return Packet::CreateHouseChangeWarpRequestServerNotify(builder, lists.bought, lists.hidden, lists.furniture);
  });
}

}  // namespace

void AddHomes(LocalServer& server) {
  auto& world = server.World();
  server.OnUserInfo(Tell);
  // The index of a house is the `userIndex` of its owner, so players can enter only their own.
  server.Get<Doors>().SetCondition(Packet::ServerTypeEnum::HouseServer,
                                   [](Account& account, int index) { return index == account.userIndex; });
  world.On<Packet::HouseInfoClient>([](Session& session, auto&) {
    session.Send([&](PacketBuilder& builder) {
      auto lists = HouseOf(*session.Owner()).Write(builder);
      return Packet::CreateHouseInfoServer(builder, lists.bought, lists.hidden, lists.furniture);
    });
  });
  world.On<Packet::HouseInteriorSettingClient>([](Session& session, auto& request) {
    auto& owner = *session.Owner();
    Require(HouseOf(owner).Furnish(owner, houseGroup, request));
    session.Send([](PacketBuilder& builder) { return Packet::CreateHouseInteriorSettingServer(builder); });
  });
  world.On<Packet::HouseFurnitureBuyClient>([](Session& session, auto& request) {
    auto bought = BuyFurniture(*session.Owner(), request.FurnitureList());
    // An empty result means that nothing was bought, whether the list was empty, wrong or too
    // expensive.
    Require(!bought.empty());
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateHouseFurnitureBuyServer(builder, builder.CreateVectorOfStructs(bought));
    });
  });
  world.On<Packet::HouseCellBuyClient>([](Session& session, auto& request) {
    auto& owner = *session.Owner();
    Require(HouseOf(owner).BuyCells(owner, houseGroup, request));
    session.Send([](PacketBuilder& builder) { return Packet::CreateHouseCellBuyServer(builder); });
    SendChange(session);
  });
  world.On<Packet::HouseCellSettingClient>([](Session& session, auto& request) {
    auto& owner = *session.Owner();
    Require(HouseOf(owner).SetCells(owner, houseGroup, request));
    session.Send([](PacketBuilder& builder) { return Packet::CreateHouseCellSettingServer(builder); });
    SendChange(session);
  });
}

}  // namespace Server
