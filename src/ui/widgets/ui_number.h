#pragma once
#include <cstdint>

#include "core/ui_events.h"
#include "engine/canvas/text.h"

namespace Tavi {

// Counts up to a new number and shows the gain.
class UINumber : public Engine::Component, public IUIBlurHandler {
 public:
  FIELDS(Engine::Component, maxLimit, aniMaxSec, aniVelocity, textCurrent, textDelta)

  void Set(std::int64_t number);
  void SetImmediately(std::int64_t number);

  void OnCreate() override;
  void OnUpdate() override;
  void OnUIBlur() override;

 private:
  void Show(std::int64_t number);
  void SetDeltaAlpha(float alpha);

  std::int64_t maxLimit = 0;  // 0 for no limit
  float aniMaxSec = 2, aniVelocity = 10;
  Engine::Ref<Engine::Text> textCurrent, textDelta;
  std::int64_t currentNumber = 0, aniDest = 0;
  // These are double, since adding small steps to a float has no effect above four million.
  double aniSrc = 0, velocity = 0;
  float deltaAlpha = 0;
};

}  // namespace Tavi
