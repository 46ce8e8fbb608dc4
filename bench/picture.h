#pragma once
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "engine/render/draw_counts.h"
#include "engine/render/frame.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/screen.h"
#include "engine/world/scene_view.h"

// What the graphics chip gets for the picture that the player sees now. The aims for a phone: at most 300 calls, 100
// changes of texture and half a million triangles, also with 200 people.
inline void CountPicture(benchmark::State& state) {
  int width = Engine::Screen::Current().Width(), height = Engine::Screen::Current().Height();
  Engine::Window window({.width = width, .height = height, .offscreen = true});
  Engine::Renderer renderer(window);
  Engine::Frame frame;
  for (int i = 0; i < 20; ++i) Engine::FillFrame(frame);  // names that give way to others fade
  for (auto _ : state) renderer.Draw(frame, width, height);
  auto& counts = renderer.Counts();
  state.counters["calls"] = counts.calls;
  state.counters["textures"] = counts.textures;
  state.counters["triangles"] = double(counts.triangles);
  if (auto* file = std::getenv("PICTURE")) renderer.SavePicture(file);
}
