/*
 * Keeps this phone and the world server in agreement about who is in the world, where they are and
 * what they do. Requests return an observable that updates the local models or the player when the
 * reply comes, and notices are sent without a reply. HandlePresence registers the pushes, which
 * are applied to the characters of the current world. MoveClientNotify and OnMove share the list
 * of sent reports, by which a phone recognises its own reports when they come back.
 */
#include "game/world/presence.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "core/debugger.h"
#include "core/scene_startup.h"
#include "engine/class_wide.h"
#include "game/character/character_controller_network.h"
#include "game/character/character_object_default.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "game/startup/account_manager.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/connection_manager.h"
#include "net/error_code.h"
#include "net/packet_extension.h"
#include "net/packet_handler.h"
#include "net/push_handlers.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/social.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Tavi::PacketBuilder;
using Tavi::PacketHandler;
using Tavi::PacketExtension::CreatePacketVector3;
using Tavi::PacketExtension::CreatePacketVector4;
using Tavi::PacketExtension::IsFinite;
using Tavi::PacketExtension::ToQuaternion;
using Tavi::PacketExtension::ToVector3;

static constexpr auto World = Tavi::ConnectionType::World;

// ---------- requests ----------

Observable<Unit> PacketHandlerWorld::UserInfoClient() {
  return PacketHandler::Send<Packet::UserInfoServer>(World, Packet::CreateUserInfoClient)
      .Map([](const auto& reply) {
        // Fills the models before the value is passed on, so subscribers can already read them.
        ModelManager::Instance().Init(*reply, AccountManager::Instance().UserIdx);
        return Unit();
      })
      .TapError(Tavi::LogError);
}

Observable<PacketHandlerWorld::ServerMove> PacketHandlerWorld::ServerMoveClient(Packet::ServerTypeEnum worldType,
                                                                                int index) {
  auto build = [=](PacketBuilder& builder) { return Packet::CreateServerMoveClient(builder, worldType, index); };
  return PacketHandler::Send<Packet::ServerMoveServer>(World, build)
      .Map([](const auto& reply) {
        ServerMove move{ServerMoveResult(reply->Result()), {}};
        // The connection stays empty if the reply brings no address, so callers must check it
        // before use.
        if (auto* info = reply->ConnectInfo()) move.connection.emplace(*info);
        return move;
      })
      .TapError(Tavi::LogError);
}

// The player wanted to end an action, but there was no connection. Asks again as soon as it is back.
static void StopWhenReconnected() {
  auto& connections = Tavi::ConnectionManager::Instance();
  auto* player = Player();
  // If the connection is still verified, the request failed for another reason, and asking again
  // is not planned here.
  if (!player || connections.IsVerified(World)) return;
  auto stop = [player] { player->Action().AskToEnd(); };
  // Passes over the first value and asks once at the second. Bound to the player's action, so the
  // captured pointer isn't used after that has gone.
  connections.Changed.Observe().Skip(1).First().Subscribe(stop).AddTo(player->Action());
}

Observable<bool> PacketHandlerWorld::CharacterActionClient(Packet::CharacterActionType type,
                                                           Engine::SceneObject* target, std::int64_t targetId,
                                                           bool blocksInput) {
  auto build = [=](PacketBuilder& builder) { return Packet::CreateCharacterActionClient(builder, type, targetId); };
  auto waiting = blocksInput ? Tavi::Waiting::Blocking : Tavi::Waiting::NoBlocking;
  return PacketHandler::Send<Packet::CharacterActionServer>(World, build, waiting)
      .Map([=, target = Engine::Ref<Engine::SceneObject>(target)](const auto& reply) {
        // The player is looked up anew and the target is held as a Ref, since either may have gone
        // by the time the reply comes.
        auto* player = Player();
        // The action starts on this phone only after the server has agreed. A refusal changes
        // nothing here and reaches the caller as false.
        if (reply->Result() && player) player->Action().Action(type, 0, target, targetId);
        return reply->Result();
      })
      .TapError([type](std::exception_ptr error) {
        Tavi::LogError(error);
        // Only the end of an action is asked for again, as the player would otherwise stay stuck
        // in it. A failed start is simply dropped.
        if (type == Packet::CharacterActionType::None) StopWhenReconnected();
      });
}

static void ApplyGMCommand(Packet::GmCommandType type, int result) {
  constexpr int done = 1, gold = 101, gem = 201, present = 100;
  // Any result but 1 shows the error and leaves the models as they are.
  if (result != done)
    return Tavi::UIManager::Instance().ShowServerError(false, int(Tavi::ErrorCode::World_QaCommandFail));
  switch (type) {
    case Packet::GmCommandType::Costume:
    case Packet::GmCommandType::Furniture:
    case Packet::GmCommandType::IncreaseMaterial:
      // These commands restart the game instead of changing the local models.
      Tavi::SceneStartup::RestartGame();
      break;
    case Packet::GmCommandType::IncreaseGold:
      // Adds 100 to the local count of item 101 without asking the server for the new total, so
      // the number must match what the server grants.
      ModelManager::Instance().Items().IncreaseCount(gold, present);
      break;
    case Packet::GmCommandType::IncreaseGem:
      ModelManager::Instance().Items().IncreaseCount(gem, present);
      break;
    default:
      break;
  }
}

Observable<Unit> PacketHandlerWorld::GMCommandClient(Packet::GmCommandType type) {
  auto build = [=](PacketBuilder& builder) { return Packet::CreateGMCommandClient(builder, type); };
  return PacketHandler::Send<Packet::GMCommandServer>(World, build)
      .Map([=](const auto& reply) {
        ApplyGMCommand(type, reply->Result());
        return Unit();
      })
      .TapError(Tavi::LogError);
}

// ---------- notices ----------

void PacketHandlerWorld::UserInitPositionClientNotify(const Engine::Vector3& position,
                                                      const Engine::Quaternion& rotation) {
  PacketHandler::Post(World, [=](PacketBuilder& builder) {
    auto place = CreatePacketVector3(position);
    auto turn = CreatePacketVector4(rotation);
    return Packet::CreateUserInitPositionClientNotify(builder, &place, &turn);
  });
}

namespace {

// What tells a position report from all others. Two phones may report the same bot in the same millisecond.
struct ReportKey {
  // All three fields must match. Reports with the same user and time but different positions count
  // as different, so another phone's report isn't mistaken for an echo.
  int user;
  std::int64_t time;
  Engine::Vector3 position;
  bool operator==(const ReportKey&) const = default;
};

}  // namespace

// The last reports that this phone has sent.
static std::deque<ReportKey>& SentReports() { return Engine::ClassWide<std::deque<ReportKey>>(); }

static void Remember(const ReportKey& report) {
  // Six characters for ten seconds make 600 at ten reports a second each. The 601st pushes out the
  // oldest, and an echo of that one would then look like another phone's report.
  constexpr std::size_t most = 600;  // ten seconds of a player and five bots
  auto& sent = SentReports();
  sent.push_back(report);
  if (sent.size() > most) sent.pop_front();
}

void PacketHandlerWorld::MoveClientNotify(const CharacterMovementBase& movement, bool isStop) {
  auto* world = WorldManager::Instance().CurrentWorld();
  // Only a world that forbids it stops the report. Without a current world, the report is still
  // sent.
  if (world && !world->CanMoveNotify()) return;
  auto& object = movement.Object();
  // Time and position are read once and used for both the list and the packet. Reading them again
  // for the packet could give other values, and the echo would no longer match.
  ReportKey report{movement.Parent()->Model()->UserIdx, WorldManager::Instance().ServerTime.CurrentTimeMilliSec(),
                   object.Position()};
  // Remembered before it is sent, so the entry is there however soon the echo arrives.
  Remember(report);
  // Captures by reference, unlike the other builders, and so relies on the packet being built
  // before Post returns.
  PacketHandler::Post(World, [&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(report.position), velocity = CreatePacketVector3(movement.Velocity);
    auto rotation = CreatePacketVector4(object.Rotation());
    return Packet::CreateMoveClientNotify(builder, report.user, report.time, &position, isStop, &velocity, &rotation,
                                          movement.MovingAnimSpeedRate, movement.CurrentMoveState());
  });
}

// ---------- pushes ----------

static constexpr float MilliSec = 0.001f;

// Null while there is no world, so each handler checks the result before using it.
static WorldObject* CurrentWorld() { return WorldManager::Instance().CurrentWorld(); }

// Many players may arrive in the city at once, so only a few are created in each frame. In matches and races, all
// players appear at once, in the same frame in which the next packets set their stats.
static void PaceArrivals() {
  if (WorldManager::Instance().CurrentWorldType() != Packet::ServerTypeEnum::WorldServer) return;
  constexpr int inOneFrame = 4;
  struct Arrivals {
    int count = 0;
  };
  auto client = Tavi::ConnectionManager::Instance().Get(World);
  // Counts on from one arrival to the next: the 4th, 8th and 12th make the connection rest until
  // the next frame, and those between pass straight through.
  if (++Engine::ClassWide<Arrivals>().count % inOneFrame == 0 && client) client->RestUntilNextFrame();
}

static void OnMoveIn(const Packet::MoveInServerNotify& packet) {
  PaceArrivals();
  auto* world = CurrentWorld();
  // Without a world nothing is spawned. A character of another type is spawned, but gets no
  // action.
  auto* character = world ? dynamic_cast<CharacterObjectDefault*>(world->SpawnCharacter(packet)) : nullptr;
  if (character)
    character->Action().ActionFromServer(packet.ActionType(), float(packet.ActionElapsedMsec()) * MilliSec,
                                         packet.ActionTargetIndex());
}

static void OnMove(const Packet::MoveServerNotify& packet) {
  // Some servers also send a report back to the phone that it came from. Only another phone's report means that this
  // one doesn't control the bot any more.
  ReportKey report{packet.UserIndex(), packet.TimeMsec(), Tavi::PacketExtension::Read(packet.Position())};
  // Must come before LetGo, or the phone would give up its own bot on hearing its own report.
  if (std::ranges::count(SentReports(), report) > 0) return;
  auto* world = CurrentWorld();
  auto* character = world ? world->GetCharacter(packet.UserIndex()) : nullptr;
  auto* steering = character ? character->GetMovement()->GetController<CharacterControllerPlayerAI>() : nullptr;
  // Control is given up even if the report turns out to be unusable below, since its arrival alone
  // shows that another phone is steering.
  if (steering) steering->LetGo();
  // Looked up after LetGo, so it reflects the state after control was given up. Without a network
  // controller, the report has no further effect.
  auto* controller = character ? character->GetMovement()->GetController<CharacterControllerNetwork>() : nullptr;
  if (!controller || !packet.Position() || !packet.Rotation() || !packet.Velocity()) return;
  // A single NaN or infinite number would spread through all later calculations of the movement,
  // so the whole report is dropped.
  if (!IsFinite(*packet.Position()) || !IsFinite(*packet.Rotation()) || !IsFinite(*packet.Velocity()) ||
      !std::isfinite(packet.AnimSpeedRate()))
    return;
  // Milliseconds become seconds in double precision: 1500 gives 1.5. A float would lose the
  // fractions of a large server time.
  controller->MoveSync(packet.IsStop(), double(packet.TimeMsec()) / 1000, ToVector3(*packet.Position()),
                       ToQuaternion(*packet.Rotation()), ToVector3(*packet.Velocity()), packet.State(),
                       packet.AnimSpeedRate());
}

static void OnAction(const Packet::CharacterActionServerNotify& packet) {
  auto* world = CurrentWorld();
  auto* character = world ? world->GetCharacter<CharacterObjectDefault>(packet.UserIndex()) : nullptr;
  if (character)
    character->Action().ActionFromServer(packet.Type(), float(packet.ElapsedMsec()) * MilliSec, packet.TargetIndex());
}

static void OnContents(const Packet::UserContentsInitServerNotify& packet) {
  auto* world = CurrentWorld();
  if (!world || !packet.List()) return;
  // One packet covers many players. Those who aren't in this world, or whose model isn't of the
  // type for other players, are skipped one by one without stopping the rest.
  for (auto* info : *packet.List()) {
    auto* character = world->GetCharacter(info->UserIndex());
    auto* contents =
        character ? dynamic_cast<CharacterContentsStorageModelOther*>(character->Model()->ContentsStorageModel.get())
                  : nullptr;
    if (contents) contents->InitDelayed(packet.ContentsType(), *info);
  }
}

// The handlers hold no world but look up the current one for each packet, so they remain valid
// after a world change.
void HandlePresence() {
  Tavi::OnPush<Packet::MoveInServerNotify>([](auto& packet) { OnMoveIn(*packet); });
  Tavi::OnPush<Packet::MoveOutServerNotify>([](auto& packet) {
    if (auto* world = CurrentWorld()) world->DespawnCharacter(packet->UserIndex());
  });
  Tavi::OnPush<Packet::MoveServerNotify>([](auto& packet) { OnMove(*packet); });
  Tavi::OnPush<Packet::CharacterActionServerNotify>([](auto& packet) { OnAction(*packet); });
  Tavi::OnPush<Packet::UserContentsInitServerNotify>([](auto& packet) { OnContents(*packet); });
  Tavi::OnPush<Packet::ServerMoveServerNotify>([](auto& packet) {
    auto& ui = Tavi::UIManager::Instance();
    // Takes down a waiting screen first, so that it doesn't remain while the message about the
    // move is shown.
    if (ui.WaitingUICount() > 0) ui.BackWaiting(false);
    UIManagerExtension::Instance().ShowWorldMoveMessage(packet->ServerType());
  });
}

}  // namespace Game
