#pragma once
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "core/lighting_manager.h"
#include "engine/render/draw_counts.h"
#include "engine/render/frame.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "engine/world/scene_view.h"
#include "support/game.h"

// Measures the processor time for drawing a small frame at this time of day, without a graphics card. It tells what
// shaders and vertices cost a weak phone. Returns the least of many tries, since others use the machine, too.
inline double MillisecondsOfDrawing(PlayedGame& game, Engine::Renderer& renderer, float day) {
  for (auto* lighting : Engine::Scenes::Current().FindAll<Tavi::LightingManager>()) lighting->DayFixed = day;
  Engine::Screen::Current().SetDisplaySize(640, 360);
  game.Pass(0.5);
  Engine::Frame frame;
  Engine::FillFrame(frame);
  double least = 1e9;
  for (int i = 0; i < 40; ++i) {
    auto start = std::clock();
    renderer.Draw(frame, 640, 360);
    renderer.ReadBack();  // waits until it is drawn
    least = std::min(least, 1e3 * double(std::clock() - start) / CLOCKS_PER_SEC);
  }
  return least;
}

// Counts what is drawn in the frame that the player sees now. The aims for a phone: at most 300 draw calls, 100 changes
// of texture and half a million triangles, even with 200 people.
inline void CountPicture(benchmark::State& state, PlayedGame& game) {
  int width = Engine::Screen::Current().Width(), height = Engine::Screen::Current().Height();
  Engine::Window window({.width = width, .height = height, .offscreen = true});
  Engine::Renderer renderer(window);
  Engine::Frame frame;
  for (int i = 0; i < 20; ++i) Engine::FillFrame(frame);  // names that others hide fade out
  for (auto _ : state) renderer.Draw(frame, width, height);
  auto& counts = renderer.Counts();
  state.counters["calls"] = counts.calls;
  state.counters["textures"] = counts.textures;
  state.counters["triangles"] = double(counts.triangles);
  if (auto* file = std::getenv("PICTURE")) renderer.SavePicture(file);
  state.counters["small_ms"] = MillisecondsOfDrawing(game, renderer, 0);
  state.counters["small_at_night_ms"] = MillisecondsOfDrawing(game, renderer, 0.5f);
}
