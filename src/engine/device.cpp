/*
 * Connects the app to the device through SDL, for the language, links, the clipboard and the
 * battery.
 */
#include "engine/device.h"

#include <SDL.h>

#include <memory>

#include "engine/application.h"

namespace Engine {

std::string SystemLanguage() {
  std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), &SDL_free);
  std::string language = locales && locales->language ? locales->language : "";
  // A code of three letters also falls back to English.
  return language.size() == 2 ? language : "en";
}

static float BatteryLevel() {
  int percent = -1;
  SDL_GetPowerInfo(nullptr, &percent);
  // An unknown level stays -1, and a known one becomes a fraction, as 55 becomes 0.55.
  return percent < 0 ? -1 : float(percent) / 100;
}

void ConnectDevice() {
  auto& application = Application::Current();
  application.SetUrlOpener([](const std::string& url) { SDL_OpenURL(url.c_str()); });
  application.SetClipboardWriter([](const std::string& text) { SDL_SetClipboardText(text.c_str()); });
  application.SetBattery(BatteryLevel);
}

}  // namespace Engine
