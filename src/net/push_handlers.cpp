/*
 * Decides which connection and feature each push belongs to, and passes it to the feature's
 * handler. A PacketHandler registers the routes of its own connection when it is constructed, but
 * looks up the feature's handler only when a push arrives. So features can fill in their handlers
 * after the connection exists, as long as they do it before the first such push.
 */
#include "net/push_handlers.h"

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/class_wide.h"
#include "engine/log.h"
#include "net/schema/packet.h"

namespace Tavi {

namespace {

// Groups pushes, so that the connection and the name are written once for each group. AllRoutes
// flattens the groups.
struct Feature {
  ConnectionType connection;
  const char* name;
  std::vector<Packet::PacketCode> pushes;
};

// A code may appear only once for each connection, because PacketHandler's constructor registers
// each route and Register throws on a duplicate.
std::vector<PushRoute> AllRoutes() {
  using enum Packet::PacketCode;
  const Feature features[] = {
      {ConnectionType::World,
       "world",
       {UserContentsInitServerNotify, CharacterActionServerNotify, MoveInServerNotify, MoveOutServerNotify,
        MoveServerNotify, ServerMoveServerNotify}},
      {ConnectionType::World,
       "basketball",
       {BasketballInitServerNotify,
        BasketballPlayResetServerNotify,
        BasketballGoalServerNotify,
        BasketballTimeOverServerNotify,
        BasketballEndServerNotify,
        BasketballAttackTimeClearServerNotify,
        BasketballBallClearServerNotify,
        BasketballErrorServerNotify,
        BasketballPoseChangeServerNotify,
        BasketballShootServerNotify,
        BasketballShootFakeServerNotify,
        BasketballCatchLooseBallServerNotify,
        BasketballCatchLooseBallDivingServerNotify,
        BasketballBlockingServerNotify,
        BasketballReboundServerNotify,
        BasketballReboundResultServerNotify,
        BasketballPassServerNotify,
        BasketballStealServerNotify,
        BasketballKnockBackServerNotify,
        BasketballPenetrationServerNotify,
        BasketballPenetrationMoveServerNotify,
        BasketballAnkleBreakServerNotify,
        BasketballScreenServerNotify,
        BasketballScreenFailServerNotify,
        BasketballScreenCollisionServerNotify,
        BasketballPivotRotationServerNotify,
        BasketballPostupAttackServerNotify,
        BasketballPostupDefendServerNotify,
        BasketballPostupActionServerNotify,
        BasketballBoxoutServerNotify,
        BasketballInterceptServerNotify,
        BasketballPassRequestServerNotify,
        BasketballMarkServer,
        BasketballMarkServerNotify,
        ContentsAISettingServerNotify}},
      {ConnectionType::World,
       "lobby",
       {BasketballMatchingPositionChangeServerNotify, BasketballMatchingReadyServerNotify,
        BasketballMatchingReadyOutServerNotify, BasketballMatchingDoneServerNotify,
        BasketballMatchingResponseServerNotify}},
      {ConnectionType::World, "ranking", {RankingUserServerNotify}},
      {ConnectionType::World, "festival", {BetaEventPointContentsGetServerNotify}},
      {ConnectionType::World, "character", {CharacterAppearanceChangeServerNotify, CharacterStyleChangeServerNotify}},
      {ConnectionType::World, "racing", {RacingInitServerNotify}},
      {ConnectionType::World,
       "housing",
       {HouseChangeWarpRequestServerNotify, HouseChangeWarpServerNotify, LandUpdateListServerNotify,
        BuildingOwnedChangeServerNotify, BuildingChangeWarpRequestServerNotify}},
      {ConnectionType::Chatting, "chat", {UserChatNotifyServer}},
  };
  // Each push becomes a route of its own: the six of "world" give six routes with the same
  // connection and name, and the single one of "ranking" gives one.
  std::vector<PushRoute> all;
  for (auto& feature : features)
    for (auto code : feature.pushes) all.push_back({int(code), feature.connection, feature.name});
  return all;
}

}  // namespace

std::span<const PushRoute> PushRoutes() {
  // Built on the first call and never changed afterwards. PacketHandler keeps references to single
  // routes in its handlers, so the vector must neither grow nor be replaced.
  static const auto all = AllRoutes();
  return all;
}

PushHandlers& PushHandlers::Current() { return Engine::ClassWide<PushHandlers>(); }

void PushHandlers::Fill(int code, PushHandler handler) {
  // `emplace` leaves an existing handler in place and reports false, so a second Fill for a code
  // throws instead of replacing the first. The empty handler that Handle stores counts as an
  // existing one too.
  if (!handlers.emplace(code, std::move(handler)).second)
    throw std::logic_error(std::string(PacketName(code)) + " has a handler already");
}

void PushHandlers::Handle(const PushRoute& route, const Payload& payload) {
  auto found = handlers.find(route.code);
  if (found != handlers.end()) return found->second(payload);
  Engine::Log::Warning(std::string("Nobody handles ") + PacketName(route.code) + ", which belongs to " + route.feature);
  // The empty handler takes the place of the absent one, so the warning is logged for the first
  // such push and later ones are dropped without a word.
  handlers[route.code] = [](const Payload&) {};
}

}  // namespace Tavi
