#pragma once
#include "core/ui_events.h"
#include "engine/canvas/text.h"
#include "engine/scene_object.h"
#include "ui/ui.h"

namespace Game {

// A notice that disappears by itself after a while.
class UIChattingGMNotice : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, title, textTitle, textMessage)

  // Without a title, only the message is shown.
  void Set(const std::string& newTitle, const std::string& message);
  void OnUIHide() override { Hide(); }
  void OnDisable() override { Hide(); }

 private:
  void Hide() {
    lifetime.Dispose();
    Object().SetActive(false);
  }

  Engine::Ref<Engine::SceneObject> title;
  Engine::Child<Engine::Text> textTitle, textMessage;
  Engine::SerialSubscription lifetime;
};

}  // namespace Game
