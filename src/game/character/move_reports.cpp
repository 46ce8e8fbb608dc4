/*
 * Samples a character's pose on a schedule and reports it to the world server until it has been
 * reported at rest.
 */
#include "game/character/move_reports.h"

#include "core/debugger.h"
#include "game/character/character_movement_base.h"
#include "game/world/presence.h"
#include "game/world/world_manager.h"
#include "net/connection_manager.h"

namespace Game {

void MoveReports::Start(CharacterMovementBase& newMovement) {
  constexpr float everySec = 0.1f;
  movement = newMovement;
  WorldManager::Instance().RegisterSchedule(everySec, this, [this] { Send(); });
}

void MoveReports::Stop() {
  // The destructor calls this too, perhaps when the world manager is already gone.
  if (WorldManager::IsInstantiated()) WorldManager::Instance().UnregisterSchedule(this);
}

void MoveReports::Send() try {
  if (!isEnabled || !movement->Object().IsActive() ||
      !Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World))
    return;
  Pose now{movement->Object().Position(), movement->Object().Rotation()};
  bool rests = last && (now.position - last->position).Length() < 1e-5f && now.rotation == last->rotation;
  // A pose that is new on two ticks and then stays sends false, false, true and then nothing. If
  // sending throws, `saidThatItRests` and `last` keep their values, so the next tick tries again.
  if (!rests || !saidThatItRests) {
    PacketHandlerWorld::MoveClientNotify(*movement, rests);
    saidThatItRests = rests;
  }
  last = now;
} catch (const std::exception& error) {
  Tavi::Debugger::LogException(error);
}

}  // namespace Game
