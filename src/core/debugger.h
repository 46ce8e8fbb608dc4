#pragma once
#include <exception>
#include <string>
#include <string_view>

#include "core/log_category.h"

namespace Tavi::Analysis {

// Logs messages with their category. Errors and exceptions also go to the crash reports. Failed assertions only go
// there, and aren't logged.
class Debugger {
 public:
  static void Log(LogCategory category, const std::string& message);
  static void Warning(LogCategory category, const std::string& message);
  static void Error(LogCategory category, const std::string& message);
  static void Assert(LogCategory category, bool condition, const std::string& message);
  static void LogException(const std::exception& exception);
  static void LogException(std::exception_ptr exception);
};

// Whether this is an everyday error, such as a lost connection. These raise no popup and reach no crash report.
bool IsKnownMessage(std::string_view message);

// Passes messages to the hosted crash reports, from `Initialize` until `UnInitialze`.
class CrashReportManager {
 public:
  static void Initialize();
  static void UnInitialze();
  static void Log(const std::string& message);
  static void LogException(const std::exception& exception);
  static void SetMetadata(const std::string& key, const std::string& value);
};

}  // namespace Tavi::Analysis

namespace Tavi {
using Analysis::Debugger;
using Analysis::LogCategory;

// For streams whose errors are only logged: `.TapError(Tavi::LogError)`.
inline void LogError(std::exception_ptr error) { Debugger::LogException(error); }
}  // namespace Tavi
