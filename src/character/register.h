#pragma once

namespace Game {

void RegisterCharacter();

}  // namespace Game
