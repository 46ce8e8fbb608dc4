#pragma once

namespace Game {

// Names the game's components, and connects what lies below with it. Once for each app.
void RegisterGame();

// Each folder's own door: its components, and the pushes that it handles.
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
