#pragma once
#include <functional>

#include "core/ui_events.h"
#include "engine/component.h"
#include "ui/screen_id.h"

namespace Tavi {

// What the UI manager shows.
class IUI {
 public:
  virtual ScreenId GetId() const = 0;
};

// Called once, right after the manager has made the screen: before its start step, which waits for the first show.
class IInitableUI {
 public:
  virtual void Init() = 0;
};

// The base of all screens. Its switches hold while the screen is on top.
class UI : public Engine::Component, public IUI {
 public:
  FIELDS(Engine::Component)
  ScreenId GetId() const override { return ScreenId::OfClass(Class().name); }

  void OnStart() override;
  // What the player can do while the part's screen is on top, or as long as it is shown. Takes the asset's key.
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
