#pragma once
#include "engine/observable.h"

namespace Game::PacketHandlerWorld {

namespace Land {
// Who owns what in the city.
Engine::Observable<Engine::Unit> LandListInfoClient();
// After the player has shown the deed to a land in the browser.
Engine::Observable<Engine::Unit> LandOwnedCheckClient();
}  // namespace Land

namespace Building {
// Kept until the building's world asks for it.
Engine::Observable<Engine::Unit> BuildingInfoClient();
}  // namespace Building

}  // namespace Game::PacketHandlerWorld
