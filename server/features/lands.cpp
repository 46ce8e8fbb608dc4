// The land in the city, with its owners, buildings and their floors. Some belongs to people whom the server plays.
#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

#include "engine/files.h"
#include "engine/json_fields.h"
#include "engine/log.h"
#include "net/schema/connection.h"
#include "rules/design/housing_design.h"
#include "server/door.h"
#include "server/features/features.h"
#include "server/features/homes.h"
#include "server/features/people.h"
#include "server/features/presence.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;
using namespace Game::DesignManager::Building;

namespace {

// One floor of a building. Its number isn't stored: it is the position in `Land::floors` plus one.
struct Floor : Engine::Record {
  FIELDS(Engine::Record, alias, isOpen, room)
  std::string alias;
  bool isOpen = false;
  RoomPlan room;
};

// The saved state of one piece of land. `building` is the one that stands there, and `buildings`
// are those that can be put up without paying. Both belong to the land, so they stay when it gets
// a new owner. `floors` is empty until the land has been given to somebody.
struct Land : Engine::Record {
  FIELDS(Engine::Record, id, owner, building, buildings, floors)
  int id = 0;
  std::string owner;  // the `guestId` of an account, or empty
  int building = 0;
  std::vector<int> buildings;
  std::vector<Floor> floors;
};

// Kept in the record of all users, not in an account, so there is one list for the city.
struct AllLands : Engine::Record {
  FIELDS(Engine::Record, lands)
  std::vector<Land> lands;
};

// Works directly on the saved `AllLands` and keeps no copy. The list grows only in the
// constructor, so pointers and references to a `Land` stay valid afterwards.
class Lands {
 public:
  explicit Lands(LocalServer& server);

  Land& Get(int id);
  // The index of a building room holds the land's id in its upper bits and the floor's number in
  // the lower 16. For example, 327682 is 5 * 65536 + 2: land 5, floor 2. This makes sense only for
  // a session that is in a building.
  Land& At(const Session& session) { return Get(session.Where().index >> 16); }
  // Throws if the land has no such floor, which includes land without an owner.
  Floor& FloorAt(const Session& session);
  // The land must have an owner. Callers check for an empty `owner` first.
  std::shared_ptr<Account> OwnerOf(const Land& land);
  int OwnerIndexOf(const Land& land) { return land.owner.empty() ? 0 : OwnerOf(land)->userIndex; }
  bool IsOwner(const Session& session, const Land& land) { return land.owner == session.Owner()->guestId; }
  // Nobody can live in a statue, for example.
  static bool HasFloors(const Land& land) { return GetLandDesign(land.id)->MaxFloor > 0; }
  bool MayEnter(const Account& account, int index);

  // Takes the land from its present owner, if any, and starts again with closed, unfurnished
  // floors. It tells nobody; callers use `Tell` afterwards.
  void Give(Land& land, Account& owner);
  // Gives the player the free land that is nearest to them, unless they have enough already.
  void GiveNearest(const Session& session);
  // Puts up a building, and buys it first if the request says so. If it returns false, the land is
  // unchanged.
  bool Build(const Session& session, const Packet::LandBuildingChangeClient& request);

  template <class Builder>
  auto Write(PacketBuilder& builder, const std::vector<Land*>& lands, Builder create) {
    // The floors of all the lands go into one list, so each entry names its land and its number,
    // counted from 1. `create` chooses the packet: the full list for a player who asks, or an
    // update after a change.
    std::vector<Packet::LandInfo> infos;
    std::vector<flatbuffers::Offset<Packet::BuildingFloorInfo>> floors;
    for (auto* land : lands) {
      infos.emplace_back(land->id, OwnerIndexOf(*land), land->building);
      int number = 0;
      for (auto& floor : land->floors)
        floors.push_back(
            Packet::CreateBuildingFloorInfoDirect(builder, land->id, ++number, floor.alias.c_str(), floor.isOpen));
    }
    auto landList = builder.CreateVectorOfStructs(infos);
    // Both vectors are finished before `create` opens its table, as FlatBuffers requires.
    return create(builder, landList, builder.CreateVector(floors));
  }
  // Skips saved land that is no longer in the tables, so that other code can use the land's design
  // without checking it.
  std::vector<Land*> All();
  // Tells everybody in the city how the land is now, even players who are still entering: they may have received the
  // old state.
  void Tell(Land& land);
  void SendLayout(Session& session);
  void TellFloor(Session& from, bool alsoThem);

 private:
  void SettleResidents();
  void Settle(const nlohmann::json& plan);

  LocalServer& server;
};

// ---------- who owns what ----------

Lands::Lands(LocalServer& server) : server(server) {
  // New land starts without an owner or floors, and its default building is the only one it can
  // use. Saved land keeps its state.
  auto& lands = server.Users().Of<AllLands>().lands;
  // Adds land that is in the tables, but not in the saved city.
  for (auto& design : GetLandDesigns())
    if (std::ranges::find(lands, design->Id, &Land::id) == lands.end())
      lands.push_back({{}, design->Id, "", design->DefaultBuildingId, {design->DefaultBuildingId}, {}});
  // This comes after the loop, because residents can only move into land that is in the list.
  SettleResidents();
}

// If the file is damaged, the land stays free, and the residents move in once the file has been repaired.
void Lands::SettleResidents() try {
  auto file = Engine::ReadFile(server.Assets() / "Scene/City/ResidentFloors.json");
  if (!file) return;
  auto plans = nlohmann::json::parse(*file);
  for (auto* land : All())
    for (auto& plan : plans) {
      // Land with an owner is left alone, whether it is a player or a resident from an earlier
      // start. So a saved city isn't settled twice.
      if (!land->owner.empty() || plan.at("land") != land->id) continue;
      // `Settle` sets the owner before it reads the rest of the plan. Without this copy, land with
      // a broken plan would count as taken, and would be skipped at the next start.
      auto before = *land;
      try {
        Settle(plan);
      } catch (...) {
        *land = before;
        // This ends the whole pass. Land that was settled before it keeps its residents, and the
        // rest waits for the next start.
        throw;
      }
    }
} catch (const std::exception& error) {
  // The error is only logged, so the city still opens without these residents.
  Engine::Log::Error(std::string("ResidentFloors.json: ") + error.what());
}

void Lands::Settle(const nlohmann::json& plan) {
  auto& owner = *server.Get<People>().All().at(plan.at("person"));
  auto& land = Get(plan.at("land"));
  if (!HasFloors(land)) return;
  // `Give` creates the floors, so it must come before `front()`. The check above makes sure that
  // there is at least one.
  Give(land, owner);
  land.building = plan.at("building");
  // Residents use the first floor only. The others stay closed and empty.
  auto& floor = land.floors.front();
  floor.alias = plan.at("name");
  floor.isOpen = true;
  // Each piece of furniture has an id, a position in half metres, and a direction.
  for (auto [id, x, y, z, direction] : plan.at("furniture").get<std::vector<std::array<int, 5>>>()) {
    auto& purse = owner.Of<Purse>();
    // `Place` checks nothing, so the piece is put into the purse first. That gives it a serial,
    // and lets the owner's lists agree with the room.
    purse.Give(id);
    auto place = [](int value) { return std::int8_t(value); };
    floor.room.Place(owner, {id, purse.SerialOf(id), place(x), place(y), place(z), place(direction)});
  }
}

std::vector<Land*> Lands::All() {
  std::vector<Land*> all;
  for (auto& land : server.Users().Of<AllLands>().lands)
    if (FindLandDesign(land.id)) all.push_back(&land);
  return all;
}

// Ids from clients come through here too, so an unknown one ends the request with an exception.
Land& Lands::Get(int id) {
  for (auto* land : All())
    if (land->id == id) return *land;
  throw std::runtime_error("there is no such land");
}

std::shared_ptr<Account> Lands::OwnerOf(const Land& land) { return server.Users().Login(land.owner); }

void Lands::Give(Land& land, Account& owner) {
  // This must happen while `owner` still names the old owner. Otherwise their pieces would count
  // as placed forever, and they couldn't use them in another room.
  if (!land.owner.empty())
    for (auto& floor : land.floors) floor.room.TakeBackAll(*OwnerOf(land));
  land.owner = owner.guestId;
  // All floors exist from the start. They are closed until the owner opens them.
  land.floors.assign(std::size_t(GetLandDesign(land.id)->MaxFloor), {});
}

// Finds the position of the land's plot in the scene file, or returns nothing if the file has no
// plot for it.
static std::optional<Engine::Vector3> PlaceOf(const nlohmann::json& plots, int id) {
  for (auto& plot : plots["children"])
    for (auto& component : plot["components"])
      if (component.value("is", "") == "LandObject" && component["id"] == id)
        return Engine::ToVector3(plot["position"]);
  return {};
}

void Lands::GiveNearest(const Session& session) {
  constexpr int most = 2;
  auto& owner = *session.Owner();
  auto all = All();
  auto isOwn = [&](Land* land) { return land->owner == owner.guestId; };
  auto file = Engine::ReadFile(server.Assets() / "Scene/City/Features/Homes.json");
  // Land that the player got in any way counts towards the limit, as this looks at the owner only.
  if (!file || std::ranges::count_if(all, isOwn) >= most) return;
  auto plots = nlohmann::json::parse(*file);
  auto here = server.Get<Presence>().PositionOf(session.Where(), session.UserIndex());
  Land* nearest = nullptr;
  float best = INFINITY;
  for (auto* land : all) {
    auto place = PlaceOf(plots, land->id);
    // Land without a known place is infinitely far away. As `best` starts at infinity too, the
    // test `distance >= best` skips it.
    float distance = place ? (*place - here).Length() : INFINITY;
    bool isFree = land->owner.empty() && GetLandDesign(land->id)->IsTradable && HasFloors(*land);
    // With distances of 12, 30 and 8, the first is taken, the second skipped, and the third
    // replaces the first. If two are equally near, the earlier one stays.
    if (!isFree || distance >= best) continue;
    best = distance;
    nearest = land;
  }
  if (!nearest) return;
  Give(*nearest, owner);
  Tell(*nearest);
}

bool Lands::Build(const Session& session, const Packet::LandBuildingChangeClient& request) {
  auto& land = Get(request.LandIndex());
  auto design = GetBuildingDesign(request.BuildingIndex());
  bool isOwned = std::ranges::count(land.buildings, request.BuildingIndex());
  // The building must have the grade of the land. Floors take their size and prices from the
  // land's grade, so the rooms still fit after a change of building. An unknown building has no
  // design, which is checked before its grade is read.
  if (!IsOwner(session, land) || !design || design->Grade() != GetLandDesign(land.id)->Grade()) return false;
  if (request.IsBuy()) {
    auto goods = GetBuildingShopDesign(design);
    // Refuses a building that the land already has, so nobody pays for it twice. `Pay` comes last,
    // so the other refusals cost nothing.
    if (isOwned || !goods || !session.Owner()->Of<Purse>().Pay(std::vector{goods->price})) return false;
    land.buildings.push_back(design->Id);
  } else if (!isOwned) {
    // Without buying, one can only switch to a building that the land already has.
    return false;
  }
  land.building = design->Id;
  return true;
}

// ---------- floors ----------

Floor& Lands::FloorAt(const Session& session) {
  // Floors are numbered from 1. Number 0 would wrap around to a huge position, for which `at`
  // throws.
  return At(session).floors.at(std::size_t(session.Where().index & 0xFFFF) - 1);
}

bool Lands::MayEnter(const Account& account, int index) {
  auto& land = Get(index >> 16);
  auto number = std::size_t(index & 0xFFFF);
  // With three floors, the numbers 1 to 3 pass, and 0 and 4 don't. With none, only 1 passes.
  if (number < 1 || number > std::max<std::size_t>(land.floors.size(), 1)) return false;
  if (land.floors.empty()) return true;  // land without an owner has a single, empty floor
  // The owner can enter closed floors too. The checks above keep `number - 1` within the list.
  return land.owner == account.guestId || land.floors[number - 1].isOpen;
}

void Lands::Tell(Land& land) {
  // The world knows the sessions in all kinds of rooms, so those that aren't in the city are left
  // out here.
  for (auto& session : server.World().Sessions())
    if (session->Where().type == Packet::ServerTypeEnum::WorldServer)
      session->Send(
          [&](PacketBuilder& builder) { return Write(builder, {&land}, Packet::CreateLandUpdateListServerNotify); });
}

// Sends the floor where the session is, so it must be on land that has floors.
void Lands::SendLayout(Session& session) {
  session.Send([&](PacketBuilder& builder) {
    auto lists = FloorAt(session).room.Write(builder);
    return Packet::CreateBuildingChangeWarpRequestServerNotify(builder, lists.bought, lists.hidden, lists.furniture);
  });
}

// Also tells players who are still entering, since they may have received the old state.
void Lands::TellFloor(Session& from, bool alsoThem) {
  // Without `alsoThem`, the player who made the change is left out, as their client already shows
  // it.
  for (auto& session : server.World().Sessions())
    if (session->Where() == from.Where() && (alsoThem || session.get() != &from)) SendLayout(*session);
}

// ---------- requests ----------

void AnswerAboutLand(Room& world, Lands& lands) {
  // The handlers stay after this function returns. Their references are to the `Lands` that the
  // server keeps, not to anything local.
  world.On<Packet::LandListInfoClient>([&](Session& session, auto&) {
    session.Send(
        [&](PacketBuilder& builder) { return lands.Write(builder, lands.All(), Packet::CreateLandListInfoServer); });
  });
  world.On<Packet::LandOwnedCheckClient>([&](Session& session, auto&) {
    session.Send([](PacketBuilder& builder) { return Packet::CreateLandOwnedCheckServer(builder); });
    // The reply goes out first, and the gift follows as an ordinary land update. If no land can be
    // given, the player gets just the reply.
    lands.GiveNearest(session);
  });
  world.On<Packet::LandSpecInfoClient>([&](Session& session, auto& request) {
    auto& land = lands.Get(request.LandIndex());
    // Free land is reported with owner 0 and an empty name.
    auto owner = land.owner.empty() ? nullptr : lands.OwnerOf(land);
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateLandSpecInfoServerDirect(builder, owner ? owner->userIndex : 0,
                                                    owner ? owner->name.c_str() : "", &land.buildings);
    });
  });
  world.On<Packet::LandBuildingChangeClient>([&](Session& session, auto& request) {
    bool isBuilt = lands.Build(session, request);
    // A refusal is an ordinary reply with `isBuilt` false, and nobody else hears of it.
    session.Send([=](PacketBuilder& builder) { return Packet::CreateLandBuildingChangeServer(builder, isBuilt); });
    if (isBuilt) lands.Tell(lands.Get(request.LandIndex()));
  });
}

// Answers requests that only the owner of the land may make on its floors. `tellsThem` says who gets the new layout:
// the others on the floor (false), the owner as well (true), or nobody (empty).
template <class Request, class Change, class Reply>
void AnswerOwner(Room& world, Lands& lands, Change change, Reply reply, std::optional<bool> tellsThem) {
  // `change`, `reply` and `tellsThem` are copied, because they are parameters that are gone when a
  // request arrives.
  world.On<Request>([=, &lands](Session& session, auto& request) {
    // The land is the one where the player stands, not one that the request names.
    auto& land = lands.At(session);
    // The cast relies on `HouseGroupType` having the same numbers as the grades of the land.
    auto group = RoomPlan::Group(GetLandDesign(land.id)->Grade());
    // The owner is checked first, so `change` never runs for others, and `FloorAt` isn't asked
    // about land without floors.
    bool isAllowed = lands.IsOwner(session, land) && change(lands.FloorAt(session), *session.Owner(), group, request);
    session.Send([=](PacketBuilder& builder) { return reply(builder, isAllowed); });
    // The layout follows the reply, and only after a change that succeeded.
    if (isAllowed && tellsThem) lands.TellFloor(session, *tellsThem);
  });
}

void AnswerAboutFloors(Room& world, Lands& lands) {
  world.On<Packet::BuildingInfoClient>([&](Session& session, auto&) {
    auto& land = lands.At(session);
    // Land without an owner has no `Floor` to show, so an empty one stands in for its single
    // floor.
    Floor empty;
    auto& floor = land.floors.empty() ? empty : lands.FloorAt(session);
    session.Send([&](PacketBuilder& builder) {
      auto alias = builder.CreateString(floor.alias);
      auto lists = floor.room.Write(builder);
      return Packet::CreateBuildingInfoServer(builder, lands.OwnerIndexOf(land), alias, floor.isOpen, lists.bought,
                                              lists.hidden, lists.furniture, !floor.isOpen);
    });
  });
  // The owner has arranged the furniture on their own screen, so only the others need the layout.
  AnswerOwner<Packet::BuildingInteriorSettingClient>(
      world, lands,
      [](Floor& floor, Account& owner, auto group, auto& request) { return floor.room.Furnish(owner, group, request); },
      Packet::CreateBuildingInteriorSettingServer, false);
  // Here the owner gets the layout too, as for houses: bought cells and removed furniture change
  // the whole room.
  AnswerOwner<Packet::BuildingCellBuyClient>(
      world, lands,
      [](Floor& floor, Account& owner, auto group, auto& request) {
        return floor.room.BuyCells(owner, group, request);
      },
      Packet::CreateBuildingCellBuyServer, true);
  AnswerOwner<Packet::BuildingCellSettingClient>(
      world, lands,
      [](Floor& floor, Account& owner, auto group, auto& request) {
        return floor.room.SetCells(owner, group, request);
      },
      Packet::CreateBuildingCellSettingServer, true);
  // This doesn't change the layout, so nobody on the floor gets one. The name and state of a floor
  // are part of the land's info, which the next handler sends to the city.
  AnswerOwner<Packet::BuildingFloorSettingClient>(
      world, lands,
      [](Floor& floor, Account&, auto, auto& request) {
        floor.alias = Tavi::ToText(request.Alias());
        floor.isOpen = request.Active();
        return true;
      },
      Packet::CreateBuildingFloorSettingServer, std::nullopt);
  world.OnAnswered<Packet::BuildingFloorSettingClient>([&](Session& session, auto&) { lands.Tell(lands.At(session)); });
  world.On<Packet::BuildingFurnitureBuyClient>([&](Session& session, auto& request) {
    // The reply has no field for a refusal, unlike those of `AnswerOwner`, so this throws instead.
    if (!lands.IsOwner(session, lands.At(session))) throw std::runtime_error("only the owner furnishes a floor");
    // The pieces go to the player, not onto the floor. They are placed later by an interior
    // request.
    auto bought = BuyFurniture(*session.Owner(), request.FurnitureList());
    if (bought.empty()) throw std::runtime_error("that can't be bought");
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateBuildingFurnitureBuyServer(builder, builder.CreateVectorOfStructs(bought));
    });
  });
}

}  // namespace

void GiveLand(LocalServer& server, int landId, Account& owner) {
  auto& lands = server.Get<Lands>();
  auto& land = lands.Get(landId);
  // The land changes hands before anybody is told, so all the packets below already describe the
  // new owner and the empty floors.
  lands.Give(land, owner);
  lands.Tell(land);
  for (auto& session : server.World().Sessions()) {
    // Visitors can be on any floor, so only the land's part of the index is compared.
    if (session->Where().type != Packet::ServerTypeEnum::BuildingServer || session->Where().index >> 16 != landId)
      continue;
    session->Send([&](PacketBuilder& builder) {
      return Packet::CreateBuildingOwnedChangeServerNotify(builder, owner.userIndex);
    });
    lands.SendLayout(*session);  // visitors stay, but the old owner has taken the furniture away
  }
}

void AddLands(LocalServer& server) {
  auto& lands = server.Get<Lands>();
  // The doors ask this each time, so opening or closing a floor counts from the next visitor on.
  server.Get<Doors>().SetCondition(Packet::ServerTypeEnum::BuildingServer,
                                   [&](Account& account, int index) { return lands.MayEnter(account, index); });
  AnswerAboutLand(server.World(), lands);
  AnswerAboutFloors(server.World(), lands);
}

}  // namespace Server
