/*
 * Compares one random number with probabilities, for a single yes or no or for a choice among
 * several.
 */
#include "core/probability.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/random.h"

namespace Tavi {

static bool IsAbout(float a, float b) {
  constexpr float smallest = std::numeric_limits<float>::denorm_min();
  return std::fabs(a - b) < std::max(1e-6f * std::max(std::fabs(a), std::fabs(b)), 8 * smallest);
}

bool ProbabilityFloat::Generate() const { return IsTrue(Value, Detail::DrawProbability()); }

bool ProbabilityFloat::IsTrue(float probability, float random) {
  if (probability < 0 || IsAbout(probability, 0)) return false;
  // A random number of exactly 1 would fail the last comparison, so certainty is decided before
  // it.
  return IsAbout(probability, 1) || probability > 1 || random < probability;
}

float Detail::DrawProbability() { return Engine::Random::Current().Value(); }

// With 0.2, 0.5 and 0.3 and the random number 0.6, the first is passed over, 0.4 remains, and
// index 1 wins as 0.4 < 0.5.
std::size_t Detail::PickProbability(std::span<const float> probabilities, float random) {
  for (std::size_t i = 0; i < probabilities.size(); ++i) {
    if (ProbabilityFloat::IsTrue(probabilities[i], random)) return i;
    random -= probabilities[i];
  }
  // Reached when rounding or a sum below 1 leaves a rest. An empty list, or one without a possible
  // entry, gives 0.
  auto possible = std::ranges::find_if(probabilities, [](float value) { return value > 0 && !IsAbout(value, 0); });
  return possible == probabilities.end() ? 0 : std::size_t(possible - probabilities.begin());
}

}  // namespace Tavi
