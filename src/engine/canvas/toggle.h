#pragma once
#include "engine/canvas/selectable.h"
#include "engine/reactive_property.h"

namespace Engine {

// On or off, with a mark that shows it.
class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  FIELDS(Selectable, isOn, mark)

  bool IsOn() const { return isOn; }
  void SetIsOn(bool value);
  void SetIsOnSilently(bool value);
  // The current value first, then real changes.
  Observable<bool> Changed() const;

  void OnPointerClick(PointerEvent& event) override;
  void OnSubmit() override;
  void OnMadeForField() override;

 protected:
  void OnEnable() override;

 private:
  bool isOn = false;
  Ref<Graphic> mark;
  Subject<bool> changed;
};

// A box with a mark and a caption, for an object that nobody has laid out. Returns the mark.
Graphic& MakeToggleLook(SceneObject& object);

}  // namespace Engine
