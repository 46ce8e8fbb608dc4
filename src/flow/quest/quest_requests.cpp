/*
 * Tells the world server that a tutorial is done, and marks it complete in the local model only
 * when the server has answered. A failed request is logged, leaves the model as it was, and still
 * reaches the subscriber as an error.
 */
#include "flow/quest/quest_requests.h"

#include "core/debugger.h"
#include "data/model/model_manager.h"
#include "net/packet_handler.h"
#include "net/schema/social.h"

namespace Game {

Engine::Observable<Engine::Unit> PacketHandlerWorld::TutorialDoneClient(int id) {
  auto build = [=](Tavi::PacketBuilder& builder) { return Packet::CreateTutorialDoneClient(builder, id); };
  return Tavi::PacketHandler::Send<Packet::TutorialDoneServer>(Tavi::ConnectionType::World, build)
      .Map([=](const auto&) {
        ModelManager::Instance().Tutorials().Complete(id);
        return Engine::Unit();
      })
      .TapError([](std::exception_ptr error) { Tavi::Debugger::LogException(error); });
}

}  // namespace Game
