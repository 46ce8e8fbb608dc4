/*
 * Components that make other objects follow a toggle. A subclass only has to override Show, as the
 * base class finds the toggle and subscribes to it.
 */
#pragma once
#include <string>

#include "core/localized_labels.h"
#include "engine/animation/animator.h"
#include "engine/canvas/text.h"
#include "engine/component.h"

namespace Tavi {

class ToggleCustom;

// Shows the state of the toggle on the same object.
class ToggleDecorator : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;

 protected:
  // May get the same state twice in a row, so it must set things outright instead of flipping
  // them.
  virtual void Show(bool on) = 0;
  // Null if the object has no toggle. Nothing is shown then.
  ToggleCustom* Toggle() const;
};

class ToggleAnimator : public ToggleDecorator {
 public:
  FIELDS(ToggleDecorator, animator)
  void OnEnable() override;

 private:
  void Show(bool on) override;
  Engine::Ref<Engine::Animator> animator;
};

class ToggleSwap : public ToggleDecorator {
 public:
  FIELDS(ToggleDecorator, panelOn, panelOff)

 private:
  void Show(bool on) override;
  // Either may be left empty, for a toggle that only shows something in one state.
  Engine::Ref<Engine::SceneObject> panelOn, panelOff;
};

class ToggleText : public ToggleDecorator {
 public:
  FIELDS(ToggleDecorator, text, localizedText, textColorOn, textColorOff, fontKeyOn, fontKeyOff)

 private:
  void Show(bool on) override;
  Engine::Ref<Engine::Text> text;
  Engine::Ref<LocalizedTextUI> localizedText;
  Engine::Color textColorOn, textColorOff;
  FontKey fontKeyOn, fontKeyOff;
};

}  // namespace Tavi
