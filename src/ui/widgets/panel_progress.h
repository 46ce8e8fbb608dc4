#pragma once
#include <cstdint>
#include <string>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

namespace Engine {
class RectTransform;
}

namespace Tavi {

// A bar whose fill shows through a mask.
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

// A bar with its numbers, and a second one that pulses for what is about to come.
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
