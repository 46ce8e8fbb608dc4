#pragma once
#include <string>
#include <vector>

#include "engine/canvas/selectable.h"
#include "engine/observable.h"

namespace Engine {

// Shows the chosen option. A click opens a list of all options.
class DropDown : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  FIELDS(Selectable, options, value)

  std::vector<std::string> options;
  int Value() const { return value; }
  void SetValue(int number);
  // The text of the chosen option, or empty if there is none.
  std::string SelectedText() const;
  Observable<int> Changed() const { return changed.AsObservable(); }
  bool IsOpen() const { return list; }
  void Open();
  void Close();

  void OnPointerClick(PointerEvent& event) override;
  void OnSubmit() override;
  void OnStart() override { ShowChosen(); }
  void OnDisable() override;
  void OnMadeForField() override;

 private:
  void ShowChosen();

  int value = 0;
  Subject<int> changed;
  Ref<SceneObject> list;
};

}  // namespace Engine
