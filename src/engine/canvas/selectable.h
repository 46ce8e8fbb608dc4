#pragma once
#include <string>

#include "engine/canvas/graphic.h"
#include "engine/canvas/pointer_event.h"
#include "engine/subject.h"

namespace Engine {

enum class SelectionState { Normal, Highlighted, Pressed, Selected, Disabled };
// `Animation` sets the trigger that is named like the state, on the animator of the same object.
enum class ControlTransition { None, ColorTint, SpriteSwap, Animation };

struct ControlColors : Record {
  FIELDS(Record, normal, highlighted, pressed, selected, disabled, fadeDuration)

  Color normal = Color::White();
  Color highlighted{0.96f, 0.96f, 0.96f};
  Color pressed{0.78f, 0.78f, 0.78f};
  Color selected{0.96f, 0.96f, 0.96f};
  Color disabled{0.78f, 0.78f, 0.78f, 0.5f};
  float fadeDuration = 0.1f;
};

// Asset keys. An empty one keeps the image's own sprite.
struct ControlSprites : Record {
  FIELDS(Record, highlighted, pressed, selected, disabled)

  std::string highlighted, pressed, selected, disabled;
};

// A control that a player can press or select. If it isn't interactable, it still takes pointers, so that they don't
// reach what lies behind it.
class Selectable : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerEnterHandler,
                   public SelectHandler {
 public:
  FIELDS(Component, interactable, transition, targetGraphic, colors, sprites)

  bool IsInteractable() const { return interactable; }
  void SetInteractable(bool value);
  ControlTransition Transition() const { return transition; }
  const ControlColors& Colors() const { return colors; }
  void SetTargetGraphic(Graphic* graphic) { targetGraphic = graphic; }
  SelectionState State() const;
  void Select();

  Observable<Unit> Deselected() const { return deselected.AsObservable(); }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnPointerEnter(PointerEvent& event) override;
  void OnPointerExit(PointerEvent& event) override;
  void OnSelect() override;
  void OnDeselect(PointerEvent* cause) override;

  void OnMadeForField() override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  // Gives the control the theme's look for input fields and drop-down lists.
  void ShowAsPaper();
  // Called when the state has changed or has to be shown again.
  virtual void ShowState(SelectionState state, bool instant);

 private:
  void Refresh(bool instant = false);
  void SwapSprite(const std::string& key);
  void Animate(SelectionState state);

  bool interactable = true;
  ControlTransition transition = ControlTransition::ColorTint;
  Ref<Graphic> targetGraphic;
  ControlColors colors;
  ControlSprites sprites;
  Subject<Unit> deselected;
  SerialSubscription loadingSprite;
  bool pointerInside = false, pointerDown = false, isSelected = false;
  long appearedIn = 0;  // a frame's number
};

}  // namespace Engine
