#pragma once
#include <string>

namespace Engine {

// Two letters, as the player has set it; English when the device doesn't say.
std::string SystemLanguage();
// Lets the running app reach the device's browser, clipboard and battery.
void ConnectDevice();

}  // namespace Engine
