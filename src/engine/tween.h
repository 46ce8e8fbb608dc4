#pragma once
#include "engine/easing.h"
#include "engine/observable.h"

namespace Engine {

// Delivers eased progress from 0 to 1, one value in each frame, and the exact end as the last one. The first `elapsed`
// seconds count as played already, so a tween that began long ago ends at once.
Observable<float> Tween(float duration, EasingType easing = EasingType::Linear, float elapsed = 0);

}  // namespace Engine
