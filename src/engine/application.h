#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/subject.h"

namespace Engine {

enum class Platform { Android, IPhone, Windows, Other };

// The running program and its device.
class Application {
 public:
  static Application& Current();

  Engine::Platform Platform() const { return platform; }
  void SetPlatform(Engine::Platform value) { platform = value; }
  const std::string& Version() const { return version; }
  void SetVersion(std::string value) { version = std::move(value); }
  // Development builds write a detailed log and offer to report errors.
  bool IsDevelopmentBuild() const { return development; }
  void SetDevelopmentBuild(bool value) { development = value; }
  // The language, as two lower-case letters.
  const std::string& Culture() const { return culture; }
  void SetCulture(std::string value) { culture = std::move(value); }
  float BatteryLevel() const { return battery ? battery() : -1; }  // 0 to 1, or -1 when unknown
  void SetBattery(std::function<float()> level) { battery = std::move(level); }

  // `DataFolder` is for files that must last, `CacheFolder` for those that may get lost. Both exist.
  const std::filesystem::path& DataFolder() const { return dataFolder; }
  const std::filesystem::path& CacheFolder() const { return cacheFolder; }
  void SetFolders(std::filesystem::path data, std::filesystem::path cache);
  // The files that ship with the app.
  const std::filesystem::path& ContentFolder() const { return contentFolder; }
  void SetContentFolder(std::filesystem::path value) { contentFolder = std::move(value); }

  // Opens a web page or a new e-mail. Refuses all URLs but http, https and mailto.
  void OpenUrl(const std::string& url);
  const std::vector<std::string>& OpenedUrls() const { return openedUrls; }
  void SetUrlOpener(std::function<void(const std::string&)> opener) { urlOpener = std::move(opener); }
  const std::string& Clipboard() const { return clipboard; }
  void SetClipboard(std::string text);
  void SetClipboardWriter(std::function<void(const std::string&)> writer) { clipboardWriter = std::move(writer); }

  // Whether the player has switched to another app.
  void SetPaused(bool value);
  bool IsPaused() const { return paused; }
  Observable<bool> PauseChanged() const { return pauseChanged.AsObservable(); }
  void Quit() { quitting = true; }
  bool IsQuitting() const { return quitting; }

 private:
  Engine::Platform platform = Engine::Platform::Windows;
  std::string version = "1.0.0", culture = "en", clipboard;
  std::filesystem::path dataFolder, cacheFolder, contentFolder;
  std::vector<std::string> openedUrls;
  std::function<void(const std::string&)> urlOpener, clipboardWriter;
  std::function<float()> battery;
  Subject<bool> pauseChanged;
  bool development = true, paused = false, quitting = false;
};

}  // namespace Engine
