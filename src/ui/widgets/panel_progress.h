#pragma once
#include <cstdint>
#include <string>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

namespace Engine {
class RectTransform;
}

namespace Tavi {

// A progress bar. `rectMask` is as wide as the progress, and shows that much of the fill.
class PanelProgress : public Engine::Component {
 public:
  FIELDS(Engine::Component, rectMask)
  void SetRate(float rate);
  float Rate() const { return shown; }
  void OnMadeForField() override;

 private:
  Engine::Ref<Engine::RectTransform> rectMask;
  float shown = 0;
};

class PanelProgressBattery : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelProgress)
  void OnUpdate() override;

 private:
  Engine::Ref<PanelProgress> panelProgress;
};

// A progress bar with numbers, and with a second bar that pulses to show what is about to be gained.
class PanelProgressDeprecated : public Engine::Component {
 public:
  FIELDS(Engine::Component, text, panelTextSplit, textMax, textValue, imageProgressMask, imageProgressSliced,
         imageProgressDeltaMask, imageProgressDelta, progressMultiply)

  void SetValue(std::int64_t max, std::int64_t value, std::int64_t delta = 0, bool isMax = false, bool clamp = false);
  void SetRate(float rate, float delta = 0, bool isMax = false);
  void SetText(const std::string& value);

 private:
  void Pulse();

  Engine::Ref<Engine::Text> text, textMax, textValue;
  Engine::Ref<Engine::SceneObject> panelTextSplit;
  Engine::Ref<Engine::Image> imageProgressMask, imageProgressSliced, imageProgressDeltaMask, imageProgressDelta;
  float progressMultiply = 1;
  Engine::SerialSubscription pulsing;
};

}  // namespace Tavi
