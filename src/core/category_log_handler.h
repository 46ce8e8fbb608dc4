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

// Shows the log on the screen.
class IRuntimeDebugLogger {
 public:
  virtual ~IRuntimeDebugLogger() = default;
  virtual void EnqueueLog(Engine::LogType type, const std::string& message) = 0;
};

// Stands in the engine log's place in development builds: categories that are off stay off the console, errors are kept
// in a file for each run, and raise a question to the player.
class CategoryLogHandler {
 public:
  static CategoryLogHandler& Instance();

  // The reporter is asked for at each use: a restart destroys it, and the next access makes another.
  void Initialize(std::function<bool()> isDebugBuild, std::function<IReporter*()> reporter);
  void UnInitialize();

  std::string ReadFile();
  // A line that only the file gets.
  void WriteFile(const std::string& message) { ToFile(Engine::LogType::Log, message, ""); }
  // Known to whoever has lines for it. Errors raise a question instead, which it would cover.
  IRuntimeDebugLogger* RuntimeLogger() const { return runtimelogger; }
  void SetupRuntimeDebugLogger(IRuntimeDebugLogger* logger) { runtimelogger = logger; }
  const std::filesystem::path& FileName() const { return file; }

 private:
  static void Hear(Engine::LogType type, const std::string& message);
  void Handle(Engine::LogType type, const std::string& message);
  void ToConsole(Engine::LogType type, const std::string& message);
  void ToFile(Engine::LogType type, const std::string& message, const std::string& callStack);
  void AskPlayer(const std::string& message, const std::string& callStack);

  std::mutex mutex;  // of the file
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
