#include "game/screens/ui_manager_extension.h"

#include "core/ui_events.h"
#include "core/virtual_camera_manager.h"
#include "engine/application.h"
#include "engine/bodies/physics.h"
#include "engine/canvas/canvas.h"
#include "engine/layers.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/chat/ui_chatting_gm_notice.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/quest_models.h"
#include "game/data/model/user_model.h"
#include "game/housing/land_requests.h"
#include "game/quest/ui_tutorial.h"
#include "game/world/world_manager.h"
#include "rules/design/client_config.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Vector3;
using Tavi::UIManager;
using Tavi::UIUserType;

void UIManagerExtension::ShowToast(const std::string& title, const std::string& message) {
  auto& ui = UIManager::Instance();
  auto toast = ui.FindUI(UIUserType::ChattingGMNotice);
  if (!toast) return;
  toast->Root->SetActive(true);
  auto top = ui.TopUI().Value();
  toast->Canvas->sortingOrder = (top ? top->Canvas->sortingOrder : 0) + 1;
  toast->Root->Get<UIChattingGMNotice>()->Set(title, message);
}

void UIManagerExtension::ShowTutorial(int tutorialId, bool isReplay) {
  if (ModelManager::Instance().Tutorials().IsCompleted(tutorialId) && !isReplay) return;
  auto design = DesignManager::GetTutorialDesign(tutorialId);
  UIManager::Instance().Push(UIUserType::Tutorial, true).Get<UITutorial>()->Set(design);
}

void UIManagerExtension::ShowContentsEnter(Packet::ContentsType) {
  auto& ui = UIManager::Instance();
  if (ui.FindUI(UIUserType::ContentsEnterPopup)) ui.Push(UIUserType::ContentsEnterPopup);
}

void UIManagerExtension::ShowWorldMoveMessage(Packet::ServerTypeEnum serverType) {
  // The player may still be on the way into a world. Neither its loading screen nor its scenes may hide the message.
  WorldManager::Instance().GiveUpChange();
  auto notice = UIManager::Instance().ShowPopupNotice("", GetString("ui_contents_popup_message_no_game_room"));
  worldMove = notice.Subscribe([serverType] {
    // A player who can't leave yet has nothing else to do here, and may try again. But the notice must not replace an
    // error after which the game restarts.
    auto askAgain = [serverType] {
      if (!UIManager::Instance().IsRestarting()) Instance().ShowWorldMoveMessage(serverType);
    };
    WorldManager::Instance().CancelChangeWorld();
    WorldManager::Instance().ChangeWorld(serverType, 0, askAgain);
  });
}

void UIManagerExtension::ShowLandCertificationPage() {
  auto user = std::to_string(ModelManager::Instance().GetUserModel().UserIdx);
  Engine::Application::Current().OpenUrl(DesignManager::ClientConfig().LandCertificationUrl + user);
  UIManager::Instance()
      .ShowPopupNotice("", GetString("ui_land_message_certification_done"))
      .Subscribe([this] { PacketHandlerWorld::Land::LandOwnedCheckClient().Subscribe().AddTo(this); })
      .AddTo(this);
}

static void UseCamera(Engine::Component& screen, void (*show)()) {
  auto* object = &screen.Object();
  Tavi::OnUIShowAsObservable(object).Subscribe(show).AddTo(&screen);
  Tavi::OnUIHideAsObservable(object).Subscribe([] { Tavi::VirtualCameraManager::Instance().Back(); }).AddTo(&screen);
}

void UIManagerExtension::UseEmptyCamera(Engine::Component& screen) {
  UseCamera(screen, [] { Tavi::VirtualCameraManager::Instance().Push(Tavi::VirtualCameraType::Empty); });
}

// Turns a player who stands in front of a wall or kiosk to where the camera has room.
static void FaceOpenSpace(CharacterObjectDefault& player, const Engine::VirtualCamera& camera) {
  constexpr float chest = 1.2f, cameraRadius = 0.15f;
  auto action = player.Action().CurrentAction().Value();
  if (action != CharacterAction::Type::None && action != CharacterAction::Type::Vehicle) return;
  auto& layers = Engine::Layers::Current();
  Engine::QueryFilter solid{.layers = layers.Bit("Default") | layers.Bit("Furniture") | layers.Bit("CameraOnly"),
                            .triggers = false};
  auto& object = player.Object();
  auto isFree = [&](const Engine::Quaternion& rotation, const Vector3& place) {
    auto way = rotation * (camera.followOffset - place);
    Engine::Ray ray{object.Position() + rotation * place, way.Normalized()};
    return !Engine::Physics::World().SphereCast(ray, cameraRadius, way.Length(), solid);
  };
  // The camera looks past the player, and moves forward if anything stands on that way. Where no direction keeps both
  // ways free, the player only has to be seen.
  for (bool needsBoth : {true, false})
    for (int turn : {0, 45, -45, 90, -90, 135, -135, 180}) {
      auto rotation = object.Rotation() * Engine::Quaternion::FromEuler(0, float(turn), 0);
      if (isFree(rotation, {0, chest, 0}) && (!needsBoth || isFree(rotation, camera.lookAtOffset)))
        return player.GetMovement()->SetRotation(rotation);
    }
}

void UIManagerExtension::UsePortraitCamera(Engine::Component& screen) {
  UseCamera(screen, [] {
    auto* camera = Tavi::VirtualCameraManager::Instance().Push(Tavi::VirtualCameraType::UIInventoryCharacterZoom);
    auto* player = Player();
    if (!camera || !player) return;
    FaceOpenSpace(*player, *camera);
    camera->follow = camera->lookAt = player->Object();
  });
}

void UIManagerExtension::UseInputAction(Engine::Component& part, const std::string& inputAction, bool showOnly) {
  Tavi::UI::UseInputAction(part, inputAction, showOnly);
}

}  // namespace Game
