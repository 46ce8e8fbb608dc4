// Measures the shop tower. A frame in its hall may take as long as one in the city, and a kiosk with ten times the
// goods may take three times as long to open.
#include "bench/floor.h"
#include "engine/render/frame.h"
#include "engine/world/scene_view.h"
#include "game/shop/tower/ui_zund_tower_kiosk.h"
#include "game/world/world_manager.h"
#include "support/damaged_content.h"
#include "support/game.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace {

using Tavi::UIUserType;

// Compares a frame in the tower's hall with one in the city, and the opening of a large kiosk with
// that of a small one. EnterTower goes through the city first and throws if the tower's main
// screen doesn't appear, so nothing is measured in the wrong place. The kiosk benchmark replaces
// the table of goods before the game starts, then times both kiosks in turn within each iteration.
void EnterTower(PlayedGame& game) {
  game.EnterCity();
  Game::WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::ZundTowerServer, -1);
  if (!game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); })) throw std::runtime_error("no tower");
  game.Pass(1);
}

// Also lists what is to be drawn.
void PassFrame(PlayedGame& game) {
  Engine::Frame frame;
  game.Frame();
  Engine::FillFrame(frame);
}

void FrameInTheHall(benchmark::State& state) {
  PlayedGame city, hall;
  city.app.MakeCurrent();
  city.EnterCity();
  city.Pass(1);
  hall.app.MakeCurrent();
  EnterTower(hall);
  AgainstFloor(
      state, [&] { PassFrame(hall); }, [&] { PassFrame(city); });
}
BENCHMARK(FrameInTheHall)->UseManualTime()->Unit(benchmark::kMicrosecond);

constexpr int SmallArea = 1, LargeArea = 2;

std::string Goods() {
  std::string rows = "area_id,costume_id,cost_item_type,cost_item_id,cost_price\n";
  // Rows of an area differ only in their price: 100 to 159 in the small one, 100 to 699 in the
  // large one.
  for (auto [area, count] : {std::pair(SmallArea, 60), {LargeArea, 600}})
    for (int i = 0; i < count; ++i) rows += std::to_string(area) + ",300001,1,0," + std::to_string(100 + i) + "\n";
  return rows;
}

void OpeningAKiosk(benchmark::State& state) {
  DamagedContent content("DesignData/costume_kiosk_data.csv", Goods());
  PlayedGame game(content.device);
  EnterTower(game);
  auto open = [&](int area) {
    Tavi::UIManager::Instance().Push(UIUserType::ZundTowerKiosk, true).Get<Game::UIZundTowerKiosk>()->Set(area);
    game.Frames(2);
  };
  auto close = [&] {
    Tavi::UIManager::Instance().Back();
    game.Frames(2);
  };
  // Opens a kiosk once before the loop, so that work done only at the first opening isn't
  // measured.
  open(LargeArea);
  close();
  std::vector<double> large, small;
  for (auto _ : state) {
    small.push_back(Seconds([&] { open(SmallArea); }));
    close();
    large.push_back(Seconds([&] { open(LargeArea); }));
    close();
    // Only the large kiosk counts as the reported time. The ratio uses medians, so a few slow
    // openings hardly shift it.
    state.SetIterationTime(large.back());
  }
  state.counters["times_the_floor"] = Median(large) / Median(small);
}
BENCHMARK(OpeningAKiosk)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
