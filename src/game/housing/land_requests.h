#pragma once
#include <functional>

#include "engine/observable.h"
#include "rules/design/housing_design.h"

namespace Game {
class LandModel;
class LandStorageModel;
}  // namespace Game

namespace Game::PacketHandlerWorld::Land {

// Asks who owns which land in the city.
Engine::Observable<Engine::Unit> LandListInfoClient();
// Asks the server to check which lands the player owns, after they have proved it in the browser.
Engine::Observable<Engine::Unit> LandOwnedCheckClient();
// Asks who owns the land, and opens the popup about it.
Engine::Observable<Engine::Unit> LandSpecInfoClient(int landIndex);
// Puts a building on the land. With `isBuy`, it is bought first. Emits false if the server refuses.
Engine::Observable<bool> LandBuildingChangeClient(const std::shared_ptr<LandModel>& land,
                                                  const DesignPtr<BuildingShopDesign>& goods, bool isBuy);

// Adds the furniture that the player owns by now, but that this phone doesn't know yet.
void FetchFurniture();

// Shows a notice as soon as there are screens, since the news may arrive while a world is loading.
Engine::Observable<Engine::Unit> ShowNews(const char* textKey);

// Runs a change of who owns what. If it takes a land from the player, their furniture is updated as well.
void Change(const std::function<void(LandStorageModel&)>& change);

void RegisterNotify();

}  // namespace Game::PacketHandlerWorld::Land
