#pragma once
#include <optional>
#include <vector>

#include "core/lighting_config.h"
#include "core/singletons.h"

namespace Tavi {

// Applies one lighting at a time, and lets the time of day pass: a day takes one real hour. It follows the device's
// clock, so all players see the same time of day, unless their time zones differ by a fraction of an hour.
class LightingManager : public SceneSingleton<LightingManager> {
 public:
  FIELDS(SceneSingleton<LightingManager>, defaultConfig, CycleTimeSec, CycleTimeMultiply)

  void Navigate(LightingConfig* config);
  void Push(LightingConfig* config);
  void Back();
  // The time of day from 0 to 1. 0 is noon.
  float GetDay() const;
  LightingConfig* Current() const { return current; }

  int CycleTimeSec = 86400;
  int CycleTimeMultiply = 24;  // game days per real day
  std::optional<float> DayFixed;

  void OnStart() override;
  void OnUpdate() override;

 private:
  void Use(LightingConfig* config);

  Engine::Ref<LightingConfig> defaultConfig, current;
  std::vector<Engine::Ref<LightingConfig>> stack;
};

}  // namespace Tavi
