#pragma once
#include "ui/ui.h"

namespace Tavi {

// Covers everything while a request is pending. The spinner appears after half a second.
class UIWaiting : public UISystem {
 public:
  FIELDS(UISystem, spinner)

  void Set(bool noSpinner);

 private:
  Engine::Child<Engine::SceneObject> spinner;
  Engine::SerialSubscription pending;
};

}  // namespace Tavi
