/*
 * Sets up the buttons for editing, enlarging and leaving a house. Each OnStart reads the current
 * world once and hides the buttons that don't fit it. After that, the player's current action
 * enables and disables the edit and exit buttons.
 */
#include "game/housing/screens/ui_house_main.h"

#include "game/character/character_object_default.h"
#include "game/housing/rooms/room_world.h"
#include "game/housing/screens/ui_house_expansion.h"
#include "game/world/world_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Button;
using Packet::CharacterActionType;
using Packet::ServerTypeEnum;
using Tavi::UIManager;
using Tavi::UIUserType;

// The handler keeps a reference to the button but ends with the screen, so the button must live at
// least as long as the screen.
void OpensFurnitureEdit(Button& button, Engine::Component& screen) {
  button.Clicked().Subscribe([] { UIManager::Instance().Push(UIUserType::HouseFurnitureEdit, true); }).AddTo(&screen);
  // Without a player there is no action to follow, and the button stays as it is.
  if (auto* player = Player())
    player->Action()
        .CurrentAction()
        .Subscribe([&button](CharacterActionType action) {
          button.SetInteractable(action != CharacterActionType::InteractionFurniture);
        })
        .AddTo(&screen);
}

void UIHouseMain::OnStart() {
  UIUser::OnStart();
  auto* house = WorldManager::Instance().CurrentWorld<RoomWorld>();
  bool isMine = house && house->IsOwned();
  m_buttonFurnitureEdit->Object().SetActive(isMine);
  OpensFurnitureEdit(*m_buttonFurnitureEdit, *this);
  m_buttonHousingExpand->Object().SetActive(isMine);
  // The captured pointer is null outside a room, but the button is hidden then and can't be
  // clicked.
  m_buttonHousingExpand->Clicked().Subscribe([house] { UIHouseExpansion::Show(*house); }).AddTo(this);
}

void HouseExitButton::OnStart() {
  bool isInHouse = WorldManager::Instance().CurrentWorldType() == ServerTypeEnum::HouseServer;
  Object().SetActive(isInHouse);
  if (!isInHouse) return;
  // The question is made once and subscribed to anew on each click, which counts on the popup
  // opening at subscription. SwitchMap drops a question that is still open when another click
  // comes.
  auto question = UIManager::Instance().ShowPopupYesOrNo("", GetString("ui_house_out_message"));
  auto* button = Object().Get<Button>();
  button->Clicked()
      .SwitchMap([question] { return question; })
      .Subscribe([](bool yes) {
        if (yes) WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0);
      })
      .AddTo(this);
  // Stricter than the edit button: any action other than None disables leaving.
  if (auto* player = Player())
    player->Action()
        .CurrentAction()
        .Subscribe([=](CharacterActionType action) { button->SetInteractable(action == CharacterActionType::None); })
        .AddTo(this);
}

}  // namespace Game
