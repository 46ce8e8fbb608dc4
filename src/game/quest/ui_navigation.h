// The map of the city, and what leads to its places.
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
  // Outside the city: where the player was in it last.
  static std::optional<WorldManager::PlayerPoint> PlaceInTheCity();
  // Names that the player's arrow would cover step aside.
  void MakeRoom(Engine::Vector2 arrow);

  Engine::Vector3 centerWorldPosition;  // the middle of the map
  float pixelPerMeter = 1.4f;
  Engine::Child<Engine::SceneObject> transformMyPosition;
  std::vector<std::pair<Engine::Ref<Engine::RectTransform>, Engine::Vector2>> names;  // and where they belong
};

// One place, and the offer to be led there.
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

// A place on the map.
class ButtonNavigationPopup : public Engine::Component {
 public:
  FIELDS(Engine::Component, id)
  void OnStart() override;

 private:
  int id = 0;
};

// There while the guide shows the way, and ends it.
class ButtonNavigationCancel : public Engine::Component {
 public:
  FIELDS(Engine::Component, button)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Button> button;
};

// Opens the guide to the game in the browser.
class ButtonGuideInfo : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
};

}  // namespace Game
