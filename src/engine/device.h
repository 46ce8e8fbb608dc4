#pragma once
#include <string>

namespace Engine {

// The language that the player has chosen for the device, as two letters. English if it is unknown.
std::string SystemLanguage();
// Lets the running app reach the device's browser, clipboard and battery.
void ConnectDevice();

}  // namespace Engine
