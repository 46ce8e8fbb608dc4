#pragma once

namespace Game {

// Names the game's components, and connects what lies below with it. Once for each app.
void RegisterGame();

}  // namespace Game
