/*
 * Sends a request about the beta referral code over the world connection, and stores the code from
 * the reply in the model. Errors are logged.
 */
#include "flow/city/cbt_event_requests.h"

#include "core/debugger.h"
#include "data/model/cbt_event_model.h"
#include "data/model/model_manager.h"
#include "net/packet_handler.h"
#include "net/packet_lists.h"
#include "net/schema/social.h"

namespace Game {

Engine::Observable<Engine::Unit> PacketHandlerWorld::CBTEvent::BetaReferralCodeCheckClient() {
  return Tavi::PacketHandler::Send<Packet::BetaReferralCodeCheckServer>(Tavi::ConnectionType::World,
                                                                        Packet::CreateBetaReferralCodeCheckClient)
      .Map([](const auto& reply) {
        // Stored before the empty result is passed on, so whoever waits for it can read the code
        // from the model.
        ModelManager::Instance().CBTEvent.referralCode = Tavi::ToText(reply->Code());
        return Engine::Unit();
      })
      .TapError([](std::exception_ptr error) { Tavi::Debugger::LogException(error); });
}

}  // namespace Game
