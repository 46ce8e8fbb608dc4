/*
 * Takes the player from one world to the next. The entry points differ in where the connection
 * info comes from, but they all end in `Change`, which connects, verifies the user, sends the
 * world's requests and hands over to `Arrive`, where the scenes begin to load. The new world then
 * announces itself with `Set`, and `ChangeWorldPost` tells the server that it is ready. `changing`
 * holds the steps up to `Arrive` and `loadingScenes` the rest, so stopping a change completely
 * means disposing both. Errors from either end in `Fail`.
 */
#include "game/world/world_manager.h"

#include "core/debugger.h"
#include "core/scene_startup.h"
#include "engine/timers.h"
#include "game/character/character_object_base.h"
#include "game/character/character_object_default.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/lobby/matching_requests.h"
#include "game/world/presence.h"
#include "game/world/world_kinds.h"
#include "game/world/world_object.h"
#include "net/connection_manager.h"
#include "net/error_code.h"
#include "net/packet_handler.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Packet::MatchingContentsType;
using Tavi::ConnectionInfo;
using Tavi::UIManager;

static constexpr auto World = Tavi::ConnectionType::World;

// ---------- entry points ----------

void WorldManager::ChangeWorldFromLoginServer(ServerTypeEnum worldType, MatchingType matchingType,
                                              const ConnectionInfo& connectionInfo) {
  changing.Follow(Change({worldType, matchingType}, Connection::Return(connectionInfo), 0));
}

void WorldManager::ChangeWorld(ServerTypeEnum worldType, int index, std::function<void()> onRefused) {
  // A second request would take the answer to the first one for its own, and lead into the wrong world.
  if (std::exchange(isAsking, true)) return;
  changing = PacketHandlerWorld::ServerMoveClient(worldType, index)
                 .Finally([this] { isAsking = false; })
                 .Subscribe(
                     [=, this](const PacketHandlerWorld::ServerMove& move) {
                       using enum PacketHandlerWorld::ServerMoveResult;
                       if (move.result == Success) {
                         currentIndex = index;
                         changing.Follow(Change({worldType, {}}, Connection::Return(move.connection.value()), index));
                       } else if (onRefused) {
                         // The caller's handler replaces the popup, even if the reason is a lack
                         // of access.
                         onRefused();
                       } else if (move.result == AccessDenied) {
                         auto text = GetString("ui_land_no_entry");
                         UIManager::Instance().ShowPopupNotice("", text).Subscribe().AddTo(this);
                       }
                     },
                     [onRefused](std::exception_ptr) {
                       if (onRefused) onRefused();
                     });
}

void WorldManager::ChangeWorldBuilding(const LandModel& model, int floor) {
  auto& lands = ModelManager::Instance().Lands;
  auto* floors = lands.GetBuildingFloors(model.landId());
  // Floor 1 is set before the move if the building has no list of floors or its first entry is
  // empty.
  if (!floors || !floors->front()) lands.SetFloor(model.landId(), 1, "", true);
  ChangeWorld(ServerTypeEnum::BuildingServer, model.GetWorldIndex(floor));
}

void WorldManager::ChangeWorldForBasketBall(const ConnectionInfo& connectionInfo) {
  // Must come before the change, because the point is read from the current world and stored under
  // its type, and `Arrive` replaces both.
  SetLastPlayerPoint();
  changing.Follow(Change({ServerTypeEnum::ContentsServer, MatchingContentsType::Basketball},
                         Connection::Return(connectionInfo), 0));
}

void WorldManager::ChangeWorldForMatch(Packet::ContentsType contentsType, int contentsPosition, int mode) {
  auto type = TypeDesign::GetMatchingType(contentsType);
  // The matchmaking request takes the place of ready connection info. `Change` runs `Begin` first
  // and then waits for the answer, so schedules are already paused while the server looks for
  // players.
  changing.Follow(Change({ServerTypeEnum::ContentsServer, type},
                         PacketHandlerWorld::MatchingRequestClient(type, contentsPosition, mode), 0));
}

void WorldManager::CancelChangeWorld() {
  // Used up by the next `Arrive`, which then records the login server as the previous world.
  countsAsLogin = true;
  // Has to be checked before `Dispose`, which leads to the `Finally` step of `Change` that clears
  // the flag. After `Arrive` the flag is already false, so a late cancel leaves the loading screen
  // alone.
  if (isChangingWorld) UIManager::DestroyLoading();
  changing.Dispose();
  Changed.OnNext();
}

void WorldManager::GiveUpChange() {
  changing.Dispose();
  loadingScenes.Dispose();
  if (auto* startup = Engine::Scenes::Current().FindFirst<Tavi::SceneStartup>()) startup->GiveUp();
  UIManager::DestroyLoading();
  // If the scene was given up early, it has no screens yet.
  if (!UIManager::Instance().TopUI().Value()) UIManager::Instance().Init();
}

// ---------- the change of worlds ----------

static void ShowLoadingUI(const WorldKind& kind) {
  UIManager::PrepareLoading(UIManager::Instance().Push(kind.loadingScreen, true));
}

static Observable<Unit> Progress(float rate) {
  constexpr double pause = 0.2;
  UIManager::SetLoadingProgressRate(rate);
  return Engine::After(pause);
}

// Chains the requests so that each is sent after the one before has been answered. A kind that
// needs the user and has two requests sends three, with the user's data first; if that data is
// already there, it sends two. With nothing to send, the result comes at once.
static Observable<Unit> RequestWorldInfo(const WorldKind& kind) {
  auto requests = Observable<Unit>::Return({});
  if (kind.needsUser && !ModelManager::Instance().IsInitialized())
    requests = requests.Then(PacketHandlerWorld::UserInfoClient);
  for (auto& request : kind.requests) requests = requests.Then(request);
  return requests;
}

void WorldManager::Begin(const WorldKind& kind) {
  if (!kind.showsLoadingLate) ShowLoadingUI(kind);
  // Acts on the world that the player is leaving, since `currentWorld` is replaced only in
  // `Arrive`.
  EnableSchedule(false);
  isChangingWorld = true;
  // Done before connecting, so that answers left from an earlier change can't be taken for those
  // of the new world, or block their codes in `AddDelayedResponse`.
  delayedResponses.clear();
}

// Runs the steps one after the other, with the progress going from 0.2 to 0.4 and 0.6 before
// `Arrive` sets the last value. `info` is shared because two later steps need what an earlier one
// received. `isOver` tells the final step whether the change ended by itself, by arriving or
// failing, or was cancelled.
Observable<Unit> WorldManager::Change(Whereabouts target, Connection connection, int index) {
  auto isOver = std::make_shared<bool>(false);
  auto info = std::make_shared<std::optional<ConnectionInfo>>();
  return Observable<Unit>::Return({})
      .Then([=, this] {
        Begin(WorldKinds::Get(target.type, target.contents));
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
      .Then([=] { return RequestWorldInfo(WorldKinds::Get(target.type, target.contents)); })
      .Tap([=, this] {
        *isOver = true;
        Arrive(target, index);
      })
      .Catch([=, this](std::exception_ptr error) {
        *isOver = true;
        // `Fail` disposes `changing`, which holds this very chain. `isOver` is therefore set
        // first, or the final step would treat the failure as a cancel.
        Fail(error);
        // The error has been dealt with, so the chain ends without a value instead of passing it
        // on.
        return Observable<Unit>::Empty();
      })
      .Finally([=, this] {
        // Past this line the change was cancelled: the player stays in the old world, whose
        // schedules have to go on.
        if (*isOver) return;
        EnableSchedule(true);
        isChangingWorld = false;
      });
}

void WorldManager::Arrive(const Whereabouts& target, int index) {
  auto& kind = WorldKinds::Get(target.type, target.contents);
  if (kind.showsLoadingLate) ShowLoadingUI(kind);
  // Reads the flag and clears it, so a cancel affects one arrival only. This has to come before
  // `current` is overwritten, as it is the normal source of `previous`.
  previous = std::exchange(countsAsLogin, false) ? Whereabouts{ServerTypeEnum::LoginServer, {}} : current;
  current = target;
  // Until the new world calls `Set`, there is no current world: `CurrentWorld` returns null and
  // new schedules are dropped.
  currentWorld = nullptr;
  isChangingWorld = false;
  // A world that closes the loading screen itself starts at 0.9, which leaves it the last step.
  UIManager::SetLoadingProgressRate(kind.hidesLoadingItself ? 0.9f : 1);
  // Kept apart from `changing`, whose chain ends with this method. Errors while loading therefore
  // need their own way to `Fail`.
  loadingScenes =
      WorldKinds::LoadScenes(kind, index).Subscribe([] {}, [this](std::exception_ptr error) { Fail(error); });
}

void WorldManager::Fail(std::exception_ptr error) {
  Tavi::Debugger::LogException(error);
  // Needed here because the final step of `Change` skips failures, and the loading of scenes has
  // no such step.
  isChangingWorld = false;
  ShowChangeError();
}

void WorldManager::ShowChangeError() {
  Tavi::ConnectionManager::Instance().CloseAll();
  GiveUpChange();
  UIManager::Instance().ShowUnknownError(true, int(Tavi::ErrorCode::World_ErrorInChangeWorld));
}

Observable<Unit> WorldManager::ChangeWorldPost() {
  // The loading screen stays until the server has answered. The kind is looked up through
  // `current`, so `Arrive` must have run.
  return Tavi::PacketHandler::UserConnectDoneClient(World).Tap([this] {
    if (!WorldKinds::Get(current.type, current.contents).hidesLoadingItself) UIManager::DestroyLoading();
  });
}

// ---------- what is kept between worlds ----------

void WorldManager::Set(WorldObject& world) { currentWorld = world; }
WorldObject* WorldManager::CurrentWorld() const { return currentWorld; }

void WorldManager::SetLastPlayerPoint() {
  auto* player = currentWorld ? currentWorld->GetPlayer() : nullptr;
  if (player) SetLastPlayerPoint(player->Object().Position(), player->Object().Rotation().Euler().y);
}

void WorldManager::SetLastPlayerPoint(const Engine::Vector3& position, float angle) {
  // There is one point for each server type, and a newer one replaces it. Worlds on the same type
  // of server share it, whatever their contents.
  lastPlayerPoint[current.type] = {position, angle};
}

std::optional<WorldManager::PlayerPoint> WorldManager::GetLastPlayerPoint(ServerTypeEnum worldType) const {
  auto found = lastPlayerPoint.find(worldType);
  return found == lastPlayerPoint.end() ? std::nullopt : std::optional(found->second);
}

void WorldManager::AddDelayedResponse(int packetCode, std::shared_ptr<const void> response) {
  // The type of the answer is lost in `const void`, so whoever takes it must know from the code
  // what to cast it to.
  if (!delayedResponses.emplace(packetCode, std::move(response)).second)
    throw std::logic_error("such an answer is waiting already");
}
std::shared_ptr<const void> WorldManager::TryRemoveDelayedResponse(int packetCode) {
  // `extract` also removes the entry, so a second call with the same code returns null.
  auto waiting = delayedResponses.extract(packetCode);
  return waiting ? waiting.mapped() : nullptr;
}

void WorldManager::RegisterSchedule(float durationSec, const void* owner, std::function<void()> action) {
  // Without a current world the action is dropped, not kept for the next one.
  if (currentWorld) currentWorld->RegisterSchedule(durationSec, owner, std::move(action));
}
void WorldManager::UnregisterSchedule(const void* owner) {
  if (currentWorld) currentWorld->UnregisterSchedule(owner);
}
void WorldManager::EnableSchedule(bool enable) {
  if (currentWorld) currentWorld->IsEnabledSchedule = enable;
}

CharacterObjectDefault* Player() {
  // Asks first whether the manager exists, so callers get null instead of reaching for an instance
  // that isn't there.
  auto* world = WorldManager::IsInstantiated() ? WorldManager::Instance().CurrentWorld() : nullptr;
  return world ? world->GetPlayer<CharacterObjectDefault>() : nullptr;
}

}  // namespace Game
