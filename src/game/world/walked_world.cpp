/*
 * Adds the player to a world once the input actions have loaded, and turns the camera that follows
 * them. `AddPlayer` creates the character before the rest, because the camera's target, the
 * controls and the default view need it. Views are found by name and are relative to the player's
 * rotation.
 */
#include "game/world/walked_world.h"

#include "core/constant.h"
#include "engine/assets/assets.h"
#include "engine/camera.h"
#include "engine/input/input_action.h"
#include "engine/rig/virtual_camera.h"
#include "game/character/character_controller_player.h"
#include "game/character/character_object_default.h"

namespace Game {

using Engine::InputActionSet;
using Engine::Observable;
using Engine::Unit;

Observable<Unit> WalkedWorld::AddPlayer(int previewType) {
  return Engine::Assets::Load<InputActionSet>(inputActions)
      .Map([=, this](const std::shared_ptr<const InputActionSet>& actions) {
        ShowPreviews(previewType & CharacterObjectBase::Preview);
        auto& player = CreatePlayer(previewType);
        if (vcam) vcam->follow = vcam->lookAt = static_cast<CharacterObjectDefault&>(player).GroundPivot();
        CharacterControllerBase::Bind<CharacterControllerPlayer>(
            *player.GetMovement(),
            CharacterControllerPlayer::Parameter{actions, &actions->Find("Move"), &actions->Find("Jump")});
        ResetToDefaultCameraRotation();
        return Unit();
      });
}

void WalkedWorld::SetCameraRotation(const std::string& key) {
  for (auto& view : cameraRotations) {
    // Nothing changes if the key is unknown, or the camera or the player is missing.
    if (view.key != key || !vcam || !GetPlayer()) continue;
    vcam->yAxis = view.yAxis;
    // For a player who faces 90 degrees, a view with an `xAxis` of 180 gives 270.
    vcam->xAxis = GetPlayer()->Object().Rotation().Euler().y + view.xAxis;
    vcam->orbits = {{5.0f, 3.5f}, {2.5f, 3.5f}, {0.4f, 3.5f}};
    return;
  }
}

void WalkedWorld::ShowPreviews(bool shown) {
  auto* camera = Engine::Camera::Main();
  if (!camera) return;
  auto layer = 1u << Tavi::Constant::Layer::Preview();
  // Changes one bit and keeps the other layers: layer 3 would be the bit with the value 8.
  camera->cullingMask = shown ? camera->cullingMask | layer : camera->cullingMask & ~layer;
}

}  // namespace Game
