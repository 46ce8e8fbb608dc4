#pragma once
#include <memory>
#include <string>

#include "engine/canvas/button.h"
#include "game/character/screens/panel_character_preview.h"
#include "ui/ui.h"

namespace Packet {
struct CharacterCreateServer;
}

namespace Game {

// The screen on which a new player creates their character.
class UICharacterCreate : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_panelCharacterPreview, m_buttonConfirm, m_buttonRandom)

  void OnStart() override;

 private:
  void InitPreview();
  void ShowPreview();
  void RandomCharacter();
  void ConfirmCreateCharacter();
  void SendCharacterCreate(const std::string& name);
  void OnCreated(const Packet::CharacterCreateServer& reply);

  std::shared_ptr<UserModel> m_userModel;  // of the character that is being created
  Engine::Child<PanelCharacterPreview> m_panelCharacterPreview;
  Engine::Child<Engine::Button> m_buttonConfirm, m_buttonRandom;
  Engine::SerialSubscription disposable;
};

}  // namespace Game
