#pragma once
#include "engine/canvas/button.h"
#include "net/schema/types.h"

namespace Game {

struct LoginChoice {
  Packet::SocialType type;
  bool silently;
};

// Asks how to sign in, unless the player has said so before.
class PanelLoginSelect : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonGuest, buttonGoogle, buttonApple)

  // Emits the choice, one frame after it was made.
  Engine::Observable<LoginChoice> Show();

  void OnCreate() override;

 private:
  void Choose(Packet::SocialType type);
  void AskGuest();
  void ShowAvailable(Engine::Button& button, const char* textKey, bool available);

  Engine::Child<Engine::Button> buttonGuest, buttonGoogle, buttonApple;
  Engine::Subject<LoginChoice> chosen;
  Engine::SerialSubscription asking;
};

}  // namespace Game
