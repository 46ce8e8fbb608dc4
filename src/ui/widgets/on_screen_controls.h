#pragma once
#include <optional>
#include <string>

#include "engine/canvas/pointer_event.h"
#include "engine/component.h"

namespace Engine {
class RectTransform;
}

namespace Tavi {

// The virtual game pad that on-screen controls write to: "OnScreenDevice/" with buttonWest, buttonNorth, buttonSouth,
// buttonEast, leftShoulder, rightShoulder, leftStick, rightStick and zoomStick.
void RegisterOnScreenDevice();

// A control on the screen, which sets a control of that game pad.
class OnScreenControl : public Engine::Component {
 public:
  FIELDS(Engine::Component, controlPath)
  void OnCreate() override { RegisterOnScreenDevice(); }

 protected:
  void SendValueToControl(Engine::Vector2 value);
  // Sends the value, and a frame later zero, unless another value has followed.
  void SendForOneFrame(Engine::Vector2 value);
  static int TouchesInProgress();

 private:
  std::string controlPath;
  Engine::SerialSubscription disposable;
};

class OnScreenButton : public OnScreenControl, public Engine::PointerDownHandler, public Engine::PointerUpHandler {
 public:
  FIELDS(OnScreenControl)
  void OnPointerDown(Engine::PointerEvent&) override { SendValueToControl({1, 0}); }
  void OnPointerUp(Engine::PointerEvent&) override { SendValueToControl({}); }
};

// Follows the finger that holds it, within its range. Other fingers have no effect on it.
class OnScreenStick : public OnScreenControl,
                      public Engine::PointerDownHandler,
                      public Engine::PointerUpHandler,
                      public Engine::PotentialDragHandler,
                      public Engine::DragHandler {
 public:
  FIELDS(OnScreenControl, movementRange)

  bool IsHeld() const { return finger.has_value(); }
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPotentialDrag(Engine::PointerEvent& event) override { event.useDragThreshold = false; }
  void OnDrag(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;

 private:
  Engine::Vector2 PointIn(Engine::Vector2 screenPoint) const;

  float movementRange = 70;
  std::optional<int> finger;
  Engine::Vector2 pressed, origin;
};

// Puts the stick where the finger comes down.
class OnScreenStickFloating : public Engine::Component,
                              public Engine::PointerDownHandler,
                              public Engine::PointerUpHandler,
                              public Engine::PotentialDragHandler,
                              public Engine::DragHandler {
 public:
  FIELDS(Engine::Component, background, onScreenStick)

  void OnStart() override;
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPotentialDrag(Engine::PointerEvent& event) override { event.useDragThreshold = false; }
  void OnDrag(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;

 private:
  Engine::Ref<Engine::RectTransform> background;
  Engine::Ref<OnScreenStick> onScreenStick;
  Engine::Vector2 positionOrigin;
};

// Sends how far two fingers have moved apart in a frame: 1 for `normalizingFactor` pixels or more.
class OnScreenPinch : public OnScreenControl,
                      public Engine::PointerDownHandler,
                      public Engine::PointerUpHandler,
                      public Engine::DragHandler {
 public:
  FIELDS(OnScreenControl, normalizingFactor)

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;

 private:
  float normalizingFactor = 5, prevDistance = -1;
  int touchCount = 0;
};

// Sends how far a single finger has moved in a frame: a vector of length 1 for `normalizingFactor` pixels or more.
class OnScreenSwipe : public OnScreenControl,
                      public Engine::PointerDownHandler,
                      public Engine::PointerUpHandler,
                      public Engine::DragHandler {
 public:
  FIELDS(OnScreenControl, normalizingFactor)

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;

 protected:
  virtual float deltaNormalizingFactor() const { return normalizingFactor; }

 private:
  float normalizingFactor = 5;
  Engine::Vector2 moved;
  long frameOfMove = 0;
  int touchCount = 0;
};

}  // namespace Tavi
