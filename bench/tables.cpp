// Measures loading all design tables with ten thousand items, compared with reading the same bytes once.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <ctime>
#include <fstream>
#include <numeric>

#include "engine/files.h"
#include "game/data/design/design_manager.h"
#include "support/content.h"

namespace {

// Loads the design tables from an enlarged copy of the content and reports the memory they take
// and the processor time, as a multiple of reading the files. LargeContent writes the copy before
// the app opens it and deletes it at the end, so it must outlive the app. The time per load is the
// mean over all iterations.
constexpr int Items = 10000;

// Counts the processor time of the whole process, so waiting for the disk doesn't count.
double CpuSeconds() { return double(std::clock()) / CLOCKS_PER_SEC; }

// The game's own content, with many more items.
class LargeContent {
 public:
  LargeContent() {
    // Clears what an interrupted run may have left. The rows below are appended, so they need a
    // fresh copy.
    std::filesystem::remove_all(folder);
    std::filesystem::copy("content/remote", folder, std::filesystem::copy_options::recursive);
    std::ofstream items(folder / "DesignData/item_data.csv", std::ios::app),
        texts(folder / "DesignData/item_string.csv", std::ios::app);
    for (int i = 0; i < Items; ++i) {
      int id = 9000000 + i;
      items << id << ",item_name_" << id << ",item_desc_" << id
            << ",8,43,1,1,0,0,1,1,1,UI/ItemIcon/gold,UI/ItemIcon/gold,UI/ItemIcon/gold,\n";
      texts << "item_name_" << id << ",Thing " << i << ",물건 " << i << "\nitem_desc_" << id
            << ",One of many,많은 것 중 하나\n";
    }
  }
  ~LargeContent() { std::filesystem::remove_all(folder); }

  double SecondsToReadOnce() const {
    double start = CpuSeconds();
    for (auto& file : std::filesystem::directory_iterator(folder / "DesignData")) {
      auto text = Engine::ReadFile(file.path()).value();
      benchmark::DoNotOptimize(std::accumulate(text.begin(), text.end(), 0u));
    }
    return CpuSeconds() - start;
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "tavi_large_content";
};

void Tables(benchmark::State& state) {
  LargeContent content;
  ContentApp app("en", content.folder);
  // Bytes in use on the heap, taken after the app exists, so that its own memory isn't counted.
  auto before = ::mallinfo2().uordblks;
  double start = CpuSeconds();
  for (auto _ : state) app.Await(Game::DesignManager::Init());
  double each = (CpuSeconds() - start) / double(state.iterations());
  state.counters["MB"] = double(::mallinfo2().uordblks - before) / 1e6;
  state.counters["times_reading_once"] = each / content.SecondsToReadOnce();
}
BENCHMARK(Tables)->Unit(benchmark::kMillisecond);

}  // namespace
