// The map of the city, and the buttons that belong to it.
#pragma once
#include <optional>

#include "core/ui_events.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/world/world_manager.h"
#include "rules/design/tutorial_design.h"
#include "ui/ui.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

class UINavigation : public Tavi::UIUser {
 public:
  FIELDS(UIUser, centerWorldPosition, pixelPerMeter, transformMyPosition)

  void OnStart() override;
  void OnUpdate() override;

 private:
  // Outside the city, this is where the player last was in it.
  static std::optional<WorldManager::PlayerPoint> PlaceInTheCity();
  // Moves names aside that the player's arrow would cover.
  void MakeRoom(Engine::Vector2 arrow);

  Engine::Vector3 centerWorldPosition;  // the place in the city that lies in the middle of the map
  float pixelPerMeter = 1.4f;
  Engine::Child<Engine::SceneObject> transformMyPosition;
  std::vector<std::pair<Engine::Ref<Engine::RectTransform>, Engine::Vector2>> names;  // each with its usual position
};

// Describes a place, and offers to show the way there.
class UINavigationPopup : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, textName, textDesc, image, button)

  void Set(const DesignPtr<NavigationWaypointDesign>& design);
  void OnUIHide() override { image->Clear(); }

 private:
  Engine::Child<Engine::Text> textName, textDesc;
  Engine::Child<Tavi::ImageDynamic> image;
  Engine::Child<Engine::Button> button;
  Engine::SerialSubscription going;
};

// The name of a place on the map. Opens its description.
class ButtonNavigationPopup : public Engine::Component {
 public:
  FIELDS(Engine::Component, id)
  void OnStart() override;

 private:
  int id = 0;
};

// Hides the way to a place. The button is only visible while a way is shown.
class ButtonNavigationCancel : public Engine::Component {
 public:
  FIELDS(Engine::Component, button)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Button> button;
};

// Opens the game's manual in the browser.
class ButtonGuideInfo : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
};

}  // namespace Game
