#pragma once
#include "engine/canvas/selectable.h"
#include "engine/observable.h"

namespace Engine {

// Can be clicked with a finger, the left mouse button or Enter, while it is active and interactable.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  FIELDS(Selectable)

  Observable<Unit> Clicked() const { return clicked.AsObservable(); }
  void Click();

  void OnPointerClick(PointerEvent& event) override;
  void OnSubmit() override { Click(); }
  void OnMadeForField() override;

 private:
  Subject<Unit> clicked;
};

}  // namespace Engine
