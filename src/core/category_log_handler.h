#pragma once
#include <filesystem>
#include <fstream>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "engine/log.h"
#include "engine/main_queue.h"

namespace Engine {
class Slots;
}

namespace Tavi::Analysis {

// Asks the player whether to report an error.
class IReporter {
 public:
  virtual ~IReporter() = default;
  virtual void ShowPopup(const std::string& message, const std::string& callStack) = 0;
};

// Shows messages on the screen.
class IRuntimeDebugLogger {
 public:
  virtual ~IRuntimeDebugLogger() = default;
  virtual void EnqueueLog(Engine::LogType type, const std::string& message) = 0;
};

// Handles all log messages in development builds. Categories that are off don't reach the console. Errors are kept in a
// file for each run, and the player is asked whether to report them.
class CategoryLogHandler {
 public:
  static CategoryLogHandler& Instance();

  // `reporter` is called at each use, since a restart destroys the reporter and the next access makes a new one.
  void Initialize(std::function<bool()> isDebugBuild, std::function<IReporter*()> reporter);
  void UnInitialize();

  std::string ReadFile();
  // Writes a message to the file only.
  void WriteFile(const std::string& message) { ToFile(Engine::LogType::Log, message, ""); }
  // The screen that shows messages. The log sends it none, since errors would open it over the question to the player.
  IRuntimeDebugLogger* RuntimeLogger() const { return runtimelogger; }
  void SetupRuntimeDebugLogger(IRuntimeDebugLogger* logger) { runtimelogger = logger; }
  const std::filesystem::path& FileName() const { return file; }

 private:
  static void Hear(Engine::LogType type, const std::string& message);
  void Handle(Engine::LogType type, const std::string& message);
  void ToConsole(Engine::LogType type, const std::string& message);
  void ToFile(Engine::LogType type, const std::string& message, const std::string& callStack);
  void AskPlayer(const std::string& message, const std::string& callStack);

  std::mutex mutex;  // guards the file
  std::fstream stream;
  std::filesystem::path file;
  std::function<bool()> isDebugBuild;
  std::function<IReporter*()> reporter;
  std::shared_ptr<Engine::MainQueue> mainQueue;
  IRuntimeDebugLogger* runtimelogger = nullptr;
  Engine::Slots* slots = nullptr;
  bool installed = false;
};

}  // namespace Tavi::Analysis
