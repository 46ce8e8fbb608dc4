/*
 * Runs the city from loading to play. `InitPre` sets up the base world, then the buildings, and
 * only then adds the player; `InitPost` shows the tutorial, asks for the ranking preview and may
 * reopen the team lobby. The matching state in `Team` is shared between these parts: a change of
 * the connection resets it, and `SendRankingPreview` sends nothing while it is other than
 * `NotMached`.
 */
#include "game/city/world_object_city.h"

#include "engine/clock.h"
#include "engine/scene.h"
#include "game/character/character_movement_base.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/land_object.h"
#include "game/lobby/ui_basketball_team_lobby.h"
#include "game/ranking/ranking_requests.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_manager.h"
#include "net/connection_manager.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;

WorldObjectCity* WorldObjectCity::Current() { return WorldManager::Instance().CurrentWorld<WorldObjectCity>(); }

Observable<Unit> WorldObjectCity::InitPre() {
  return WorldObject::InitPre().Then([this] { return InitLandObjects(); }).Then([this] {
    ModelManager::Instance().GetUserModel().ContentsStorageModel->Change(MainPair);
    // The server forgets the player's team when the connection breaks.
    Tavi::ConnectionManager::Instance()
        .Changed.Observe()
        .Subscribe([this] {
          Team.BasketBallMatchingState = MatchingState::NotMached;
          Team.ChangedMatchingState.OnNext();
        })
        .AddTo(this);
    focusedLandObject.Subscribe([](const Engine::Ref<LandObject>& focused) { ShowPreviews(focused); }).AddTo(this);
    return AddPlayer(CharacterObjectBase::None).Tap([] {
      // The building at the player's last place may be larger by now.
      for (auto* land : Engine::Scenes::Current().FindAll<LandObject>()) land->LetPlayerOut();
    });
  });
}

// The player only appears when all buildings stand.
Observable<Unit> WorldObjectCity::InitLandObjects() {
  std::vector<Observable<Unit>> building;
  // Plots without a model in `Lands` are passed over and don't hold up the player. With three
  // plots in the scene and models for two of them, `WhenAll` waits for two.
  for (auto* land : Engine::Scenes::Current().FindAll<LandObject>())
    if (auto model = ModelManager::Instance().Lands.Get(land->Id())) building.push_back(land->Init(model, *this));
  return Engine::WhenAll(building).AsUnit();
}

// A plot that stands in the scene but has no model counts as missing, so a result other than null
// has a model.
LandObject* WorldObjectCity::GetLandObject(int id) const {
  for (auto* land : Engine::Scenes::Current().FindAll<LandObject>())
    if (land->Id() == id && land->Model()) return land;
  return nullptr;
}

void WorldObjectCity::InitPost() {
  constexpr int welcome = 1;
  WorldObject::InitPost();
  UIManagerExtension::ShowTutorial(welcome, false);
  SendRankingPreview();
  OpenLobbyAgain();
}

// Opens the team lobby for players who come back from a basketball match.
void WorldObjectCity::OpenLobbyAgain() {
  auto& worlds = WorldManager::Instance();
  // Both conditions are needed, since a `ContentsServer` world can also be for contents other than
  // basketball.
  bool hasPlayed = worlds.PrevWorldType() == Packet::ServerTypeEnum::ContentsServer &&
                   worlds.PrevContentsType() == Packet::MatchingContentsType::Basketball;
  if (hasPlayed)
    Tavi::UIManager::Instance().Push(Tavi::UIUserType::BasketBallTeamLobby, true).Get<UIBasketBallTeamLobby>()->Set();
}

void WorldObjectCity::MoveToPlayerStartPoint() {
  auto* point = PlayerStartPoint();
  // There may be no start point, or the player may not have been added yet; then nothing moves.
  if (!point || !player) return;
  player->GetMovement()->MoveSimpleByPosition(point->Position());
  player->GetMovement()->SetRotation(point->Rotation());
  ResetToDefaultCameraRotation();
}

void WorldObjectCity::MoveToGmStartPoint() {
  if (!player) return;
  player->GetMovement()->MoveSimpleByPosition(gmStartPos);
  ResetToDefaultCameraRotation();
}

void WorldObjectCity::SendRankingPreview(Packet::RankingContentsType type) {
  // An earlier request counts as under way until its subscription is disposed, so repeated calls
  // don't pile up requests.
  bool isOnItsWay = !rankingPreview.IsDisposed();
  bool isBusy = Team.BasketBallMatchingState != MatchingState::NotMached;
  if (isOnItsWay || isBusy || !Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World)) return;
  // The time is only set when an answer arrives. After an error it keeps its old value, and the
  // empty handler lets the city go on without new names.
  rankingPreview.Follow(
      PacketHandlerWorld::RankingPreviewClient(type), [this] { rankingPreviewTime = Engine::Clock::Current().Time(); },
      [](std::exception_ptr) {});
}

}  // namespace Game
