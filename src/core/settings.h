#pragma once
#include <string>
#include <vector>

#include "engine/fields.h"

namespace Tavi {

// Reads settings.json beside the app, which has the addresses, keys and modes of this deployment.
class Settings {
 public:
  // Reads a section into `fields`. Throws if a field is missing or malformed, and says which.
  static void Read(const std::string& section, const std::vector<Engine::Field>& fields);
};

// What the app itself needs before any service is up.
struct AppSettings : Engine::Record {
  FIELDS(Engine::Record, version, platform, serviceMode, cipherPassPhrase, storeUrl)

  std::string version, platform, serviceMode, cipherPassPhrase;
  std::string storeUrl;  // where new versions of the app are

  // Reads and checks the settings, and passes on what the engine has to know.
  static AppSettings Load();
  // The settings that `Load` has read.
  static const AppSettings& Current();
};

}  // namespace Tavi
