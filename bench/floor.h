// What a bench measures is set against a floor: the least that the same work could cost, measured in the same run.
#pragma once
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

template <class Work>
double Seconds(Work work) {
  auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

inline double Median(std::vector<double>& values) {
  auto middle = values.begin() + std::ptrdiff_t(values.size() / 2);
  std::nth_element(values.begin(), middle, values.end());
  return *middle;
}

// The two take turns, so that a busy machine slows both.
template <class Work, class Floor>
void AgainstFloor(benchmark::State& state, Work work, Floor floor) {
  std::vector<double> times, floors;
  for (auto _ : state) {
    floors.push_back(Seconds(floor));
    times.push_back(Seconds(work));
    state.SetIterationTime(times.back());
  }
  state.counters["times_the_floor"] = Median(times) / Median(floors);
}
