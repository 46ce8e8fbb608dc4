#pragma once
#include "engine/canvas/selectable.h"
#include "engine/observable.h"

namespace Engine {

// Clicked by the primary pointer or by submission, while active and interactable.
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
