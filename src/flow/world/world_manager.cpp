/*
 * Takes the player from one world to the next and keeps what must outlast the move. The ways in
 * all end in Change, which connects, verifies, asks for the world's data and then calls Arrive or
 * Fail. Arrive starts the scenes; their start-up code hands in the new world through Set and
 * finishes with ChangeWorldPost. The running move is held in "changing", which CancelChangeWorld
 * disposes.
 */
#include "flow/world/world_manager.h"

#include "character/character_object_base.h"
#include "character/character_object_default.h"
#include "core/debugger.h"
#include "core/localization_manager.h"
#include "data/model/land_storage_model.h"
#include "data/model/model_manager.h"
#include "engine/app.h"
#include "engine/timers.h"
#include "flow/city/cbt_event_requests.h"
#include "flow/world/presence.h"
#include "flow/world/world_object.h"
#include "flow/world/world_scenes.h"
#include "housing/land_requests.h"
#include "net/connection_manager.h"
#include "net/error_code.h"
#include "net/packet_handler.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Packet::MatchingContentsType;
using Tavi::ConnectionInfo;
using Tavi::UIManager;

static constexpr auto World = Tavi::ConnectionType::World;

// ---------- the ways to another world ----------

void WorldManager::ChangeWorldFromLoginServer(ServerTypeEnum worldType, MatchingType matchingType,
                                              const ConnectionInfo& connectionInfo) {
  // The connection is known already, so no ServerMoveClient is needed and the move starts at once.
  changing.Follow(Change({worldType, matchingType}, Connection::Return(connectionInfo), 0));
}

void WorldManager::ChangeWorld(ServerTypeEnum worldType, int index) {
  changing = PacketHandlerWorld::ServerMoveClient(worldType, index)
                 .Subscribe(
                     [=, this](const PacketHandlerWorld::ServerMove& move) {
                       using enum PacketHandlerWorld::ServerMoveResult;
                       // Only Success starts a move, and it must bring a connection, as value()
                       // throws without one. AccessDenied shows a notice, and with other results
                       // the player just stays.
                       if (move.result == Success) {
                         currentIndex = index;
                         changing.Follow(Change({worldType, {}}, Connection::Return(move.connection.value()), index));
                       } else if (move.result == AccessDenied) {
                         auto text = Tavi::LocalizationManager::Instance().GetString("ui_land_no_entry");
                         UIManager::Instance().ShowPopupNotice("", text).Subscribe().AddTo(this);
                       }
                     },
                     [](std::exception_ptr) {});
}

void WorldManager::ChangeWorldBuilding(const LandModel& model, int floor) {
  auto& lands = ModelManager::Instance().Lands;
  auto* floors = lands.GetBuildingFloors(model.landId());
  // When the land has no floor list, or its first entry is empty, floor 1 is set before the move
  // is asked for.
  if (!floors || !floors->front()) lands.SetFloor(model.landId(), 1, "", true);
  ChangeWorld(ServerTypeEnum::BuildingServer, model.GetWorldIndex(floor));
}

void WorldManager::ChangeWorldForBasketBall(const ConnectionInfo& connectionInfo) {
  // Has to happen now: Arrive lets go of the old world and changes the type under which the point
  // is filed.
  SetLastPlayerPoint();
  changing.Follow(Change({ServerTypeEnum::ContentsServer, MatchingContentsType::Basketball},
                         Connection::Return(connectionInfo), 0));
}

void WorldManager::CancelChangeWorld() {
  current = {ServerTypeEnum::LoginServer, {}};
  previous = {};
  // Disposing a move halfway runs the Finally in Change, which clears isChangingWorld and lets the
  // schedule run again. Changed comes last, so its listeners already find LoginServer as the
  // current place.
  changing.Dispose();
  Changed.OnNext();
}

// ---------- the way itself ----------

static bool IsBasketball(WorldManager::ServerTypeEnum type, const WorldManager::MatchingType& contents) {
  // An empty contents value compares as unequal, so this is false without a throw.
  return type == Packet::ServerTypeEnum::ContentsServer && contents == MatchingContentsType::Basketball;
}

// Before a race, the screen that found the other drivers stays until the scenes load.
static bool IsDelayedLoadingUI(WorldManager::ServerTypeEnum type, const WorldManager::MatchingType& contents) {
  // For ContentsServer the contents must be given, because value() throws on an empty one. Other
  // types never get that far.
  return type == Packet::ServerTypeEnum::ContentsServer && contents.value() != MatchingContentsType::Basketball;
}

static void ShowLoadingUI(bool isBasketball) {
  auto id = isBasketball ? Tavi::UIUserType::LoadingBasketBall : Tavi::UIUserType::Loading;
  UIManager::PrepareLoading(UIManager::Instance().Push(id, true));
}

// Each step waits a little so that the bar can be seen to move. The three calls in Change add 3 ×
// 0.2 = 0.6 to a move.
static Observable<Unit> Progress(float rate) {
  constexpr double pause = 0.2;
  UIManager::SetLoadingProgressRate(rate);
  return Engine::After(pause);
}

void WorldManager::Begin(const Whereabouts& target) {
  if (!IsDelayedLoadingUI(target.type, target.contents)) ShowLoadingUI(IsBasketball(target.type, target.contents));
  EnableSchedule(false);
  isChangingWorld = true;
  // SetBuildingInfo throws while an older answer is held, so what the last building left behind
  // must go first.
  buildingInfo = nullptr;
}

Observable<Unit> WorldManager::Change(Whereabouts target, Connection connection, int index) {
  // Both values are shared because the steps run long after this function has returned. isOver
  // tells Finally whether Arrive or Fail has already taken charge.
  auto isOver = std::make_shared<bool>(false);
  auto info = std::make_shared<std::optional<ConnectionInfo>>();
  return Observable<Unit>::Return({})
      .Then([=, this] {
        Begin(target);
        // The connection is awaited only after Begin, so the loading screen is up before the
        // network is used.
        return connection;
      })
      .Then([=](const ConnectionInfo& given) {
        *info = given;
        return Progress(0.2f);
      })
      .Then([=] { return Tavi::ConnectionManager::Instance().Connect(World, **info); })
      .Then([] { return Progress(0.4f); })
      .Then([=] { return Tavi::PacketHandler::UserConnectVerifyClient(World, (*info)->AccessToken); })
      .Then([] { return Progress(0.6f); })
      .Then([=, this] { return RequestWorldInfo(target.type); })
      .Tap([=, this] {
        *isOver = true;
        // If this throws, Catch below passes the error to Fail.
        Arrive(target, index);
      })
      .Catch([=, this](std::exception_ptr error) {
        *isOver = true;
        Fail(error);
        // The error has been dealt with, so the stream ends without a value and the subscriber
        // hears nothing of it.
        return Observable<Unit>::Empty();
      })
      .Finally([=, this] {
        // Only a move that was cut off goes past this line. The old world is then still current,
        // and its schedule must run again.
        if (*isOver) return;
        EnableSchedule(true);
        isChangingWorld = false;
      });
}

// The requests run one after the other. A first arrival in WorldServer asks for user info, lands
// and the referral code; a later one asks only for the last two, as the model is filled by then.
Observable<Unit> WorldManager::RequestWorldInfo(ServerTypeEnum toType) {
  auto requests = Observable<Unit>::Return({});
  if (toType != ServerTypeEnum::CharCreateScene && !ModelManager::Instance().IsInitialized())
    requests = requests.Then(PacketHandlerWorld::UserInfoClient);
  if (toType == ServerTypeEnum::WorldServer)
    requests = requests.Then(PacketHandlerWorld::Land::LandListInfoClient)
                   .Then(PacketHandlerWorld::CBTEvent::BetaReferralCodeCheckClient);
  if (toType == ServerTypeEnum::BuildingServer)
    requests = requests.Then(PacketHandlerWorld::Building::BuildingInfoClient);
  return requests;
}

void WorldManager::Arrive(const Whereabouts& target, int index) {
  // A race kept its own screen until now, so the loading screen that Begin left out is shown here.
  if (IsDelayedLoadingUI(target.type, target.contents)) ShowLoadingUI(false);
  previous = std::exchange(current, target);
  // Until the new scene calls Set there is no current world, and schedule calls do nothing.
  currentWorld = nullptr;
  isChangingWorld = false;
  // The match takes the last step itself, when all players are there.
  UIManager::SetLoadingProgressRate(IsBasketball(current.type, current.contents) ? 0.9f : 1);
  // The loading belongs to the app, not to the old scene that it replaces nor to "changing".
  WorldScenes::Load(target.type, target.contents, index)
      .Subscribe([] {},
                 [](std::exception_ptr error) {
                   Tavi::Debugger::LogException(error);
                   ShowChangeError();
                 })
      .AddTo(Engine::App::Current());
}

void WorldManager::Fail(std::exception_ptr error) {
  Tavi::Debugger::LogException(error);
  isChangingWorld = false;
  ShowChangeError();
}

// Also called from a scene's start-up, so it relies on no move being under way. Connections and
// loading screen go first, then the error is shown.
void WorldManager::ShowChangeError() {
  Tavi::ConnectionManager::Instance().CloseAll();
  UIManager::DestroyLoading();
  auto& ui = UIManager::Instance();
  // A scene that broke off early has no screens yet.
  if (!ui.FindUI(Tavi::UISystemType::PopupNotice)) ui.Init();
  ui.ShowUnknownError(true, int(Tavi::ErrorCode::World_ErrorInChangeWorld));
}

Observable<Unit> WorldManager::ChangeWorldPost() {
  // The loading screen goes when the server has confirmed, except in basketball, where the match
  // ends it.
  return Tavi::PacketHandler::UserConnectDoneClient(World).Tap([this] {
    if (!IsBasketball(current.type, current.contents)) UIManager::DestroyLoading();
  });
}

// ---------- what is kept between worlds ----------

void WorldManager::Set(WorldObject& world) { currentWorld = world; }
WorldObject* WorldManager::CurrentWorld() const { return currentWorld; }

void WorldManager::SetLastPlayerPoint() {
  auto* player = currentWorld ? currentWorld->GetPlayer() : nullptr;
  // Without a world or a player nothing is written, and an older point stays.
  if (player) SetLastPlayerPoint(player->Object().Position(), player->Object().Rotation().Euler().y);
}

void WorldManager::SetLastPlayerPoint(const Engine::Vector3& position, float angle) {
  // One point for each world type: leaving the city twice keeps the second, and all buildings
  // share one.
  lastPlayerPoint[current.type] = {position, angle};
}

std::optional<WorldManager::PlayerPoint> WorldManager::GetLastPlayerPoint(ServerTypeEnum worldType) const {
  auto found = lastPlayerPoint.find(worldType);
  // The caller gets a copy, or nothing when no point was ever kept for that type.
  return found == lastPlayerPoint.end() ? std::nullopt : std::optional(found->second);
}

void WorldManager::SetBuildingInfo(std::shared_ptr<const Packet::BuildingInfoServer> info) {
  if (buildingInfo) throw std::logic_error("a building's answer is waiting already");
  buildingInfo = std::move(info);
}

void WorldManager::RegisterSchedule(float durationSec, const void* owner, std::function<void()> action) {
  // Without a world the action is dropped, not kept for the next one.
  if (currentWorld) currentWorld->RegisterSchedule(durationSec, owner, std::move(action));
}
void WorldManager::UnregisterSchedule(const void* owner) {
  if (currentWorld) currentWorld->UnregisterSchedule(owner);
}
void WorldManager::EnableSchedule(bool enable) {
  if (currentWorld) currentWorld->IsEnabledSchedule = enable;
}

// Null before there is a manager, between two worlds and before the player is created, so callers
// must check.
CharacterObjectDefault* Player() {
  auto* world = WorldManager::IsInstantiated() ? WorldManager::Instance().CurrentWorld() : nullptr;
  return world ? world->GetPlayer<CharacterObjectDefault>() : nullptr;
}

}  // namespace Game
