#pragma once
#include <vector>

#include "engine/canvas/selectable.h"

namespace Tavi {

class ToggleGroupCustom;

enum class ToggleTransition { None, Fade };

// The game's own toggle: it belongs to its group whether or not either is active.
class ToggleCustom : public Engine::Selectable, public Engine::PointerClickHandler, public Engine::SubmitHandler {
 public:
  FIELDS(Engine::Selectable, toggleTransition, graphic, group, on)

  bool isOn() const { return on; }
  void SetIsOn(bool value) { Set(value, true); }
  void SetIsOnWithoutNotify(bool value) { Set(value, false); }
  void Set(bool value, bool sendCallback);
  void SetGroup(ToggleGroupCustom* newGroup);
  ToggleGroupCustom* Group() const { return group; }
  // Also shows or hides the mark where the state is shown by sprites.
  void SetInteractable(bool value);

  // The current state at subscription, then each that is reported, whether or not it differs.
  Engine::Observable<bool> OnValueChangedAsObservable() const;

  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnSubmit() override;
  void OnEnable() override;
  void OnStart() override { PlayEffect(true); }
  void OnMadeForField() override;

 private:
  void SetToggleGroup(ToggleGroupCustom* newGroup, bool setMemberValue);
  void PlayEffect(bool instant);

  ToggleTransition toggleTransition = ToggleTransition::Fade;
  Engine::Ref<Engine::Graphic> graphic;
  Engine::Ref<ToggleGroupCustom> group;
  bool on = false;
  Engine::Subject<bool> onValueChanged;
};

// Of its toggles one is on; none only if it may be switched off.
class ToggleGroupCustom : public Engine::Component {
 public:
  FIELDS(Engine::Component, allowSwitchOff)

  bool allowSwitchOff = false;

  void RegisterToggle(ToggleCustom& toggle);
  void UnregisterToggle(ToggleCustom& toggle);
  // Throws for a toggle that isn't registered.
  void NotifyToggleOn(ToggleCustom& toggle, bool sendCallback);
  bool AnyTogglesOn() const { return !ActiveToggles().empty(); }
  std::vector<ToggleCustom*> ActiveToggles() const;
  void SetAllTogglesOff(bool sendCallback);
  // The place of the toggle that turned on.
  Engine::Observable<int> OnValueChangedAsObservable() const { return onValueChanged.AsObservable(); }

 private:
  // Destroyed toggles keep their place, so that the others keep theirs.
  std::vector<Engine::Ref<ToggleCustom>> toggles;
  int selection = -1;
  Engine::Subject<int> onValueChanged;
};

}  // namespace Tavi
