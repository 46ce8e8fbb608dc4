#pragma once
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

namespace Tavi {

// A click replaces this button by another one, until that is deselected.
class ButtonSwap : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonSwap)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Selectable> buttonSwap;
};

// Moves its content down while it is pressed. Its images and texts fade with its state.
class ButtonCustom : public Engine::Button {
 public:
  FIELDS(Engine::Button)

  // Must be called after images or texts were added to the button.
  void Rebind();
  void SetAlpha(float alpha);

  void OnCreate() override;
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;

 protected:
  void ShowState(Engine::SelectionState state, bool instant) override;

 private:
  Engine::Ref<Engine::SceneObject> child;
  Engine::Vector3 childOriginLocalPosition;
  std::vector<Engine::Ref<Engine::Image>> images;
  std::vector<Engine::Ref<Engine::Text>> texts;
};

// Keeps an image or text from fading with its button.
class ButtonCustomOption : public Engine::Component {
 public:
  FIELDS(Engine::Component, ignoreControlImageAlpha, ignoreControlTextAlpha)
  bool IgnoreControlImageAlpha() const { return ignoreControlImageAlpha; }
  bool IgnoreControlTextAlpha() const { return ignoreControlTextAlpha; }

 private:
  bool ignoreControlImageAlpha = false, ignoreControlTextAlpha = false;
};

// Closes the screen on top.
class ButtonBack : public Engine::Component {
 public:
  FIELDS(Engine::Component, deafFor)
  void OnStart() override;
  void OnEnable() override;

 private:
  float deafFor = 0;  // ignores clicks in these first seconds, so that a double tap doesn't open and close the screen
  double shownAt = 0;
};

}  // namespace Tavi
