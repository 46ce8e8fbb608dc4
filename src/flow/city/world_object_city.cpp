/*
 * Builds the city in stages and keeps the camera in line with the player. InitPre waits for the
 * base world, then for the buildings, then for the input actions, and only then adds the player.
 * InitPost shows the welcome tutorial and asks for the ranking preview. A return to the start
 * point uses the same camera views as the first entry.
 */
#include "flow/city/world_object_city.h"

#include "character/character_controller_player.h"
#include "character/character_object_default.h"
#include "data/model/land_storage_model.h"
#include "data/model/model_manager.h"
#include "data/model/user_model.h"
#include "engine/assets/assets.h"
#include "engine/input/input_action.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene.h"
#include "flow/city/ranking_requests.h"
#include "flow/world/world_manager.h"
#include "housing/land_object.h"
#include "net/connection_manager.h"
#include "ui/screens/ui_manager_extension.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;

static constexpr const char* DefaultView = "spawn";

Observable<Unit> WorldObjectCity::InitPre() {
  return WorldObject::InitPre()
      .Then([this] { return InitLandObjects(); })
      .Then([this] { return Engine::Assets::Load<Engine::InputActionSet>(inputActions); })
      .Map([this](const std::shared_ptr<const Engine::InputActionSet>& actions) {
        AddPlayer(actions);
        return Unit();
      });
}

// The player comes when all buildings stand.
Observable<Unit> WorldObjectCity::InitLandObjects() {
  std::vector<Observable<Unit>> building;
  // A land without an entry in Lands is left out and does not hold up the rest.
  for (auto* land : Engine::Scenes::Current().FindAll<LandObject>())
    if (auto model = ModelManager::Instance().Lands.Get(land->Id())) building.push_back(land->Init(model, *this));
  return Engine::WhenAll(building).AsUnit();
}

LandObject* WorldObjectCity::GetLandObject(int id) const {
  // A land with the right number but no model is passed over, so a caller who gets one can count
  // on its Model().
  for (auto* land : Engine::Scenes::Current().FindAll<LandObject>())
    if (land->Id() == id && land->Model()) return land;
  return nullptr;
}

void WorldObjectCity::AddPlayer(std::shared_ptr<const Engine::InputActionSet> actions) {
  ModelManager::Instance().GetUserModel().ContentsStorageModel->Change(MainPair);
  auto& player = CreatePlayer(CharacterObjectBase::None);
  // The cast checks nothing: CreatePlayer has to hand back a CharacterObjectDefault here.
  if (vcam) vcam->follow = vcam->lookAt = static_cast<CharacterObjectDefault&>(player).GroundPivot();
  CharacterControllerBase::Bind<CharacterControllerPlayer>(
      *player.GetMovement(),
      CharacterControllerPlayer::Parameter{actions, &actions->Find("Move"), &actions->Find("Jump")});
  // This has to come after CreatePlayer, because SetCameraRotation does nothing while there is no
  // player.
  SetCameraRotation(DefaultView);
}

// The first view with that key wins. An unknown key leaves the camera as it was.
void WorldObjectCity::SetCameraRotation(const std::string& key) {
  for (auto& view : cameraRotations) {
    if (view.key != key || !vcam || !GetPlayer()) continue;
    vcam->yAxis = view.yAxis;
    // The view is relative to where the player looks: a player turned to 90 and a view of 30 give
    // 120. Nothing wraps the sum here, so 350 and 30 give 380.
    vcam->xAxis = GetPlayer()->Object().Rotation().Euler().y + view.xAxis;
    vcam->orbits = {{5.0f, 3.5f}, {2.5f, 3.5f}, {0.4f, 3.5f}};
    return;
  }
}

void WorldObjectCity::MoveToPlayerStartPoint() {
  auto* point = PlayerStartPoint();
  if (!point || !GetPlayer()) return;
  GetPlayer()->GetMovement()->MoveSimpleByPosition(point->Position());
  GetPlayer()->Object().SetRotation(point->Rotation());
  // The camera reads the player's rotation, so the player must be turned first.
  SetCameraRotation(DefaultView);
}

void WorldObjectCity::InitPost() {
  constexpr int welcome = 1;
  WorldObject::InitPost();
  UIManagerExtension::ShowTutorial(welcome, false);
  if (!Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World)) return;
  // Sent only over a verified world connection, and tied to this object so that it ends with the
  // city.
  PacketHandlerWorld::RankingPreviewClient(Packet::RankingContentsType::Baskeball).Subscribe().AddTo(this);
}

}  // namespace Game
