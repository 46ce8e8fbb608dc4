/*
 * Connects the menu's buttons to the screens and the world that they lead to. Most go through
 * Opens, which hides a button without a screen and otherwise pushes the screen at a click. Life
 * style and the house have their own handlers, because a check or a question comes first.
 * Visibility is decided once, in OnStart, so the screens must be findable by then.
 */
#include "game/screens/ui_main_menu.h"

#include "core/runtime_setting.h"
#include "engine/scene_object.h"
#include "game/character/character_object_default.h"
#include "game/character/screens/ui_character_appearance.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_kinds.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Packet::ServerTypeEnum;
using Tavi::UIManager;
using Tavi::UIUserType;

void UIMainMenu::OnStart() {
  UI::OnStart();
  UIManagerExtension::UsePortraitCamera(*this);
  Opens(*buttonAppearance, UIUserType::CharacterAppearance);
  // The result of FindUI isn't tested: Opens has hidden the button if there is no such screen.
  buttonAppearance->Clicked()
      .Subscribe([] { UIManager::Instance().FindUI<UICharacterAppearance>(UIUserType::CharacterAppearance)->Set(); })
      .AddTo(this);
  Opens(*buttonNavigation, UIUserType::Navigation);
  Opens(*buttonCrafting, UIUserType::Craft);
  Opens(*buttonOption, UIUserType::Option);
  Opens(*buttonLandManagement, UIUserType::UILandNftManagementPopup);
  // Must follow Opens, which sets the visibility of the same button and would show it again.
  if (Tavi::RuntimeSetting::Instance().IsAppleReview()) buttonLandManagement->Object().SetActive(false);
  buttonLifeStyle->Object().SetActive(UIManager::Instance().FindUI(UIUserType::LifeStyle) != nullptr);
  buttonLifeStyle->Clicked().Subscribe([this] { ShowLifeStyle(); }).AddTo(this);
  bool isAway = WorldManager::Instance().CurrentWorldType() != ServerTypeEnum::HouseServer;
  // Hidden in any world of the house type, and where no such world exists.
  buttonHouse->Object().SetActive(isAway && WorldKinds::Exist(ServerTypeEnum::HouseServer));
  buttonHouse->Clicked().Subscribe([this] { AskForHouse(); }).AddTo(this);
}

void UIMainMenu::Opens(Engine::Button& button, Tavi::ScreenId screen) {
  button.Object().SetActive(UIManager::Instance().FindUI(screen) != nullptr);
  // `screen` is captured by value, since the callback outlives this call.
  button.Clicked().Subscribe([screen] { UIManager::Instance().Push(screen, true); }).AddTo(this);
}

void UIMainMenu::AskForHouse() {
  UIManager::Instance()
      .ShowPopupYesOrNo("", GetString("ui_house_move_message"))
      .Subscribe([](bool yes) {
        if (yes) MoveToHouse();
      })
      .AddTo(this);
}

void UIMainMenu::MoveToHouse() {
  auto& worlds = WorldManager::Instance();
  // Has to come before ChangeWorld, while the player is still in the world that they are leaving.
  worlds.SetLastPlayerPoint();
  worlds.ChangeWorld(ServerTypeEnum::HouseServer, ModelManager::Instance().GetUserModel().UserIdx);
}

void UIMainMenu::ShowLifeStyle() {
  auto* player = Player();
  // Any action other than None, such as sitting or driving, gives a toast instead of the screen.
  // Without a player there is nothing to interrupt, so the screen opens.
  if (player && player->Action().CurrentAction().Value() != Packet::CharacterActionType::None)
    return UIManagerExtension::ShowToast("", GetString("ui_whileacting_toast_warning"));
  UIManager::Instance().Push(UIUserType::LifeStyle, true);
}

}  // namespace Game
