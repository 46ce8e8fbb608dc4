#include "game/lobby/ui_matching_waiting.h"

#include "engine/scene_object.h"
#include "engine/timers.h"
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
  connection = Tavi::ConnectionManager::Instance().Get(Tavi::ConnectionType::World);
  buttonCancel->Object().SetActive(true);
  worlds.CancelChangeWorld();
  worlds.SetLastPlayerPoint();
  worlds.ChangeWorldForMatch(contents, int(position), int(mode));
}

// Once the others are found, it is too late: the server refuses, or the connection already leads to the game's server,
// and the request fails.
void UIMatchingWaiting::Cancel() {
  constexpr double patience = 30;
  auto answer = [this](bool isCancelled) {
    if (isCancelled) return Tavi::UIManager::Instance().Close(GetId());
    buttonCancel->Object().SetActive(false);
    disposable = Engine::After(patience).Subscribe([this] { GiveUp(); });
  };
  disposable.Follow(PacketHandlerWorld::MatchingWaitingCancelClient(), answer,
                    [=](std::exception_ptr) { answer(false); });
}

// Returns to the lobby, unless the player is already on the way to the game.
void UIMatchingWaiting::GiveUp() {
  if (Tavi::ConnectionManager::Instance().Get(Tavi::ConnectionType::World) != connection.lock()) return;
  WorldManager::Instance().CancelChangeWorld();
  Tavi::UIManager::Instance().Close(GetId());
}

void UIMatchingWaitingOtherPlayer::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
}

}  // namespace Game
