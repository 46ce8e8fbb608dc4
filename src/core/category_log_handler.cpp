#include "core/category_log_handler.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <sstream>
#include <string_view>
#include <vector>

#include "core/debugger.h"
#include "engine/app.h"
#include "engine/application.h"
#include "engine/call_stack.h"
#include "engine/class_wide.h"
#include "engine/local_time.h"

namespace Tavi::Analysis {

using Engine::LogType;

namespace {

std::string Stamp(const Engine::LocalTime& time) {
  std::ostringstream text;
  text << time.year << "_" << time.month << "_" << time.day << "_" << time.hour << "_" << time.minute << "_"
       << time.second;
  return text.str();
}

std::time_t SecondsOf(const Engine::LocalTime& time) {
  std::tm parts{};
  parts.tm_year = time.year - 1900;
  parts.tm_mon = time.month - 1;
  parts.tm_mday = time.day;
  parts.tm_hour = time.hour;
  parts.tm_min = time.minute;
  parts.tm_sec = time.second;
  parts.tm_isdst = -1;
  return std::mktime(&parts);
}

void RemoveOldFiles(const std::filesystem::path& folder) {
  constexpr double week = 7 * 24 * 3600;
  std::vector<std::filesystem::path> old;
  for (auto& entry : std::filesystem::directory_iterator(folder)) {
    Engine::LocalTime time;
    int found = std::sscanf(entry.path().filename().c_str(), "%d_%d_%d_%d_%d_%d", &time.year, &time.month, &time.day,
                            &time.hour, &time.minute, &time.second);
    if (found == 6 && std::difftime(SecondsOf(Engine::LocalTime::Now()), SecondsOf(time)) > week)
      old.push_back(entry.path());
  }
  for (auto& path : old) std::filesystem::remove(path);
}

// Errors that matter to developers, but about which players needn't be asked.
bool IsForDevelopersOnly(std::string_view message) {
  static constexpr std::string_view quiet[] = {
      // Somebody wears or owns what this phone's tables lack, such as clothes and furniture that are newer.
      "Can't find appearance ",
      "_data lacks ",
      "CharacterCostumeEquipModel ",
      // The server has refused a request.
      " response error!",
  };
  return std::ranges::any_of(quiet, [&](auto text) { return message.find(text) != message.npos; });
}

constexpr const char* typeNames[] = {"Error", "Assert", "Warning", "Log", "Exception"};

// The process's one log handler, for all games in it. It is never destroyed, since other threads may be in the middle
// of a message when a game ends.
struct Desk {
  std::recursive_mutex mutex;  // handling a message can log another one
  std::vector<CategoryLogHandler*> games;
  Engine::Log::Handler console;  // the handler before this one, or null

  static Desk& Instance() {
    static auto& desk = *new Desk;
    return desk;
  }
};

}  // namespace

CategoryLogHandler& CategoryLogHandler::Instance() { return Engine::ClassWide<CategoryLogHandler>(); }

void CategoryLogHandler::Initialize(std::function<bool()> newIsDebugBuild, std::function<IReporter*()> newReporter) {
  if (installed) return;
  isDebugBuild = std::move(newIsDebugBuild);
  reporter = std::move(newReporter);
  mainQueue = Engine::MainQueue::Current();
  slots = &Engine::Slots::Current();
  LogCategoryRepository::Load();
  auto folder = Engine::Application::Current().DataFolder() / "Log";
  std::error_code withoutRoom;  // if there can be no folder, the log has no file
  std::filesystem::create_directories(folder, withoutRoom);
  if (!withoutRoom) RemoveOldFiles(folder);
  file = folder / (Stamp(Engine::LocalTime::Now()) + "_zundLogs.txt");
  stream.open(file, std::ios::in | std::ios::out | std::ios::app);
  installed = true;
  auto& desk = Desk::Instance();
  std::lock_guard lock(desk.mutex);
  if (desk.games.empty()) desk.console = Engine::Log::SetHandler(Hear);
  desk.games.push_back(this);
  // Runs when the app ends, before the class-wide state is destroyed that messages from other threads need.
  Engine::Subscription([this] { UnInitialize(); }).AddTo(Engine::App::Current());
}

void CategoryLogHandler::UnInitialize() {
  if (!installed) return;
  installed = false;
  auto& desk = Desk::Instance();
  std::lock_guard lock(desk.mutex);
  std::erase(desk.games, this);
  if (desk.games.empty()) Engine::Log::SetHandler(std::exchange(desk.console, nullptr));
  stream.close();
}

// With several games in the process, the newest one handles the messages of all threads.
void CategoryLogHandler::Hear(LogType type, const std::string& message) {
  auto& desk = Desk::Instance();
  std::lock_guard lock(desk.mutex);
  if (desk.games.empty()) return;
  // Meanwhile, this thread uses the class-wide state of that game.
  auto* own = std::exchange(Engine::Slots::own, desk.games.back()->slots);
  desk.games.back()->Handle(type, message);
  Engine::Slots::own = own;
}

void CategoryLogHandler::Handle(LogType type, const std::string& message) {
  bool trace = CategoryOf(message) == LogCategory::Trace;
  bool serious = type == LogType::Error || type == LogType::Assert || type == LogType::Exception;
  auto callStack = trace || serious ? Engine::CallStack(4) : "";
  ToConsole(type, message);
  if (trace || (serious && isDebugBuild())) ToFile(type, message, callStack);
  bool isUnexpected = !IsKnownMessage(message) && !IsForDevelopersOnly(message);
  if ((type == LogType::Error || type == LogType::Exception) && isUnexpected) AskPlayer(message, callStack);
}

void CategoryLogHandler::ToConsole(LogType type, const std::string& message) {
  auto category = CategoryOf(message);
  if (category && !LogCategoryRepository::Has(*category)) return;
  bool trace = category == LogCategory::Trace;
  auto text = trace ? message + "\n" + Engine::CallStack(5) : message;
  if (auto& console = Desk::Instance().console)
    console(trace ? LogType::Log : type, text);
  else
    std::fprintf(stderr, "%s\n", text.c_str());
}

void CategoryLogHandler::ToFile(LogType type, const std::string& message, const std::string& callStack) {
  auto now = Engine::LocalTime::Now();
  std::lock_guard lock(mutex);
  if (!stream.is_open()) return;
  stream << "[" << Stamp(now) << "_" << now.millisecond << "] [" << typeNames[int(type)] << "] " << message;
  if (!callStack.empty()) stream << "\n" << callStack;
  stream << std::endl;
  // If the disk is full, only this message is lost. Later ones are tried again.
  stream.clear();
}

void CategoryLogHandler::AskPlayer(const std::string& message, const std::string& callStack) {
  mainQueue->Post([this, message, callStack] {
    if (auto* asking = installed ? reporter() : nullptr) asking->ShowPopup(message, callStack);
  });
}

std::string CategoryLogHandler::ReadFile() {
  std::lock_guard lock(mutex);
  stream.clear();
  stream.seekg(0);
  std::ostringstream content;
  content << stream.rdbuf();
  stream.clear();
  stream.seekp(0, std::ios::end);
  return std::move(content).str();
}

}  // namespace Tavi::Analysis
