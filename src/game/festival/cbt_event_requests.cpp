/*
 * Sends the event's requests to the world server and puts the answers into the shared
 * CBTEventModel, from which the event's screen is drawn. Each request passes through Ask, whose
 * reader function updates the model where needed and returns the small result that the caller
 * receives. Both point requests end in SetPoints and so refresh the model alike, while
 * HandleCBTEvent feeds it with pushed notices.
 */
#include "game/festival/cbt_event_requests.h"

#include "core/debugger.h"
#include "engine/log.h"
#include "game/data/model/cbt_event_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/world/world_manager.h"
#include "net/packet_handler.h"
#include "net/packet_lists.h"
#include "net/push_handlers.h"
#include "net/schema/social.h"
#include "rules/design/client_config.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;

static CBTEventModel& Event() { return ModelManager::Instance().CBTEvent; }

// T is the type of the reply, which can't be deduced and must be named by the caller. Errors are
// logged here, so callers needn't log them again.
template <class T, class Build, class Read>
static auto Ask(Build build, Read read) {
  return Tavi::PacketHandler::SendNoBlocking<T>(Tavi::ConnectionType::World, build)
      .Map([read](const auto& reply) { return read(*reply); })
      .TapError(Tavi::LogError);
}

template <class T>
static Unit SetPoints(const T& reply) {
  // The remaining seconds are a duration, so the server's current time goes with them as the point
  // from which they count.
  Event().Set(reply.ContentsPoint(), reply.PlaytimePoint(), reply.RemainReceivePoint(), reply.RemainSec(),
              WorldManager::Instance().ServerTime.CurrentTime());
  return {};
}

namespace PacketHandlerWorld {

Observable<bool> CBTEvent::BetaReferralCodeCheckClient() {
  return Ask<Packet::BetaReferralCodeCheckServer>(Packet::CreateBetaReferralCodeCheckClient, [](auto& reply) {
    Event().referralCode = Tavi::ToText(reply.Code());
    return reply.Done();
  });
}

Observable<CBTEvent::BetaReferralCodeErrorCode> CBTEvent::BetaReferralCodeClient(const std::string& code) {
  // Captures a copy of the code, so that building the request doesn't depend on how long the
  // caller's string lives.
  auto build = [code](Tavi::PacketBuilder& builder) {
    return Packet::CreateBetaReferralCodeClientDirect(builder, code.c_str());
  };
  // The server's number is cast directly: 2 becomes Duplicated and 3 CodeNotExist. The order of
  // the enum must therefore keep to the protocol.
  return Ask<Packet::BetaReferralCodeServer>(build,
                                             [](auto& reply) { return BetaReferralCodeErrorCode(reply.Result()); });
}

Observable<Unit> CBTEvent::BetaEventPointInfoClient() {
  return Ask<Packet::BetaEventPointInfoServer>(Packet::CreateBetaEventPointInfoClient,
                                               [](auto& reply) { return SetPoints(reply); });
}

Observable<Unit> CBTEvent::BetaEventPointGetClient() {
  return Ask<Packet::BetaEventPointGetServer>(Packet::CreateBetaEventPointGetClient, [](auto& reply) {
    // Raises the local item count by the amount received. Without a reward item only this step is
    // skipped, and the points are still refreshed.
    if (auto& reward = DesignManager::CBTEvent().rewardItem)
      ModelManager::Instance().Items().IncreaseCount(reward->Id, reply.ReceivePoint());
    else
      Engine::Log::Error("the reward of the event is not in the table of items");
    return SetPoints(reply);
  });
}

}  // namespace PacketHandlerWorld

void HandleCBTEvent() {
  Tavi::OnPush<Packet::BetaEventPointContentsGetServerNotify>(
      [](auto& packet) { Event().OnNotification(packet->ReceivePoint(), packet->TodayPoint()); });
}

}  // namespace Game
