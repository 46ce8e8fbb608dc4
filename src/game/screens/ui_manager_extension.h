#pragma once
#include <optional>
#include <string>

#include "core/singletons.h"
#include "engine/reactive_property.h"
#include "net/schema/types.h"

namespace Game {

// What the game's screens use again and again.
class UIManagerExtension : public Tavi::SceneSingleton<UIManagerExtension> {
 public:
  FIELDS(SceneSingleton<UIManagerExtension>)

  // The contents that the player stands in front of.
  Engine::ReactiveProperty<std::optional<Packet::ContentsType>> SelectedContentsType;
  // The tutorial that belongs to this corner of the world; 0 for none.
  Engine::ReactiveProperty<int> CurrentTutorialArea;

  // A few words over whatever is shown, for a moment.
  static void ShowToast(const std::string& title, const std::string& message);
  // Once, unless it is asked for again.
  static void ShowTutorial(int tutorialId, bool isReplay);
  // The way into a game, if the scene has one.
  static void ShowContentsEnter(Packet::ContentsType contents);
  void ShowWorldMoveMessage(Packet::ServerTypeEnum serverType);
  void ShowLandCertificationPage();
  // For screens that cover the world: the camera looks at nothing while they are shown.
  static void UseEmptyCamera(Engine::Component& screen);
  // For menus beside which the player is seen from the front.
  static void UsePortraitCamera(Engine::Component& screen);
  // What the player can do while the screen is on top, or as long as it is shown. Takes the asset's key.
  static void UseInputAction(Engine::Component& part, const std::string& inputAction, bool showOnly);
};

}  // namespace Game
