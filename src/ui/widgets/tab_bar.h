#pragma once
#include "ui/widgets/toggle_custom.h"

namespace Tavi {

// Toggles that each show a page: the i-th toggle the i-th body.
class TabBar : public Engine::Component {
 public:
  FIELDS(Engine::Component, body, selectFirstTabWhenStart, selectFirstTabWhenHide)

  void SelectFirstTab();
  // For each tab that turns on; at once for the one that is on.
  Engine::Observable<Engine::Unit> OnTabChangedAsObservable() const;
  // Leaves only this tab to choose.
  void LockTab(ToggleCustom* toggleLocked);
  void UnlockTab();

  void OnCreate() override;
  void OnStart() override;

 private:
  Engine::Ref<Engine::SceneObject> body;
  bool selectFirstTabWhenStart = true, selectFirstTabWhenHide = true;
  std::vector<Engine::Ref<ToggleCustom>> toggles;
  std::vector<Engine::Ref<Engine::SceneObject>> bodys;
};

}  // namespace Tavi
