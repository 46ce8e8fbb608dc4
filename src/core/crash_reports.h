#pragma once
#include <memory>
#include <string>

namespace Tavi::Analysis {

// The hosted service that collects crash reports.
class ICrashReports {
 public:
  virtual ~ICrashReports() = default;
  virtual void ReportUncaughtAsFatal(bool on) = 0;
  virtual void Log(const std::string& message) = 0;
  virtual void LogException(const std::string& text) = 0;
  // Adds to later reports what was going on. Each key keeps its last value.
  virtual void SetMetadata(const std::string& key, const std::string& value) = 0;
};

// With null, nothing is sent anywhere.
void SetCrashReports(std::shared_ptr<ICrashReports> service);

}  // namespace Tavi::Analysis
