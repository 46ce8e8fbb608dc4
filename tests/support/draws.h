#pragma once
#include "engine/random.h"

// Chooses a random seed with which the next draw succeeds, even if its chance is only 2 %.
inline void LetTheDrawSucceed() {
  std::uint64_t seed = 1;
  while (Engine::Random(seed).Value() > 0.02f) ++seed;
  Engine::Random::Current().SetSeed(seed);
}
