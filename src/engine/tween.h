#pragma once
#include "engine/easing.h"
#include "engine/observable.h"

namespace Engine {

// Eased progress from 0 to 1 over a time, one value each frame, the exact end last. `elapsed` seconds count as played
// already: a tween that began long ago is at its end at once.
Observable<float> Tween(float duration, EasingType easing = EasingType::Linear, float elapsed = 0);

}  // namespace Engine
