/*
 * Shows a number that runs up to its new value in OnUpdate, and then fades out the text with the
 * gain. Losing the screen's focus ends both at once.
 */
#include "ui/widgets/ui_number.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"

namespace Tavi {

void UINumber::OnCreate() {
  Show(currentNumber);
  SetDeltaAlpha(0);
}

void UINumber::Show(std::int64_t number) {
  if (textCurrent) textCurrent->SetText(std::to_string(maxLimit > 0 ? std::min(number, maxLimit) : number));
}

void UINumber::SetDeltaAlpha(float alpha) {
  deltaAlpha = alpha;
  if (textDelta) textDelta->SetAlpha(alpha);
}

void UINumber::SetImmediately(std::int64_t number) {
  currentNumber = aniDest = number;
  velocity = 0;
  Show(number);
}

void UINumber::Set(std::int64_t number) {
  // If a count is still running, the new one starts from the number on screen, without a jump.
  std::int64_t start = velocity > 0 ? std::int64_t(std::floor(aniSrc)) : currentNumber;
  currentNumber = aniDest = number;
  if (number - start < 1) {
    velocity = 0;
    Show(number);
    if (textDelta) textDelta->SetText("");
    return;
  }
  double gain = double(number - start);
  Show(start);
  if (textDelta) textDelta->SetText("+" + std::to_string(number - start));
  aniSrc = double(start);
  // A gain of 5 at 10 per second takes half a second. A gain of 100 would take 10 seconds, so a
  // limit of 2 raises the velocity to 50.
  velocity = gain / std::min(gain / double(aniVelocity), double(aniMaxSec));
  SetDeltaAlpha(1);
}

void UINumber::OnUpdate() {
  float seconds = Engine::Clock::Current().DeltaTime();
  if (velocity > 0) {
    aniSrc += velocity * seconds;
    if (aniSrc < double(aniDest)) return Show(std::int64_t(std::floor(aniSrc)));
    velocity = 0;
    Show(aniDest);
  } else if (deltaAlpha > 0) {
    // Fades from 1 to 0 in two seconds.
    SetDeltaAlpha(std::max(0.f, deltaAlpha - 0.5f * seconds));
  }
}

void UINumber::OnUIBlur() {
  velocity = 0;
  Show(aniDest);
  SetDeltaAlpha(0);
}

}  // namespace Tavi
