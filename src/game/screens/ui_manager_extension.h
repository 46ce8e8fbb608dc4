#pragma once
#include <optional>
#include <string>

#include "core/singletons.h"
#include "engine/reactive_property.h"
#include "net/schema/types.h"

namespace Game {

// What many of the game's screens share.
class UIManagerExtension : public Tavi::SceneSingleton<UIManagerExtension> {
 public:
  FIELDS(SceneSingleton<UIManagerExtension>)

  // The contents whose entrance the player stands at, or empty.
  Engine::ReactiveProperty<std::optional<Packet::ContentsType>> SelectedContentsType;
  // The tutorial for the area in which the player stands, or 0.
  Engine::ReactiveProperty<int> CurrentTutorialArea;

  // Shows a short message over all screens for a moment.
  static void ShowToast(const std::string& title, const std::string& message);
  // Shows the tutorial if the player hasn't completed it yet, or if `isReplay` is true.
  static void ShowTutorial(int tutorialId, bool isReplay);
  // Opens the popup from which players start a game, if the scene has one.
  static void ShowContentsEnter(Packet::ContentsType contents);
  void ShowWorldMoveMessage(Packet::ServerTypeEnum serverType);
  void ShowLandCertificationPage();
  // For screens that cover the world: the camera looks at nothing while they are shown.
  static void UseEmptyCamera(Engine::Component& screen);
  // For menus beside which the player is seen from the front.
  static void UsePortraitCamera(Engine::Component& screen);
  // Enables input actions while the screen is on top or, with `showOnly`, as long as it is shown. `inputAction` is the
  // key of their asset.
  static void UseInputAction(Engine::Component& part, const std::string& inputAction, bool showOnly);

 private:
  Engine::SerialSubscription worldMove;  // only to the last notice, since replacing one would count as a tap
};

}  // namespace Game
