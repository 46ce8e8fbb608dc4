// Measures the largest floor of a building with 200 pieces of furniture. A frame may take as long as in the city, and
// about 1.5 times that while a piece is dragged. While cells are painted on the map, a frame may take twice as long as
// otherwise.
#include <benchmark/benchmark.h>

#include "bench/floor.h"
#include "bench/picture.h"
#include "engine/render/frame.h"
#include "engine/world/scene_view.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/rooms/world_object_building.h"
#include "game/housing/screens/ui_house_expansion.h"
#include "game/world/world_manager.h"
#include "net/packet.h"
#include "net/schema/housing.h"
#include "server/accounts.h"
#include "server/features/homes.h"
#include "support/home.h"

using namespace Game;

namespace {

// Compares frames on a furnished floor with frames in the city, while the floor rests, while a
// piece is dragged and while cells are painted. A Room first enters the city like its base, then
// gets the land on the server, changes into the building and waits for its screen before it
// furnishes. The furniture comes from a packet built here and handed straight to the world, not
// sent by the server. Several games live in one process, so the code makes one current before it
// uses the shared managers.
constexpr int Land = 19, Pieces = 200, Edge = 12;  // cells from the middle

struct City : PlayedGame {
  City() { EnterCity(); }
  void Play() {
    Frame();
    Engine::FillFrame(frame);
  }
  Engine::Frame frame;
};

struct Room : City {
  Room() {
    int user = ModelManager::Instance().GetUserModel().UserIdx;
    server.Do([&] { Server::GiveLand(server, Land, *server.Users().Find(user)); });
    Pass(1);
    WorldManager::Instance().ChangeWorldBuilding(*ModelManager::Instance().Lands.Get(Land), 1);
    WaitUntil([this] { return Sees("UIBuildingMain"); });
    Furnish();
    Pass(1);
  }

  // Furnishes the floor as if the owner had bought all cells.
  void Furnish() {
    auto bytes = Tavi::BuildPacket([](Tavi::PacketBuilder& builder) {
      std::vector<Packet::CellInfo> cells;
      // Gives 25 by 25 cells, 625 in all, from -12 to 12 on both axes.
      for (int x = -Edge; x <= Edge; ++x)
        for (int y = -Edge; y <= Edge; ++y) cells.emplace_back(std::int8_t(x), std::int8_t(y));
      std::vector<Packet::FurniturePosInfo> furniture;
      auto& goods = DesignManager::GetFurnitureShopDesigns();
      // Walks through the shop's goods again and again until enough pieces are placed. It ends
      // only if at least one design isn't meant for walls.
      for (int i = 0; int(furniture.size()) < Pieces; ++i) {
        auto design = goods[std::size_t(i) % goods.size()]->furnitureDesign();
        if (design->InstallType == TypeDesign::FurnitureInstallType::Wall) continue;
        int place = int(furniture.size());
        // Lays the pieces out in 10 rows of 20. Piece 47 gets x = 7 * 2 - 19 = -5 and z = 2 * 4 -
        // 18 = -10. The place counts only pieces that were kept, so skipped designs leave no gaps,
        // while i keeps the ids distinct.
        furniture.emplace_back(design->Id, 1'000'000 + i, std::int8_t(place % 20 * 2 - 19), std::int8_t(0),
                               std::int8_t(place / 20 * 4 - 18), std::int8_t(0));
      }
      return Packet::CreateBuildingChangeWarpRequestServerNotifyDirect(builder, &cells, nullptr, &furniture);
    });
    Tavi::Payload packet(std::make_shared<const std::vector<std::uint8_t>>(std::move(bytes)), 0);
    World().BuildingChangeWarpRequestServerNotify(*Tavi::Body<Packet::BuildingChangeWarpRequestServerNotify>(packet));
  }
  // Throws std::bad_cast if the current world isn't a building.
  static WorldObjectBuilding& World() {
    return dynamic_cast<WorldObjectBuilding&>(*WorldManager::Instance().CurrentWorld());
  }
};

void Resting(benchmark::State& state) {
  City city;
  Room room;
  // The clock counts only the processor time of the calling thread, so waiting and the work of
  // other threads are left out.
  AgainstFloor(
      state, [&] { room.Play(); }, [&] { city.Play(); }, CLOCK_THREAD_CPUTIME_ID);
  room.app.MakeCurrent();
  state.counters["pieces"] = double(Room::World().furnitureObjectStorage.GetFurnitureObjects().size());
}
BENCHMARK(Resting)->UseManualTime()->Unit(benchmark::kMillisecond);

void Picture(benchmark::State& state) {
  Room room;
  CountPicture(state, room);
}
BENCHMARK(Picture)->Iterations(1)->Unit(benchmark::kMillisecond);

void Furnishing(benchmark::State& state) {
  City city;
  Room room;
  room.app.MakeCurrent();
  auto& editor = FurnitureEditingManager::Instance();
  editor.BeginEditing();
  editor.Select(*Room::World().furnitureObjectStorage.GetFurnitureObjects().front());
  int step = 0;
  auto drag = [&] {
    room.app.MakeCurrent();
    // Moves the piece at every call: x runs from -19 to 19, then jumps to -20 and starts over.
    editor.DragObject().SetLocation({++step % 40 - 20, 0, 0}, Engine::Vector3::Up());
    room.Play();
  };
  AgainstFloor(
      state, drag, [&] { city.Play(); }, CLOCK_THREAD_CPUTIME_ID);
}
BENCHMARK(Furnishing)->UseManualTime()->Unit(benchmark::kMillisecond);

void Painting(benchmark::State& state) {
  Room resting, painted;
  for (auto* room : {&resting, &painted}) {
    room->app.MakeCurrent();
    UIHouseExpansion::Show(Room::World());
    room->Pass(1);
  }
  // Belongs to painted, which the loop made current last. With the order in the loop swapped, the
  // painting would change the model of the resting room.
  auto& model = *Room::World().houseModel();
  std::vector<const CellModel*> cells;
  for (auto& cell : model.GetCells())
    if (cell->isOwn()) cells.push_back(cell.get());
  std::size_t next = 0;
  auto paint = [&] {
    painted.app.MakeCurrent();
    // Two calls share a cell: the first adds it and the second removes it. With next at 0 and 1
    // that is cell 0, with 2 and 3 cell 1, so the painting doesn't pile up.
    auto& cell = *cells[next++ / 2 % cells.size()];
    next % 2 ? model.cellsToHide.Add(cell) : model.cellsToHide.Remove(cell);
    painted.Play();
  };
  AgainstFloor(
      state, paint, [&] { resting.Play(); }, CLOCK_THREAD_CPUTIME_ID);
}
BENCHMARK(Painting)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
