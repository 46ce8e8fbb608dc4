/*
 * Sends messages to the engine's log and passes the serious ones on to a crash report service that
 * can be set and switched at run time. Errors and exceptions are logged first and then compared
 * with a list of everyday texts, and only unlisted ones go on to the manager. While no service is
 * set, or reporting is off, the manager drops what it gets.
 */
#include "core/debugger.h"

#include <mutex>

#include "core/crash_reports.h"
#include "engine/log.h"

namespace Tavi::Analysis {

// Looks for each text anywhere in the message, with exact case, so a category tag in front doesn't
// matter. A short entry such as " disconnected" therefore silences every report that contains it.
bool IsKnownMessage(std::string_view message) {
  static constexpr std::string_view known[] = {
      "RemoteProviderException : Invalid path",
      "OperationException : GroupOperation failed",
      "AssetOperationException: GroupOperation",
      "Could not find active control after binding resolution",
      "Unable to read data from the transport connection: Network subsystem is down",
      "PacketHandler.ScheduleHeartBeat: critical timeout",
      // Connections that break, and requests that are sent or waiting while there is none.
      "TcpClient.Connect: ",
      "TcpClient.OnReadOtherThread: ",
      " disconnected",
      "The connnection is not verified: ",
      "The server doesn't answer ",
      "PacketHandlerWorld.OnClose: changing world",
      // A request that was sent again before its answer came, such as by a double tap on a slow connection.
      " duplicated code ",
  };
  for (auto text : known)
    if (message.find(text) != message.npos) return true;
  return false;
}

void Debugger::Log(LogCategory category, const std::string& message) { Engine::Log::Info(TagOf(category) + message); }

void Debugger::Warning(LogCategory category, const std::string& message) {
  Engine::Log::Warning(TagOf(category) + message);
}

void Debugger::Error(LogCategory category, const std::string& message) {
  auto tagged = TagOf(category) + message;
  Engine::Log::Error(tagged);
  if (!IsKnownMessage(tagged)) CrashReportManager::Log("Error: " + tagged);
}

// The tagged text is built even if the condition holds, so a costly message costs its time on
// success, too.
void Debugger::Assert(LogCategory category, bool condition, const std::string& message) {
  auto tagged = TagOf(category) + message;
  if (!condition && !IsKnownMessage(tagged)) CrashReportManager::Log("Assert: " + tagged);
}

void Debugger::LogException(const std::exception& exception) {
  Engine::Log::Exception(exception);
  if (!IsKnownMessage(exception.what())) CrashReportManager::LogException(exception);
}

// An exception pointer can't be inspected directly, so it's rethrown to reach the text. It must
// not be null.
void Debugger::LogException(std::exception_ptr exception) {
  try {
    std::rethrow_exception(exception);
  } catch (const std::exception& caught) {
    LogException(caught);
  }
}

// ---------- crash reports ----------

static std::mutex mutex;
static std::shared_ptr<ICrashReports> service;
static bool isInit = false;

// Guarded by the mutex, since messages come from any thread.
static std::shared_ptr<ICrashReports> Active() {
  // The returned copy keeps the service alive during the caller's use, even if another thread
  // replaces it meanwhile. The lock is already released when the service handles a message.
  std::lock_guard lock(mutex);
  return isInit ? service : nullptr;
}

void SetCrashReports(std::shared_ptr<ICrashReports> newService) {
  std::lock_guard lock(mutex);
  service = std::move(newService);
}

static void Switch(bool on) {
  std::lock_guard lock(mutex);
  isInit = on;
  // A missing service is no error: the flag is kept, and a service that is set later gets messages
  // at once.
  if (service) service->ReportUncaughtAsFatal(on);
}

void CrashReportManager::Initialize() { Switch(true); }
void CrashReportManager::UnInitialze() { Switch(false); }

void CrashReportManager::Log(const std::string& message) {
  if (auto reports = Active()) reports->Log(message);
}

void CrashReportManager::SetMetadata(const std::string& key, const std::string& value) {
  if (auto reports = Active()) reports->SetMetadata(key, value);
}

void CrashReportManager::LogException(const std::exception& exception) {
  if (auto reports = Active()) reports->LogException(exception.what());
}

}  // namespace Tavi::Analysis
