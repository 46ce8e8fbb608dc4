#pragma once
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

namespace Tavi {

// Gives its place to another button until that loses the selection.
class ButtonSwap : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonSwap)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Selectable> buttonSwap;
};

// Its content moves down while it is pressed; images and texts fade with its state.
class ButtonCustom : public Engine::Button {
 public:
  FIELDS(Engine::Button)

  // Looks anew for what lies on it.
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

// Excepts an image or text from its button's fading.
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
  float deafFor = 0;  // seconds after it came up, so that a double tap on what opened the screen doesn't close it
  double shownAt = 0;
};

}  // namespace Tavi
