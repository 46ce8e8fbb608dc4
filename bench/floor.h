// Benchmarks compare a time with a floor: the least that the same work could take, measured in the same run.
#pragma once
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <vector>

// Measures real time, or with CLOCK_THREAD_CPUTIME_ID the processor time of this thread, whatever else the machine
// does.
template <class Work>
double Seconds(Work work, clockid_t clock = CLOCK_MONOTONIC) {
  auto now = [clock] {
    timespec time;
    clock_gettime(clock, &time);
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
void AgainstFloor(benchmark::State& state, Work work, Floor floor, clockid_t clock = CLOCK_MONOTONIC) {
  std::vector<double> times, floors;
  for (auto _ : state) {
    floors.push_back(Seconds(floor, clock));
    times.push_back(Seconds(work, clock));
    state.SetIterationTime(times.back());
  }
  state.counters["times_the_floor"] = Median(times) / Median(floors);
}
