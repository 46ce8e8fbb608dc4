// Benchmarks compare a time with a floor: the least that the same work could take, measured in the same run.
#pragma once
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <vector>

template <class Work>
double Seconds(Work work) {
  auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The processor time of this thread, whatever else the machine does.
template <class Work>
double CpuSeconds(Work work) {
  auto now = [] {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
  };
  double start = now();
  work();
  return now() - start;
}

inline double Median(std::vector<double>& values) {
  auto middle = values.begin() + std::ptrdiff_t(values.size() / 2);
  std::nth_element(values.begin(), middle, values.end());
  return *middle;
}

// Work and floor take turns, so that a busy machine slows down both.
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
