#pragma once
#include <string>
#include <vector>

#include "engine/fields.h"

namespace Tavi {

// The one settings file beside the app: addresses, keys and modes of this deployment.
class Settings {
 public:
  // Reads a section into its fields. Every field must be there: a missing or malformed one throws, and says which.
  static void Read(const std::string& section, const std::vector<Engine::Field>& fields);
};

// What the app itself needs before any service is up.
struct AppSettings : Engine::Record {
  FIELDS(Engine::Record, version, platform, serviceMode, cipherPassPhrase, storeUrl)

  std::string version, platform, serviceMode, cipherPassPhrase;
  std::string storeUrl;  // where new versions of the app are

  // Checks them, and tells the engine what it has to know.
  static AppSettings Load();
  // As they were loaded.
  static const AppSettings& Current();
};

}  // namespace Tavi
