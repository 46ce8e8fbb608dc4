#include "game/lobby/ui_matching_waiting.h"

#include "engine/scene_object.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/lobby/matching_requests.h"
#include "game/world/world_manager.h"
#include "net/connection_manager.h"
#include "ui/ui_manager.h"

namespace Game {

void UIMatchingWaiting::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  buttonCancel->Clicked().Subscribe([this] { Cancel(); }).AddTo(this);
}

void UIMatchingWaiting::Set(TypeDesign::MatchingMode mode) {
  auto& worlds = WorldManager::Instance();
  auto [contents, position] = ModelManager::Instance().GetUserModel().ContentsStorageModel->Current();
  disposable.Dispose();
  buttonCancel->Object().SetActive(true);
  worlds.CancelChangeWorld();
  worlds.SetLastPlayerPoint();
  worlds.ChangeWorldForMatch(contents, int(position), int(mode));
}

// Once the others are found, it is too late: the connection may already lead to the game's server.
void UIMatchingWaiting::Cancel() {
  auto answer = [this](bool isCancelled) {
    if (isCancelled)
      Tavi::UIManager::Instance().Close(GetId());
    else
      buttonCancel->Object().SetActive(false);
  };
  if (!Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World)) return answer(false);
  disposable.Follow(PacketHandlerWorld::MatchingWaitingCancelClient(), answer, [](std::exception_ptr) {});
}

void UIMatchingWaitingOtherPlayer::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
}

}  // namespace Game
