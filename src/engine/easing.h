#pragma once

namespace Engine {

// Each out easing has the negative value of its in easing, and is the same curve backwards.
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

// `t` goes from 0 to 1. So does the result, except that back and elastic easings overshoot. Throws if `type` is no
// easing.
float Ease(EasingType type, float t);

}  // namespace Engine
