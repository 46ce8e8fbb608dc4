#pragma once
#include <functional>

#include "engine/observable.h"
#include "rules/design/housing_design.h"

namespace Game {
class LandModel;
class LandStorageModel;
}  // namespace Game

namespace Game::PacketHandlerWorld::Land {

// Who owns what in the city.
Engine::Observable<Engine::Unit> LandListInfoClient();
// After the player has shown the deed to a land in the browser.
Engine::Observable<Engine::Unit> LandOwnedCheckClient();
// Whose a land is; then the popup with all that is known of it opens.
Engine::Observable<Engine::Unit> LandSpecInfoClient(int landIndex);
// Buys a building for the land, or puts one there that it has already.
Engine::Observable<bool> LandBuildingChangeClient(const std::shared_ptr<LandModel>& land,
                                                  const DesignPtr<BuildingShopDesign>& goods, bool isBuy);

// To be read as soon as there are screens: news may come on the way into a world.
Engine::Observable<Engine::Unit> ShowNews(const char* textKey);

// For all news of who owns what: the player may have lost a land.
void Change(const std::function<void(LandStorageModel&)>& change);

void RegisterNotify();

}  // namespace Game::PacketHandlerWorld::Land
