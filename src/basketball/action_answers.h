#pragma once

namespace Game {

// What the server says of the players' actions, and of the match. Once, at the app's start.
void HandleBasketballActions();
void HandleBasketballMatch();

}  // namespace Game
