/*
 * Reads the sky's colour and darkness at the current `_Day` on each call, and keeps a list of the
 * present skies.
 */
#include "engine/world/sky.h"

#include "engine/class_wide.h"
#include "engine/render/material.h"

namespace Engine {

namespace {

struct Skies {
  std::vector<Sky*> present;
};

float Day() { return ShaderGlobals::Current().GetFloat(IdOf("_Day")); }

}  // namespace

Color Sky::ColorNow() const { return color.Evaluate(Day()); }
float Sky::NightNow() const { return Clamp01(night.Evaluate(Day())); }

// The sky that has been present longest, or null if there is none. When it leaves, the next one
// takes over.
Sky* Sky::Main() {
  auto& skies = ClassWide<Skies>().present;
  return skies.empty() ? nullptr : skies.front();
}

void Sky::OnPresence(bool present) {
  auto& skies = ClassWide<Skies>().present;
  if (present)
    skies.push_back(this);
  else
    std::erase(skies, this);
}

}  // namespace Engine
