#pragma once

namespace Game {

// Registers the game's components, and connects the layers below with it. Called once for each app.
void RegisterGame();

// Each of these registers the components of a folder, and the pushes that it handles.
void RegisterScreens();
void RegisterStartup();
void RegisterWorlds();
void RegisterCity();
void RegisterRanking();
void RegisterFestival();
void RegisterQuests();
void RegisterChat();
void RegisterCharacter();
void RegisterRacing();
void RegisterHousing();
void RegisterShops();
void RegisterDrawing();
void RegisterLobby();
void RegisterBasketball();

}  // namespace Game
