// Measures how much longer it takes to parse a table of 10,000 rows than to read its bytes once.
#include <benchmark/benchmark.h>

#include <chrono>
#include <numeric>

#include "core/csv_parser.h"

// Builds the same table on each call, so runs can be compared. Row 1 is
// 100007,item_name_100007,1,13,0.1,1,icon/100007.
static std::string MakeTable() {
  std::string table = "id,name_key,category,price,weight,is_open,icon\n";
  for (int i = 0; i < 10000; ++i) {
    auto id = std::to_string(100000 + i * 7);
    table += id + ",item_name_" + id + "," + std::to_string(i % 17) + "," + std::to_string(i * 13 % 5000) + ",0." +
             std::to_string(i % 100) + "," + (i % 3 ? "1" : "0") + ",";
    // Every twentieth icon is quoted and holds a comma and doubled quotes, so that the parser's
    // path for escapes is measured too. Row 0 ends with "icon, ""100000""".
    table += i % 20 ? "icon/" + id : "\"icon, \"\"" + id + "\"\"\"";
    table += "\n";
  }
  return table;
}

static void ReadOnce(const std::string& table) {
  benchmark::DoNotOptimize(std::accumulate(table.begin(), table.end(), 0u));
}

static void ParseTable(const std::string& table) {
  Tavi::CsvParser csv;
  csv.Parse(table, '\n');
  benchmark::DoNotOptimize(csv.RowCount());
}

// Takes the fastest of 50 runs, the one least disturbed by the rest of the machine.
static double BestSeconds(void (*work)(const std::string&), const std::string& table) {
  using Clock = std::chrono::steady_clock;
  auto best = Clock::duration::max();
  for (int i = 0; i < 50; ++i) {
    auto start = Clock::now();
    work(table);
    best = std::min(best, Clock::now() - start);
  }
  return std::chrono::duration<double>(best).count();
}

static void Csv(benchmark::State& state) {
  auto table = MakeTable();
  for (auto _ : state) ParseTable(table);
  state.SetBytesProcessed(std::int64_t(state.iterations() * table.size()));
  // Measured apart from the loop above. A value of 20 means that parsing takes as long as adding
  // up all bytes 20 times.
  state.counters["times_reading_once"] = BestSeconds(ParseTable, table) / BestSeconds(ReadOnce, table);
}
BENCHMARK(Csv)->Unit(benchmark::kMicrosecond);
