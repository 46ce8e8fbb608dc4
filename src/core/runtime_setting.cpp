/*
 * Answers which platform, build number and service address apply. Platform and version are asked
 * of the engine at each call, so `AppSettings::Load` has to set them first.
 */
#include "core/runtime_setting.h"

#include <stdexcept>

#include "core/build_version.h"
#include "core/settings.h"
#include "engine/application.h"

namespace Tavi {

void LoadSingletonAsset(const std::string& name, const std::vector<Engine::Field>& fields) {
  Settings::Read(name, fields);
}

std::string DevelopSetting::GetServiceUrl() const {
  // An index outside the list, such as 0 with an empty list, gives an empty address.
  bool exists = ActiveServiceUrlIndex >= 0 && ActiveServiceUrlIndex < int(ServiceUrl.size());
  return exists ? ServiceUrl[ActiveServiceUrlIndex] : "";
}

ServiceMode RuntimeSetting::Mode() const { return ServiceMode::Live; }

BuildType RuntimeSetting::GetPlatform() const {
  switch (Engine::Application::Current().Platform()) {
    case Engine::Platform::Android:
      return BuildType::Android;
    case Engine::Platform::IPhone:
      return BuildType::iOS;
    case Engine::Platform::Windows:
      return BuildType::Windows;
    default:
      throw std::logic_error("the game doesn't run on this platform");
  }
}

std::string RuntimeSetting::GetPlatformName() const {
  // Indexed by the value of `BuildType`, so both must keep the same order: iOS is 1 and gives
  // names[1].
  static constexpr const char* names[] = {"Android", "iOS", "Windows"};
  return names[int(GetPlatform())];
}

int RuntimeSetting::GetAppBuildNumber() const { return BuildVersion(Engine::Application::Current().Version()).Build; }

// The override wins, then the reviewers' address inside `LiveSetting`, then the normal one.
std::string RuntimeSetting::GetServiceUrl() const {
  return OverrideServiceUrl.empty() ? LiveSetting::Instance()->GetServiceUrl() : OverrideServiceUrl;
}

}  // namespace Tavi
