#pragma once

namespace Engine {

// An out easing is the in easing seen from its end, and has its negative value.
enum class EasingType {
  InSine = -10,
  InQuint,
  InQuart,
  InQuad,
  InExpo,
  InElastic,
  InCubic,
  InCirc,
  InBounce,
  InBack,
  OutBack = 1,
  OutBounce,
  OutCirc,
  OutCubic,
  OutElastic,
  OutExpo,
  OutQuad,
  OutQuart,
  OutQuint,
  OutSine,
  InOutBack,
  InOutBounce,
  InOutCirc,
  InOutCubic,
  InOutElastic,
  InOutExpo,
  InOutQuad,
  InOutQuart,
  InOutQuint,
  InOutSine,
  Linear
};

// For t from 0 to 1; back and elastic go beyond. Throws for a value that names no easing.
float Ease(EasingType type, float t);

}  // namespace Engine
