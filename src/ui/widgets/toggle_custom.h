#pragma once
#include <vector>

#include "engine/canvas/selectable.h"

namespace Tavi {

class ToggleGroupCustom;

enum class ToggleTransition { None, Fade };

// A toggle that belongs to its group even while one of them is inactive.
class ToggleCustom : public Engine::Selectable, public Engine::PointerClickHandler, public Engine::SubmitHandler {
 public:
  FIELDS(Engine::Selectable, toggleTransition, graphic, group, on)

  bool isOn() const { return on; }
  void SetIsOn(bool value) { Set(value, true); }
  void SetIsOnWithoutNotify(bool value) { Set(value, false); }
  void Set(bool value, bool sendCallback);
  void SetGroup(ToggleGroupCustom* newGroup);
  ToggleGroupCustom* Group() const { return group; }
  // If the states are shown by sprites, this also shows or hides the mark.
  void SetInteractable(bool value);

  // Gives the current state on subscription, then each change. Gives true again if the group refuses to switch off its
  // last toggle.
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

// Keeps exactly one of its toggles on. With `allowSwitchOff`, all may be off.
class ToggleGroupCustom : public Engine::Component {
 public:
  FIELDS(Engine::Component, allowSwitchOff)

  bool allowSwitchOff = false;

  void RegisterToggle(ToggleCustom& toggle);
  void UnregisterToggle(ToggleCustom& toggle);
  // Throws if the toggle isn't registered.
  void NotifyToggleOn(ToggleCustom& toggle, bool sendCallback);
  bool AnyTogglesOn() const { return !ActiveToggles().empty(); }
  std::vector<ToggleCustom*> ActiveToggles() const;
  void SetAllTogglesOff(bool sendCallback);
  // The index of the toggle that was turned on.
  Engine::Observable<int> OnValueChangedAsObservable() const { return onValueChanged.AsObservable(); }

 private:
  // Destroyed toggles stay in the list as null, so that the others keep their index.
  std::vector<Engine::Ref<ToggleCustom>> toggles;
  int selection = -1;
  Engine::Subject<int> onValueChanged;
};

}  // namespace Tavi
