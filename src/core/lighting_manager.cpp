/*
 * Tracks the current lighting and a stack of those it covers, and turns the clock into the time of
 * day. Each `Push` needs its `Back`, while `Navigate` empties the stack.
 */
#include "core/lighting_manager.h"

#include <cmath>

#include "engine/local_time.h"
#include "engine/scene_object.h"

namespace Tavi {

void LightingManager::OnStart() {
  if (!defaultConfig) {
    auto& fallback = Object().GetOrAdd<LightingConfigSimple>();
    if (!fallback.Light()) fallback.SetLight(Engine::Light::Main());
    // Comes after the light is set, since it copies that light's values.
    fallback.SetDefault();
    defaultConfig = fallback;
  }
  Navigate(defaultConfig);
}

void LightingManager::OnUpdate() {
  if (current && current->IsUpdatable()) current->TurnOn(GetDay());
}

void LightingManager::Use(LightingConfig* config) {
  current = config;
  if (config) config->TurnOn(GetDay());
}

void LightingManager::Navigate(LightingConfig* config) {
  for (auto& stacked : stack)
    if (stacked) stacked->TurnOff();
  stack.clear();
  Use(config);
}

void LightingManager::Push(LightingConfig* config) {
  if (current) current->TurnOff();
  // Also stacks an empty current lighting, so that `Back` still finds its counterpart.
  stack.push_back(current);
  Use(config);
}

void LightingManager::Back() {
  if (stack.empty()) return;
  auto before = stack.back();
  stack.pop_back();
  if (current) current->TurnOff();
  Use(before);
}

float LightingManager::GetDay() const {
  if (DayFixed) return *DayFixed;
  constexpr int day = 86'400'000;
  int sinceNoon = Engine::LocalTime::Now().MillisecondsSinceMidnight() - day / 2;
  if (sinceNoon < 0) sinceNoon += day;
  // At 13:30, 5,400,000 ms give 0.0625 of a day. Times 24 that is 1.5, so the result is 0.5, the
  // game's midnight.
  float cycles = float(sinceNoon) / float(day) * float(CycleTimeMultiply);
  return cycles - std::floor(cycles);
}

}  // namespace Tavi
