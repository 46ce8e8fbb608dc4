/*
 * Reads settings.json and starts the app from its "App" section. `Settings::Read` fills the fields
 * of one section, for `AppSettings` as well as for the settings assets. `AppSettings::Load` checks
 * the values, passes them on to the engine and the cryptography, and keeps them for `Current`.
 * Problems are thrown as errors that name the file, so that a bad deployment stops the start.
 */
#include "core/settings.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/build_version.h"
#include "core/cryptography.h"
#include "core/runtime_setting.h"
#include "engine/application.h"
#include "engine/class_wide.h"
#include "engine/files.h"
#include "engine/json_fields.h"

namespace Tavi {

// Reads and parses the whole file again at each call; nothing is cached here.
static nlohmann::json ReadFile() {
  auto text = Engine::ReadFile(Engine::Application::Current().ContentFolder() / "settings.json");
  if (!text) throw std::runtime_error("settings.json is missing beside the app");
  try {
    return nlohmann::json::parse(*text);
  } catch (const nlohmann::json::exception& error) {
    throw std::runtime_error(std::string("settings.json: ") + error.what());
  }
}

void Settings::Read(const std::string& section, const std::vector<Engine::Field>& fields) {
  auto file = ReadFile();
  auto found = file.find(section);
  if (found == file.end()) throw std::runtime_error("settings.json has no section \"" + section + "\"");
  // Checked beforehand because `ReadJson` leaves a field that is missing as it is, which save
  // files rely on. Here a gap has to be an error.
  for (auto& field : fields)
    if (!found->contains(field.name))
      throw std::runtime_error("settings.json lacks \"" + section + "." + std::string(field.name) + "\"");
  try {
    Engine::ReadJson(*found, fields);
  } catch (const std::exception& error) {
    throw std::runtime_error("settings.json, " + section + ": " + error.what());
  }
}

// The comparison is exact, so "ios" or "android" throws.
static Engine::Platform PlatformNamed(const std::string& name) {
  if (name == "Android") return Engine::Platform::Android;
  if (name == "iOS") return Engine::Platform::IPhone;
  if (name == "Windows") return Engine::Platform::Windows;
  throw std::runtime_error("settings.json, App.platform: \"" + name + "\" is not Android, iOS or Windows");
}

AppSettings AppSettings::Load() {
  AppSettings settings;
  Settings::Read("App", Engine::FieldsOf(settings));
  // Counts bytes, not characters: eight letters of two bytes each are enough.
  if (settings.cipherPassPhrase.size() < 16)
    throw std::runtime_error("settings.json, App.cipherPassPhrase: it must have 16 bytes or more");
  if (settings.serviceMode != "Live" && settings.serviceMode != "QA" && settings.serviceMode != "Develop")
    throw std::runtime_error("settings.json, App.serviceMode: \"" + settings.serviceMode + "\" is no service mode");
  BuildVersion(settings.version);
  Engine::Application::Current().SetPlatform(PlatformNamed(settings.platform));
  Engine::Application::Current().SetVersion(settings.version);
  // QA and Develop both count as development builds.
  Engine::Application::Current().SetDevelopmentBuild(settings.serviceMode != "Live");
  Cryptography::SetPassPhrase(settings.cipherPassPhrase);
  LiveSetting::Instance();  // reads its section now, so that a missing address also stops the start
  // Stored last, so that `Current` doesn't get these settings if a step above throws. The engine
  // may already have the platform and version by then.
  return Engine::ClassWide<AppSettings>() = settings;
}

const AppSettings& AppSettings::Current() { return Engine::ClassWide<AppSettings>(); }

}  // namespace Tavi
