#pragma once
#include <functional>

#include "core/ui_events.h"
#include "engine/component.h"
#include "ui/screen_id.h"

namespace Tavi {

// Implemented by every screen of the UI manager.
class IUI {
 public:
  virtual ScreenId GetId() const = 0;
};

// Called once, right after the manager has created the screen and before its first `OnStart`.
class IInitableUI {
 public:
  virtual void Init() = 0;
};

// The base of all screens. What its functions set up applies while the screen is on top.
class UI : public Engine::Component, public IUI {
 public:
  FIELDS(Engine::Component)
  ScreenId GetId() const override { return ScreenId::OfClass(Class().name); }

  void OnStart() override;
  // Enables a set of input actions, given by its asset key, while the screen of `part` is on top. With `showOnly`, they
  // stay enabled when other screens lie over it.
  static void UseInputAction(Engine::Component& part, const std::string& inputAction, bool showOnly);

 protected:
  void DisableAndroidBackButton();
  void SetCustomBackButtonHandler(std::function<void()> action);
  void UseInputAction(const std::string& inputAction) { UseInputAction(*this, inputAction, false); }
};

class UISystem : public UI {
 public:
  FIELDS(UI)
};

class UIUser : public UI {
 public:
  FIELDS(UI)
};

}  // namespace Tavi
