#pragma once
#include "ui/widgets/toggle_custom.h"

namespace Tavi {

// Toggles that each show a page: the first toggle shows the first child of `body`, and so on.
class TabBar : public Engine::Component {
 public:
  FIELDS(Engine::Component, body, selectFirstTabWhenStart, selectFirstTabWhenHide)

  void SelectFirstTab();
  // Fires for each tab that is selected, and on subscription for the current one.
  Engine::Observable<Engine::Unit> OnTabChangedAsObservable() const;
  // Selects this tab and hides the others.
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
