// Crafting: each station makes one thing at a time, also while the player is away.
#include "server/features/crafts.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "net/schema/connection.h"
#include "net/schema/shop.h"
#include "rules/design/craft_design.h"
#include "server/clock.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/purse.h"
#include "server/room.h"

namespace Server {

using namespace Game::DesignManager::Craft;
using Tavi::PacketBuilder;

namespace {

struct Craft : Engine::Record {
  FIELDS(Engine::Record, station, recipe, count, seconds, exp, end)
  int station = 0, recipe = 0, count = 0, seconds = 0, exp = 0;
  std::int64_t end = 0;  // by the server's time
};

struct Crafts : Engine::Record {
  FIELDS(Engine::Record, running, unknown, experience)
  std::vector<Craft> running;
  std::vector<Craft> unknown;  // those that the tables don't have at the moment
  int experience = 0;

  auto Find(int station) { return std::ranges::find(running, station, &Craft::station); }
  Craft& At(int station) {
    auto found = Find(station);
    if (found == running.end()) throw std::runtime_error("nothing is made there");
    return *found;
  }
};

int SecondsLeft(const Craft& craft, std::int64_t now) {
  return int(std::max<std::int64_t>(craft.end - now + 999, 0) / 1000);
}

// A craft that the tables don't have can't be finished. It leaves its station to others until the tables have it again.
void SortByTables(Crafts& crafts) {
  auto all = std::exchange(crafts.running, {});
  std::ranges::copy(std::exchange(crafts.unknown, {}), std::back_inserter(all));
  for (auto& craft : all) {
    bool canGoOn = CanBeCollected(craft.recipe) && crafts.Find(craft.station) == crafts.running.end();
    (canGoOn ? crafts.running : crafts.unknown).push_back(craft);
  }
}

LocalServer::InfoFields Tell(Account& account, PacketBuilder& builder, std::int64_t now) {
  auto& crafts = account.Of<Crafts>();
  SortByTables(crafts);
  std::vector<Packet::CraftInfo> list;
  for (auto& craft : crafts.running) {
    // If the date was wrong and has been set back, the craft begins again.
    craft.end = std::min(craft.end, now + craft.seconds * std::int64_t(1000));
    list.emplace_back(craft.station, craft.recipe, craft.seconds, SecondsLeft(craft, now), craft.exp, craft.count);
  }
  auto craftList = builder.CreateVectorOfStructs(list);
  return [=, experience = crafts.experience](Packet::UserInfoServerBuilder& info) {
    info.add_CitizenExp(experience);
    info.add_CraftList(craftList);
  };
}

// A player can only have one of each vehicle.
bool MayHaveMore(Account& account, const RecipeDesign& recipe) {
  return recipe.productDesign()->Type.MainType != Purse::MainType::Vehicle ||
         !HasOrMakes(account, recipe.productItemId);
}

void Start(Account& account, std::int64_t now, const Packet::CraftStartClient& request) {
  auto& crafts = account.Of<Crafts>();
  auto station = GetStationDesign(request.StationId());
  auto recipe = GetRecipeDesign(request.RecipeId());
  auto citizen = Game::DesignManager::Citizen::GetLevelDesignByExp(crafts.experience);
  int count = request.Count();
  bool hasRoom =
      crafts.Find(station->Id) == crafts.running.end() && int(crafts.running.size()) < citizen->simulCraftCount;
  bool isAllowed = std::min(citizen->unlockCraftGrade, station->stationGrade) >= recipe->recipeGrade &&
                   GetCraftCondition(*recipe, citizen->level).possible && CanBeCollected(recipe->Id);
  if (!hasRoom || !isAllowed || count < 1 || count > recipe->productCount || !MayHaveMore(account, *recipe) ||
      !account.Of<Purse>().Pay(GetTotalPrice(*recipe, station.get(), count)))
    throw std::runtime_error("that can't be made now");
  int seconds = GetFinalProductionTime(*recipe, citizen->level, count);
  int exp = GetFinalRewardExp(*recipe, citizen->level, count);
  crafts.running.push_back({{}, station->Id, recipe->Id, count, seconds, exp, now + seconds * 1000LL});
}

// Accepts the price that the client has computed from the time left. It is high enough, since the client's clock is
// never ahead of the server's.
void Finish(Account& account, const Packet::CraftImmediatelyDoneClient& request) {
  auto& craft = account.Of<Crafts>().At(request.StationId());
  if (!account.Of<Purse>().Pay({{GetRecipeDesign(craft.recipe)->shortenPriceMainType, 0, request.Price()}}))
    throw std::runtime_error("too dear to finish now");
  craft.end = 0;  // stays finished, even if the date was wrong and is set back
}

// Gives the player the product. Returns the serials if it is clothes or furniture.
std::vector<std::int64_t> Collect(Account& account, std::int64_t now, int station) {
  auto& crafts = account.Of<Crafts>();
  auto craft = crafts.At(station);
  if (craft.end > now) throw std::runtime_error("that isn't ready yet");
  auto recipe = GetRecipeDesign(craft.recipe);
  auto& purse = account.Of<Purse>();
  auto type = recipe->productDesign()->Type.MainType;
  int count = recipe->productCount * craft.count;
  std::vector<std::int64_t> serials;
  if (type == Purse::MainType::Costume || type == Purse::MainType::Furniture || type == Purse::MainType::WallAndFloor) {
    for (int i = 0; i < count; ++i) {
      purse.Give(recipe->productItemId);
      serials.push_back(purse.SerialOf(recipe->productItemId));
    }
  } else {
    purse.Give(recipe->productItemId, count);
  }
  crafts.experience += craft.count * recipe->rewardExp;
  crafts.running.erase(crafts.Find(station));
  return serials;
}

}  // namespace

bool HasOrMakes(Account& account, int item) {
  return account.Of<Purse>().SerialOf(item) || std::ranges::any_of(account.Of<Crafts>().running, [=](auto& craft) {
           return GetRecipeDesign(craft.recipe)->productItemId == item;
         });
}

void AddCrafts(LocalServer& server) {
  auto& world = server.World();
  auto now = [&] { return server.Time().Milliseconds(); };
  server.OnUserInfo([=](Account& account, PacketBuilder& builder) { return Tell(account, builder, now()); });
  world.On<Packet::CraftStartClient>([=](Session& session, auto& request) {
    Start(*session.Owner(), now(), request);
    session.Send([](PacketBuilder& builder) { return Packet::CreateCraftStartServer(builder); });
  });
  world.On<Packet::CraftImmediatelyDoneClient>([](Session& session, auto& request) {
    Finish(*session.Owner(), request);
    session.Send([](PacketBuilder& builder) { return Packet::CreateCraftImmediatelyDoneServer(builder); });
  });
  world.On<Packet::CraftCancelClient>([](Session& session, auto& request) {
    auto& crafts = session.Owner()->Of<Crafts>();
    crafts.At(request.StationId());
    crafts.running.erase(crafts.Find(request.StationId()));
    session.Send([](PacketBuilder& builder) { return Packet::CreateCraftCancelServer(builder); });
  });
  world.On<Packet::CraftDoneClient>([=](Session& session, auto& request) {
    auto serials = Collect(*session.Owner(), now(), request.StationId());
    session.Send([&](PacketBuilder& builder) { return Packet::CreateCraftDoneServerDirect(builder, &serials); });
  });
}

}  // namespace Server
