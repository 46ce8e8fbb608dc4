/*
 * Holds what the game knows of its device, and passes links, clipboard texts and pause changes on
 * to the functions that were set for them.
 */
#include "engine/application.h"

#include "engine/class_wide.h"
#include "engine/log.h"

namespace Engine {

Application& Application::Current() { return ClassWide<Application>(); }

void Application::SetFolders(std::filesystem::path data, std::filesystem::path cache) {
  // Both folders are created before the members change, so an exception leaves the old paths in
  // place.
  std::filesystem::create_directories(data);
  std::filesystem::create_directories(cache);
  dataFolder = std::move(data);
  cacheFolder = std::move(cache);
}

void Application::OpenUrl(const std::string& url) {
  bool allowed = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
  if (!allowed) return Log::Error("refused to open " + url);
  openedUrls.push_back(url);
  if (urlOpener) urlOpener(url);
}

void Application::SetClipboard(std::string text) {
  clipboard = std::move(text);
  if (clipboardWriter) clipboardWriter(clipboard);
}

void Application::SetPaused(bool value) {
  // Subscribers hear only of real changes.
  if (paused == value) return;
  paused = value;
  pauseChanged.Tell(value);
}

}  // namespace Engine
